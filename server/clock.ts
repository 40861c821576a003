// The server's time. In developer mode it can be moved, so that a day passes in a second.

import { DateUtil } from '../src/base/dateUtil';

let offset = 0;

export const Clock = {
  now(): number {
    return Date.now() + offset;
  },
  /** For a time that was written down: one that still lies ahead, as the clock was wrong, counts as now. */
  clampToNow(time: number): number {
    return Math.min(time, Clock.now());
  },
  move(ms: number): void {
    offset += ms;
    Clock.sync();
  },
  /** Code that client and server share reads the time from `DateUtil`. */
  sync(): void {
    DateUtil.init(Clock.now());
  },
};
