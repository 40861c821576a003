// How fast the server checks a level that somebody has played.

import { verifyRun } from '../../../src/battle/mode/runBattle';
import { useContent } from '../../battle/content';
import { CardPlayer, levelParam } from '../../battle/level';
import { type Outcome, play } from '../../battle/play';
import type { Result } from '../result';

const TEAM = { heroes: [101, 103, 201, 302, 401], level: 10, star: 1 };
const LEVELS = [1, 3, 5, 8, 10];
/** The fastest counts: played time doesn't slow down with a busy machine. */
const ROUNDS = 3;

export async function benchVerify(): Promise<Result[]> {
  await useContent();
  let played = 0;
  let checked = 0;
  for (const chapter of LEVELS) {
    const param = levelParam(TEAM, chapter, chapter);
    const { battleMs, inputs }: Outcome = play(param, { player: new CardPlayer(chapter) });
    const times = Array.from({ length: ROUNDS }, () => {
      const started = performance.now();
      if (!verifyRun(param, inputs)) throw new Error(`level ${chapter} has no end`);
      return performance.now() - started;
    });
    checked += Math.min(...times);
    played += battleMs;
  }
  return [
    {
      what: `${LEVELS.length} levels, checked`,
      value: `${(checked / 1000).toFixed(2)} s`,
      baseline: `${(played / 1000).toFixed(0)} s played`,
      ratio: played / checked,
      goal: 'ratio from 300',
      good: played / checked >= 300,
    },
  ];
}
