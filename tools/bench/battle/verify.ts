// Speed at which the server verifies battles.

import { computeBattleEnd } from '../../../src/battle/mode/runBattle';
import { installSourceContent } from '../../battle/content';
import { play } from '../../battle/play';
import { createLevelParam, SimulatedPlayer } from '../../battle/simulatedPlayer';
import type { BenchmarkResult } from '../result';

const TEAM = { heroes: [101, 103, 201, 302, 401], level: 10, star: 1 };
const LEVELS = [1, 3, 5, 8, 10];
/** Only the fastest round counts, because a busy host slows down the verification, but not the battle time. */
const ROUNDS = 3;
const MIN_RATIO = 8000;

export async function benchVerify(isSmokeTest = false): Promise<BenchmarkResult[]> {
  await installSourceContent();
  // Sum up the battle time of all roles, because the number of roles and the duration depend on the level design.
  let totalRoleTimeMs = 0;
  let verifyMs = 0;
  const levels = isSmokeTest ? [1] : LEVELS;
  for (const chapter of levels) {
    const param = createLevelParam(TEAM, chapter, chapter);
    let roleTicks = 0;
    const { inputs, ticks, battleMs } = play(param, {
      player: new SimulatedPlayer(chapter),
      onTick: (state) => (roleTicks += Object.keys(state.roles).length),
    });
    const times = Array.from({ length: ROUNDS }, () => {
      const start = performance.now();
      if (!computeBattleEnd(param, inputs)) throw new Error(`level ${chapter} didn't end`);
      return performance.now() - start;
    });
    verifyMs += Math.min(...times);
    totalRoleTimeMs += (roleTicks / ticks) * battleMs;
  }
  return [
    {
      label: `verification of ${levels.length} levels`,
      value: `${(verifyMs / 1000).toFixed(2)} s`,
      baseline: `${(totalRoleTimeMs / 1000).toFixed(0)} s of role time`,
      ratio: totalRoleTimeMs / verifyMs,
      limit: `ratio from ${MIN_RATIO}`,
      isMet: totalRoleTimeMs / verifyMs >= MIN_RATIO,
    },
  ];
}
