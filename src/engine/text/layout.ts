// Breaks runs of text into lines. Chinese breaks anywhere but before closing signs, Latin between words.

import type { RunStyle, TextRun } from './markup';

export interface Piece {
  text: string;
  style: RunStyle;
  image?: TextRun['image'];
  x: number;
  width: number;
  size: number;
}

export interface Line {
  pieces: Piece[];
  width: number;
  /** Font size of the largest piece. */
  size: number;
  /** Top of the line. */
  y: number;
}

export interface LayoutOptions {
  size: number;
  leading: number;
  letterSpacing: number;
  /** Width at which lines break; Infinity for none. */
  wrap: number;
  measure(text: string, style: RunStyle): number;
}

const BLANK = /^[\t \u2000-\u2006\u2008-\u200a\u205f\u3000]$/;
const WIDE = /[\u2e80-\u9fff\uac00-\ud7af\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef]/;
/** Signs that never begin a line. */
const CLOSING = /^[，。！？；：、）》】」』”’…,.!?;:)\]}%]$/;

/** Parts that stay together on a line. */
function* words(text: string): Generator<string> {
  let word = '';
  for (const char of text) {
    const alone = char === '\n' || char === '\r' || BLANK.test(char) || WIDE.test(char);
    if (word && CLOSING.test(char)) {
      word += char;
      continue;
    }
    if (alone || (word && (WIDE.test(word) || BLANK.test(word)))) {
      if (word) yield word;
      word = '';
    }
    if (char === '\n' || char === '\r') yield '\n';
    else word += char;
  }
  if (word) yield word;
}

export function layoutText(
  runs: TextRun[],
  options: LayoutOptions,
): { lines: Line[]; width: number; height: number } {
  const lines: Line[] = [];
  let line: Line = { pieces: [], width: 0, size: 0, y: 0 };

  const place = (text: string, run: TextRun, width: number): void => {
    const size = run.image ? run.image.height : (run.style.size ?? options.size);
    const last = line.pieces.at(-1);
    if (last && !run.image && !last.image && last.style === run.style) {
      last.text += text;
      last.width += width;
    } else line.pieces.push({ text, style: run.style, image: run.image, x: line.width, width, size });
    line.width += width;
    line.size = Math.max(line.size, size);
  };
  const end = (): void => {
    lines.push(line);
    line = { pieces: [], width: 0, size: 0, y: 0 };
  };
  const widthOf = (text: string, style: RunStyle): number =>
    options.measure(text, style) + options.letterSpacing * [...text].length;

  for (const run of runs) {
    if (run.image) {
      if (line.width + run.image.width > options.wrap && line.width > 0) end();
      place('', run, run.image.width);
      continue;
    }
    for (const word of words(run.text.replace(/\r\n/g, '\n'))) {
      if (word === '\n') {
        end();
        continue;
      }
      const width = widthOf(word, run.style);
      if (line.width + width <= options.wrap) {
        place(word, run, width);
        continue;
      }
      if (line.width > 0) end();
      if (BLANK.test(word)) continue;
      if (width <= options.wrap) {
        place(word, run, width);
        continue;
      }
      // A word wider than the line breaks between letters.
      for (const char of word) {
        const step = widthOf(char, run.style);
        if (line.width + step > options.wrap && line.width > 0) end();
        place(char, run, step);
      }
    }
  }
  end();

  let y = 0;
  let width = 0;
  for (const each of lines) {
    each.size ||= options.size;
    each.y = y;
    y += each.size + options.leading;
    width = Math.max(width, each.width - (each.width > 0 ? options.letterSpacing : 0));
  }
  return { lines, width, height: y - options.leading };
}
