// Motions of the UI itself (gears, scrolling, transitions), on the clock of the stage's frames.

import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import type { EaseName } from './format';

const BACK_OVERSHOOT = 1.70158;
const bounceOut = (t: number): number => {
  const n = 7.5625;
  const d = 2.75;
  if (t < 1 / d) return n * t * t;
  if (t < 2 / d) return n * (t - 1.5 / d) ** 2 + 0.75;
  if (t < 2.5 / d) return n * (t - 2.25 / d) ** 2 + 0.9375;
  return n * (t - 2.625 / d) ** 2 + 0.984375;
};
const easeInOut = (half: (t: number) => number) => (t: number) =>
  t < 0.5 ? half(2 * t) / 2 : 1 - half(2 - 2 * t) / 2;
const quadIn = (t: number) => t * t;
const cubicIn = (t: number) => t * t * t;
const backIn = (t: number) => t * t * ((BACK_OVERSHOOT + 1) * t - BACK_OVERSHOOT);

export const EASE: Record<EaseName, (t: number) => number> = {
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
  elasticOut: (t) =>
    t === 0 || t === 1 ? t : 2 ** (-10 * t) * Math.sin((t * 10 - 0.75) * ((2 * Math.PI) / 3)) + 1,
};

export interface AnimationOptions {
  ms: number;
  ease?: EaseName;
  delay?: number;
}

/** Calls `step` at every frame with the ms since the last one, until it gives false. The result stops it. */
export function everyFrame(step: (ms: number) => boolean): () => void {
  const frames = EnterFrameDispatcher.instance;
  const listener: IFrameListener = {
    onEnterFrame(elapsed) {
      if (!step(elapsed)) frames.off(listener);
    },
  };
  frames.on(listener);
  return () => frames.off(listener);
}

/** Calls `step` with the eased share until it is 1, then `end`. The result stops it without the end. */
export function animate(
  motion: AnimationOptions,
  step: (share: number) => void,
  end?: () => void,
): () => void {
  let time = -(motion.delay ?? 0);
  const ease = EASE[motion.ease ?? 'quadOut'];
  const stop = everyFrame((elapsed) => {
    time += elapsed;
    if (time < 0) return true;
    if (time < motion.ms) {
      step(ease(time / motion.ms));
      return true;
    }
    stop();
    step(1);
    end?.();
    return false;
  });
  return stop;
}
