// A timeline of a component: steps that change its children at their time, at once or as a motion.

import { reportError, reportOnce } from '../../base/report';
import { EASE, everyFrame } from './animate';
import type { TransitionData, TransitionStep, XY } from './format';
import { withoutGears } from './gears';
import { interpolateValues, readProp, writeProp } from './props';
import type { UIComponent } from './uiComponent';
import { playSound } from './uiConfig';
import type { UIObject } from './uiObject';

/** Kinds of steps as numbers, for code that reads the items of a transition. */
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

/** Steps that do something instead of setting a value. */
const ACTION_STEPS = new Set<string>(['sound', 'transition', 'shake']);

interface TransitionItem {
  /** ms from the start. */
  time: number;
  type: number;
  target: UIObject;
  /** The value before the step. Where the package names none, it is read when the step first begins. */
  startValue: unknown;
  endValue: unknown;
  step: TransitionStep;
  /** ms from the first change to the last; endless ones are `Infinity`. */
  length: number;
  state: 'waiting' | 'running' | 'done';
}

export class Transition {
  readonly name: string;
  readonly items: TransitionItem[];
  timeScale = 1;
  private _time = 0;
  private _times = 1;
  private _playing = false;
  private _onEnd: (() => void) | null = null;
  private _stopFrames: (() => void) | null = null;
  private readonly _length: number;

  constructor(
    private readonly _owner: UIComponent,
    private readonly _data: TransitionData,
  ) {
    this.name = _data.name;
    this.items = _data.steps.flatMap((step) => createItems(step, _owner));
    this._length = Math.max(0, ...this.items.map((item) => item.time + item.length));
  }

  get playing(): boolean {
    return this._playing;
  }

  /**
   * So many times (-1 or 0: for ever); the end is reported once, after the last time. What is gone, while an answer of
   * the server was on its way, plays nothing and reports nothing.
   */
  play(onEnd: (() => void) | null = null, times = 1, delay = 0): void {
    this.stop(false);
    if (this._owner.isDisposed) return;
    this._times = times <= 0 ? Number.POSITIVE_INFINITY : times;
    this._onEnd = onEnd;
    this._playing = true;
    this.restart(-delay);
    this.runFrames(true);
    this.advance(0);
  }

  /** With `complete` everything jumps to its end, and with `callback` the end is reported. */
  stop(complete = true, callback = false): void {
    if (!this._playing) return;
    this._playing = false;
    this.runFrames(false);
    for (const item of this.items) {
      if (item.step.prop === 'shake') shake(item.target, 0);
      else if (item.step.prop === 'transition') nestedTransition(item)?.stop(complete);
      else if (complete && item.state !== 'done') this.write(item, this.lastValue(item));
    }
    this.report(callback);
  }

  /** Stops and puts the start values back. */
  reset(): void {
    this.stop(false);
    for (const item of [...this.items].reverse()) {
      if (item.startValue !== undefined) this.write(item, item.startValue);
    }
  }

  enterStage(): void {
    const { auto } = this._data;
    if (auto && !this._playing) this.play(null, auto.repeat, auto.delay);
    else if (this._playing) this.runFrames(true);
  }
  /** What never ends rests while nobody sees it; the others still report their end. */
  leaveStage(): void {
    if (this._times === Number.POSITIVE_INFINITY || this._length === Number.POSITIVE_INFINITY)
      this.runFrames(false);
  }

  /** The target was moved by its relations, and all its places with it. */
  shift(target: UIObject, dx: number, dy: number): void {
    if (dx === 0 && dy === 0) return;
    const moved = ([x, y]: XY): XY => [x + dx, y + dy];
    for (const item of this.items) {
      if (item.target !== target || item.step.prop !== 'xy') continue;
      if (item.startValue) item.startValue = moved(item.startValue as XY);
      item.endValue = moved(item.endValue as XY);
    }
  }

  private runFrames(on: boolean): void {
    if (on === (this._stopFrames !== null)) return;
    this._stopFrames?.();
    this._stopFrames = on
      ? everyFrame((ms) => {
          this.advance(ms * this.timeScale);
          return this._playing;
        })
      : null;
  }

  private restart(time: number): void {
    this._time = time;
    for (const item of this.items) item.state = 'waiting';
  }

  private advance(ms: number): void {
    this._time += ms;
    for (const item of this.items) {
      if (item.state === 'done' || this._time < item.time) continue;
      if (this._time >= item.time + item.length) this.finish(item);
      else this.run(item, this._time - item.time);
      // A step may have led to code that stops the transition or starts it anew.
      if (!this._playing) return;
    }
    if (this._time < this._length || this.items.some((item) => item.state !== 'done')) return;
    if (--this._times <= 0) {
      this._playing = false;
      this.runFrames(false);
      this.report(true);
      return;
    }
    this.restart(this._length > 0 ? (this._time - this._length) % this._length : 0);
    if (this._length > 0) this.advance(0);
  }

  private run(item: TransitionItem, passed: number): void {
    const { ms = 0, ease = 'quadOut', yoyo, prop, to } = item.step;
    this.start(item);
    if (prop === 'shake') {
      shake(item.target, Number(to));
      return;
    }
    const turns = passed / ms;
    const share = yoyo && Math.floor(turns) % 2 === 1 ? 1 - (turns % 1) : turns % 1;
    this.write(item, interpolateValues(item.startValue, item.endValue, EASE[ease](share)));
  }

  private finish(item: TransitionItem): void {
    const { prop, to } = item.step;
    this.start(item);
    item.state = 'done';
    if (prop === 'shake') shake(item.target, 0);
    else if (prop === 'sound') playSound(String(to));
    else if (prop === 'transition') nestedTransition(item)?.play();
    else this.write(item, this.lastValue(item));
  }

  private start(item: TransitionItem): void {
    item.state = 'running';
    if (item.startValue === undefined && !ACTION_STEPS.has(item.step.prop))
      item.startValue = readProp(item.target, item.step.prop);
  }

  private lastValue({ step, startValue, endValue }: TransitionItem): unknown {
    const { ms = 0, repeat = 1, yoyo } = step;
    if (ms === 0) return endValue;
    return yoyo && repeat % 2 === 0 && startValue !== undefined ? startValue : endValue;
  }

  private report(wanted: boolean): void {
    const end = this._onEnd;
    this._onEnd = null;
    if (wanted) end?.();
  }

  private write({ target, step }: TransitionItem, value: unknown): void {
    if (target.isDisposed || ACTION_STEPS.has(step.prop)) return;
    try {
      withoutGears(target, () => writeProp(target, step.prop, value));
    } catch (error) {
      reportError(`transition ${this.name} of ${this._owner.resourceURL}, step at ${step.at}`, error);
    }
  }
}

function createItems(step: TransitionStep, owner: UIComponent): TransitionItem[] {
  const { at, prop, from, to, ms = 0, repeat = 1 } = step;
  const target = step.target === undefined ? owner : owner.getChild(step.target);
  if (!target) {
    reportOnce(`a transition of ${owner.resourceURL} moves "${step.target}", which is not there`);
    return [];
  }
  const length = ms > 0 && repeat < 0 ? Number.POSITIVE_INFINITY : ms * repeat;
  return [
    {
      time: at,
      type: STEP_TYPE[prop],
      target,
      startValue: from,
      endValue: to,
      step,
      length,
      state: 'waiting',
    },
  ];
}

function nestedTransition({ target, step }: TransitionItem): Transition | null {
  return (target as UIComponent).getTransition?.(String(step.to)) ?? null;
}

function shake(target: UIObject, by: number): void {
  const tremble = (): number => (Math.random() * 2 - 1) * by;
  target.node.anchorOffsetX = target.pivotX * target.width + tremble();
  target.node.anchorOffsetY = target.pivotY * target.height + tremble();
}
