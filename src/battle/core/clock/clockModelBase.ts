// Two clocks of fixed steps, one for the fight and one for what is seen of it. Nothing is measured: a battle passes
// through the same moments on every device.

import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import { BattleModelBase, type BattleModelName } from '../scene/battleModel';

/** By steps a second: how many ms each step lasts, in turn. A rate between two takes the lower one. */
const STEP_INTERVALS_MS: [rate: number, intervals: number[]][] = [
  [60, [17, 16, 17]],
  [30, [33, 34, 33]],
  [20, [50]],
  [15, [67, 66, 67]],
  [10, [100]],
  [0, [200]],
];

/** Counts the time of a clock by the lengths of its steps. */
export class ClockFrameUtil {
  logicTime = 0;
  deltTime = 0;
  private _intervals: number[] = [];
  private _index = 0;

  resetUtil(rate: number): this {
    this._intervals = ClockFrameUtil.getFrameIntervals(rate);
    this._index = 0;
    this.logicTime = 0;
    this.deltTime = 0;
    return this;
  }
  static getFrameIntervals(rate: number): number[] {
    return (STEP_INTERVALS_MS.find(([least]) => rate >= least) ??
      STEP_INTERVALS_MS[STEP_INTERVALS_MS.length - 1])[1];
  }
  get nextTickDeltTime(): number {
    return this._intervals[this._index];
  }
  nextTick(): void {
    this.deltTime = this._intervals[this._index];
    this.logicTime += this.deltTime;
    this._index = (this._index + 1) % this._intervals.length;
  }
}

export interface ClockParam {
  frameRate?: number;
  viewFrameRate?: number;
}
const EPSILON = 0.000001;
const STEP_MS = 1000 / 60;
/** No faster than this: a frame takes so many steps, and must come to its end. */
const MAX_TIME_SCALE = 1000;

export class ClockModelBase<P extends ClockParam = any> extends BattleModelBase<P> implements IFrameListener {
  protected _paused = false;
  private readonly _base = new ClockFrameUtil().resetUtil(60);
  private readonly _logic = new ClockFrameUtil();
  private readonly _view = new ClockFrameUtil();
  private _logicPassed = 0;
  private _viewPassed = 0;
  private _frameIndex = 0;
  private _scaledTime = 0;
  private _timeScale = 1;
  /** The part of a step that has passed but wasn't taken yet; below 0 when rounding has taken it too early. */
  private _owedSteps = 0;
  /** 0: the rules hear the ticks. With any other type the clock fires `CE_extTickEvent` instead. */
  private _tickType = 0;

  constructor(name: BattleModelName = 'clockModel') {
    super(name);
  }
  override init(param: P): void {
    this._logic.resetUtil(param.frameRate || this.getDefaultLogicFrame());
    this._view.resetUtil(param.viewFrameRate || this.getDefaultViewFrameRate());
  }
  getDefaultLogicFrame(): number {
    return 15;
  }
  getDefaultViewFrameRate(): number {
    return EnterFrameDispatcher.instance.frameRate >= 60 ? 60 : 30;
  }

  /** Without `withFrames` somebody else must call `onEnterFrame`. */
  startBattle(withFrames = true): void {
    this._frameIndex = 0;
    this._scaledTime = 0;
    if (withFrames) EnterFrameDispatcher.instance.addEventListener(this);
  }
  pause(): void {
    this._paused = true;
  }
  resume(): void {
    this._paused = false;
  }
  isPaused(): boolean {
    return this._paused;
  }
  /** With 0 the battle stands still; what is no number changes nothing. */
  setTimeScale(scale: number): void {
    if (Number.isFinite(scale)) this._timeScale = Math.min(Math.max(scale, 0), MAX_TIME_SCALE);
  }
  getFrameIndex(): number {
    return this._frameIndex;
  }
  getLogicTime(): number {
    return this._logic.logicTime;
  }
  getDeltTime(): number {
    return this._logic.deltTime;
  }
  getViewLogicTime(): number {
    return this._view.logicTime;
  }
  getViewDeltTime(): number {
    return this._view.deltTime;
  }

  /**
   * One frame of the engine: as many base steps as the time scale asks for. With the time since the last frame, slow
   * devices take more steps a frame, so that battles last equally long on all.
   */
  onEnterFrame(elapsed = 0): void {
    if (this.isPaused()) return;
    const steps = elapsed > 0 ? this.stepsIn(elapsed) : this.frameSteps;
    this._scaledTime += this._timeScale * steps;
    while (!this.hasDisposed()) {
      if (this.isPaused()) {
        this._scaledTime = 0;
        return;
      }
      if (Math.abs(this._scaledTime - 1) < EPSILON) {
        this._scaledTime = 0;
        this.nextTick();
        return;
      }
      if (this._scaledTime < 1) return;
      this._scaledTime -= 1;
      this.nextTick();
    }
  }

  private get frameSteps(): number {
    return EnterFrameDispatcher.instance.frameRate >= 60 ? 1 : 2;
  }
  private stepsIn(elapsed: number): number {
    this._owedSteps += elapsed / STEP_MS;
    const steps = Math.max(0, Math.round(this._owedSteps));
    this._owedSteps -= steps;
    return steps;
  }

  /** One sixtieth of a second. The view never overtakes the fight. */
  nextTick(): void {
    const step = this._base.nextTickDeltTime;
    this._base.nextTick();
    this._logicPassed += step;
    const logicStep = this._logic.nextTickDeltTime;
    if (this._logicPassed >= logicStep) {
      this._logicPassed -= logicStep;
      this.nextLogicTick();
    }
    const viewStep = this._view.nextTickDeltTime;
    if (this._view.logicTime + viewStep > this._logic.logicTime || this.hasDisposed()) return;
    this._viewPassed += step;
    if (this._viewPassed < viewStep) return;
    this._viewPassed -= viewStep;
    this.nextViewTick();
  }
  nextLogicTick(): void {
    this._frameIndex++;
    this._logic.nextTick();
    this.dispatcher.fire(this._tickType === 0 ? 'CE_tickEvent' : 'CE_extTickEvent');
  }
  nextViewTick(): void {
    this._view.nextTick();
    this.dispatcher.fire(this._tickType === 0 ? 'CE_viewTickEvent' : 'CE_extViewTickEvent');
  }

  override dispose(): void {
    EnterFrameDispatcher.instance.off(this);
    super.dispose();
  }

  // Unused so far: for battles whose clock runs on without the rules.
  getTimeScale(): number {
    return this._timeScale;
  }
  switchTick(type: number): void {
    this._tickType = type;
    this.dispatcher.fire('CE_tickTypeChange');
  }
  getTickType(): number {
    return this._tickType;
  }
}
