// Methods of lists and objects that the game uses, for phones of the last five years that lack them.

type Test = (value: unknown, index: number, list: unknown[]) => unknown;

function findLastIndex(this: unknown[], test: Test, self?: unknown): number {
  let i = this.length - 1;
  while (i >= 0 && !test.call(self, this[i], i, this)) i--;
  return i;
}
function at(this: ArrayLike<unknown>, index: number): unknown {
  const whole = Math.trunc(index) || 0;
  return this[whole < 0 ? this.length + whole : whole];
}

function add(owner: object, members: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(members))
    if (!(name in owner)) Object.defineProperty(owner, name, { value, configurable: true, writable: true });
}
add(Array.prototype, {
  at,
  findLastIndex,
  findLast(this: unknown[], test: Test, self?: unknown) {
    return this[findLastIndex.call(this, test, self)];
  },
});
for (const { prototype } of [String, Uint8Array, Float32Array]) add(prototype, { at });
add(Object, {
  hasOwn: (object: object, name: PropertyKey) => Object.getOwnPropertyDescriptor(object, name) !== undefined,
});
