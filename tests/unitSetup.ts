import { aroundAll, vi } from 'vitest';

// The renderer asks for the browser's name when it is loaded, also where nothing is drawn.
globalThis.navigator ??= { userAgent: 'node' } as Navigator;

// The next file may run in the same process, and finds it as this one did.
const shared = [globalThis, Math, console].map(
  (object) => [object, Object.getOwnPropertyDescriptors(object)] as const,
);
/** Timers of this file that end so soon after it may still fail, and the run reports their errors. */
const GRACE_MS = 50;
const pause = setTimeout;
const timers = new Map<NodeJS.Timeout, number>();
const noting: ProxyHandler<any> = {
  apply(start, self, args) {
    const timer = start.apply(self, args);
    timers.set(timer, performance.now() + (Number(args[1]) || 1));
    return timer;
  },
};
/** Waits until the timers have run that are due within `GRACE_MS`. */
async function waitForLateErrors(): Promise<void> {
  const now = performance.now();
  const due = [...timers.values()].filter((end) => end > now && end < now + GRACE_MS);
  await new Promise((resolve) => pause(resolve, Math.max(now, ...due) - now));
}
globalThis.setTimeout = new Proxy(setTimeout, noting);
globalThis.setInterval = new Proxy(setInterval, noting);

// Also when what ends this file fails.
aroundAll(async (runFile) => {
  await runFile();
  await waitForLateErrors();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  vi.useRealTimers();
  vi.restoreAllMocks();
  for (const timer of timers.keys()) clearTimeout(timer);
  for (const [object, properties] of shared) {
    for (const name of Object.getOwnPropertyNames(object))
      if (!(name in properties)) delete (object as Record<string, unknown>)[name];
    Object.defineProperties(object, properties);
  }
});
