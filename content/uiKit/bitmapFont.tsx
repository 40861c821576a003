// Bitmap fonts whose glyphs can be whole words, for texts that code composes: "i12l" is displayed as 第12关.

import { FontItem } from '#screen/elements';
import { outlinedText } from '../art/outlinedText';
import { svgImage } from '../art/svg';

export const DIGITS = Object.fromEntries([...'0123456789'].map((digit) => [digit, digit]));

interface BitmapFontProps {
  name: string;
  /** Font size of the drawn texts. The font size of text elements is 10 larger, because it includes the outline. */
  size: number;
  /** Displayed text of each character: { l: '关' } displays every "l" as 关. */
  textByChar: Record<string, string>;
  outlineColor?: string;
  fill?: string;
}

/** Bitmap font whose glyphs show the texts of `textByChar`. */
export function BitmapFont({ name, size, textByChar, outlineColor, fill }: BitmapFontProps) {
  const lineHeight = size + 10;
  const glyphs = Object.entries(textByChar).map(([char, text]) => {
    // '⺀' is the first Chinese character of Unicode.
    const isLatin = text.length === 1 && text < '⺀';
    const width = Math.round(isLatin ? size * 0.6 : text.length * size * 1.06) + 2;
    const markup = outlinedText(text, { size, outlineColor, fill, outlineWidth: size * 0.22 });
    return [char, svgImage(width, lineHeight, markup, { topLeft: [-width / 2, -lineHeight / 2] })];
  });
  return <FontItem name={name} fontSize={lineHeight} glyphs={Object.fromEntries(glyphs)} />;
}
