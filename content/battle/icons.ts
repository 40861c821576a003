// Emoji and weapon on the icon of each skill.

import { tactics } from './leader';
import { allSkills } from './skills';

/** First skill ID of monsters, whose skills have no icons. */
const FIRST_MONSTER_SKILL = 20000;

/**
 * Returns the career whose weapon is shown, or 0 for the house and the player. It is the first digit of a hero's skill,
 * the second one of a card's skill, and the third one of skills that a whole career has.
 */
function careerOf(id: number): number {
  if (id >= 8000) return 0;
  if (id >= 7900) return 1;
  if (id >= 7000) return Math.floor(id / 100) % 10;
  return id >= 6000 ? Math.floor(id / 10) % 10 : Math.floor(id / 1000);
}

export const skillIcons = allSkills
  .filter(({ row }) => row.id < FIRST_MONSTER_SKILL)
  .map(({ row, icon }) => ({ id: row.id, career: careerOf(row.id), icon }));
export const tacticIds = tactics.map(({ row }) => row.id);
