// Chapters of the campaign, with their monsters and bosses.

import type { BIOMES } from '../art/biomes';
import { COURSES, type CourseName } from './courses';
import type { BossId, GiantId, MonsterId } from './monsters';

interface ChapterLevel {
  course: CourseName;
  leader: MonsterId | GiantId;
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
  /** Hero that the player gets for completing the chapter. */
  rewardHeroId: number;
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
    monsters: [2016, 2006, 2021, 2007, 2014, 2018, 2012, 2023],
    levels: [
      { course: 'siege', leader: 2007 },
      { course: 'rush', leader: 2014 },
      { course: 'storms', leader: 2006 },
      { course: 'giants', leader: 2102 },
      { course: 'boss', leader: 2016 },
      { course: 'siege', leader: 2023 },
      { course: 'rush', leader: 2014 },
      { course: 'storms', leader: 2008 },
      { course: 'giants', leader: 2102 },
      { course: 'boss', leader: 2021 },
    ],
    midBoss: 3002,
    finalBoss: 3004,
    rewardHeroId: 403,
  },
  {
    id: 4,
    name: '霜雪山口',
    biome: 'snow',
    monsters: [2010, 2011, 2022, 2020, 2023, 2012, 2029, 2025],
    levels: [
      { course: 'siege', leader: 2023 },
      { course: 'rush', leader: 2020 },
      { course: 'storms', leader: 2010 },
      { course: 'giants', leader: 2103 },
      { course: 'boss', leader: 2012 },
      { course: 'siege', leader: 2023 },
      { course: 'rush', leader: 2020 },
      { course: 'storms', leader: 2010 },
      { course: 'giants', leader: 2103 },
      { course: 'boss', leader: 2011 },
    ],
    midBoss: 3004,
    finalBoss: 3003,
    rewardHeroId: 503,
  },
  {
    id: 5,
    name: '熔岩裂谷',
    biome: 'lava',
    monsters: [2019, 2024, 2035, 2017, 2031, 2032, 2036, 2030],
    levels: [
      { course: 'siege', leader: 2031 },
      { course: 'rush', leader: 2017 },
      { course: 'storms', leader: 2019 },
      { course: 'giants', leader: 2104 },
      { course: 'boss', leader: 2036 },
      { course: 'siege', leader: 2031 },
      { course: 'rush', leader: 2017 },
      { course: 'storms', leader: 2019 },
      { course: 'giants', leader: 2104 },
      { course: 'boss', leader: 2035 },
    ],
    midBoss: 3003,
    finalBoss: 3006,
    rewardHeroId: 105,
  },
  {
    id: 6,
    name: '暗影王城',
    biome: 'nightCity',
    monsters: [2026, 2034, 2028, 2033, 2037, 2038, 2040, 2039],
    levels: [
      { course: 'siege', leader: 2033 },
      { course: 'rush', leader: 2034 },
      { course: 'storms', leader: 2026 },
      { course: 'giants', leader: 2105 },
      { course: 'boss', leader: 2036 },
      { course: 'siege', leader: 2039 },
      { course: 'rush', leader: 2038 },
      { course: 'storms', leader: 2040 },
      { course: 'giants', leader: 2105 },
      { course: 'boss', leader: 2036 },
    ],
    midBoss: 3005,
    finalBoss: 3008,
    rewardHeroId: 506,
  },
];

export const LEVELS_IN_CHAPTER = 10;
/** Level of each chapter in which its first boss appears, from 0. He returns in the last one. */
export const MID_BOSS_INDEX = 4;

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
