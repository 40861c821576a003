// How strong the camps must be for a level, and how much that depends on who plays: the level of camps with which half of
// the battles are won.

import { CardPlayer, type Habits, levelParam, PLAIN, THINKING } from './level';
import { play } from './play';
import { inProcesses } from './processes';

/** As the team of somebody who plays for some weeks. */
const HEROES = [103, 104, 203, 204, 303, 304, 403, 503];
const STAR = 8;
const TOP_CAMP = 120;
/** So many levels more turn even chances into three to one. */
const EDGE = 2;
/** How far off an expected camp may easily be. */
const DOUBT = 8;

/**
 * Each battle says how likely every level of camps is the one where half are won; the next is fought at their mean, so
 * that the first ones halve what is left.
 */
export function campNeeded(
  chapter: number,
  habits: Habits,
  battles: number,
  seed: number,
  expected?: number,
): number {
  let camp = expected ?? TOP_CAMP / 2;
  let likely = Array.from({ length: TOP_CAMP + 1 }, (_, needed) =>
    expected ? Math.exp(-(((needed - expected) / DOUBT) ** 2)) : 1,
  );
  for (let i = 0; i < battles; i++) {
    const level = Math.max(1, Math.round(camp));
    const param = levelParam({ heroes: HEROES, level, star: STAR }, chapter, seed + i);
    const sign = play(param, { player: new CardPlayer(seed + i, habits) }).winCamp === 1 ? 1 : -1;
    likely = likely.map((chance, needed) => chance / (1 + Math.exp((sign * (needed - level)) / EDGE)));
    const total = likely.reduce((sum, chance) => sum + chance, 0);
    camp = likely.reduce((sum, chance, needed) => sum + needed * chance, 0) / total;
  }
  return camp;
}

const KINDS: Record<string, Habits> = {
  'any cards': { cards: 'any', tactics: 'anywhere' },
  'heroes first, then the rarest card': PLAIN,
  '… without any tactic': { ...PLAIN, tactics: 'never' },
  '… well aimed tactics': { ...PLAIN, tactics: 'aimed' },
  '… cards that fit': { ...PLAIN, cards: 'fitting' },
  'who thinks': THINKING,
};
const LEVELS = [15, 20, 25, 30, 35, 40, 45, 52, 60];

export const neededBy = (chapter: number, runs: number, seed: number): number[] =>
  Object.values(KINDS).map((habits) => campNeeded(chapter, habits, runs, seed));

/** All kinds of players in nine levels. */
export async function tellNeeded(runs: number, seed: number): Promise<string> {
  const common = ['--needed', '--runs', String(runs), '--seed', String(seed)];
  const levels = await inProcesses<number[]>(LEVELS.map((level) => [...common, '--chapter', String(level)]));
  const line = (name: string, cells: (string | number)[]): string =>
    `| ${name.padEnd(36)}${cells.map((cell) => `| ${String(cell).padStart(4)} `).join('')}|`;
  return [
    line('level', LEVELS),
    ...Object.keys(KINDS).map((name, kind) =>
      line(
        name,
        levels.map(([needed]) => needed[kind].toFixed(0)),
      ),
    ),
  ].join('\n');
}
