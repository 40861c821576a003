// Polyfills for methods of arrays and objects that phones of the last five years may lack.

type Predicate = (value: unknown, index: number, list: unknown[]) => unknown;

function findLastIndex(this: unknown[], predicate: Predicate, thisArg?: unknown): number {
  let i = this.length - 1;
  while (i >= 0 && !predicate.call(thisArg, this[i], i, this)) i--;
  return i;
}
function at(this: ArrayLike<unknown>, index: number): unknown {
  // NaN counts as 0.
  const integer = Math.trunc(index) || 0;
  return this[integer < 0 ? this.length + integer : integer];
}

function polyfill(target: object, members: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(members))
    if (!(name in target)) Object.defineProperty(target, name, { value, configurable: true, writable: true });
}
polyfill(Array.prototype, {
  at,
  findLastIndex,
  findLast(this: unknown[], predicate: Predicate, thisArg?: unknown) {
    return this[findLastIndex.call(this, predicate, thisArg)];
  },
});
for (const { prototype } of [String, Uint8Array, Float32Array]) polyfill(prototype, { at });
polyfill(Object, {
  hasOwn: (object: object, name: PropertyKey) => Object.getOwnPropertyDescriptor(object, name) !== undefined,
});
