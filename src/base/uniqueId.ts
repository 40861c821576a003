let next = 1000;

export const UniqueIdGenerator = {
  nextId(): number {
    return next++;
  },

  // Unused so far: for ids that must begin behind others.
  initFirstId(first: number): void {
    next = Math.floor(first);
  },
};
