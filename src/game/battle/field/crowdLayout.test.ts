import { expect, it } from 'vitest';
import { CrowdLayout, type CrowdMember, createDepthOffset, type GroundBounds } from './crowdLayout';

const TOP = 150;
const ground: GroundBounds = () => [TOP, 800];

it('shows fighters on one spot in two ranks, beside one another, below the edge, and back in place when they are alone', () => {
  const crowd = new CrowdLayout<object>();
  const all = new Map<object, CrowdMember>(
    Array.from({ length: 12 }, (_, i) => [{}, { x: 300, y: 100, large: false, fromBelow: i % 2 === 0 }]),
  );
  for (let step = 0; step < 200; step++) crowd.step(all, ground);
  const places = [...all].map(([one, { x, y, fromBelow }]) => ({
    x: x + crowd.offsetOf(one).x,
    y: y + crowd.offsetOf(one).y,
    fromBelow,
  }));
  const apart = places.flatMap((a, i) =>
    places.slice(i + 1).map((b) => Math.hypot((b.x - a.x) / 50, (b.y - a.y) / 38)),
  );
  expect(Math.min(...apart)).toBeGreaterThan(0.4);
  const heights = (below: boolean) => places.filter((one) => one.fromBelow === below).map(({ y }) => y);
  expect(Math.min(...heights(false))).toBeGreaterThanOrEqual(TOP);
  expect(Math.min(...heights(true))).toBeGreaterThan(Math.max(...heights(false)));

  const [[last]] = all;
  for (let step = 0; step < 300; step++)
    crowd.step(new Map([[last, { x: 300, y: 400, large: false, fromBelow: true }]]), ground);
  expect(Math.hypot(crowd.offsetOf(last).x, crowd.offsetOf(last).y)).toBeLessThan(1);
});

it('draws the few and bosses before a heap of enemies, and nobody out of turn in an even fight', () => {
  const at = (fromBelow: boolean, large = false): CrowdMember => ({ x: 300, y: 600, large, fromBelow });
  const [hero, boss, monster] = [at(true), at(false, true), at(false)];
  const drawn = (...heap: CrowdMember[]) =>
    [hero, boss, monster].map(createDepthOffset([hero, boss, monster, ...heap]));
  const [few, large, many] = drawn(...Array(40).fill(monster));
  expect([few, large]).toEqual([70, 70]);
  expect(many).toBe(0);
  expect(drawn(hero)).toEqual([0, 0, 0]);
});
