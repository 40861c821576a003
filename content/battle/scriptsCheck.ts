// What no type can tell of a script: its expressions, the functions that they call, and the clips that it plays.

import { BattleActionRegisterUtil } from '../../src/battle/actions/battleActionRegister';
import { SCRIPT_FUNCTIONS } from '../../src/battle/actions/scriptUtils';
import type { TimelineNode } from '../../src/battle/core/timeline/actionBase';
import { buildActions } from '../../src/battle/core/timeline/timelinePlayer';
import { ItemEffect, Measure } from '../../src/battle/define/actions';
import effects from '../effects/battle';
import { CLIPS } from '../figures/clips';
import { heroes } from '../world/heroes';
import { allMonsters } from '../world/monsters';
import { aim, self } from './actions';
import { findCallSite } from './script';
import type { SkillDesign } from './skill';
import { allSkills } from './skills';

export type Place = { fileName: string; lineNumber: number } | undefined;

/** The clips of each figure, by its path. Those of all fighters are the same, and stand under `self`. */
const clips = new Map<string, object>([[self, CLIPS]]);
for (const { path, clips: own } of effects.effects) clips.set(`res/${path}.json`, own);

/** How much a node deals or heals, if that is a share of the fighter's attack. */
function shareOfAttack({ actionType, actionData }: TimelineNode): string | undefined {
  const { damageType, expression, effectType, effectParam } = actionData;
  if (actionType === 'battle_skillDirectDamage' || actionType === 'battle_skillDirectHeal')
    return damageType === String(Measure.attack) ? expression : undefined;
  if (actionType === 'battle_addRoleBullet' || actionType === 'battle_addRoleSnare')
    return effectType === ItemEffect.damage || effectType === ItemEffect.heal ? effectParam : undefined;
  return undefined;
}

const fighters = new Set([...heroes, ...allMonsters].map(({ id }) => id));

export function check(
  fail: (message: string, place: Place) => void,
  skills: SkillDesign[] = allSkills,
): void {
  BattleActionRegisterUtil.registerBattleActions();
  for (const { row, script } of skills) {
    const takesAim = new RegExp(`\\b${aim}=[^=]`).test(JSON.stringify(script));
    const params = row.skillParams.split('#').filter(Boolean).length;
    for (const node of script.data.actionData ?? []) look(node, params, takesAim, new Map());
  }

  /** `views` holds the path of each figure that the script has put into a variable so far. */
  function look(
    node: TimelineNode,
    params: number,
    takesAim: boolean,
    views: Map<string, string>,
    above?: Place,
  ): void {
    const { actionType, actionData, nextActions = [] } = node;
    const place = findCallSite(node) ?? above;
    try {
      buildActions([{ ...node, nextActions: [] }]);
    } catch (error) {
      fail(`${actionType}: ${(error as Error).message}`, place);
    }
    const words = JSON.stringify(actionData);
    for (const [, i] of words.matchAll(/_skillParam_\[(\d+)\]/g))
      if (Number(i) >= params) fail(`the skill has no parameter ${i}; they count from 0`, place);
    if (!takesAim && words.includes(`"${aim}"`))
      fail('only skills of fighters have an aim: choose somebody, or make it an aimedTactic', place);
    for (const [, id] of words.matchAll(/\baddExtraRole\([^,]*,(\d+)/g))
      if (!fighters.has(Number(id))) fail(`there is no fighter ${id}`, place);
    for (const [, name] of words.matchAll(/\butil\.(\w+)/g))
      if (!Object.hasOwn(SCRIPT_FUNCTIONS, name)) fail(`scripts have no function util.${name}`, place);
    const share = shareOfAttack(node);
    if (share && !share.includes('_skillLevel_'))
      fail(`${share} % of the attack at every level: write it with power()`, place);
    if (actionType === 'battle_addSpnAvatar') views.set(actionData.varName, actionData.avatarPath);
    for (const { avatarPath, varName, animName } of [actionData, actionData.viewParam ?? {}]) {
      const figure = avatarPath ?? views.get(varName) ?? varName;
      const known = clips.get(figure);
      if (animName && known && !Object.hasOwn(known, animName))
        fail(`${figure} has no clip "${animName}", only ${Object.keys(known).join(', ')}`, place);
    }
    for (const next of nextActions) look(next, params, takesAim, views, place);
  }
}
