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

/**
 * Yields the words of a text, and "\n" for line breaks. A line may break between any two words. Most words are a single
 * Chinese character, a Latin word or a space: "say 你好！" has the words "say", " ", "你" and "好！".
 */
function* splitWords(text: string): Generator<string> {
  // `split` returns the matches of the pattern at odd indexes.
  for (const [i, part] of text.split(STAT_BONUS).entries())
    if (i % 2 === 1) yield part;
    else yield* splitPlainWords(part);
}
function* splitPlainWords(text: string): Generator<string> {
  let word = '';
  for (const char of text) {
    if (word && canBreakBetween(word, char)) {
      yield word;
      word = '';
    }
    if (char === '\n') yield char;
    else word += char;
  }
  if (word) yield word;
}

/** True for spaces and Chinese characters: lines may break before and after them. */
const isSeparate = (text: string): boolean => WHITESPACE.test(text) || CJK.test(text);

function canBreakBetween(word: string, char: string): boolean {
  if (CLOSING_MARK.test(char)) return false;
  if (UNIT_SIGN.test(char) && NUMBER.test(word)) return false;
  if (OPENING_MARK.test(word) && !/\s/.test(char)) return false;
  return char === '\n' || isSeparate(char) || isSeparate(word);
}

/** Text or an image that stays together on a line. Its parts may have different styles. */
interface Word {
  parts: WordPart[];
  width: number;
}
interface WordPart {
  text: string;
  run: TextRun;
  width: number;
}
const wordText = ({ parts }: Word): string => parts.map(({ text }) => text).join('');
/** True for a line with a single character, not counting closing punctuation. */
const isOrphan = (line: Word[]): boolean =>
  line.length === 1 && /^[\p{L}\p{N}]$/u.test(wordText(line[0]).replace(CLOSING_END, ''));

/** Moves a word down from the previous line if the last line is a single character. */
function avoidOrphan(previousLine: Word[], lastLine: Word[], maxWidth: number): void {
  if (!isOrphan(lastLine) || previousLine.length <= 2) return;
  const movedWord = previousLine.at(-1)!;
  const fits = lastLine[0].width + movedWord.width <= maxWidth;
  if (fits && !WHITESPACE.test(wordText(movedWord))) lastLine.unshift(previousLine.pop()!);
}

function buildLine(words: Word[], options: LayoutOptions): Line {
  const line: Line = { spans: [], width: 0, size: 0, y: 0 };
  for (const { text, run, width } of words.flatMap(({ parts }) => parts)) {
    const size = run.image ? run.image.height : (run.style.size ?? options.size);
    const lastSpan = line.spans.at(-1);
    if (lastSpan && !run.image && !lastSpan.image && lastSpan.style === run.style) {
      lastSpan.text += text;
      lastSpan.width += width;
    } else line.spans.push({ text, style: run.style, image: run.image, x: line.width, width, size });
    line.width += width;
    line.size = Math.max(line.size, size);
  }
  // Empty lines are as high as those with text.
  if (line.size === 0) line.size = options.size;
  return line;
}

type MeasureFunction = LayoutOptions['measure'];

/** Splits runs into paragraphs, and these into words, which may continue in the next run. */
function splitParagraphs(runs: TextRun[], measure: MeasureFunction): Word[][] {
  let paragraph: Word[] = [];
  const paragraphs = [paragraph];
  const addWord = (part: WordPart): void => void paragraph.push({ parts: [part], width: part.width });
  for (const run of runs) {
    if (run.image) {
      addWord({ text: '', run, width: run.image.width });
      continue;
    }
    for (const text of splitWords(run.text.replace(/\r\n?/g, '\n'))) {
      if (text === '\n') {
        paragraph = [];
        paragraphs.push(paragraph);
        continue;
      }
      const part = { text, run, width: measure(text, run.style) };
      const lastWord = paragraph.at(-1);
      const lastText = lastWord?.parts.at(-1)?.text ?? '';
      if (lastWord && (CLOSING_MARK.test(text) || OPENING_MARK.test(lastText))) {
        lastWord.parts.push(part);
        lastWord.width += part.width;
      } else addWord(part);
    }
  }
  return paragraphs;
}

/** Splits a word into its characters and images. */
const splitCharacters = ({ parts }: Word, measure: MeasureFunction): Word[] =>
  parts.flatMap((part) => {
    const { run } = part;
    if (run.image) return { parts: [part], width: part.width };
    return [...part.text].map((text) => {
      const width = measure(text, run.style);
      return { parts: [{ text, run, width }], width };
    });
  });

/** Breaks a paragraph into lines. */
function breakLines(words: Word[], maxWidth: number, measure: MeasureFunction): Word[][] {
  const lines: Word[][] = [];
  let line: Word[] = [];
  let lineWidth = 0;
  /** True if the last line break replaced a space. */
  let droppedSpace = false;
  const addWord = (word: Word): void => {
    line.push(word);
    lineWidth += word.width;
  };
  const endLine = (): void => {
    lines.push(line);
    line = [];
    lineWidth = 0;
    droppedSpace = false;
  };

  for (const word of words) {
    if (word.width > 0 && lineWidth + word.width > maxWidth) {
      if (lineWidth > 0) endLine();
      droppedSpace = WHITESPACE.test(wordText(word));
      if (droppedSpace) continue;
    }
    if (word.width <= maxWidth) {
      addWord(word);
      continue;
    }
    // Break words between characters if they are wider than a line.
    for (const character of splitCharacters(word, measure)) {
      if (lineWidth > 0 && lineWidth + character.width > maxWidth) endLine();
      addWord(character);
    }
  }

  if (!droppedSpace && lines.length > 0) avoidOrphan(lines.at(-1)!, line, maxWidth);
  endLine();
  return lines;
}

/**
 * Breaks runs into lines, and computes the position of each line. `splitsNumber` is true if a number is wider than a line,
 * so that it is split.
 */
export function layoutText(
  runs: TextRun[],
  options: LayoutOptions,
): { lines: Line[]; width: number; height: number; splitsNumber: boolean } {
  const { maxWidth, letterSpacing, leading } = options;
  const measure: MeasureFunction = (text, style) =>
    options.measure(text, style) + letterSpacing * [...text].length;
  const paragraphs = splitParagraphs(runs, measure);
  const lines = paragraphs
    .flatMap((words) => breakLines(words, maxWidth, measure))
    .map((words) => buildLine(words, options));
  let y = 0;
  let width = 0;
  for (const line of lines) {
    line.y = y;
    y += line.size + leading;
    // The last character of a line needs no space after it.
    if (line.width > 0) width = Math.max(width, line.width - letterSpacing);
  }
  const hasNumber = ({ parts }: Word): boolean => parts.some(({ text }) => /^-?\d|\+\d/.test(text));
  const splitsNumber = paragraphs.flat().some((word) => word.width > maxWidth && hasNumber(word));
  return { lines, width, height: y - leading, splitsNumber };
}
