// Unused so far: for things that happen every so often in a time of their own, such as that of a
// battle.

import { AppEventDispatcher } from './events';
import { getTimer } from './getTimer';

/**
 * Fires "TIMER" each `delay` ms of the time that its owner passes to `update`, at most once an update, and
 * "TIMER_COMPLETE" after `repeatCount` times (0: endless).
 */
export class Timer extends AppEventDispatcher {
  currentCount = 0;
  running = false;
  curTime = 0;
  lastTimeStamp = 0;
  /** A tick may come this much early; the next one pays it back. */
  allowMiss = 0;
  /** An update after a longer pause counts only this much. */
  maxAllowTime = 0;
  repeatCount: number;
  private _delay = 0;

  constructor(delay: number, repeatCount = 0) {
    super();
    this.repeatCount = Math.max(0, Math.floor(repeatCount));
    this.delay = delay;
  }

  get delay(): number {
    return this._delay;
  }
  set delay(value: number) {
    const delay = Math.max(1, value);
    if (delay === this._delay) return;
    this._delay = delay;
    this.curTime = 0;
    this.allowMiss = Math.round(delay / 8);
    this.maxAllowTime = 3 * delay;
  }

  start(): void {
    if (this.running) return;
    this.lastTimeStamp = getTimer();
    this.running = true;
  }

  stop(): void {
    this.running = false;
  }

  reset(): void {
    this.stop();
    this.currentCount = 0;
  }

  update(now: number): void {
    this.curTime += Math.min(this.maxAllowTime, Math.max(0, now - this.lastTimeStamp));
    this.lastTimeStamp = now;
    if (this.curTime < this._delay - this.allowMiss) return;
    this.curTime -= this._delay;
    this.currentCount++;
    if (this.repeatCount === 0 || this.currentCount <= this.repeatCount) this.fire('TIMER');
    if (this.repeatCount > 0 && this.currentCount >= this.repeatCount) {
      this.stop();
      this.fire('TIMER_COMPLETE');
    }
  }
}
