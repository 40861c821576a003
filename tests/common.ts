/** Node.js 20 optimises functions too early and compiles many of them twice. Later versions wait longer. */
const optimizesTooEarly = process.version.startsWith('v20.');

/** Vitest options of unit tests and browser tests. */
export const COMMON = {
  // Only end tests that hang, because a busy machine may take thirty times as long as an idle one.
  testTimeout: 1_200_000,
  hookTimeout: 1_200_000,
  expect: { poll: { timeout: 180_000, interval: 200 } },
  execArgv: optimizesTooEarly ? ['--interrupt-budget=1000000'] : [],
  silent: 'passed-only' as const,
};
