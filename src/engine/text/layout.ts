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
/** What digits count belongs to them. */
const UNIT = /[万亿秒]/;
const NUMBER = /\d$/;
/** Signs that never begin a line. */
const CLOSING = /^[，。！？；：、）》】」』”’…,.!?;:)\]}%]/;

/** Parts that stay together on a line. */
function* words(text: string): Generator<string> {
  let word = '';
  for (const char of text) {
    const alone = char === '\n' || char === '\r' || BLANK.test(char) || WIDE.test(char);
    if (word && (CLOSING.test(char) || (UNIT.test(char) && NUMBER.test(word)))) {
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

/** What stays together on a line may have several colours. */
type Word = { text: string; run: TextRun; width: number }[];

export function layoutText(
  runs: TextRun[],
  options: LayoutOptions,
): { lines: Line[]; width: number; height: number; cutsNumber: boolean } {
  const lines: Line[] = [];
  let cutsNumber = false;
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

  let word: Word = [];
  const placeWord = (): void => {
    const parts = word;
    word = [];
    const width = parts.reduce((sum, part) => sum + part.width, 0);
    if (width > 0 && line.width + width > options.wrap) {
      if (line.width > 0) end();
      if (parts.length === 1 && BLANK.test(parts[0].text)) return;
    }
    for (const { text, run, width: own } of parts) {
      if (run.image || width <= options.wrap) {
        place(text, run, own);
        continue;
      }
      // A word wider than the line breaks between letters.
      cutsNumber ||= /^[+-]?\d/.test(text);
      for (const char of text) {
        const step = widthOf(char, run.style);
        if (line.width + step > options.wrap && line.width > 0) end();
        place(char, run, step);
      }
    }
  };
  for (const run of runs) {
    if (run.image) {
      placeWord();
      word.push({ text: '', run, width: run.image.width });
      continue;
    }
    for (const text of words(run.text.replace(/\r\n/g, '\n'))) {
      if (!CLOSING.test(text)) placeWord();
      if (text === '\n') end();
      else word.push({ text, run, width: widthOf(text, run.style) });
    }
  }
  placeWord();
  end();

  let y = 0;
  let width = 0;
  for (const each of lines) {
    each.size ||= options.size;
    each.y = y;
    y += each.size + options.leading;
    width = Math.max(width, each.width - (each.width > 0 ? options.letterSpacing : 0));
  }
  return { lines, width, height: y - options.leading, cutsNumber };
}
