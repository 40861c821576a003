// Numbers that the balance of all fights hangs on. `npm run battle` shows what they do.

import { type Career, HeroCareer } from '../../src/data/careers';
import type { Style, TierOf } from './monsters';

/** A camp at level 1; heroes take their share of it. The top level is a year away. */
export const CAMP_STATS = { hp: 1500, atk: 100, growth: 1.04, topLevel: 200 };
/** The player's house at level 1: it stands long enough for its arrows and the next soldiers to save it. */
export const HOUSE_STATS = { hp: 125000, atk: 120 };

interface CareerStats {
  /** Shares of the camp's hit points and attack, in percent. */
  hp: number;
  atk: number;
  speed: number;
  range: number;
  /** ms between two dispatches. */
  dispatch: number;
}
const { Sword, Pike, Archer, Cavalry, Sorcerer } = HeroCareer;
export const CAREERS: Record<Career, CareerStats> = {
  [Sword]: { hp: 134, atk: 95, speed: 72, range: 62, dispatch: 11600 },
  [Pike]: { hp: 124, atk: 112, speed: 70, range: 105, dispatch: 11600 },
  [Archer]: { hp: 68, atk: 84, speed: 66, range: 270, dispatch: 11600 },
  [Cavalry]: { hp: 104, atk: 106, speed: 128, range: 66, dispatch: 12100 },
  [Sorcerer]: { hp: 68, atk: 100, speed: 62, range: 235, dispatch: 12700 },
};

/** How strong heroes of each quality are, in percent: from white to cyan. */
export const QUALITY_PERCENT = [0, 86, 93, 100, 109, 120, 133, 148];
/** Each star adds so many percent of that strength. */
export const STAR_PERCENT = 5;
export const MAX_STARS = [0, 10, 15, 20, 25, 31, 31, 31];

export const MONSTER_TIERS: Record<TierOf<Style>, { hp: number; atk: number }> = {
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
interface FightingStyle {
  hp: number;
  atk: number;
  speed: number;
  range: number;
}
export const STYLES: Record<Style, FightingStyle> = {
  claw: { hp: 100, atk: 100, speed: 62, range: 62 },
  runner: { hp: 62, atk: 80, speed: 118, range: 58 },
  guard: { hp: 150, atk: 80, speed: 48, range: 62 },
  thrust: { hp: 100, atk: 100, speed: 58, range: 105 },
  shoot: { hp: 62, atk: 95, speed: 56, range: 240 },
  hurl: { hp: 70, atk: 90, speed: 54, range: 230 },
  burst: { hp: 70, atk: 95, speed: 96, range: 60 },
  charge: { hp: 115, atk: 105, speed: 104, range: 64 },
  burn: { hp: 72, atk: 95, speed: 54, range: 215 },
  freeze: { hp: 78, atk: 88, speed: 54, range: 215 },
  poison: { hp: 95, atk: 85, speed: 56, range: 85 },
  mend: { hp: 80, atk: 75, speed: 52, range: 215 },
  summon: { hp: 88, atk: 85, speed: 50, range: 215 },
  boss: { hp: 100, atk: 100, speed: 42, range: 105 },
};

/**
 * How strong the monsters of the first levels are, chosen by hand. The first ten levels can hardly be lost; then the
 * monsters grow as the camps of somebody who has just come. Where a boss waits, the others are weaker.
 */
export const FIRST_LEVELS = [
  0.45, 0.6, 0.95, 1.35, 1.4, 1.55, 1.7, 1.9, 1.95, 1.6, 2.3, 2.65, 2.95, 3.3, 3.6, 4.5, 5.7, 7.1, 8.5, 7,
  10.3, 12, 16,
];
/**
 * [level, level of the camps]: what players have on the first levels, and what later levels ask for. With such camps,
 * half of the battles are won. The steps follow how players grow: the most in the second week.
 * `npm run battle -- --days 90` shows how they get on.
 */
const LEVELS: StrengthCurve = [
  [1, 1],
  [10, 14],
  [19, 25],
  [22, 42],
  [30, 68],
  [40, 97],
  [50, 123],
  [60, 154],
];
/** The same for the floors of the tower, which is climbed for months. */
const FLOORS: StrengthCurve = [
  [1, 14],
  [10, 38],
  [20, 62],
  [30, 90],
  [60, 180],
];

type StrengthCurve = [place: number, camp: number][];
const interpolate = (steps: StrengthCurve) => (place: number) => {
  // Beyond the last step its line goes on.
  const next = Math.max(
    1,
    steps.findIndex(([to], i) => to >= place || i === steps.length - 1),
  );
  const [[from, camp], [to, last]] = steps.slice(next - 1);
  return camp + ((last - camp) * (place - from)) / (to - from);
};
export const campLevelFor = interpolate(LEVELS);
export const campLevelForFloor = interpolate(FLOORS);
