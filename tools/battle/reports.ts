// Additional reports of the balancing: how difficult the game is for different types of players.

import { FIRST_LEVEL_STRENGTHS, getExpectedCampLevel } from '../../content/world/strength';
import type { BattleSetup, CampLevelSearch } from './campSearch';
import { mapInProcesses } from './processPool';
import { AVERAGE_PLAYER, type PlayStyle, SKILLED_PLAYER } from './simulatedPlayer';

const average = (values: number[]): number => values.reduce((sum, value) => sum + value, 0) / values.length;
/** Returns the numbers from 1 to `count`. */
const rangeTo = (count: number): number[] => Array.from({ length: count }, (_, i) => i + 1);
/** Battles per reported value. */
const SEED_COUNT = 8;

/** Prints how much of the house remains in the first levels, whose difficulty is set by hand. */
export async function reportFirstLevels(seed: number): Promise<void> {
  const playStyles: PlayStyle[] = [{ cards: 'random', tactics: 'never' }, SKILLED_PLAYER];
  const setups = FIRST_LEVEL_STRENGTHS.flatMap((_, i) =>
    playStyles.flatMap((player) =>
      rangeTo(SEED_COUNT).map((n): BattleSetup => {
        const level = i + 1;
        return {
          scenario: { level, player, tactics: [9001] },
          campLevel: Math.round(getExpectedCampLevel(level)),
          seed: seed + n,
        };
      }),
    ),
  );
  const houseHp = await mapInProcesses<number>('ratingWorker.ts', setups, {
    label: 'simulating the first levels',
  });
  for (const i of FIRST_LEVEL_STRENGTHS.keys()) {
    // The results are ordered by level, then by play style, then by seed.
    const [randomCardsHp, bestCardsHp] = [0, 1].map((n) =>
      average(houseHp.slice((2 * i + n) * SEED_COUNT).slice(0, SEED_COUNT)).toFixed(0),
    );
    console.log(
      `levels ${i + 1}: careless cards leave ${randomCardsHp} % of the house, fitting ones ${bestCardsHp} %`,
    );
  }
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
  const lastFloors = rangeTo(SEED_COUNT).map((n) => {
    // The results are ordered by seed, then by floor. 0 hit points mean a lost battle.
    const lostFloorIndex = houseHp.slice((n - 1) * MAX_FLOOR, n * MAX_FLOOR).indexOf(0);
    return lostFloorIndex < 0 ? MAX_FLOOR : lostFloorIndex + 1;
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
const REPORTED_LEVELS = [15, 20, 25, 30, 35, 40, 45, 52, 60];

/** Prints the camp levels that each type of player needs to win half of the battles, in nine levels. */
export async function reportPlayers(seed: number): Promise<void> {
  // The uncertainty of `expectedLevel` is in camp levels.
  const common = { battleCount: 24, seed, uncertainty: 15 };
  const searches = Object.values(PLAY_STYLES).flatMap((player) =>
    REPORTED_LEVELS.map(
      (level): CampLevelSearch => ({
        scenario: { level, player },
        expectedLevel: getExpectedCampLevel(level),
        ...common,
      }),
    ),
  );
  const requiredLevels = await mapInProcesses<number>('ratingWorker.ts', searches, {
    label: `simulating ${Object.keys(PLAY_STYLES).length} types of players`,
  });
  const formatRow = (name: string, campLevels: number[]): string =>
    `| ${name.padEnd(36)}${campLevels.map((campLevel) => `| ${campLevel.toFixed(0).padStart(4)} `).join('')}|`;
  console.log(formatRow('level', REPORTED_LEVELS));
  for (const [i, name] of Object.keys(PLAY_STYLES).entries())
    console.log(
      formatRow(name, requiredLevels.slice(i * REPORTED_LEVELS.length, (i + 1) * REPORTED_LEVELS.length)),
    );
}
