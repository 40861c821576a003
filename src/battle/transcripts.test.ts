// Compares everything that happens in small battles with reviewed files, testing/transcripts/*.txt. Together, they use
// all actions, targets, effects and moves. After an intended change: npx vitest run src/battle/transcripts.test.ts -u

import path from 'node:path';
import { beforeAll, expect, it } from 'vitest';
import { UnitKind } from '../data/careers';
import { Attr } from '../data/props';
import { SCRIPT_FUNCTIONS } from './actions/scriptUtils';
import {
  AmountType,
  type BuffData,
  BuffEnd,
  BuffStacking,
  BuffTrigger,
  type BulletData,
  BulletMove,
  Element,
  RoleMove,
  type ScriptActions,
  SkillItemEffect,
  type SnareData,
  SnareMove,
  SnareTrigger,
  TargetFilter,
} from './define/actions';
import { ENEMY_CAMP, PLAYER_CAMP } from './define/camps';
import { effects } from './define/effects';
import { ColliderType } from './define/geometry/colliders';
import { FrameDataPlugin } from './rules/record/frameDataPlugin';
import { createArmies, createFighter, installTestScripts } from './testing/fighters';
import {
  action,
  evaluate,
  pause,
  playBattle,
  playSkill,
  procedure,
  recordValues,
  role,
} from './testing/scenes';
import { createRoleRecord, installTestTables, TestBattle } from './testing/testBattle';

beforeAll(() => {
  installTestTables({
    skillBuff: [
      {
        id: 8,
        damageParameters: 20,
        isBad: 1,
        triggerInterval: 100,
        time: 300,
        repeat: 0,
        maxNum: 2,
        buffType: 6,
      },
    ],
  });
  installTestScripts();
});

const select = (name: string, data: object) =>
  action(
    'battle_selectTarget',
    {
      varName: 'found',
      positionBaseVarName: '_sourceRole_',
      targetFilterType: '1',
      areaType: ColliderType.wholeField,
      ...data,
    },
    recordValues(name, 'found'),
  );
const damage = (data: Partial<ScriptActions['battle_skillDirectDamage']> = {}) =>
  action('battle_skillDirectDamage', {
    varName: role(-1),
    expression: '20+_skillParam_[0]',
    damageType: '0',
    ...data,
  });

const bullet = (data: Partial<BulletData>) =>
  action('battle_addRoleBullet', {
    moveType: BulletMove.straight,
    effectType: SkillItemEffect.damage,
    effectParam: '50',
    maxSpeed: '600',
    burstRange: '10',
    bulletCount: '1',
    callAddedTag: 'added',
    callEffectTag: 'hit',
    callOnReflectTag: 'reflect',
    callOnDisposeTag: 'end',
    callOnReflectOnWallTag: 'wall',
    ...data,
  });
const bulletProcedures = [
  ...['added', 'reflect', 'end', 'wall'].map((tag) => procedure(tag, recordValues(tag, '_sourceBullet_'))),
  procedure(
    'hit',
    recordValues('hit', '_bulletEffectTarget_', '_targetMiss_', '_targetCrit_', '_targetDeltHp_'),
  ),
];

const buffParams = {
  propType: Attr.atk,
  propParamType: 'a',
  propParamValue: '1000',
  causeDamageType: AmountType.attack,
  causeDamageValue: '10',
  causeRealDamageType: Element.fire,
  sneerTargetRoleId: role(2),
  kill_DieType: 1,
  killType: 1,
  realKillType: Element.ice,
};
const buff = (effectType: number, data: Partial<BuffData> = {}) =>
  action('battle_addRoleBuff', {
    targetRoleId: role(-1),
    defineId: `util.skillBuffId(${effectType})`,
    maxComposeNum: '2',
    effectType,
    effectParam: buffParams,
    triggerType: BuffTrigger.immediately,
    endTriggerType: BuffEnd.fixedTime,
    endTriggerParam: { fixedTime: '500' },
    composeType: BuffStacking.refresh,
    isBad: true,
    buffAddEffectTag: 'added',
    buffBeforeTriggerTag: 'due',
    buffEndEffectTag: 'end',
    ...data,
  });
const buffProcedures = ['added', 'due', 'end'].map((tag) =>
  procedure(tag, recordValues(tag, '_sourceBuff_', '_buffTargetRole_')),
);
const every200Ms = { triggerType: BuffTrigger.both, triggerParam: { deltTime: '200' } };

function playTargets(): string[] {
  const filters = Object.entries(TargetFilter).flatMap(([name, filter]) => [
    select(name, { targetFilterType: String(filter) }),
    select(`${name}+houses`, { targetFilterType: String(filter), game_targetFilterHouseType: '1' }),
  ]);
  const areas = [
    { areaType: ColliderType.circle, areaParam: ['100'] },
    { areaType: ColliderType.circle, areaParam: ['50'], offsetXY: ['0', '-100'] },
    { areaType: ColliderType.circle, areaParam: ['50'], positionBaseVarName: role(-2), keepExistRole: true },
    { areaType: ColliderType.rect, areaParam: ['120', '20'] },
    { areaType: ColliderType.rect, areaParam: ['130', '150'], excludeRoleList: role(-1) },
    { areaType: ColliderType.sector, areaParam: ['150', '60'] },
    { areaType: ColliderType.circle, areaParam: ['1'], selfRoleRadius: '100' },
    { maxTargetCount: '1', nearFirst: true, forceChangeAtkTarget: true },
    { maxTargetCount: '1', nearFirst: false },
    { maxTargetCount: '1', hpPercentLowFirst: true },
    { maxTargetCount: '1', hpPercentLowFirst: false },
    { maxTargetCount: '1', sortPropName: Attr.atk, propLowFirst: true },
    { maxTargetCount: '1', sortPropName: Attr.atk, propLowFirst: false },
    { maxTargetCount: '1', sortType: 1 },
  ];
  const bewitch = buff(effects.bewitch.id, { targetRoleId: '_sourceRole_' });
  return [
    playSkill('filters', filters, { ticks: 4, showsStart: true }),
    playSkill('filters for a charmed role', [bewitch, pause(60, ...filters)], { ticks: 4 }),
    playSkill(
      'areas and orders',
      areas.map((area) => select(JSON.stringify(area).replaceAll('"', ''), area)),
      { ticks: 4 },
    ),
  ];
}

function playAmounts(): string[] {
  const types = Object.values(AmountType).map(String);
  const attacks = types.map((damageType, i) =>
    pause(
      70 * i,
      damage({
        damageType,
        realDamageType: String(i % 3),
        mustCrit: i === 1,
        mustHit: i === 2,
        addHit: -10 * i,
        addCrit: 10 * i,
        damageSource: i === 3 ? role(2) : undefined,
      }),
      recordValues('result', '_targetMiss_', '_targetCrit_', '_targetDeltHp_'),
    ),
  );
  const heals = types.map((damageType, i) =>
    action('battle_skillDirectHeal', { varName: role(2), expression: '20', damageType, mustCrit: i === 1 }),
  );
  return [playSkill('damage', attacks, { ticks: 8 }), playSkill('heals', heals, { ticks: 4 })];
}

function playBullets(): string[] {
  /** Parameters for each flight of a move. All other moves fly once, without parameters. */
  const moveParams: Record<string, string[][]> = {
    straight: [['0'], ['1'], ['2'], ['3']],
    riseAndFall: [['900', '200']],
    fallFromSky: [['30']],
    curve: [['100', '300']],
    fixedAngle: [['-45', '1'], ['30']],
  };
  const flights = Object.entries(BulletMove).flatMap(([name, moveType]) =>
    (moveParams[name] ?? [[]]).map((moveParam): [string, Partial<BulletData>] => [
      `${name} ${moveParam.join()}`,
      { moveType, moveParam, maxSpeed: '900', lifeTime: '1200', throughTimes: '9' },
    ]),
  );
  const variants: Record<string, Partial<BulletData>> = {
    'heals a friend': { effectType: SkillItemEffect.heal, targetName: role(2) },
    'fixed heal': { effectType: SkillItemEffect.fixedHeal, targetName: role(2) },
    'fixed fire damage': { effectType: SkillItemEffect.fixedDamage, realDamageType: Element.fire },
    'fire damage': { realDamageType: Element.fire },
    'without effect': { effectType: SkillItemEffect.none },
    'hits houses': { filterHouse: '1', targetName: role(-3), throughTimes: '-1' },
    'ignores houses': { targetName: role(-3), throughTimes: '-1', lifeTime: '500' },
    rectangle: { shapeType: 1, shapeParam: ['10', '120'] },
    'diagonal rectangle': {
      shapeType: 1,
      shapeParam: ['10', '160'],
      targetName: role(-4),
      throughTimes: '9',
    },
    circle: { shapeType: 0, shapeParam: ['60'], offsetXY: ['10', '-20'] },
    reflected: { reflectTimes: '2', reflectCount: '2', lifeTime: '700', lifeTimeNotReset: true },
    'returns to its start': { moveParam: ['3'], maxSpeed: '3000', throughTimes: '9', lifeTime: '900' },
    'three from a friend': { bulletCount: '3', splitAngle: '20', bulletEmitter: role(2), lifeTime: '300' },
  };
  return [...flights, ...Object.entries(variants)].map(([title, data]) =>
    playSkill(title, [bullet(data)], { procedures: bulletProcedures }),
  );
}

function playBuffs(): string[] {
  const single = Object.entries(effects).map(([name, { id }]) =>
    playSkill(name, [buff(id, { ...every200Ms, ...(name === 'heal' && { targetRoleId: role(2) }) })], {
      procedures: buffProcedures,
      ticks: 10,
    }),
  );

  const refused = ['stun', 'taunt', 'frost', 'burn', 'bleed', 'bewitch', 'stall'] as const;
  const slow = { propType: Attr.moveSpeed, propParamType: 'c', propParamValue: '-5000' };
  const others = [
    buff(effects.prop.id, { defineId: '99', effectParam: slow }),
    ...refused.map((name) => buff(effects[name].id, { defineId: String(100 + effects[name].id) })),
  ];
  const immunities = Object.entries(effects)
    .filter(([, { blockedEffects }]) => blockedEffects)
    .map(([name, { id }]) => {
      const immunity = buff(id, { endTriggerParam: { fixedTime: '100' } });
      return playSkill(`${name} removes and blocks buffs`, [...others, pause(60, immunity, ...others)], {
        ignored: /^(?!BE_afterBuff)/,
        ticks: 5,
      });
    });

  const variants: Record<string, Partial<BuffData>> = {
    refreshed: { composeType: BuffStacking.refresh },
    stacked: { composeType: BuffStacking.stack },
    'only one': { composeType: BuffStacking.single },
    'without duration': { endTriggerType: BuffEnd.once },
    'after each interval': { triggerType: BuffTrigger.interval, triggerParam: { deltTime: '150' } },
    'by hit points': { effectParam: { ...buffParams, causeDamageType: AmountType.hp } },
    'by maximum hit points': { effectParam: { ...buffParams, causeDamageType: AmountType.maxHp } },
    'a fixed amount': { effectParam: { ...buffParams, causeDamageType: AmountType.fixed } },
  };
  const repeated = Object.entries(variants).map(([title, data]) => {
    const burn = buff(effects.burn.id, { ...every200Ms, endTriggerParam: { fixedTime: '400' }, ...data });
    return playSkill(`three equal buffs: ${title}`, [burn, burn, pause(200, burn)], {
      procedures: buffProcedures,
      ignored: /^(CE_|RE_(?!roleDamage)|RDE_(?!buffCause)|BE_(after|on))/,
      ticks: 12,
    });
  });

  const properties = ['a', 'b', 'c', 'd', 'e', 'base'].map((propParamType) => {
    const change = (propType: number, propParamKeep: boolean) =>
      buff(effects.prop.id, {
        defineId: String(propType),
        effectParam: { propType, propParamType, propParamValue: '500', propParamKeep },
      });
    return playSkill(
      `properties by ${propParamType}`,
      [change(Attr.maxHp, false), change(Attr.atk, true), change(Attr.moveSpeed, false)],
      { ignored: /^(CE_|BE_|SE_|RDE_(?!buffCause)|RE_(?!rolePropChange))/, ticks: 9 },
    );
  });

  const dispel = (data: Partial<ScriptActions['battle_dispelRoleBuff']>) =>
    action('battle_dispelRoleBuff', { varName: role(-1), ...data });
  const related = playSkill(
    'a shield, dependent buffs, a burst and dispels',
    [
      buff(effects.prop.id, {
        effectParam: { propType: Attr.shield, propParamType: 'b', propParamValue: '1' },
        isBad: false,
      }),
      damage(),
      pause(70, damage()),
      buff(effects.blocksPiercing.id, { masterBuffId: `util.skillBuffId(${effects.prop.id})` }),
      buff(effects.immovable.id, { masterBuffId: '5' }),
      buff(effects.bleed.id, { ...every200Ms, buffTagType: 3, endTriggerParam: { fixedTime: '1000' } }),
      buff(effects.untargetable.id, { dispelType: 1 }),
      buff(effects.silence.id),
      buff(effects.frost.id),
      buff(effects.controlImmunity.id, { isBad: false, targetRoleId: role(-2) }),
      pause(140, evaluate(`util.burstRoleTagBuff(${role(-1)},3)`)),
      pause(
        200,
        dispel({ isBad: true, dispelEffectList: '8,16' }),
        dispel({ defineId: `util.skillBuffId(${effects.frost.id})` }),
        dispel({ varName: role(-2), dispelEffectList: '1', revertDispel: true }),
      ),
      pause(400, dispel({ isBad: true, revertDispel: true })),
    ],
    { ignored: /^(CE_|BE_(on|buff|after))/, ticks: 10 },
  );
  return [...single, ...immunities, ...repeated, ...properties, related];
}

const snare = (data: Partial<SnareData>) =>
  action('battle_addRoleSnare', {
    followSource: role(-2),
    offsetXY: ['10', '20'],
    moveType: SnareMove.stay,
    moveParam: ['150'],
    followTarget: role(-4),
    effectType: SkillItemEffect.damage,
    effectParam: '15',
    realDamageType: Element.fire,
    triggerType: SnareTrigger.interval,
    triggerParam: ['100', '250', '700'],
    selectTargetTag: 'inside',
    callAddedTag: 'added',
    callEffectTag: 'hit',
    ...data,
  });
const snareProcedures = [
  procedure('never', {
    ...select('inside', { areaType: ColliderType.circle, areaParam: ['60'] }),
    tag: 'inside',
  }),
  procedure('added', recordValues('added', '_sourceSnare_')),
  procedure('hit', recordValues('hit', '_sourceSnare_', '_snareAffectTargetList_')),
];

function playSnares(): string[] {
  return Object.entries(SkillItemEffect).map(([name, effectType], i) => {
    const moveType = i % 2 === 0 ? SnareMove.stay : SnareMove.follow;
    return playSkill(name, [snare({ effectType, moveType })], { procedures: snareProcedures, ticks: 12 });
  });
}

function playMoves(): string[] {
  const moveParams: Record<keyof typeof RoleMove, string[][]> = {
    fixedDirection: [['30', '300', '60']],
    offsetFromTarget: [
      ['_sourceRole_', '-40', '10'],
      [role(-2), '40', '10'],
    ],
    towardsTarget: [
      ['_sourceRole_', '300', '60'],
      [role(-4), '-300', '60'],
    ],
    toPoint: [['100', '950', '2000']],
    randomDirection: [['900', '600', '1']],
    dashToTarget: [
      ['_sourceRole_', '20', '1', '900'],
      [role(-2), '-10', '1', '0'],
      [role(-4), '0', '0', '400'],
    ],
  };
  const moves = Object.entries(RoleMove).flatMap(([name, moveType]) =>
    moveParams[name as keyof typeof RoleMove].map((moveParam) => {
      const move = action('battle_roleMove', { varName: role(-1), moveType, moveParam });
      return playSkill(`${name} ${moveParam.join()}`, [move], { ticks: 12 });
    }),
  );
  const knockUp = (battle: TestBattle, tick: number): void => {
    if (tick !== 3) return;
    battle.fire('BRLE_strikeFlyRole', {
      sourceRole: battle.role(1),
      targetRoleId: -1,
      targetRole: battle.role(-1),
      strikeFlyType: 0,
      effectParam: [80, 90, 500],
      strikeFlyDelay: 0,
    });
  };
  const targets = [role(-1), role(-2)];
  const interruptions = {
    'a stun': targets.map((targetRoleId) => buff(effects.stun.id, { targetRoleId })),
    'an immunity': targets.map((targetRoleId) =>
      buff(effects.controlImmunity.id, { targetRoleId, isBad: false }),
    ),
    death: targets.map((varName) => damage({ varName, expression: '9999', mustHit: true })),
    removal: [evaluate('util.removeRoleById(-1)'), evaluate('util.removeRoleById(-2)')],
  };
  const push = action('battle_roleMove', {
    varName: role(-2),
    moveType: RoleMove.fixedDirection,
    moveParam: ['30', '300', '90'],
  });
  const interrupted = Object.entries(interruptions).map(([name, actions]) =>
    playSkill(`interrupted by ${name}`, [push, pause(200, ...actions)], { onTick: knockUp, ticks: 12 }),
  );
  return [...moves, playSkill('into the air', [], { onTick: knockUp, ticks: 14 }), ...interrupted];
}

function playView(): string[] {
  const avatars = (['Mc', 'Spn', 'FGui', 'Db'] as const).map((kind) =>
    action(`battle_add${kind}Avatar`, { avatarPath: `fx/${kind}.json`, varName: kind }),
  );
  const show = (varName: string, data: Partial<ScriptActions['battle_showAvatar']>) =>
    action('battle_showAvatar', {
      varName,
      scale: ['2', '0.5'],
      offsetXY: ['10', '20'],
      parentContainerVarName: role(-1),
      ...data,
    });
  const playClip = (varName: string, data: Partial<ScriptActions['battle_playAnim']>) =>
    action('battle_playAnim', { varName, animName: 'burst', ...data });
  const actions = [
    ...avatars,
    show('Mc', {
      parentContainerType: 'globalUI',
      parentContainerLayer: 'top',
      fullScreenEffect: true,
      uiGardType: 5,
    }),
    show('Spn', {
      parentContainerType: 'sceneUI',
      parentContainerLayer: 'ground',
      followSource: '_sourceRole_',
    }),
    show('FGui', {
      parentContainerType: 'sceneUI',
      parentContainerLayer: 'role_battleArea',
      asSceneItem: true,
      offsetDeep: 3,
    }),
    show('Db', {
      parentContainerType: 'itemContainer',
      parentContainerLayer: 'layer_aboveRole',
      followSource: '_sourceRole_',
    }),
    playClip('_sourceRole_', { animName: 'attack', autoIdle: true }),
    playClip('Spn', { disposeAfterAnim: true, fadeInTime: 50 }),
    playClip('Db', { loop: true }),
    action('battle_pauseAnim', { varName: 'Db', pauseAnim: true }),
    action('battle_pauseAnim', { varName: 'Db' }),
    action('battle_avatarTweenAnim', {
      varName: 'Db',
      propName: 'alpha',
      fadeInTime: '200',
      finalValue: '0.5',
    }),
    action('battle_avatarTweenAnim', {
      varName: 'Db',
      propName: 'scaleX',
      fadeInTime: '100',
      initValue: '3',
      finalValue: '4',
    }),
    action('battle_sceneShake', { effectType: 4 }),
    action('battle_playSkillSound', { soundPath: 'hit.mp3' }),
    action('battle_playSkillSound', { soundPath: 'hit.mp3', isStop: true }),
    action('battle_hideBattleUI', { deltTime: 700 }),
    action('battle_disposeAvatar', { varName: 'Mc' }),
    recordValues('disposed', '!Mc'),
    pause(600, recordValues('its effect has ended'), playClip('Spn', {})),
    bullet({
      avatarType: 'mc',
      avatarPath: 'fx/arrow.json',
      animName: 'fly',
      scale: ['2', '3'],
      loop: false,
    }),
  ];
  const switchBackground = (battle: TestBattle, tick: number): void => {
    if (tick === 3 || tick === 4) battle.fire('UE_enterBackground', { isBack: tick === 3 });
  };
  return [
    playSkill('actions of the view', actions, { hasView: true, ticks: 14 }),
    playSkill(
      'the battle enters the background, and returns',
      [
        bullet({ avatarType: 'mc', avatarPath: 'fx/arrow.json', scale: ['2', '3'], maxSpeed: '200' }),
        snare({ avatarType: 'mc', avatarPath: 'fx/fire.json' }),
      ],
      { procedures: snareProcedures, hasView: true, ticks: 6, onTick: switchBackground },
    ),
  ];
}

function playScripts(): string[] {
  const me = '_sourceRole_';
  const item = 'util.getSnareAll()[0]';
  const argumentsByFunction: Record<keyof typeof SCRIPT_FUNCTIONS, string[]> = {
    random: [],
    randomArea: ['10', '5', 'true'],
    time: [],
    log: ['"text"'],
    skillBuffId: ['3'],
    roleBuffId: ['3', role(-1)],
    getCountNum: [],
    getRoleById: ['-2'],
    getCampRoles: ['2'],
    getFriendOrEnemyRoles: ['true'],
    getPosYRole: [me, '0', '1'],
    checkSameCamp: [role(2), role(-1)],
    changeRoleShareVar: [me, '"rage"', '2'],
    setRoleShareVar: [me, '"rage"', '7'],
    getRoleShareVar: [me, '"rage"'],
    getSnareAll: [me],
    setItemShareVar: [item, '"a"', '4'],
    getItemShareVar: [item, '"a"'],
    setItemSignVar: [item, '"b"', '5'],
    getItemSignVar: [item, '"b"'],
    getSnareBySign: ['"b"', '"5"', me],
    ptDistance: [me, role(-2)],
    ptLockTargetDis: [role(-1)],
    countToHouseDist: [me, role(2)],
    getBattleLogicSize: [],
    setMaxBattleLogicX: [`${item}.getInfo().getPosition()`],
    setMaxBattleLogicY: [`${item}.getInfo().getPosition()`],
    getLockTargetId: [me],
    getLockTargetPos: [me],
    lockTarget: [role(-2)],
    dirTarget: [role(-1)],
    checkCanUseSkill: [],
    changeSkillCD: ['"b"', '500'],
    triggerRoleSpecSkill: ['null', '2'],
    addConfigBuffToRole: [role(-1), '8'],
    getRoleBuff: [role(-1), '801'],
    hasBuffEffect: [role(-1), String(effects.damage.id)],
    getHaveBuffRoleList: ['801'],
    getRoleBuffTagCount: [role(-1), '6'],
    getRoleBuffTagMaxComposeTimes: [role(-1), '6'],
    burstRoleTagBuff: [role(-1), '6'],
    removeRoleBuff: [role(-1), '801'],
    addExtraRole: [me, '2001', '50', '10', '20'],
    addUnitRole: [me, '2001', '50', '10', '20', '77'],
    roleManualCtrl: ['true', role(-1)],
    removeRoleById: ['-2'],
  };
  expect(Object.keys(argumentsByFunction).toSorted()).toEqual(Object.keys(SCRIPT_FUNCTIONS).toSorted());
  const calls = Object.entries(argumentsByFunction).map(([name, values]) =>
    recordValues(name, `util.${name}(${values.join()})`),
  );
  const functionProcedures = [
    ...snareProcedures,
    procedure(
      '_specSkillEffectFunc_',
      recordValues('special', '_isSpecSkillAttack_', '_specSkillLoopTimes_'),
    ),
  ];
  const stun = (battle: TestBattle, tick: number): void => {
    if (tick === 3 || tick === 6)
      battle
        .info(1)
        .getBuffState()
        .dizzy.setLock('test', tick === 3);
  };
  const endless = action('conditionWhile', { expression: '1' }, action('conditionTrue', {}, evaluate('a=1')));
  const missing = { skills: [{ skillId: 1, timelinePath: 'missing.json' }] };
  return [
    playBattle(
      'a missing script is reported once',
      [
        { id: 1, ...missing },
        { id: 2, ...missing },
      ],
      { ticks: 3 },
    ),
    playSkill('functions', [snare({}), ...calls], { procedures: functionProcedures, ticks: 4 }),
    playSkill('interrupted by a stun', [recordValues('start'), pause(150, recordValues('never'))], {
      onTick: stun,
      ticks: 8,
    }),
    playSkill('endless', [pause(70, endless), pause(140, recordValues('never'))], { ticks: 8 }),
    playSkill('endless when it is loaded', [recordValues('never')], {
      procedures: [recordValues('first'), endless, recordValues('never')],
      ticks: 4,
    }),
  ];
}

function playFights(): string[] {
  const ignored = /^(CE_|RDE_(on|before|hp)|RE_role(Hp|Prop|Buff)|IE_|BE_(on|buff))/;
  return [
    playBattle('three against three', createArmies(3), { ticks: 220, ignored, showsStart: true }),
    playBattle('a duel with a view', createArmies(1), { ticks: 220, ignored, hasView: true }),
  ];
}

/** Roles arrive, change their skills, stop, leave and win. */
function playRoles(): string[] {
  const steps: Record<number, (battle: TestBattle) => unknown> = {
    2: ({ roles }) => {
      const boss = { refreshCfg: { kind: UnitKind.boss } };
      const enemy = createFighter({ id: 20, camp: ENEMY_CAMP, x: 60, y: 500 });
      const ally = createFighter({ id: 21, camp: PLAYER_CAMP, x: 60, y: 540 });
      roles.notifyAddRole(createRoleRecord({ ...enemy, define: boss }));
      roles.notifyAddRole(createRoleRecord({ ...ally, speed: 150 }));
    },
    14: (battle) => battle.fire('RE_changeManualCtrl', { targetRole: battle.role(21), isCtrl: true }),
    18: (battle) => battle.fire('RE_changeManualCtrl', { targetRole: battle.role(21), isCtrl: false }),
    24: (battle) => battle.fire('SE_changeRoleAtkSkill', { sourceRoleId: 21, oldSkillId: 10 }),
    30: (battle) => battle.fire('SE_roleSkillBreak', { roleId: 20 }),
    50: ({ roles }) => roles.disposeRole(roles.getRoleByIdIgnoreAlive(21)!),
    60: (battle) => battle.fire('BRE_notifyBattleEnd', { endNow: true, result: 1 }),
  };
  return [
    playBattle('roles come and go', createArmies(2), {
      ticks: 64,
      hasView: true,
      showsStart: true,
      ignored: /^(CE_|RDE_|RE_role(Hp|Prop|Buff)|IE_|BE_(on|buff))/,
      onTick: (battle, tick) => void steps[tick]?.(battle),
    }),
  ];
}

/** Returns the state that is compared between two runs of a battle. */
function recordFrame(): string[] {
  const frames = new TestBattle(createArmies(2)).tick(50).plugin(FrameDataPlugin);
  return [JSON.stringify(frames.takeSnapshot(), null, 1)];
}

it.each(
  Object.entries({
    amounts: playAmounts,
    buffs: playBuffs,
    bullets: playBullets,
    fights: playFights,
    frame: recordFrame,
    moves: playMoves,
    roles: playRoles,
    scripts: playScripts,
    snares: playSnares,
    targets: playTargets,
    view: playView,
  }),
)('%s: battles match the reviewed transcript', async (name, playScenes) => {
  const file = path.join(import.meta.dirname, `testing/transcripts/${name}.txt`);
  await expect(playScenes().join('\n')).toMatchFileSnapshot(file);
});
