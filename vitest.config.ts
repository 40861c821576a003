import { totalmem } from 'node:os';
import { defineConfig } from 'vitest/config';
import { bundledTests, MOCKING_TESTS } from './tests/bundledTests.ts';
import { COMMON } from './tests/common.ts';
import { EDGE_CASE_DATES, startAtDate } from './tests/day.ts';
import { LongestFirst } from './tests/longestFirst.ts';

/** Tests that depend on the date. They also run on the `EDGE_CASE_DATES`. */
const DATE_DEPENDENT = [
  'server/scheduler.test.ts',
  'server/scenarios/{features,openScreens,rewardLimits,wrongClock}.test.ts',
  'src/game/module/lottery/draw.test.ts',
];
/** Also depends on the date, but runs only on the first additional one, because it is the slowest test. */
const SLOWEST_TEST = 'server/scenarios/clickEverything.test.ts';

export default defineConfig({
  plugins: [bundledTests()],
  test: {
    globalSetup: 'tests/buildContent.ts',
    setupFiles: ['tests/unitSetup.ts'],
    ...COMMON,
    sequence: { sequencer: LongestFirst },
    projects: [
      {
        extends: true,
        test: {
          ...startAtDate(),
          name: 'together',
          include: ['{src,tools,content}/**/*.test.ts'],
          exclude: MOCKING_TESTS,
          isolate: false,
        },
      },
      { extends: true, test: { ...startAtDate(), include: MOCKING_TESTS } },
      {
        extends: true,
        test: {
          ...startAtDate(),
          name: 'server',
          include: ['server/**/*.test.ts'],
          exclude: MOCKING_TESTS,
          // Each of these tests leaves a whole game in memory, so they share processes only if there is enough.
          isolate: totalmem() < 16 * 2 ** 30,
        },
      },
      ...(process.env.DAY ? [] : EDGE_CASE_DATES).map((day, i) => ({
        extends: true as const,
        test: {
          ...startAtDate(day),
          include: i === 0 ? [...DATE_DEPENDENT, SLOWEST_TEST] : DATE_DEPENDENT,
          // These tests share processes, because they are too few to fill the memory.
          isolate: false,
        },
      })),
    ],
  },
});
