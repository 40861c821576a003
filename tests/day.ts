/** Fixed start date of all tests. `DAY=2027-01-31T15:30Z npx vitest run FILE` sets another one. */
const DEFAULT_DATE = process.env.DAY ?? '2026-12-23T02:00Z';

/** Additional dates for tests of daily, weekly and monthly features. The game's days start at midnight in UTC+8. */
export const EDGE_CASE_DATES = [
  // Saturday. The weekly event is about heroes, unlike the mine event of the default date. The second costume is on sale.
  '2027-01-02T02:00Z',
  // Thursday, with the mine event. The first costume is on sale.
  '2027-01-07T02:00Z',
  // The last half hour of a day, a week and a month. Busy machines need more than a minute for a test.
  '2027-01-31T15:30Z',
  // Leap day.
  '2028-02-29T02:00Z',
];

/** Vitest options that start the tests' clock at this date. The date is also the project name shown with failures. */
export const startAtDate = (date = DEFAULT_DATE) => ({
  name: date,
  env: { DAY: date },
  setupFiles: ['tests/startClock.ts'],
});
