// Emoji and weapon on the icon of each skill.

import { HeroCareer } from '../../src/data/careers';
import { tactics } from './leader';
import { allSkills } from './skills';

/** First skill ID of monsters, whose skills have no icons. */
const FIRST_MONSTER_SKILL = 20000;

/** Returns the career whose weapon is shown, or 0 for the house and the player. It is a digit of the skill's ID. */
function careerOf(id: number): number {
  if (id >= 8000) return 0;
  // Bonuses of monsters in the tower, which have no career.
  if (id >= 7900) return HeroCareer.Sword;
  // Cards: 7301 is for career 3.
  if (id >= 7000) return Math.floor(id / 100) % 10;
  // Skills of a whole career: 6031 is for career 3.
  if (id >= 6000) return Math.floor(id / 10) % 10;
  // Heroes: 3012 belongs to career 3.
  return Math.floor(id / 1000);
}

export const skillIcons = allSkills
  .filter(({ row }) => row.id < FIRST_MONSTER_SKILL)
  .map(({ row, icon }) => ({ id: row.id, career: careerOf(row.id), icon }));
export const tacticIds = tactics.map(({ row }) => row.id);
