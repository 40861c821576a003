// Containers and geometry, compared with simpler models through random operations.

import { expect, it } from 'vitest';
import { HashMap } from './hashMap';
import { Point } from './point';
import { PointUtils } from './pointUtils';
import { createSeededRandom } from './randomUtil';

const random = createSeededRandom(1);
const draw = (count: number): number => Math.floor(random.nextFloat() * count);
const ROUNDS = 500;

it('a map gives what a built-in one gives, and forgets all when it is disposed', () => {
  const map = new HashMap<number, number>();
  const model = new Map<number, number>();
  for (let round = 0; round < ROUNDS; round++) {
    const [key, value] = [draw(12), draw(100)];
    const operation = draw(20);
    if (operation < 10) {
      map.set(key, value);
      model.set(key, value);
    } else if (operation < 19) {
      if (operation < 15) map.remove(key);
      else map.set(key, null);
      model.delete(key);
    } else {
      map.dispose();
      model.clear();
    }
    const entries: [number, number][] = [];
    map.forEach((...entry) => void entries.push(entry));
    expect(entries).toEqual([...model]);
    expect([map.size, map.get(key)]).toEqual([model.size, model.get(key) ?? null]);
    let visited = 0;
    const isSecond = (): boolean => ++visited === 2;
    map.forEach(isSecond);
    expect(visited).toBe(Math.min(model.size, 2));
  }
});

it('a rotation by 90° turns right into down', () => {
  const { x, y } = PointUtils.rotate({ x: 1, y: 0 }, 90);
  expect([x, y]).toEqual([expect.closeTo(0), expect.closeTo(1)]);
});

it('who walks to a target comes nearer by each step, and arrives on it', () => {
  for (let round = 0; round < ROUNDS; round++) {
    const [walker, target] = [0, 0].map(() => new Point(draw(100), draw(100)));
    const step = 1 + draw(20);
    const steps = Math.max(1, Math.ceil(PointUtils.distance(walker, target) / step - 1e-9));
    for (let i = 1; i <= steps; i++) {
      const before = PointUtils.distance(walker, target);
      expect(PointUtils.moveToTarget(walker, target, step + 1e-9)).toBe(i === steps);
      expect(before - PointUtils.distance(walker, target)).toBeCloseTo(Math.min(step, before), 5);
    }
    expect(walker).toMatchObject({ x: target.x, y: target.y });
  }
});

it('a rectangle and a circle overlap if a point lies in both', () => {
  for (let round = 0; round < ROUNDS; round++) {
    const center = new Point(draw(20), draw(20));
    const circle = new Point(draw(40) - 10, draw(40) - 10);
    const [width, height, degrees, radius] = [2 + draw(20), 2 + draw(20), draw(360), 1 + draw(8)];
    let nearest = Number.POSITIVE_INFINITY;
    for (let x = -10; x <= 10; x++)
      for (let y = -10; y <= 10; y++) {
        const corner = PointUtils.rotate({ x: (x * width) / 20, y: (y * height) / 20 }, degrees);
        nearest = Math.min(nearest, PointUtils.distance(PointUtils.add(corner, center), circle));
      }
    // The grid has gaps of up to a unit.
    if (Math.abs(nearest - radius) < 1) continue;
    const angle = (degrees * Math.PI) / 180;
    expect(PointUtils.isRectCircleIntersect(center, width, height, angle, circle, radius)).toBe(
      nearest < radius,
    );
  }
});

it('a Bézier curve lies where its control lines lead', () => {
  const between = (a: Point, b: Point, t: number): Point =>
    new Point(a.x + (b.x - a.x) * t, a.y + (b.y - a.y) * t);
  const [a, b, c] = [new Point(1, 2), new Point(30, 50), new Point(70, -9)];
  for (const t of [0, 0.3, 0.5, 1]) {
    const expected = between(between(a, b, t), between(b, c, t), t);
    expect(PointUtils.distance(PointUtils.bezier2(a, b, c, t), expected)).toBeLessThan(1e-9);
  }
});
