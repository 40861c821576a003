// Timers that wait until somebody lets time pass.

interface PendingTimer {
  at: number;
  every: number | null;
  work: () => void;
}

/** Takes the place of the host's timers, and answers the function that lets so many ms pass. */
export function useFakeTimers(): (ms: number) => void {
  const waiting = new Map<number, PendingTimer>();
  let now = 0;
  let last = 0;
  const add =
    (repeats: boolean) =>
    (work: (...args: unknown[]) => void, ms = 0, ...args: unknown[]): number => {
      const delay = Math.max(1, ms);
      waiting.set(++last, { at: now + delay, every: repeats ? delay : null, work: () => work(...args) });
      return last;
    };
  const clear = (id: number): void => void waiting.delete(id);
  Object.assign(globalThis, {
    setTimeout: add(false),
    setInterval: add(true),
    clearTimeout: clear,
    clearInterval: clear,
  });
  return (ms) => {
    const end = now + ms;
    for (;;) {
      const [next] = [...waiting].sort((a, b) => a[1].at - b[1].at);
      if (!next || next[1].at > end) break;
      const [id, { at, every, work }] = next;
      now = at;
      if (every === null) waiting.delete(id);
      else next[1].at += every;
      work();
    }
    now = end;
  };
}
