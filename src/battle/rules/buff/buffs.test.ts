import { beforeAll, describe, expect, it } from 'vitest';
import { setErrorSink } from '../../../base/report';
import { Attr } from '../../../data/props';
import { AmountType, BuffEnd, BuffStacking, BuffTrigger, Element } from '../../define/actions';
import { ENEMY_CAMP } from '../../define/camps';
import { effects } from '../../define/effects';
import { TargetReason } from '../../define/info/sceneRoleLockCntlr';
import type { BuffInfo } from '../../model/battleBuff';
import { BattleGeneralUtils } from '../../model/battleGeneralUtils';
import { installTestTables, TestBattle } from '../../testing/testBattle';

beforeAll(() =>
  installTestTables({
    skillBuff: [1001, 1002].map((id) => ({
      id,
      damageParameters: 10,
      triggerInterval: 100,
      time: 1000,
      repeat: 0,
      maxNum: 3,
      isBad: 1,
      buffType: 1,
    })),
  }),
);

/** Creates a battle. By default, role 1 adds buffs to role -1. */
function startBattle(): TestBattle {
  return new TestBattle([
    { id: 1, props: { [Attr.addKill]: 3000 } },
    { id: 2 },
    { id: -1, camp: ENEMY_CAMP, props: { [Attr.killResistance]: 1000 } },
  ]).tick();
}
function addBuff(battle: TestBattle, overrides: Partial<BuffInfo>): BuffInfo {
  const info: BuffInfo = {
    defineId: 7,
    effectType: effects.none.id,
    effectParam: {},
    isBad: true,
    masterBuffId: -1,
    triggerType: BuffTrigger.immediately,
    triggerParam: {},
    endTriggerType: BuffEnd.fixedTime,
    endTriggerParam: { fixedTime: 1000 },
    composeType: BuffStacking.refresh,
    maxComposeNum: 3,
    ownerRoleId: 1,
    ownerRole: battle.role(overrides.ownerRoleId ?? 1),
    targetRoleId: -1,
    targetRole: battle.role(-1),
    dispelType: 0,
    ...overrides,
  };
  battle.fire('BE_addBuffToRole', { buffInfo: info });
  return info;
}
const slow: Partial<BuffInfo> = {
  effectType: effects.prop.id,
  effectParam: { propType: Attr.moveSpeed, propParamType: 'a', propParamValue: -1000 },
};
const burn = {
  effectType: effects.damage.id,
  effectParam: { causeDamageType: AmountType.fixed, causeDamageValue: 10 },
};
const activeIds = (battle: TestBattle): number[] => [...(battle.buffs.getRoleBuffMap(-1)?.keys() ?? [])];
const stackCount = (battle: TestBattle): number | undefined => battle.buffs.getRoleBuff(-1, 7)?.composeTimes;

describe('buffs of the same kind', () => {
  it('stack up to the maximum, and each one restarts the time', () => {
    const battle = startBattle();
    for (let i = 0; i < 5; i++) addBuff(battle, slow);
    expect([stackCount(battle), battle.info(-1).maxSpeed]).toEqual([3, 70]);
    battle.tick(14);
    addBuff(battle, { ...slow, endTriggerParam: { fixedTime: 1 } });
    battle.tick(14);
    expect(stackCount(battle)).toBe(3);
    battle.tick(1);
    expect([stackCount(battle), battle.info(-1).maxSpeed]).toEqual([undefined, 100]);
  });

  it('have separate times for `stack`, and ignore the second one for `single`', () => {
    const battle = startBattle();
    for (let i = 0; i < 3; i++) {
      addBuff(battle, { ...slow, composeType: BuffStacking.stack });
      addBuff(battle, { ...slow, defineId: 8, composeType: BuffStacking.single });
      battle.tick(3);
    }
    expect(stackCount(battle)).toBe(3);
    battle.tick(6);
    expect([stackCount(battle), activeIds(battle)]).toEqual([2, [7]]);
    battle.tick(3);
    expect(stackCount(battle)).toBe(1);
  });
});

it('takes effect at its interval, and applies the rest immediately when it bursts', () => {
  const battle = startBattle().listen('RDE_buffCauseDamage', 'BE_onBurstRoleTagBuff');
  const damages = (): number[] => battle.events.map(({ data }) => data.damage);
  addBuff(battle, {
    ...burn,
    triggerType: BuffTrigger.interval,
    triggerParam: { deltTime: 200 },
    buffTagType: 4,
  });
  battle.tick(3);
  expect(damages()).toEqual([10]);
  battle.fire('BE_burstRoleTagBuff', {
    sourceRole: battle.role(1),
    targetRole: battle.role(-1),
    buffTagType: 4,
  });
  expect(damages()).toEqual([10, 40, undefined]);
  expect(activeIds(battle)).toEqual([]);
  // A buff that takes effect once is reported and removed before the request returns.
  battle.listen('BE_afterBuffAdded');
  addBuff(battle, { ...burn, endTriggerType: BuffEnd.once });
  expect(battle.events.at(-1)!.type).toBe('BE_afterBuffAdded');
  expect(activeIds(battle)).toEqual([]);
});

describe('flags', () => {
  it('stay set until their last buff ends, and immunity removes and blocks effects', () => {
    const battle = startBattle();
    const state = battle.info(-1).getBuffState();
    addBuff(battle, { effectType: effects.stun.id });
    addBuff(battle, {
      effectType: effects.stun.id,
      defineId: 8,
      ownerRoleId: 2,
      endTriggerParam: { fixedTime: 2000 },
    });
    battle.tick(20);
    expect([activeIds(battle), state.canMove()]).toEqual([[8], false]);
    addBuff(battle, { effectType: effects.controlImmunity.id, defineId: 9, isBad: false });
    expect([activeIds(battle), state.canMove()]).toEqual([[9], true]);
    addBuff(battle, { effectType: effects.stun.id });
    addBuff(battle, slow);
    addBuff(battle, { ...slow, isBad: false });
    expect(activeIds(battle)).toEqual([9, 7]);
  });

  it('taunt only towards living roles, and make charmed roles attack their own camp', () => {
    const battle = startBattle();
    addBuff(battle, { effectType: effects.taunt.id, effectParam: { sneerTargetRoleId: 2 } });
    expect(battle.info(-1).lockTargetId).toBe(2);
    battle.buffs.removeRoleBuff(-1, 7);
    addBuff(battle, { effectType: effects.taunt.id, effectParam: { sneerTargetRoleId: 99 } });
    addBuff(battle, {
      effectType: effects.bewitch.id,
      defineId: 8,
      targetRoleId: 1,
      targetRole: battle.role(1),
      ownerRoleId: -1,
    });
    battle.tick();
    expect([battle.info(1).lockTargetId, battle.info(-1).lockCntlr.getLockId(TargetReason.taunt)]).toEqual([
      2, 0,
    ]);
  });
});

it('continues after its owner has left, and belongs to the latest owner', () => {
  const battle = startBattle().listen('RDE_buffCauseDamage');
  const wound = { ...burn, defineId: 8, triggerType: BuffTrigger.interval, triggerParam: { deltTime: 200 } };
  const ofAttack = { causeDamageType: AmountType.attack, causeDamageValue: 10 };
  const attack = (ownerRoleId: number): void => {
    addBuff(battle, {
      effectType: effects.taunt.id,
      effectParam: { sneerTargetRoleId: ownerRoleId },
      ownerRoleId,
    });
    addBuff(battle, { ...wound, effectParam: ofAttack, ownerRoleId });
  };
  attack(1);
  battle.roles.disposeRole(battle.role(1));
  battle.tick(4);
  expect(battle.events).toEqual([]);
  attack(2);
  battle.tick(4);
  expect([battle.info(-1).lockTargetId, battle.events.at(-1)?.data.sourceRoleId]).toEqual([2, 2]);
  battle.roles.disposeRole(battle.role(2));
  battle.tick(11);
  expect([activeIds(battle), battle.info(-1).getBuffState().isSneer()]).toEqual([[], false]);
});

it('adjusts the hit points when their maximum changes', () => {
  const battle = startBattle();
  const overrides: Partial<BuffInfo> = {
    effectType: effects.prop.id,
    effectParam: { propType: Attr.maxHp, propParamType: 'b', propParamValue: 500 },
  };
  addBuff(battle, overrides);
  expect([battle.info(-1).hp, battle.info(-1).maxHp]).toEqual([1500, 1500]);
  battle.buffs.removeRoleBuff(-1, 7);
  expect([battle.info(-1).hp, battle.info(-1).maxHp]).toEqual([1000, 1000]);
});

it('never change the hit points themselves', () => {
  const reported: string[] = [];
  setErrorSink((title) => void reported.push(title));
  const battle = startBattle();
  addBuff(battle, {
    effectType: effects.prop.id,
    effectParam: { propType: Attr.hp, propParamType: 'b', propParamValue: -2000 },
  });
  setErrorSink(null);
  expect([battle.info(-1).hp, reported.length > 0]).toEqual([1000, true]);
});

it('ends a shield when its charges are used up', () => {
  const battle = startBattle().listen('RE_addShield');
  const shield: Partial<BuffInfo> = {
    effectType: effects.prop.id,
    effectParam: { propType: Attr.shield, propParamType: 'b', propParamValue: 2 },
  };
  addBuff(battle, { ...shield, endTriggerParam: { fixedTime: 60000 } });
  const hit = { sourceRoleId: 1, targetRoleId: -1, damage: 10, realDamageType: Element.none, retLostHp: 0 };
  for (const isActive of [true, false]) {
    battle.fire('RDE_buffCauseDamage', { ...hit });
    battle.tick();
    expect(activeIds(battle).length > 0).toBe(isActive);
  }
  expect(battle.info(-1).hp).toBe(1000);
});

it('kills by chance with one random number, or always without one', () => {
  const battle = startBattle();
  const kill = (kill_DieType: number) =>
    addBuff(battle, {
      effectType: effects.kill.id,
      effectParam: { kill_DieType },
      endTriggerType: BuffEnd.once,
    });
  battle.mockRandom(0.2, 0.7);
  kill(0);
  expect(battle.info(-1).isAlive()).toBe(true);
  kill(1);
  expect([battle.info(-1).isAlive(), battle.info(-1).dieEffects]).toEqual([false, [0, 1]]);
  expect(battle.scene.battleModel.random()).toBe(0.7);
});

it('requires its master buff, and ends with it', () => {
  const battle = startBattle();
  addBuff(battle, { ...slow, defineId: 8, masterBuffId: 7 });
  expect(activeIds(battle)).toEqual([]);
  addBuff(battle, {});
  addBuff(battle, { ...slow, defineId: 8, masterBuffId: 7 });
  expect(activeIds(battle)).toEqual([7, 8]);
  battle.buffs.removeRoleBuff(-1, 7);
  expect(activeIds(battle)).toEqual([]);
});

it('is dispelled in the next tick, by ID or by effect', () => {
  const battle = startBattle();
  const dispel = (overrides: object): void => {
    const request = { sceneRole: battle.role(-1), buffDefineId: -1, isBad: true, revertDispel: false };
    battle.fire('BE_dispelRoleBuff', { dispelEffectList: [], ...request, ...overrides });
  };
  addBuff(battle, { dispelType: 1 });
  addBuff(battle, { defineId: 8, effectType: effects.stun.id });
  addBuff(battle, { defineId: 9, effectType: effects.frost.id });
  addBuff(battle, { defineId: 10, isBad: false });
  dispel({ dispelEffectList: [effects.frost.id] });
  expect(activeIds(battle)).toEqual([7, 8, 9, 10]);
  // Listeners of a removed buff may request further removals.
  battle.scene.dispatcher.once('BE_buffRemoved', () => dispel({ buffDefineId: 7 }));
  battle.tick();
  expect(activeIds(battle)).toEqual([7, 8, 10]);
  battle.tick();
  expect(activeIds(battle)).toEqual([8, 10]);
  dispel({ revertDispel: true });
  battle.tick();
  expect(activeIds(battle)).toEqual([10]);
});

it('allows a removed buff to add the new one itself', () => {
  const battle = startBattle();
  const immunity = { effectType: effects.controlImmunity.id, defineId: 8, buffTagType: 2 };
  const onRemoveBuff = (): void => void addBuff(battle, immunity);
  addBuff(battle, { effectType: effects.stun.id, buffCallback: { onRemoveBuff } });
  addBuff(battle, immunity);
  battle.tick(15);
  expect(battle.buffs.getRoleTagBuffList(-1, 2)).toEqual([]);
});

it('adds no buff to a role that dies because of a removed buff', () => {
  const battle = startBattle();
  const onRemoveBuff = (): void => battle.info(-1).setBaseValue(Attr.hp, 0);
  addBuff(battle, { effectType: effects.stun.id, buffCallback: { onRemoveBuff } });
  addBuff(battle, { effectType: effects.stunImmunity.id, defineId: 8 });
  expect(activeIds(battle)).toEqual([]);
});

it.each([10, 1000])('limits buffs of %i ms that trigger each other', (fixedTime) => {
  const reported: string[] = [];
  setErrorSink((title) => void reported.push(title));
  const battle = startBattle();
  const addAgain = (): void => {
    const endTriggerParam = { fixedTime };
    addBuff(battle, {
      ...burn,
      defineId: 0,
      triggerType: BuffTrigger.interval,
      triggerParam: { deltTime: 0 },
      endTriggerParam,
    });
  };
  battle.scene.dispatcher.on('RE_roleDamage', addAgain);
  battle.info(-1).setBaseValue(Attr.hp, 1e9);
  addAgain();
  battle.tick(3);
  setErrorSink(null);
  expect(reported).toEqual(['more than 1000 buffs on a role or within a tick']);
});

it('separates buffs of the table by row and owner, even if their computed IDs are the same', () => {
  const battle = new TestBattle([{ id: 105 }, { id: 5 }, { id: -1, camp: ENEMY_CAMP }]).tick();
  const add = (owner: number, buffId: number): void => {
    const buffInfo = BattleGeneralUtils.buildConfigBuffData(
      battle.role(owner),
      battle.role(-1),
      buffId,
      null,
    )!;
    battle.fire('BE_addBuffToRole', { buffInfo });
  };
  // 100 * 1001 + 105 = 100 * 1002 + 5
  add(105, 1001);
  add(5, 1002);
  add(5, 1002);
  add(5, 1001);
  const activeBuffs = (): number[][] =>
    [...battle.buffs.getRoleBuffMap(-1)!.values()].map((buff) => [
      buff.getBuffInfo()!.configId!,
      buff.composeTimes,
    ]);
  expect(activeBuffs()).toEqual([
    [1001, 1],
    [1002, 2],
    [1001, 1],
  ]);
  // Even after the ID is free again, new buffs are added to the one of their own row.
  battle.buffs.removeRoleBuff(-1, 100205);
  add(5, 1002);
  expect(activeBuffs()).toEqual([
    [1002, 3],
    [1001, 1],
  ]);
});
