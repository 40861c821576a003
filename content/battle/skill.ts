// A skill as its author describes it, and what the game needs of it: a row of the skill table and a script.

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
import { chain, noop, run, ScriptDraft, type Step, windUp } from './script';

export interface SkillTexts {
  name: string;
  /** "{0}" stands for the first parameter, which grows with the skill's level. */
  des: string;
  /** Colour icon in its picture. */
  icon: string;
}
interface Timing {
  /** ms between two uses. */
  cd: number;
  /** ms until the first one. */
  first?: number;
  /** How far the skill reaches. Without it: as far as the fighter. */
  range?: number;
  params?: number[];
}
interface Movement {
  anim: string;
  /** ms until the blow, and after it. */
  wind: number;
  rest?: number;
}
/** When the skill is used. By default: as soon as the fighter's target is within reach. */
interface SkillCondition {
  /** Used as soon as one of these is there, on the first of them. */
  needs?: TargetChoice;
  /** Used as soon as one of these is hurt. */
  heals?: TargetChoice;
}
export interface SkillDesign {
  row: SkillBaseRow;
  script: TimelineConfig;
  /** Colour icon in its picture; ordinary blows have none. */
  icon?: string;
}

export const scriptPath = (id: number): string => `res/battle/skill/${id}.json`;

const NOT_BUSY = `util.getRoleShareVar(${BUSY_UNTIL_VAR})<=util.time()`;

/** One skill at a time: who is in the middle of one doesn't start the next. */
function active(
  { cd, anim, wind, rest = 200, needs, heals }: Timing & Movement & SkillCondition,
  steps: Step,
  atFirst = noop,
): TimelineConfig {
  if (cd < wind + rest)
    throw new Error(`${cd} ms between two uses, but the movement takes ${wind + rest} ms`);
  const draft = new ScriptDraft();
  draft.roots.push(...atFirst([], draft));
  if (needs) selectionTag(draft, needs, '_skillAttackRange_');
  draft.procedure(
    '_skillTriggerFunc_',
    heals
      ? forEachTarget({ ...heals, most: 1, prefer: 'hurt' }, (one) =>
          run(`_skill_trigger_flag_=${NOT_BUSY}&&${one}.getInfo().hp<0.85*${one}.getInfo().maxHp`),
        )
      : run(`_skill_trigger_flag_=${NOT_BUSY}&&util.checkCanUseSkill()`),
  );
  draft.procedure(
    '_skillEffectFunc_',
    run(`util.setRoleShareVar(${BUSY_UNTIL_VAR},util.time()+${wind + rest})`),
    takeAim,
    needs ? aimAt(needs) : noop,
    run('util.dirTarget(aim)'),
    play(anim),
    windUp(wind),
    soundOf(anim),
    steps,
    windUp(rest),
    run('_skill_finish_flag_=true'),
  );
  return configOf(draft);
}
const configOf = ({ roots }: ScriptDraft): TimelineConfig =>
  ({ fileType: 'timelineConfig', gameType: 5, data: { actionData: roots } }) as TimelineConfig;

const rowOf = (
  id: number,
  type: number,
  words: Omit<SkillTexts, 'icon'>,
  timing: Timing,
  more: Partial<SkillBaseRow> = {},
): SkillBaseRow => {
  const { cd, first = 0, range = 0, params = [] } = timing;
  return {
    id,
    name: words.name,
    describe: words.des,
    icon: String(id),
    activeSkill: 1,
    skillType: type,
    skillCD: cd,
    preloadTime: first,
    attackRange: range,
    skillParams: params.join('#'),
    timelinePath: scriptPath(id),
    ...more,
  };
};

interface Design extends SkillTexts, Timing, Movement, SkillCondition {}

type Attack = Omit<Design, 'icon'>;
/** The blow that a fighter repeats all battle long, and the one against houses. */
export const attack = (id: number, design: Attack, ...steps: Step[]): SkillDesign[] =>
  attackOf(id, design, chain(...steps));
/**
 * The same for fighters who shoot. Against a house they shoot over the heads of everybody: whoever stands in between
 * would stop it.
 */
export const rangedAttack = (
  id: number,
  design: Attack,
  bullet: Shot,
  siege: Partial<Shot> = {},
): SkillDesign[] =>
  attackOf(id, design, shoot(bullet), shoot({ ...bullet, pierce: -1, onHit: undefined, ...siege }));

const ATTACK = `${self},"attack"`;
/**
 * Cards change only the ordinary attack, and only that one follows the fighter's speed. The attack on houses takes both
 * over from it with every blow.
 */
const shareAttackParams = run(`util.setRoleShareVar(${ATTACK},_skillParam_)`);
const readAttackParams = chain(
  run(`_skillParam_=util.getRoleShareVar(${ATTACK})||_skillParam_`),
  run('util.changeSkillCD("a",1000000/_sourceRoleInfo_.atkSpeed-10000)'),
);

function attackOf(id: number, design: Attack, blow: Step, siege = blow): SkillDesign[] {
  const ofSiege = { ...design, name: `${design.name}·攻城` };
  return [
    { row: rowOf(id, SkillType.normal, design, design), script: active(design, blow, shareAttackParams) },
    {
      row: rowOf(id + 1, SkillType.house, ofSiege, design),
      script: active(design, chain(readAttackParams, siege)),
    },
  ];
}
const activeSkill =
  (type: number) =>
  (id: number, design: Design, ...steps: Step[]): SkillDesign => ({
    row: rowOf(id, type, design, design),
    script: active(design, chain(...steps)),
    icon: design.icon,
  });
export const smallSkill = activeSkill(SkillType.small);
export const bigSkill = activeSkill(SkillType.big);

/** Works by itself from the moment when the fighter enters. */
export function passive(
  id: number,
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

const AIMED = 1;
const IMMEDIATE = 2;
const TACTIC_LEVELS = 10;
const leaderSkill =
  (release: Partial<SkillBaseRow>) =>
  (id: number, design: SkillTexts & Timing, ...steps: Step[]): SkillDesign => {
    const draft = new ScriptDraft();
    draft.procedure('_skillEffectFunc_', play('cast'), ...steps, run('_skill_finish_flag_=true'));
    return {
      row: rowOf(id, SkillType.big, design, design, release),
      script: configOf(draft),
      icon: design.icon,
    };
  };

/** A tactic of the player without a place: it starts when its button is pressed. */
export const tactic = leaderSkill({ releaseType: IMMEDIATE });

/** A tactic that the player drags to a place. `circle` is the radius that its aim shows; the steps get both. */
export const aimedTactic = (
  id: number,
  design: SkillTexts & Timing & { circle: number },
  steps: (there: string, circle: number) => Step,
): SkillDesign => {
  const { circle } = design;
  const releaseRange = Array(TACTIC_LEVELS)
    .fill(2 * circle)
    .join('#');
  return leaderSkill({ releaseType: AIMED, releaseRange })(id, design, steps('_skillUseParam_.pos', circle));
};
