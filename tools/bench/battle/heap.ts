// Whether battles leave something behind: the heap after many battles beside the heap after the first ones.

import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { installBuiltContent } from '../../battle/content';
import { play } from '../../battle/play';
import { levelParam, SimulatedPlayer } from '../../battle/simulatedPlayer';
import type { Result } from '../result';

const TEAM = { heroes: [101, 103, 201, 302, 401], level: 10, star: 1 };
/** After so many battles, everything is there that is built once and kept for good. */
const WARM_UP_BATTLES = 200;
const BATTLES = 200;
/**
 * MB by which the heap may grow. That isn't told as a share of the heap, which also holds what other benches have
 * loaded.
 */
const MAX_GROWTH_MB = 1;
const TICKS = 450;
const MB = 1 << 20;

export function benchHeap(isShort = false): Result[] {
  const [first, more] = isShort ? [2, 2] : [WARM_UP_BATTLES, BATTLES];
  installBuiltContent();
  setFlagsFromString('--expose_gc');
  const collect = runInNewContext('gc') as () => void;
  const heapAfter = (battles: number): number => {
    for (let i = 0; i < battles; i++) {
      const level = 1 + (i % 10);
      play(levelParam(TEAM, level, i), { player: new SimulatedPlayer(i), maxTicks: TICKS });
    }
    collect();
    return process.memoryUsage().heapUsed / MB;
  };
  const before = heapAfter(first);
  const after = heapAfter(more);
  return [
    {
      what: `heap after ${more} more battles`,
      value: `${(after - before).toFixed(2)} MB more`,
      baseline: `${before.toFixed(1)} MB after ${first}`,
      ratio: after / before,
      goal: `under ${MAX_GROWTH_MB} MB more`,
      good: after - before < MAX_GROWTH_MB,
    },
  ];
}
