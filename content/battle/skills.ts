import { cardSkills, towerGifts } from './cards';
import { archers } from './heroes/archers';
import { pikes } from './heroes/pikes';
import { riders } from './heroes/riders';
import { sorcerers } from './heroes/sorcerers';
import { swords } from './heroes/swords';
import { houseSkills, tactics } from './leader';
import { monsterSkills } from './monsters';
import type { SkillDesign } from './skill';

export const allSkills: SkillDesign[] = [
  ...swords,
  ...pikes,
  ...archers,
  ...riders,
  ...sorcerers,
  ...cardSkills,
  ...towerGifts,
  ...houseSkills,
  ...tactics,
  ...monsterSkills,
];
