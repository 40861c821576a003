// Compares the animations, effects, sounds and icons of all skills with a reviewed file, testing/visuals.txt, because
// simulated battles don't show them. After an intended change: npx vitest run content/battle/visuals.test.ts -u

import path from 'node:path';
import { expect, it } from 'vitest';
import type { ScriptNode } from '../../src/battle/core/timeline/actionBase';
import { allSkills } from './skills';

const VISUAL_ACTIONS = /^battle_(playAnim|playSkillSound|addSpnAvatar|showAvatar|sceneShake)$/;

/** Matches values that are the same for all effects. */
const COMMON_VALUES = /^(view|itemContainer|)$/;

/** Returns the name of a field that is true, or its value without the folder. */
function formatField([key, value]: [string, unknown]): string {
  if (typeof value === 'boolean') return value ? key : '';
  return (Array.isArray(value) ? value.join('×') : String(value ?? '')).replace(/^res\/.*\//, '');
}
/** Lists the values of all visual actions in their order. */
function listVisuals({ actionType, actionData, nextActions = [] }: ScriptNode): string[] {
  const values = Object.entries(actionData).map(formatField);
  const text = values.filter((value) => !COMMON_VALUES.test(value)).join(' ');
  return [...(VISUAL_ACTIONS.test(actionType) ? [text] : []), ...nextActions.flatMap(listVisuals)];
}

it('skills look and sound as in the reviewed list', async () => {
  const lines = allSkills.map(({ row, icon, script }) => {
    const visuals = (script.data.actionData ?? []).flatMap(listVisuals);
    return [`${row.id} ${row.name} ${icon ?? ''}`.trim(), ...visuals].join('; ');
  });
  const file = path.join(import.meta.dirname, 'testing/visuals.txt');
  await expect(`${lines.join('\n')}\n`).toMatchFileSnapshot(file);
});
