// One gesture serves one purpose. A press may become a scroll or a drag: then it is no click any more, pressed buttons
// let go, and other panes and drags leave it alone.

import type { Stage } from '../display/stage';

/** Logical pixels that a finger may tremble. */
export const TOUCH_SLOP = 10;

const cancelListeners = new Set<() => void>();

export const gesture = {
  /** The scroll pane or dragged object that has the gesture. */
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

  /** Called when the press turns out to be no click. */
  onCancel(letGo: () => void): void {
    cancelListeners.add(letGo);
  },
  offCancel(letGo: () => void): void {
    cancelListeners.delete(letGo);
  },
  cancelPress(stage: Stage): void {
    stage.pointer.cancelClicks();
    for (const letGo of [...cancelListeners]) letGo();
    cancelListeners.clear();
  },
};
