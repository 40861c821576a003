import { reportError } from './report';

export interface IFrameListener {
  /** `elapsed` is the time in ms, `frames` the same time in 1/60 s, and `type` the one of the registration. */
  onEnterFrame(elapsed: number, frames: number, type?: number): void;
}

const FRAME_MS = 16.666666666;

/** A registration for every `frameInterval` frames, or, if `timeInterval` is set, for every `timeInterval` ms. */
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
    let minFrames = 1;
    if (this.timeInterval > 0) {
      if (elapsed < this.timeInterval) return;
    } else {
      if (++this.counter % interval !== 0) return;
      // Hidden tabs get no frames, so battles and animations pause. They continue where they were, because a frame
      // never reports more than 100 ms.
      elapsed = Math.min(100 * interval, Math.max(5 * interval, elapsed));
      minFrames = interval;
    }
    this.lastTime = now;
    try {
      this.listener?.onEnterFrame(elapsed, Math.max(minFrames, Math.round(elapsed / FRAME_MS)), this.type);
    } catch (error) {
      reportError(`${this.listener?.constructor?.name}enterFrameError!`, error);
    }
  }
}
