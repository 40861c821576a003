// Text as vector paths, for words that are part of an image. The game renders all other text.

import fs from 'node:fs';
import path from 'node:path';
import * as fontkit from 'fontkit';
import { parseCssRanges } from '../../src/engine/text/fontTable';

const LATIN_FONT = path.resolve(
  'node_modules/@fontsource/lilita-one/files/lilita-one-latin-400-normal.woff2',
);
const CHINESE_FONT_FOLDER = path.resolve('node_modules/@chinese-fonts/mksjh/dist/MaokenAssortedSans1.30');

/** Files of the Chinese font, with the code points that each contains. They are listed in its style sheet. */
const fontFiles = [
  ...fs
    .readFileSync(path.join(CHINESE_FONT_FOLDER, 'result.css'), 'utf8')
    .matchAll(/url\(["']?([^"')]+\.woff2)["']?\)[^}]*?unicode-range:([^;}]+)/g),
].map(([, file, ranges]) => ({ file, ranges: parseCssRanges(ranges) }));

/** Font cache. It is global, because each build reloads all modules, and opening fonts takes too long to repeat. */
const globals = globalThis as { openedFonts?: Map<string, fontkit.Font> };
const fontCache = (globals.openedFonts ??= new Map());
function openFont(file: string): fontkit.Font {
  const cachedFont = fontCache.get(file);
  if (cachedFont) return cachedFont;
  const font = fontkit.create(fs.readFileSync(file)) as fontkit.Font;
  fontCache.set(file, font);
  return font;
}

function findFont(character: string): fontkit.Font {
  const code = character.codePointAt(0)!;
  if (openFont(LATIN_FONT).hasGlyphForCodePoint(code)) return openFont(LATIN_FONT);
  const fontFile = fontFiles.find(({ ranges }) => ranges.some(([from, to]) => code >= from && code <= to));
  if (!fontFile) throw new Error(`the display font has no character "${character}"`);
  return openFont(path.resolve(CHINESE_FONT_FOLDER, fontFile.file));
}

/** Punctuation that stays near the baseline instead of being centred. */
const LOW_PUNCTUATION = '，。、';
/** Height of a line's centre above the baseline, as a fraction of the font size. */
const LINE_CENTER = 0.34;
/** Returns the outline of a character, centred on (0, 0). */
export function glyphPath(character: string, size: number): string {
  const font = findFont(character);
  const glyph = font.glyphForCodePoint(character.codePointAt(0)!);
  const scale = size / font.unitsPerEm;
  const { minX, maxX, minY, maxY } = glyph.bbox;
  const centerY = LOW_PUNCTUATION.includes(character) ? LINE_CENTER * font.unitsPerEm : (minY + maxY) / 2;
  return glyph.path
    .translate(-(minX + maxX) / 2, -centerY)
    .scale(scale, -scale)
    .toSVG();
}

interface OutlinedTextStyle {
  size: number;
  /** Colour or gradient. */
  fill?: string;
  outlineColor?: string;
  /** Outline width. Half of it is covered by the characters. */
  outlineWidth?: number;
  /** Letter spacing, as a fraction of the size. */
  letterSpacing?: number;
}

/** Draws a line of text with a dark outline, centred on (0, 0). */
export function outlinedText(
  text: string,
  {
    size,
    fill = '#ffffff',
    outlineColor = '#2b1a3c',
    outlineWidth = size * 0.2,
    letterSpacing = 0.06,
  }: OutlinedTextStyle,
): string {
  // Latin capitals are enlarged to the height of Chinese characters, which start at U+2E80.
  const isLatin = (character: string): boolean => character.codePointAt(0)! < 0x2e80;
  const glyphs = [...text].map((character) => {
    const characterSize = isLatin(character) ? size * 1.06 : size;
    const font = findFont(character);
    const { advanceWidth } = font.glyphForCodePoint(character.codePointAt(0)!);
    return {
      character,
      size: characterSize,
      width: (advanceWidth / font.unitsPerEm) * characterSize + size * letterSpacing,
    };
  });
  const textWidth = glyphs.reduce((sum, { width }) => sum + width, 0);
  let textPaths = '';
  /** Right edge of the current character. */
  let x = -textWidth / 2;
  for (const glyph of glyphs) {
    x += glyph.width;
    if (glyph.character === ' ') continue;
    const centerX = x - glyph.width / 2;
    // Characters are centred vertically, except for dots, which belong on the baseline.
    const y = glyph.character === '.' ? (size * 0.3).toFixed(1) : 0;
    textPaths += `<path transform="translate(${centerX.toFixed(1)} ${y})" d="${glyphPath(glyph.character, glyph.size)}"/>`;
  }
  return `<g fill="${outlineColor}" stroke="${outlineColor}" stroke-width="${outlineWidth}" stroke-linejoin="round">${textPaths}</g><g fill="${fill}">${textPaths}</g>`;
}
