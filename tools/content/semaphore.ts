/** Returns a function that runs async work, at most `free` calls at a time. Further calls are queued. */
export function createSemaphore(freeSlots: number) {
  const waiting: (() => void)[] = [];
  return async <T>(work: () => Promise<T>): Promise<T> => {
    if (freeSlots > 0) freeSlots--;
    else await new Promise<void>((resume) => waiting.push(resume));
    try {
      return await work();
    } finally {
      const resume = waiting.shift();
      if (resume) resume();
      else freeSlots++;
    }
  };
}
