import { defineConfig } from 'vitest/config';
import { COMMON } from './tests/common.ts';
import { HARD_DAYS, onDay } from './tests/day.ts';
import { InOnePiece, pieces, REPLACING } from './tests/inOnePiece.ts';

/** They go other ways on other days. */
const DATE_DEPENDENT = [
  'server/scheduler.test.ts',
  'server/rules/{features,meanwhile,once,wrongClock}.test.ts',
  'src/game/module/lottery/draw.test.ts',
];
/** So does this one, which takes longest: the first of the days is enough for it. */
const EVERY_PRESS = 'server/rules/clickEverything.test.ts';

export default defineConfig({
  plugins: [pieces()],
  test: {
    setupFiles: ['tests/unitSetup.ts'],
    ...COMMON,
    sequence: { sequencer: InOnePiece },
    projects: [
      {
        extends: true,
        test: {
          ...onDay(),
          name: 'together',
          include: ['{src,tools,content}/**/*.test.ts'],
          exclude: REPLACING,
          isolate: false,
        },
      },
      // A process keeps what its tests had in memory, and each of the server's leaves a whole game.
      { extends: true, test: { ...onDay(), include: ['server/**/*.test.ts', ...REPLACING] } },
      ...(process.env.DAY ? [] : HARD_DAYS).map((day, i) => ({
        extends: true as const,
        test: { ...onDay(day), include: i === 0 ? [...DATE_DEPENDENT, EVERY_PRESS] : DATE_DEPENDENT },
      })),
    ],
  },
});
