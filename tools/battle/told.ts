// What is told beside the numbers that are written down: how the game is for players of several kinds.

import { campFor, FIRST_LEVELS } from '../../content/world/strength';
import { type Habits, PLAIN, THINKING } from './level';
import { BATTLE_SECONDS, type Bout, type Search } from './needed';
import { inProcesses } from './processes';

const average = (all: number[]): number => all.reduce((sum, each) => sum + each, 0) / all.length;
const upTo = (count: number): number[] => Array.from({ length: count }, (_, i) => i + 1);
/** Battles for each thing that is told beside the numbers. */
const SOME = 8;

/** The first ten can hardly be lost, but for stars; of the others somebody who has just come loses some. */
export async function tellFirstLevels(seed: number): Promise<void> {
  const habits: Habits[] = [{ cards: 'any', tactics: 'never' }, THINKING];
  const bouts = FIRST_LEVELS.flatMap((_, i) =>
    habits.flatMap((player) =>
      upTo(SOME).map((n): Bout => {
        const level = i + 1;
        return {
          fight: { level, player, tactics: [9001] },
          camp: Math.round(campFor(level)),
          seed: seed + n,
        };
      }),
    ),
  );
  const left = await inProcesses<number>('worker.ts', bouts, {
    what: 'playing the first levels',
    seconds: BATTLE_SECONDS,
  });
  for (const i of FIRST_LEVELS.keys()) {
    const [careless, thinking] = [0, 1].map((n) =>
      average(left.slice((2 * i + n) * SOME).slice(0, SOME)).toFixed(0),
    );
    console.log(
      `levels ${i + 1}: careless cards leave ${careless} % of the house, fitting ones ${thinking} %`,
    );
  }
}
/** Level of the camps when the tower opens. */
const AT_FIRST = 27;
const HIGHEST = 15;
export async function tellFirstRuns(seed: number): Promise<void> {
  const bouts = upTo(SOME).flatMap((n) =>
    upTo(HIGHEST).map(
      (floor): Bout => ({ fight: { floor, climbed: floor - 1 }, camp: AT_FIRST, seed: seed + n }),
    ),
  );
  const left = await inProcesses<number>('worker.ts', bouts, {
    what: 'playing first runs of the tower',
    seconds: BATTLE_SECONDS,
  });
  const ends = upTo(SOME).map((n) => 1 + left.slice((n - 1) * HIGHEST, n * HIGHEST).indexOf(0));
  console.log(`floors: first runs with camps of ${AT_FIRST} end on ${ends.sort((a, b) => a - b).join(', ')}`);
}

const PLAYERS: Record<string, Habits> = {
  'any cards': { cards: 'any', tactics: 'anywhere' },
  'heroes first, then the rarest card': PLAIN,
  '… without any tactic': { ...PLAIN, tactics: 'never' },
  '… well aimed tactics': { ...PLAIN, tactics: 'aimed' },
  '… cards that fit': { ...PLAIN, cards: 'fitting' },
  'who thinks': THINKING,
};
const LEVELS = [15, 20, 25, 30, 35, 40, 45, 52, 60];

/** Camps that each kind of player needs in nine levels. */
export async function tellPlayers(seed: number): Promise<void> {
  const common = { battles: 24, seed, doubt: 15 };
  const searches = Object.values(PLAYERS).flatMap((player) =>
    LEVELS.map((level): Search => ({ fight: { level, player }, expected: campFor(level), ...common })),
  );
  const needed = await inProcesses<number>('worker.ts', searches, {
    what: `playing as ${Object.keys(PLAYERS).length} kinds of players`,
    seconds: common.battles * BATTLE_SECONDS,
  });
  const row = (name: string, cells: number[]): string =>
    `| ${name.padEnd(36)}${cells.map((cell) => `| ${cell.toFixed(0).padStart(4)} `).join('')}|`;
  console.log(row('level', LEVELS));
  for (const [i, name] of Object.keys(PLAYERS).entries())
    console.log(row(name, needed.slice(i * LEVELS.length, (i + 1) * LEVELS.length)));
}
