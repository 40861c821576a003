// Breaks runs of text into lines. Chinese breaks anywhere but before closing signs, Latin between words.

import type { RunStyle, TextRun } from './markup';

export interface TextPiece {
  text: string;
  style: RunStyle;
  image?: TextRun['image'];
  x: number;
  width: number;
  size: number;
}

export interface Line {
  pieces: TextPiece[];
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

const WHITESPACE = /^[\t \u2000-\u2006\u2008-\u200a\u205f\u3000]$/;
const CJK = /[\u2e80-\u9fff\uac00-\ud7af\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef]/;
/** Units stay with their digits. */
const UNIT = /[万亿秒]/;
const NUMBER = /\d$/;
/** Signs that never begin a line. */
const CLOSING = /^[，。！？；：、）》】」』”’…,.!?;:)\]}%]/;
const CLOSING_END = /[，。！？；：、）》】」』”’…,.!?;:)\]}%]+$/;
/** Signs that never end a line. */
const OPENING = /[（《【「『“‘(]$/;

/** What grows and by how much: "攻击+5%", "攻击：+2.06万". */
const STAT_BONUS = /(\p{sc=Han}{1,6}[：:]?\+\d[\d.]*[%万亿秒]?)/u;

/** Parts that stay together on a line. */
function* splitBreakUnits(text: string): Generator<string> {
  for (const [i, part] of text.split(STAT_BONUS).entries())
    if (i % 2 === 1) yield part;
    else yield* splitWords(part);
}
function* splitWords(text: string): Generator<string> {
  let word = '';
  for (const char of text) {
    const alone = char === '\n' || char === '\r' || WHITESPACE.test(char) || CJK.test(char);
    const joins = CLOSING.test(char) || (UNIT.test(char) && NUMBER.test(word));
    if (word && (joins || (OPENING.test(word) && !/\s/.test(char)))) {
      word += char;
      continue;
    }
    if (alone || (word && (CJK.test(word) || WHITESPACE.test(word)))) {
      if (word) yield word;
      word = '';
    }
    if (char === '\n' || char === '\r') yield '\n';
    else word += char;
  }
  if (word) yield word;
}

/** What stays together on a line may have several colours. */
interface BreakUnit {
  parts: { text: string; run: TextRun; width: number }[];
  width: number;
}
const unitText = ({ parts }: BreakUnit): string => parts.map(({ text }) => text).join('');
/** A single letter, and what closes the sentence behind it. */
const isOrphan = (row: BreakUnit[]): boolean =>
  row.length === 1 && /^[\p{L}\p{N}]$/u.test(unitText(row[0]).replace(CLOSING_END, ''));

function buildLine(row: BreakUnit[], options: LayoutOptions): Line {
  const line: Line = { pieces: [], width: 0, size: 0, y: 0 };
  for (const { text, run, width } of row.flatMap(({ parts }) => parts)) {
    const size = run.image ? run.image.height : (run.style.size ?? options.size);
    const last = line.pieces.at(-1);
    if (last && !run.image && !last.image && last.style === run.style) {
      last.text += text;
      last.width += width;
    } else line.pieces.push({ text, style: run.style, image: run.image, x: line.width, width, size });
    line.width += width;
    line.size = Math.max(line.size, size);
  }
  line.size ||= options.size;
  return line;
}

export function layoutText(
  runs: TextRun[],
  options: LayoutOptions,
): { lines: Line[]; width: number; height: number; cutsNumber: boolean } {
  const rows: BreakUnit[][] = [];
  let cutsNumber = false;
  let row: BreakUnit[] = [];
  let filled = 0;
  /** Where the paragraph begins. */
  let first = 0;
  /** The line was broken at a blank, which is gone. */
  let isApart = false;

  const add = (word: BreakUnit): void => {
    row.push(word);
    filled += word.width;
  };
  const end = (): void => {
    rows.push(row);
    row = [];
    filled = 0;
    isApart = false;
  };
  const endParagraph = (): void => {
    const before = rows.length > first ? rows.at(-1)! : [];
    const last = before.at(-1);
    const isPart = last && !isApart && !WHITESPACE.test(unitText(last)) && isOrphan(row);
    // The line before gives one more: half a word is no line.
    if (isPart && before.length > 2 && filled + last.width <= options.wrap) row.unshift(before.pop()!);
    end();
    first = rows.length;
  };
  const widthOf = (text: string, style: RunStyle): number =>
    options.measure(text, style) + options.letterSpacing * [...text].length;

  let parts: BreakUnit['parts'] = [];
  const placeWord = (): void => {
    const word = { parts, width: parts.reduce((sum, part) => sum + part.width, 0) };
    parts = [];
    if (word.parts.length === 0) return;
    if (word.width > 0 && filled + word.width > options.wrap) {
      if (filled > 0) end();
      isApart = WHITESPACE.test(unitText(word));
      if (isApart) return;
    }
    if (word.width <= options.wrap) return add(word);
    for (const part of word.parts) {
      const { text, run, width } = part;
      if (run.image) {
        add({ parts: [part], width });
        continue;
      }
      // A word wider than the line breaks between letters.
      cutsNumber ||= /^-?\d|\+\d/.test(text);
      for (const char of text) {
        const step = widthOf(char, run.style);
        if (filled + step > options.wrap && filled > 0) end();
        add({ parts: [{ text: char, run, width: step }], width: step });
      }
    }
  };
  for (const run of runs) {
    if (run.image) {
      placeWord();
      parts.push({ text: '', run, width: run.image.width });
      continue;
    }
    for (const text of splitBreakUnits(run.text.replace(/\r\n/g, '\n'))) {
      const joins = CLOSING.test(text) || (text !== '\n' && OPENING.test(parts.at(-1)?.text ?? ''));
      if (!joins) placeWord();
      if (text === '\n') endParagraph();
      else parts.push({ text, run, width: widthOf(text, run.style) });
    }
  }
  placeWord();
  endParagraph();

  const lines = rows.map((each) => buildLine(each, options));
  let y = 0;
  let width = 0;
  for (const each of lines) {
    each.y = y;
    y += each.size + options.leading;
    width = Math.max(width, each.width - (each.width > 0 ? options.letterSpacing : 0));
  }
  return { lines, width, height: y - options.leading, cutsNumber };
}
