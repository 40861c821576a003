// Which file holds which letters. Written by the content build, read by the game.

interface FontSlice {
  /** See `decodeRanges`. */
  range: string;
  /** File name by weight. */
  files: Record<string, string>;
}

export interface FontFamily {
  family: string;
  /** The first one that has a letter gives it. */
  slices: FontSlice[];
}

interface EmbeddedFont {
  family: string;
  weight: number;
  chars: string;
  /** Base64 of the font file. */
  data: string;
}

/** What comes with the title: its letters, and which files have the other letters of the game. */
export interface StartupFonts {
  fonts: EmbeddedFont[];
  families: FontFamily[];
}

/** Code points, first and last. */
export type CodeRange = [from: number, to: number];

/** Reads ranges of letters as style sheets write them: "U+4e00-4e20, U+4e3b". */
export function parseCssRanges(text: string): CodeRange[] {
  return text.split(',').map((part) => {
    const [from, to = from] = part.replace(/U\+|\s/gi, '').split('-');
    return [Number.parseInt(from, 16), Number.parseInt(to, 16)];
  });
}

/** Steps, which are small numbers: from the end of a range to the next one, and to its own end when it has several. */
export function encodeRanges(ranges: CodeRange[]): string {
  let at = 0;
  return ranges
    .map(([from, to]) => {
      const step = (from - at).toString(36);
      at = to;
      return to > from ? `${step}-${(to - from).toString(36)}` : step;
    })
    .join();
}

export function decodeRanges(text: string): CodeRange[] {
  let at = 0;
  return text.split(',').map((part) => {
    const [step, length = '0'] = part.split('-');
    const from = at + Number.parseInt(step, 36);
    at = from + Number.parseInt(length, 36);
    return [from, at];
  });
}
