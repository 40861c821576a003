// What is told beside the numbers that are written down: how the game is for players of several kinds.

import { campLevelFor, FIRST_LEVELS } from '../../content/world/strength';
import { BATTLE_SECONDS, type BattleSetup, type Search } from './campSearch';
import { mapInProcesses } from './processPool';
import { AVERAGE_PLAYER, type PlayStyle, SKILLED_PLAYER } from './simulatedPlayer';

const average = (all: number[]): number => all.reduce((sum, each) => sum + each, 0) / all.length;
const upTo = (count: number): number[] => Array.from({ length: count }, (_, i) => i + 1);
/** Battles for each thing that is told beside the numbers. */
const SEED_COUNT = 8;

/** The first ten can hardly be lost, but for stars; of the others somebody who has just come loses some. */
export async function reportFirstLevels(seed: number): Promise<void> {
  const habits: PlayStyle[] = [{ cards: 'any', tactics: 'never' }, SKILLED_PLAYER];
  const bouts = FIRST_LEVELS.flatMap((_, i) =>
    habits.flatMap((player) =>
      upTo(SEED_COUNT).map((n): BattleSetup => {
        const level = i + 1;
        return {
          fight: { level, player, tactics: [9001] },
          camp: Math.round(campLevelFor(level)),
          seed: seed + n,
        };
      }),
    ),
  );
  const left = await mapInProcesses<number>('worker.ts', bouts, {
    label: 'playing the first levels',
    seconds: BATTLE_SECONDS,
  });
  for (const i of FIRST_LEVELS.keys()) {
    const [careless, thinking] = [0, 1].map((n) =>
      average(left.slice((2 * i + n) * SEED_COUNT).slice(0, SEED_COUNT)).toFixed(0),
    );
    console.log(
      `levels ${i + 1}: careless cards leave ${careless} % of the house, fitting ones ${thinking} %`,
    );
  }
}
/** Level of the camps when the tower opens. */
const CAMP_LEVEL_AT_TOWER = 27;
const MAX_FLOOR = 15;
export async function reportFirstRuns(seed: number): Promise<void> {
  const bouts = upTo(SEED_COUNT).flatMap((n) =>
    upTo(MAX_FLOOR).map(
      (floor): BattleSetup => ({
        fight: { floor, climbed: floor - 1 },
        camp: CAMP_LEVEL_AT_TOWER,
        seed: seed + n,
      }),
    ),
  );
  const left = await mapInProcesses<number>('worker.ts', bouts, {
    label: 'playing first runs of the tower',
    seconds: BATTLE_SECONDS,
  });
  const ends = upTo(SEED_COUNT).map((n) => 1 + left.slice((n - 1) * MAX_FLOOR, n * MAX_FLOOR).indexOf(0));
  console.log(
    `floors: first runs with camps of ${CAMP_LEVEL_AT_TOWER} end on ${ends.sort((a, b) => a - b).join(', ')}`,
  );
}

const PLAYERS: Record<string, PlayStyle> = {
  'any cards': { cards: 'any', tactics: 'anywhere' },
  'heroes first, then the rarest card': AVERAGE_PLAYER,
  '… without any tactic': { ...AVERAGE_PLAYER, tactics: 'never' },
  '… well aimed tactics': { ...AVERAGE_PLAYER, tactics: 'aimed' },
  '… cards that fit': { ...AVERAGE_PLAYER, cards: 'fitting' },
  'who thinks': SKILLED_PLAYER,
};
const LEVELS = [15, 20, 25, 30, 35, 40, 45, 52, 60];

/** Camps that each kind of player needs in nine levels. */
export async function reportPlayers(seed: number): Promise<void> {
  const common = { battles: 24, seed, doubt: 15 };
  const searches = Object.values(PLAYERS).flatMap((player) =>
    LEVELS.map((level): Search => ({ fight: { level, player }, expected: campLevelFor(level), ...common })),
  );
  const needed = await mapInProcesses<number>('worker.ts', searches, {
    label: `playing as ${Object.keys(PLAYERS).length} kinds of players`,
    seconds: common.battles * BATTLE_SECONDS,
  });
  const row = (name: string, cells: number[]): string =>
    `| ${name.padEnd(36)}${cells.map((cell) => `| ${cell.toFixed(0).padStart(4)} `).join('')}|`;
  console.log(row('level', LEVELS));
  for (const [i, name] of Object.keys(PLAYERS).entries())
    console.log(row(name, needed.slice(i * LEVELS.length, (i + 1) * LEVELS.length)));
}
