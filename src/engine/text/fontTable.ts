// Maps characters to font files. Written by the content build, read by the game.

interface FontSubset {
  /** See `decodeRanges`. */
  range: string;
  /** File name by weight. */
  files: Record<string, string>;
}

export interface FontFamily {
  family: string;
  /** Sorted by priority: the first subset that contains a character is used. */
  subsets: FontSubset[];
}

interface EmbeddedFont {
  family: string;
  weight: number;
  chars: string;
  /** Base64 of the font file. */
  data: string;
}

export interface StartupFonts {
  /** Embedded fonts with the characters of the title screen. */
  fonts: EmbeddedFont[];
  /** Font files with the other characters of the game. */
  families: FontFamily[];
}

/** First and last code point. */
export type CodeRange = [from: number, to: number];

/** Parses the value of a CSS `unicode-range`: "U+4e00-4e20, U+4e3b". */
export function parseCssRanges(text: string): CodeRange[] {
  return text.split(',').map((part) => {
    const [from, to = from] = part.replace(/U\+|\s/gi, '').split('-');
    return [Number.parseInt(from, 16), Number.parseInt(to, 16)];
  });
}

/**
 * Encodes ranges in base 36: [[36, 40], [41, 41]] becomes "10-4,1". The first number is the distance from the end of the
 * previous range, the second one that from the first to the last character, if they differ.
 */
export function encodeRanges(ranges: CodeRange[]): string {
  let previousEnd = 0;
  return ranges
    .map(([from, to]) => {
      const gap = (from - previousEnd).toString(36);
      previousEnd = to;
      return to > from ? `${gap}-${(to - from).toString(36)}` : gap;
    })
    .join();
}

export function decodeRanges(text: string): CodeRange[] {
  let previousEnd = 0;
  return text.split(',').map((part) => {
    const [gap, span = '0'] = part.split('-');
    const from = previousEnd + Number.parseInt(gap, 36);
    previousEnd = from + Number.parseInt(span, 36);
    return [from, previousEnd];
  });
}
