/** A clock in ms that never runs back. Only differences of its readings mean anything. */
export function getTimer(): number {
  return performance.now();
}
