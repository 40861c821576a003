import { availableParallelism } from 'node:os';
import path from 'node:path';
import { defineConfig } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';
import { onDay } from './day.ts';
import { PATIENCE } from './patience.ts';

/** A game that draws only what somebody looks at keeps one to two cores busy. */
const CORES_FOR_A_GAME = 1.6;

/** These files are short, but they take the longest: what they do stands elsewhere. */
const LONG =
  /\/(autoBattle|battle|bench|boot|cachedPage|impatient|leftBattle|lostFiles|oldPage|presses|update)\.play/;
/** The longest files begin first. Until it is known how long they take, that are the largest ones. */
class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files);
    const isLong = ({ moduleId }: TestSpecification): boolean => LONG.test(moduleId);
    return [...sorted.filter(isLong), ...sorted.filter((file) => !isLong(file))];
  }
}

export default defineConfig({
  test: {
    root: path.resolve(import.meta.dirname, '..'),
    include: ['tests/**/*.play.ts'],
    ...onDay(),
    ...PATIENCE,
    silent: 'passed-only',
    execArgv: ['--single-threaded', '--interrupt-budget=1000000'],
    maxWorkers: Math.max(1, Math.floor(availableParallelism() / CORES_FOR_A_GAME)),
    // Files that follow each other share what they import, and the browser.
    isolate: false,
    maxConcurrency: 5,
    sequence: { sequencer: LongestFirst },
  },
});
