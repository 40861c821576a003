/** These limits only end what hangs: a busy machine may need thirty times as long as a quiet one. */
export const PATIENCE = {
  testTimeout: 1_200_000,
  hookTimeout: 1_200_000,
  expect: { poll: { timeout: 180_000 } },
};
