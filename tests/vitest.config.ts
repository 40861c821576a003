import { availableParallelism } from 'node:os';
import { defineConfig } from 'vitest/config';

/** Pictures are drawn by the processor: a game keeps two to three cores busy. */
const CORES_FOR_A_GAME = 3;

export default defineConfig({
  test: {
    root: new URL('..', import.meta.url).pathname,
    include: ['tests/**/*.play.ts'],
    testTimeout: 120_000,
    hookTimeout: 60_000,
    maxWorkers: Math.max(1, Math.floor(availableParallelism() / CORES_FOR_A_GAME)),
  },
});
