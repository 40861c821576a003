// Chapters of the campaign, with their monsters and bosses.

import type { BIOMES } from '../art/biomes';
import { COURSES, type CourseName } from './courses';
import type { BossId, GiantId, MonsterId } from './monsters';

interface ChapterLevel {
  course: CourseName;
  leader: MonsterId | GiantId;
  /** True if the level is balanced for weaker teams, so that players can relax and win stars between hard levels. */
  isEasy?: boolean;
}

export interface Chapter {
  id: number;
  name: string;
  /** Landscape of the battlefield. */
  biome: keyof typeof BIOMES;
  /**
   * From weak to strong. Three of them accompany the leader of each level, and later levels use those further down the
   * list. Most neighbours must have different careers, because teams can't win a level in which all monsters counter them.
   */
  monsters: MonsterId[];
  /** In their order. From chapter 2 on, successive levels have different courses, and leaders of different careers. */
  levels: ChapterLevel[];
  /** Boss in the middle of the chapter. */
  midBoss: BossId;
  /** Boss at the end of the chapter. */
  finalBoss: BossId;
  /** Hero that the player gets for completing the chapter, if any. */
  rewardHeroId?: number;
}

export const chapters: Chapter[] = [
  {
    id: 1,
    name: '青草村',
    biome: 'meadow',
    monsters: [2001, 2002, 2003, 2005, 2004, 2006, 2007],
    levels: [
      { course: 'lesson', leader: 2001 },
      { course: 'lesson', leader: 2001 },
      { course: 'lesson', leader: 2001 },
      { course: 'lesson', leader: 2002 },
      { course: 'lesson', leader: 2002 },
      { course: 'lesson', leader: 2003 },
      { course: 'lesson', leader: 2003 },
      { course: 'lesson', leader: 2003 },
      { course: 'lesson', leader: 2004 },
      { course: 'lesson', leader: 2004 },
    ],
    midBoss: 3001,
    finalBoss: 3001,
    rewardHeroId: 304,
  },
  {
    id: 2,
    name: '枫叶林',
    biome: 'maples',
    monsters: [2003, 2008, 2016, 2014, 2009, 2015, 2013, 2007],
    levels: [
      { course: 'siege', leader: 2009 },
      { course: 'rush', leader: 2014 },
      { course: 'storms', leader: 2008 },
      { course: 'giants', leader: 2101 },
      { course: 'boss', leader: 2016 },
      { course: 'siege', leader: 2007 },
      { course: 'rush', leader: 2014 },
      { course: 'storms', leader: 2006 },
      { course: 'giants', leader: 2101 },
      { course: 'boss', leader: 2003 },
    ],
    midBoss: 3001,
    finalBoss: 3002,
    rewardHeroId: 203,
  },
  {
    id: 3,
    name: '白骨荒原',
    biome: 'desert',
    monsters: [2016, 2006, 2021, 2007, 2014, 2018, 2008, 2023],
    levels: [
      { course: 'pairs', leader: 2023, isEasy: true },
      { course: 'ambush', leader: 2008 },
      { course: 'siege', leader: 2007 },
      { course: 'rush', leader: 2014 },
      { course: 'vanguard', leader: 2021 },
      { course: 'giants', leader: 2102, isEasy: true },
      { course: 'flood', leader: 2006 },
      { course: 'elite', leader: 2016 },
      { course: 'storms', leader: 2008 },
      { course: 'duel', leader: 2021 },
    ],
    midBoss: 3002,
    finalBoss: 3004,
  },
  {
    id: 4,
    name: '荷叶水乡',
    biome: 'lotusPond',
    monsters: [2014, 2013, 2008, 2009, 2016, 2020, 2022, 2012],
    levels: [
      { course: 'giants', leader: 2101 },
      { course: 'flood', leader: 2016, isEasy: true },
      { course: 'elite', leader: 2013 },
      { course: 'pairs', leader: 2014 },
      { course: 'duel', leader: 2009 },
      { course: 'rush', leader: 2020 },
      { course: 'storms', leader: 2013 },
      { course: 'siege', leader: 2009 },
      { course: 'ambush', leader: 2012, isEasy: true },
      { course: 'boss', leader: 2008 },
    ],
    midBoss: 3001,
    finalBoss: 3005,
    rewardHeroId: 403,
  },
  {
    id: 5,
    name: '霜雪山口',
    biome: 'snow',
    monsters: [2010, 2011, 2022, 2020, 2023, 2012, 2029, 2025],
    levels: [
      { course: 'ambush', leader: 2020 },
      { course: 'storms', leader: 2010 },
      { course: 'flood', leader: 2011, isEasy: true },
      { course: 'elite', leader: 2023 },
      { course: 'boss', leader: 2029 },
      { course: 'siege', leader: 2023 },
      { course: 'giants', leader: 2103, isEasy: true },
      { course: 'rush', leader: 2020 },
      { course: 'pairs', leader: 2025 },
      { course: 'vanguard', leader: 2010 },
    ],
    midBoss: 3004,
    finalBoss: 3003,
  },
  {
    id: 6,
    name: '樱花山道',
    biome: 'sakura',
    monsters: [2008, 2020, 2021, 2023, 2024, 2028, 2018, 2033],
    levels: [
      { course: 'flood', leader: 2020 },
      { course: 'siege', leader: 2033 },
      { course: 'rush', leader: 2020 },
      { course: 'ambush', leader: 2028, isEasy: true },
      { course: 'vanguard', leader: 2021 },
      { course: 'storms', leader: 2008, isEasy: true },
      { course: 'pairs', leader: 2024 },
      { course: 'elite', leader: 2023 },
      { course: 'giants', leader: 2105 },
      { course: 'duel', leader: 2021 },
    ],
    midBoss: 3005,
    finalBoss: 3001,
  },
  {
    id: 7,
    name: '金沙海岸',
    biome: 'beach',
    monsters: [2020, 2023, 2021, 2017, 2024, 2031, 2018, 2028],
    levels: [
      { course: 'giants', leader: 2102, isEasy: true },
      { course: 'elite', leader: 2028 },
      { course: 'siege', leader: 2023 },
      { course: 'flood', leader: 2021 },
      { course: 'duel', leader: 2028 },
      { course: 'pairs', leader: 2024 },
      { course: 'ambush', leader: 2020 },
      { course: 'storms', leader: 2021, isEasy: true },
      { course: 'rush', leader: 2017 },
      { course: 'boss', leader: 2031 },
    ],
    midBoss: 3003,
    finalBoss: 3004,
    rewardHeroId: 503,
  },
  {
    id: 8,
    name: '蘑菇幽谷',
    biome: 'mushrooms',
    monsters: [2011, 2022, 2034, 2024, 2031, 2018, 2026, 2032],
    levels: [
      { course: 'storms', leader: 2024 },
      { course: 'rush', leader: 2034, isEasy: true },
      { course: 'giants', leader: 2101 },
      { course: 'elite', leader: 2031 },
      { course: 'boss', leader: 2011 },
      { course: 'flood', leader: 2026, isEasy: true },
      { course: 'siege', leader: 2031 },
      { course: 'pairs', leader: 2032 },
      { course: 'ambush', leader: 2011 },
      { course: 'vanguard', leader: 2026 },
    ],
    midBoss: 3002,
    finalBoss: 3007,
  },
  {
    id: 9,
    name: '熔岩裂谷',
    biome: 'lava',
    monsters: [2019, 2024, 2035, 2017, 2031, 2032, 2036, 2030],
    levels: [
      { course: 'flood', leader: 2036 },
      { course: 'giants', leader: 2104 },
      { course: 'pairs', leader: 2035, isEasy: true },
      { course: 'rush', leader: 2017 },
      { course: 'vanguard', leader: 2019 },
      { course: 'elite', leader: 2031 },
      { course: 'storms', leader: 2030 },
      { course: 'ambush', leader: 2017 },
      { course: 'siege', leader: 2031, isEasy: true },
      { course: 'duel', leader: 2024 },
    ],
    midBoss: 3004,
    finalBoss: 3006,
  },
  {
    id: 10,
    name: '烟雨竹林',
    biome: 'bamboo',
    monsters: [2006, 2016, 2014, 2013, 2008, 2023, 2017, 2012],
    levels: [
      { course: 'rush', leader: 2014 },
      { course: 'pairs', leader: 2023 },
      { course: 'ambush', leader: 2017 },
      { course: 'siege', leader: 2023, isEasy: true },
      { course: 'duel', leader: 2016 },
      { course: 'storms', leader: 2006 },
      { course: 'elite', leader: 2012, isEasy: true },
      { course: 'giants', leader: 2105 },
      { course: 'flood', leader: 2008 },
      { course: 'boss', leader: 2013 },
    ],
    midBoss: 3007,
    finalBoss: 3003,
    rewardHeroId: 105,
  },
  {
    id: 11,
    name: '麦浪农庄',
    biome: 'wheat',
    monsters: [2012, 2017, 2031, 2027, 2028, 2030, 2026, 2036],
    levels: [
      { course: 'storms', leader: 2028, isEasy: true },
      { course: 'ambush', leader: 2012 },
      { course: 'flood', leader: 2027 },
      { course: 'pairs', leader: 2036 },
      { course: 'boss', leader: 2031 },
      { course: 'giants', leader: 2101, isEasy: true },
      { course: 'siege', leader: 2031 },
      { course: 'rush', leader: 2027 },
      { course: 'elite', leader: 2030 },
      { course: 'vanguard', leader: 2026 },
    ],
    midBoss: 3006,
    finalBoss: 3002,
  },
  {
    id: 12,
    name: '水晶矿洞',
    biome: 'crystalCave',
    monsters: [2011, 2012, 2023, 2018, 2026, 2025, 2034, 2036],
    levels: [
      { course: 'flood', leader: 2012 },
      { course: 'elite', leader: 2023, isEasy: true },
      { course: 'giants', leader: 2105 },
      { course: 'ambush', leader: 2036 },
      { course: 'vanguard', leader: 2026 },
      { course: 'pairs', leader: 2034 },
      { course: 'storms', leader: 2025 },
      { course: 'siege', leader: 2023, isEasy: true },
      { course: 'rush', leader: 2034 },
      { course: 'duel', leader: 2011 },
    ],
    midBoss: 3003,
    finalBoss: 3005,
  },
  {
    id: 13,
    name: '花灯夜市',
    biome: 'lanternMarket',
    monsters: [2020, 2021, 2022, 2033, 2026, 2027, 2032, 2040],
    levels: [
      { course: 'siege', leader: 2033 },
      { course: 'rush', leader: 2020 },
      { course: 'elite', leader: 2026, isEasy: true },
      { course: 'giants', leader: 2104 },
      { course: 'duel', leader: 2027 },
      { course: 'ambush', leader: 2021, isEasy: true },
      { course: 'pairs', leader: 2032 },
      { course: 'flood', leader: 2040 },
      { course: 'storms', leader: 2021 },
      { course: 'boss', leader: 2033 },
    ],
    midBoss: 3002,
    finalBoss: 3001,
  },
  {
    id: 14,
    name: '极光冰原',
    biome: 'aurora',
    monsters: [2034, 2025, 2029, 2031, 2026, 2036, 2028, 2037],
    levels: [
      { course: 'ambush', leader: 2036 },
      { course: 'pairs', leader: 2026 },
      { course: 'flood', leader: 2034 },
      { course: 'elite', leader: 2025, isEasy: true },
      { course: 'boss', leader: 2031 },
      { course: 'storms', leader: 2029 },
      { course: 'siege', leader: 2031 },
      { course: 'rush', leader: 2034 },
      { course: 'giants', leader: 2103, isEasy: true },
      { course: 'vanguard', leader: 2028 },
    ],
    midBoss: 3005,
    finalBoss: 3007,
  },
  {
    id: 15,
    name: '月夜绿洲',
    biome: 'moonOasis',
    monsters: [2028, 2033, 2030, 2027, 2026, 2036, 2038, 2035],
    levels: [
      { course: 'rush', leader: 2038, isEasy: true },
      { course: 'elite', leader: 2030 },
      { course: 'ambush', leader: 2036 },
      { course: 'flood', leader: 2027 },
      { course: 'vanguard', leader: 2033 },
      { course: 'giants', leader: 2102 },
      { course: 'storms', leader: 2026, isEasy: true },
      { course: 'siege', leader: 2033 },
      { course: 'pairs', leader: 2028 },
      { course: 'duel', leader: 2035 },
    ],
    midBoss: 3001,
    finalBoss: 3004,
    rewardHeroId: 506,
  },
  {
    id: 16,
    name: '珊瑚海底',
    biome: 'coralReef',
    monsters: [2020, 2011, 2019, 2024, 2033, 2034, 2028, 2029],
    levels: [
      { course: 'pairs', leader: 2028 },
      { course: 'siege', leader: 2033, isEasy: true },
      { course: 'storms', leader: 2019 },
      { course: 'giants', leader: 2104 },
      { course: 'duel', leader: 2034 },
      { course: 'elite', leader: 2024, isEasy: true },
      { course: 'ambush', leader: 2020 },
      { course: 'flood', leader: 2011 },
      { course: 'rush', leader: 2020 },
      { course: 'boss', leader: 2029 },
    ],
    midBoss: 3004,
    finalBoss: 3005,
  },
  {
    id: 17,
    name: '齿轮古城',
    biome: 'clockwork',
    monsters: [2012, 2023, 2032, 2011, 2020, 2019, 2036, 2028],
    levels: [
      { course: 'siege', leader: 2023 },
      { course: 'flood', leader: 2012 },
      { course: 'pairs', leader: 2032, isEasy: true },
      { course: 'storms', leader: 2028 },
      { course: 'boss', leader: 2020 },
      { course: 'ambush', leader: 2036 },
      { course: 'rush', leader: 2020 },
      { course: 'elite', leader: 2019, isEasy: true },
      { course: 'giants', leader: 2105 },
      { course: 'vanguard', leader: 2011 },
    ],
    midBoss: 3003,
    finalBoss: 3006,
  },
  {
    id: 18,
    name: '幽魂墓园',
    biome: 'graveyard',
    monsters: [2021, 2024, 2034, 2018, 2026, 2033, 2028, 2038],
    levels: [
      { course: 'storms', leader: 2024 },
      { course: 'rush', leader: 2038 },
      { course: 'ambush', leader: 2021 },
      { course: 'flood', leader: 2034, isEasy: true },
      { course: 'vanguard', leader: 2026 },
      { course: 'giants', leader: 2101, isEasy: true },
      { course: 'siege', leader: 2033 },
      { course: 'pairs', leader: 2028 },
      { course: 'elite', leader: 2033 },
      { course: 'duel', leader: 2021 },
    ],
    midBoss: 3002,
    finalBoss: 3004,
  },
  {
    id: 19,
    name: '云上遗迹',
    biome: 'skyRuins',
    monsters: [2027, 2024, 2039, 2036, 2032, 2040, 2025, 2033],
    levels: [
      { course: 'pairs', leader: 2027, isEasy: true },
      { course: 'siege', leader: 2039 },
      { course: 'elite', leader: 2040 },
      { course: 'ambush', leader: 2036 },
      { course: 'duel', leader: 2024 },
      { course: 'flood', leader: 2040 },
      { course: 'giants', leader: 2103 },
      { course: 'rush', leader: 2027 },
      { course: 'storms', leader: 2025, isEasy: true },
      { course: 'boss', leader: 2033 },
    ],
    midBoss: 3003,
    finalBoss: 3007,
  },
  {
    id: 20,
    name: '暗影王城',
    biome: 'nightCity',
    monsters: [2026, 2034, 2028, 2033, 2037, 2038, 2040, 2039, 2036],
    levels: [
      { course: 'elite', leader: 2026 },
      { course: 'pairs', leader: 2036, isEasy: true },
      { course: 'siege', leader: 2033 },
      { course: 'rush', leader: 2038 },
      { course: 'boss', leader: 2039 },
      { course: 'ambush', leader: 2034 },
      { course: 'storms', leader: 2040, isEasy: true },
      { course: 'flood', leader: 2036 },
      { course: 'giants', leader: 2105 },
      { course: 'duel', leader: 2028 },
    ],
    midBoss: 3005,
    finalBoss: 3008,
  },
];

export const LEVELS_IN_CHAPTER = 10;
/** Level of each chapter in which its first boss appears, from 0. He returns in the last one. */
export const MID_BOSS_INDEX = 4;

/** Returns a level of the campaign by its number, from 1. Returns undefined after the last one. */
export const findLevel = (number: number): ChapterLevel | undefined =>
  chapters[Math.floor((number - 1) / LEVELS_IN_CHAPTER)]?.levels[(number - 1) % LEVELS_IN_CHAPTER];

/** Returns what is wrong with the bosses of a level. */
function findMistake({ course: name }: ChapterLevel, index: number): string | undefined {
  const course = COURSES[name];
  const isLast = index === LEVELS_IN_CHAPTER - 1;
  if ((isLast || index === MID_BOSS_INDEX) && course.bossWave === undefined)
    return `its boss needs a course with a bossWave, unlike "${name}"`;
  if (isLast && course.returningBossWave === undefined)
    return `the returning boss needs a course with a returningBossWave, unlike "${name}"`;
}
for (const [chapterIndex, { id, levels }] of chapters.entries()) {
  if (id !== chapterIndex + 1) throw new Error(`chapter ${id} must have the ID ${chapterIndex + 1}`);
  if (levels.length !== LEVELS_IN_CHAPTER)
    throw new Error(`chapter ${id} has ${levels.length} levels instead of ${LEVELS_IN_CHAPTER}`);
  for (const [index, level] of levels.entries()) {
    const mistake = findMistake(level, index);
    if (mistake) throw new Error(`chapter ${id}, level ${index + 1}: ${mistake}`);
  }
}
