// Main parameters of the battle balance. `npm run battle` shows their effects.

import { type Career, HeroCareer } from '../../src/data/careers';
import { findLevel } from './chapters';
import type { FightingStyle, Tier } from './monsters';

/**
 * Attributes of a training camp at level 1. `CAREERS` defines the percentage that its heroes get. Players need about a year to
 * reach the top level.
 */
export const TRAINING_CAMP_STATS = {
  hp: 1500,
  atk: 100,
  /** Factor per level. */
  growth: 1.04,
  maxLevel: 200,
};
/**
 * Attributes of the player's house at level 1. It survives long enough for its arrows and the next soldiers to save
 * it.
 */
export const HOUSE_STATS = { hp: 125000, atk: 120 };

interface CareerStats {
  /** Percentages of the camp's health and attack. */
  hp: number;
  atk: number;
  /** Logic units per second. */
  speed: number;
  /** Attack range in logic units. */
  range: number;
  /** Time in ms until the camp sends the hero into battle again. */
  dispatchIntervalMs: number;
}
const { Sword, Pike, Archer, Cavalry, Sorcerer } = HeroCareer;
export const CAREERS: Record<Career, CareerStats> = {
  [Sword]: { hp: 134, atk: 95, speed: 72, range: 62, dispatchIntervalMs: 11600 },
  [Pike]: { hp: 124, atk: 112, speed: 70, range: 105, dispatchIntervalMs: 11600 },
  [Archer]: { hp: 68, atk: 84, speed: 66, range: 270, dispatchIntervalMs: 11600 },
  [Cavalry]: { hp: 104, atk: 106, speed: 128, range: 66, dispatchIntervalMs: 12100 },
  [Sorcerer]: { hp: 68, atk: 100, speed: 62, range: 235, dispatchIntervalMs: 12700 },
};

/** Strength of heroes by quality, in percent. The first quality is at index 1. */
export const QUALITY_PERCENT = [0, 86, 93, 100, 109, 120, 133, 148];
/** Additional strength per star, in percent. */
export const STAR_PERCENT = 5;
/** Maximum number of stars by quality. The first quality is at index 1. */
export const MAX_STARS = [0, 10, 15, 20, 25, 31, 31, 31];

/** Health and attack by tier. Tiers from 6 to 9 are bosses. */
export const MONSTER_TIERS: Record<Tier, { hp: number; atk: number }> = {
  1: { hp: 450, atk: 38 },
  2: { hp: 640, atk: 48 },
  3: { hp: 900, atk: 58 },
  4: { hp: 1230, atk: 70 },
  5: { hp: 1620, atk: 84 },
  6: { hp: 9750, atk: 120 },
  7: { hp: 12300, atk: 138 },
  8: { hp: 15750, atk: 158 },
  9: { hp: 20250, atk: 180 },
};
/**
 * Health and attack are percentages of the monster's tier. Speed is in logic units per second, range in logic units.
 */
interface StyleStats {
  hp: number;
  atk: number;
  speed: number;
  range: number;
}
export const FIGHTING_STYLES: Record<FightingStyle, StyleStats> = {
  melee: { hp: 100, atk: 100, speed: 62, range: 62 },
  runner: { hp: 62, atk: 80, speed: 118, range: 58 },
  guard: { hp: 150, atk: 80, speed: 48, range: 62 },
  thrust: { hp: 100, atk: 100, speed: 58, range: 105 },
  shoot: { hp: 62, atk: 95, speed: 56, range: 240 },
  throw: { hp: 70, atk: 90, speed: 54, range: 230 },
  selfDestruct: { hp: 70, atk: 95, speed: 96, range: 60 },
  charge: { hp: 115, atk: 105, speed: 104, range: 64 },
  burn: { hp: 72, atk: 95, speed: 54, range: 215 },
  freeze: { hp: 78, atk: 88, speed: 54, range: 215 },
  poison: { hp: 95, atk: 85, speed: 56, range: 85 },
  heal: { hp: 80, atk: 75, speed: 52, range: 215 },
  summon: { hp: 88, atk: 85, speed: 50, range: 215 },
  giant: { hp: 900, atk: 430, speed: 42, range: 105 },
  boss: { hp: 100, atk: 100, speed: 42, range: 105 },
};

/** Strength of the monsters in the first levels, which teach the game and are almost impossible to lose. */
export const FIRST_LEVEL_STRENGTHS = [0.45, 0.6, 0.95, 1.35, 1.4, 1.55, 1.7, 1.9, 1.95, 1.6];
/**
 * [level, camp level] for the later levels. With these camps, half of the battles are won by the teams that
 * `npm run battle -- --balance levels` simulates. Free players have better heroes and tactics, so they win with lower
 * camps. They win 20 to 35 levels on the first day. With three sessions a day, about five a day follow, and the last one
 * after a month. `npm run battle -- --days 30` simulates them.
 */
const CAMP_LEVEL_BY_LEVEL: Curve = [
  [11, 2],
  [15, 9],
  [22, 27.6],
  [44, 50],
  [101, 106],
  [165, 161],
  [200, 186],
];
/** Number of camp levels by which easy levels are easier. */
const EASY_LEVEL_DISCOUNT = 7;
/** [floor, camp level] for the tower, which takes players months. */
const CAMP_LEVEL_BY_FLOOR: Curve = [
  [1, 12.5],
  [10, 36.5],
  [20, 60.5],
  [30, 88.5],
  [60, 178.5],
];

/** Points that are joined by straight lines. */
export type Curve = [level: number, value: number][];
/** Returns a function for the values of a curve. */
export const interpolate = (curve: Curve) => (level: number) => {
  // The first and the last section are continued beyond the curve.
  const innerPoints = curve.slice(1, -1);
  const sectionIndex = innerPoints.filter(([pointLevel]) => pointLevel < level).length;
  const [startLevel, startValue] = curve[sectionIndex];
  const [endLevel, endValue] = curve[sectionIndex + 1];
  return startValue + ((endValue - startValue) * (level - startLevel)) / (endLevel - startLevel);
};
/** Returns the expected camp level without the discount of easy levels. */
const getUsualCampLevel = interpolate(CAMP_LEVEL_BY_LEVEL);
/** Returns the camp level for which a level is balanced. The first levels have `FIRST_LEVEL_STRENGTHS` instead. */
export const getExpectedCampLevel = (level: number): number =>
  getUsualCampLevel(level) - (findLevel(level)?.isEasy ? EASY_LEVEL_DISCOUNT : 0);
/** Returns the camp level for which a floor of the tower is balanced. */
export const getExpectedCampLevelOfFloor = interpolate(CAMP_LEVEL_BY_FLOOR);
