import { beforeAll, describe, expect, it } from 'vitest';
import { Attr } from '../../../data/props';
import { Element } from '../../define/actions';
import { ENEMY_CAMP } from '../../define/camps';
import type { DamageInfo, DamageRequest } from '../../define/damage/damageRecords';
import { installTestTables, type RoleOptions, TestBattle } from '../../testing/testBattle';

beforeAll(() => installTestTables());

const createDuel = (source: RoleOptions['props'] = {}, target: RoleOptions['props'] = {}): TestBattle =>
  new TestBattle([
    { id: 1, props: source },
    { id: -1, camp: ENEMY_CAMP, props: target },
  ]).tick();
const createHit = (damage: number, overrides: Partial<DamageRequest> = {}): DamageRequest => ({
  sourceRoleId: 1,
  targetRoleId: -1,
  damage,
  realDamageType: Element.none,
  retLostHp: 0,
  ...overrides,
});

describe('damage', () => {
  it.each([
    ['armour leaves at least 1', 100, {}, { [Attr.def]: 150 }, 1],
    ['halves are rounded up', 10, { [Attr.damageUp]: 500 }, {}, 11],
    ['a bonus multiplies the damage', 50, { [Attr.damageUp]: 1500 }, {}, 57],
    [
      'an element has its own bonus and resistance',
      100,
      { [Attr.fireAdd]: 2000 },
      { [Attr.fireReduce]: 1000 },
      110,
    ],
    ['NaN counts as 0', Number.NaN, {}, {}, 1],
  ])('%s', (_name, damage, source, target, lost) => {
    const battle = createDuel(source, target);
    const request = battle.fire('RDE_buffCauseDamage', createHit(damage, { realDamageType: Element.fire }));
    expect(request.retLostHp).toBe(lost);
    expect(battle.info(-1).hp).toBe(1000 - lost);
  });

  it('adds the bonus against the target’s job, and subtracts the target’s reduction', () => {
    const battle = new TestBattle([
      { id: 1, job: 1, define: { repression: { job: 1, damageAdd: { 3: 2000 }, damageReduce: {} } } },
      {
        id: -1,
        camp: ENEMY_CAMP,
        job: 3,
        define: { repression: { job: 3, damageAdd: {}, damageReduce: { 1: 1000 } } },
      },
    ]).tick();
    const counterattack = createHit(100, { sourceRoleId: -1, targetRoleId: 1 });
    expect(
      [createHit(100), counterattack].map((request) => battle.fire('RDE_buffCauseDamage', request).retLostHp),
    ).toEqual([110, 100]);
  });

  it('draws random numbers for the hit, then for the critical hit, and rounds critical damage up', () => {
    const battle = createDuel({ [Attr.addCrit]: 3000 }, { [Attr.addDodge]: 20000 });
    battle.mockRandom(0.06, 0.05, 0.29);
    expect(battle.fire('RDE_skillDirectDamage', createHit(3)).retMiss).toBe(true);
    const hit = battle.fire('RDE_skillDirectDamage', createHit(3));
    expect([hit.retMiss, hit.retCritical, hit.retLostHp]).toEqual([undefined, true, 5]);
    // A sure hit needs no random number, but the critical hit always does.
    battle.mockRandom(0.9, 0.1);
    expect(battle.fire('RDE_skillDirectDamage', createHit(100, { mustHit: true })).retCritical).toBe(false);
    expect(battle.scene.battleModel.random()).toBe(0.1);
  });

  it('lets each charge of a shield absorb a whole hit, the oldest first', () => {
    const battle = createDuel().listen('RE_shieldAttacked', 'RE_roleDamage');
    const shield = battle.info(-1).getPropInfo(Attr.shield);
    shield.setParamB('broken', -3);
    shield.setParamB('old', 1);
    shield.setParamB('new', 1);
    for (const lost of [0, 0, 400]) {
      expect(battle.fire('RDE_buffCauseDamage', createHit(400)).retLostHp).toBe(lost);
    }
    expect(battle.events.filter(({ type }) => type === 'RE_shieldAttacked')).toHaveLength(2);
    expect(battle.events[1].data).toMatchObject({ isDefense: true, causeDamage: 0 });
  });

  it('doesn’t hurt invincible roles, unless a buff kills them', () => {
    const battle = createDuel();
    battle.info(-1).getBuffState().invincible.setLock('test', true);
    battle.fire('RDE_skillDirectDamage', createHit(50));
    battle.fire('RDE_buffCauseDamage', createHit(50));
    expect(battle.info(-1).hp).toBe(1000);
    expect(battle.fire('RDE_buffKill', createHit(0)).retLostHp).toBe(1000);
    expect(battle.info(-1).isAlive()).toBe(false);
  });
});

describe('dying', () => {
  it('can be cancelled before the deadly hit, and while the role is dying', () => {
    const battle = createDuel().listen('RE_roleDamage', 'RE_roleDying', 'RE_roleDead');
    const cancel = (event: { data: DamageInfo }): void => {
      event.data.isInvalid = true;
    };
    battle.scene.dispatcher.once('RDE_beforeDeathblow', cancel);
    battle.fire('RDE_buffCauseDamage', createHit(5000));
    expect([battle.info(-1).hp, battle.events.length]).toEqual([1000, 0]);
    battle.scene.dispatcher.once('RE_roleDying', () => battle.info(-1).setBaseValue(Attr.hp, 7));
    battle.fire('RDE_buffCauseDamage', createHit(5000));
    expect(battle.events.map(({ type }) => type)).toEqual(['RE_roleDamage', 'RE_roleDying']);
    expect(battle.info(-1).hp).toBe(7);
  });

  it('is reported once if damage triggers the deadly hit', () => {
    const battle = createDuel().listen('RE_roleDead');
    battle.scene.dispatcher.once('RE_roleDamage', () => battle.fire('RDE_buffCauseDamage', createHit(5000)));
    battle.fire('RDE_buffCauseDamage', createHit(50));
    expect(battle.events.length).toBe(1);
  });

  it('removes dead roles after 5 s, but clears them as targets immediately', () => {
    const battle = createDuel().listen('RE_roleDead', 'RE_roleDisposed');
    battle.tick(2);
    expect(battle.info(1).lockTargetId).toBe(-1);
    battle.fire('RDE_buffCauseDamage', createHit(5000));
    expect(battle.info(1).lockTargetId).toBe(0);
    expect(battle.roles.getRoleDieInfo(-1)?.atk).toBe(100);
    battle.tick(74);
    expect(battle.events.map(({ type }) => type)).toEqual(['RE_roleDead']);
    battle.tick();
    expect(battle.events[1]).toEqual({ type: 'RE_roleDisposed', data: { sceneRoleId: -1 } });
  });
});

it.each([
  [0, 100, 100],
  [500, 100, 200],
  [10001, 100, 300],
  [0, 10.2, 11],
  [0, 900, 300],
])('with a bonus of %d, a heal of %d restores %d', (bonus, heal, gained) => {
  const battle = createDuel({ [Attr.addHeal]: bonus });
  battle.info(1).setBaseValue(Attr.hp, 700);
  battle.fire('RDE_skillDirectHeal', { sourceRoleId: 1, targetRoleId: 1, heal, retHealHp: 0 });
  expect(battle.info(1).hp).toBe(700 + gained);
});
