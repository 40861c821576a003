/** Returns a monotonic time in ms. Only differences between two values are meaningful. */
export function getTimer(): number {
  return performance.now();
}
