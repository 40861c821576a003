import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { reportError } from '../../base/report';
import { Ease } from '../../engine/ui/animate';
import { interpolateValues } from '../../engine/ui/props';

export { Ease };

/** The members of an object that a tween can change. */
type NumbersOf<T> = { [K in keyof T as T[K] extends number | undefined ? K : never]?: number };
type Step =
  | { kind: 'to'; from?: object; values: object; ms: number; ease: Ease; onStep?: () => void }
  | { kind: 'wait'; ms: number }
  | { kind: 'set'; values: object }
  | { kind: 'call'; call: () => void };

/** Returns the current values of the members that `values` has: { x: 10 } for a target at x = 10 and { x: 50 }. */
export const pickValues = (target: object, values: object): object =>
  Object.fromEntries(Object.keys(values).map((key) => [key, target[key as keyof typeof target]]));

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
    this._steps.push({ kind: 'to', values, ms, ease, onStep });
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
  call(callback: () => void, thisArg: unknown = null): this {
    this._steps.push({ kind: 'call', call: () => callback.call(thisArg) });
    return this;
  }

  tick(elapsed: number): void {
    // Nodes have `destroyed`, UI objects `isDisposed`.
    const { destroyed, isDisposed }: { destroyed?: boolean; isDisposed?: boolean } = this.target;
    if (destroyed || isDisposed) {
      this.end();
      return;
    }
    this._time += elapsed;
    // Runs at most one round per frame, because a loop without duration would never end.
    // + 2: the restart, and the step at which the round began.
    for (let i = 0; i < this._steps.length + 2; i++) {
      const step = this._steps[this._stepIndex];
      if (!step) {
        const canRepeat = this._loop && this._steps.length > 0;
        if (!canRepeat) {
          this.end();
          return;
        }
        this._stepIndex = 0;
        continue;
      }
      const isFinished = this.runStep(step);
      // A callback of the step may have removed this tween.
      if (!isFinished || !activeTweens.has(this)) return;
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
    }
    return true;
  }

  private updateMotion(step: Extract<Step, { kind: 'to' }>): void {
    // A loop repeats the step from the same values.
    step.from ??= pickValues(this.target, step.values);
    const values =
      this._time < step.ms
        ? interpolateValues(step.from, step.values, step.ease(this._time / step.ms))
        : step.values;
    Object.assign(this.target, values);
    step.onStep?.();
  }

  end(): void {
    activeTweens.delete(this);
    if (activeTweens.size === 0) EnterFrameDispatcher.instance.off(tweenTicker);
  }
}
