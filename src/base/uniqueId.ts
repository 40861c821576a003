let nextValue = 1000;

export const UniqueIdGenerator = {
  nextId(): number {
    return nextValue++;
  },

  // All below is unused so far, meant for IDs that start at another value.
  initFirstId(first: number): void {
    nextValue = Math.floor(first);
  },
};
