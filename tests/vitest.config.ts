import { availableParallelism } from 'node:os';
import path from 'node:path';
import { defineConfig } from 'vitest/config';
import { onDay } from './day.ts';
import { PATIENCE } from './patience.ts';

/** Pictures are drawn by the processor: a game keeps two to three cores busy. */
const CORES_FOR_A_GAME = 3;

export default defineConfig({
  test: {
    root: path.resolve(import.meta.dirname, '..'),
    include: ['tests/**/*.play.ts'],
    ...onDay(),
    ...PATIENCE,
    silent: 'passed-only',
    maxWorkers: Math.max(1, Math.floor(availableParallelism() / CORES_FOR_A_GAME)),
  },
});
