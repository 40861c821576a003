// Letters as paths, for words that are part of a picture. Other words are drawn by the game itself.

import fs from 'node:fs';
import path from 'node:path';
import * as fontkit from 'fontkit';
import { parseCssRanges } from '../../src/engine/text/fontTable';

const LATIN = path.resolve('node_modules/@fontsource/lilita-one/files/lilita-one-latin-400-normal.woff2');
const CHINESE = path.resolve('node_modules/@chinese-fonts/mksjh/dist/MaokenAssortedSans1.30');

/** The Chinese font comes in slices of some letters each. */
const slices = [
  ...fs
    .readFileSync(path.join(CHINESE, 'result.css'), 'utf8')
    .matchAll(/url\(["']?([^"')]+\.woff2)["']?\)[^}]*?unicode-range:([^;}]+)/g),
].map(([, file, ranges]) => ({ file, ranges: parseCssRanges(ranges) }));

/** Opened fonts. They outlast a build, which reads all content anew: opening a font takes too long for that. */
const opened: Map<string, fontkit.Font> = ((globalThis as any).openedFonts ??= new Map());
function open(file: string): fontkit.Font {
  let font = opened.get(file);
  if (!font) opened.set(file, (font = fontkit.create(fs.readFileSync(file)) as fontkit.Font));
  return font;
}

function fontWith(char: string): fontkit.Font {
  const code = char.codePointAt(0)!;
  if (open(LATIN).hasGlyphForCodePoint(code)) return open(LATIN);
  const slice = slices.find(({ ranges }) => ranges.some(([from, to]) => code >= from && code <= to));
  if (!slice) throw new Error(`no slice of the display font has "${char}"`);
  return open(path.resolve(CHINESE, slice.file));
}

/**
 * These signs stay low in their line instead of being centred. `MIDDLE` is the height of a line's middle, as a share of
 * the size.
 */
const LOW = '，。、';
const MIDDLE = 0.34;
/** Outline of one letter, its middle at (0, 0). */
export function letterPath(char: string, size: number): string {
  const font = fontWith(char);
  const glyph = font.glyphForCodePoint(char.codePointAt(0)!);
  const scale = size / font.unitsPerEm;
  const { minX, maxX, minY, maxY } = glyph.bbox;
  const middle = LOW.includes(char) ? MIDDLE * font.unitsPerEm : (minY + maxY) / 2;
  return glyph.path
    .translate(-(minX + maxX) / 2, -middle)
    .scale(scale, -scale)
    .toSVG();
}

interface LetteringStyle {
  size: number;
  /** A colour or a paint. */
  fill?: string;
  rim?: string;
  /** Width of the rim's line, half of which lies under the letters. */
  line?: number;
  /** Space between letters, as a share of the size. */
  gap?: number;
}

/** A line of words around (0, 0) with a dark rim. */
export function lettering(
  text: string,
  { size, fill = '#ffffff', rim = '#2b1a3c', line = size * 0.2, gap = 0.06 }: LetteringStyle,
): string {
  // Capitals of the Latin font are as tall as Chinese letters only when they are a little larger.
  const latin = (char: string): boolean => char.codePointAt(0)! < 0x2e80;
  const letters = [...text].map((char) => {
    const own = latin(char) ? size * 1.06 : size;
    const font = fontWith(char);
    const { advanceWidth } = font.glyphForCodePoint(char.codePointAt(0)!);
    return { char, size: own, width: (advanceWidth / font.unitsPerEm) * own + size * gap };
  });
  let x = -letters.reduce((sum, { width }) => sum + width, 0) / 2;
  const paths = letters.map((letter) => {
    x += letter.width;
    if (letter.char === ' ') return '';
    const middle = x - letter.width / 2;
    // Letters are centred; a dot belongs to the foot of the line.
    const y = letter.char === '.' ? (size * 0.3).toFixed(1) : 0;
    return `<path transform="translate(${middle.toFixed(1)} ${y})" d="${letterPath(letter.char, letter.size)}"/>`;
  });
  const shape = paths.join('');
  return `<g fill="${rim}" stroke="${rim}" stroke-width="${line}" stroke-linejoin="round">${shape}</g><g fill="${fill}">${shape}</g>`;
}
