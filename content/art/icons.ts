// Emojis and monochrome symbols by name. Each call returns new markup with unique IDs.

import { createRequire } from 'node:module';
import { adjustHsl } from './color';
import { addOutline, draw, OUTLINE_COLOR, transform } from './svg';

interface IconSet {
  icons: Record<string, { body: string }>;
  aliases?: Record<string, { parent: string }>;
}

const require = createRequire(import.meta.url);
const ICON_SET_FILES = {
  emoji: '@iconify-json/fluent-emoji/icons.json',
  symbol: '@iconify-json/game-icons/icons.json',
};

function findIcon(setName: keyof typeof ICON_SET_FILES, name: string): string {
  // Loaded on demand, because the file of the emojis has 100 MB. `require` caches it.
  const { icons, aliases }: IconSet = require(ICON_SET_FILES[setName]);
  const icon = icons[name] ?? icons[aliases?.[name]?.parent ?? ''];
  if (!icon) throw new Error(`${setName} icon "${name}" doesn't exist`);
  return icon.body;
}

export interface Recolor {
  /** Hue rotation in degrees. */
  hue?: number;
  saturation?: number;
  lightness?: number;
}

/** Makes the IDs of each copy unique, because several icons share an SVG document. */
let copyCount = 0;

/** Returns an emoji in its box of 32 × 32. */
export function emojiBody(name: string, recolor?: Recolor): string {
  const prefix = `x${copyCount++}-`;
  const body = findIcon('emoji', name)
    .replace(/\bid="([^"]+)"/g, `id="${prefix}$1"`)
    .replace(/url\(#([^)]+)\)/g, `url(#${prefix}$1)`)
    .replace(/href="#/g, `href="#${prefix}`);
  if (!recolor) return body;
  const { hue = 0, saturation = 1, lightness = 0 } = recolor;
  return body.replace(/#[0-9a-f]{6}\b|#[0-9a-f]{3}\b/gi, (color) =>
    adjustHsl(color, hue, saturation, lightness),
  );
}

interface EmojiOptions {
  /** Outline width. By default it depends on the size. */
  outlineWidth?: number;
  recolor?: Recolor;
}

/** Draws an emoji with an outline, centred on the origin. */
export function emoji(name: string, size: number, options: EmojiOptions = {}): string {
  const outline = options.outlineWidth ?? (size >= 60 ? 2.4 : 1.6);
  const body = transform(emojiBody(name, options.recolor), { x: -size / 2, y: -size / 2, scale: size / 32 });
  return outline > 0 ? addOutline(body, outline) : body;
}

const symbolBody = (name: string, fill: string): string =>
  findIcon('symbol', name).replace(/currentColor/g, fill);

/** Draws a symbol with a metallic gradient and an outline, centred on the origin. */
export function symbol(name: string, size: number, top = '#ffffff', bottom = '#c3d0f2'): string {
  return draw((defs) => {
    // Symbols are 512 px wide, plus about 30 px of outline on each side.
    const scale = size / 572;
    const outline = `<g stroke="${OUTLINE_COLOR}" stroke-width="58" stroke-linejoin="round" stroke-linecap="round">${symbolBody(name, OUTLINE_COLOR)}</g>`;
    return transform(outline + symbolBody(name, defs.gradient(top, bottom)), {
      x: -size / 2 + 30 * scale,
      y: -size / 2 + 30 * scale,
      scale,
    });
  });
}

/** Draws a symbol in a single colour, centred on the origin. */
export function flatSymbol(name: string, size: number, color: string): string {
  return transform(symbolBody(name, color), { x: -size / 2, y: -size / 2, scale: size / 512 });
}
