import { reportError } from './report';

export interface IFrameListener {
  /** Elapsed ms, frames of 1/60 s in them, and the type that the listener registered with. */
  onEnterFrame(elapsed: number, frames: number, type?: number): void;
}

const FRAME_MS = 16.666666666;

/** One registration: every n-th frame, or, with a time interval, once that time has passed. */
export class FrameListener {
  listener: IFrameListener | null = null;
  frameInterval = 1;
  timeInterval = 0;
  type = 0;
  counter = 0;
  lastTime = -1;
  markDeleted = false;

  reset(
    listener: IFrameListener | null,
    frameInterval: number,
    timeInterval: number,
    now: number,
    type = 0,
  ): this {
    this.listener = listener;
    this.frameInterval = frameInterval;
    this.timeInterval = timeInterval;
    this.lastTime = now;
    this.type = type;
    this.counter = 0;
    this.markDeleted = false;
    return this;
  }

  onEnterFrame(now: number): void {
    const interval = this.frameInterval;
    let elapsed = now - this.lastTime;
    let min = 1;
    if (this.timeInterval > 0) {
      if (elapsed < this.timeInterval) return;
    } else {
      if (++this.counter % interval !== 0) return;
      // While the browser's tab sleeps no frames come: battles and all that moves stand still. When it wakes they go on
      // where they were, as a frame tells of 100 ms at most, however long the tab has slept.
      elapsed = Math.min(100 * interval, Math.max(5 * interval, elapsed));
      min = interval;
    }
    this.lastTime = now;
    try {
      this.listener?.onEnterFrame(elapsed, Math.max(min, Math.round(elapsed / FRAME_MS)), this.type);
    } catch (error) {
      reportError(`${this.listener?.constructor?.name}enterFrameError!`, error);
    }
  }
}
