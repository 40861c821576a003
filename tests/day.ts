/** Tests see the same day whenever they run; `DAY=2027-01-31T15:59Z npx vitest run FILE` takes another. */
const DAY = process.env.DAY ?? '2026-12-23T02:00Z';

/** What lives by the calendar is tested on these, too. Begins and ends are those of UTC+8. */
export const HARD_DAYS = [
  // Saturday, in a week of heroes, while the day above lies in one of the mine; the second outfit is on sale.
  '2027-01-02T02:00Z',
  // Thursday, in a week of the mine: the first outfit is on sale.
  '2027-01-07T02:00Z',
  // The last minute of a day, a week and a month.
  '2027-01-31T15:59Z',
  // A day that other years lack.
  '2028-02-29T02:00Z',
];

/** A red test is shown with the name, and so with its day. */
export const onDay = (day = DAY) => ({
  name: day,
  env: { DAY: day },
  setupFiles: ['tests/startClock.ts', 'tests/openFiles.ts'],
});
