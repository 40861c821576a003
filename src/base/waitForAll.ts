/** Returns a function that calls `done` at its `count`-th call. Calls it immediately if `count` is 0. */
export function waitForAll(count: number, done: () => void): () => void {
  let remainingCalls = count;
  if (remainingCalls === 0) done();
  return () => {
    if (--remainingCalls === 0) done();
  };
}
