// The server's clock. Developer mode can move it forward to test new days.

import { DateUtil } from '../src/base/dateUtil';

let offsetMs = 0;

export const Clock = {
  now(): number {
    return Date.now() + offsetMs;
  },
  /** Limits a stored time to now, in case it was saved while the clock was ahead. */
  clampToNow(time: number): number {
    return Math.min(time, Clock.now());
  },
  move(ms: number): void {
    offsetMs += ms;
    Clock.sync();
  },
  /** Updates `DateUtil`, from which code shared with the client reads the time. */
  sync(): void {
    DateUtil.init(Clock.now());
  },
};
