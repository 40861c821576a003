// Checks what types can't: the expressions of scripts, the functions that they call, and the animations that
// they play.

import { BattleActionRegisterUtil } from '../../src/battle/actions/battleActionRegister';
import { SCRIPT_FUNCTIONS } from '../../src/battle/actions/scriptUtils';
import type { ScriptNode } from '../../src/battle/core/timeline/actionBase';
import { buildActions } from '../../src/battle/core/timeline/timelinePlayer';
import {
  type AddAvatarData,
  AmountType,
  type PlayAnimData,
  type ScriptActions,
  SkillItemEffect,
} from '../../src/battle/define/actions';
import { CLIPS } from '../characters/clips';
import effects from '../effects/battle';
import { heroes } from '../world/heroes';
import { allMonsters } from '../world/monsters';
import { self, target } from './actions';
import type { Skill } from './defineSkill';
import { findCallSite } from './script';
import { allSkills } from './skills';

export type SourceLocation = { fileName: string; lineNumber: number } | undefined;

/** Animation clips by path of the drawing. All roles have the same clips, stored as `self`. */
const clipsByPath = new Map<string, object>([[self, CLIPS]]);
for (const { path, clips } of effects.effects) clipsByPath.set(`res/${path}.json`, clips);

/** Data of actions that show an animation. Buffs contain it in `viewParam`. */
type AnimationData = Partial<AddAvatarData & PlayAnimData>;

/** A node whose `actionType` determines the type of its data. */
type ActionNode = {
  [Type in keyof ScriptActions]: ScriptNode<ScriptActions[Type]> & { actionType: Type };
}[keyof ScriptActions];

/** Returns the damage or healing of a node, if it is a percentage of the attack. */
function findAttackPercentage(node: ScriptNode): string | undefined {
  const { actionType, actionData } = node as ActionNode;
  if (actionType === 'battle_skillDirectDamage' || actionType === 'battle_skillDirectHeal')
    return actionData.damageType === String(AmountType.attack) ? actionData.expression : undefined;
  if (actionType === 'battle_addRoleBullet' || actionType === 'battle_addRoleSnare')
    return actionData.effectType === SkillItemEffect.damage || actionData.effectType === SkillItemEffect.heal
      ? actionData.effectParam
      : undefined;
  return undefined;
}

const unitIds = new Set([...heroes, ...allMonsters].map(({ id }) => id));

/** What a node can refer to. */
interface NodeContext {
  /** Number of parameters of the skill. */
  paramCount: number;
  /** True if an expression of the script assigns a value to the target variable. */
  hasTarget: boolean;
  /** Paths of the drawings that this node and previous ones add. */
  drawingPathByVariable: Map<string, string>;
}

/** Reports parameters, targets, units and functions that don't exist. `json` is the data of a node. */
function* findInvalidReferences(json: string, { paramCount, hasTarget }: NodeContext): Generator<string> {
  for (const [, i] of json.matchAll(/_skillParam_\[(\d+)\]/g))
    if (Number(i) >= paramCount) yield `the skill has no parameter ${i} (the first one is 0)`;
  if (!hasTarget && json.includes(`"${target}"`))
    yield 'only skills of roles have a target: select one, or use aimedTactic';
  for (const [, id] of json.matchAll(/\baddExtraRole\([^,]*,(\d+)/g))
    if (!unitIds.has(Number(id))) yield `unit ${id} doesn't exist`;
  for (const [, name] of json.matchAll(/\butil\.(\w+)/g))
    if (!Object.hasOwn(SCRIPT_FUNCTIONS, name)) yield `scripts have no function util.${name}`;
}

function* findProblems(node: ScriptNode, context: NodeContext): Generator<string> {
  const { actionType, actionData } = node as ActionNode;
  try {
    // Throws if an expression is invalid.
    buildActions([{ ...node, nextActions: [] }]);
  } catch (error) {
    yield `${actionType}: ${(error as Error).message}`;
  }
  yield* findInvalidReferences(JSON.stringify(actionData), context);
  const percentage = findAttackPercentage(node);
  if (percentage && !percentage.includes('_skillLevel_'))
    yield `${percentage} % of the attack at every level: use power(), which grows with the level`;
  yield* findMissingClips(node, context.drawingPathByVariable);
}

/** Reports animations that their drawing doesn't have. */
function* findMissingClips(
  node: ScriptNode,
  drawingPathByVariable: NodeContext['drawingPathByVariable'],
): Generator<string> {
  const { actionData } = node as ActionNode;
  const { viewParam = {}, ...data } = actionData as AnimationData & { viewParam?: AnimationData };
  for (const { avatarPath, varName = '', animName } of [data, viewParam]) {
    const drawing = avatarPath ?? drawingPathByVariable.get(varName) ?? varName;
    const knownClips = clipsByPath.get(drawing);
    if (animName && knownClips && !Object.hasOwn(knownClips, animName))
      yield `${drawing} has no clip "${animName}", only ${Object.keys(knownClips).join(', ')}`;
  }
}

/** Reports all errors in the scripts of the skills. The content build calls all exports named `check`. */
export function check(
  fail: (message: string, location: SourceLocation) => void,
  skills: Skill[] = allSkills,
): void {
  BattleActionRegisterUtil.registerBattleActions();
  const checkNode = (node: ScriptNode, context: NodeContext, parentLocation?: SourceLocation): void => {
    const { actionType, actionData, nextActions = [] } = node as ActionNode;
    const location = findCallSite(node) ?? parentLocation;
    if (actionType === 'battle_addSpnAvatar')
      context.drawingPathByVariable.set(actionData.varName, actionData.avatarPath);
    for (const problem of findProblems(node, context)) fail(problem, location);
    for (const nextNode of nextActions) checkNode(nextNode, context, location);
  };
  for (const { row, script } of skills) {
    const paramCount = row.skillParams.split('#').filter(Boolean).length;
    const hasTarget = new RegExp(`\\b${target}=[^=]`).test(JSON.stringify(script));
    for (const node of script.data.actionData ?? [])
      checkNode(node, { paramCount, hasTarget, drawingPathByVariable: new Map() });
  }
}
