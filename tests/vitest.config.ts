import { availableParallelism } from 'node:os';
import path from 'node:path';
import { defineConfig } from 'vitest/config';
import { COMMON } from './common.ts';
import { startAtDate } from './day.ts';
import { LongestFirst } from './longestFirst.ts';

/** Average load of one browser test, which includes a server and a page that renders only screenshots. */
const CORES_PER_TEST = 1.6;

export default defineConfig({
  test: {
    root: path.resolve(import.meta.dirname, '..'),
    include: ['tests/**/*.play.ts'],
    globalSetup: 'tests/buildGame.ts',
    ...startAtDate(),
    ...COMMON,
    maxWorkers: Math.max(1, Math.floor(availableParallelism() / CORES_PER_TEST)),
    // Lets the test files of a process share modules and the browser.
    isolate: false,
    maxConcurrency: 5,
    sequence: { sequencer: LongestFirst },
  },
});
