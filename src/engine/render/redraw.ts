// Batches redraws: a node that changed several times is redrawn once, before the next frame is rendered.

const redrawQueue = new Set<() => void>();

export function scheduleRedraw(callback: () => void): void {
  redrawQueue.add(callback);
}

export function flushRedraws(): void {
  // Callbacks may schedule further redraws, which run in the next round.
  while (redrawQueue.size > 0) {
    const callbacks = [...redrawQueue];
    redrawQueue.clear();
    for (const callback of callbacks) callback();
  }
}
