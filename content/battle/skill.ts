// Creates skills: a row of the skill table and a script.

import type { TimelineConfig } from '../../src/battle/core/timeline/timelinePlayer';
import { SkillType } from '../../src/battle/define/info/roleRecord';
import type { SkillRow } from '../../src/data/rows';
import {
  BUSY_UNTIL_VAR,
  forEachTarget,
  play,
  retarget,
  type Shot,
  selectionTag,
  self,
  shoot,
  soundOf,
  storeTarget,
  type TargetChoice,
} from './actions';
import { chain, noop, run, ScriptDraft, type Step, waitAnimTime } from './script';

export interface SkillTexts {
  name: string;
  /** "{0}" is replaced by the first parameter, which grows with the skill's level. */
  description: string;
  /** Emoji on the skill's icon. */
  icon: string;
}
interface Usage {
  cooldownMs: number;
  /** Delay before the first use. */
  firstUseDelayMs?: number;
  /** By default, the skill has the range of the role. */
  range?: number;
  /** Values for `param`, `power` and the placeholders of the text. */
  params?: number[];
}
interface Movement {
  anim: string;
  /** Parts of the animation before and after the hit. */
  windUpMs: number;
  recoveryMs?: number;
}
/** Additional conditions. By default, the skill is used as soon as the role's target is within range. */
interface SkillCondition {
  /** Requires one of these targets, and aims at the first one. */
  requiredTarget?: TargetChoice;
  /** Requires that one of these roles has less than 85 % of its health. */
  requiredInjuredTarget?: TargetChoice;
}
/** Row of the skill table and script, created from a `Design`. */
export interface BuiltSkill {
  row: SkillRow;
  script: TimelineConfig;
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
    requiredTarget,
    requiredInjuredTarget,
  }: Usage & Movement & SkillCondition,
  steps: Step,
  initialSteps = noop,
): TimelineConfig {
  if (cooldownMs < windUpMs + recoveryMs)
    throw new Error(`the cooldown is ${cooldownMs} ms, but the animation takes ${windUpMs + recoveryMs} ms`);
  const draft = new ScriptDraft();
  draft.roots.push(...initialSteps(/* nextNodes */ [], draft));
  if (requiredTarget) selectionTag(draft, requiredTarget, '_skillAttackRange_');
  draft.addProcedure(
    '_skillTriggerFunc_',
    requiredInjuredTarget
      ? forEachTarget({ ...requiredInjuredTarget, limit: 1, prefer: 'hurt' }, (ally) =>
          run(`_skill_trigger_flag_=${NOT_BUSY}&&${ally}.getInfo().hp<0.85*${ally}.getInfo().maxHp`),
        )
      : run(`_skill_trigger_flag_=${NOT_BUSY}&&util.checkCanUseSkill()`),
  );
  draft.addProcedure(
    '_skillEffectFunc_',
    run(`util.setRoleShareVar(${BUSY_UNTIL_VAR},util.time()+${windUpMs + recoveryMs})`),
    storeTarget,
    requiredTarget ? retarget(requiredTarget) : noop,
    run('util.dirTarget(aim)'),
    play(anim),
    waitAnimTime(windUpMs),
    soundOf(anim),
    steps,
    waitAnimTime(recoveryMs),
    run('_skill_finish_flag_=true'),
  );
  return configOf(draft);
}
const configOf = ({ roots }: ScriptDraft): TimelineConfig =>
  ({ fileType: 'timelineConfig', gameType: 5, data: { actionData: roots } }) as TimelineConfig;

/** Values of `activeSkill`. */
const ACTIVE_SKILL = 1;
const PASSIVE_SKILL = 2;
/** Returns the row of the skill table. */
const rowOf = (
  id: number,
  type: number,
  design: Omit<SkillTexts, 'icon'> & Usage,
  columns: Partial<SkillRow> = {},
): SkillRow => {
  const { cooldownMs, firstUseDelayMs = 0, range = 0, params = [] } = design;
  return {
    id,
    name: design.name,
    describe: design.description,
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

/** Design of a skill with an animation. */
interface Design extends SkillTexts, Usage, Movement, SkillCondition {}

/** Basic attacks have no icon. */
type Attack = Omit<Design, 'icon'>;
/** Basic attack of a role, and its variant against houses. */
export const attack = (id: number, design: Attack, ...steps: Step[]): BuiltSkill[] =>
  attackOf(id, design, chain(...steps));
/** Basic attack without a variant against houses, for battle cards and the houses themselves. */
export const normalAttack = (id: number, design: Attack, ...steps: Step[]): BuiltSkill =>
  attack(id, design, ...steps)[0];
/**
 * Basic attack with projectiles. Against houses, they fly through all roles in between, which would stop them
 * otherwise.
 */
export const rangedAttack = (
  id: number,
  design: Attack,
  shot: Shot,
  houseChanges: Partial<Shot> = {},
): BuiltSkill[] =>
  attackOf(id, design, shoot(shot), shoot({ ...shot, pierceCount: -1, onHit: undefined, ...houseChanges }));

const ATTACK_PARAMS_VAR = `${self},"attack"`;
/**
 * Cards change the parameters of the normal attack only. It shares them with the attack on houses, which reads them
 * whenever it is used.
 */
const shareAttackParams = run(`util.setRoleShareVar(${ATTACK_PARAMS_VAR},_skillParam_)`);
const readAttackParams = chain(
  run(`_skillParam_=util.getRoleShareVar(${ATTACK_PARAMS_VAR})||_skillParam_`),
  // The attack speed is a percentage, and the change of the cooldown is in basis points: 200 % results in -5000.
  run('util.changeSkillCD("a",1000000/_sourceRoleInfo_.atkSpeed-10000)'),
);

/** Creates a normal attack on roles, and with the next ID its version for attacks on houses. */
function attackOf(id: number, design: Attack, hitStep: Step, houseStep = hitStep): BuiltSkill[] {
  const houseDesign = { ...design, name: `${design.name}·攻城` };
  return [
    {
      row: rowOf(id, SkillType.normal, design),
      script: createScript(design, hitStep, shareAttackParams),
    },
    {
      row: rowOf(id + 1, SkillType.house, houseDesign),
      script: createScript(design, chain(readAttackParams, houseStep)),
    },
  ];
}
const defineSkill =
  (type: number) =>
  (id: number, design: Design, ...steps: Step[]): BuiltSkill => ({
    row: rowOf(id, type, design),
    script: createScript(design, chain(...steps)),
    icon: design.icon,
  });
/** Ordinary skill of a role. */
export const smallSkill = defineSkill(SkillType.small);
/** Strongest skill of a hero or a boss. */
export const ultimateSkill = defineSkill(SkillType.ultimate);

/** Skill without an animation, which starts when the role enters the battle. */
export function passive(
  id: number,
  /** All heroes of the career `sharedWithCareer` get the skill. */
  design: SkillTexts & { params?: number[]; sharedWithCareer?: string },
  ...steps: Step[]
): BuiltSkill {
  const draft = new ScriptDraft();
  const roots = steps.flatMap((step) => step(/* nextNodes */ [], draft));
  draft.roots.push(...roots);
  return {
    row: rowOf(
      id,
      SkillType.small,
      { ...design, cooldownMs: 0 },
      {
        activeSkill: PASSIVE_SKILL,
        ...(design.sharedWithCareer && { isShared: 1, job: design.sharedWithCareer }),
      },
    ),
    script: configOf(draft),
    icon: design.icon,
  };
}

/** Values of `releaseType`: the player drags the tactic to a position, or only taps its button. */
const AIMED_TACTIC = 1;
const IMMEDIATE_TACTIC = 2;
const TACTIC_LEVELS = 10;
const defineTactic =
  (releaseColumns: Partial<SkillRow>) =>
  (id: number, design: SkillTexts & Usage, ...steps: Step[]): BuiltSkill => {
    const draft = new ScriptDraft();
    draft.addProcedure('_skillEffectFunc_', play('cast'), ...steps, run('_skill_finish_flag_=true'));
    return {
      row: rowOf(id, SkillType.ultimate, design, releaseColumns),
      script: configOf(draft),
      icon: design.icon,
    };
  };

/** Tactic that starts as soon as its button is tapped. */
export const tactic = defineTactic({ releaseType: IMMEDIATE_TACTIC });

/** Tactic that the player drags to a position. `aimRadius` is the radius of the target area. */
export const aimedTactic = (
  id: number,
  design: SkillTexts & Usage & { aimRadius: number },
  createStep: (position: string, aimRadius: number) => Step,
): BuiltSkill => {
  const { aimRadius } = design;
  // Diameter of the area for each level of the tactic.
  const releaseRange = Array(TACTIC_LEVELS)
    .fill(2 * aimRadius)
    .join('#');
  return defineTactic({ releaseType: AIMED_TACTIC, releaseRange })(
    id,
    design,
    // The battle stores the chosen position in this variable of the script.
    createStep('_skillUseParam_.pos', aimRadius),
  );
};
