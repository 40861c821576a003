// Chapters of the campaign, with their monsters and bosses.

import type { BIOMES } from '../art/biomes';
import type { BossId, GiantId, MonsterId } from './monsters';

export interface Chapter {
  id: number;
  name: string;
  /** Landscape of the battlefield. */
  biome: keyof typeof BIOMES;
  /**
   * From weak to strong. Each level has four of them, and later levels use those further down the list. Neighbours
   * must have different careers, because a level of one career can't be won by the teams that it counters.
   */
  monsters: MonsterId[];
  /**
   * The most common monster of each level. From chapter 2 on, it fits the course in content/world/courses.ts, and
   * neighbouring levels need heroes of different careers.
   */
  leaders: (MonsterId | GiantId)[];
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
    leaders: [2001, 2001, 2001, 2002, 2002, 2003, 2003, 2003, 2004, 2004],
    midBoss: 3001,
    finalBoss: 3001,
    rewardHeroId: 304,
  },
  {
    id: 2,
    name: '枫叶林',
    biome: 'maples',
    monsters: [2003, 2008, 2016, 2014, 2009, 2015, 2013, 2007],
    leaders: [2009, 2014, 2008, 2101, 2016, 2007, 2014, 2006, 2101, 2003],
    midBoss: 3001,
    finalBoss: 3002,
    rewardHeroId: 203,
  },
  {
    id: 3,
    name: '白骨荒原',
    biome: 'desert',
    monsters: [2016, 2006, 2021, 2007, 2014, 2018, 2012, 2023],
    leaders: [2007, 2014, 2006, 2102, 2016, 2023, 2014, 2008, 2102, 2021],
    midBoss: 3002,
    finalBoss: 3004,
    rewardHeroId: 403,
  },
  {
    id: 4,
    name: '霜雪山口',
    biome: 'snow',
    monsters: [2010, 2011, 2022, 2020, 2023, 2012, 2029, 2025],
    leaders: [2023, 2020, 2010, 2103, 2012, 2023, 2020, 2010, 2103, 2011],
    midBoss: 3004,
    finalBoss: 3003,
    rewardHeroId: 503,
  },
  {
    id: 5,
    name: '熔岩裂谷',
    biome: 'lava',
    monsters: [2019, 2024, 2035, 2017, 2031, 2032, 2036, 2030],
    leaders: [2031, 2017, 2019, 2104, 2036, 2031, 2017, 2019, 2104, 2035],
    midBoss: 3003,
    finalBoss: 3006,
    rewardHeroId: 105,
  },
  {
    id: 6,
    name: '暗影王城',
    biome: 'nightCity',
    monsters: [2026, 2034, 2028, 2033, 2037, 2038, 2040, 2039],
    leaders: [2033, 2034, 2026, 2105, 2036, 2039, 2038, 2040, 2105, 2036],
    midBoss: 3005,
    finalBoss: 3008,
    rewardHeroId: 506,
  },
];

export const LEVELS_IN_CHAPTER = 10;
