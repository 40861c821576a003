import { AppEventDispatcher } from '../../base/events';
import { getTimer } from '../../base/getTimer';

/**
 * Fires "TIMER" every `delay` ms, at most once per call of `update`. Fires "TIMER_COMPLETE" after `repeatCount` times,
 * or never if it is 0.
 */
export class Timer extends AppEventDispatcher {
  declare readonly eventTypes: { TIMER: null; TIMER_COMPLETE: null };
  currentCount = 0;
  running = false;
  curTime = 0;
  lastTimeStamp = 0;
  /** Ticks may be early by this time in ms, which is added to the next one. */
  allowMiss = 0;
  /** Maximum time in ms that an update can add after a pause. */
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

  /** Must be called regularly with the value of `getTimer`, but only while `running` is true. */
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
