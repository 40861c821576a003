// Plays small battles around one skill, and returns everything that happens in them.

import { setErrorSink } from '../../base/report';
import { Attr } from '../../data/props';
import type { ScriptNode } from '../core/timeline/actionBase';
import { TimelineUtilFunc } from '../core/timeline/utilFunc';
import type { ScriptActions } from '../define/actions';
import { setAvatarBackend } from '../define/avatar/avatarProxyFactory';
import { ENEMY_CAMP } from '../define/camps';
import { AIType, SpecialJob } from '../define/info/roleRecord';
import { addScript, type RoleOptions, TestBattle, testView } from './testBattle';
import { BattleTranscript } from './transcript';

// Nodes of scripts.
export const action = <T extends keyof ScriptActions>(
  actionType: T,
  actionData: ScriptActions[T],
  ...nextActions: ScriptNode[]
): ScriptNode => ({ actionType, actionData, nextActions });
export const evaluate = (expression: string): ScriptNode => action('evalExpression', { expression });
export const pause = (ms: number, ...next: ScriptNode[]): ScriptNode =>
  action('delayFixTime', { expression: String(ms) }, ...next);
export const procedure = (tag: string, ...nextActions: ScriptNode[]): ScriptNode => ({
  ...action('procedure', {}, ...nextActions),
  tag,
});
export const role = (id: number): string => `util.getRoleById(${id})`;

/** Transcript of the current battle. Set by `playBattle`. */
let transcript: BattleTranscript;
TimelineUtilFunc.registerFunc('note', (name, ...values) => transcript.write(name, ...values));
/** Writes values of the script to the transcript. */
export const recordValues = (name: string, ...values: string[]): ScriptNode =>
  evaluate(`util.note(${[`"${name}"`, ...values].join()})`);

const SCRIPT = 'skill.json';
/** Its values differ from those of the others, and mostly lead to damage with decimals. */
const HERO: RoleOptions = {
  id: 1,
  x: 300,
  y: 500,
  props: {
    [Attr.atk]: 93,
    [Attr.def]: 13,
    [Attr.hp]: 1210,
    [Attr.maxHp]: 1370,
    [Attr.fireAdd]: 1000,
    [Attr.fireAtkAdd]: 2000,
    [Attr.addCrit]: 1000,
  },
  // Scripts read the parameters as `_skillParam_[0]` and `_skillParam_[1]`.
  skills: [{ skillId: 7, timelinePath: SCRIPT, skillCD: 60_000, skillParams: '3#5' }],
  hero: { id: 11, defineId: 501, quality: 1, level: 1, star: 1, dispatchTime: 0, dispatchNum: 1 },
};
const house: Partial<RoleOptions> = { job: SpecialJob.house, props: { [Attr.hp]: 5000 } };
const ALLIES: RoleOptions[] = [
  { id: 2, x: 260, y: 520, job: 2, props: { [Attr.hp]: 400, [Attr.maxHp]: 1000 } },
  { id: 3, x: 293, y: 880, ...house },
];
/** Enemy -1 is exactly at the hero's range, and -4 walks and dodges most attacks. */
const ENEMIES = [
  { id: -1, x: 300, y: 400, define: { monsterId: 9 }, props: { [Attr.def]: 7, [Attr.fireReduce]: 500 } },
  { id: -2, x: 370, y: 380, job: 3, props: { [Attr.atk]: 50, [Attr.hp]: 600, [Attr.maxHp]: 900 } },
  { id: -4, x: 500, y: 300, ai: AIType.walking, props: { [Attr.addDodge]: 9900 } },
  { id: -3, x: 293, y: 240, ...house },
].map((role): RoleOptions => ({ ...role, camp: ENEMY_CAMP }));

interface SceneOptions {
  ticks?: number;
  hasView?: boolean;
  /** Also records the state of all roles before the first event. */
  showsStart?: boolean;
  /** Matches the names of events that the transcript omits. */
  ignored?: RegExp;
  /** Called before each tick. */
  onTick?: (battle: TestBattle, tick: number) => void;
}

/** The hero uses a skill with these actions once. `procedures` are further parts of its script. */
export function playSkill(
  title: string,
  actions: ScriptNode[],
  { procedures = [], ...options }: SceneOptions & { procedures?: ScriptNode[] } = {},
): string {
  addScript(SCRIPT, [
    procedure('_skillTriggerFunc_', evaluate('_skill_trigger_flag_=util.checkCanUseSkill()')),
    procedure('_skillEffectFunc_', ...actions, pause(400, evaluate('_skill_finish_flag_=true'))),
    procedure('_skillBreakFunc_', recordValues('broken')),
    ...procedures,
  ]);
  return playBattle(title, [HERO, ...ALLIES, ...ENEMIES], options);
}

export function playBattle(title: string, roles: RoleOptions[], options: SceneOptions): string {
  const { ticks = 24, hasView = false, showsStart = false, ignored, onTick } = options;
  transcript = new BattleTranscript();
  setErrorSink((...error) => transcript.write('ERROR', ...error));
  if (hasView) {
    const { backend, uiModel } = transcript.createView();
    setAvatarBackend(backend);
    testView.uiModel = uiModel;
  }
  try {
    const battle = new TestBattle(roles).tick();
    transcript.recordTick(battle.scene, !showsStart);
    transcript.attach(battle.scene, ignored);
    for (let tick = 1; tick <= ticks; tick++) {
      onTick?.(battle, tick);
      battle.clock.nextLogicTick();
      if (hasView) for (let viewTick = 0; viewTick < 2; viewTick++) battle.clock.nextViewTick();
      transcript.recordTick(battle.scene);
    }
    for (const [id, values] of battle.record.getRecord())
      transcript.write(`statistics of hero ${id}`, ...values);
    const text = `# ${title}\n${transcript.lines.join('\n')}\n`;
    battle.scene.dispose();
    return text;
  } finally {
    setErrorSink(null);
    setAvatarBackend(null);
    testView.uiModel = null;
  }
}
