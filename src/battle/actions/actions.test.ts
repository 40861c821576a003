import { afterEach, beforeAll, describe, expect, it } from 'vitest';
import { setErrorSink } from '../../base/report';
import { Attr } from '../../data/props';
import { BattleModelBase } from '../core/scene/battleModel';
import type { ScriptNode } from '../core/timeline/actionBase';
import type { ProcedureAction } from '../core/timeline/procedureAction';
import {
  BuffEnd,
  BuffStacking,
  BuffTrigger,
  BulletMove,
  SkillItemEffect,
  SnareMove,
  SnareTrigger,
} from '../define/actions';
import type { AvatarAnimator, AvatarProxy } from '../define/avatar/avatarProxy';
import { setAvatarBackend } from '../define/avatar/avatarProxyFactory';
import { ENEMY_CAMP } from '../define/camps';
import { effects } from '../define/effects';
import { ColliderType } from '../define/geometry/colliders';
import { SpecialJob } from '../define/info/roleRecord';
import type { BattleSceneRole } from '../define/object/battleSceneRole';
import { AnimState } from '../define/object/roleStateHelper';
import { addScript, installTestTables, type RoleOptions, TestBattle, testView } from '../testing/testBattle';
import { BattleActionRegisterUtil } from './battleActionRegister';

beforeAll(() => {
  installTestTables();
  BattleActionRegisterUtil.registerBattleActions();
  BattleActionRegisterUtil.registerBattleUtilFunc();
});
afterEach(() => {
  setErrorSink(null);
  testView.uiModel = null;
  setAvatarBackend(null);
});

const node = (actionType: string, actionData: object, ...nextActions: ScriptNode[]): ScriptNode => ({
  actionType,
  actionData,
  nextActions,
});
let scriptCount = 0;

/** Creates a battle. Role 1 has a skill with these nodes below the procedure "go". */
function createBattle(nodes: ScriptNode[], others: RoleOptions[] = [], skill: object = {}) {
  const path = `test${++scriptCount}.json`;
  const procedure = (tag: string, nextActions: ScriptNode[]) => ({
    actionType: 'procedure',
    tag,
    actionData: {},
    nextActions,
  });
  const neverTrigger = node('evalExpression', { expression: '_skill_trigger_flag_=false' });
  addScript(path, [procedure('go', nodes), procedure('_skillTriggerFunc_', [neverTrigger])]);
  const battle = new TestBattle([
    { id: 1, x: 100, y: 100, skills: [{ skillId: 7, timelinePath: path, ...skill }] },
    ...others,
  ]);
  battle.tick(3);
  const player = battle.skills.getRoleSkillInfo(1, 7)!.player!;
  const runNodes = (): void => player.getActionByTag<ProcedureAction>('go')!.startProcedure();
  return { battle, player, runNodes };
}

describe('target selection', () => {
  const others: RoleOptions[] = [
    { id: 2, x: 110, y: 100, props: { [Attr.hp]: 500 } },
    { id: 3, x: 100, y: 100, job: SpecialJob.leader },
    { id: -1, camp: ENEMY_CAMP, x: 160, y: 100 },
    { id: -2, camp: ENEMY_CAMP, x: 130, y: 100, props: { [Attr.atk]: 5 } },
    { id: -3, camp: ENEMY_CAMP, x: 20, y: 100, props: { [Attr.atk]: 50 } },
    { id: -4, camp: ENEMY_CAMP, x: 120, y: 100, job: SpecialJob.house },
  ];
  it.each<[string, object, number[]]>([
    ['enemies', { targetFilterType: '1' }, [-1, -2, -3]],
    ['enemies with houses', { targetFilterType: '1', game_targetFilterHouseType: '1' }, [-1, -2, -3, -4]],
    ['allies and the role itself', { targetFilterType: '2' }, [1, 2]],
    ['allies', { targetFilterType: '3' }, [2]],
    ['all others', { targetFilterType: '4' }, [2, -1, -2, -3]],
    ['the enemy house', { targetFilterType: '6' }, [-4]],
    ['the nearest enemy', { targetFilterType: '1', maxTargetCount: '1' }, [-2]],
    ['the two farthest enemies', { targetFilterType: '1', maxTargetCount: '2', nearFirst: false }, [-3, -1]],
    [
      'the two enemies with the lowest property',
      { targetFilterType: '1', maxTargetCount: '2', sortPropName: '1', propLowFirst: true },
      [-2, -3],
    ],
    ['a circle', { targetFilterType: '1', areaType: ColliderType.circle, areaParam: ['60'] }, [-1, -2]],
    [
      'a circle with an offset',
      { targetFilterType: '1', areaType: ColliderType.circle, areaParam: ['1'], offsetXY: ['30', '0'] },
      [-2],
    ],
    [
      'a rectangle in front of the role',
      { targetFilterType: '1', areaType: ColliderType.rect, areaParam: ['40', '10'] },
      [-2],
    ],
    [
      'a sector in front of the role',
      { targetFilterType: '1', areaType: ColliderType.sector, areaParam: ['90', '40'] },
      [-1, -2],
    ],
    [
      'roles within the own radius, regardless of the area',
      { targetFilterType: '1', areaType: ColliderType.circle, areaParam: ['1'], selfRoleRadius: '50' },
      [-2],
    ],
    [
      'enemies without the excluded ones',
      { targetFilterType: '1', excludeRoleList: 'util.getRoleById(-1)\n\n kept' },
      [-3],
    ],
  ])('%s', (_name, data, expected) => {
    const select = node('battle_selectTarget', {
      varName: 'found',
      positionBaseVarName: '_sourceRole_',
      areaType: ColliderType.wholeField,
      ...data,
    });
    const { battle, player, runNodes } = createBattle([select], others);
    battle.info(1).updateDir(0);
    player.setEnv('kept', [battle.role(-2)]);
    runNodes();
    expect(player.getEnv<BattleSceneRole[]>('found').map((role) => role.getInfo().id)).toEqual(expected);
  });
});

it('deals damage, and returns the result to the script', () => {
  const damage = { varName: 'util.getRoleById(-1)', expression: '150', damageType: '0', realDamageType: '2' };
  const { battle, player, runNodes } = createBattle(
    [node('battle_skillDirectDamage', { ...damage, mustHit: true })],
    [{ id: -1, camp: ENEMY_CAMP }],
  );
  battle.info(1).setBaseValue(35, 500);
  runNodes();
  expect([player.getEnv('_targetMiss_'), player.getEnv('_targetDeltHp_')]).toEqual([false, 158]);
  expect(battle.info(-1).hp).toBe(1000 - 158);
});

it('fires several bullets around the aim, starting in front of the role', () => {
  const fire = node('battle_addRoleBullet', {
    moveType: BulletMove.straight,
    effectType: SkillItemEffect.none,
    maxSpeed: '100',
    burstRange: '5',
    bulletCount: '3',
    splitAngle: '30',
    targetName: 'util.getRoleById(-1)',
    offsetXY: ['20', '5'],
  });
  const { battle, runNodes } = createBattle([fire], [{ id: -1, camp: ENEMY_CAMP, x: 500, y: 105 }]);
  battle.info(1).getVelocity().x = -1;
  runNodes();
  const bullets = battle.items.getItemByType(2)!.map((bullet) => bullet.getInfo());
  expect(bullets.map((info) => Math.round((info.getVelocity().y / info.getVelocity().x) * 100))).toEqual([
    -58, 0, 58,
  ]);
  expect(bullets[0].getPosition()).toMatchObject({ x: 80, y: 105 });
});

it('mirrors the offset of a snare with the role, and reports the roles it hits', () => {
  const select = node('battle_selectTarget', {
    ...{ varName: 'found', positionBaseVarName: '_sourceRole_', targetFilterType: '1' },
    ...{ areaType: ColliderType.circle, areaParam: ['50'] },
  });
  const snare = node('battle_addRoleSnare', {
    ...{
      followSource: '_sourceRole_',
      offsetXY: ['-100', ''],
      selectTargetTag: 'under',
      callEffectTag: 'hit',
    },
    ...{
      moveType: SnareMove.stay,
      triggerType: SnareTrigger.interval,
      triggerParam: ['0', '1000', '3000'],
      effectType: SkillItemEffect.fixedDamage,
      effectParam: '10',
    },
  });
  const note = node('evalExpression', { expression: 'last=_snareAffectTargetList_[0].getInfo().id' });
  const { battle, player, runNodes } = createBattle(
    [
      node('evalExpression', { expression: 'last=0' }, snare),
      { ...node('procedure', {}, { ...select, tag: 'under' }), tag: 'never' },
      { ...node('procedure', {}, note), tag: 'hit' },
    ],
    [{ id: -1, camp: ENEMY_CAMP, x: 200, y: 100 }],
  );
  battle.info(1).getVelocity().x = -1;
  runNodes();
  battle.tick();
  expect([battle.info(-1).hp, player.getEnv('last')]).toEqual([990, -1]);
});

it('runs the procedures of a buff with their own variables', () => {
  const buff = {
    targetRoleId: 'util.getRoleById(-1)',
    defineId: 'util.skillBuffId(2)',
    maxComposeNum: '1',
    effectType: effects.prop.id,
    effectParam: { propType: Attr.def, propParamType: 'b', propParamValue: '10*2' },
    triggerType: BuffTrigger.immediately,
    endTriggerType: BuffEnd.fixedTime,
    endTriggerParam: { fixedTime: '100' },
    composeType: BuffStacking.refresh,
    buffEndEffectTag: 'go2',
  };
  const { battle, player, runNodes } = createBattle(
    [
      node('battle_addRoleBuff', buff),
      {
        ...node(
          'procedure',
          {},
          node('evalExpression', { expression: 'last=_buffTargetRole_.getInfo().id' }),
        ),
        tag: 'go2',
      },
      node('evalExpression', { expression: 'last=0' }),
    ],
    [{ id: -1, camp: ENEMY_CAMP }],
  );
  runNodes();
  expect([battle.info(-1).arm, battle.buffs.getRoleBuff(-1, 70002)?.composeTimes]).toEqual([20, 1]);
  battle.tick(2);
  expect([battle.info(-1).arm, player.getEnv('last')]).toEqual([0, -1]);
});

it('provides functions that query the battle', () => {
  const expression = `
    a=util.roleBuffId(5,util.getRoleById(-1));b=util.changeRoleShareVar(_sourceRole_,"rage",2);
    c=util.getRoleShareVar(util.getRoleById(-1),"rage");d=util.ptDistance(_sourceRole_,util.getRoleById(-1));
    e=util.getPosYRole(_sourceRole_,0,1).getInfo().id;util.lockTarget(util.getRoleById(-1));
    f=util.ptLockTargetDis(_sourceRole_);util.changeSkillCD("a",-5000);g=util.getBattleLogicSize().width`;
  const { battle, player, runNodes } = createBattle(
    [node('evalExpression', { expression })],
    [
      { id: 2, x: 0, y: 0 },
      { id: -1, camp: ENEMY_CAMP, x: 130, y: 140 },
    ],
  );
  runNodes();
  expect([...'abcdefg'].map((name) => player.getEnv(name))).toEqual([1005, 2, 0, 50, 1, 50, 586]);
  expect(battle.skills.getRoleSkillInfo(1, 7)!.getSkillCD()).toBe(500);
});

describe('animations', () => {
  function createAvatar(log: string[]): AvatarProxy {
    let onEnd: (() => void) | null = null;
    const animator: AvatarAnimator & { end(): void } = {
      loop: false,
      playSpeed: 1,
      animName: '',
      play() {},
      fadeTo: (clip) => void log.push(`fade ${clip}`),
      resetAnim: (clip) => void log.push(`${clip} x${animator.playSpeed}${animator.loop ? ' loop' : ''}`),
      stop: () => void log.push('stop'),
      setMixedColor() {},
      setSize() {},
      tick() {},
      setPlayCallback(callback) {
        onEnd = callback;
      },
      end: () => onEnd?.(),
    };
    return {
      getAnimator: () => animator,
      getContainer: () => null,
      setLayerVis() {},
      addChildToLayer() {},
      tick() {},
      dispose() {},
      hasDisposed: () => false,
    };
  }
  const play = node('battle_playAnim', { varName: '_sourceRole_', animName: 'attack', autoIdle: true });

  it('play at attack speed, followed by the idle animation', () => {
    const log: string[] = [];
    setAvatarBackend({ proxy: () => createAvatar(log), avatar: () => createAvatar(log) });
    testView.uiModel = Object.assign(new BattleModelBase('uiModel'), { isHelperEnabled: true });
    const { battle, runNodes } = createBattle([play], []);
    battle.info(1).setBaseValue(9, 150);
    log.length = 0;
    runNodes();
    (battle.role(1).getAvatarProxy()!.getAnimator() as unknown as { end(): void }).end();
    expect(log).toEqual(['attack x1.5', 'idle x1.5 loop']);
  });
  it('stop if the role dies during an attack', () => {
    const log: string[] = [];
    setAvatarBackend({ proxy: () => createAvatar(log), avatar: () => createAvatar(log) });
    testView.uiModel = Object.assign(new BattleModelBase('uiModel'), { isHelperEnabled: true });
    const { battle, runNodes } = createBattle([play], []);
    runNodes();
    const role = battle.role(1);
    role.animState = AnimState.die;
    role.tick(16);
    log.length = 0;
    (role.getAvatarProxy()!.getAnimator() as unknown as { end(): void }).end();
    expect(log).toEqual([]);
  });
  it.each([
    { reason: 'the battle is headless', uiModel: null },
    { reason: 'the view fails', uiModel: { isHelperEnabled: true } },
  ])('are skipped if $reason', ({ uiModel }) => {
    setErrorSink(() => {});
    testView.uiModel = uiModel && Object.assign(new BattleModelBase('uiModel'), uiModel);
    const broken = node('battle_playAnim', { varName: 'nobody.character', animName: 'attack' });
    const { player, runNodes } = createBattle([
      { ...broken, nextActions: [node('evalExpression', { expression: 'on=1' })] },
    ]);
    runNodes();
    expect(player.getEnv('on')).toBe(1);
  });
});
