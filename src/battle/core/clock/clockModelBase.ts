import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import { type BattleConfig, BattleModelBase, type BattleModelName } from '../scene/battleModel';

/**
 * Step lengths in ms, by steps per second. They alternate to avoid fractions of a ms: 17 + 16 + 17 ms are 3/60 s. The first
 * row whose `minRate` is reached applies.
 */
const STEP_INTERVALS_MS = [
  { minRate: 60, intervals: [17, 16, 17] },
  { minRate: 30, intervals: [33, 34, 33] },
  { minRate: 20, intervals: [50] },
  { minRate: 15, intervals: [67, 66, 67] },
  { minRate: 10, intervals: [100] },
];
const SLOWEST_INTERVALS_MS = [200];

/** Adds up the fixed step lengths of one clock. */
export class ClockFrameUtil {
  /** Sum of all steps in ms. */
  logicTime = 0;
  /** Length of the last step in ms. */
  deltTime = 0;
  /** Elapsed time in ms that hasn't led to a step yet. */
  private _elapsedMs = 0;
  private _intervals: number[] = [];
  private _intervalIndex = 0;

  resetUtil(rate: number): this {
    this._intervals = ClockFrameUtil.getFrameIntervals(rate);
    this._intervalIndex = 0;
    this._elapsedMs = 0;
    this.logicTime = 0;
    this.deltTime = 0;
    return this;
  }
  static getFrameIntervals(rate: number): number[] {
    return STEP_INTERVALS_MS.find(({ minRate }) => rate >= minRate)?.intervals ?? SLOWEST_INTERVALS_MS;
  }
  get nextTickDeltTime(): number {
    return this._intervals[this._intervalIndex];
  }
  /** Adds elapsed time. Returns true if the next step is due. */
  addElapsedTime(ms: number): boolean {
    this._elapsedMs += ms;
    const step = this.nextTickDeltTime;
    if (this._elapsedMs < step) return false;
    this._elapsedMs -= step;
    return true;
  }
  nextTick(): void {
    this.deltTime = this._intervals[this._intervalIndex];
    this.logicTime += this.deltTime;
    this._intervalIndex = (this._intervalIndex + 1) % this._intervals.length;
  }
}

/** Tolerance for rounding errors. */
const EPSILON = 0.000001;
const BASE_STEP_MS = 1000 / 60;
/** Upper limit, because all steps of a frame run synchronously. */
const MAX_TIME_SCALE = 1000;

/**
 * Two clocks with fixed steps: one for the rules ("logic"), one for their display ("view"). Only the number of steps
 * per frame depends on the measured time, never their length, so a battle has the same ticks on every device.
 */
export class ClockModelBase extends BattleModelBase implements IFrameListener {
  protected _isPaused = false;
  /** Steps of 1/60 s, which drive the other two clocks. */
  private readonly _baseClock = new ClockFrameUtil().resetUtil(/* rate */ 60);
  private readonly _logicClock = new ClockFrameUtil();
  private readonly _viewClock = new ClockFrameUtil();
  private _logicStepCount = 0;
  /** Base steps to run, after applying `_timeScale`. The next frame adds to the remaining fraction. */
  private _pendingSteps = 0;
  private _timeScale = 1;
  /** Measured time that hasn't led to a step yet, in base steps. Negative if the last frame rounded up. */
  private _unusedSteps = 0;
  /** 0 fires `CE_tickEvent`, which drives the rules. Any other type fires `CE_extTickEvent` instead. */
  private _tickType = 0;

  constructor(name: BattleModelName = 'clockModel') {
    super(name);
  }
  override init(param: BattleConfig): void {
    this._logicClock.resetUtil(param.frameRate || this.getDefaultLogicFrame());
    this._viewClock.resetUtil(param.viewFrameRate || this.getDefaultViewFrameRate());
  }
  /** Steps per second. */
  getDefaultLogicFrame(): number {
    return 15;
  }
  getDefaultViewFrameRate(): number {
    return EnterFrameDispatcher.instance.frameRate >= 60 ? 60 : 30;
  }

  /** Starts the clock. Without `withFrames`, the caller advances it with `nextLogicTick` or `onEnterFrame`. */
  startBattle(withFrames = true): void {
    this._logicStepCount = 0;
    this._pendingSteps = 0;
    if (withFrames) EnterFrameDispatcher.instance.addEventListener(this);
  }
  startWithoutFrames(): void {
    this.startBattle(/* withFrames */ false);
  }
  pause(): void {
    this._isPaused = true;
  }
  resume(): void {
    this._isPaused = false;
  }
  isPaused(): boolean {
    return this._isPaused;
  }
  /** Sets the speed. 0 stops the battle. Ignores NaN and Infinity. */
  setTimeScale(scale: number): void {
    if (Number.isFinite(scale)) this._timeScale = Math.min(Math.max(scale, 0), MAX_TIME_SCALE);
  }
  /** Returns the number of logic steps since the start of the battle. */
  getFrameIndex(): number {
    return this._logicStepCount;
  }
  /** Returns the time of the rules since the start of the battle, in ms. */
  getLogicTime(): number {
    return this._logicClock.logicTime;
  }
  /** Returns the length of the current logic step in ms. */
  getDeltTime(): number {
    return this._logicClock.deltTime;
  }
  /** Returns the time of the view, which follows that of the rules, in ms. */
  getViewLogicTime(): number {
    return this._viewClock.logicTime;
  }
  /** Returns the length of the current view step in ms. */
  getViewDeltTime(): number {
    return this._viewClock.deltTime;
  }

  /**
   * Runs the base steps of one engine frame, scaled by the time scale. `elapsed` is the time since the last frame
   * in ms: slow devices run more steps per frame, so that battles take equally long everywhere.
   */
  onEnterFrame(elapsed = 0): void {
    if (this.isPaused()) return;
    const steps = elapsed > 0 ? this.countSteps(elapsed) : this.stepsPerFrame;
    this._pendingSteps += this._timeScale * steps;
    while (!this.hasDisposed()) {
      if (this.isPaused()) {
        this._pendingSteps = 0;
        return;
      }
      // Rounding errors must not delay the last step to the next frame.
      const isLastStep = Math.abs(this._pendingSteps - 1) < EPSILON;
      if (this._pendingSteps < 1 && !isLastStep) return;
      this._pendingSteps = isLastStep ? 0 : this._pendingSteps - 1;
      this.nextTick();
    }
  }

  /** Base steps per engine frame (60 or 30 per second), for callers that don't measure the time. */
  private get stepsPerFrame(): number {
    return EnterFrameDispatcher.instance.frameRate >= 60 ? 1 : 2;
  }
  /** Converts measured time in ms to base steps. */
  private countSteps(elapsed: number): number {
    this._unusedSteps += elapsed / BASE_STEP_MS;
    const steps = Math.max(0, Math.round(this._unusedSteps));
    this._unusedSteps -= steps;
    return steps;
  }

  /** Runs one base step of 1/60 s. The view never overtakes the rules. */
  nextTick(): void {
    this._baseClock.nextTick();
    const elapsedMs = this._baseClock.deltTime;
    if (this._logicClock.addElapsedTime(elapsedMs)) this.nextLogicTick();
    // The tick may have ended the battle.
    if (this.hasDisposed()) return;
    const nextViewTime = this._viewClock.logicTime + this._viewClock.nextTickDeltTime;
    if (nextViewTime > this._logicClock.logicTime) return;
    if (this._viewClock.addElapsedTime(elapsedMs)) this.nextViewTick();
  }
  nextLogicTick(): void {
    this._logicStepCount++;
    this._logicClock.nextTick();
    this.dispatcher.fire(this._tickType === 0 ? 'CE_tickEvent' : 'CE_extTickEvent');
  }
  nextViewTick(): void {
    this._viewClock.nextTick();
    this.dispatcher.fire(this._tickType === 0 ? 'CE_viewTickEvent' : 'CE_extViewTickEvent');
  }

  override dispose(): void {
    EnterFrameDispatcher.instance.off(this);
    super.dispose();
  }

  // All below is unused so far, meant for battles whose clock continues while the rules are stopped.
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
