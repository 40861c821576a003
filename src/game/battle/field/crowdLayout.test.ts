import { expect, it } from 'vitest';
import { PointUtils } from '../../../base/pointUtils';
import {
  aimAtEnemy,
  CrowdLayout,
  type CrowdMember,
  createDepthOffset,
  type DrawnEnemy,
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

  const giant = { x: 300, y: 600, isLarge: true, isBottomCamp: false };
  const giants = new Map<object, CrowdMember>([0, 1].map(() => [{}, giant]));
  for (let step = 0; step < 200; step++) crowd.step(giants, ground);
  const [giantOffset, otherOffset] = [...giants.keys()].map((role) => crowd.offsetOf(role));
  expect(PointUtils.distance(giantOffset, otherOffset)).toBeGreaterThan(50);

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

it('hits the enemy on whom a skill is released, also if he arrives in a crowd that is elsewhere', () => {
  const crowd = new CrowdLayout<object>();
  // All share the position at the gate, and are drawn above it.
  const gate = { x: 300, y: 850, isLarge: false, isBottomCamp: false };
  const members = new Map<object, CrowdMember>(Array.from({ length: 40 }, () => [{}, gate]));
  for (let step = 0; step < 300; step++) crowd.step(members, ground);
  const enemies = [...members.keys()].map((role): DrawnEnemy => {
    const center = PointUtils.add(gate, crowd.offsetOf(role));
    return { position: gate, center, diameter: 44 };
  });
  const crowdDistances = enemies.map(({ center }) => PointUtils.distance(center, gate));
  expect(Math.max(...crowdDistances)).toBeGreaterThan(100);

  // Fires that heroes light at the gate appear among the characters.
  const crowdCenter = PointUtils.add(gate, crowd.getOffsetAt(gate, false));
  expect(Math.min(...enemies.map(({ center }) => PointUtils.distance(center, crowdCenter)))).toBeLessThan(30);

  const RADIUS = 65;
  for (const { center } of enemies)
    expect(PointUtils.distance(aimAtEnemy(center, RADIUS, enemies)!, gate)).toBeLessThan(RADIUS);
  const boss = { position: crowdCenter, center: crowdCenter, diameter: 96 };
  expect(aimAtEnemy(boss.center, RADIUS, [...enemies, boss])).toEqual(boss.position);
  expect(aimAtEnemy({ x: 300, y: 300 }, RADIUS, enemies)).toBeNull();
});
