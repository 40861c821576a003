// The way of the campaign: its lands and who holds them.

import type { LANDS } from '../art/battlefield';

export interface Chapter {
  id: number;
  name: string;
  land: keyof typeof LANDS;
  /** Weak ones first: each level brings four of them, further down the list from level to level. */
  monsters: number[];
  /** Waits in the middle of the chapter … */
  captain: number;
  /** … and at its end. */
  master: number;
}

export const chapters: Chapter[] = [
  {
    id: 1,
    name: '青草村',
    land: 'meadow',
    monsters: [2001, 2002, 2003, 2005, 2004, 2006, 2007],
    captain: 3001,
    master: 3001,
  },
  {
    id: 2,
    name: '枫叶林',
    land: 'autumn',
    monsters: [2003, 2008, 2016, 2014, 2009, 2015, 2007, 2013],
    captain: 3001,
    master: 3002,
  },
  {
    id: 3,
    name: '白骨荒原',
    land: 'desert',
    monsters: [2006, 2016, 2014, 2021, 2007, 2012, 2018, 2023],
    captain: 3002,
    master: 3004,
  },
  {
    id: 4,
    name: '霜雪山口',
    land: 'snow',
    monsters: [2010, 2020, 2011, 2022, 2012, 2023, 2025, 2029],
    captain: 3004,
    master: 3003,
  },
  {
    id: 5,
    name: '熔岩裂谷',
    land: 'lava',
    monsters: [2019, 2017, 2024, 2031, 2032, 2030, 2035, 2036],
    captain: 3003,
    master: 3006,
  },
  {
    id: 6,
    name: '暗影王城',
    land: 'shadow',
    monsters: [2026, 2028, 2034, 2033, 2037, 2038, 2039, 2040],
    captain: 3005,
    master: 3008,
  },
];
export const LEVELS_IN_CHAPTER = 10;
