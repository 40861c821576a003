// Nodes that draw themselves anew (texts above all) do it once before the next picture, however often they changed.

const redrawQueue = new Set<() => void>();

export function scheduleRedraw(draw: () => void): void {
  redrawQueue.add(draw);
}

export function flushRedraws(): void {
  // Drawing may ask for more: that follows at once, behind what was waiting already.
  while (redrawQueue.size > 0) {
    const calls = [...redrawQueue];
    redrawQueue.clear();
    for (const call of calls) call();
  }
}
