import { DAY_MS, DateUtil } from './dateUtil';
import { AppEventDispatcher } from './events';
import type { IFrameListener } from './frameListener';

/** Fires "nextDayGMT8" when the calendar day of the server's clock changes. Runs as a time listener. */
export class ClockTimeDispatcher extends AppEventDispatcher implements IFrameListener {
  static readonly instance = new ClockTimeDispatcher();
  private _day = Number.NaN;

  onEnterFrame(): void {
    const day = DateUtil.getLocalDayStartTime() / DAY_MS;
    const changed = day > this._day;
    // A clock that was set back starts the wait anew without an event.
    if (day !== this._day) this._day = day;
    if (changed) this.fire('nextDayGMT8');
  }
}
