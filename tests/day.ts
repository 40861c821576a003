/** Tests see the same day whenever they run; `DAY=2027-01-31T15:59Z npx vitest run FILE` takes another. */
const DAY = process.env.DAY ?? '2026-12-23T02:00Z';

/** A red test is shown with the name, and so with its day. */
export const onDay = (day = DAY) => ({
  name: day,
  env: { DAY: day },
  setupFiles: ['tests/startClock.ts', 'tests/openFiles.ts'],
});
