// Letters as paths, for words that are part of a picture. Other words are drawn by the game itself.

import fs from 'node:fs';
import path from 'node:path';
import * as fontkit from 'fontkit';

const FOLDER = path.resolve('node_modules/@chinese-fonts/mksjh/dist/MaokenAssortedSans1.30');
const fonts: fontkit.Font[] = [];

/** The font comes in slices; the one that has the letter is opened when it is needed. */
function fontWith(char: string): fontkit.Font {
  const code = char.codePointAt(0)!;
  const open = fonts.find((font) => font.hasGlyphForCodePoint(code));
  if (open) return open;
  const css = fs.readFileSync(path.join(FOLDER, 'result.css'), 'utf8');
  for (const [, file, ranges] of css.matchAll(
    /url\(["']?([^"')]+\.woff2)["']?\)[^}]*?unicode-range:([^;}]+)/g,
  )) {
    const has = ranges.split(',').some((range) => {
      const [from, to = from] = range.trim().slice(2).split('-');
      return code >= Number.parseInt(from, 16) && code <= Number.parseInt(to, 16);
    });
    if (!has) continue;
    const font = fontkit.create(fs.readFileSync(path.resolve(FOLDER, file))) as fontkit.Font;
    fonts.push(font);
    return font;
  }
  throw new Error(`no slice of the display font has "${char}"`);
}

/** Outline of one letter, its middle at (0, 0). */
export function letterPath(char: string, size: number): string {
  const font = fontWith(char);
  const glyph = font.glyphForCodePoint(char.codePointAt(0)!);
  const scale = size / font.unitsPerEm;
  const { minX, maxX, minY, maxY } = glyph.bbox;
  return glyph.path
    .translate(-(minX + maxX) / 2, -(minY + maxY) / 2)
    .scale(scale, -scale)
    .toSVG();
}

/** A line of small words around (0, 0) with a dark rim. */
export function words(text: string, size: number, color: string, rim = '#1f3a2c'): string {
  const step = size * 1.08;
  const letters = [...text].map((char, i) => {
    if (char === ' ') return '';
    const x = (i - (text.length - 1) / 2) * step;
    return `<path transform="translate(${x.toFixed(1)} 0)" d="${letterPath(char, size)}"/>`;
  });
  return `<g fill="${color}" stroke="${rim}" stroke-width="3" stroke-linejoin="round" paint-order="stroke">${letters.join('')}</g>`;
}
