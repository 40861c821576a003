import { beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { setErrorSink } from '../../../base/report';
import { Attr } from '../../../data/props';
import { ProcedureAction } from '../../core/timeline/procedureAction';
import { Element, RoleMove } from '../../define/actions';
import { ENEMY_CAMP } from '../../define/camps';
import { AIType, SkillType, SpecialJob } from '../../define/info/roleRecord';
import { TargetReason } from '../../define/info/sceneRoleLockCntlr';
import { AnimState } from '../../define/object/roleStateHelper';
import { addScript, installTestTables, type RoleOptions, TestBattle } from '../../testing/testBattle';
import { SceneRoleAIManagerPlugin } from '../ai/sceneRoleAIManagerPlugin';

const evaluate = (expression: string) => ({ actionType: 'evalExpression', actionData: { expression } });
const wait = (expression: string, ...nextActions: object[]) =>
  ({ actionType: 'delayFixTime', actionData: { expression }, nextActions }) as any;
const procedure = (tag: string, ...nextActions: object[]) =>
  ({ actionType: 'procedure', tag, actionData: {}, nextActions }) as any;

beforeAll(() => {
  installTestTables();
  addScript('now.json', [procedure('_skillEffectFunc_', evaluate('_skill_finish_flag_=true'))]);
  addScript('slow.json', [
    procedure('_skillEffectFunc_', wait('300', evaluate('_skill_finish_flag_=true;uses=uses+1'))),
    procedure('_skillBreakFunc_', evaluate('broken=true')),
    evaluate('uses=0'),
  ]);
  addScript('bad.json', [procedure('_skillEffectFunc_', wait('100', evaluate('nothing.here=1')))]);
});

const aiState = (battle: TestBattle, id: number): string | undefined =>
  battle.plugin(SceneRoleAIManagerPlugin).roleAIs.get(id)?.stateType;
const skillEvents = ['SE_roleUseSkill', 'SE_roleSkillFinish', 'SE_roleSkillBroken'] as const;
const skillLog = (battle: TestBattle): string[] =>
  battle.events.map(({ type, data }) => `${type.slice(3)} ${data.skillInfo.skillInfo.skillId}`);

describe('skills', () => {
  it('start in the order of the list when they are ready, and end with their script', () => {
    const skills = [
      { skillId: 1, timelinePath: 'slow.json', initSkillCD: 100 },
      { skillId: 2, skillType: SkillType.ability, timelinePath: 'now.json', initSkillCD: 100 },
    ];
    const battle = new TestBattle([{ id: 1, skills }]).listen(...skillEvents).tick(2);
    expect(skillLog(battle)).toEqual(['roleUseSkill 1', 'roleUseSkill 2', 'roleSkillFinish 2']);
    // The skill that was started last decides when the role is idle again.
    expect(aiState(battle, 1)).toBe('STATE_IDLE');
    expect(battle.skills.getRoleUsingSkillInfo(1)).toBeUndefined();
    battle.tick(5);
    expect(skillLog(battle).at(-1)).toBe('roleSkillFinish 1');
    // Both are cooling down. The first one to be ready comes next.
    expect(battle.skills.getRoleNextSkillInfo(1)?.skillId).toBe(1);
  });

  it('cool down faster with attack speed and modifiers', () => {
    const battle = new TestBattle([
      {
        id: 1,
        props: { [Attr.atkSpeed]: 150 },
        skills: [{ skillId: 1, timelinePath: 'now.json', skillCD: 5000 }],
      },
    ]);
    battle.info(1).getPropInfo(Attr.cdDesc).setParamA('card', -2000);
    battle.tick();
    const skill = battle.skills.getRoleSkillInfo(1, 1)!;
    expect(skill.skillTotalCD).toBe(4000);
    battle.tick(2);
    expect(skill.skillCD).toBe(4000 - 99 - 100);
  });

  it('are interrupted by silence, which still allows basic attacks', () => {
    const skills = [
      { skillId: 1, timelinePath: 'slow.json' },
      { skillId: 2, skillType: SkillType.ability, timelinePath: 'slow.json' },
    ];
    const battle = new TestBattle([{ id: 1, skills }]).tick(2).listen(...skillEvents);
    const buffs = battle.info(1).getBuffState();
    buffs.silence.setLock('test', true);
    expect(skillLog(battle)).toEqual([]);
    battle.tick();
    // When a state forbids one skill, all running skills are interrupted.
    expect(skillLog(battle)).toEqual(['roleSkillBroken 1', 'roleSkillBroken 2']);
    expect(battle.skills.getRoleEnv(1, 2, 'broken')).toBe(true);
    battle.tick(15);
    expect(skillLog(battle)).toContain('roleUseSkill 1');
    expect(skillLog(battle)).not.toContain('roleUseSkill 2');
  });

  it('attack houses only if their type allows it', () => {
    const skills = [
      { skillId: 1, timelinePath: 'now.json' },
      { skillId: 2, skillType: SkillType.houseAttack, timelinePath: 'now.json' },
    ];
    const battle = new TestBattle([
      { id: 1, skills, define: { lockRange: 500 } },
      { id: -1, camp: ENEMY_CAMP, job: SpecialJob.house },
    ]).listen('SE_roleUseSkill');
    battle.tick(2);
    expect(skillLog(battle)).toEqual(['roleUseSkill 2']);
  });

  it('are replaced when they end or are interrupted', () => {
    const battle = new TestBattle([{ id: 1, skills: [{ skillId: 1, timelinePath: 'slow.json' }] }]).tick(2);
    const target = battle.info(1).skillInfoCntlr;
    const oldSkillId = target.changeAtkSkill({
      skillId: 3,
      skillType: SkillType.basicAttack,
      skillCD: 1000,
      timelinePath: 'now.json',
    });
    battle.fire('SE_changeRoleAtkSkill', { sourceRoleId: 1, oldSkillId });
    expect(battle.skills.getRoleSkillInfo(1, 1)?.disabled).toBe(true);
    battle.fire('SE_roleSkillBreak', { roleId: 1 });
    battle.tick();
    expect(battle.skills.getRoleAllSkillInfo(1).map((skill) => skill.skillId)).toEqual([3]);
    // A skill restarts if only its parameters have changed.
    target.addSkillParm({ paramIndex: 0, amount: 5, skillId: 3, cardId: 1 });
    battle.tick().fire('SE_changeRoleAtkSkill', { sourceRoleId: 1, oldSkillId: 3 });
    expect(battle.skills.getRoleAllSkillInfo(1).map((skill) => skill.skillId)).toEqual([3]);
  });

  it('are all replaced if several are running', () => {
    const skills = [
      { skillId: 1, timelinePath: 'slow.json' },
      { skillId: 2, skillType: SkillType.ability, timelinePath: 'slow.json' },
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
      { skillId: 2, skillType: SkillType.ability, timelinePath: 'now.json' },
    ];
    const battle = new TestBattle([{ id: 1, skills }]).listen(...skillEvents).tick(40);
    const singleUse = ['roleUseSkill 1', 'roleSkillFinish 1'];
    expect(skillLog(battle).filter((line) => line.endsWith('1'))).toEqual([
      ...singleUse,
      ...singleUse,
      ...singleUse,
    ]);
    expect(skillLog(battle).filter((line) => line === 'roleUseSkill 2').length).toBeGreaterThan(1);
  });

  it('provide the procedures of their script', () => {
    const battle = new TestBattle([{ id: 1, skills: [{ skillId: 1, timelinePath: 'slow.json' }] }]);
    const action = battle.skills.getRoleSkillInfo(1, 1)!.player!.getActionByTag('_skillEffectFunc_');
    expect(action).toBeInstanceOf(ProcedureAction);
  });
});

describe('targets', () => {
  it('include attackers, but none of the own camp', () => {
    const skills = [{ skillId: 1, timelinePath: 'now.json' }];
    const battle = new TestBattle([{ id: 1, skills }, { id: 2 }, { id: -1, camp: ENEMY_CAMP, skills }]);
    battle.info(1).lockCntlr.setSkillChooseTarget(2);
    battle.info(-1).lockCntlr.setSkillChooseTarget(1);
    battle.tick(2);
    const attacker = (id: number): number => battle.info(id).lockCntlr.getLockId(TargetReason.hit);
    expect([attacker(1), attacker(2)]).toEqual([-1, 0]);
  });

  const roles: RoleOptions[] = [
    {
      id: 1,
      x: 0,
      y: 0,
      props: { [Attr.findRange]: 100 },
      define: { repression: { job: 1, damageAdd: { 3: 500 }, damageReduce: {} } },
    },
    { id: -1, camp: ENEMY_CAMP, x: 100, y: 0 },
    { id: -2, camp: ENEMY_CAMP, x: 60, y: 0 },
    { id: -3, camp: ENEMY_CAMP, x: 0, y: 60 },
    { id: -4, camp: ENEMY_CAMP, x: 70, y: 0, job: 3 },
    { id: -9, camp: ENEMY_CAMP, x: 0, y: 299, job: SpecialJob.house },
  ];
  it('are weaker jobs first, then the nearest enemy, then the house', () => {
    const battle = new TestBattle(roles).tick(2);
    const lock = battle.info(1).lockCntlr;
    const reasons = [TargetReason.weakerEnemy, TargetReason.nearestEnemy, TargetReason.house];
    expect(reasons.map((reason) => lock.getLockId(reason))).toEqual([-4, -2, -9]);
    expect(battle.info(1).lockTargetId).toBe(-4);
    lock.setHitTarget(-1);
    battle.tick(4);
    // The first attacker remains the target, even if others are closer.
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

describe('AI', () => {
  it('protects new roles, then lets them stand or walk', () => {
    const battle = new TestBattle([
      { id: 1, ai: AIType.stationary, bornTime: 100 },
      { id: 2, ai: AIType.walking, x: 300, y: 500 },
      { id: 3, ai: 9 },
    ]).tick();
    expect([1, 2, 3].map((id) => aiState(battle, id))).toEqual(['STATE_BORN', 'STATE_IDLE', undefined]);
    expect(battle.info(1).getBuffState().isInvincible()).toBe(true);
    battle.tick();
    expect([aiState(battle, 1), aiState(battle, 2)]).toEqual(['STATE_IDLE', 'STATE_MOVE']);
    expect(battle.info(1).getBuffState().isInvincible()).toBe(false);
    const speeds = [1, 2, 3, 4, 5].map(() => battle.tick().info(2).speed);
    expect(speeds.map(Math.round)).toEqual([22, 45, 67, 89, 100]);
    expect(battle.info(2).getPosition().x).toBe(300);
    expect(battle.info(2).getPosition().y).toBeLessThan(500);
  });

  it('walks around roles of its own camp', () => {
    const battle = new TestBattle([
      { id: 1, ai: AIType.walking, x: 100, y: 300 },
      { id: 2, x: 90, y: 300 },
      { id: -1, camp: ENEMY_CAMP, x: 100, y: 100 },
    ]).tick(8);
    expect(battle.info(1).getPosition().x).toBeGreaterThan(101);
  });

  const hit = {
    sourceRoleId: 1,
    targetRoleId: -1,
    damage: 10,
    realDamageType: Element.none,
    retLostHp: 0,
    mustHit: true,
  };
  it.each([
    [AIType.walking, 'STATE_MOVE', AnimState.hit],
    [AIType.stationary, 'STATE_HIT', AnimState.hit],
    [AIType.stationaryUninterruptible, 'STATE_IDLE', AnimState.idle],
    [AIType.boss, 'STATE_MOVE', AnimState.run],
  ])('of type %d reacts to hits', (ai, expected, animState) => {
    const battle = new TestBattle([{ id: 1 }, { id: -1, camp: ENEMY_CAMP, ai, x: 100, y: 500 }]).tick(4);
    battle.fire('RDE_skillDirectDamage', { ...hit });
    expect([aiState(battle, -1), battle.role(-1).animState]).toEqual([expected, animState]);
  });

  it('stops when stunned, follows a script, and dies', () => {
    const battle = new TestBattle([
      { id: 1 },
      { id: -1, camp: ENEMY_CAMP, ai: AIType.walking, x: 100, y: 500 },
    ]).tick(4);
    const targetRole = battle.role(-1);
    targetRole.getInfo().getBuffState().dizzy.setLock('test', true);
    expect(aiState(battle, -1)).toBe('STATE_IDLE');
    battle.fire('RE_changeManualCtrl', { targetRole, isCtrl: true });
    expect([aiState(battle, -1), targetRole.getInfo().manualCtrl]).toEqual(['STATE_MANUAL_CONTROL', true]);
    battle.fire('RE_changeManualCtrl', { targetRole, isCtrl: false });
    battle.fire('RDE_buffKill', { ...hit, damage: 0 });
    battle.tick();
    expect(aiState(battle, -1)).toBe('STATE_DEAD');
    battle.tick(80);
    expect(aiState(battle, -1)).toBeUndefined();
  });

  it('ends without errors if a state change removes its role', () => {
    const errors: unknown[] = [];
    setErrorSink((...error) => void errors.push(error));
    const battle = new TestBattle([{ id: 1 }]);
    battle.scene.dispatcher.once('RE_roleBuffStateChange', () => battle.roles.removeRole(battle.role(1)));
    battle.tick();
    setErrorSink(null);
    expect([errors, aiState(battle, 1)]).toEqual([[], undefined]);
  });
});

describe('forced moves', () => {
  let battle: TestBattle;
  beforeEach(() => {
    battle = new TestBattle([
      { id: 1, x: 300, y: 300 },
      { id: -1, camp: ENEMY_CAMP, x: 200, y: 300 },
    ]).tick(3);
  });
  const move = (moveType: number, moveParam: unknown[], roleId = -1): void => {
    battle.fire('BRLE_roleMove', { fromRole: battle.role(1), sourceRoleId: roleId, moveType, moveParam });
  };
  const movedPosition = (): number[] =>
    [battle.info(-1).getPosition().x, battle.info(-1).getPosition().y].map(Math.round);

  it.each<[string, number, (target: TestBattle) => unknown[], number, number[]]>([
    ['in a fixed direction', RoleMove.fixedDirection, () => [0, 200, 100], 8, [300, 300]],
    ['behind a target', RoleMove.offsetFromTarget, (target) => [target.role(1), -40, 5], 1, [260, 305]],
    [
      'a pull that stops at the target',
      RoleMove.towardsTarget,
      (target) => [target.role(1), 500, 250],
      8,
      [300, 300],
    ],
    ['a push', RoleMove.towardsTarget, (target) => [target.role(1), -100, 50], 9, [150, 300]],
    ['to a position', RoleMove.toPoint, () => [200, 400, 500], 5, [200, 400]],
    ['up to a target', RoleMove.dashToTarget, (target) => [target.role(1), 0, 1, 0], 1, [220, 300]],
    ['through a target', RoleMove.dashToTarget, (target) => [target.role(1), 10, 1, 2000], 3, [390, 300]],
  ])('%s', (_name, type, params, ticks, expected) => {
    // Both face right.
    for (const id of [1, -1]) battle.info(id).getVelocity().x = 1;
    move(type, params(battle));
    if (ticks > 1) expect(battle.info(-1).getBuffState().isTeleport()).toBe(true);
    battle.tick(ticks);
    expect(movedPosition()).toEqual(expected);
    expect(battle.info(-1).getBuffState().isTeleport()).toBe(false);
  });

  it('are ignored by protected roles, and during another move', () => {
    battle.info(-1).getBuffState().unmove.setLock('test', true);
    move(RoleMove.toPoint, [0, 0, 9999]);
    battle.tick();
    expect(movedPosition()).toEqual([200, 300]);
    battle.info(-1).getBuffState().unmove.setLock('test', false);
    move(RoleMove.randomDirection, [100, 0, 1]);
    move(RoleMove.toPoint, [0, 0, 9999]);
    battle.tick(400);
    expect(battle.info(-1).getBuffState().isTeleport()).toBe(true);
    battle.info(-1).getBuffState().frost.setLock('test', true);
    expect(battle.info(-1).getBuffState().isTeleport()).toBe(false);
  });

  it('knock a role into the air, and end at the exact position', () => {
    battle.info(1).getVelocity().x = 1;
    const knockUp = (effectParam: number[]): void => {
      const roles = {
        sourceRoleId: 1,
        sourceRole: battle.role(1),
        targetRoleId: -1,
        targetRole: battle.role(-1),
      };
      battle.fire('BRLE_strikeFlyRole', { ...roles, strikeFlyType: 0, effectParam, strikeFlyDelay: -1 });
    };
    knockUp([100, 150, 600]);
    battle.tick();
    expect(movedPosition()).toEqual([217, 300]);
    expect(battle.info(-1).z).toBeCloseTo(-39.68, 1);
    expect(battle.info(-1).getBuffState().canMove()).toBe(false);
    battle.tick(8);
    expect([...movedPosition(), battle.info(-1).z]).toEqual([350, 300, 0]);
    expect(battle.info(-1).getBuffState().canMove()).toBe(true);
    knockUp([100, 150, 0]);
    battle.tick();
    expect(movedPosition()).toEqual([350, 300]);
  });
});
