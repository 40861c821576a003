import { describe, expect, it } from 'vitest';
import { ColliderFactory } from './colliders';
import { MathUtil } from './mathUtil';

const { circle, rect, sector } = ColliderFactory.me;

describe('areas', () => {
  it.each([
    [
      'circle, boundary included',
      () => circle.setOwnerXY(0, 0).setData(10),
      [
        [6, 8],
        [10, 0],
      ],
      [[10, 1]],
    ],
    [
      'rectangle in front of its owner',
      () => rect.setOwnerXY(0, 0).setData(100, 20, 0, 0, 10),
      [
        [50, 0],
        [0, -10],
        [100, 5],
      ],
      [
        [-1, 0],
        [50, 11],
      ],
    ],
    [
      'the same rectangle, rotated downwards',
      () => rect.setOwnerXY(5, 5).setData(100, 20, 90, 0, 10),
      [[5, 55]],
      [[55, 5]],
    ],
    [
      'sector',
      () => sector.setOwnerXY(0, 0).setData(-30, 30, 100),
      [[50, 10]],
      [
        [-50, 0],
        [101, 0],
      ],
    ],
    [
      'sector to the left',
      () => sector.setOwnerXY(0, 0).setData(150, 210, 100),
      [
        [-50, 10],
        [-50, -10],
      ],
      [[50, 0]],
    ],
    ['sector upwards', () => sector.setOwnerXY(0, 0).setData(240, 300, 100), [[0, -50]], [[0, 50]]],
  ])('%s', (_name, createCollider, inside, outside) => {
    const collider = createCollider();
    for (const [x, y] of inside) expect(collider.containsXY(x, y), `${x},${y}`).toBe(true);
    for (const [x, y] of outside) expect(collider.containsXY(x, y), `${x},${y}`).toBe(false);
  });
});

it('normalises and mirrors angles', () => {
  expect([-90, 720, 30].map(MathUtil.normAngle)).toEqual([270, 0, 30]);
  expect([30, 200, 180].map(MathUtil.HMirrorAngle)).toEqual([150, 340, 0]);
  expect(MathUtil.clamp(Number.NaN, 3, 5)).toBe(0);
});
