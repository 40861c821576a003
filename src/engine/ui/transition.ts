// A timeline of a component: steps that change its children at their time, at once or as a motion.

import { EnterFrameDispatcher } from '../../framework/base/enterFrameDispatcher';
import type { IFrameListener } from '../../framework/base/frameListener';
import { reportError } from '../../framework/base/report';
import { EASE } from './animate';
import type { TransitionData, TransitionStep, XY } from './format';
import type { UIComponent } from './uiComponent';
import { UIConfig } from './uiConfig';
import type { UIObject } from './uiObject';
import { UIPackage } from './uiPackage';

/** Kinds of steps as numbers, for code that reads the items of a transition. */
export const STEP_TYPE: Record<TransitionStep['prop'], number> = {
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

interface Item {
  /** ms from the start. */
  time: number;
  type: number;
  target: UIObject;
  startValue: unknown;
  step: TransitionStep;
  begun: boolean;
  done: boolean;
  from: unknown;
}

export class Transition implements IFrameListener {
  readonly name: string;
  playing = false;
  timeScale = 1;
  readonly items: Item[];
  private _time = 0;
  private _times = 1;
  private _onEnd: (() => void) | null = null;
  private readonly _length: number;

  constructor(
    private readonly _owner: UIComponent,
    private readonly _data: TransitionData,
  ) {
    this.name = _data.name;
    this.items = _data.steps.map((step) => ({
      time: step.at,
      type: STEP_TYPE[step.prop],
      target: (step.target && _owner.getChild(step.target)) || _owner,
      startValue: step.from ?? step.to,
      step,
      begun: false,
      done: false,
      from: undefined,
    }));
    this._length = Math.max(0, ..._data.steps.map((step) => step.at + (step.ms ?? 0) * (step.repeat ?? 1)));
  }

  get totalDuration(): number {
    return this._length;
  }

  playIfAuto(): void {
    if (this._data.auto) this.play(null, this._data.auto.repeat, this._data.auto.delay);
  }

  /** So many times (-1 or 0: for ever); the end is reported once, after the last time. */
  play(onEnd: (() => void) | null = null, times = 1, delay = 0): void {
    this.stop(false);
    this._times = times <= 0 ? Number.POSITIVE_INFINITY : times;
    this._onEnd = onEnd;
    this.playing = true;
    this.restart(-delay);
    EnterFrameDispatcher.instance.on(this);
    this.onEnterFrame(0);
  }

  /** With `complete` everything jumps to its end, and with `callback` the end is reported. */
  stop(complete = true, callback = false): void {
    if (!this.playing) return;
    this.playing = false;
    EnterFrameDispatcher.instance.off(this);
    if (complete) for (const item of this.items) if (!item.done) this.apply(item, 1);
    const end = this._onEnd;
    this._onEnd = null;
    if (callback) end?.();
  }

  /** Puts the start values back. */
  reset(): void {
    this.stop(false);
    for (const item of [...this.items].reverse()) set(item.target, item.step.prop, item.startValue);
  }

  setPaused(paused: boolean): void {
    if (!this.playing) return;
    if (paused) EnterFrameDispatcher.instance.off(this);
    else EnterFrameDispatcher.instance.on(this);
  }

  dispose(): void {
    this.stop(false);
  }

  onEnterFrame(elapsed: number): void {
    if (this._owner.isDisposed) {
      this.stop(false);
      return;
    }
    this._time += elapsed * this.timeScale;
    for (const item of this.items) {
      if (item.done || this._time < item.time) continue;
      const { ms = 0, repeat = 1, yoyo } = item.step;
      const turns = ms > 0 ? (this._time - item.time) / ms : repeat;
      if (turns >= repeat) {
        item.done = true;
        this.apply(item, yoyo && repeat % 2 === 0 ? 0 : 1);
      } else {
        const share = turns % 1;
        this.apply(item, yoyo && Math.floor(turns) % 2 === 1 ? 1 - share : share);
      }
      if (!this.playing) return;
    }
    if (this._time < this._length || !this.items.every((item) => item.done)) return;
    if (--this._times <= 0) {
      this.stop(false, true);
      return;
    }
    const over = this._length > 0 ? (this._time - this._length) % this._length : 0;
    this.restart(over);
    if (this._length > 0) this.onEnterFrame(0);
  }

  private restart(time: number): void {
    this._time = time;
    for (const item of this.items) {
      item.begun = false;
      item.done = false;
    }
  }

  private apply(item: Item, share: number): void {
    const { step, target } = item;
    const first = !item.begun;
    item.begun = true;
    try {
      if (step.prop === 'transition') {
        if (first) (target as UIComponent).getTransition(String(step.to))?.play();
      } else if (step.prop === 'sound') {
        if (first) playSound(String(step.to));
      } else if (step.prop === 'shake') {
        const by = item.done ? 0 : Number(step.to);
        target.node.anchorOffsetX = target.pivotX * target.width + (Math.random() * 2 - 1) * by;
        target.node.anchorOffsetY = target.pivotY * target.height + (Math.random() * 2 - 1) * by;
      } else {
        if (first) item.from = step.from ?? get(target, step.prop);
        const eased = step.ms ? EASE[step.ease ?? 'quadOut'](share) : share;
        set(target, step.prop, step.ms ? mix(item.from, step.to, eased) : step.to);
      }
    } catch (error) {
      reportError(`transition ${this.name}, step at ${step.at}`, error);
    }
  }
}

function playSound(url: string): void {
  const item = UIPackage.isAddress(url) ? UIPackage.find(url)?.item : null;
  if (item?.type === 'sound') UIConfig.playSound(item.file);
  else if (!item) UIConfig.playSound(url);
}

function get(target: UIObject, prop: TransitionStep['prop']): unknown {
  switch (prop) {
    case 'xy':
      return [target.x, target.y];
    case 'size':
      return [target.width, target.height];
    case 'scale':
      return [target.scaleX, target.scaleY];
    case 'pivot':
      return [target.pivotX, target.pivotY];
    default:
      return target[prop as 'alpha'];
  }
}

function set(target: UIObject, prop: TransitionStep['prop'], value: unknown): void {
  switch (prop) {
    case 'xy':
      target.setXY(...(value as XY));
      break;
    case 'size':
      target.setSize(...(value as XY));
      break;
    case 'scale':
      target.setScale(...(value as XY));
      break;
    case 'pivot':
      target.setPivot(...(value as XY));
      break;
    case 'clip':
      Object.assign(target, value);
      break;
    case 'sound':
    case 'transition':
    case 'shake':
      break;
    default:
      (target as unknown as Record<string, unknown>)[prop] = value;
  }
}

function mix(from: unknown, to: unknown, share: number): unknown {
  if (typeof from === 'number' && typeof to === 'number') return from + (to - from) * share;
  if (Array.isArray(from) && Array.isArray(to)) return to.map((value, i) => mix(from[i], value, share));
  return share < 1 ? from : to;
}
