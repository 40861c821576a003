// Detects memory leaks in battles: compares the heap after many battles with the heap after the first ones.

import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { installBuiltContent } from '../../battle/content';
import { play } from '../../battle/play';
import { createLevelParam, SimulatedPlayer } from '../../battle/simulatedPlayer';
import type { BenchmarkResult } from '../result';

const TEAM = { heroes: [101, 103, 201, 302, 401], level: 10, star: 1 };
/** Battles after which all permanent caches are filled. */
const WARM_UP_BATTLES = 200;
const BATTLE_COUNT = 200;
/** Maximum heap growth. It is absolute, because the heap also contains data of other benchmarks. */
const MAX_GROWTH_MB = 1;
const TICKS_PER_BATTLE = 450;
const BYTES_PER_MB = 1 << 20;

export function benchHeap(isSmokeTest = false): BenchmarkResult[] {
  const warmUpBattles = isSmokeTest ? 2 : WARM_UP_BATTLES;
  const battleCount = isSmokeTest ? 2 : BATTLE_COUNT;
  installBuiltContent();
  setFlagsFromString('--expose_gc');
  const collectGarbage = runInNewContext('gc') as () => void;
  const measureHeapAfter = (battles: number): number => {
    for (let i = 0; i < battles; i++) {
      const level = 1 + (i % 10);
      play(createLevelParam(TEAM, { level, seed: i }), {
        player: new SimulatedPlayer(i),
        maxTicks: TICKS_PER_BATTLE,
      });
    }
    collectGarbage();
    return process.memoryUsage().heapUsed / BYTES_PER_MB;
  };
  const heapBefore = measureHeapAfter(warmUpBattles);
  const heapAfter = measureHeapAfter(battleCount);
  return [
    {
      label: `heap after ${battleCount} more battles`,
      value: `${(heapAfter - heapBefore).toFixed(2)} MB more`,
      baseline: `${heapBefore.toFixed(1)} MB after ${warmUpBattles}`,
      ratio: heapAfter / heapBefore,
      limit: `under ${MAX_GROWTH_MB} MB more`,
      isMet: heapAfter - heapBefore < MAX_GROWTH_MB,
    },
  ];
}
