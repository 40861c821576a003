/** Frames that a late display may catch up with at once; what is beyond is lost, not played faster. */
const MAX_CATCH_UP = 3;

/**
 * Turns the display's refreshes into exactly 60 or 30 frames a second, as the player has chosen, however fast the
 * display is.
 */
export class FrameLoop {
  private _due = Number.NaN;

  /** A frame gets the time at which it was due: several at one refresh are as far apart as all others. */
  constructor(private readonly _onFrame: (now: number) => void) {}

  /** Called at each refresh; true when at least one frame was due. */
  refresh(now: number, frameRate: number): boolean {
    const step = 1000 / frameRate;
    // A display of nearly the same rate drifts against the clock: a frame may come a little early.
    const slack = step * 0.3;
    if (Number.isNaN(this._due) || now - this._due > step * 20) this._due = now;
    let count = 0;
    while (now + slack >= this._due) {
      const due = this._due;
      this._due += step;
      if (count++ < MAX_CATCH_UP) this._onFrame(due);
    }
    return count > 0;
  }
}
