// Random tests. `SEEDS=3` or `SEEDS=1-200` repeats those with these seeds.

import { RandomUtil } from '../src/base/randomUtil';

/** Returns the seeds of this run, by default those up to `defaultCount`. */
export function readSeeds(defaultCount: number): number[] {
  const { SEEDS = `1-${defaultCount}` } = process.env;
  const [first, last = first] = SEEDS.split('-').map(Number);
  return Array.from({ length: last - first + 1 }, (_, index) => first + index);
}

export type RandomFunction = () => number;
/** Returns a function like `Math.random` that always returns the same numbers for a seed. */
export function createRandom(seed: number): RandomFunction {
  const random = new RandomUtil(1_103_515_245, 12_345, 2 ** 31, seed);
  return () => random.nextFloat();
}
