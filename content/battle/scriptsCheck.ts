// Checks what types can't: the expressions of scripts, the functions that they call, and the animations that
// they play.

import { BattleActionRegisterUtil } from '../../src/battle/actions/battleActionRegister';
import { SCRIPT_FUNCTIONS } from '../../src/battle/actions/scriptUtils';
import type { TimelineNode } from '../../src/battle/core/timeline/actionBase';
import { buildActions } from '../../src/battle/core/timeline/timelinePlayer';
import { AmountType, ItemEffect } from '../../src/battle/define/actions';
import effects from '../effects/battle';
import { CLIPS } from '../figures/clips';
import { heroes } from '../world/heroes';
import { allMonsters } from '../world/monsters';
import { aim, self } from './actions';
import { findCallSite } from './script';
import type { SkillDesign } from './skill';
import { allSkills } from './skills';

export type SourceLocation = { fileName: string; lineNumber: number } | undefined;

/** Animations by path of the drawing. All roles have the same ones, stored as `self`. */
const clips = new Map<string, object>([[self, CLIPS]]);
for (const { path, clips: ownClips } of effects.effects) clips.set(`res/${path}.json`, ownClips);

/** Returns the damage or healing of a node, if it is a percentage of the attack. */
function shareOfAttack({ actionType, actionData }: TimelineNode): string | undefined {
  const { damageType, expression, effectType, effectParam } = actionData;
  if (actionType === 'battle_skillDirectDamage' || actionType === 'battle_skillDirectHeal')
    return damageType === String(AmountType.attack) ? expression : undefined;
  if (actionType === 'battle_addRoleBullet' || actionType === 'battle_addRoleSnare')
    return effectType === ItemEffect.damage || effectType === ItemEffect.heal ? effectParam : undefined;
  return undefined;
}

const unitIds = new Set([...heroes, ...allMonsters].map(({ id }) => id));

export function check(
  fail: (message: string, place: SourceLocation) => void,
  skills: SkillDesign[] = allSkills,
): void {
  BattleActionRegisterUtil.registerBattleActions();
  for (const { row, script } of skills) {
    const takesAim = new RegExp(`\\b${aim}=[^=]`).test(JSON.stringify(script));
    const params = row.skillParams.split('#').filter(Boolean).length;
    for (const node of script.data.actionData ?? []) checkNode(node, params, takesAim, new Map());
  }

  /** `views` maps the script's variables to the paths of their drawings. */
  function checkNode(
    node: TimelineNode,
    params: number,
    takesAim: boolean,
    views: Map<string, string>,
    parentPlace?: SourceLocation,
  ): void {
    const { actionType, actionData, nextActions = [] } = node;
    const place = findCallSite(node) ?? parentPlace;
    try {
      buildActions([{ ...node, nextActions: [] }]);
    } catch (error) {
      fail(`${actionType}: ${(error as Error).message}`, place);
    }
    const json = JSON.stringify(actionData);
    for (const [, i] of json.matchAll(/_skillParam_\[(\d+)\]/g))
      if (Number(i) >= params) fail(`the skill has no parameter ${i} (the first one is 0)`, place);
    if (!takesAim && json.includes(`"${aim}"`))
      fail('only skills of roles have an aim: select a target, or use aimedTactic', place);
    for (const [, id] of json.matchAll(/\baddExtraRole\([^,]*,(\d+)/g))
      if (!unitIds.has(Number(id))) fail(`unit ${id} doesn't exist`, place);
    for (const [, name] of json.matchAll(/\butil\.(\w+)/g))
      if (!Object.hasOwn(SCRIPT_FUNCTIONS, name)) fail(`scripts have no function util.${name}`, place);
    const percentage = shareOfAttack(node);
    if (percentage && !percentage.includes('_skillLevel_'))
      fail(`${percentage} % of the attack at every level: use power(), which grows with the level`, place);
    if (actionType === 'battle_addSpnAvatar') views.set(actionData.varName, actionData.avatarPath);
    for (const { avatarPath, varName, animName } of [actionData, actionData.viewParam ?? {}]) {
      const drawing = avatarPath ?? views.get(varName) ?? varName;
      const knownClips = clips.get(drawing);
      if (animName && knownClips && !Object.hasOwn(knownClips, animName))
        fail(`${drawing} has no clip "${animName}", only ${Object.keys(knownClips).join(', ')}`, place);
    }
    for (const next of nextActions) checkNode(next, params, takesAim, views, place);
  }
}
