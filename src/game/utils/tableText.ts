/** Replaces "\n" in texts of the tables with line breaks. */
export const lines = (text: string | undefined | null): string => (text ?? '').replaceAll('\\n', '\n');

const NUMBER = /[+-]?\d+(\.\d+)?[%秒]?/g;
/** Like `lines`, but also highlights numbers, for labels that support markup. */
export const highlightNumbers = (text: string | undefined | null): string =>
  lines(text).replace(NUMBER, '[color=#c2410c]$&[/color]');
