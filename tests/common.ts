/** Node.js 20 compiles twice what runs only some hundred times; later versions wait by themselves. */
const isEager = process.version.startsWith('v20.');

/** For unit tests and play-throughs. */
export const COMMON = {
  // These limits only end what hangs: a busy machine may need thirty times as long as a quiet one.
  testTimeout: 1_200_000,
  hookTimeout: 1_200_000,
  expect: { poll: { timeout: 180_000 } },
  // There is a process for each core: further threads, which compile and clean up, would only cost more.
  execArgv: ['--single-threaded', ...(isEager ? ['--interrupt-budget=1000000'] : [])],
  silent: 'passed-only' as const,
};
