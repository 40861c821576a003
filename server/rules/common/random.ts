// Random draws of rewards and cards.

import { randByWeight } from '../../../src/base/randomUtil';

export const pickRandom = <T>(list: readonly T[]): T => list[Math.floor(Math.random() * list.length)];

/** Returns a random row. Rows with a higher `weight` are more likely. */
export function pickByWeight<T extends { weight: number }>(rows: readonly T[]): T {
  const weights = rows.map(({ weight }) => weight);
  return rows[randByWeight(weights, Math.random)];
}
