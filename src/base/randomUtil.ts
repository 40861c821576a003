// The battle's random numbers: s = (a * s + c) mod m in exact whole-number arithmetic, so that the same seed
// gives the same numbers in every browser and on the server.

export interface RandInfo {
  a: number;
  c: number;
  m: number;
  s: number;
}

/** The numbers by which battles draw, and all else that must come out the same again. */
export const randInfo = (s: number): RandInfo => ({ a: 1103515245, c: 12345, m: 2147483647, s });
export const randomFrom = (seed: number): RandomUtil => {
  const { a, c, m, s } = randInfo(seed);
  return new RandomUtil(a, c, m, s);
};

/** (x * y) mod m for whole numbers below 2^32, although x * y may exceed what a number can hold exactly. */
function mulMod(x: number, y: number, m: number): number {
  const high = Math.floor(x / 65536);
  const low = x % 65536;
  return (((((high * y) % m) * 65536) % m) + ((low * y) % m)) % m;
}

const whole = (value: number, fallback: number): number =>
  Number.isFinite(value) ? Math.floor(Math.abs(value)) % 4294967296 : fallback;

export class RandomUtil {
  private readonly _a: number;
  private readonly _c: number;
  private readonly _m: number;
  private _s: number;

  constructor(a: number, c: number, m: number, s: number) {
    this._m = Math.max(1, whole(m, 1));
    this._a = whole(a, 0) % this._m;
    this._c = whole(c, 0) % this._m;
    this._s = whole(s, 0) % this._m;
  }

  /** The state, from which the sequence goes on. */
  get seed(): number {
    return this._s;
  }

  /** A whole number, 0 <= n < m. Each call is one step. */
  nextInt(): number {
    this._s = (mulMod(this._a, this._s, this._m) + this._c) % this._m;
    return this._s;
  }

  /** A real number, 0 <= n < 1. Each call is one step. */
  nextFloat(): number {
    return this.nextInt() / this._m;
  }
}

/** Shuffles in place with length - 1 draws. */
export function randArray<T>(list: T[], draw: () => number): T[] {
  for (let i = list.length - 1; i > 0; i--) {
    const j = Math.floor(draw() * (i + 1));
    const item = list[i];
    list[i] = list[j];
    list[j] = item;
  }
  return list;
}

/** An index, drawn once by weight; -1 when no weight is above 0. */
export function randByWeight(weights: readonly number[], draw: () => number): number {
  let total = 0;
  for (const weight of weights) if (weight > 0) total += weight;
  let left = draw() * total;
  let last = -1;
  for (let i = 0; i < weights.length; i++) {
    if (!(weights[i] > 0)) continue;
    last = i;
    left -= weights[i];
    if (left < 0) return i;
  }
  return last;
}
