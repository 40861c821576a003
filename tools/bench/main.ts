// npm run bench: checks performance limits. Each value has a baseline from the same run.

import { parseArguments } from '../cliArguments';
import { benches } from './benches';
import { type BenchmarkResult, COLUMN_HEADS, formatLine } from './result';

const names = parseArguments();
const unknownName = names.find((name) => !Object.hasOwn(benches, name));
if (unknownName) {
  console.error(`Unknown benchmark "${unknownName}". Available: ${Object.keys(benches).join(', ')}.`);
  process.exit(1);
}

/** Other programs on a busy host can disturb a measurement, but a slower game misses its limit each time. */
const MAX_ATTEMPTS = 3;

/** Runs a benchmark, and repeats it for the limits that it has missed. */
async function run(name: string): Promise<BenchmarkResult[]> {
  let results = await benches[name]();
  for (let attempt = 2; attempt <= MAX_ATTEMPTS && !results.every(({ isMet }) => isMet); attempt++) {
    const repeated = await benches[name]();
    results = results.map((result, i) => (result.isMet ? result : repeated[i]));
  }
  return results;
}

console.log(formatLine(COLUMN_HEADS));
// Run sequentially, because benchmarks would slow each other down.
for (const name of names.length > 0 ? names : Object.keys(benches)) {
  try {
    for (const { label, value, baseline, ratio, limit, isMet } of await run(name)) {
      console.log(
        formatLine([
          label,
          value,
          baseline,
          ratio.toFixed(ratio < 10 ? 2 : 0),
          limit,
          isMet ? 'ok' : 'MISSED',
        ]),
      );
      if (!isMet) process.exitCode = 1;
    }
  } catch (error) {
    console.log(formatLine([name, 'FAILED', (error as Error).message]));
    process.exitCode = 1;
  }
}
// Exit explicitly, because failed benchmarks may leave servers or browsers open.
process.exit();
