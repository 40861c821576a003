// Unused so far: for screens on which something flies along a curve.

import { EnterFrameDispatcher } from './enterFrameDispatcher';
import type { IFrameListener } from './frameListener';

type TimeFunction = (seconds: number) => number;

/** Follows a path that two functions of time describe. */
export class AnimMoveHelper implements IFrameListener {
  private _x: TimeFunction = () => 0;
  private _y: TimeFunction = () => 0;
  private _update: (x: number, y: number, time: number) => void = () => {};
  private _timeOf: TimeFunction | null = null;
  private _time = 0;

  /** `timeOf` may bend the time: each step goes on from its result. */
  start(
    x: TimeFunction,
    y: TimeFunction,
    update: (x: number, y: number, time: number) => void,
    timeOf: TimeFunction | null = null,
  ): void {
    this._x = x;
    this._y = y;
    this._update = update;
    this._timeOf = timeOf;
    this._time = 0;
    EnterFrameDispatcher.instance.on(this);
    this.onEnterFrame(0);
  }
  stop(): void {
    EnterFrameDispatcher.instance.off(this);
  }
  dispose(): void {
    this.stop();
  }

  onEnterFrame(elapsed: number): void {
    this._time += elapsed * 0.001;
    if (this._timeOf) this._time = this._timeOf(this._time);
    this._update(this._x(this._time), this._y(this._time), this._time);
  }
}
