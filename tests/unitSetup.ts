import { aroundAll, vi } from 'vitest';

// PixiJS reads the user agent when it is imported, even in headless tests.
globalThis.navigator ??= { userAgent: 'node' } as Navigator;

// Lets Vitest remember the real timers, because tests may replace the global ones.
vi.useRealTimers();
// `aroundAll` below doesn't restore stubs if the set-up of a test file fails.
vi.unstubAllGlobals();

// Restored after each test file, because the next one may run in the same process.
const originalGlobals = [globalThis, Math, console, Date, performance].map(
  (object) => [object, Object.getOwnPropertyDescriptors(object)] as const,
);
const timers = new Set<NodeJS.Timeout>();
const timerRecorder: ProxyHandler<any> = {
  apply(originalFunction, thisArg, args) {
    const timer = originalFunction.apply(thisArg, args);
    timers.add(timer);
    return timer;
  },
};
globalThis.setTimeout = new Proxy(setTimeout, timerRecorder);
globalThis.setInterval = new Proxy(setInterval, timerRecorder);

// Also cleans up if the file's own `afterAll` fails.
aroundAll(async (runTests) => {
  await runTests();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  vi.useRealTimers();
  vi.restoreAllMocks();
  for (const timer of timers) clearTimeout(timer);
  for (const [object, properties] of originalGlobals) {
    for (const name of Object.getOwnPropertyNames(object))
      if (!(name in properties)) delete (object as Record<string, unknown>)[name];
    Object.defineProperties(object, properties);
  }
});
