// All benchmarks by name. A smoke test only checks that they run. Its results are meaningless.

import { benchHeap } from './battle/heap';
import { benchBattle } from './battle/run';
import { benchVerdict } from './battle/verdict';
import { benchVerify } from './battle/verify';
import { benchFigures } from './figures/run';
import { benchMemory } from './memory';
import { benchPress } from './press';
import type { Result } from './result';
import { benchServer } from './server/run';
import { benchStart } from './start';
import { benchLists, benchScreens } from './ui/run';

export const benches: Record<string, (isSmokeTest?: boolean) => Result[] | Promise<Result[]>> = {
  battle: benchBattle,
  verify: benchVerify,
  verdict: benchVerdict,
  heap: benchHeap,
  figures: benchFigures,
  screens: benchScreens,
  lists: benchLists,
  server: benchServer,
  start: benchStart,
  press: benchPress,
  memory: benchMemory,
};
