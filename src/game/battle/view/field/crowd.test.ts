import { expect, it } from 'vitest';
import { Crowd, type Stander } from './crowd';

it('shows fighters on one spot beside one another, below the edge, and back in place when they are alone', () => {
  const crowd = new Crowd<object>();
  const all = new Map<object, Stander>(
    Array.from({ length: 8 }, () => [{}, { x: 300, y: 100, large: false }]),
  );
  for (let step = 0; step < 200; step++) crowd.settle(all, () => 150);
  const places = [...all].map(([one, { x, y }]) => [x + crowd.shiftOf(one).x, y + crowd.shiftOf(one).y]);
  const apart = places.flatMap(([x, y], i) =>
    places.slice(i + 1).map(([a, b]) => Math.hypot((a - x) / 42, (b - y) / 26)),
  );
  expect(Math.min(...apart)).toBeGreaterThan(0.4);
  expect(Math.min(...places.map(([, y]) => y))).toBeGreaterThanOrEqual(150);

  const [[last]] = all;
  for (let step = 0; step < 200; step++)
    crowd.settle(new Map([[last, { x: 300, y: 400, large: false }]]), () => 150);
  expect(Math.hypot(crowd.shiftOf(last).x, crowd.shiftOf(last).y)).toBeLessThan(1);
});
