/** Line of the result table. */
export interface BenchmarkResult {
  label: string;
  value: string;
  /** Measured in the same run, so that a slow or busy host affects both values. */
  baseline: string;
  ratio: number;
  limit: string;
  isMet: boolean;
}

export const formatMs = (value: number): string => `${value.toFixed(2)} ms`;

export const median = (values: readonly number[]): number =>
  [...values].sort((a, b) => a - b)[values.length >> 1];

/** Returns the 10th percentile, because a busy host interrupts most of the other measurements. */
export const fastTime = (times: readonly number[]): number =>
  [...times].sort((a, b) => a - b)[Math.floor(times.length / 10)];

export const COLUMN_HEADS = ['', 'measured', 'baseline', 'ratio', 'limit'];
/** Column widths. They are fixed, because each line is printed as soon as it is available. */
const COLUMN_WIDTHS = [66, 18, 40, 6, 21];

export const formatLine = (cells: readonly string[]): string =>
  cells
    .map((cell, i) => cell.padEnd(COLUMN_WIDTHS[i] ?? 0))
    .join('  ')
    .trimEnd();
