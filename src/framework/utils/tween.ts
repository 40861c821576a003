import { Easing, Tween as Motion } from '@tweenjs/tween.js';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { reportError } from '../../base/report';

export type Ease = (progress: number) => number;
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
/** The members of an object that a tween can change. */
type NumbersOf<T> = { [K in keyof T as T[K] extends number | undefined ? K : never]?: number };
type Step =
  | { kind: 'to'; values: Values; ms: number; ease: Ease; onStep?: () => void; motion?: Motion<Values> }
  | { kind: 'wait'; ms: number }
  | { kind: 'set'; values: Record<string, unknown> }
  | { kind: 'call'; call: () => void };

const activeTweens = new Set<Tween<object>>();

const tweenTicker: IFrameListener = {
  onEnterFrame(elapsed) {
    for (const tween of [...activeTweens]) {
      // A callback of an earlier tween can remove later ones.
      if (!activeTweens.has(tween)) continue;
      try {
        tween.tick(elapsed);
      } catch (error) {
        reportError('tween', error);
        tween.end();
      }
    }
  },
};

/**
 * Chainable animations of any object: Tween.get(node).to({ x: 10 }, 200).wait(50).call(done). Several tweens of one
 * target run in parallel. They follow the game's frames, so they pause together with the game.
 */
export class Tween<T extends object = object> {
  private readonly _steps: Step[] = [];
  private _stepIndex = 0;
  /** Time since the start of the current step, in ms. */
  private _time = 0;
  /** True while a `to` step is running. */
  private _isMoving = false;

  private constructor(
    readonly target: T,
    private readonly _loop: boolean,
  ) {}

  /** Creates a tween and starts it. With `loop` it repeats from its initial values. */
  static get<T extends object>(target: T, loop = false): Tween<T> {
    const tween = new Tween(target, loop);
    if (activeTweens.size === 0) EnterFrameDispatcher.instance.on(tweenTicker);
    activeTweens.add(tween);
    return tween;
  }

  static removeTweens(target: object): void {
    for (const tween of activeTweens) if (tween.target === target) tween.end();
  }

  to(values: NumbersOf<T>, ms: number, ease: Ease = Ease.linear, onStep?: () => void): this {
    this._steps.push({ kind: 'to', values: values as Values, ms, ease, onStep });
    return this;
  }
  wait(ms: number): this {
    this._steps.push({ kind: 'wait', ms });
    return this;
  }
  set(values: Partial<T>): this {
    this._steps.push({ kind: 'set', values });
    return this;
  }
  call<A extends unknown[]>(call: (...args: A) => void, thisArg: unknown = null, args?: A): this {
    this._steps.push({ kind: 'call', call: () => call.apply(thisArg, args ?? ([] as unknown[] as A)) });
    return this;
  }

  tick(elapsed: number): void {
    // Destroyed targets aren't animated.
    const { destroyed, isDisposed }: { destroyed?: boolean; isDisposed?: boolean } = this.target;
    if (destroyed || isDisposed) {
      this.end();
      return;
    }
    this._time += elapsed;
    // Limits the steps per frame, because a loop without duration would never end.
    for (let i = 0; i <= this._steps.length + 1; i++) {
      const step = this._steps[this._stepIndex];
      if (!step) {
        if (!this._loop || this._steps.length === 0) {
          this.end();
          return;
        }
        this._stepIndex = 0;
        continue;
      }
      if (!this.runStep(step) || !activeTweens.has(this)) return;
      this._stepIndex++;
    }
  }

  /** Returns true if the step has finished. The remaining time counts for the next step. */
  private runStep(step: Step): boolean {
    if (step.kind === 'set') Object.assign(this.target, step.values);
    else if (step.kind === 'call') {
      try {
        step.call();
      } catch (error) {
        reportError('tween callback', error);
      }
    } else {
      if (step.kind === 'to') this.updateMotion(step);
      if (this._time < step.ms) return false;
      this._time -= step.ms;
      this._isMoving = false;
    }
    return true;
  }

  private updateMotion(step: Extract<Step, { kind: 'to' }>): void {
    const ms = Math.max(1, step.ms);
    step.motion ??= new Motion(this.target as Values).to(step.values, ms).easing(step.ease);
    // Starts from the target's current values, also when a loop repeats the step.
    if (!this._isMoving) step.motion.stop().start(0);
    this._isMoving = true;
    step.motion.update(Math.min(this._time, ms));
    // The easing function may end slightly beside the final values.
    if (this._time >= step.ms) Object.assign(this.target, step.values);
    step.onStep?.();
  }

  end(): void {
    activeTweens.delete(this);
    if (activeTweens.size === 0) EnterFrameDispatcher.instance.off(tweenTicker);
  }
}
