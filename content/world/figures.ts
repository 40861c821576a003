// Drawings of all heroes and monsters: a design of content/figures/roster.ts with individual changes.

import { getDesign } from '../figures/roster';
import type { FigureDesign } from '../figures/types';
import { heroes } from './heroes';
import { allMonsters } from './monsters';

export const roleFigures: FigureDesign[] = [...heroes, ...allMonsters].map(
  ({ avatar, figure, designChanges, name }) => ({ ...getDesign(figure), ...designChanges, id: avatar, name }),
);

/** Returns the drawing of an avatar. */
export function figureOf(avatar: string): FigureDesign {
  const match = roleFigures.find(({ id }) => id === avatar);
  if (!match) throw new Error(`no hero or monster has the avatar "${avatar}"`);
  return match;
}
