// The castle, which is the house and a camp for every career: what each level costs, adds and teaches.

import { buildingNames, careers, HOUSE, Unit } from '../../src/data/careers';
import { coins, diamonds } from '../../src/data/items';
import type {
  BaseSkillLevelSettingRow,
  TowerUnlockSettingRow,
  UnitAttributeStrengthenSettingRow,
  UnitLvUpCostRow,
  UnitUnlockSettingRow,
} from '../../src/data/rows';
import { CAMP_STATS, HOUSE_STATS } from '../world/strength';
import { rogueOptionSetting, scriptSetting } from './cards';

const levels = Array.from({ length: CAMP_STATS.topLevel }, (_, i) => i + 1);
/** What each level adds. The rows of level 1 stand for the buildings, with ids 1 to 6. */
export const unitAttributeStrengthenSetting: UnitAttributeStrengthenSettingRow[] = [
  ...careers,
  HOUSE,
].flatMap((unitType) =>
  levels.map((level) => {
    const grown = CAMP_STATS.growth ** (level - 1) - 1;
    const { hp, atk } = unitType === HOUSE ? HOUSE_STATS : CAMP_STATS;
    return {
      id: level === 1 ? unitType : unitType * 1000 + level,
      unitType,
      level,
      hp: Math.round(hp * grown),
      atk: Math.round(atk * grown),
      ...(level === 1 && {
        name: buildingNames[unitType],
        campLvMax: CAMP_STATS.topLevel,
        mappingId: unitType === HOUSE ? Unit.house : 1000 + unitType,
        ...(unitType === HOUSE && { defaultAvatar: 601 }),
      }),
    };
  }),
);

const CAMPS = 1;
const BASE = 2;
/**
 * How prices grow. While the campaign lasts, levels become only a little dearer, so that camps grow evenly and nobody
 * waits long for the strength that the next level of the game asks for. The first days and the years after it have
 * steeper steps.
 */
const priceAt = (level: number): number => {
  const steep = Math.min(level, 30) + Math.max(0, level - 150);
  return 1.07 ** (steep - 1) * 1.02 ** (level - steep);
};
/** What the next level costs: `cost1` training books of the camp, or blueprints of the house, and `cost2` gold. */
export const unitLvUpCost: UnitLvUpCostRow[] = [CAMPS, BASE].flatMap((type) =>
  levels.slice(0, -1).map((level) => ({
    type,
    level,
    cost1: Math.round((type === BASE ? 12 : 10) * priceAt(level)),
    cost2: Math.round((type === BASE ? 200 : 120) * priceAt(level)),
  })),
);

/** Each level adds a fifth to what a skill does. */
const HOUSE_SKILL_LEVELS = 10;
const textPerLevel = (des: string): string =>
  Array.from({ length: HOUSE_SKILL_LEVELS }, (_, i) => `${des}威力${100 + 20 * i}%`).join('#');

/** The house learns skills, the camps teach cards. */
export const unitUnlockSetting: UnitUnlockSettingRow[] = [
  ...(
    [
      [61, 1, 8002, '推下巨石，砸伤一片敌人。'],
      [62, 8, 8006, '擂鼓壮行，同伴更加结实。'],
      [63, 16, 8004, '冰霜环绕大屋，靠近的敌人变慢。'],
      [64, 24, 8003, '泉水流淌，治疗屋前的同伴。'],
      [65, 35, 8005, '屋顶架起火炮，专打最强的敌人。'],
      // Only in the form that brings them.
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

export const baseSkillLevelSetting: BaseSkillLevelSettingRow[] = Array.from(
  { length: HOUSE_SKILL_LEVELS },
  (_, i) => ({
    level: i + 1,
    levelCost: i + 1 === HOUSE_SKILL_LEVELS ? '' : coins(2000 * (i + 1) ** 2),
  }),
);

/** Forms that the house can take. */
export const towerUnlockSetting: TowerUnlockSettingRow[] = (
  [
    [601, 'house', 1, 0, '8002', '', '投石机守着院子'],
    [602, 'grovehouse', 10, 10, '8013', diamonds(200), '藤蔓缠住靠近的敌人'],
    [603, 'icehouse', 20, 25, '8014', diamonds(400), '暴风雪席卷四方'],
    [604, 'stormhouse', 35, 40, '8015', diamonds(800), '雷电劈中最强的敌人'],
  ] as const
).map(([id, effectAvatar, unlockLv, unlockDungeon, effectSkill, unitType, des]) => ({
  id,
  campId: HOUSE,
  unlockLv,
  unlockDungeon,
  effectSkill,
  unitType,
  des,
  effectAvatar,
  showIcon: `castle_${id}`,
  showText: `castle_name_${id}`,
}));
