import { reportError } from '../../base/report';
import { TextNode } from '../../engine/display/textNode';
import type { UIText } from '../../engine/ui/uiText';

const HEX_DIGITS = '0123456789abcdef';
const DIGITS = ['零', '一', '二', '三', '四', '五', '六', '七', '八', '九'];
/** Units of the digits in a Chinese number, from right to left. */
const DIGIT_UNITS = [
  '',
  '十',
  '百',
  '千',
  '万',
  '十',
  '百',
  '千',
  '亿',
  '十',
  '百',
  '千',
  '万',
  '十',
  '百',
  '千',
  '亿',
];
const LOG_COLORS: Record<string, string> = { red: '\x1b[31m', green: '\x1b[32m', yellow: '\x1b[33m' };
/** Rounds to hundredths before `toFixed`, which would round 1.005 down because of its binary representation. */
const formatInUnits = (count: number, unit: number): string =>
  (Math.round(count / (unit / 100)) / 100).toFixed(2);

/** Formats and converts texts. */
export const StringUtils = {
  /** Formats a number with at most six characters, such as "12K" or "3M". */
  processCountStr(count: number): string {
    if (count <= 9999) return String(count);
    if (count <= 99_999_999) return `${Math.floor(count / 1000)}K`;
    return count <= 99_999_999_999 ? `${Math.floor(count / 1_000_000)}M` : '99999M';
  },
  /** Formats a number in short, such as "1.23万". By convention of this game, 兆 is 10^11 and not 10^12. */
  processCountStrChinese(count: number): string {
    if (count < 1e4) return String(count);
    if (count < 1e8) return `${formatInUnits(count, 1e4)}万`;
    return count < 1e11 ? `${formatInUnits(count, 1e8)}亿` : `${formatInUnits(count, 1e11)}兆`;
  },
  copy(text: string): void {
    const copyWithTextArea = (): void => {
      const textArea = document.createElement('textarea');
      textArea.value = text;
      textArea.style.cssText = 'position:fixed;opacity:0';
      document.body.append(textArea);
      textArea.select();
      document.execCommand('copy');
      textArea.remove();
    };
    // Only pages with HTTPS can access the clipboard.
    if (navigator.clipboard) navigator.clipboard.writeText(text).catch(copyWithTextArea);
    else copyWithTextArea();
  },

  // All below is unused so far, meant for screens that measure texts, spell out numbers, or encode flags.
  /** Returns the length of a text, in which all but Latin characters count twice. */
  getByteLen: (text: string): number =>
    [...text].reduce((sum, char) => sum + (char.codePointAt(0)! < 0x100 ? 1 : 2), 0),
  /** Returns the number of lines of a text in a label, optionally at another width. */
  checkTxtLineNum({ node, width: labelWidth }: UIText, text: string, width = labelWidth): number {
    const measuringNode = new TextNode({ ...node.format, autoSize: 'none' });
    measuringNode.setSize(width, 0);
    measuringNode.text = text;
    const { lineCount } = measuringNode;
    measuringNode.destroy();
    return lineCount;
  },
  /** Spells out a number: 10203 is "一万零二百零三". */
  numToChineseNum(value: number): string {
    if (!value) return DIGITS[0];
    const digits = [...String(Math.trunc(value))].reverse();
    const text = digits.reduce(
      (rest, digit, position) => DIGITS[Number(digit)] + DIGIT_UNITS[position] + rest,
      '',
    );
    // Each digit has its unit now: "一万零千二百零十三". The rest removes the units of zeros, and superfluous zeros.
    return text
      .replace(/零[千百十]/g, '零')
      .replace(/十零/g, '十')
      .replace(/零+/g, '零')
      .replace(/零亿/g, '亿')
      .replace(/零万/g, '万')
      .replace(/亿万/g, '亿')
      .replace(/零+$/, '')
      .replace(/^一十/, '十');
  },
  /** Encodes flags as hexadecimal digits of four flags each, the first one in the lowest bit: [true, false, true] is "5". */
  convertFlagArr2Str(flags: boolean[]): string {
    let text = '';
    for (let i = 0; i < flags.length; i += 4) {
      let digit = 0;
      for (const [bit, flag] of flags.slice(i, i + 4).entries()) if (flag) digit += 1 << bit;
      text += HEX_DIGITS[digit];
    }
    return text;
  },
  convertStr2FlagArr(text: string): boolean[] {
    const digits = [...text.toLowerCase()].map((char) => HEX_DIGITS.indexOf(char));
    if (digits.includes(-1)) {
      reportError(`convert flag str fail!${text}`);
      return [];
    }
    return digits.flatMap((digit) => [0, 1, 2, 3].map((bit) => (digit & (1 << bit)) !== 0));
  },
  splitStr: (text: string, separator = ':'): string[] => text.split(separator),
  getLogColor: (text: string, color = 'red'): string => `${LOG_COLORS[color] ?? ''}${text}\x1b[0m`,
  getFileNameWithoutExtension: (path: string): string =>
    path.slice(path.lastIndexOf('/') + 1).replace(/\..*$/, ''),
};
