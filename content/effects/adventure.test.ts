/*
 * Draws the tower gate's clip at progress 0 and 1 and compares the swirls as sorted pairs of
 * colour and angle below 360°, because equal-coloured swirls trade places during a loop.
 */
import { expect, test } from 'vitest';
import adventure from './adventure';

test('the light over the gate of the tower loops without a jump', () => {
  const gate = adventure.frames.find(({ path }) => path.endsWith('/shenyuan'))!;
  const swirlsAt = (progress: number): string[] =>
    [
      ...gate.clips.shenyuan
        .drawFrame(progress)
        .matchAll(/fill="([^"]+)" opacity="\S+" transform="rotate\(([\d.]+)/g),
    ]
      .map(([, color, rotation]) => `${color} ${Number(rotation) % 360}`)
      .sort();
  expect(swirlsAt(0)).toHaveLength(6);
  expect(swirlsAt(1)).toEqual(swirlsAt(0));
});
