let next = 1000;

export const UniqueIdGenerator = {
  nextId(): number {
    return next++;
  },

  // Nothing in the game uses this yet: for ids that must begin behind others.
  initFirstId(first: number): void {
    next = Math.floor(first);
  },
};
