// For objects that move along a curve.

import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';

type TimeFunction = (seconds: number) => number;

/** Animates a position that two functions of time define. */
export class AnimMoveHelper implements IFrameListener {
  private _getX: TimeFunction = () => 0;
  private _getY: TimeFunction = () => 0;
  private _onMove: (x: number, y: number, time: number) => void = () => {};
  private _mapTime: TimeFunction | null = null;
  private _time = 0;

  /** `mapTime` can change the speed: it maps the time of each frame, and the next frame continues from its result. */
  start(
    x: TimeFunction,
    y: TimeFunction,
    update: (x: number, y: number, time: number) => void,
    mapTime: TimeFunction | null = null,
  ): void {
    this._getX = x;
    this._getY = y;
    this._onMove = update;
    this._mapTime = mapTime;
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
    if (this._mapTime) this._time = this._mapTime(this._time);
    this._onMove(this._getX(this._time), this._getY(this._time), this._time);
  }
}
