// Additional reports of the balancing: how difficult the game is for different types of players.

import { FIRST_LEVEL_STRENGTHS, getExpectedCampLevel } from '../../content/world/strength';
import type { BattleSetup, CampLevelSearch } from './campSearch';
import { mapInProcesses } from './processPool';
import { AVERAGE_PLAYER, type PlayStyle, SKILLED_PLAYER } from './simulatedPlayer';

const average = (values: number[]): number => values.reduce((sum, value) => sum + value, 0) / values.length;
/** Returns the numbers from 1 to `count`. */
const rangeTo = (count: number): number[] => Array.from({ length: count }, (_, i) => i + 1);
const splitIntoGroups = <T>(values: T[], size: number): T[][] =>
  rangeTo(values.length / size).map((n) => values.slice((n - 1) * size, n * size));
/** Battles per reported value. */
const SEED_COUNT = 8;

const CARELESS_PLAYER: PlayStyle = { cards: 'random', tactics: 'never' };
/** Returns the usual level of a new player's camps. */
const getFirstCampLevel = (level: number): number => Math.round(1 + 1.4 * (level - 1));

/** Prints how much of the house remains in the first levels, whose difficulty is set by hand. */
export async function reportFirstLevels(seed: number): Promise<void> {
  const levels = rangeTo(FIRST_LEVEL_STRENGTHS.length);
  const playStyles = [CARELESS_PLAYER, SKILLED_PLAYER];
  const setups: BattleSetup[] = [];
  for (const level of levels) {
    const campLevel = getFirstCampLevel(level);
    for (const player of playStyles)
      for (const n of rangeTo(SEED_COUNT))
        setups.push({ scenario: { level, player, tactics: [9001] }, campLevel, seed: seed + n });
  }
  const houseHp = await mapInProcesses<number>('ratingWorker.ts', setups, {
    label: 'simulating the first levels',
  });
  // The results have the order of `setups`: by level, then by play style, then by seed.
  const averages = splitIntoGroups(houseHp, SEED_COUNT).map((values) => average(values).toFixed(0));
  for (const [i, [carelessHp, skilledHp]] of splitIntoGroups(averages, playStyles.length).entries())
    console.log(
      `levels ${levels[i]}: careless cards leave ${carelessHp} % of the house, fitting ones ${skilledHp} %`,
    );
}

/** Usual camp level when the tower is unlocked. */
const CAMP_LEVEL_AT_TOWER = 27;
/** Simulated runs end here at the latest. */
const MAX_FLOOR = 15;
/** Prints on which floor the first runs in the tower end. */
export async function reportFirstRuns(seed: number): Promise<void> {
  const setups = rangeTo(SEED_COUNT).flatMap((n) =>
    rangeTo(MAX_FLOOR).map(
      (floor): BattleSetup => ({
        scenario: { floor, clearedFloors: floor - 1 },
        campLevel: CAMP_LEVEL_AT_TOWER,
        seed: seed + n,
      }),
    ),
  );
  const houseHp = await mapInProcesses<number>('ratingWorker.ts', setups, {
    label: 'simulating first runs in the tower',
  });
  // Each seed is a run from floor 1 to `MAX_FLOOR`. It ends with the first lost battle, which leaves 0 hit points.
  const lastFloors = splitIntoGroups(houseHp, MAX_FLOOR).map((hpByFloor) => {
    const lostFloorIndex = hpByFloor.indexOf(0);
    return lostFloorIndex === -1 ? MAX_FLOOR : lostFloorIndex + 1;
  });
  console.log(
    `floors: first runs with camps of ${CAMP_LEVEL_AT_TOWER} end on ${lastFloors.sort((a, b) => a - b).join(', ')}`,
  );
}

/** Play styles by the name in the table. */
const PLAY_STYLES: Record<string, PlayStyle> = {
  'any cards': { cards: 'random', tactics: 'random' },
  'heroes first, then the rarest card': AVERAGE_PLAYER,
  '… without any tactic': { ...AVERAGE_PLAYER, tactics: 'never' },
  '… well aimed tactics': { ...AVERAGE_PLAYER, tactics: 'aimed' },
  '… cards that fit': { ...AVERAGE_PLAYER, cards: 'best' },
  'skilled player': SKILLED_PLAYER,
};
const REPORTED_LEVELS = [15, 20, 30, 45, 60, 80, 100, 150, 200];

/** Prints the camp levels that each type of player needs to win half of the battles, in nine levels. */
export async function reportPlayers(seed: number): Promise<void> {
  const searches = Object.values(PLAY_STYLES).flatMap((player) =>
    REPORTED_LEVELS.map(
      (level): CampLevelSearch => ({
        scenario: { level, player },
        battleCount: 24,
        seed,
        expectedLevel: getExpectedCampLevel(level),
        uncertainty: 15,
      }),
    ),
  );
  const requiredLevels = await mapInProcesses<number>('ratingWorker.ts', searches, {
    label: `simulating ${Object.keys(PLAY_STYLES).length} types of players`,
  });
  const formatRow = (name: string, values: number[]): string => {
    const cells = values.map((value) => value.toFixed(0).padStart(4));
    return `| ${[name.padEnd(35), ...cells].join(' | ')} |`;
  };
  console.log(formatRow('level', REPORTED_LEVELS));
  const rows = splitIntoGroups(requiredLevels, REPORTED_LEVELS.length);
  for (const [i, name] of Object.keys(PLAY_STYLES).entries()) console.log(formatRow(name, rows[i]));
}
