// Only one object handles a gesture. If a press turns into a scroll or a drag, it is no click any more: pressed buttons
// are released, and other scroll panes and drags ignore it.

import type { Stage } from '../display/stage';

/** Distance that a pointer may move during a tap, in logical pixels. */
export const TOUCH_SLOP = 10;

const cancelListeners = new Set<() => void>();

export const gesture = {
  /** The scroll pane or dragged object that handles the current gesture. */
  owner: null as object | null,

  claim(owner: object, stage: Stage): void {
    gesture.owner = owner;
    gesture.cancelPress(stage);
  },
  release(owner: object): void {
    if (gesture.owner === owner) gesture.owner = null;
  },
  isClaimedByOther(owner: object): boolean {
    return gesture.owner !== null && gesture.owner !== owner;
  },

  /** Adds a listener that is called once, if the press turns into a scroll or drag. */
  onCancel(listener: () => void): void {
    cancelListeners.add(listener);
  },
  offCancel(listener: () => void): void {
    cancelListeners.delete(listener);
  },
  cancelPress(stage: Stage): void {
    stage.pointer.cancelClicks();
    for (const listener of [...cancelListeners]) listener();
    cancelListeners.clear();
  },
};
