import { afterAll, vi } from 'vitest';

// The renderer asks for the browser's name when it is loaded, also where nothing is drawn.
globalThis.navigator ??= { userAgent: 'node' } as Navigator;

// The next file may run in the same process, and finds it as this one did.
const globals = Object.getOwnPropertyDescriptors(globalThis);
afterAll(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
  vi.restoreAllMocks();
  for (const name of Object.getOwnPropertyNames(globalThis))
    if (!(name in globals)) delete (globalThis as Record<string, unknown>)[name];
  Object.defineProperties(globalThis, globals);
});
