// Nodes that draw themselves anew (texts above all) do it once before the next picture, however often they changed.

const queue = new Set<() => void>();

export function redrawLater(draw: () => void): void {
  queue.add(draw);
}

export function redrawNow(): void {
  // Drawing may ask for more: that follows at once, behind what was waiting already.
  while (queue.size > 0) {
    const calls = [...queue];
    queue.clear();
    for (const call of calls) call();
  }
}
