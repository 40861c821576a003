import { beforeAll, describe, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../../base/report';
import { BulletMove, SkillItemEffect, SnareMove, SnareTrigger } from '../../define/actions';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../define/camps';
import { SpecialJob } from '../../define/info/roleRecord';
import type { BulletCallback, BulletRecord } from '../../define/info/sceneBulletInfo';
import { SceneObjectType } from '../../define/info/sceneObjectInfo';
import type { SnareRecord } from '../../define/info/sceneSnareInfo';
import { installTestTables, type RoleOptions, TestBattle } from '../../testing/testBattle';

beforeAll(() => installTestTables());

type Base = Partial<BulletRecord['baseInfo']>;
type Define = Partial<BulletRecord['defineData']>;

/** Fires a bullet of role 1 to the right, at 10 units per tick. */
function shoot(
  battle: TestBattle,
  base: Base = {},
  define: Define = {},
  callback?: BulletCallback,
): BulletRecord {
  const bulletInfo: BulletRecord = {
    baseInfo: {
      id: -1,
      campId: PLAYER_CAMP,
      teamId: PLAYER_CAMP,
      ownerId: 1,
      x: 100,
      y: 100,
      vx: 1,
      vy: 0,
      moveType: BulletMove.straight,
      effectType: SkillItemEffect.fixedDamage,
      effectParam: [10],
      targetX: 300,
      targetY: 300,
      filterHouse: '1',
      ...base,
    },
    defineData: {
      defineId: -1,
      defineType: SceneObjectType.bullet,
      quality: 1,
      height: 10,
      maxSpeed: 150,
      ...define,
    },
  };
  battle.fire('BBE_addBulletByInfo', { bulletInfo, callback });
  return bulletInfo;
}
const enemies = (...xPositions: number[]): RoleOptions[] => [
  { id: 1, x: 100, y: 100 },
  ...xPositions.map((x, i) => ({ id: -1 - i, camp: ENEMY_CAMP, x, y: 100 })),
];
const bullets = (battle: TestBattle) => battle.items.getItemByType(SceneObjectType.bullet) ?? [];
const lostHp = (battle: TestBattle, count: number): number[] =>
  Array.from({ length: count }, (_, i) => 1000 - battle.info(-1 - i).hp);

describe('hits', () => {
  it.each([
    [0, [10, 0, 0]],
    [1, [10, 10, 0]],
    [-1, [10, 10, 10]],
  ])('pass through %d further roles', (throughTimes, expected) => {
    const battle = new TestBattle(enemies(150, 200, 250)).tick();
    shoot(battle, {}, { throughTimes });
    battle.tick(20);
    expect(lostHp(battle, 3)).toEqual(expected);
    expect(bullets(battle)).toHaveLength(throughTimes < 0 ? 1 : 0);
  });

  it('process roles in reverse order, and end at roles that stop piercing', () => {
    const battle = new TestBattle(enemies(150, 150, 150)).tick();
    battle.info(-2).getBuffState().unPierce.setLock('test', true);
    shoot(battle, {}, { throughTimes: 5 });
    battle.tick(10);
    expect(lostHp(battle, 3)).toEqual([0, 10, 10]);
  });

  it('skip houses, own roles and, for charmed owners, enemies', () => {
    const roles = [
      ...enemies(150),
      { id: 2, x: 150, y: 100 },
      { id: -2, camp: ENEMY_CAMP, job: SpecialJob.house, x: 200, y: 100 },
    ];
    const battle = new TestBattle(roles).tick();
    shoot(battle, { filterHouse: '0' }, { throughTimes: -1 });
    shoot(battle, { differentCamp: true }, { throughTimes: -1 });
    battle.tick(20);
    expect([...lostHp(battle, 2), 1000 - battle.info(2).hp]).toEqual([10, 0, 10]);
  });

  it("don't affect other bullets if a callback fails", () => {
    setErrorSink(() => {});
    const battle = new TestBattle(enemies(150, 150)).tick();
    // Bullets are processed from the newest to the oldest.
    shoot(battle, { y: 500 });
    const failingCallback: BulletCallback = {
      afterEffect() {
        throw new Error('test');
      },
    };
    shoot(battle, {}, { throughTimes: -1 }, failingCallback);
    battle.tick(10);
    setErrorSink(null);
    expect(lostHp(battle, 2)).toEqual([0, 10]);
  });

  it('cause the same damage if the shooter has died', () => {
    const losses = [false, true].map((dies) => {
      const battle = new TestBattle(enemies(200)).tick();
      shoot(battle, { effectType: SkillItemEffect.damage, effectParam: [100] });
      const death = { sourceRoleId: -1, targetRoleId: 1, damage: 0, realDamageType: 0, retLostHp: 0 };
      if (dies) battle.fire('RDE_buffKill', death);
      battle.tick(20);
      return lostHp(battle, 1);
    });
    expect(losses).toEqual([[100], [100]]);
  });

  it('use a rectangle that is rotated with the direction', () => {
    const battle = new TestBattle([
      { id: 1 },
      { id: -1, camp: ENEMY_CAMP, x: 100, y: 170 },
      { id: -2, camp: ENEMY_CAMP, x: 170, y: 100 },
    ]);
    battle.tick();
    shoot(battle, { vx: 0, vy: 1 }, { width: 10, height: 120, maxSpeed: 0, throughTimes: -1 });
    battle.tick(2);
    expect(lostHp(battle, 2)).toEqual([10, 0]);
  });
});

it('splits towards the nearest enemies after its last hit', () => {
  const battle = new TestBattle(enemies(150, 260, 220, 400)).tick();
  battle.info(-3).getPosition().y = 160;
  const targets: number[] = [];
  const callback: BulletCallback = {
    beforeReflect: (_bullet, { baseInfo }) => void targets.push(baseInfo.atkTargetId!),
  };
  shoot(battle, {}, { reflectTimes: 1, reflectCount: 2 }, callback);
  battle.tick(40);
  expect(targets).toEqual([-3, -2]);
  expect(lostHp(battle, 4)).toEqual([10, 10, 10, 0]);
});

describe('flights', () => {
  /** Returns the position of a bullet after some ticks (of 67, 66 and 67 ms), or null after its end. */
  const fly = (ticks: number, base: Base, define: Define = {}): [number, number] | null => {
    const battle = new TestBattle([{ id: 1 }, { id: -1, camp: ENEMY_CAMP, x: 100, y: 500 }]).tick(3);
    shoot(battle, base, define);
    battle.tick(ticks);
    const position = bullets(battle)[0]?.getInfo().getPosition();
    return position ? [Math.round(position.x), Math.round(position.y)] : null;
  };
  it.each<[string, Base, number, [number, number] | null]>([
    ['straight out of the field', { moveType: BulletMove.straight, moveParam: [0] }, 60, [700, 100]],
    ['ends at the edge', { moveType: BulletMove.straight, moveParam: [1] }, 60, null],
    ['mirrors at the edge', { moveType: BulletMove.bounce }, 60, [470, 100]],
    ['follows its target', { moveType: BulletMove.homing, atkTargetId: -1 }, 15, [100, 250]],
    ['out and back', { moveType: BulletMove.outAndBack }, 60, [470, 100]],
    ['thunder rises, then falls', { moveType: BulletMove.riseAndFall, moveParam: [600, 400] }, 9, [300, 60]],
    ['falls from the sky', { moveType: BulletMove.fallFromSky, moveParam: [0] }, 15, [300, 50]],
    ['an arc to the goal', { moveType: BulletMove.curve, moveParam: [200, 2000] }, 15, [200, 150]],
    ['at a fixed angle', { moveType: BulletMove.fixedAngle, moveParam: [90, 1] }, 15, [100, 250]],
    [
      'at an angle relative to the shot',
      { moveType: BulletMove.fixedAngle, moveParam: [90, 0], initAngle: Math.PI },
      9,
      [100, 10],
    ],
  ])('%s', (_name, base, ticks, expected) => expect(fly(ticks, base)).toEqual(expected));

  it('rejects invalid bullets, and ends them after their lifetime', () => {
    const sink = vi.fn();
    setErrorSink(sink);
    expect(fly(1, { moveType: 9 })).toBeNull();
    expect(fly(1, { vx: Number.NaN })).toBeNull();
    expect(sink).toHaveBeenCalledTimes(2);
    setErrorSink(null);
    expect(fly(2, {}, { maxLifeTime: 130 })).toBeNull();
  });
});

describe('snares', () => {
  function placeSnare(
    triggerParam: number[],
    base: Partial<SnareRecord['baseInfo']> = {},
  ): [TestBattle, number[]] {
    const battle = new TestBattle([
      { id: 1, x: 100, y: 100 },
      { id: -1, camp: ENEMY_CAMP },
    ]).tick(3);
    const times: number[] = [];
    battle.scene.dispatcher.on(
      'RDE_snareDirectDamage',
      () => void times.push(battle.clock.getLogicTime() - 200),
    );
    const snareInfo: SnareRecord = {
      baseInfo: {
        id: -1,
        campId: PLAYER_CAMP,
        teamId: PLAYER_CAMP,
        ownerId: 1,
        x: 0,
        y: 0,
        moveType: SnareMove.stay,
        triggerType: SnareTrigger.interval,
        triggerParam,
        effectType: SkillItemEffect.damage,
        effectParam: [50],
        ...base,
      },
      defineData: { defineId: -1, defineType: SceneObjectType.snare, height: 0, quality: 1 },
    };
    battle.fire('BSE_addSnareByInfo', { snareInfo, selectTargetFunc: () => [battle.role(-1)] });
    return [battle, times];
  }
  it.each([
    [
      [500, 1000, 3000],
      [533, 1533, 2533],
    ],
    [[500, 1000, 100], [533]],
    [
      [0, 0, 200],
      [67, 133, 200],
    ],
  ])('take effect at the times of %j', (times, expected) => {
    const [battle, fired] = placeSnare(times);
    battle.tick(50);
    expect(fired).toEqual(expected);
    expect(battle.items.getSnareAll()).toEqual([]);
    expect(battle.info(-1).hp).toBe(1000 - 50 * expected.length);
  });
  it('follows a role at its own speed', () => {
    const moveTarget = { x: 100, y: 0 };
    const [battle] = placeSnare([0, 1000, 9000], {
      moveType: SnareMove.follow,
      moveParam: [100],
      moveTarget,
    });
    battle.tick(6);
    expect(battle.items.getSnareAll()[0].getInfo().getPosition().x).toBeCloseTo(40);
    battle.tick(12);
    expect(battle.items.getSnareAll()[0].getInfo().getPosition()).toMatchObject(moveTarget);
  });
});
