import { afterEach, expect, it } from 'vitest';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import { setErrorSink } from '../../base/report';
import { Tween } from './tween';

let now = 1e6;
EnterFrameDispatcher.instance.tick(now);
/** Frames of 20 ms. */
function run(count: number, each: () => void = () => {}): void {
  for (let i = 0; i < count; i++) {
    EnterFrameDispatcher.instance.tick((now += 20));
    each();
  }
}
afterEach(() => setErrorSink(null));

it('steps follow each other without losing time, chains on one target run side by side', () => {
  const target = { x: 0, y: 0, done: 0 };
  const calls: string[] = [];
  Tween.get(target)
    .to({ x: 10 }, 50)
    .wait(20)
    .set({ x: 100 })
    .call((text) => calls.push(text), null, ['first'])
    .to({ x: 200 }, 30)
    .call(() => calls.push('last'));
  Tween.get(target).to({ y: 50 }, 100);
  run(3);
  expect(target).toMatchObject({ x: 10, y: 30 });
  run(1);
  expect(target.x).toBeCloseTo(133.3, 1);
  run(1);
  expect(target).toMatchObject({ x: 200, y: 50 });
  expect(calls).toEqual(['first', 'last']);
});

it('a loop begins from its first values and ends when the tweens of the target are removed', () => {
  const target = { rotation: 0 };
  Tween.get(target, true).to({ rotation: 90 }, 50);
  const seen: number[] = [];
  run(5, () => seen.push(Math.round(target.rotation)));
  expect(seen).toEqual([36, 72, 18, 54, 0]);
  Tween.removeTweens(target);
  run(1);
  expect(target.rotation).toBe(0);
});

it('neither a failing callback nor a failing target stops other chains', () => {
  const reports: string[] = [];
  setErrorSink((title) => reports.push(title));
  const fixed = Object.freeze({ x: 0 });
  const target = { x: 0 };
  Tween.get(fixed).to({ x: 5 }, 40);
  Tween.get(target)
    .call(() => {
      throw new Error('no');
    })
    .to({ x: 5 }, 40);
  run(3);
  expect(target.x).toBe(5);
  expect(reports).toEqual(['tween', 'tween callback']);
});
