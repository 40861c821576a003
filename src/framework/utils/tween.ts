// Chains of motions on any object: Tween.get(node).to({ x: 10 }, 200).wait(50).call(done). Several chains on one
// target run side by side. They follow the frames, so they stop with the game.

import { Easing, Tween as Motion } from '@tweenjs/tween.js';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { reportError } from '../../base/report';

export type Ease = (share: number) => number;
export const Ease = {
  linear: Easing.Linear.None as Ease,
  sineInOut: Easing.Sinusoidal.InOut as Ease,
  sineIn: Easing.Sinusoidal.In as Ease,
  sineOut: Easing.Sinusoidal.Out as Ease,
  quadIn: Easing.Quadratic.In as Ease,
  quadOut: Easing.Quadratic.Out as Ease,
  quadInOut: Easing.Quadratic.InOut as Ease,
  cubicOut: Easing.Cubic.Out as Ease,
  backIn: Easing.Back.In as Ease,
  backOut: Easing.Back.Out as Ease,
  bounceOut: Easing.Bounce.Out as Ease,
  elasticOut: Easing.Elastic.Out as Ease,
};

type Values = Record<string, number>;
type Step =
  | { kind: 'to'; values: Values; ms: number; ease: Ease; onStep?: () => void; motion?: Motion<Values> }
  | { kind: 'wait'; ms: number }
  | { kind: 'set'; values: Record<string, unknown> }
  | { kind: 'call'; call: () => void };

const activeTweens = new Set<Tween>();

const driver: IFrameListener = {
  onEnterFrame(elapsed) {
    for (const chain of [...activeTweens]) {
      if (!activeTweens.has(chain)) continue;
      try {
        chain.tick(elapsed);
      } catch (error) {
        reportError('tween', error);
        chain.end();
      }
    }
  },
};

export class Tween {
  private readonly _steps: Step[] = [];
  private _at = 0;
  private _time = 0;
  private _moving = false;

  private constructor(
    readonly target: any,
    private readonly _loop: boolean,
  ) {}

  /** With `loop` the steps begin anew from the values that they began from the first time. */
  static get(target: object, loop = false): Tween {
    const chain = new Tween(target, loop);
    if (activeTweens.size === 0) EnterFrameDispatcher.instance.on(driver);
    activeTweens.add(chain);
    return chain;
  }

  static removeTweens(target: object): void {
    for (const chain of activeTweens) if (chain.target === target) chain.end();
  }

  to(values: Values, ms: number, ease: Ease = Ease.linear, onStep?: () => void): this {
    this._steps.push({ kind: 'to', values, ms, ease, onStep });
    return this;
  }
  wait(ms: number): this {
    this._steps.push({ kind: 'wait', ms });
    return this;
  }
  set(values: Record<string, unknown>): this {
    this._steps.push({ kind: 'set', values });
    return this;
  }
  call(call: (...args: any[]) => void, receiver: unknown = null, args: unknown[] = []): this {
    this._steps.push({ kind: 'call', call: () => call.apply(receiver, args) });
    return this;
  }

  tick(elapsed: number): void {
    // What is gone is not moved any more.
    if (this.target.destroyed === true || this.target.isDisposed === true) {
      this.end();
      return;
    }
    this._time += elapsed;
    // A loop shorter than a frame must not hold the frame up.
    for (let turns = 0; turns <= this._steps.length + 1; turns++) {
      const step = this._steps[this._at];
      if (!step) {
        if (!this._loop || this._steps.length === 0) {
          this.end();
          return;
        }
        this._at = 0;
        continue;
      }
      if (!this.run(step) || !activeTweens.has(this)) return;
      this._at++;
    }
  }

  /** True when the step is over; time that is left goes to the next one. */
  private run(step: Step): boolean {
    if (step.kind === 'set') Object.assign(this.target, step.values);
    else if (step.kind === 'call') {
      try {
        step.call();
      } catch (error) {
        reportError('tween callback', error);
      }
    } else {
      if (step.kind === 'to') this.move(step);
      if (this._time < step.ms) return false;
      this._time -= step.ms;
      this._moving = false;
    }
    return true;
  }

  private move(step: Extract<Step, { kind: 'to' }>): void {
    const ms = Math.max(1, step.ms);
    step.motion ??= new Motion<Values>(this.target).to(step.values, ms).easing(step.ease);
    if (!this._moving) step.motion.stop().start(0);
    this._moving = true;
    step.motion.update(Math.min(this._time, ms));
    if (this._time >= step.ms) Object.assign(this.target, step.values);
    step.onStep?.();
  }

  end(): void {
    activeTweens.delete(this);
    if (activeTweens.size === 0) EnterFrameDispatcher.instance.off(driver);
  }
}
