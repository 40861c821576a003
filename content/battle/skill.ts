// Creates skills: a row of the skill table and a script.

import type { TimelineConfig } from '../../src/battle/core/timeline/timelinePlayer';
import { SkillType } from '../../src/battle/define/info/roleRecord';
import type { SkillBaseRow } from '../../src/data/rows';
import {
  aimAt,
  BUSY_UNTIL_VAR,
  forEachTarget,
  play,
  type Shot,
  selectionTag,
  self,
  shoot,
  soundOf,
  type TargetChoice,
  takeAim,
} from './actions';
import { chain, noop, run, ScriptDraft, type Step, waitAnimTime } from './script';

export interface SkillTexts {
  name: string;
  /** "{0}" is replaced by the first parameter, which grows with the skill's level. */
  des: string;
  /** Emoji on the skill's icon. */
  icon: string;
}
interface Timing {
  /** Cooldown in ms. */
  cd: number;
  /** Delay in ms before the first use. */
  firstUseDelay?: number;
  /** By default, the skill has the range of the role. */
  range?: number;
  /** Values for `param`, `power` and the placeholders of the text. */
  params?: number[];
}
interface Movement {
  anim: string;
  /** Time in ms before the hit. `recovery` is the time after it. */
  windUp: number;
  recovery?: number;
}
/** When the skill is used. By default, as soon as the role's target is within range. */
interface SkillCondition {
  /** Requires one of these targets, and aims at the first one. */
  needs?: TargetChoice;
  /** Requires that one of these roles has less than 85 % of its health. */
  heals?: TargetChoice;
}
export interface SkillDesign {
  row: SkillBaseRow;
  script: TimelineConfig;
  /** Emoji on the skill's icon. Basic attacks have no icon. */
  icon?: string;
}

export const scriptPath = (id: number): string => `res/battle/skill/${id}.json`;

const NOT_BUSY = `util.getRoleShareVar(${BUSY_UNTIL_VAR})<=util.time()`;

/** Script of a skill with an animation. Roles can't start it while they are busy with another skill. */
function createScript(
  { cd, anim, windUp, recovery = 200, needs, heals }: Timing & Movement & SkillCondition,
  steps: Step,
  initialSteps = noop,
): TimelineConfig {
  if (cd < windUp + recovery)
    throw new Error(`the cooldown is ${cd} ms, but the animation takes ${windUp + recovery} ms`);
  const draft = new ScriptDraft();
  draft.roots.push(...initialSteps([], draft));
  if (needs) selectionTag(draft, needs, '_skillAttackRange_');
  draft.procedure(
    '_skillTriggerFunc_',
    heals
      ? forEachTarget({ ...heals, limit: 1, prefer: 'hurt' }, (ally) =>
          run(`_skill_trigger_flag_=${NOT_BUSY}&&${ally}.getInfo().hp<0.85*${ally}.getInfo().maxHp`),
        )
      : run(`_skill_trigger_flag_=${NOT_BUSY}&&util.checkCanUseSkill()`),
  );
  draft.procedure(
    '_skillEffectFunc_',
    run(`util.setRoleShareVar(${BUSY_UNTIL_VAR},util.time()+${windUp + recovery})`),
    takeAim,
    needs ? aimAt(needs) : noop,
    run('util.dirTarget(aim)'),
    play(anim),
    waitAnimTime(windUp),
    soundOf(anim),
    steps,
    waitAnimTime(recovery),
    run('_skill_finish_flag_=true'),
  );
  return configOf(draft);
}
const configOf = ({ roots }: ScriptDraft): TimelineConfig =>
  ({ fileType: 'timelineConfig', gameType: 5, data: { actionData: roots } }) as TimelineConfig;

const rowOf = (
  id: number,
  type: number,
  texts: Omit<SkillTexts, 'icon'>,
  timing: Timing,
  columns: Partial<SkillBaseRow> = {},
): SkillBaseRow => {
  const { cd, firstUseDelay = 0, range = 0, params = [] } = timing;
  return {
    id,
    name: texts.name,
    describe: texts.des,
    icon: String(id),
    activeSkill: 1,
    skillType: type,
    skillCD: cd,
    preloadTime: firstUseDelay,
    attackRange: range,
    skillParams: params.join('#'),
    timelinePath: scriptPath(id),
    ...columns,
  };
};

interface Design extends SkillTexts, Timing, Movement, SkillCondition {}

type Attack = Omit<Design, 'icon'>;
/** Basic attack of a role, and its variant against houses. */
export const attack = (id: number, design: Attack, ...steps: Step[]): SkillDesign[] =>
  attackOf(id, design, chain(...steps));
/** Basic attack without a variant against houses, for battle cards and the houses themselves. */
export const normalAttack = (id: number, design: Attack, ...steps: Step[]): SkillDesign =>
  attack(id, design, ...steps)[0];
/**
 * Basic attack with projectiles. Against houses, they fly through all roles in between, which would stop them
 * otherwise.
 */
export const rangedAttack = (
  id: number,
  design: Attack,
  bullet: Shot,
  siege: Partial<Shot> = {},
): SkillDesign[] =>
  attackOf(id, design, shoot(bullet), shoot({ ...bullet, pierceCount: -1, onHit: undefined, ...siege }));

const ATTACK_PARAMS_VAR = `${self},"attack"`;
/**
 * Cards and the attack speed only change the normal attack. The attack on houses copies both changes at every
 * use.
 */
const shareAttackParams = run(`util.setRoleShareVar(${ATTACK_PARAMS_VAR},_skillParam_)`);
const readAttackParams = chain(
  run(`_skillParam_=util.getRoleShareVar(${ATTACK_PARAMS_VAR})||_skillParam_`),
  run('util.changeSkillCD("a",1000000/_sourceRoleInfo_.atkSpeed-10000)'),
);

/** Creates a normal attack on roles, and with the next ID its version for attacks on houses. */
function attackOf(id: number, design: Attack, hitStep: Step, siege = hitStep): SkillDesign[] {
  const siegeDesign = { ...design, name: `${design.name}·攻城` };
  return [
    {
      row: rowOf(id, SkillType.normal, design, design),
      script: createScript(design, hitStep, shareAttackParams),
    },
    {
      row: rowOf(id + 1, SkillType.house, siegeDesign, design),
      script: createScript(design, chain(readAttackParams, siege)),
    },
  ];
}
const defineSkill =
  (type: number) =>
  (id: number, design: Design, ...steps: Step[]): SkillDesign => ({
    row: rowOf(id, type, design, design),
    script: createScript(design, chain(...steps)),
    icon: design.icon,
  });
export const smallSkill = defineSkill(SkillType.small);
export const bigSkill = defineSkill(SkillType.big);

/** Skill without an animation, which starts when the role enters the battle. */
export function passive(
  id: number,
  /** All heroes of the career `sharedWith` get the skill. */
  design: SkillTexts & { params?: number[]; sharedWith?: string },
  ...steps: Step[]
): SkillDesign {
  const draft = new ScriptDraft();
  const roots = steps.flatMap((step) => step([], draft));
  draft.roots.push(...roots);
  return {
    row: rowOf(
      id,
      SkillType.small,
      design,
      { cd: 0, params: design.params },
      {
        activeSkill: 2,
        ...(design.sharedWith && { isShared: 1, job: design.sharedWith }),
      },
    ),
    script: configOf(draft),
    icon: design.icon,
  };
}

/** Values of `releaseType`. */
const AIMED_TACTIC = 1;
const IMMEDIATE_TACTIC = 2;
const TACTIC_LEVELS = 10;
const defineTactic =
  (releaseColumns: Partial<SkillBaseRow>) =>
  (id: number, design: SkillTexts & Timing, ...steps: Step[]): SkillDesign => {
    const draft = new ScriptDraft();
    draft.procedure('_skillEffectFunc_', play('cast'), ...steps, run('_skill_finish_flag_=true'));
    return {
      row: rowOf(id, SkillType.big, design, design, releaseColumns),
      script: configOf(draft),
      icon: design.icon,
    };
  };

/** Tactic that starts as soon as its button is tapped. */
export const tactic = defineTactic({ releaseType: IMMEDIATE_TACTIC });

/** Tactic that the player drags to a position. `aimRadius` is the radius of the target area. */
export const aimedTactic = (
  id: number,
  design: SkillTexts & Timing & { aimRadius: number },
  steps: (position: string, aimRadius: number) => Step,
): SkillDesign => {
  const { aimRadius } = design;
  const releaseRange = Array(TACTIC_LEVELS)
    .fill(2 * aimRadius)
    .join('#');
  return defineTactic({ releaseType: AIMED_TACTIC, releaseRange })(
    id,
    design,
    steps('_skillUseParam_.pos', aimRadius),
  );
};
