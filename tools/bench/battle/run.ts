// Time of a battle tick with 300 roles and 300 bullets, headless and on one core. The baseline is the distance tests
// between all of them, which the rules can't avoid.

import { BulletMove, SkillItemEffect } from '../../../src/battle/define/actions';
import { CAMPS, PLAYER_CAMP } from '../../../src/battle/define/camps';
import { SceneObjectType } from '../../../src/battle/define/info/sceneObjectInfo';
import { createArmies, installTestScripts } from '../../../src/battle/testing/fighters';
import { installTestTables, TestBattle } from '../../../src/battle/testing/testBattle';
import { Attr } from '../../../src/data/props';
import { type BenchmarkResult, fastTime, formatMs } from '../result';

/** Together with the two houses, these are 300 roles. */
const FIGHTERS_PER_CAMP = 149;
const BULLET_COUNT = 300;
/** Part of the field in which the bullets start. */
const BULLET_AREA = { left: 20, top: 20, width: 540, height: 870 };
/** In radians. Its multiples are spread evenly over the circle. */
const GOLDEN_ANGLE = 2.4;
const TICK_COUNT = 600;
/** Maximum time of a tick, relative to the baseline. Usually 2 to 2.5, and about 4 if ticks take twice as long. */
const MAX_RATIO = 3.5;
/** Distance that the baseline tests for. Its value doesn't affect the time. */
const NEAR_PX = 20;
/** Data to fill the CPU cache with: 2 MB, as large as the cache of most cores. */
const cacheFiller = new Int32Array(1 << 19);

/** Adds a bullet that never disappears. Positions and directions differ, so that the bullets spread over the field. */
function addBullet(battle: TestBattle, i: number): void {
  const angle = i * GOLDEN_ANGLE;
  const camp = CAMPS[i % 2];
  const bulletInfo = {
    baseInfo: {
      id: -1,
      campId: camp,
      teamId: camp,
      ownerId: camp === PLAYER_CAMP ? 10 : -10,
      x: BULLET_AREA.left + ((i * 37) % BULLET_AREA.width),
      y: BULLET_AREA.top + ((i * 91) % BULLET_AREA.height),
      vx: Math.cos(angle),
      vy: Math.sin(angle),
      moveType: BulletMove.bounce,
      effectType: SkillItemEffect.damage,
      effectParam: [10],
      filterHouse: '0',
    },
    defineData: {
      defineId: -1,
      defineType: SceneObjectType.bullet,
      quality: 1,
      height: 10,
      maxSpeed: 300,
      throughTimes: -1,
      maxLifeTime: 1e9,
    },
  };
  battle.fire('BBE_addBulletByInfo', { bulletInfo });
}

/** Tests the distances of all roles to all roles and bullets once. Returns the time in ms. */
function measureBaseline(battle: TestBattle): number {
  const roles = battle.roles.aliveRoles().map((role) => role.getInfo().getPosition());
  const bullets = (battle.items.getItemByType(SceneObjectType.bullet) ?? []).map((bullet) =>
    bullet.getInfo().getPosition(),
  );
  const start = performance.now();
  let nearCount = 0;
  for (const position of [...roles, ...bullets])
    for (const role of roles) {
      const dx = position.x - role.x;
      const dy = position.y - role.y;
      if (dx * dx + dy * dy < NEAR_PX * NEAR_PX) nearCount++;
    }
  const elapsed = performance.now() - start;
  // Never throws, but uses `nearCount`, so that the loop isn't optimized away.
  if (nearCount < 0) throw new Error('negative count');
  return elapsed;
}

export function benchBattle(isSmokeTest = false): BenchmarkResult[] {
  installTestTables();
  installTestScripts();
  // No role may die, because the number of roles must stay the same.
  const roles = createArmies(FIGHTERS_PER_CAMP).map((role) => ({
    ...role,
    props: { ...role.props, [Attr.hp]: 1e9 },
  }));
  const battle = new TestBattle(roles, /* seed */ 7);
  for (let i = 0; i < BULLET_COUNT; i++) addBullet(battle, i);
  const tickCount = isSmokeTest ? 5 : TICK_COUNT;
  // Warm up before the measurement.
  battle.tick(tickCount);
  const tickTimes: number[] = [];
  const baselineTimes: number[] = [];
  for (let i = 0; i < tickCount; i++) {
    // Evicts the battle from the CPU cache. Otherwise, the time would depend on how often other programs do.
    cacheFiller.fill(1);
    const start = performance.now();
    battle.tick();
    tickTimes.push(performance.now() - start);
    baselineTimes.push(measureBaseline(battle));
  }
  const tickMs = fastTime(tickTimes);
  const baselineMs = fastTime(baselineTimes);
  const bullets = battle.items.getItemByType(SceneObjectType.bullet)?.length ?? 0;
  return [
    {
      label: `battle tick, ${battle.roles.aliveRoles().length} roles and ${bullets} bullets`,
      value: formatMs(tickMs),
      baseline: `${formatMs(baselineMs)} for distance tests`,
      ratio: tickMs / baselineMs,
      limit: `ratio under ${MAX_RATIO}`,
      isMet: tickMs < baselineMs * MAX_RATIO,
    },
  ];
}
