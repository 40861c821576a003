import { beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { setErrorSink } from '../../../base/report';
import { Attr } from '../../../data/props';
import { ProcedureAction } from '../../core/timeline/procedureAction';
import { Element } from '../../define/actions';
import { ENEMY } from '../../define/camps';
import { AIType, RoleJob, SkillType } from '../../define/info/roleRecord';
import { LockType } from '../../define/info/sceneRoleLockCntlr';
import { addScript, type RoleSketch, TestBattle, useTables } from '../../testing/battleKit';
import { SceneRoleAIManagerPlugin } from '../ai/sceneRoleAIManagerPlugin';

const flag = (expression: string) => ({ actionType: 'evalExpression', actionData: { expression } });
const wait = (expression: string, ...nextActions: object[]) =>
  ({ actionType: 'delayFixTime', actionData: { expression }, nextActions }) as any;
const procedure = (tag: string, ...nextActions: object[]) =>
  ({ actionType: 'procedure', tag, actionData: {}, nextActions }) as any;

beforeAll(() => {
  useTables();
  addScript('now.json', [procedure('_skillEffectFunc_', flag('_skill_finish_flag_=true'))]);
  addScript('slow.json', [
    procedure('_skillEffectFunc_', wait('300', flag('_skill_finish_flag_=true;uses=uses+1'))),
    procedure('_skillBreakFunc_', flag('broken=true')),
    flag('uses=0'),
  ]);
  addScript('bad.json', [procedure('_skillEffectFunc_', wait('100', flag('nothing.here=1')))]);
});

const state = (battle: TestBattle, id: number): string | undefined =>
  battle.plugin(SceneRoleAIManagerPlugin).roleAIs.get(id)?.stateType;
const skillEvents = ['SE_roleUseSkill', 'SE_roleSkillFinish', 'SE_roleSkillBroken'] as const;
const told = (battle: TestBattle): string[] =>
  battle.heard.map(({ type, data }) => `${type.slice(3)} ${data.skillInfo.skillInfo.skillId}`);

describe('skills', () => {
  it('start when they are ready, in the order of the list, and last as long as their script', () => {
    const skills = [
      { skillId: 1, timelinePath: 'slow.json', initSkillCD: 100 },
      { skillId: 2, skillType: SkillType.small, timelinePath: 'now.json', initSkillCD: 100 },
    ];
    const battle = new TestBattle([{ id: 1, skills }]).listen(...skillEvents).tick(2);
    expect(told(battle)).toEqual(['roleUseSkill 1', 'roleUseSkill 2', 'roleSkillFinish 2']);
    // The skill that was started last decides when the role is free again.
    expect(state(battle, 1)).toBe('STATE_IDLE');
    expect(battle.skills.getRoleUsingSkillInfo(1)).toBeUndefined();
    battle.tick(5);
    expect(told(battle).at(-1)).toBe('roleSkillFinish 1');
    // Both are cooling down: the one that is sooner ready comes next.
    expect(battle.skills.getRoleNextSkillInfo(1)?.skillId).toBe(1);
  });

  it('cool down by attack speed, and by what cards and buffs change', () => {
    const battle = new TestBattle([
      {
        id: 1,
        props: { [Attr.atkSpeed]: 150 },
        skills: [{ skillId: 1, timelinePath: 'now.json', skillCD: 5000 }],
      },
    ]);
    battle.info(1).getPropInfo(18).setParamA('card', -2000);
    battle.tick();
    const skill = battle.skills.getRoleSkillInfo(1, 1)!;
    expect(skill.skillTotalCD).toBe(4000);
    battle.tick(2);
    expect(skill.skillCD).toBe(4000 - 99 - 100);
  });

  it('break while the role is held, and a normal attack goes on through silence', () => {
    const skills = [
      { skillId: 1, timelinePath: 'slow.json' },
      { skillId: 2, skillType: SkillType.small, timelinePath: 'slow.json' },
    ];
    const battle = new TestBattle([{ id: 1, skills }]).tick(2).listen(...skillEvents);
    const buffs = battle.info(1).getBuffState();
    buffs.silence.setLock('test', true);
    expect(told(battle)).toEqual([]);
    battle.tick();
    // When a state forbids one skill, the others are broken, too.
    expect(told(battle)).toEqual(['roleSkillBroken 1', 'roleSkillBroken 2']);
    expect(battle.skills.getRoleEnv(1, 2, 'broken')).toBe(true);
    battle.tick(15);
    expect(told(battle)).toContain('roleUseSkill 1');
    expect(told(battle)).not.toContain('roleUseSkill 2');
  });

  it('strike houses only where they may', () => {
    const skills = [
      { skillId: 1, timelinePath: 'now.json' },
      { skillId: 2, skillType: SkillType.house, timelinePath: 'now.json' },
    ];
    const battle = new TestBattle([
      { id: 1, skills, define: { lockRange: 500 } },
      { id: -1, camp: ENEMY, job: RoleJob.house },
    ]).listen('SE_roleUseSkill');
    battle.tick(2);
    expect(told(battle)).toEqual(['roleUseSkill 2']);
  });

  it('are replaced when they are over, also when they are broken', () => {
    const battle = new TestBattle([{ id: 1, skills: [{ skillId: 1, timelinePath: 'slow.json' }] }]).tick(2);
    const own = battle.info(1).skillInfoCntlr;
    const oldSkillId = own.changeAtkSkill({
      skillId: 3,
      skillType: SkillType.normal,
      skillCD: 1000,
      timelinePath: 'now.json',
    });
    battle.fire('SE_changeRoleAtkSkill', { sourceRoleId: 1, oldSkillId });
    expect(battle.skills.getRoleSkillInfo(1, 1)?.disabled).toBe(true);
    battle.fire('SE_roleSkillBreak', { roleId: 1 });
    battle.tick();
    expect(battle.skills.getRoleAllSkillInfo(1).map((skill) => skill.skillId)).toEqual([3]);
    // A skill that only got other parameters begins anew.
    own.addSkillParm([0, 5, 3, 0, 1]);
    battle.tick().fire('SE_changeRoleAtkSkill', { sourceRoleId: 1, oldSkillId: 3 });
    expect(battle.skills.getRoleAllSkillInfo(1).map((skill) => skill.skillId)).toEqual([3]);
  });

  it('are all replaced when several run on', () => {
    const skills = [
      { skillId: 1, timelinePath: 'slow.json' },
      { skillId: 2, skillType: SkillType.small, timelinePath: 'slow.json' },
    ];
    const battle = new TestBattle([{ id: 1, skills }]).tick(2);
    for (const oldSkillId of [1, 2]) battle.fire('SE_changeRoleAtkSkill', { sourceRoleId: 1, oldSkillId });
    const disabled = (): boolean[] => battle.skills.getRoleAllSkillInfo(1).map((skill) => skill.disabled);
    expect(disabled()).toEqual([true, true]);
    battle.tick(6);
    expect(disabled()).toEqual([false, false]);
  });

  it('end when their script fails, and are used again after their cooldown', () => {
    const skills = [
      { skillId: 1, timelinePath: 'bad.json' },
      { skillId: 2, skillType: SkillType.small, timelinePath: 'now.json' },
    ];
    const battle = new TestBattle([{ id: 1, skills }]).listen(...skillEvents).tick(40);
    const one = ['roleUseSkill 1', 'roleSkillFinish 1'];
    expect(told(battle).filter((line) => line.endsWith('1'))).toEqual([...one, ...one, ...one]);
    expect(told(battle).filter((line) => line === 'roleUseSkill 2').length).toBeGreaterThan(1);
  });

  it('finds procedures only', () => {
    const battle = new TestBattle([{ id: 1, skills: [{ skillId: 1, timelinePath: 'slow.json' }] }]);
    const action = battle.skills.getRoleSkillInfo(1, 1)!.player!.getActionByTag('_skillEffectFunc_');
    expect(action).toBeInstanceOf(ProcedureAction);
  });
});

describe('targets', () => {
  it('strike back, but not at their own people', () => {
    const skills = [{ skillId: 1, timelinePath: 'now.json' }];
    const battle = new TestBattle([{ id: 1, skills }, { id: 2 }, { id: -1, camp: ENEMY, skills }]);
    battle.info(1).lockCntlr.setSkillChooseTarget(2);
    battle.info(-1).lockCntlr.setSkillChooseTarget(1);
    battle.tick(2);
    const attacker = (id: number): number => battle.info(id).lockCntlr.getLockId(LockType.hit);
    expect([attacker(1), attacker(2)]).toEqual([-1, 0]);
  });

  const far: RoleSketch[] = [
    {
      id: 1,
      x: 0,
      y: 0,
      props: { [Attr.findRange]: 100 },
      define: { repression: { job: 1, damageAdd: { 3: 500 }, damageReduce: {} } },
    },
    { id: -1, camp: ENEMY, x: 100, y: 0 },
    { id: -2, camp: ENEMY, x: 60, y: 0 },
    { id: -3, camp: ENEMY, x: 0, y: 60 },
    { id: -4, camp: ENEMY, x: 70, y: 0, job: 3 },
    { id: -9, camp: ENEMY, x: 0, y: 299, job: RoleJob.house },
  ];
  it('prefer whom the role beats, then the nearest, then the house', () => {
    const battle = new TestBattle(far).tick(2);
    const lock = battle.info(1).lockCntlr;
    expect([5, 6, 7].map((slot) => lock.getLockId(slot))).toEqual([-4, -2, -9]);
    expect(battle.info(1).lockTargetId).toBe(-4);
    lock.setHitTarget(-1);
    battle.tick(4);
    // Who struck first stays, however near others are.
    expect(battle.info(1).lockTargetId).toBe(-1);
    for (const id of [-1, -2, -3, -4])
      battle.fire('RDE_buffKill', {
        sourceRoleId: 1,
        targetRoleId: id,
        damage: 0,
        realDamageType: Element.none,
        retLostHp: 0,
      });
    battle.tick(2);
    expect(battle.info(1).lockTargetId).toBe(-9);
  });
});

describe('minds', () => {
  it('arrive protected, then stand or walk', () => {
    const battle = new TestBattle([
      { id: 1, ai: AIType.stands, bornTime: 100 },
      { id: 2, ai: AIType.walks, x: 300, y: 500 },
      { id: 3, ai: 9 },
    ]).tick();
    expect([1, 2, 3].map((id) => state(battle, id))).toEqual(['STATE_BORN', 'STATE_IDLE', undefined]);
    expect(battle.info(1).getBuffState().isInvincible()).toBe(true);
    battle.tick();
    expect([state(battle, 1), state(battle, 2)]).toEqual(['STATE_IDLE', 'STATE_MOVE']);
    expect(battle.info(1).getBuffState().isInvincible()).toBe(false);
    const speeds = [1, 2, 3, 4, 5].map(() => battle.tick().info(2).speed);
    expect(speeds.map(Math.round)).toEqual([22, 45, 67, 89, 100]);
    expect(battle.info(2).getPosition().x).toBe(300);
    expect(battle.info(2).getPosition().y).toBeLessThan(500);
  });

  it('walk around their own people', () => {
    const battle = new TestBattle([
      { id: 1, ai: AIType.walks, x: 100, y: 300 },
      { id: 2, x: 90, y: 300 },
      { id: -1, camp: ENEMY, x: 100, y: 100 },
    ]).tick(8);
    expect(battle.info(1).getPosition().x).toBeGreaterThan(101);
  });

  const blow = {
    sourceRoleId: 1,
    targetRoleId: -1,
    damage: 10,
    realDamageType: Element.none,
    retLostHp: 0,
    mustHit: true,
  };
  it.each([
    [2, 'STATE_MOVE', 4],
    [1, 'STATE_HIT', 4],
    [3, 'STATE_IDLE', 1],
    [4, 'STATE_MOVE', 3],
  ])('of kind %d show a blow in their way', (ai, expected, animState) => {
    const battle = new TestBattle([{ id: 1 }, { id: -1, camp: ENEMY, ai, x: 100, y: 500 }]).tick(4);
    battle.fire('RDE_skillDirectDamage', { ...blow });
    expect([state(battle, -1), battle.role(-1).animState]).toEqual([expected, animState]);
  });

  it('stop when held, obey a script, and die', () => {
    const battle = new TestBattle([
      { id: 1 },
      { id: -1, camp: ENEMY, ai: AIType.walks, x: 100, y: 500 },
    ]).tick(4);
    const targetRole = battle.role(-1);
    targetRole.getInfo().getBuffState().dizzy.setLock('test', true);
    expect(state(battle, -1)).toBe('STATE_IDLE');
    battle.fire('RE_changeManualCtrl', { targetRole, isCtrl: true });
    expect([state(battle, -1), targetRole.getInfo().manualCtrl]).toEqual(['STATE_MANUAL_CONTROL', true]);
    battle.fire('RE_changeManualCtrl', { targetRole, isCtrl: false });
    battle.fire('RDE_buffKill', { ...blow, damage: 0 });
    battle.tick();
    expect(state(battle, -1)).toBe('STATE_DEAD');
    battle.tick(80);
    expect(state(battle, -1)).toBeUndefined();
  });

  it('end in peace when a change of states takes their role off the field', () => {
    const errors: unknown[] = [];
    setErrorSink((...error) => void errors.push(error));
    const battle = new TestBattle([{ id: 1 }]);
    battle.scene.dispatcher.once('RE_roleBuffStateChange', () => battle.roles.removeRole(battle.role(1)));
    battle.tick();
    setErrorSink(null);
    expect([errors, state(battle, 1)]).toEqual([[], undefined]);
  });
});

describe('forced moves', () => {
  let battle: TestBattle;
  beforeEach(() => {
    battle = new TestBattle([
      { id: 1, x: 300, y: 300 },
      { id: -1, camp: ENEMY, x: 200, y: 300 },
    ]).tick(3);
  });
  const move = (moveType: number, moveParam: unknown[], who = -1): void => {
    battle.fire('BRLE_roleMove', { fromRole: battle.role(1), sourceRoleId: who, moveType, moveParam });
  };
  const place = (): number[] =>
    [battle.info(-1).getPosition().x, battle.info(-1).getPosition().y].map(Math.round);

  it.each<[string, number, (own: TestBattle) => unknown[], number, number[]]>([
    ['a fixed way', 0, () => [0, 200, 100], 8, [300, 300]],
    ['behind a target', 1, (own) => [own.role(1), -40, 5], 1, [260, 305]],
    ['a pull that stops at the target', 2, (own) => [own.role(1), 500, 250], 8, [300, 300]],
    ['a push', 2, (own) => [own.role(1), -100, 50], 9, [150, 300]],
    ['to a place', 3, () => [200, 400, 500], 5, [200, 400]],
    ['up to a target', 6, (own) => [own.role(1), 0, 1, 0], 1, [220, 300]],
    ['through a target', 6, (own) => [own.role(1), 10, 1, 2000], 3, [390, 300]],
  ])('%s', (_name, type, params, ticks, expected) => {
    // Both look to the right.
    for (const id of [1, -1]) battle.info(id).getVelocity().x = 1;
    move(type, params(battle));
    if (ticks > 1) expect(battle.info(-1).getBuffState().isTeleport()).toBe(true);
    battle.tick(ticks);
    expect(place()).toEqual(expected);
    expect(battle.info(-1).getBuffState().isTeleport()).toBe(false);
  });

  it('are refused by the protected, and by whom is moved already', () => {
    battle.info(-1).getBuffState().unmove.setLock('test', true);
    move(3, [0, 0, 9999]);
    battle.tick();
    expect(place()).toEqual([200, 300]);
    battle.info(-1).getBuffState().unmove.setLock('test', false);
    move(4, [100, 0, 1]);
    move(3, [0, 0, 9999]);
    battle.tick(400);
    expect(battle.info(-1).getBuffState().isTeleport()).toBe(true);
    battle.info(-1).getBuffState().frost.setLock('test', true);
    expect(battle.info(-1).getBuffState().isTeleport()).toBe(false);
  });

  it('throw a role into the air, and land it exactly', () => {
    battle.info(1).getVelocity().x = 1;
    const strike = (effectParam: number[]): void => {
      const roles = {
        sourceRoleId: 1,
        sourceRole: battle.role(1),
        targetRoleId: -1,
        targetRole: battle.role(-1),
      };
      battle.fire('BRLE_strikeFlyRole', { ...roles, strikeFlyType: 0, effectParam, strikeFlyDelay: -1 });
    };
    strike([100, 150, 600]);
    battle.tick();
    expect(place()).toEqual([217, 300]);
    expect(battle.info(-1).z).toBeCloseTo(-39.68, 1);
    expect(battle.info(-1).getBuffState().canMove()).toBe(false);
    battle.tick(8);
    expect([...place(), battle.info(-1).z]).toEqual([350, 300, 0]);
    expect(battle.info(-1).getBuffState().canMove()).toBe(true);
    strike([100, 150, 0]);
    battle.tick();
    expect(place()).toEqual([350, 300]);
  });
});
