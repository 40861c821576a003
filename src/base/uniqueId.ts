let next = 1000;

export const UniqueIdGenerator = {
  initFirstId(first: number): void {
    next = Math.floor(first);
  },
  nextId(): number {
    return next++;
  },
};
