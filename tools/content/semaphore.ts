/** Returns a function that runs async work, at most `freeSlots` calls at a time. Further calls are queued. */
export function createSemaphore(freeSlots: number) {
  const waitingCalls: (() => void)[] = [];
  return async <T>(callback: () => Promise<T>): Promise<T> => {
    if (freeSlots > 0) freeSlots--;
    else await new Promise<void>((resume) => waitingCalls.push(resume));
    try {
      return await callback();
    } finally {
      const resume = waitingCalls.shift();
      if (resume) resume();
      else freeSlots++;
    }
  };
}
