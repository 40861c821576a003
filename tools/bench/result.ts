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

const HEAD = ['', 'measured', 'beside', 'ratio', 'goal', ''];

export function tableOf(results: readonly Result[]): string {
  const rows = results.map(({ what, value, baseline, ratio, goal, good }) => [
    what,
    value,
    baseline,
    ratio.toFixed(ratio < 10 ? 2 : 0),
    goal,
    good ? 'ok' : 'MISSED',
  ]);
  const widths = HEAD.map((_, i) => Math.max(...[HEAD, ...rows].map((row) => row[i].length)));
  return [HEAD, ...rows]
    .map((row) =>
      row
        .map((cell, i) => cell.padEnd(widths[i]))
        .join('  ')
        .trimEnd(),
    )
    .join('\n');
}
