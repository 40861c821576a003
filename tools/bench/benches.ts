// All benchmarks by name. A smoke test only checks that they run. Its results are meaningless.

import { benchHeap } from './battle/heap';
import { benchBattle } from './battle/run';
import { benchVerification } from './battle/verification';
import { benchCharacters } from './characters/run';
import { benchMemory } from './memory';
import type { BenchmarkResult } from './result';
import { benchRankings } from './server/rankings';
import { benchServer } from './server/run';
import { benchStart } from './start';
import { benchTap } from './tap';
import { benchUI } from './ui/run';

export const benches: Record<
  string,
  (isSmokeTest?: boolean) => BenchmarkResult[] | Promise<BenchmarkResult[]>
> = {
  battle: benchBattle,
  verdict: benchVerification,
  heap: benchHeap,
  characters: benchCharacters,
  ui: benchUI,
  server: benchServer,
  rankings: benchRankings,
  start: benchStart,
  press: benchTap,
  memory: benchMemory,
};
