// Every figure that fights, as it is drawn: a design of the roster with the changes of the one who wears it.

import { design } from '../figures/roster';
import type { FigureDesign } from '../figures/types';
import { heroes } from './heroes';
import { allMonsters } from './monsters';

export const fighterFigures: FigureDesign[] = [...heroes, ...allMonsters].map(
  ({ avatar, figure, look, name }) => ({ ...design(figure), ...look, id: avatar, name }),
);

/** Whom an avatar shows. */
export function figureOf(avatar: string): FigureDesign {
  const found = fighterFigures.find(({ id }) => id === avatar);
  if (!found) throw new Error(`no hero or monster has the avatar "${avatar}"`);
  return found;
}
