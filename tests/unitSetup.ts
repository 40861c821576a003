import { aroundAll, vi } from 'vitest';

// The renderer asks for the browser's name when it is loaded, also where nothing is drawn.
globalThis.navigator ??= { userAgent: 'node' } as Navigator;

// The next file may run in the same process, and finds it as this one did.
const shared = [globalThis, Math, console].map(
  (object) => [object, Object.getOwnPropertyDescriptors(object)] as const,
);
const timers: NodeJS.Timeout[] = [];
const noting: ProxyHandler<any> = {
  apply(start, self, args) {
    const timer = start.apply(self, args);
    timers.push(timer);
    return timer;
  },
};
globalThis.setTimeout = new Proxy(setTimeout, noting);
globalThis.setInterval = new Proxy(setInterval, noting);

// Also when what ends this file fails.
aroundAll(async (runFile) => {
  await runFile();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  vi.useRealTimers();
  vi.restoreAllMocks();
  for (const timer of timers) clearTimeout(timer);
  for (const [object, properties] of shared) {
    for (const name of Object.getOwnPropertyNames(object))
      if (!(name in properties)) delete (object as Record<string, unknown>)[name];
    Object.defineProperties(object, properties);
  }
});
