import { cardSkills, towerMonsterSkills } from './cards';
import { passiveSkill, type Skill } from './defineSkill';
import { archerSkills } from './heroes/archers';
import { cavalrySkills } from './heroes/cavalry';
import { pikeSkills } from './heroes/pikes';
import { sorcererSkills } from './heroes/sorcerers';
import { swordSkills } from './heroes/swords';
import { houseSkills, tactics } from './leader';
import { monsterSkills } from './monsters';

/** Only provides the text. Ultimate skills check themselves whether the hero has awakened. */
const awakening = passiveSkill(6001, {
  name: '觉醒',
  description: '觉醒：战斗中升到3级后，大招伤害提高{0}%。',
  icon: 'sparkles',
  params: [50],
});

export const allSkills: Skill[] = [
  awakening,
  ...swordSkills,
  ...pikeSkills,
  ...archerSkills,
  ...cavalrySkills,
  ...sorcererSkills,
  ...cardSkills,
  ...towerMonsterSkills,
  ...houseSkills,
  ...tactics,
  ...monsterSkills,
];
