// Variables are found by number: a name gets its number when a text that holds it is compiled, the same one in all
// scripts.

const numbers = new Map<string, number>();

export function slotOf(name: string): number {
  let slot = numbers.get(name);
  if (slot === undefined) numbers.set(name, (slot = numbers.size));
  return slot;
}

/** Variables as a script sees them. */
export interface Variables {
  read(slot: number): any;
  write(slot: number, value: unknown): void;
}
