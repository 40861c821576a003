// Simple roles for tests and benchmarks: melee, ranged and fire attacks, and houses that end the battle.

import type { CampId } from '../../base/ids';
import { Attr } from '../../data/props';
import { BattleActionRegisterUtil } from '../actions/battleActionRegister';
import type { ScriptNode } from '../core/timeline/actionBase';
import {
  AmountType,
  BuffEnd,
  BuffStacking,
  BuffTrigger,
  BulletMove,
  Element,
  SkillItemEffect,
} from '../define/actions';
import { CAMPS, ENEMY_CAMP, PLAYER_CAMP } from '../define/camps';
import { effects } from '../define/effects';
import { AIType, SkillType, SpecialJob } from '../define/info/roleRecord';
import { addScript, type RoleOptions } from './testBattle';

const node = (actionType: string, actionData: object, ...nextActions: ScriptNode[]): ScriptNode => ({
  actionType,
  actionData,
  nextActions,
});
const procedure = (tag: string, ...nextActions: ScriptNode[]): ScriptNode => ({
  actionType: 'procedure',
  tag,
  actionData: {},
  nextActions,
});
const evaluate = (expression: string): ScriptNode => node('evalExpression', { expression });
const wait = (ms: number, ...next: ScriptNode[]): ScriptNode =>
  node('battle_waitAnimTime', { expression: String(ms), varName: '_sourceRole_' }, ...next);

const triggerProcedure = procedure(
  '_skillTriggerFunc_',
  evaluate('_skill_trigger_flag_=_skill_trigger_flag_||util.checkCanUseSkill()'),
);
const finishSkill = wait(200, evaluate('_skill_finish_flag_=true'));
const causeDamage = (expression: string): ScriptNode =>
  node('battle_skillDirectDamage', { varName: 'one', expression, damageType: '0', realDamageType: '0' });
const forEach = (body: ScriptNode): ScriptNode =>
  node(
    'conditionForeach',
    { varName: 'targets', forEachItem: 'one', forEachIndex: 'i' },
    node('conditionTrue', {}, body),
    node('conditionEnd', {}, finishSkill),
  );
const select = (overrides: object, ...next: ScriptNode[]): ScriptNode =>
  node(
    'battle_selectTarget',
    {
      varName: 'targets',
      positionBaseVarName: '_sourceRole_',
      targetFilterType: '1',
      areaType: 1,
      ...overrides,
    },
    ...next,
  );

const SCRIPTS: Record<string, ScriptNode[]> = {
  blade: [
    triggerProcedure,
    procedure('_skillEffectFunc_', wait(300, select({ targetFilterType: '0' }, forEach(causeDamage('100'))))),
  ],
  bow: [
    triggerProcedure,
    procedure(
      '_skillEffectFunc_',
      wait(
        300,
        node(
          'battle_addRoleBullet',
          {
            moveType: BulletMove.homing,
            effectType: SkillItemEffect.damage,
            effectParam: '80',
            maxSpeed: '400',
            burstRange: '5',
            bulletCount: '1',
            filterHouse: '1',
          },
          finishSkill,
        ),
      ),
    ),
  ],
  burn: [
    triggerProcedure,
    procedure(
      '_skillEffectFunc_',
      select(
        { areaType: 2, areaParam: ['150'], maxTargetCount: '3', sortType: 1 },
        forEach(
          node('battle_addRoleBuff', {
            targetRoleId: 'one',
            defineId: 'util.skillBuffId(0)',
            maxComposeNum: '3',
            effectType: effects.burn.id,
            effectParam: {
              causeDamageType: AmountType.attack,
              causeDamageValue: '10+util.randomArea(10)',
              causeRealDamageType: Element.fire,
            },
            triggerType: BuffTrigger.interval,
            triggerParam: { deltTime: '500' },
            endTriggerType: BuffEnd.fixedTime,
            endTriggerParam: { fixedTime: '2000' },
            composeType: BuffStacking.refresh,
            isBad: true,
          }),
        ),
      ),
    ),
  ],
};

/** Registers the actions of battle scripts, and the skills of the test fighters. */
export function installTestScripts(): void {
  BattleActionRegisterUtil.registerBattleActions();
  BattleActionRegisterUtil.registerBattleUtilFunc();
  for (const [name, nodes] of Object.entries(SCRIPTS)) addScript(`${name}.json`, nodes);
}

export function createHouse(id: number, camp: CampId, hp = 5000): RoleOptions {
  return {
    id,
    camp,
    job: SpecialJob.house,
    ai: AIType.stationary,
    x: 293,
    y: camp === PLAYER_CAMP ? 880 : 40,
    speed: 0,
    props: { [Attr.hp]: hp, [Attr.findRange]: 1, [Attr.atkRange]: 1 },
  };
}

/** Swordsmen and mages attack at close range. Mages also burn nearby enemies. */
const FighterKind = { swordsman: 0, archer: 1, mage: 2 } as const;

interface FighterOptions {
  id: number;
  camp: CampId;
  /** A `FighterKind`. */
  kind?: number;
  x: number;
  y: number;
}
export function createFighter(options: FighterOptions): RoleOptions {
  const { id, camp, kind = FighterKind.swordsman, x, y } = options;
  const shoots = kind === FighterKind.archer;
  const burns = kind === FighterKind.mage;
  const timelinePath = shoots ? 'bow.json' : 'blade.json';
  const skills: RoleOptions['skills'] = [
    { skillId: 10 + kind, timelinePath },
    { skillId: 20, skillType: SkillType.houseAttack, timelinePath },
  ];
  if (burns)
    skills.push({ skillId: 30, skillType: SkillType.ability, skillCD: 4000, timelinePath: 'burn.json' });
  return {
    id,
    camp,
    job: 1 + kind,
    ai: AIType.walking,
    x,
    y,
    bornTime: 300,
    skills,
    props: {
      [Attr.hp]: 800,
      [Attr.addCrit]: 1500,
      [Attr.addDodge]: 500,
      [Attr.findRange]: 500,
      [Attr.atkRange]: shoots ? 220 : 60,
    },
    define: { lockRange: 150 },
  };
}

const FIGHTERS_PER_ROW = 15;
/** Creates two equal armies, in rows in front of their houses. */
export function createArmies(count: number): RoleOptions[] {
  const roles = [createHouse(1, PLAYER_CAMP), createHouse(-1, ENEMY_CAMP)];
  for (const camp of CAMPS) {
    for (let i = 0; i < count; i++) {
      const id = (10 + i) * (camp === PLAYER_CAMP ? 1 : -1);
      const row = Math.floor(i / FIGHTERS_PER_ROW);
      const x = 30 + (i % FIGHTERS_PER_ROW) * 37;
      const y = camp === PLAYER_CAMP ? 800 - row * 30 : 118 + row * 30;
      // The three kinds take turns.
      roles.push(createFighter({ id, camp, kind: i % 3, x, y }));
    }
  }
  return roles;
}
