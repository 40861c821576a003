import { reportError } from './report';

export interface IFrameListener {
  /** `elapsed` is the time in ms, `frames` the same time in 1/60 s, and `type` the one of the registration. */
  onEnterFrame(elapsed: number, frames: number, type?: number): void;
}

const FRAME_MS = 16.666666666;
/** Limits for the time that a frame reports, so that animations neither stop nor jump. */
const MIN_REPORTED_MS = 5;
const MAX_REPORTED_MS = 100;

/**
 * Registration of a listener for every `frameInterval` frames, or, if `timeInterval` is set, for every `timeInterval`
 * ms.
 */
export class FrameListener {
  listener: IFrameListener | null = null;
  /** 1 if `timeInterval` is set. */
  frameInterval = 1;
  /** 0 if the listener is called by frames. */
  timeInterval = 0;
  /** Determines the calling order: see `EnterFrameDispatcher.init`. */
  type = 0;
  /** Frames since the registration. */
  counter = 0;
  /** Time of the last call. */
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
    if (this.timeInterval > 0) {
      // Not limited, because these listeners follow the real time.
      if (elapsed < this.timeInterval) return;
    } else {
      if (++this.counter % interval !== 0) return;
      // Hidden tabs get no frames, so battles and animations pause. Because of the upper limit, they continue where
      // they were.
      elapsed = Math.min(MAX_REPORTED_MS * interval, Math.max(MIN_REPORTED_MS * interval, elapsed));
    }
    this.lastTime = now;
    // At least one per frame, because very short frames would be rounded to 0.
    const frames = Math.max(interval, Math.round(elapsed / FRAME_MS));
    try {
      this.listener?.onEnterFrame(elapsed, frames, this.type);
    } catch (error) {
      reportError(`${this.listener?.constructor?.name}enterFrameError!`, error);
    }
  }
}
