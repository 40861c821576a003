import { beforeAll, describe, expect, it } from 'vitest';
import { setErrorSink } from '../../../base/report';
import { Attr } from '../../../data/props';
import { BuffCompose, BuffEnd, BuffTrigger, Element, Measure } from '../../define/actions';
import { ENEMY } from '../../define/camps';
import { effects } from '../../define/effects';
import type { BuffInfo } from '../../model/battleBuff';
import { BattleGeneralUtils } from '../../model/battleGeneralUtils';
import { TestBattle, useTables } from '../../testing/battleKit';

beforeAll(() =>
  useTables({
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

/** Role 1 puts buffs on role -1. */
function start(): TestBattle {
  return new TestBattle([
    { id: 1, props: { [Attr.addKill]: 3000 } },
    { id: 2 },
    { id: -1, camp: ENEMY, props: { [Attr.killResistance]: 1000 } },
  ]).tick();
}
function put(battle: TestBattle, more: Partial<BuffInfo>): BuffInfo {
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
    composeType: BuffCompose.refresh,
    maxComposeNum: 3,
    ownerRoleId: 1,
    ownerRole: battle.role(more.ownerRoleId ?? 1),
    targetRoleId: -1,
    targetRole: battle.role(-1),
    dispelType: 0,
    ...more,
  };
  battle.fire('BE_addBuffToRole', { buffInfo: info });
  return info;
}
const slow = {
  effectType: effects.prop.id,
  effectParam: { propType: Attr.moveSpeed, propParamType: 'a', propParamValue: -1000 },
};
const burn = {
  effectType: effects.hurt.id,
  effectParam: { causeDamageType: Measure.fixed, causeDamageValue: 10 },
};
const ids = (battle: TestBattle): number[] => [...(battle.buffs.getRoleBuffMap(-1)?.keys() ?? [])];
const counts = (battle: TestBattle): number | undefined => battle.buffs.getRoleBuff(-1, 7)?.composeTimes;

describe('buffs of the same kind', () => {
  it('count up to their most, each renewing the time', () => {
    const battle = start();
    for (let i = 0; i < 5; i++) put(battle, slow);
    expect([counts(battle), battle.info(-1).maxSpeed]).toEqual([3, 70]);
    battle.tick(14);
    put(battle, { ...slow, endTriggerParam: { fixedTime: 1 } });
    battle.tick(14);
    expect(counts(battle)).toBe(3);
    battle.tick(1);
    expect([counts(battle), battle.info(-1).maxSpeed]).toEqual([undefined, 100]);
  });

  it('have a time each when they stack, and only the first counts when they are single', () => {
    const battle = start();
    for (let i = 0; i < 3; i++) {
      put(battle, { ...slow, composeType: BuffCompose.stack });
      put(battle, { ...slow, defineId: 8, composeType: BuffCompose.single });
      battle.tick(3);
    }
    expect(counts(battle)).toBe(3);
    battle.tick(6);
    expect([counts(battle), ids(battle)]).toEqual([2, [7]]);
    battle.tick(3);
    expect(counts(battle)).toBe(1);
  });
});

it('acts at its interval until its time is over, and all at once when it bursts', () => {
  const battle = start().listen('RDE_buffCauseDamage', 'BE_onBurstRoleTagBuff');
  const damages = (): number[] => battle.heard.map(({ data }) => data.damage);
  put(battle, {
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
  expect(ids(battle)).toEqual([]);
  // A buff that acts once is announced and gone before the request returns.
  battle.listen('BE_afterBuffAdded');
  put(battle, { ...burn, endTriggerType: BuffEnd.once });
  expect(battle.heard.at(-1)!.type).toBe('BE_afterBuffAdded');
  expect(ids(battle)).toEqual([]);
});

describe('flags', () => {
  it('hold until the last holder lets go, and immunity ends and refuses what it is against', () => {
    const battle = start();
    const state = battle.info(-1).getBuffState();
    put(battle, { effectType: effects.stun.id });
    put(battle, {
      effectType: effects.stun.id,
      defineId: 8,
      ownerRoleId: 2,
      endTriggerParam: { fixedTime: 2000 },
    });
    battle.tick(20);
    expect([ids(battle), state.canMove()]).toEqual([[8], false]);
    put(battle, { effectType: effects.steady.id, defineId: 9, isBad: false });
    expect([ids(battle), state.canMove()]).toEqual([[9], true]);
    put(battle, { effectType: effects.stun.id });
    put(battle, slow);
    put(battle, { ...slow, isBad: false });
    expect(ids(battle)).toEqual([9, 7]);
  });

  it('taunts towards a living role, and a bewitched one turns on its own people', () => {
    const battle = start();
    put(battle, { effectType: effects.taunt.id, effectParam: { sneerTargetRoleId: 2 } });
    expect(battle.info(-1).lockTargetId).toBe(2);
    battle.buffs.removeRoleBuff(-1, 7);
    put(battle, { effectType: effects.taunt.id, effectParam: { sneerTargetRoleId: 99 } });
    put(battle, {
      effectType: effects.bewitch.id,
      defineId: 8,
      targetRoleId: 1,
      targetRole: battle.role(1),
      ownerRoleId: -1,
    });
    battle.tick();
    expect([battle.info(1).lockTargetId, battle.info(-1).lockCntlr.getLockId(0)]).toEqual([2, 0]);
  });
});

it('runs on when its owner has left, and belongs to whoever puts it on last', () => {
  const battle = start().listen('RDE_buffCauseDamage');
  const wound = { ...burn, defineId: 8, triggerType: BuffTrigger.interval, triggerParam: { deltTime: 200 } };
  const ofAttack = { causeDamageType: Measure.attack, causeDamageValue: 10 };
  const strike = (ownerRoleId: number): void => {
    put(battle, {
      effectType: effects.taunt.id,
      effectParam: { sneerTargetRoleId: ownerRoleId },
      ownerRoleId,
    });
    put(battle, { ...wound, effectParam: ofAttack, ownerRoleId });
  };
  strike(1);
  battle.roles.disposeRole(battle.role(1));
  battle.tick(4);
  expect(battle.heard).toEqual([]);
  strike(2);
  battle.tick(4);
  expect([battle.info(-1).lockTargetId, battle.heard.at(-1)?.data.sourceRoleId]).toEqual([2, 2]);
  battle.roles.disposeRole(battle.role(2));
  battle.tick(11);
  expect([ids(battle), battle.info(-1).getBuffState().isSneer()]).toEqual([[], false]);
});

it('follows a raised and a lowered maximum of hit points', () => {
  const battle = start();
  const more = {
    effectType: effects.prop.id,
    effectParam: { propType: Attr.maxHp, propParamType: 'b', propParamValue: 500 },
  };
  put(battle, more);
  expect([battle.info(-1).hp, battle.info(-1).maxHp]).toEqual([1500, 1500]);
  battle.buffs.removeRoleBuff(-1, 7);
  expect([battle.info(-1).hp, battle.info(-1).maxHp]).toEqual([1000, 1000]);
});

it('holds no hit points themselves', () => {
  const reported: string[] = [];
  setErrorSink((title) => void reported.push(title));
  const battle = start();
  put(battle, {
    effectType: effects.prop.id,
    effectParam: { propType: Attr.hp, propParamType: 'b', propParamValue: -2000 },
  });
  setErrorSink(null);
  expect([battle.info(-1).hp, reported.length > 0]).toEqual([1000, true]);
});

it('ends a shield when its charges are used up', () => {
  const battle = start().listen('RE_addShield');
  const shield = {
    effectType: effects.prop.id,
    effectParam: { propType: Attr.shield, propParamType: 'b', propParamValue: 2 },
  };
  put(battle, { ...shield, endTriggerParam: { fixedTime: 60000 } });
  const blow = { sourceRoleId: 1, targetRoleId: -1, damage: 10, realDamageType: Element.none, retLostHp: 0 };
  for (const left of [true, false]) {
    battle.fire('RDE_buffCauseDamage', { ...blow });
    battle.tick();
    expect(ids(battle).length > 0).toBe(left);
  }
  expect(battle.info(-1).hp).toBe(1000);
});

it('kills by chance with one draw, or surely with none', () => {
  const battle = start();
  const kill = (kill_DieType: number) =>
    put(battle, { effectType: effects.kill.id, effectParam: { kill_DieType }, endTriggerType: BuffEnd.once });
  battle.draws(0.2, 0.7);
  kill(0);
  expect(battle.info(-1).isAlive()).toBe(true);
  kill(1);
  expect([battle.info(-1).isAlive(), battle.info(-1).dieEffects]).toEqual([false, [0, 1]]);
  expect(battle.scene.battleModel.random()).toBe(0.7);
});

it('needs its master and goes with it', () => {
  const battle = start();
  put(battle, { ...slow, defineId: 8, masterBuffId: 7 });
  expect(ids(battle)).toEqual([]);
  put(battle, {});
  put(battle, { ...slow, defineId: 8, masterBuffId: 7 });
  expect(ids(battle)).toEqual([7, 8]);
  battle.buffs.removeRoleBuff(-1, 7);
  expect(ids(battle)).toEqual([]);
});

it('is dispelled at the next tick, by name or by kind', () => {
  const battle = start();
  const dispel = (more: object): void => {
    const request = { sceneRole: battle.role(-1), buffDefineId: -1, isBad: true, revertDispel: false };
    battle.fire('BE_dispelRoleBuff', { dispelEffectList: [], ...request, ...more });
  };
  put(battle, { dispelType: 1 });
  put(battle, { defineId: 8, effectType: effects.stun.id });
  put(battle, { defineId: 9, effectType: effects.frost.id });
  put(battle, { defineId: 10, isBad: false });
  dispel({ dispelEffectList: [11] });
  expect(ids(battle)).toEqual([7, 8, 9, 10]);
  // Whoever reacts to the end of a buff may ask for the next one.
  battle.scene.dispatcher.once('BE_buffRemoved', () => dispel({ buffDefineId: 7 }));
  battle.tick();
  expect(ids(battle)).toEqual([7, 8, 10]);
  battle.tick();
  expect(ids(battle)).toEqual([8, 10]);
  dispel({ revertDispel: true });
  battle.tick();
  expect(ids(battle)).toEqual([10]);
});

it('a buff that makes way for another may bring that one itself', () => {
  const battle = start();
  const steady = { effectType: effects.steady.id, defineId: 8, buffTagType: 2 };
  const onRemoveBuff = (): void => void put(battle, steady);
  put(battle, { effectType: effects.stun.id, buffCallback: { onRemoveBuff } });
  put(battle, steady);
  battle.tick(15);
  expect(battle.buffs.getRoleTagBuffList(-1, 2)).toEqual([]);
});

it('nothing is put on a role that dies of the buff which makes way', () => {
  const battle = start();
  const onRemoveBuff = (): void => battle.info(-1).setBaseValue(3, 0);
  put(battle, { effectType: effects.stun.id, buffCallback: { onRemoveBuff } });
  put(battle, { effectType: effects.noStun.id, defineId: 8 });
  expect(ids(battle)).toEqual([]);
});

it.each([10, 1000])('buffs of %i ms that answer each other come to an end', (fixedTime) => {
  const reported: string[] = [];
  setErrorSink((title) => void reported.push(title));
  const battle = start();
  const again = (): void => {
    const endTriggerParam = { fixedTime };
    put(battle, {
      ...burn,
      defineId: 0,
      triggerType: BuffTrigger.interval,
      triggerParam: { deltTime: 0 },
      endTriggerParam,
    });
  };
  battle.scene.dispatcher.on('RE_roleDamage', again);
  battle.info(-1).setBaseValue(3, 1e9);
  again();
  battle.tick(3);
  setErrorSink(null);
  expect(reported).toEqual(['more than 1000 buffs on a role or within a tick']);
});

it('keeps buffs of the table apart that come to the same number', () => {
  const battle = new TestBattle([{ id: 105 }, { id: 5 }, { id: -1, camp: ENEMY }]).tick();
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
  const live = (): number[][] =>
    [...battle.buffs.getRoleBuffMap(-1)!.values()].map((buff) => [
      buff.getBuffInfo()!.configId!,
      buff.composeTimes,
    ]);
  expect(live()).toEqual([
    [1001, 1],
    [1002, 2],
  ]);
  // With the number free again, the second one still joins its own kind.
  battle.buffs.removeRoleBuff(-1, 100205);
  add(5, 1002);
  expect(live()).toEqual([[1002, 3]]);
});
