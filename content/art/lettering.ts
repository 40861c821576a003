// Text as vector paths, for words that are part of an image. The game renders all other text.

import fs from 'node:fs';
import path from 'node:path';
import * as fontkit from 'fontkit';
import { parseCssRanges } from '../../src/engine/text/fontTable';

const LATIN = path.resolve('node_modules/@fontsource/lilita-one/files/lilita-one-latin-400-normal.woff2');
const CHINESE = path.resolve('node_modules/@chinese-fonts/mksjh/dist/MaokenAssortedSans1.30');

/** The Chinese font is split into files with some characters each. */
const fontFiles = [
  ...fs
    .readFileSync(path.join(CHINESE, 'result.css'), 'utf8')
    .matchAll(/url\(["']?([^"')]+\.woff2)["']?\)[^}]*?unicode-range:([^;}]+)/g),
].map(([, file, ranges]) => ({ file, ranges: parseCssRanges(ranges) }));

/** Font cache. It is global, because each build reloads all modules, and opening fonts takes too long to repeat. */
const fontCache: Map<string, fontkit.Font> = ((globalThis as any).openedFonts ??= new Map());
function openFont(file: string): fontkit.Font {
  let font = fontCache.get(file);
  if (!font) fontCache.set(file, (font = fontkit.create(fs.readFileSync(file)) as fontkit.Font));
  return font;
}

function findFont(char: string): fontkit.Font {
  const code = char.codePointAt(0)!;
  if (openFont(LATIN).hasGlyphForCodePoint(code)) return openFont(LATIN);
  const fontFile = fontFiles.find(({ ranges }) => ranges.some(([from, to]) => code >= from && code <= to));
  if (!fontFile) throw new Error(`the display font has no character "${char}"`);
  return openFont(path.resolve(CHINESE, fontFile.file));
}

/**
 * Punctuation that stays near the baseline instead of being centred. `LINE_CENTER` is the centre of a line, as a fraction
 * of the font size.
 */
const LOW_PUNCTUATION = '，。、';
const LINE_CENTER = 0.34;
/** Returns the outline of a character, centred on (0, 0). */
export function letterPath(char: string, size: number): string {
  const font = findFont(char);
  const glyph = font.glyphForCodePoint(char.codePointAt(0)!);
  const scale = size / font.unitsPerEm;
  const { minX, maxX, minY, maxY } = glyph.bbox;
  const middle = LOW_PUNCTUATION.includes(char) ? LINE_CENTER * font.unitsPerEm : (minY + maxY) / 2;
  return glyph.path
    .translate(-(minX + maxX) / 2, -middle)
    .scale(scale, -scale)
    .toSVG();
}

interface LetteringStyle {
  size: number;
  /** Colour or gradient. */
  fill?: string;
  outlineColor?: string;
  /** Outline width. Half of it is covered by the characters. */
  outlineWidth?: number;
  /** Letter spacing, as a fraction of the size. */
  gap?: number;
}

/** Draws a line of text with a dark outline, centred on (0, 0). */
export function lettering(
  text: string,
  { size, fill = '#ffffff', outlineColor = '#2b1a3c', outlineWidth = size * 0.2, gap = 0.06 }: LetteringStyle,
): string {
  // Latin capitals are enlarged to the height of Chinese characters.
  const isLatin = (char: string): boolean => char.codePointAt(0)! < 0x2e80;
  const glyphs = [...text].map((char) => {
    const charSize = isLatin(char) ? size * 1.06 : size;
    const font = findFont(char);
    const { advanceWidth } = font.glyphForCodePoint(char.codePointAt(0)!);
    return { char, size: charSize, width: (advanceWidth / font.unitsPerEm) * charSize + size * gap };
  });
  let x = -glyphs.reduce((sum, { width }) => sum + width, 0) / 2;
  const paths = glyphs.map((glyph) => {
    x += glyph.width;
    if (glyph.char === ' ') return '';
    const middle = x - glyph.width / 2;
    // Characters are centred vertically, except for dots, which belong on the baseline.
    const y = glyph.char === '.' ? (size * 0.3).toFixed(1) : 0;
    return `<path transform="translate(${middle.toFixed(1)} ${y})" d="${letterPath(glyph.char, glyph.size)}"/>`;
  });
  const textPaths = paths.join('');
  return `<g fill="${outlineColor}" stroke="${outlineColor}" stroke-width="${outlineWidth}" stroke-linejoin="round">${textPaths}</g><g fill="${fill}">${textPaths}</g>`;
}
