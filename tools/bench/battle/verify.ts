// How fast the server checks a level that somebody has played.

import { verifyRun } from '../../../src/battle/mode/runBattle';
import { installSourceContent } from '../../battle/content';
import { play } from '../../battle/play';
import { levelParam, SimulatedPlayer } from '../../battle/simulatedPlayer';
import type { Result } from '../result';

const TEAM = { heroes: [101, 103, 201, 302, 401], level: 10, star: 1 };
const LEVELS = [1, 3, 5, 8, 10];
/** The fastest round counts: played time doesn't slow down with a busy machine. */
const ROUNDS = 3;
const GOAL = 8000;

export async function benchVerify(isShort = false): Promise<Result[]> {
  await installSourceContent();
  // Time counts for each fighter: how many fight, and how long, is up to whoever writes levels.
  let fought = 0;
  let checked = 0;
  const levels = isShort ? [1] : LEVELS;
  for (const chapter of levels) {
    const param = levelParam(TEAM, chapter, chapter);
    let roles = 0;
    const { inputs, ticks, battleMs } = play(param, {
      player: new SimulatedPlayer(chapter),
      onTick: (state) => (roles += Object.keys(state.roles).length),
    });
    const times = Array.from({ length: ROUNDS }, () => {
      const started = performance.now();
      if (!verifyRun(param, inputs)) throw new Error(`level ${chapter} has no end`);
      return performance.now() - started;
    });
    checked += Math.min(...times);
    fought += (roles / ticks) * battleMs;
  }
  return [
    {
      what: `${levels.length} levels, checked`,
      value: `${(checked / 1000).toFixed(2)} s`,
      baseline: `${(fought / 1000).toFixed(0)} s fought by all roles together`,
      ratio: fought / checked,
      goal: `ratio from ${GOAL}`,
      good: fought / checked >= GOAL,
    },
  ];
}
