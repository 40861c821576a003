import { reportError, reportOnce } from '../../base/report';
import { Ease, runEveryFrame } from './animate';
import type { TransitionData, TransitionStep, Vec2 } from './format';
import { interpolateValues, readProp, writeProp } from './props';
import { withoutStateBindings } from './stateBindings';
import type { UIComponent } from './uiComponent';
import { playSound } from './uiConfig';
import type { UIObject } from './uiObject';

/** Numbers of the step types, for code that reads `items`. 12 and 13 are unused. */
const STEP_TYPE: Record<TransitionStep['prop'], number> = {
  xy: 0,
  size: 1,
  scale: 2,
  pivot: 3,
  alpha: 4,
  rotation: 5,
  color: 6,
  clip: 7,
  visible: 8,
  sound: 9,
  transition: 10,
  shake: 11,
  text: 14,
  icon: 15,
};

/** Steps that trigger something instead of setting a property. */
const ACTION_STEPS = new Set<string>(['sound', 'transition', 'shake']);

interface TransitionItem {
  /** Start time in ms. */
  time: number;
  type: number;
  target: UIObject;
  /** Value before the step. Read when the step first starts, unless the package defines it. */
  startValue: unknown;
  endValue: unknown;
  step: TransitionStep;
  /** Duration of all repetitions in ms. `Infinity` for endless steps. */
  durationMs: number;
  state: 'waiting' | 'running' | 'done';
}

/** Value of `times` for transitions that repeat until they are stopped. */
export const REPEAT_FOREVER = -1;

/** Timeline of a component. Its steps change properties of the children, immediately or animated. */
export class Transition {
  readonly name: string;
  readonly items: TransitionItem[];
  timeScale = 1;
  /** Position in the timeline, in ms. Negative during the delay. */
  private _time = 0;
  private _remainingRepeats = 1;
  private _isPlaying = false;
  private _onEnd: (() => void) | null = null;
  /** Null while the timeline is stopped or paused. */
  private _stopUpdates: (() => void) | null = null;
  /** Length of the timeline, in ms. `Infinity` if a step is endless. */
  private readonly _duration: number;

  constructor(
    private readonly _owner: UIComponent,
    private readonly _data: TransitionData,
  ) {
    this.name = _data.name;
    this.items = _data.steps.map((step) => createItem(step, _owner)).filter((item) => item !== null);
    this._duration = Math.max(0, ...this.items.map((item) => item.time + item.durationMs));
  }

  get playing(): boolean {
    return this._isPlaying;
  }

  /**
   * Plays the transition `times` times after `delay` ms, endlessly if `times` is -1 or 0. Then calls `onEnd` once. Does
   * nothing if the component was disposed, because late server responses may call it.
   */
  play(onEnd: (() => void) | null = null, times = 1, delay = 0): void {
    this.stop(/* complete */ false);
    if (this._owner.isDisposed) return;
    this._remainingRepeats = times <= 0 ? Number.POSITIVE_INFINITY : times;
    this._onEnd = onEnd;
    this._isPlaying = true;
    this.restart(-delay);
    this.setUpdating(true);
    this.advance(0);
  }

  /** Stops the transition. With `complete`, sets the final values. With `callback`, calls `onEnd`. */
  stop(complete = true, callback = false): void {
    if (!this._isPlaying) return;
    this._isPlaying = false;
    this.setUpdating(false);
    for (const item of this.items) {
      if (item.step.prop === 'shake') shake(item.target, 0);
      else if (item.step.prop === 'transition') nestedTransition(item)?.stop(complete);
      else if (complete && item.state !== 'done') this.writeValue(item, this.finalValueOf(item));
    }
    const onEnd = this.takeCallback();
    if (callback) onEnd?.();
  }

  /** Stops the transition and restores the start values. */
  reset(): void {
    this.stop(/* complete */ false);
    for (const item of [...this.items].reverse()) {
      if (item.startValue !== undefined) this.writeValue(item, item.startValue);
    }
  }

  enterStage(): void {
    const { autoPlay } = this._data;
    if (autoPlay && !this._isPlaying) this.play(/* onEnd */ null, autoPlay.repeat, autoPlay.delay);
    else if (this._isPlaying) this.setUpdating(true);
  }
  /** Pauses endless transitions while they are invisible. Others continue, so that they still call `onEnd`. */
  leaveStage(): void {
    if (this._remainingRepeats === Number.POSITIVE_INFINITY || this._duration === Number.POSITIVE_INFINITY)
      this.setUpdating(false);
  }

  /** Adds an offset to all positions of a target that was moved by its constraints. */
  offsetValues(target: UIObject, dx: number, dy: number): void {
    if (dx === 0 && dy === 0) return;
    const addOffset = ([x, y]: Vec2): Vec2 => [x + dx, y + dy];
    for (const item of this.items) {
      if (item.target !== target || item.step.prop !== 'xy') continue;
      if (item.startValue) item.startValue = addOffset(item.startValue as Vec2);
      item.endValue = addOffset(item.endValue as Vec2);
    }
  }

  private setUpdating(isUpdating: boolean): void {
    if (!isUpdating) {
      this._stopUpdates?.();
      this._stopUpdates = null;
      return;
    }
    this._stopUpdates ??= runEveryFrame((ms) => {
      this.advance(ms * this.timeScale);
      return this._isPlaying;
    });
  }

  private restart(time: number): void {
    this._time = time;
    for (const item of this.items) item.state = 'waiting';
  }

  private advance(ms: number): void {
    this._time += ms;
    for (const item of this.items) {
      if (item.state === 'done' || this._time < item.time) continue;
      if (this._time >= item.time + item.durationMs) this.finishItem(item);
      else this.updateItem(item, this._time - item.time);
      // The step may have triggered code that stops or restarts the transition.
      if (!this._isPlaying) return;
    }
    if (this._time < this._duration || this.items.some((item) => item.state !== 'done')) return;
    this._remainingRepeats--;
    if (this._remainingRepeats <= 0) {
      this._isPlaying = false;
      this.setUpdating(false);
      this.takeCallback()?.();
      return;
    }
    if (this._duration === 0) {
      // Repeats in the next frame, because it would never end otherwise.
      this.restart(0);
      return;
    }
    this.restart((this._time - this._duration) % this._duration);
    this.advance(0);
  }

  private updateItem(item: TransitionItem, elapsedMs: number): void {
    const { ms = 0, ease = 'quadOut', yoyo, prop, to } = item.step;
    this.startItem(item);
    if (prop === 'shake') {
      shake(item.target, Number(to));
      return;
    }
    const cycles = elapsedMs / ms;
    const isBackwards = yoyo && Math.floor(cycles) % 2 === 1;
    const progress = isBackwards ? 1 - (cycles % 1) : cycles % 1;
    this.writeValue(item, interpolateValues(item.startValue, item.endValue, Ease[ease](progress)));
  }

  private finishItem(item: TransitionItem): void {
    const { prop, to } = item.step;
    this.startItem(item);
    item.state = 'done';
    if (prop === 'shake') shake(item.target, 0);
    else if (prop === 'sound') playSound(String(to));
    else if (prop === 'transition') nestedTransition(item)?.play();
    else this.writeValue(item, this.finalValueOf(item));
  }

  private startItem(item: TransitionItem): void {
    item.state = 'running';
    if (item.startValue === undefined && !ACTION_STEPS.has(item.step.prop))
      item.startValue = readProp(item.target, item.step.prop);
  }

  private finalValueOf({ step, startValue, endValue }: TransitionItem): unknown {
    const { ms = 0, repeat = 1, yoyo } = step;
    const endsAtStart = ms > 0 && yoyo && repeat % 2 === 0;
    return endsAtStart && startValue !== undefined ? startValue : endValue;
  }

  /** Returns `_onEnd` and clears it, because it may start the transition again. */
  private takeCallback(): (() => void) | null {
    const onEnd = this._onEnd;
    this._onEnd = null;
    return onEnd;
  }

  private writeValue({ target, step }: TransitionItem, value: unknown): void {
    if (target.isDisposed || ACTION_STEPS.has(step.prop)) return;
    try {
      withoutStateBindings(target, () => writeProp(target, step.prop, value));
    } catch (error) {
      reportError(`transition ${this.name} of ${this._owner.resourceURL}, step at ${step.startMs} ms`, error);
    }
  }
}

/** Returns null and reports an error if the target of the step doesn't exist. */
function createItem(step: TransitionStep, owner: UIComponent): TransitionItem | null {
  const { startMs, prop, from, to, ms = 0, repeat = 1 } = step;
  const target = step.target === undefined ? owner : owner.getChild(step.target);
  if (!target) {
    reportOnce(`transition of ${owner.resourceURL}: target "${step.target}" not found`);
    return null;
  }
  const isEndless = ms > 0 && repeat < 0;
  return {
    time: startMs,
    type: STEP_TYPE[prop],
    target,
    startValue: from,
    endValue: to,
    step,
    durationMs: isEndless ? Number.POSITIVE_INFINITY : ms * repeat,
    state: 'waiting',
  };
}

function nestedTransition({ target, step }: TransitionItem): Transition | null {
  return (target as UIComponent).getTransition?.(String(step.to)) ?? null;
}

/** Moves the node by a random offset of up to `strength` pixels. 0 resets it. */
function shake(target: UIObject, strength: number): void {
  const randomOffset = (): number => (Math.random() * 2 - 1) * strength;
  target.node.anchorOffsetX = target.pivotX * target.width + randomOffset();
  target.node.anchorOffsetY = target.pivotY * target.height + randomOffset();
}
