import { aroundAll, vi } from 'vitest';

// PixiJS reads the user agent when it is imported, even in headless tests.
globalThis.navigator ??= { userAgent: 'node' } as Navigator;

// Restored after each test file, because the next one may run in the same process.
const originalGlobals = [globalThis, Math, console].map(
  (object) => [object, Object.getOwnPropertyDescriptors(object)] as const,
);
/** Waits this long for timers that are still running after the last test, so that their errors are reported. */
const MAX_TIMER_DELAY_MS = 50;
const originalSetTimeout = setTimeout;
const timerEnds = new Map<NodeJS.Timeout, number>();
const timerRecorder: ProxyHandler<any> = {
  apply(originalFunction, thisArg, args) {
    const timer = originalFunction.apply(thisArg, args);
    timerEnds.set(timer, performance.now() + (Number(args[1]) || 1));
    return timer;
  },
};
/** Waits for all timers that are due within `MAX_TIMER_DELAY_MS`. */
async function waitForLateErrors(): Promise<void> {
  const now = performance.now();
  const dueTimes = [...timerEnds.values()].filter((end) => end > now && end < now + MAX_TIMER_DELAY_MS);
  await new Promise((resolve) => originalSetTimeout(resolve, Math.max(now, ...dueTimes) - now));
}
globalThis.setTimeout = new Proxy(setTimeout, timerRecorder);
globalThis.setInterval = new Proxy(setInterval, timerRecorder);

// Also cleans up if the file's own `afterAll` fails.
aroundAll(async (runTests) => {
  await runTests();
  await waitForLateErrors();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  vi.useRealTimers();
  vi.restoreAllMocks();
  for (const timer of timerEnds.keys()) clearTimeout(timer);
  for (const [object, properties] of originalGlobals) {
    for (const name of Object.getOwnPropertyNames(object))
      if (!(name in properties)) delete (object as Record<string, unknown>)[name];
    Object.defineProperties(object, properties);
  }
});
