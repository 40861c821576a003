import { DAY_MS, DateUtil } from './dateUtil';
import { AppEventDispatcher } from './events';
import type { IFrameListener } from './frameListener';

/** Fires "nextDayGMT8" when the calendar day of the server time changes. Must be registered as a time listener. */
export class ClockTimeDispatcher extends AppEventDispatcher implements IFrameListener {
  declare readonly eventTypes: { nextDayGMT8: null };
  static readonly instance = new ClockTimeDispatcher();
  private _day = Number.NaN;

  onEnterFrame(): void {
    const day = DateUtil.getLocalDayStartTime() / DAY_MS;
    const isNewDay = day > this._day;
    // If the clock was set back, waits for the next day without firing.
    if (day !== this._day) this._day = day;
    if (isNewDay) this.fire('nextDayGMT8');
  }
}
