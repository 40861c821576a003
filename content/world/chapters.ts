// Chapters of the campaign, with their monsters and bosses.

import type { BIOMES } from '../art/biomes';
import type { BossId, MonsterId } from './monsters';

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
    midBoss: 3001,
    finalBoss: 3001,
    rewardHeroId: 304,
  },
  {
    id: 2,
    name: '枫叶林',
    biome: 'maples',
    monsters: [2003, 2008, 2016, 2014, 2009, 2015, 2013, 2007],
    midBoss: 3001,
    finalBoss: 3002,
    rewardHeroId: 203,
  },
  {
    id: 3,
    name: '白骨荒原',
    biome: 'desert',
    monsters: [2016, 2006, 2021, 2007, 2014, 2018, 2012, 2023],
    midBoss: 3002,
    finalBoss: 3004,
    rewardHeroId: 403,
  },
  {
    id: 4,
    name: '霜雪山口',
    biome: 'snow',
    monsters: [2010, 2011, 2022, 2020, 2023, 2012, 2029, 2025],
    midBoss: 3004,
    finalBoss: 3003,
    rewardHeroId: 503,
  },
  {
    id: 5,
    name: '熔岩裂谷',
    biome: 'lava',
    monsters: [2019, 2024, 2035, 2017, 2031, 2032, 2036, 2030],
    midBoss: 3003,
    finalBoss: 3006,
    rewardHeroId: 105,
  },
  {
    id: 6,
    name: '暗影王城',
    biome: 'nightCity',
    monsters: [2026, 2034, 2028, 2033, 2037, 2038, 2040, 2039],
    midBoss: 3005,
    finalBoss: 3008,
    rewardHeroId: 506,
  },
];

export const LEVELS_IN_CHAPTER = 10;
