// The levels of the campaign, with their waves and rewards.

import { ALL_OUTPOSTS } from '../../src/data/adventureData';
import { careers, getStrongerCareer, HOUSE, UnitId } from '../../src/data/careers';
import {
  Chest,
  chest,
  concatRewards,
  diamonds,
  gold,
  heroCard,
  Item,
  item,
  trainingBooks,
} from '../../src/data/items';
import { MonsterType } from '../../src/data/levelData';
import type {
  CampaignLevelRow,
  ChapterRewardRow,
  LevelEnemyRow,
  StarRewardRow,
  WaveRow,
  WaveStartRow,
} from '../../src/data/rows';
import { BIOMES } from '../art/biomes';
import { BALANCE } from '../world/balance';
import { type Chapter, chapters, LEVELS_IN_CHAPTER, MID_BOSS_INDEX } from '../world/chapters';
import { COURSES, type Course, type CourseName, WAVE_STARTS } from '../world/courses';
import { heroes } from '../world/heroes';
import { getMilestoneAt } from '../world/milestones';
import { type MonsterId, monsterOf } from '../world/monsters';
import { FIRST_LEVEL_STRENGTHS, getExpectedCampLevel, TRAINING_CAMP_STATS } from '../world/strength';
import { unlockLevelOf } from './modules';

const STAMINA_COST = 5;

/** No monsters appear after this time. Players win if they defeat the remaining ones. */
const WAVES_END_S = 97;

interface Level {
  id: number;
  chapter: Chapter;
  /** Index within the chapter, from 0. */
  index: number;
  course: CourseName;
  leader: number;
}
const levels: Level[] = chapters.flatMap((chapter) =>
  chapter.levels.map((courseAndLeader, index) => ({
    id: (chapter.id - 1) * LEVELS_IN_CHAPTER + index + 1,
    chapter,
    index,
    ...courseAndLeader,
  })),
);

const MONSTER_KINDS = 4;
const HOUSE_BORN_TYPE = 1;
/** Columns of a course in the table of waves. The first ones are for its kinds of monsters. */
const Column = { returningBoss: MONSTER_KINDS, boss: MONSTER_KINDS + 1, raider: MONSTER_KINDS + 2 };
const COLUMN_COUNT = MONSTER_KINDS + 3;
/** Returns the position of an enemy's count in the waves, from 1. The house is first, then follow the courses. */
const bornTypeOf = (course: CourseName, column: number): number =>
  HOUSE_BORN_TYPE + 1 + Object.keys(COURSES).indexOf(course) * COLUMN_COUNT + column;
/** Returns the number of enemies in each column of a course. */
const countEnemies = (course: Course, wave: number): number[] => [
  ...[course.leaders, ...course.others].map((counts) => counts[wave] ?? 0),
  course.returningBossWave === wave ? 1 : 0,
  course.bossWave === wave ? 1 : 0,
  course.raiders?.[wave] ?? 0,
];

const waveStarts = [...WAVE_STARTS, WAVES_END_S];
export const battlePtSetting: WaveStartRow[] = waveStarts.map((startSeconds, i) => ({
  id: i + 1,
  needBattlePt: startSeconds,
}));
/**
 * All levels share these waves, but each only has the enemies of its course. The count of the house is 0, because it
 * stands on the field from the start.
 */
export const monsterBornTypeSetting: WaveRow[] = waveStarts.map((_, wave) => ({
  id: wave + 1,
  monsterType: [0, ...Object.values(COURSES).flatMap((course) => countEnemies(course, wave))].join(':'),
}));

const isRanged = (id: number): boolean => monsterOf(id).isRanged;
/**
 * Returns the four kinds of monsters in a level. Its leader comes first. The others move through the chapter's list from
 * level to level.
 */
const monstersOf = ({ id: level, chapter: { monsters }, index, leader }: Level): number[] => {
  const start = Math.floor((index * (monsters.length - MONSTER_KINDS + 1)) / LEVELS_IN_CHAPTER);
  const others = monsters.filter((id) => id !== leader).slice(start, start + MONSTER_KINDS - 1);
  const monsterKinds = [leader, ...others.filter((id) => !isRanged(id)), ...others.filter(isRanged)];
  if (new Set(monsterKinds).size < MONSTER_KINDS)
    throw new Error(`level ${level} needs ${MONSTER_KINDS} kinds of monsters: see content/world/chapters.ts`);
  return monsterKinds;
};

const strengthOf = (id: number): number =>
  FIRST_LEVEL_STRENGTHS[Math.max(0, id - 1)] ??
  (BALANCE.levels[id] ?? 1) * TRAINING_CAMP_STATS.growth ** getExpectedCampLevel(id);
/**
 * Multiplies the monsters' health and divides their attack. Battles last longer, and the first levels do little
 * damage.
 */
const toughnessAt = (id: number): number => Math.max(1.6, 2.8 - id * 0.2);
/** Growth per wave. The attack grows slowly, so that a broken front line only costs a part of the house's health. */
const WAVE_GROWTH = { hp: 0.4, atk: 0.1 };
/** Removes the last digits, in which results of `**` differ between Node.js versions. */
const roundReproducibly = (value: number): number => Number(value.toPrecision(12));

/** Converts a factor to the part that is added to the unit's own value: 1.5 becomes 0.5. */
const toBonusFactor = (factor: number): number => Math.round((factor - 1) * 1000) / 1000;

/** Last level with raiders. The monsters of later ones are strong enough to reach the house. */
const LAST_RAID_LEVEL = 3;
/** A red monster that doesn't appear otherwise in these levels, so that players recognise the danger. */
const RAIDER: MonsterId = 2008;
const raidersOf = ({ id }: Level): number[] => (id <= LAST_RAID_LEVEL ? [RAIDER] : []);
/** Raiders push the first soldiers back to the house, where its arrows and the next heroes defeat them. */
const RAIDER_STRENGTH = { barrierHpParm: toBonusFactor(2.8), barrierAtkParm: toBonusFactor(4) };

/** Factors compared with a monster. */
const HOUSE_STRENGTH = { hp: 9, atk: 2.4 };

function bossesOf({ chapter: { midBoss, finalBoss }, index }: Level) {
  if (index === MID_BOSS_INDEX) return [{ column: Column.boss, unit: midBoss, strengthFactor: 1.4 }];
  if (index === LEVELS_IN_CHAPTER - 1)
    return [
      { column: Column.returningBoss, unit: midBoss, strengthFactor: 1.2 },
      { column: Column.boss, unit: finalBoss, strengthFactor: 1.7 },
    ];
  return [];
}

function enemiesOf(level: Level): LevelEnemyRow[] {
  const { id, course } = level;
  const { bossStrength = 1, houseHp = 1 } = COURSES[course];
  const strength = strengthOf(id);
  const toughness = toughnessAt(id);
  const createRow = (
    bornType: number,
    monsterType: number,
    bornMonster: number,
    factor = 1,
  ): LevelEnemyRow => {
    const isHouse = monsterType === MonsterType.house;
    // Tougher monsters have more hit points and attack less, so that their strength stays the same.
    const hp = strength * factor * (isHouse ? HOUSE_STRENGTH.hp * houseHp : toughness);
    const atk = (strength * factor * (isHouse ? HOUSE_STRENGTH.atk : 1)) / toughness;
    return {
      id: id * 100 + bornType,
      chapter: id,
      bornType,
      monsterType,
      bornMonster,
      hpParm: isHouse ? 0 : roundReproducibly(WAVE_GROWTH.hp * strength),
      atkParm: isHouse ? 0 : roundReproducibly(WAVE_GROWTH.atk * strength),
      barrierHpParm: toBonusFactor(hp),
      barrierAtkParm: toBonusFactor(atk),
    };
  };
  return [
    createRow(HOUSE_BORN_TYPE, MonsterType.house, UnitId.enemyHouse),
    ...monstersOf(level).map((unit, i) => createRow(bornTypeOf(course, i), MonsterType.common, unit)),
    ...bossesOf(level).map(({ column, unit, strengthFactor }) =>
      createRow(bornTypeOf(course, column), MonsterType.boss, unit, strengthFactor * bossStrength),
    ),
    ...raidersOf(level).map((unit) => ({
      ...createRow(bornTypeOf(course, Column.raider), MonsterType.common, unit),
      ...RAIDER_STRENGTH,
    })),
  ];
}
/** Level 0 is the prologue, a copy of the first level for the tutorial. */
export const chapterDungeonSetting: LevelEnemyRow[] = [
  ...enemiesOf({ ...levels[0], id: 0 }),
  ...levels.flatMap(enemiesOf),
];

const goldAt = (id: number): number => 230 * 1.035 ** getMilestoneAt(id);
/** Number of training books. It grows because camps require more and more. */
const bookCountAt = (id: number): number => 9 * 1.055 ** Math.max(0, getMilestoneAt(id) - 10);
/** Later levels differ less in difficulty, so each of them has smaller rewards. */
const LAST_EARLY_LEVEL = 20;
/** Returns a career whose books the level rewards. It depends on the index, so that all careers get books. */
const careerAt = (id: number, rewardIndex: number): number =>
  ((id * 2 + rewardIndex - 1) % careers.length) + 1;
/** Index of the reward for the second star, after those for waves. */
const STAR_REWARD_INDEX = 3;
/** From the second chapter on, levels reward books for all careers, because players repeat them for days. */
const createBookReward = (id: number, rewardIndex: number, count: number): string =>
  id <= LEVELS_IN_CHAPTER
    ? trainingBooks(careerAt(id, rewardIndex), count)
    : concatRewards(...careers.map((career) => trainingBooks(career, count / careers.length)));

/** Returns the heroes of the career that counters the level's leader. Their IDs are also those of their cards. */
function suggestedHeroes({ leader }: Level): string {
  const counterCareer = getStrongerCareer(monsterOf(leader).career);
  return heroes
    .filter(({ career }) => career === counterCareer)
    .map(({ id }) => id)
    .join('#');
}

/**
 * Every third milestone improves an outpost, and every 15th all of them. Returns "outpost:amount" for a level that
 * reaches such a milestone, and null for others.
 */
function findOutpostBonus(id: number): string | null {
  const milestone = Math.floor(getMilestoneAt(id));
  const isNew = milestone > Math.floor(getMilestoneAt(id - 1));
  if (!isNew || milestone % 3 !== 0) return null;
  if (milestone % 15 === 0) return `${ALL_OUTPOSTS}:500`;
  return ['1:10', '2:1', '3:1'][(milestone / 3) % 3];
}

/**
 * Returns the monsters that the level's dialog shows, the most important ones first. It has space for four without
 * scrolling. `Set` removes repetitions: the leader, and a mid-boss that is also the final boss.
 */
const shownMonstersOf = (level: Level): Set<number> =>
  new Set([
    ...bossesOf(level).map(({ unit }) => unit),
    level.leader,
    ...raidersOf(level),
    ...monstersOf(level),
  ]);

/** Reward for reaching a wave. */
interface WaveReward {
  wave: number;
  /** Multiplies `goldAt`. */
  goldFactor: number;
  /** Multiplies `bookCountAt`. */
  bookFactor?: number;
  /** Multiplies `bookCountAt`, for the blueprints of the house. */
  blueprintFactor?: number;
  /** Food for the guests of the tavern. */
  fishCount?: number;
}
/** The last waves of a level start with this one. */
const LATE_WAVE = WAVE_STARTS.length;
/** Counts as the wave of a victory. Defeats reach the one before at most. */
const VICTORY_WAVE = waveStarts.length + 1;
/** In the early levels, a defeat in the last waves pays as much as a victory. */
const EARLY_WAVE_REWARDS: WaveReward[] = [
  { wave: 1, goldFactor: 0.2 },
  { wave: 5, goldFactor: 0.2, bookFactor: 1 },
  { wave: LATE_WAVE, goldFactor: 0.2, bookFactor: 1, blueprintFactor: 0.7 },
];
/** In later levels, a victory pays about 1.5 times as much as a defeat in the last waves. */
const LATER_WAVE_REWARDS: WaveReward[] = [
  { wave: 1, goldFactor: 0.14 },
  { wave: 5, goldFactor: 0.14, bookFactor: 0.76 },
  { wave: LATE_WAVE, goldFactor: 0.12, bookFactor: 0.76, blueprintFactor: 0.6, fishCount: 1 },
  { wave: VICTORY_WAVE, goldFactor: 0.35, bookFactor: 0.8, blueprintFactor: 0.32, fishCount: 1 },
];
function getWaveRewards(id: number) {
  const isEarly = id <= LAST_EARLY_LEVEL;
  const rewards = isEarly ? EARLY_WAVE_REWARDS : LATER_WAVE_REWARDS;
  const hasGuests = id >= unlockLevelOf('Bartender');
  const rewardTexts = rewards.map(({ goldFactor, bookFactor = 0, blueprintFactor = 0, fishCount = 0 }, i) =>
    concatRewards(
      gold(goldAt(id) * goldFactor),
      bookFactor > 0 && createBookReward(id, i, bookCountAt(id) * bookFactor),
      blueprintFactor > 0 && trainingBooks(HOUSE, bookCountAt(id) * blueprintFactor),
      fishCount > 0 && hasGuests && item(Item.fish, fishCount),
    ),
  );
  return {
    maxWave: rewards.at(-1)!.wave,
    rewardLeastWave: rewards.map(({ wave }) => wave).join('#'),
    leastReward: rewardTexts.join('|'),
    waveReward: gold(goldAt(id) * (isEarly ? 0.03 : 0.02)),
  };
}

export const chapterSetting: CampaignLevelRow[] = [
  {
    id: 0,
    chapter: 0,
    name: '序章',
    chapterMap: 1,
    cost: 0,
    flag: 1,
    maxWave: WAVE_STARTS.length,
    rewardLeastWave: '1',
    leastReward: gold(100),
    waveReward: '',
    showMonster: '2001',
    test: 1,
  },
  ...levels.map((level): CampaignLevelRow => {
    const { id, chapter } = level;
    const outpostBonus = findOutpostBonus(id);
    return {
      id,
      chapter: chapter.id,
      name: String(id),
      chapterMap: Object.keys(BIOMES).indexOf(chapter.biome) + 1,
      cost: STAMINA_COST,
      ...getWaveRewards(id),
      showMonster: [...shownMonstersOf(level)].join('#'),
      leader: level.leader,
      suggestHero: suggestedHeroes(level),
      ...(outpostBonus && { adventureAdd: outpostBonus }),
    };
  }),
];

/** Heroes as level rewards, so that players regularly get new ones. */
const HERO_REWARDS: Record<number, number> = {
  2: 401,
  4: 102,
  6: 302,
  9: 502,
  13: 202,
  17: 402,
  22: 103,
  36: 303,
  53: 503,
};
const ALWAYS_EARNED = -1;
/** Health that the house must have left for each star, in percent. */
const STAR_CONDITIONS = [ALWAYS_EARNED, 50, 100] as const;
const getStarRewards = (id: number, index: number): string[] => {
  const hero = HERO_REWARDS[id] && heroCard(HERO_REWARDS[id]);
  const isLast = index === LEVELS_IN_CHAPTER - 1;
  if (id <= LAST_EARLY_LEVEL)
    return [
      hero || gold(goldAt(id) * 2),
      isLast || index === MID_BOSS_INDEX
        ? item(Item.recruitTicket)
        : trainingBooks(careerAt(id, STAR_REWARD_INDEX), bookCountAt(id) * 2),
      diamonds(isLast ? 50 : 20),
    ];
  return [
    hero || gold(goldAt(id) * 0.7),
    isLast ? item(Item.recruitTicket) : trainingBooks(careerAt(id, STAR_REWARD_INDEX), bookCountAt(id) * 0.7),
    diamonds(isLast ? 15 : 6),
  ];
};
export const dungeonStarRewardSetting: StarRewardRow[] = levels.flatMap(({ id, index }) =>
  getStarRewards(id, index).map((dungeonStarReward, i) => ({
    id: (id - 1) * 3 + i + 1,
    dungeonID: id,
    needNum: i + 1,
    condition: STAR_CONDITIONS[i],
    dungeonStarReward,
  })),
);

export const chapterRewardSetting: ChapterRewardRow[] = chapters.map(({ id, rewardHeroId }) => ({
  id,
  chapterReward:
    id * LEVELS_IN_CHAPTER <= LAST_EARLY_LEVEL
      ? concatRewards(
          heroCard(rewardHeroId!),
          diamonds(100 + 50 * id),
          item(Item.recruitTicket, 1 + id),
          chest(Chest.silver, 2),
        )
      : concatRewards(
          rewardHeroId !== undefined && heroCard(rewardHeroId),
          diamonds(100),
          item(Item.recruitTicket, 1 + Math.floor(id / 7)),
          chest(id > 5 ? Chest.gold : Chest.silver),
        ),
}));
