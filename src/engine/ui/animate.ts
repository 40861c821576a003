// Frame-based animations for state bindings, scrolling and transitions.

import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import type { EaseName } from './format';

const BACK_OVERSHOOT = 1.70158;
/** Consists of four parabolas, whose bounces become lower. */
const bounceOut = (t: number): number => {
  const steepness = 7.5625;
  const divisor = 2.75;
  if (t < 1 / divisor) return steepness * t * t;
  if (t < 2 / divisor) return steepness * (t - 1.5 / divisor) ** 2 + 0.75;
  if (t < 2.5 / divisor) return steepness * (t - 2.25 / divisor) ** 2 + 0.9375;
  return steepness * (t - 2.625 / divisor) ** 2 + 0.984375;
};
/** Swings around 1 with a period of 0.3, and becomes weaker. */
const elasticOut = (t: number): number => {
  if (t === 0 || t === 1) return t;
  const strength = 2 ** (-10 * t);
  return strength * Math.sin((t * 10 - 0.75) * ((2 * Math.PI) / 3)) + 1;
};
const easeInOut = (easeIn: (t: number) => number) => (t: number) =>
  t < 0.5 ? easeIn(2 * t) / 2 : 1 - easeIn(2 - 2 * t) / 2;
const quadIn = (t: number) => t * t;
const cubicIn = (t: number) => t * t * t;
const backIn = (t: number) => t * t * ((BACK_OVERSHOOT + 1) * t - BACK_OVERSHOOT);

/** Converts the elapsed fraction of the time to the progress of the movement. */
export type Ease = (t: number) => number;
export const Ease: Record<EaseName, Ease> = {
  linear: (t) => t,
  sineIn: (t) => 1 - Math.cos((t * Math.PI) / 2),
  sineOut: (t) => Math.sin((t * Math.PI) / 2),
  sineInOut: (t) => (1 - Math.cos(Math.PI * t)) / 2,
  quadIn,
  quadOut: (t) => 1 - quadIn(1 - t),
  quadInOut: easeInOut(quadIn),
  cubicIn,
  cubicOut: (t) => 1 - cubicIn(1 - t),
  cubicInOut: easeInOut(cubicIn),
  backIn,
  backOut: (t) => 1 - backIn(1 - t),
  backInOut: easeInOut(backIn),
  bounceOut,
  elasticOut,
};

interface AnimationOptions {
  ms: number;
  ease?: EaseName;
  delay?: number;
}

/** Calls `step` every frame with the elapsed ms, until it returns false. Returns a function that stops it. */
export function runEveryFrame(step: (ms: number) => boolean): () => void {
  const dispatcher = EnterFrameDispatcher.instance;
  const listener: IFrameListener = {
    onEnterFrame(elapsed) {
      if (!step(elapsed)) dispatcher.off(listener);
    },
  };
  dispatcher.on(listener);
  return () => dispatcher.off(listener);
}

/** Calls `step` with the eased progress until it is 1, then `onEnd`. Returns a function that stops it early. */
export function animate(
  options: AnimationOptions,
  step: (progress: number) => void,
  onEnd?: () => void,
): () => void {
  let time = -(options.delay ?? 0);
  const ease = Ease[options.ease ?? 'quadOut'];
  const stop = runEveryFrame((elapsed) => {
    time += elapsed;
    if (time < 0) return true;
    if (time < options.ms) {
      step(ease(time / options.ms));
      return true;
    }
    // Stops first, because an error in a callback would repeat this frame endlessly.
    stop();
    step(1);
    onEnd?.();
    return false;
  });
  return stop;
}
