// The castle: costs, attributes and unlocks for each level of the house and the camps.

import { buildingNames, careers, HOUSE, UnitId } from '../../src/data/careers';
import { diamonds, toGoldCost } from '../../src/data/items';
import type {
  BuildingLevelCostRow,
  BuildingLevelRow,
  BuildingUnlockRow,
  HouseFormRow,
  HouseSkillLevelRow,
} from '../../src/data/rows';
import { HOUSE_STATS, TRAINING_CAMP_STATS } from '../world/strength';
import { rogueOptionSetting, scriptSetting } from './cards';

const levels = Array.from({ length: TRAINING_CAMP_STATS.maxLevel }, (_, i) => i + 1);
/** ID of the form that the house has at first, in `towerUnlockSetting`. */
const FIRST_HOUSE_FORM = 601;
/** Returns the columns that only the first level of a building has. */
const getBuildingColumns = (unitType: number) => ({
  name: buildingNames[unitType],
  campLvMax: TRAINING_CAMP_STATS.maxLevel,
  // Unit with the attributes and the upgrade material of the building.
  mappingId: unitType === HOUSE ? UnitId.house : 1000 + unitType,
  ...(unitType === HOUSE && { defaultAvatar: FIRST_HOUSE_FORM }),
});
/** Attributes per level. The rows of level 1 also define the buildings, with the IDs 1 to 6. */
export const unitAttributeStrengthenSetting: BuildingLevelRow[] = [...careers, HOUSE].flatMap((unitType) =>
  levels.map((level) => {
    const growth = TRAINING_CAMP_STATS.growth ** (level - 1) - 1;
    const { hp, atk } = unitType === HOUSE ? HOUSE_STATS : TRAINING_CAMP_STATS;
    return {
      id: level === 1 ? unitType : unitType * 1000 + level,
      unitType,
      level,
      hp: Math.round(hp * growth),
      atk: Math.round(atk * growth),
      ...(level === 1 && getBuildingColumns(unitType)),
    };
  }),
);

/** Costs of the first upgrade: `cost1` is training books or house blueprints, `cost2` is gold. */
const FIRST_COSTS = [
  { type: 1, cost1: 10, cost2: 120 }, // Camps.
  { type: 2, cost1: 12, cost2: 200 }, // House.
];
/**
 * Price growth: 7 % per level up to level 30 and from level 150 on, and only 2 % in between. This keeps camps at
 * similar levels during the campaign, and avoids long waits before the next campaign level.
 */
const priceFactor = (level: number): number => {
  const steepLevels = Math.min(level, 30) + Math.max(0, level - 150);
  return 1.07 ** (steepLevels - 1) * 1.02 ** (level - steepLevels);
};
/** Costs of the next level. */
export const unitLvUpCost: BuildingLevelCostRow[] = FIRST_COSTS.flatMap(({ type, cost1, cost2 }) =>
  levels.slice(0, -1).map((level) => ({
    type,
    level,
    cost1: Math.round(cost1 * priceFactor(level)),
    cost2: Math.round(cost2 * priceFactor(level)),
  })),
);

/** Number of levels of a house skill. */
const HOUSE_SKILL_LEVELS = 10;
/** Repeats the description for each level, with its strength, which grows by 20 % per level. */
const textPerLevel = (des: string): string =>
  Array.from({ length: HOUSE_SKILL_LEVELS }, (_, i) => `${des}威力${100 + 20 * i}%`).join('#');

/** The house unlocks skills, and the camps unlock battle cards. */
export const unitUnlockSetting: BuildingUnlockRow[] = [
  ...(
    [
      // Row ID, required level of the house, skill, description.
      [61, 1, 8002, '推下巨石，砸伤一片敌人。'],
      [62, 8, 8006, '擂鼓壮行，同伴更加结实。'],
      [63, 16, 8004, '冰霜环绕大屋，靠近的敌人变慢。'],
      [64, 24, 8003, '泉水流淌，治疗屋前的同伴。'],
      [65, 35, 8005, '屋顶架起火炮，专打最强的敌人。'],
      // These require the matching form of the house.
      [66, 10, 8013, '藤蔓缠住靠近的敌人。'],
      [67, 20, 8014, '风雪席卷四方，敌人变慢。'],
      [68, 35, 8015, '雷电劈中最强的敌人。'],
    ] as const
  ).map(([id, unlockLv, skill, des]) => ({
    id,
    unitType: HOUSE,
    unlockLv,
    unlockSkill: String(skill),
    rogueCardId: 0,
    unlockCost: '',
    des: textPerLevel(des),
  })),
  ...careers.flatMap((career) =>
    scriptSetting
      .filter(({ job, unLock }) => job === career && unLock)
      .map(({ rogueSkillId, unLock }, i) => ({
        id: career * 10 + 1 + i,
        unitType: career,
        unlockLv: Number(unLock.split(':')[1]),
        unlockSkill: '',
        rogueCardId: rogueSkillId,
        unlockCost: '',
        des: `新战技「${rogueOptionSetting.find(({ id }) => id === rogueSkillId)!.name}」`,
      })),
  ),
];

export const baseSkillLevelSetting: HouseSkillLevelRow[] = Array.from(
  { length: HOUSE_SKILL_LEVELS },
  (_, i) => ({
    level: i + 1,
    levelCost: i + 1 === HOUSE_SKILL_LEVELS ? '' : toGoldCost(2000 * (i + 1) ** 2),
  }),
);

/** Forms of the house. The column `unitType` is the price. */
export const towerUnlockSetting: HouseFormRow[] = (
  [
    [FIRST_HOUSE_FORM, 'house', 1, 0, '8002', '', '投石机守着院子'],
    [602, 'grovehouse', 10, 10, '8013', diamonds(200), '神木屋的藤蔓缠住靠近的敌人'],
    [603, 'icehouse', 20, 28, '8014', diamonds(400), '冰晶堡的暴风雪席卷四方'],
    [604, 'stormhouse', 35, 64, '8015', diamonds(800), '雷火炮台的雷电劈中最强的敌人'],
  ] as const
).map(([id, effectAvatar, unlockLv, unlockDungeon, effectSkill, price, des]) => ({
  id,
  campId: HOUSE,
  unlockLv,
  unlockDungeon,
  effectSkill,
  unitType: price,
  des,
  effectAvatar,
  showIcon: `castle_${id}`,
  showText: `castle_name_${id}`,
}));
