// npm run bench: the figures that the game must keep, each beside a baseline of the same run.

import { takeSettings } from '../words';
import { benchHeap } from './battle/heap';
import { benchBattle } from './battle/run';
import { benchVerdict } from './battle/verdict';
import { benchVerify } from './battle/verify';
import { benchFigures } from './figures/run';
import { benchMemory } from './memory';
import { benchPress } from './press';
import { type Result, tableOf } from './result';
import { benchServer } from './server/run';
import { benchStart } from './start';
import { benchLists, benchScreens } from './ui/run';

const benches: Record<string, () => Result[] | Promise<Result[]>> = {
  battle: benchBattle,
  verify: benchVerify,
  verdict: benchVerdict,
  heap: benchHeap,
  figures: () => benchFigures(),
  screens: () => benchScreens(),
  lists: () => benchLists(),
  server: benchServer,
  start: benchStart,
  press: () => benchPress(),
  memory: benchMemory,
};

const asked = takeSettings();
const unknown = asked.find((name) => !Object.hasOwn(benches, name));
if (unknown) {
  console.error(`There is no benchmark "${unknown}", only ${Object.keys(benches).join(', ')}.`);
  process.exit(1);
}
const results: Result[] = [];
// One after the other: they would slow each other down.
for (const name of asked.length > 0 ? asked : Object.keys(benches)) results.push(...(await benches[name]()));
console.log(tableOf(results));
