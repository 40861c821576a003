import { cardSkills, towerMonsterSkills } from './cards';
import { archers } from './heroes/archers';
import { cavalry } from './heroes/cavalry';
import { pikes } from './heroes/pikes';
import { sorcerers } from './heroes/sorcerers';
import { swords } from './heroes/swords';
import { houseSkills, tactics } from './leader';
import { monsterSkills } from './monsters';
import { passiveSkill, type Skill } from './skill';

/** Only provides the text. Ultimate skills check themselves whether the hero has awakened. */
const awakening = passiveSkill(6001, {
  name: '觉醒',
  description: '觉醒：战斗中升到3级后，大招伤害提高{0}%。',
  icon: 'sparkles',
  params: [50],
});

export const allSkills: Skill[] = [
  awakening,
  ...swords,
  ...pikes,
  ...archers,
  ...cavalry,
  ...sorcerers,
  ...cardSkills,
  ...towerMonsterSkills,
  ...houseSkills,
  ...tactics,
  ...monsterSkills,
];
