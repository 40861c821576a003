// Which file holds which letters. Written by the content build, read by the game.

interface FontSlice {
  /** "4e00-4e20,4e3b": code points in hexadecimal. */
  range: string;
  /** File name by weight. */
  files: Record<string, string>;
}

export interface FontFamily {
  family: string;
  slices: FontSlice[];
}

/** The letters of the first screens, which come along at once. */
export interface FirstFont {
  family: string;
  weight: number;
  chars: string;
  /** Base64 of the font file. */
  data: string;
}

export function parseRange(range: string): [number, number][] {
  return range.split(',').map((part) => {
    const [from, to = from] = part.split('-');
    return [Number.parseInt(from, 16), Number.parseInt(to, 16)];
  });
}
