/** Tables write a line break as a backslash and an n. */
export const lines = (text: string | undefined | null): string => (text ?? '').replaceAll('\\n', '\n');

const NUMBER = /[+-]?\d+(\.\d+)?[%秒]?/g;
/** The same for marked-up text, in which numbers stand out. */
export const numberedLines = (text: string | undefined | null): string =>
  lines(text).replace(NUMBER, '[color=#c2410c]$&[/color]');
