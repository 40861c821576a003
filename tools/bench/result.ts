/** One line of the table. */
export interface Result {
  what: string;
  value: string;
  /** Measured in the same run, so that a slow or busy machine slows down both. */
  baseline: string;
  ratio: number;
  goal: string;
  good: boolean;
}

export const ms = (value: number): string => `${value.toFixed(2)} ms`;

export const median = (values: readonly number[]): number =>
  [...values].sort((a, b) => a - b)[values.length >> 1];

export const HEAD = ['', 'measured', 'beside', 'ratio', 'goal'];
/** Widths of the columns. They are fixed, since each line is printed as soon as it is known. */
const WIDTHS = [66, 18, 40, 6, 21];

export const lineOf = (cells: readonly string[]): string =>
  cells
    .map((cell, i) => cell.padEnd(WIDTHS[i] ?? 0))
    .join('  ')
    .trimEnd();
