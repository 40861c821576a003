import { expect, it } from 'vitest';
import { PointUtils } from '../../../base/pointUtils';
import type { XY } from '../../../battle/define/geometry/mathUtil';
import { aimAtEnemy, CrowdLayout, type CrowdMember, type DrawnEnemy, getDepthOffsets } from './crowdLayout';
import { getGroundTop } from './ground';

const monster: CrowdMember = { x: 300, y: 600, isLarge: false, isBottomCamp: false };
const hero: CrowdMember = { ...monster, isBottomCamp: true };
const giant: CrowdMember = { ...monster, isLarge: true };

const createRoles = (count: number, member: CrowdMember): CrowdMember[] =>
  Array.from({ length: count }, () => ({ ...member }));

/** Steps until the characters rest, and returns the positions at which they are drawn. */
function settle(crowd: CrowdLayout<CrowdMember>, roles: readonly CrowdMember[]): XY[] {
  const members = new Map(roles.map((role) => [role, role]));
  for (let step = 0; step < 300; step++) crowd.step(members);
  return roles.map((role) => PointUtils.add(role, crowd.offsetOf(role)));
}

it('spreads roles at the same position on the ground, with the camps in two front lines', () => {
  const crowd = new CrowdLayout<CrowdMember>();
  const aboveGround = { x: 300, y: 100 };
  const heroes = createRoles(6, { ...hero, ...aboveGround });
  const monsters = createRoles(6, { ...monster, ...aboveGround });
  const positions = settle(crowd, [...heroes, ...monsters]);
  const distances = positions.flatMap((a, i) =>
    positions.slice(i + 1).map((b) => Math.hypot((b.x - a.x) / 50, (b.y - a.y) / 38)),
  );
  expect(Math.min(...distances)).toBeGreaterThan(0.4);
  for (const { x, y } of positions) expect(y).toBeGreaterThanOrEqual(getGroundTop(x));
  const heights = positions.map(({ y }) => y);
  expect(Math.min(...heights.slice(0, 6))).toBeGreaterThan(Math.max(...heights.slice(6)));

  // Without the others, a role returns to its position.
  const [survivor] = heroes;
  survivor.y = 400;
  const [position] = settle(crowd, [survivor]);
  expect(PointUtils.distance(position, survivor)).toBeLessThan(1);
});

it('draws giants at the same position side by side', () => {
  const [a, b] = settle(new CrowdLayout(), createRoles(2, giant));
  expect(PointUtils.distance(a, b)).toBeGreaterThan(50);
});

it('draws large roles and the smaller camp in front, but only in an uneven battle', () => {
  const getOffsets = (others: readonly CrowdMember[]) => {
    const offsets = getDepthOffsets(new Map([hero, giant, monster, ...others].map((role) => [role, role])));
    return [hero, giant, monster].map((role) => offsets.get(role) ?? 0);
  };
  expect(getOffsets(createRoles(40, monster))).toEqual([70, 70, 0]);
  expect(getOffsets(createRoles(1, hero))).toEqual([0, 0, 0]);
});

it('hits the enemy on whom a skill is released, also if he arrives in a crowd that is elsewhere', () => {
  const crowd = new CrowdLayout<CrowdMember>();
  // All share the position at the gate, and are drawn above it.
  const gate = { x: 300, y: 800 };
  const enemies = settle(crowd, createRoles(40, { ...monster, ...gate })).map(
    (center): DrawnEnemy => ({ position: gate, center, size: { width: 50, height: 60 } }),
  );
  const crowdDistances = enemies.map(({ center }) => PointUtils.distance(center, gate));
  expect(Math.max(...crowdDistances)).toBeGreaterThan(100);

  // Fires that heroes light at the gate appear among the characters.
  const crowdCenter = PointUtils.add(gate, crowd.getOffsetAt(gate, false));
  expect(Math.min(...enemies.map(({ center }) => PointUtils.distance(center, crowdCenter)))).toBeLessThan(30);

  const RADIUS = 65;
  for (const { center } of enemies)
    expect(PointUtils.distance(aimAtEnemy(center, RADIUS, enemies)!, gate)).toBeLessThan(RADIUS);
  const boss = {
    position: crowdCenter,
    center: crowdCenter,
    size: { width: 110, height: 130 },
  };
  expect(aimAtEnemy(boss.center, RADIUS, [...enemies, boss])).toEqual(boss.position);
  // The area touches his side.
  const besideBoss = { x: boss.center.x - RADIUS - 40, y: boss.center.y };
  expect(PointUtils.distance(aimAtEnemy(besideBoss, RADIUS, [boss])!, boss.position)).toBeLessThan(RADIUS);
  expect(aimAtEnemy({ x: 300, y: 300 }, RADIUS, enemies)).toBeNull();
});
