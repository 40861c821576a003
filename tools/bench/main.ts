// npm run bench: checks performance limits. Each value has a baseline from the same run.

import { parseArguments } from '../cliArguments';
import { benches } from './benches';
import { COLUMN_HEADS, formatLine } from './result';

const names = parseArguments();
const unknownName = names.find((name) => !Object.hasOwn(benches, name));
if (unknownName) {
  console.error(`Unknown benchmark "${unknownName}". Available: ${Object.keys(benches).join(', ')}.`);
  process.exit(1);
}
console.log(formatLine(COLUMN_HEADS));
// Run sequentially, because benchmarks would slow each other down.
for (const name of names.length > 0 ? names : Object.keys(benches)) {
  try {
    for (const { label, value, baseline, ratio, limit, isMet } of await benches[name]())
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
  } catch (error) {
    console.log(formatLine([name, 'FAILED', (error as Error).message]));
    process.exitCode = 1;
  }
}
// Exit explicitly, because failed benchmarks may leave servers or browsers open.
process.exit();
