// npm run bench: the figures that the game must keep, each beside a baseline of the same run.

import { applySettings } from '../cliArguments';
import { benches } from './benches';
import { HEAD, lineOf } from './result';

const asked = applySettings();
const unknown = asked.find((name) => !Object.hasOwn(benches, name));
if (unknown) {
  console.error(`There is no benchmark "${unknown}", only ${Object.keys(benches).join(', ')}.`);
  process.exit(1);
}
console.log(lineOf(HEAD));
// One after the other: they would slow each other down.
for (const name of asked.length > 0 ? asked : Object.keys(benches)) {
  try {
    for (const { what, value, baseline, ratio, goal, good } of await benches[name]())
      console.log(
        lineOf([what, value, baseline, ratio.toFixed(ratio < 10 ? 2 : 0), goal, good ? 'ok' : 'MISSED']),
      );
  } catch (error) {
    console.log(lineOf([name, 'FAILED', (error as Error).message]));
    process.exitCode = 1;
  }
}
// One that has failed may have left something open.
process.exit();
