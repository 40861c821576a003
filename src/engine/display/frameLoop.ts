/** Maximum number of frames per display refresh. Further overdue frames are skipped. */
const MAX_CATCH_UP_FRAMES = 3;

/** Runs exactly 60 or 30 frames per second, whatever the refresh rate of the display is. */
export class FrameLoop {
  private _nextFrameTime = Number.NaN;

  /** `_onFrame` gets the time at which the frame was due, so that the intervals are constant. */
  constructor(private readonly _onFrame: (now: number) => void) {}

  /** Called on every display refresh. Returns true if at least one frame was due. */
  refresh(now: number, frameRate: number): boolean {
    const frameMs = 1000 / frameRate;
    // Frames may run slightly early, because a display with nearly the same rate drifts against the clock.
    const toleranceMs = frameMs * 0.3;
    // Starts a new schedule after a pause, instead of catching up.
    if (Number.isNaN(this._nextFrameTime) || now - this._nextFrameTime > frameMs * 20)
      this._nextFrameTime = now;
    let count = 0;
    while (now + toleranceMs >= this._nextFrameTime) {
      const frameTime = this._nextFrameTime;
      this._nextFrameTime += frameMs;
      if (count++ < MAX_CATCH_UP_FRAMES) this._onFrame(frameTime);
    }
    return count > 0;
  }
}
