// Fake timers for simulations.

interface PendingTimer {
  dueAt: number;
  interval: number | null;
  callback: () => void;
}

/** Replaces the global timers. Returns a function that advances their clock. */
export function useFakeTimers(): (ms: number) => void {
  const pendingTimers = new Map<number, PendingTimer>();
  let now = 0;
  let lastId = 0;
  const schedule =
    (isInterval: boolean) =>
    (callback: (...args: unknown[]) => void, ms = 0, ...args: unknown[]): number => {
      const delay = Math.max(1, ms);
      pendingTimers.set(++lastId, {
        dueAt: now + delay,
        interval: isInterval ? delay : null,
        callback: () => callback(...args),
      });
      return lastId;
    };
  const clear = (id: number): void => void pendingTimers.delete(id);
  Object.assign(globalThis, {
    setTimeout: schedule(false),
    setInterval: schedule(true),
    clearTimeout: clear,
    clearInterval: clear,
  });
  return (ms) => {
    const end = now + ms;
    for (;;) {
      const [nextTimer] = [...pendingTimers].sort((a, b) => a[1].dueAt - b[1].dueAt);
      if (!nextTimer || nextTimer[1].dueAt > end) break;
      const [id, { dueAt, interval, callback }] = nextTimer;
      now = dueAt;
      if (interval === null) pendingTimers.delete(id);
      else nextTimer[1].dueAt += interval;
      callback();
    }
    now = end;
  };
}
