import { beforeAll, describe, expect, it } from 'vitest';
import { Element } from '../../define/actions';
import { ENEMY } from '../../define/camps';
import type { DamageInfo, DamageRequest } from '../../define/damage/damageRecords';
import { type RoleSketch, TestBattle, useTables } from '../../testing/battleKit';

beforeAll(() => useTables());

const duel = (source: RoleSketch['props'] = {}, target: RoleSketch['props'] = {}): TestBattle =>
  new TestBattle([
    { id: 1, props: source },
    { id: -1, camp: ENEMY, props: target },
  ]).tick();
const blow = (damage: number, more: Partial<DamageRequest> = {}): DamageRequest => ({
  sourceRoleId: 1,
  targetRoleId: -1,
  damage,
  realDamageType: Element.none,
  retLostHp: 0,
  ...more,
});

describe('blows', () => {
  it.each([
    ['armour leaves at least 1', 100, {}, { 2: 150 }, 1],
    ['halves go up', 10, { 11: 500 }, {}, 11],
    ['the scale is a factor, not a division', 50, { 11: 1500 }, {}, 57],
    ['an element has its own bonus and resistance', 100, { 27: 2000 }, { 28: 1000 }, 110],
    ['no number is no blow', Number.NaN, {}, {}, 1],
  ])('%s', (_name, damage, source, target, lost) => {
    const battle = duel(source, target);
    const request = battle.fire('RDE_buffCauseDamage', blow(damage, { realDamageType: Element.fire }));
    expect(request.retLostHp).toBe(lost);
    expect(battle.info(-1).hp).toBe(1000 - lost);
  });

  it('add what the attacker has against the career, less what that career bears from the attacker', () => {
    const battle = new TestBattle([
      { id: 1, job: 1, define: { repression: { job: 1, damageAdd: { 3: 2000 }, damageReduce: {} } } },
      {
        id: -1,
        camp: ENEMY,
        job: 3,
        define: { repression: { job: 3, damageAdd: {}, damageReduce: { 1: 1000 } } },
      },
    ]).tick();
    const back = blow(100, { sourceRoleId: -1, targetRoleId: 1 });
    expect([blow(100), back].map((one) => battle.fire('RDE_buffCauseDamage', one).retLostHp)).toEqual([
      110, 100,
    ]);
  });

  it('draws for the hit, then for the crit, and rounds a critical blow up', () => {
    const battle = duel({ 5: 3000 }, { 7: 20000 });
    battle.draws(0.06, 0.05, 0.29);
    expect(battle.fire('RDE_skillDirectDamage', blow(3)).retMiss).toBe(true);
    const hit = battle.fire('RDE_skillDirectDamage', blow(3));
    expect([hit.retMiss, hit.retCritical, hit.retLostHp]).toEqual([undefined, true, 5]);
    // Nothing is drawn for a sure hit, but always for the crit.
    battle.draws(0.9, 0.1);
    expect(battle.fire('RDE_skillDirectDamage', blow(100, { mustHit: true })).retCritical).toBe(false);
    expect(battle.scene.battleModel.random()).toBe(0.1);
  });

  it('lets charges of a shield take whole blows, the oldest first', () => {
    const battle = duel().listen('RE_shieldAttacked', 'RE_roleDamage');
    const shield = battle.info(-1).getPropInfo(16);
    shield.setParamB('broken', -3);
    shield.setParamB('old', 1);
    shield.setParamB('new', 1);
    for (const lost of [0, 0, 400]) {
      expect(battle.fire('RDE_buffCauseDamage', blow(400)).retLostHp).toBe(lost);
    }
    expect(battle.heard.filter(({ type }) => type === 'RE_shieldAttacked')).toHaveLength(2);
    expect(battle.heard[1].data).toMatchObject({ isDefense: true, causeDamage: 0 });
  });

  it('spares the invincible, except from a kill', () => {
    const battle = duel();
    battle.info(-1).getBuffState().invincible.setLock('test', true);
    battle.fire('RDE_skillDirectDamage', blow(50));
    battle.fire('RDE_buffCauseDamage', blow(50));
    expect(battle.info(-1).hp).toBe(1000);
    expect(battle.fire('RDE_buffKill', blow(0)).retLostHp).toBe(1000);
    expect(battle.info(-1).isAlive()).toBe(false);
  });
});

describe('dying', () => {
  it('can be cancelled before the last blow and while the role dies', () => {
    const battle = duel().listen('RE_roleDamage', 'RE_roleDying', 'RE_roleDead');
    const refuse = (event: { data: DamageInfo | null }): void => {
      event.data!.isInvalid = true;
    };
    battle.scene.dispatcher.once('RDE_beforeDeathblow', refuse);
    battle.fire('RDE_buffCauseDamage', blow(5000));
    expect([battle.info(-1).hp, battle.heard.length]).toEqual([1000, 0]);
    battle.scene.dispatcher.once('RE_roleDying', () => battle.info(-1).setBaseValue(3, 7));
    battle.fire('RDE_buffCauseDamage', blow(5000));
    expect(battle.heard.map(({ type }) => type)).toEqual(['RE_roleDamage', 'RE_roleDying']);
    expect(battle.info(-1).hp).toBe(7);
  });

  it('takes the dead off the field after five seconds, and forgets them as targets at once', () => {
    const battle = duel().listen('RE_roleDead', 'RE_roleDisposed');
    battle.tick(2);
    expect(battle.info(1).lockTargetId).toBe(-1);
    battle.fire('RDE_buffCauseDamage', blow(5000));
    expect(battle.info(1).lockTargetId).toBe(0);
    expect(battle.roles.getRoleDieInfo(-1)?.atk).toBe(100);
    battle.tick(74);
    expect(battle.heard.map(({ type }) => type)).toEqual(['RE_roleDead']);
    battle.tick();
    expect(battle.heard[1]).toEqual({ type: 'RE_roleDisposed', data: { sceneRoleId: -1 } });
  });
});

it.each([
  [0, 100, 100],
  [500, 100, 200],
  [10001, 100, 300],
  [0, 10.2, 11],
  [0, 900, 300],
])('heals at a bonus of %d: %d gives %d', (bonus, heal, gained) => {
  const battle = duel({ 17: bonus });
  battle.info(1).setBaseValue(3, 700);
  battle.fire('RDE_skillDirectHeal', { sourceRoleId: 1, targetRoleId: 1, heal, retHealHp: 0 });
  expect(battle.info(1).hp).toBe(700 + gained);
});
