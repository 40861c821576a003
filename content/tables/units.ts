// All roles on the battlefield: the heroes' soldiers, monsters, houses and the leader. Costs and bonuses of the
// player's buildings are in `castle.ts`.

import { AIType, SpecialJob } from '../../src/battle/define/info/roleRecord';
import {
  buildingNames,
  careerNames,
  careers,
  getWeakerCareer,
  HeroCareer,
  HOUSE,
  UnitId,
  UnitKind,
} from '../../src/data/careers';
import { Item, TRAINING_BOOK_OFFSET } from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import type { CareerCounterRow, UnitRow } from '../../src/data/rows';
import { skillsOf } from '../battle/monsters';
import { heroes, heroSkillIds } from '../world/heroes';
import { allMonsters, HOUSE_SEEKING_STYLES } from '../world/monsters';
import {
  CAREERS,
  FIGHTING_STYLES,
  HOUSE_STATS,
  MONSTER_TIERS,
  QUALITY_PERCENT,
  TRAINING_CAMP_STATS,
} from '../world/strength';

type RequiredColumns = Pick<
  UnitRow,
  'id' | 'name' | 'des' | 'avatarPath' | 'type' | 'hp' | 'atk' | 'skillId'
>;
/** Factor for the displayed power of heroes and training camps. */
const POWER_FACTOR = 0.1;

/** Creates a unit. The default values are those of an ordinary soldier. */
const createUnit = (row: RequiredColumns & Partial<UnitRow>): UnitRow => ({
  avatarType: 'spn',
  avatarHeight: 44,
  aiType: AIType.walking,
  kind: UnitKind.common,
  appearAniTime: 360,
  hitTime: 225,
  def: 0,
  addCrit: 800,
  addCritDamage: 15000,
  addDodge: 300,
  addDodgeOff: 10000,
  addKill: 0,
  atkSpeed: 100,
  moveSpeed: 64,
  atkRange: 62,
  lookRange: 420,
  lockRange: 150,
  coeForce: POWER_FACTOR,
  ...row,
});

const { Sword, Pike, Archer, Cavalry, Sorcerer } = HeroCareer;
/** Skills that all soldiers of a career have. */
const CAREER_SKILLS: Record<number, number[]> = {
  [Sword]: [6010],
  [Pike]: [6020],
  [Archer]: [6030],
  [Cavalry]: [6040],
  [Sorcerer]: [6050],
};

const soldiers = heroes.map(({ id, name, des, avatar, career, quality }) => {
  const { hp, atk, speed, range } = CAREERS[career];
  const { attack, houseAttack, active, ultimate } = heroSkillIds(id);
  const skills = [ultimate, active, ...CAREER_SKILLS[career], attack, houseAttack];
  return createUnit({
    id,
    name,
    des,
    avatarPath: avatar,
    type: career,
    // Both factors are percentages.
    hp: Math.round((TRAINING_CAMP_STATS.hp * hp * QUALITY_PERCENT[quality]) / 10000),
    atk: Math.round((TRAINING_CAMP_STATS.atk * atk * QUALITY_PERCENT[quality]) / 10000),
    moveSpeed: speed,
    atkRange: range,
    lookRange: Math.max(range + 60, 380),
    skillId: skills.join('#'),
    unitHead: String(id),
  });
});

const monsters = allMonsters.map((monster) => {
  const { id, name, des, avatar, career, isBoss, tier, fightingStyle, lines = [] } = monster;
  const tierStats = MONSTER_TIERS[tier];
  const { hp, atk, speed, range } = FIGHTING_STYLES[fightingStyle];
  return createUnit({
    id,
    name,
    des,
    des1: `${careerNames[career]}类`,
    avatarPath: avatar,
    type: career,
    hp: Math.round((tierStats.hp * hp) / 100),
    atk: Math.round((tierStats.atk * atk) / 100),
    moveSpeed: speed,
    atkRange: range,
    lookRange: Math.max(range + 40, 300),
    skillId: skillsOf(monster)
      .map(({ row }) => row.id)
      .join('#'),
    unitHead: String(id),
    addDodge: 200,
    addCrit: 500,
    // These monsters target the house from a greater distance than other monsters.
    ...(HOUSE_SEEKING_STYLES.includes(fightingStyle) && { lockRange: 640 }),
    ...(fightingStyle === 'giant' && { avatarHeight: 88 }),
    ...(isBoss && {
      kind: UnitKind.boss,
      aiType: AIType.boss,
      avatarHeight: 96,
      hitTime: 120,
      // Each line ends with "#", also the last one.
      dialogue: lines.map((line) => `${line}#`).join(''),
      addDodge: 0,
    }),
  });
});

/** Columns of units that don't move. */
const STATIONARY = {
  aiType: AIType.stationary,
  moveSpeed: 0,
  addDodge: 0,
  addCrit: 0,
  lookRange: 320,
  atkRange: 300,
  lockRange: 0,
};
/** Combat power from hit points and attack, with the same weights as `FormulaRoleUtils.getOtherAttrPower`. */
const powerOf = (hp: number, atk: number): number => 2 * hp + 8 * atk;
/** The house has other attributes than a camp. With this factor, the castle screen shows the same power for both. */
const HOUSE_POWER_FACTOR =
  (POWER_FACTOR * powerOf(TRAINING_CAMP_STATS.hp, TRAINING_CAMP_STATS.atk)) /
  powerOf(HOUSE_STATS.hp, HOUSE_STATS.atk);

/** Houses, the leader and training camps. */
const stationaryUnits = [
  createUnit({
    ...STATIONARY,
    id: UnitId.house,
    name: '爪爪大屋',
    des: '王国最后的家，屋在人在。',
    avatarPath: 'house',
    avatarHeight: 110,
    type: HOUSE,
    ...HOUSE_STATS,
    // Rounded up, because the displayed power is rounded down.
    coeForce: Math.ceil(HOUSE_POWER_FACTOR * 1e6) / 1e6,
    skillId: '8001',
    unitLvUpCost: `${MaterialType.ITEM}:${Item.houseBlueprint}`,
  }),
  createUnit({
    ...STATIONARY,
    id: UnitId.enemyHouse,
    name: '暗影巢穴',
    des: '怪物从这里涌出来。',
    avatarPath: 'enemyhouse',
    avatarHeight: 110,
    type: HOUSE,
    hp: 13000,
    atk: 160,
    skillId: '8000#8002',
  }),
  createUnit({
    ...STATIONARY,
    id: UnitId.leader,
    name: '大屋主人',
    des: '坐在屋顶上指挥大家。',
    avatarPath: 'lion',
    type: SpecialJob.leader,
    hp: 1000,
    atk: 100,
    skillId: '9001',
  }),
  // Camps don't fight. Their attributes are added to the heroes of their career.
  ...careers.map((career) =>
    createUnit({
      ...STATIONARY,
      id: 1000 + career,
      name: buildingNames[career],
      des: `${careerNames[career]}在这里训练，等级越高，${careerNames[career]}越强。`,
      des1: `${careerNames[career]}英雄按比例获得兵营的生命与攻击。`,
      avatarPath: 'house',
      type: career,
      hp: TRAINING_CAMP_STATS.hp,
      atk: TRAINING_CAMP_STATS.atk,
      // Basic attack of the career's first hero.
      skillId: `${career}010`,
      unitLvUpCost: `${MaterialType.ITEM}:${TRAINING_BOOK_OFFSET + career}`,
    }),
  ),
];

export const unitBasicSetting: UnitRow[] = [...soldiers, ...stationaryUnits, ...monsters];

/** Careers that each career is strong against. Bonuses are in basis points. */
export const unitRepressionSetting: CareerCounterRow[] = careers.map((id) => ({
  id,
  attackJob: String(getWeakerCareer(id)),
  damageAdd: 2500,
  type: String(getWeakerCareer(id)),
  damageReduce: 1500,
}));
