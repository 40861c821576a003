import { expect, it } from 'vitest';
import type { XY } from '../../../battle/define/geometry/mathUtil';
import {
  aimAtCrowd,
  CrowdLayout,
  type CrowdMember,
  createDepthOffset,
  type GroundBounds,
} from './crowdLayout';

const TOP = 150;
const ground: GroundBounds = () => ({ top: TOP, bottom: 800 });

it('spreads roles at the same position, separates the camps, keeps all on the ground, and moves single roles back', () => {
  const crowd = new CrowdLayout<object>();
  const members = new Map<object, CrowdMember>(
    Array.from({ length: 12 }, (_, i) => [{}, { x: 300, y: 100, isLarge: false, isBottomCamp: i % 2 === 0 }]),
  );
  for (let step = 0; step < 200; step++) crowd.step(members, ground);
  const positions = [...members].map(([role, { x, y, isBottomCamp }]) => ({
    x: x + crowd.offsetOf(role).x,
    y: y + crowd.offsetOf(role).y,
    isBottomCamp,
  }));
  const distances = positions.flatMap((a, i) =>
    positions.slice(i + 1).map((b) => Math.hypot((b.x - a.x) / 50, (b.y - a.y) / 38)),
  );
  expect(Math.min(...distances)).toBeGreaterThan(0.4);
  const getHeights = (below: boolean) =>
    positions.filter((role) => role.isBottomCamp === below).map(({ y }) => y);
  expect(Math.min(...getHeights(false))).toBeGreaterThanOrEqual(TOP);
  expect(Math.min(...getHeights(true))).toBeGreaterThan(Math.max(...getHeights(false)));

  const [[last]] = members;
  for (let step = 0; step < 300; step++)
    crowd.step(new Map([[last, { x: 300, y: 400, isLarge: false, isBottomCamp: true }]]), ground);
  expect(Math.hypot(crowd.offsetOf(last).x, crowd.offsetOf(last).y)).toBeLessThan(1);
});

it('draws bosses and the smaller camp in front, but only in an uneven battle', () => {
  const createMember = (isBottomCamp: boolean, isLarge = false): CrowdMember => ({
    x: 300,
    y: 600,
    isLarge,
    isBottomCamp,
  });
  const [hero, boss, monster] = [createMember(true), createMember(false, true), createMember(false)];
  const getOffsets = (...others: CrowdMember[]) =>
    [hero, boss, monster].map(createDepthOffset([hero, boss, monster, ...others]));
  const [heroOffset, bossOffset, monsterOffset] = getOffsets(...Array(40).fill(monster));
  expect([heroOffset, bossOffset]).toEqual([70, 70]);
  expect(monsterOffset).toBe(0);
  expect(getOffsets(hero)).toEqual([0, 0, 0]);
});

it('hits each enemy of a crowd on which a skill is released, and stays there if it hits all in its area', () => {
  const RADIUS = 65;
  const distanceBetween = (a: XY, b: XY): number => Math.hypot(a.x - b.x, a.y - b.y);
  const crowd = new CrowdLayout<object>();
  // All stand at the gate, and are drawn above it.
  const members = new Map<object, CrowdMember>(
    Array.from({ length: 40 }, (_, i) => [{}, { x: 300 + i, y: 850, isLarge: false, isBottomCamp: false }]),
  );
  for (let step = 0; step < 300; step++) crowd.step(members, ground);
  const enemies = [...members].map(([role, position]) => {
    const { x, y } = crowd.offsetOf(role);
    return { position, drawnAt: { x: position.x + x, y: position.y + y } };
  });
  // Bullets and fires that are aimed at an enemy appear among the characters.
  const [{ position }] = enemies;
  const center = crowd.getOffsetAt(position, false);
  const distances = enemies.map(({ drawnAt }) =>
    distanceBetween(drawnAt, { x: position.x + center.x, y: position.y + center.y }),
  );
  expect(Math.min(...distances)).toBeLessThan(30);
  const getMissDistance = ({ position, drawnAt: point }: (typeof enemies)[number]): number => {
    const covered = enemies
      .map((enemy) => ({ ...enemy, distance: distanceBetween(enemy.drawnAt, point) / RADIUS }))
      .filter(({ distance }) => distance < 1);
    return distanceBetween(aimAtCrowd(point, RADIUS, covered), position);
  };
  expect(
    Math.max(...enemies.map(({ position, drawnAt }) => distanceBetween(drawnAt, position))),
  ).toBeGreaterThan(100);
  expect(Math.max(...enemies.map(getMissDistance))).toBeLessThan(RADIUS);

  const releasedAt = { x: 300, y: 560 };
  expect(aimAtCrowd(releasedAt, RADIUS, [])).toBe(releasedAt);
  expect(aimAtCrowd(releasedAt, RADIUS, [{ position: { x: 330, y: 560 }, distance: 0.9 }])).toBe(releasedAt);
});
