// Drawings of all heroes and monsters: a design of content/characters/designs.ts with individual changes.

import { createDuplicateCheck } from '../../src/base/duplicateCheck';
import { getDesign } from '../characters/designs';
import type { CharacterDesign } from '../characters/types';
import { heroes } from './heroes';
import { allMonsters } from './monsters';

const checkDuplicate = createDuplicateCheck('avatar');
for (const { avatar, name } of [...heroes, ...allMonsters]) checkDuplicate(avatar, name);

export const roleCharacters: CharacterDesign[] = [...heroes, ...allMonsters].map(
  ({ avatar, designId, designChanges, name }) => ({
    ...getDesign(designId),
    ...designChanges,
    id: avatar,
    name,
  }),
);

/** Returns the drawing of an avatar. */
export function characterOf(avatar: string): CharacterDesign {
  const match = roleCharacters.find(({ id }) => id === avatar);
  if (!match) throw new Error(`no hero or monster has the avatar "${avatar}"`);
  return match;
}
