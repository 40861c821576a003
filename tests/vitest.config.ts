import { availableParallelism } from 'node:os';
import path from 'node:path';
import { defineConfig } from 'vitest/config';
import { COMMON } from './common.ts';
import { onDay } from './day.ts';
import { LongestFirst } from './longestFirst.ts';

/** A game that draws only what somebody looks at keeps one to two cores busy. */
const CORES_FOR_A_GAME = 1.6;

export default defineConfig({
  test: {
    root: path.resolve(import.meta.dirname, '..'),
    include: ['tests/**/*.play.ts'],
    ...onDay(),
    ...COMMON,
    maxWorkers: Math.max(1, Math.floor(availableParallelism() / CORES_FOR_A_GAME)),
    // Files that follow each other share what they import, and the browser.
    isolate: false,
    maxConcurrency: 5,
    sequence: { sequencer: LongestFirst },
  },
});
