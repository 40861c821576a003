import { afterEach, expect, it } from 'vitest';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import { setErrorSink } from '../../base/report';
import { Tween } from './tween';

let now = 1e6;
EnterFrameDispatcher.instance.tick(now);
/** Advances the clock by frames of 20 ms. */
function runFrames(count: number, callback: () => void = () => {}): void {
  for (let i = 0; i < count; i++) {
    EnterFrameDispatcher.instance.tick((now += 20));
    callback();
  }
}
afterEach(() => setErrorSink(null));

it('carries remaining time over to the next step, and runs several tweens of a target in parallel', () => {
  const target = { x: 0, y: 0, done: 0 };
  const calls: string[] = [];
  Tween.get(target)
    .to({ x: 10 }, 50)
    .wait(20)
    .set({ x: 100 })
    .call(() => calls.push('first'))
    .to({ x: 200 }, 30)
    .call(() => calls.push('last'));
  Tween.get(target).to({ y: 50 }, 100);
  runFrames(3);
  expect(target).toMatchObject({ x: 10, y: 30 });
  runFrames(1);
  expect(target.x).toBeCloseTo(133.3, 1);
  runFrames(1);
  expect(target).toMatchObject({ x: 200, y: 50 });
  expect(calls).toEqual(['first', 'last']);
});

it('repeats a loop from its initial values until the tweens of the target are removed', () => {
  const target = { rotation: 0 };
  Tween.get(target, true).to({ rotation: 90 }, 50);
  const rotations: number[] = [];
  runFrames(5, () => rotations.push(Math.round(target.rotation)));
  expect(rotations).toEqual([36, 72, 18, 54, 0]);
  Tween.removeTweens(target);
  runFrames(1);
  expect(target.rotation).toBe(0);
});

it('ends with a callback that removes it', () => {
  const target = { x: 0 };
  Tween.get(target)
    .call(() => Tween.removeTweens(target))
    .set({ x: 5 });
  runFrames(2);
  expect(target.x).toBe(0);
});

it('runs other tweens even if a callback or a target throws', () => {
  const reports: string[] = [];
  setErrorSink((title) => reports.push(title));
  const frozen = Object.freeze({ x: 0 });
  const target = { x: 0 };
  Tween.get(frozen).to({ x: 5 }, 40);
  Tween.get(target)
    .call(() => {
      throw new Error('no');
    })
    .to({ x: 5 }, 40);
  runFrames(3);
  expect(target.x).toBe(5);
  expect(reports).toEqual(['tween', 'tween callback']);
});
