// The tower: 60 floors, each with a single long wave and a boss.

import { UnitId } from '../../src/data/careers';
import { Chest, chest, concatRewards, gold, Item, item } from '../../src/data/items';
import { MonsterType } from '../../src/data/levelData';
import type {
  TowerEnemyRow,
  TowerExtraSkillRow,
  TowerRewardRow,
  TowerSettingsRow,
  TowerWaveRow,
} from '../../src/data/rows';
import { BIOMES } from '../art/biomes';
import { HALLS } from '../art/towerField';
import { towerMonsterSkills } from '../battle/cards';
import { BALANCE } from '../world/balance';
import { bosses, monsters } from '../world/monsters';
import { getExpectedCampLevelOfFloor, TRAINING_CAMP_STATS } from '../world/strength';

const FLOOR_COUNT = 60;

export const constantSetting: TowerSettingsRow[] = [
  {
    heroNum: 5,
    roguePick: 1,
    // Number of card choices before each floor.
    rogueTimes: ['5', ...Array.from({ length: FLOOR_COUNT - 1 }, () => '1')].join('#'),
    item: item(Item.towerTicket),
    challengeTimes: 3,
    turnMin: 2,
    turnMax: 4,
    monsterTime: 90_000,
    bossTime: 45_000,
    maxTime: 240_000,
  },
];

/**
 * Number of enemies in the waves, by `bornType`: house, three kinds of monsters, boss. The house is 0, because it
 * stands on the field from the start.
 */
export const monsterTowerBornTypeSetting: TowerWaveRow[] = [{ id: 1, monsterType: '0:40:28:20:1' }];

const strengthOf = (floor: number): number =>
  (BALANCE.floors[floor] ?? 1) * TRAINING_CAMP_STATS.growth ** getExpectedCampLevelOfFloor(floor);
/** Growth per floor above the last one of the table, as a fraction of its strength. */
const GROWTH_ABOVE_TABLE = 0.12;
const growthPerFloor = Math.round(GROWTH_ABOVE_TABLE * strengthOf(FLOOR_COUNT) * 100) / 100;
const HOUSE_FACTOR = 8;
/** The images of the tower's halls follow those of the campaign's chapters. */
const FIRST_HALL_MAP = Object.keys(BIOMES).length + 1;

/** Every floor has three kinds of common monsters, at these distances from each other in the list of monsters. */
const MONSTER_OFFSETS = [0, 4, 9];

export const chapterTowerSetting: TowerEnemyRow[] = Array.from(
  { length: FLOOR_COUNT },
  (_, i) => i + 1,
).flatMap((floor) => {
  const strength = strengthOf(floor);
  // The battle multiplies health by 1 + floor * `hpParm` + `barrierHpParm`, and attack in the same way. Returns the
  // last summand that results in `strength * factor`.
  const toFloorBonus = (factor: number): number =>
    Math.round((strength * factor - 1 - floor * growthPerFloor) * 1000) / 1000;
  // In the order of `bornType`.
  const enemies = [
    { bornMonster: UnitId.enemyHouse, monsterType: MonsterType.house },
    ...MONSTER_OFFSETS.map((offset) => ({
      bornMonster: monsters[(floor + offset) % monsters.length].id,
      monsterType: MonsterType.common,
    })),
    { bornMonster: bosses[(floor - 1) % bosses.length].id, monsterType: MonsterType.boss },
  ];
  return enemies.map(({ bornMonster, monsterType }, i) => ({
    id: floor * 10 + i + 1,
    chapter: floor,
    chapterMap: FIRST_HALL_MAP + ((floor - 1) % HALLS.length),
    bornType: i + 1,
    bornMonster,
    monsterType,
    hpParm: growthPerFloor,
    atkParm: growthPerFloor,
    barrierHpParm: toFloorBonus(monsterType === MonsterType.house ? HOUSE_FACTOR : 1),
    barrierAtkParm: toFloorBonus(1),
  }));
});

export const towerReward: TowerRewardRow[] = [
  {
    leastReward: concatRewards(
      gold(2000),
      item(Item.forgeStone, 25),
      item(Item.forgeOil, 4),
      item(Item.gemDust, 2),
      chest(Chest.equip),
    ),
    levelReward: concatRewards(gold(400), item(Item.forgeStone, 3), item(Item.forgeOil)),
  },
];

/** Skills that monsters gain during a run. */
export const towerExtraSkill: TowerExtraSkillRow[] = towerMonsterSkills.map(({ row: { id } }) => ({
  id,
  skillId: String(id),
}));
