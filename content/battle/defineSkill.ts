// Creates skills: a row of the skill table and a script.

import type { SkillScript } from '../../src/battle/core/timeline/timelinePlayer';
import { SkillType } from '../../src/battle/define/info/roleRecord';
import type { Career } from '../../src/data/careers';
import type { SkillRow } from '../../src/data/rows';
import type { BattleSound } from '../sounds/effects';
import {
  addTargetSelection,
  BUSY_UNTIL_VAR,
  forEachTarget,
  type ProjectileOptions,
  play,
  playSoundOf,
  retarget,
  self,
  shoot,
  storeTarget,
  type TargetSelector,
  target,
} from './actions';
import { evaluate, noop, ScriptBuilder, type Step, sequence, waitAnimTime } from './script';

interface SkillTexts {
  name: string;
  /** "{0}" is replaced by the first parameter, which grows with the skill's level. */
  description: string;
  /** Emoji on the skill's icon. */
  icon: string;
}
interface SkillSettings {
  cooldownMs: number;
  /** Delay before the first use. */
  firstUseDelayMs?: number;
  /** By default, the skill has the range of the role. */
  range?: number;
  /** Values for `param`, `power` and the placeholders of the text. */
  params?: number[];
}
interface SkillAnimation {
  anim: string;
  /** Parts of the animation before and after the hit. */
  windUpMs: number;
  recoveryMs?: number;
  /** Replaces the sound of the animation. */
  sound?: BattleSound;
}
/** Additional conditions. By default, the skill is used as soon as the role's target is within range. */
interface SkillCondition {
  /** Requires one of these targets, and aims at the first one. */
  requiredTarget?: TargetSelector;
  /** Requires that one of these roles has less than 85 % of its health. */
  requiredInjuredTarget?: TargetSelector;
}
/** Row of the skill table and script, created from a `SkillDefinition`. */
export interface Skill {
  row: SkillRow;
  script: SkillScript;
  /** Emoji on the skill's icon. Basic attacks have no icon. */
  icon?: string;
}

export const scriptPath = (id: number): string => `res/battle/skill/${id}.json`;

/** Condition: no other skill of the role is playing its animation. */
const NOT_BUSY = `util.getRoleShareVar(${BUSY_UNTIL_VAR})<=util.time()`;

/**
 * Script of a skill with an animation. Roles can't start it while they are busy with another skill. The names of the
 * procedures and flags are those of `TimelineBasedSkillTrigger` and `TimelineBasedSkillEffect`.
 */
function createScript(
  {
    cooldownMs,
    anim,
    windUpMs,
    recoveryMs = 200,
    sound,
    requiredTarget,
    requiredInjuredTarget,
  }: SkillSettings & SkillAnimation & SkillCondition,
  steps: Step,
  initialSteps = noop,
): SkillScript {
  if (cooldownMs < windUpMs + recoveryMs)
    throw new Error(`the cooldown is ${cooldownMs} ms, but the animation takes ${windUpMs + recoveryMs} ms`);
  const builder = new ScriptBuilder();
  builder.roots.push(...builder.createNodes(initialSteps));
  if (requiredTarget) addTargetSelection(builder, requiredTarget, '_skillAttackRange_');
  builder.addProcedure(
    '_skillTriggerFunc_',
    requiredInjuredTarget
      ? forEachTarget({ ...requiredInjuredTarget, limit: 1, prefer: 'lowestHealth' }, (ally) =>
          evaluate(`_skill_trigger_flag_=${NOT_BUSY}&&${ally}.getInfo().hp<0.85*${ally}.getInfo().maxHp`),
        )
      : evaluate(`_skill_trigger_flag_=${NOT_BUSY}&&util.checkCanUseSkill()`),
  );
  builder.addProcedure(
    '_skillEffectFunc_',
    evaluate(`util.setRoleShareVar(${BUSY_UNTIL_VAR},util.time()+${windUpMs + recoveryMs})`),
    storeTarget,
    requiredTarget ? retarget(requiredTarget) : noop,
    evaluate(`util.dirTarget(${target})`),
    play(anim),
    waitAnimTime(windUpMs),
    playSoundOf(anim, sound),
    steps,
    waitAnimTime(recoveryMs),
    evaluate('_skill_finish_flag_=true'),
  );
  return toSkillScript(builder);
}
/** `gameType` 5 marks scripts for battles. */
const toSkillScript = ({ roots }: ScriptBuilder): SkillScript =>
  ({ fileType: 'timelineConfig', gameType: 5, data: { actionData: roots } }) as SkillScript;

/** Values of `activeSkill`. */
const ACTIVE_SKILL = 1;
const PASSIVE_SKILL = 2;
/** Returns the row of the skill table. */
const rowOf = (
  id: number,
  type: number,
  definition: Omit<SkillTexts, 'icon'> & SkillSettings,
  columns: Partial<SkillRow> = {},
): SkillRow => {
  const { cooldownMs, firstUseDelayMs = 0, range = 0, params = [] } = definition;
  return {
    id,
    name: definition.name,
    describe: definition.description,
    icon: String(id),
    activeSkill: ACTIVE_SKILL,
    skillType: type,
    skillCD: cooldownMs,
    preloadTime: firstUseDelayMs,
    attackRange: range,
    skillParams: params.join('#'),
    timelinePath: scriptPath(id),
    ...columns,
  };
};

/** Skill with an animation. */
interface SkillDefinition extends SkillTexts, SkillSettings, SkillAnimation, SkillCondition {}

/** Basic attacks have no icon. */
type AttackDefinition = Omit<SkillDefinition, 'icon'>;
/** Returns the basic attack of a role, and its variant against houses. */
export const attack = (id: number, definition: AttackDefinition, ...steps: Step[]): Skill[] =>
  attackOf(id, definition, sequence(...steps));
/** Basic attack that can't hit houses, for battle cards and the houses themselves. */
export const attackExceptHouses = (id: number, definition: AttackDefinition, ...steps: Step[]): Skill =>
  attack(id, definition, ...steps)[0];
/**
 * Basic attack with projectiles. Against houses, they fly through all roles in between, which would stop them
 * otherwise.
 */
export const rangedAttack = (
  id: number,
  definition: AttackDefinition,
  shot: ProjectileOptions,
  houseOverrides: Partial<ProjectileOptions> = {},
): Skill[] =>
  attackOf(
    id,
    definition,
    shoot(shot),
    shoot({ ...shot, pierceCount: -1, onHit: undefined, ...houseOverrides }),
  );

const ATTACK_PARAMS_VAR = `${self},"attack"`;
/**
 * Cards change the parameters of the basic attack only. It shares them with the attack on houses, which reads them
 * whenever it is used.
 */
const shareAttackParams = evaluate(`util.setRoleShareVar(${ATTACK_PARAMS_VAR},_skillParam_)`);
const readAttackParams = sequence(
  evaluate(`_skillParam_=util.getRoleShareVar(${ATTACK_PARAMS_VAR})||_skillParam_`),
  // "a" is a modifier in basis points. An attack speed of 200 % halves the cooldown: -5000.
  evaluate('util.changeSkillCD("a",1000000/_sourceRoleInfo_.atkSpeed-10000)'),
);

/** Creates a basic attack on roles, and with the next ID its version for attacks on houses. */
function attackOf(id: number, definition: AttackDefinition, hitStep: Step, houseStep = hitStep): Skill[] {
  const houseDefinition = { ...definition, name: `${definition.name}·攻城` };
  return [
    {
      row: rowOf(id, SkillType.basicAttack, definition),
      script: createScript(definition, hitStep, shareAttackParams),
    },
    {
      row: rowOf(id + 1, SkillType.houseAttack, houseDefinition),
      script: createScript(definition, sequence(readAttackParams, houseStep)),
    },
  ];
}
const defineSkill =
  (type: number) =>
  (id: number, definition: SkillDefinition, ...steps: Step[]): Skill => ({
    row: rowOf(id, type, definition),
    script: createScript(definition, sequence(...steps)),
    icon: definition.icon,
  });
/** Skill with a cooldown that a role uses automatically. */
export const activeSkill = defineSkill(SkillType.ability);
/** Strongest skill of a hero or a boss. */
export const ultimateSkill = defineSkill(SkillType.ultimate);

/** Skill without an animation, which starts when the role enters the battle. */
export function passiveSkill(
  id: number,
  /**
   * If one hero has a skill with `sharedWithCareer`, all heroes of that career get it. Other skills only apply to heroes
   * that have them.
   */
  definition: SkillTexts & { params?: number[]; sharedWithCareer?: Career },
  ...steps: Step[]
): Skill {
  const builder = new ScriptBuilder();
  const roots = steps.flatMap((step) => builder.createNodes(step));
  builder.roots.push(...roots);
  return {
    row: rowOf(
      id,
      SkillType.ability,
      { ...definition, cooldownMs: 0 },
      {
        activeSkill: PASSIVE_SKILL,
        ...(definition.sharedWithCareer && { isShared: 1, job: String(definition.sharedWithCareer) }),
      },
    ),
    script: toSkillScript(builder),
    icon: definition.icon,
  };
}

/** Values of `releaseType`: the player drags the tactic to a position, or only taps its button. */
const AIMED_TACTIC = 1;
const IMMEDIATE_TACTIC = 2;
const TACTIC_LEVELS = 10;
const defineTactic =
  (releaseColumns: Partial<SkillRow>) =>
  (id: number, definition: SkillTexts & SkillSettings, ...steps: Step[]): Skill => {
    const builder = new ScriptBuilder();
    builder.addProcedure('_skillEffectFunc_', play('cast'), ...steps, evaluate('_skill_finish_flag_=true'));
    return {
      // The leader's tactics have the same type as heroes' ultimate skills.
      row: rowOf(id, SkillType.ultimate, definition, {
        skillEffectRes: `skillname#${id}`, // Shows the name on a banner.
        ...releaseColumns,
      }),
      script: toSkillScript(builder),
      icon: definition.icon,
    };
  };

/** Tactic that starts as soon as its button is tapped. */
export const tactic = defineTactic({ releaseType: IMMEDIATE_TACTIC });

/** Tactic that the player drags to a position. `aimRadius` is the radius of the target area. */
export const aimedTactic = (
  id: number,
  definition: SkillTexts & SkillSettings & { aimRadius: number },
  createStep: (position: string, aimRadius: number) => Step,
): Skill => {
  const { aimRadius } = definition;
  // Diameter of the area for each level of the tactic.
  const releaseRange = Array(TACTIC_LEVELS)
    .fill(2 * aimRadius)
    .join('#');
  return defineTactic({ releaseType: AIMED_TACTIC, releaseRange })(
    id,
    definition,
    // The battle stores the chosen position in this variable of the script.
    createStep('_skillUseParam_.pos', aimRadius),
  );
};
