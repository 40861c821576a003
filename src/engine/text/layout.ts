// Breaks text into lines. Chinese text breaks anywhere except before closing punctuation, Latin text between words.

import type { RunStyle, TextRun } from './markup';

export interface TextSpan {
  text: string;
  style: RunStyle;
  image?: TextRun['image'];
  x: number;
  width: number;
  size: number;
}

export interface Line {
  spans: TextSpan[];
  width: number;
  /** Font size of the largest span. */
  size: number;
  /** Top of the line. */
  y: number;
}

export interface LayoutOptions {
  size: number;
  leading: number;
  letterSpacing: number;
  /** Maximum line width. Infinity: no wrapping. */
  maxWidth: number;
  measure(text: string, style: RunStyle): number;
}

const WHITESPACE = /^[\t \u2000-\u2006\u2008-\u200a\u205f\u3000]$/;
const CJK = /[\u2e80-\u9fff\uac00-\ud7af\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef]/;
/** Units that stay on the line of their number. */
const UNIT_SIGN = /[万亿秒]/;
const NUMBER = /\d$/;
/** Punctuation that never starts a line. */
const CLOSING_MARK = /^[，。！？；：、）》】」』”’…,.!?;:)\]}%]/;
const CLOSING_END = /[，。！？；：、）》】」』”’…,.!?;:)\]}%]+$/;
/** Punctuation that never ends a line. */
const OPENING_MARK = /[（《【「『“‘(]$/;

/** A stat with its bonus, which stay together: "攻击+5%", "攻击：+2.06万". */
const STAT_BONUS = /(\p{sc=Han}{1,6}[：:]?\+\d[\d.]*[%万亿秒]?)/u;

/** Yields the parts of a text between which a line may break. */
function* splitBreakUnits(text: string): Generator<string> {
  // `split` returns the matches of the pattern at odd indexes.
  for (const [i, part] of text.split(STAT_BONUS).entries())
    if (i % 2 === 1) yield part;
    else yield* splitWords(part);
}
function* splitWords(text: string): Generator<string> {
  let word = '';
  for (const char of text) {
    const isSingle = char === '\n' || WHITESPACE.test(char) || CJK.test(char);
    const staysAttached = CLOSING_MARK.test(char) || (UNIT_SIGN.test(char) && NUMBER.test(word));
    if (word && (staysAttached || (OPENING_MARK.test(word) && !/\s/.test(char)))) {
      word += char;
      continue;
    }
    if (isSingle || (word && (CJK.test(word) || WHITESPACE.test(word)))) {
      if (word) yield word;
      word = '';
    }
    if (char === '\n') yield char;
    else word += char;
  }
  if (word) yield word;
}

/** Text that stays together on a line. Its parts may have different styles. */
interface BreakUnit {
  parts: { text: string; run: TextRun; width: number }[];
  width: number;
}
const unitText = ({ parts }: BreakUnit): string => parts.map(({ text }) => text).join('');
/** True for a line with a single character, not counting closing punctuation. */
const isOrphan = (lineUnits: BreakUnit[]): boolean =>
  lineUnits.length === 1 && /^[\p{L}\p{N}]$/u.test(unitText(lineUnits[0]).replace(CLOSING_END, ''));

function buildLine(lineUnits: BreakUnit[], options: LayoutOptions): Line {
  const line: Line = { spans: [], width: 0, size: 0, y: 0 };
  for (const { text, run, width } of lineUnits.flatMap(({ parts }) => parts)) {
    const size = run.image ? run.image.height : (run.style.size ?? options.size);
    const lastSpan = line.spans.at(-1);
    if (lastSpan && !run.image && !lastSpan.image && lastSpan.style === run.style) {
      lastSpan.text += text;
      lastSpan.width += width;
    } else line.spans.push({ text, style: run.style, image: run.image, x: line.width, width, size });
    line.width += width;
    line.size = Math.max(line.size, size);
  }
  line.size ||= options.size;
  return line;
}

/** Breaks runs into lines, and computes the position of each line. */
export function layoutText(
  runs: TextRun[],
  options: LayoutOptions,
): { lines: Line[]; width: number; height: number; splitsNumber: boolean } {
  const lineUnitLists: BreakUnit[][] = [];
  let splitsNumber = false;
  let lineUnits: BreakUnit[] = [];
  let lineWidth = 0;
  /** Index of the paragraph's first line. */
  let paragraphStart = 0;
  /** True if the last line break replaced a space. */
  let droppedSpace = false;

  const addUnit = (unit: BreakUnit): void => {
    lineUnits.push(unit);
    lineWidth += unit.width;
  };
  const endLine = (): void => {
    lineUnitLists.push(lineUnits);
    lineUnits = [];
    lineWidth = 0;
    droppedSpace = false;
  };
  const endParagraph = (): void => {
    const previousLine = lineUnitLists.length > paragraphStart ? lineUnitLists.at(-1)! : [];
    const lastUnit = previousLine.at(-1);
    const breaksWithoutSpace = lastUnit && !droppedSpace && !WHITESPACE.test(unitText(lastUnit));
    const canMoveUnit =
      breaksWithoutSpace && previousLine.length > 2 && lineWidth + lastUnit.width <= options.maxWidth;
    // Move a word or character down from the previous line, so that the last line isn't a single character.
    if (canMoveUnit && isOrphan(lineUnits)) lineUnits.unshift(previousLine.pop()!);
    endLine();
    paragraphStart = lineUnitLists.length;
  };
  const widthOf = (text: string, style: RunStyle): number =>
    options.measure(text, style) + options.letterSpacing * [...text].length;

  /** Parts of the current word, which may continue in the next run. */
  let parts: BreakUnit['parts'] = [];
  /** Adds the current word to the line, or starts a new line if it doesn't fit. */
  const placeWord = (): void => {
    const word = { parts, width: parts.reduce((sum, part) => sum + part.width, 0) };
    parts = [];
    if (word.parts.length === 0) return;
    if (word.width > 0 && lineWidth + word.width > options.maxWidth) {
      if (lineWidth > 0) endLine();
      droppedSpace = WHITESPACE.test(unitText(word));
      if (droppedSpace) return;
    }
    if (word.width <= options.maxWidth) return addUnit(word);
    for (const part of word.parts) {
      const { text, run, width } = part;
      if (run.image) {
        addUnit({ parts: [part], width });
        continue;
      }
      // Break words between characters if they are wider than a line.
      splitsNumber ||= /^-?\d|\+\d/.test(text);
      for (const char of text) {
        const charWidth = widthOf(char, run.style);
        if (lineWidth + charWidth > options.maxWidth && lineWidth > 0) endLine();
        addUnit({ parts: [{ text: char, run, width: charWidth }], width: charWidth });
      }
    }
  };
  for (const run of runs) {
    if (run.image) {
      placeWord();
      parts.push({ text: '', run, width: run.image.width });
      continue;
    }
    for (const text of splitBreakUnits(run.text.replace(/\r\n?/g, '\n'))) {
      const staysAttached =
        CLOSING_MARK.test(text) || (text !== '\n' && OPENING_MARK.test(parts.at(-1)?.text ?? ''));
      if (!staysAttached) placeWord();
      if (text === '\n') endParagraph();
      else parts.push({ text, run, width: widthOf(text, run.style) });
    }
  }
  placeWord();
  endParagraph();

  const lines = lineUnitLists.map((line) => buildLine(line, options));
  let y = 0;
  let width = 0;
  for (const line of lines) {
    line.y = y;
    y += line.size + options.leading;
    width = Math.max(width, line.width - (line.width > 0 ? options.letterSpacing : 0));
  }
  return { lines, width, height: y - options.leading, splitsNumber };
}
