/** Replaces "\n" in texts of the tables with line breaks. */
export const unescapeLineBreaks = (text: string | undefined | null): string =>
  (text ?? '').replaceAll('\\n', '\n');

const NUMBER = /[+-]?\d+(\.\d+)?[%秒]?/g;
/** Like `unescapeLineBreaks`, but also highlights numbers, for labels that support markup. */
export const highlightNumbers = (text: string | undefined | null): string =>
  unescapeLineBreaks(text).replace(NUMBER, '[color=#c2410c]$&[/color]');
