/** Returns a function that runs async work, at most `free` calls at a time. Further calls are queued. */
export function createSemaphore(free: number) {
  const waiting: (() => void)[] = [];
  return async <T>(work: () => Promise<T>): Promise<T> => {
    if (free > 0) free--;
    else await new Promise<void>((resume) => waiting.push(resume));
    try {
      return await work();
    } finally {
      const resume = waiting.shift();
      if (resume) resume();
      else free++;
    }
  };
}
