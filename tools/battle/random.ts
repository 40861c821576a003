// Battles of random teams, strengths, levels and inputs, each played twice and once more from its record.

import { RandomUtil } from '../../src/base/randomUtil';
import { rowsOf } from '../../src/data/tables';
import { duelParam } from './duel';
import { CardPlayer, levelParam } from './level';
import { type Outcome, play } from './play';
import type { Team } from './teams';
import { Watchman } from './watchman';

const LEVELS = 10;

interface RandomReport {
  battles: number;
  /** Seeds whose runs differ, or that reported something. */
  faulty: { seed: number; what: string }[];
  cpuMs: number;
  battleMs: number;
  /** Of the final states, by battle. */
  hashes: string[];
}

export function playRandom(count: number, firstSeed: number, again = true): RandomReport {
  const heroes = rowsOf('heroBasicSetting').map(({ id }) => id);
  const report: RandomReport = { battles: count, faulty: [], cpuMs: 0, battleMs: 0, hashes: [] };
  for (let seed = firstSeed; seed < firstSeed + count; seed++) {
    const random = new RandomUtil(1103515245, 12345, 2147483647, seed);
    const draw = (most: number): number => Math.floor(random.nextFloat() * most);
    const team = (): Team => {
      const left = [...heroes];
      const size = 3 + draw(3);
      const chosen = Array.from({ length: size }, () => left.splice(draw(left.length), 1)[0]);
      return { heroes: chosen, level: 1 + draw(60), star: 1 + draw(31) };
    };
    const isDuel = draw(3) === 0;
    const param = isDuel ? duelParam([team(), team()], seed) : levelParam(team(), 1 + draw(LEVELS), seed);
    const watchman = new Watchman();
    const live = (): Outcome => {
      const player = isDuel ? null : new CardPlayer(seed, true);
      return play(param, {
        player: {
          act(scene, tick) {
            watchman.look(scene, tick);
            player?.act(scene, tick);
          },
        },
      });
    };
    const first = live();
    report.hashes.push(first.hash);
    if (!again) continue;
    const second = live();
    const replay = play(param, { inputs: first.inputs });
    const what =
      first.faults[0] ??
      watchman.found ??
      (second.hash !== first.hash
        ? 'two runs differ'
        : replay.hash !== first.hash
          ? 'its record differs'
          : '');
    if (what) report.faulty.push({ seed, what });
    report.cpuMs += replay.cpuMs;
    report.battleMs += replay.battleMs;
  }
  return report;
}
