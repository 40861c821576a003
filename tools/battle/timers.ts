// Fake timers for simulations.

interface PendingTimer {
  id: number;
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
      const id = ++lastId;
      pendingTimers.set(id, {
        id,
        dueAt: now + delay,
        interval: isInterval ? delay : null,
        callback: () => callback(...args),
      });
      return id;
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
      const [nextTimer] = [...pendingTimers.values()].sort((a, b) => a.dueAt - b.dueAt);
      if (!nextTimer || nextTimer.dueAt > end) break;
      now = nextTimer.dueAt;
      if (nextTimer.interval === null) pendingTimers.delete(nextTimer.id);
      else nextTimer.dueAt += nextTimer.interval;
      nextTimer.callback();
    }
    now = end;
  };
}
