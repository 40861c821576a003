// Scripts access variables by slot number, which is faster than by name. A name gets its slot when an expression
// with it is compiled, and has the same slot in all scripts.

const slots = new Map<string, number>();

export function slotOf(name: string): number {
  let slot = slots.get(name);
  if (slot === undefined) {
    slot = slots.size;
    slots.set(name, slot);
  }
  return slot;
}

/** Variables that expressions read and write. */
export interface Variables {
  read(slot: number): unknown;
  write(slot: number, value: unknown): void;
}
