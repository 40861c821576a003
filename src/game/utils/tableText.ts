/** Puts line breaks into a text of the tables, which write them as a backslash and an n. */
export const lines = (text: string | undefined | null): string => (text ?? '').replaceAll('\\n', '\n');

const NUMBER = /[+-]?\d+(\.\d+)?[%秒]?/g;
/** The same for marked-up texts, with all numbers in colour. */
export const highlightNumbers = (text: string | undefined | null): string =>
  lines(text).replace(NUMBER, '[color=#c2410c]$&[/color]');
