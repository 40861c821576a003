/** Parameters of a linear congruential generator: multiplier, increment, modulus and seed. */
export interface RandInfo {
  a: number;
  c: number;
  m: number;
  s: number;
}

/** Returns the parameters for everything that must be reproducible, such as battles. The modulus is 2^31 - 1. */
export const randInfo = (s: number): RandInfo => ({ a: 1103515245, c: 12345, m: 2147483647, s });
/** Creates a generator with these parameters. */
export const createSeededRandom = (seed: number): RandomUtil => {
  const { a, c, m, s } = randInfo(seed);
  return new RandomUtil(a, c, m, s);
};

/** Returns (x * y) mod m for integers below 2^32, although x * y may exceed the safe integer range. */
function mulMod(x: number, y: number, m: number): number {
  // Multiplies the upper and lower 16 bits of x separately.
  const high = Math.floor(x / 65536);
  const low = x % 65536;
  return (((((high * y) % m) * 65536) % m) + ((low * y) % m)) % m;
}

const toUint32 = (value: number, fallback: number): number =>
  Number.isFinite(value) ? Math.floor(Math.abs(value)) % 2 ** 32 : fallback;

/**
 * Random numbers for battles: s = (a * s + c) mod m in exact integer arithmetic, so that the same seed gives the same
 * numbers in every browser and on the server.
 */
export class RandomUtil {
  private readonly _a: number;
  private readonly _c: number;
  private readonly _m: number;
  private _s: number;

  constructor(a: number, c: number, m: number, s: number) {
    this._m = Math.max(1, toUint32(m, /* fallback */ 1));
    this._a = toUint32(a, /* fallback */ 0) % this._m;
    this._c = toUint32(c, /* fallback */ 0) % this._m;
    this._s = toUint32(s, /* fallback */ 0) % this._m;
  }

  /** Current state. A generator with this seed continues the sequence. */
  get seed(): number {
    return this._s;
  }

  /** Returns an integer, 0 <= n < m, and advances the state once. */
  nextInt(): number {
    this._s = (mulMod(this._a, this._s, this._m) + this._c) % this._m;
    return this._s;
  }

  /** Returns a number, 0 <= n < 1, and advances the state once. */
  nextFloat(): number {
    return this.nextInt() / this._m;
  }
}

// Replays depend on how often the next two functions call `nextRandom`, because each call changes all later random
// numbers.

/** Shuffles the list in place. Calls `nextRandom` exactly length - 1 times. */
export function randArray<T>(list: T[], nextRandom: () => number): T[] {
  for (let i = list.length - 1; i > 0; i--) {
    const j = Math.floor(nextRandom() * (i + 1));
    const item = list[i];
    list[i] = list[j];
    list[j] = item;
  }
  return list;
}

/** Returns a random index by weight, or -1 if no weight is above 0. Calls `nextRandom` exactly once. */
export function randByWeight(weights: readonly number[], nextRandom: () => number): number {
  let total = 0;
  for (const weight of weights) if (weight > 0) total += weight;
  let remainingWeight = nextRandom() * total;
  let lastIndex = -1;
  for (let i = 0; i < weights.length; i++) {
    // Also skips NaN.
    if (!(weights[i] > 0)) continue;
    lastIndex = i;
    remainingWeight -= weights[i];
    if (remainingWeight < 0) return i;
  }
  // Rounding errors can leave a remainder after the last weight.
  return lastIndex;
}
