// Battles of random teams, strengths, levels and inputs, each played twice and once more from its record.

import { CAMP_STATS } from '../../content/world/strength';
import { randomFrom } from '../../src/base/randomUtil';
import { PLAYER } from '../../src/battle/define/camps';
import type { BattleEnterParam } from '../../src/battle/define/enterParam';
import { skillOf } from '../../src/battle/mode/fighters';
import { ChallengeAbyssData, LevelData } from '../../src/data/levelData';
import { rowsOf } from '../../src/data/tables';
import { AnomalyDetector } from './anomalyDetector';
import { type Outcome, play } from './play';
import { levelParam, RANDOM_PLAYER, SimulatedPlayer } from './simulatedPlayer';
import type { Team } from './teams';
import { towerParam } from './tower';

const TACTIC_COUNT = 3;
/** The highest floor, far above the last one of the tables. */
const MAX_FLOOR = 100;
/** The most floors that a run has climbed before. Longer runs are rare. */
const MAX_CLIMBED = 12;

interface RandomReport {
  won: number;
  /** Seeds whose runs differ, or that reported something. */
  faulty: { seed: number; what: string }[];
  cpuMs: number;
  battleMs: number;
  /** The hash of each battle's final state. */
  hashes: string[];
}

/** A battle on a level or a floor. Many teams are too weak for theirs. */
function randomBattle(seed: number): BattleEnterParam {
  const random = randomFrom(seed);
  const draw = (max: number): number => Math.floor(random.nextFloat() * max);
  const some = <T>(all: readonly T[], count: number): T[] => {
    const left = [...all];
    return Array.from({ length: count }, () => left.splice(draw(left.length), 1)[0]);
  };
  const heroes = rowsOf('heroBasicSetting').map(({ id }) => id);
  const team = (size = 3 + draw(3)): Team => ({
    heroes: some(heroes, size),
    level: 1 + draw(CAMP_STATS.topLevel),
    star: 1 + draw(31),
  });
  const param =
    draw(3) === 0
      ? towerParam(team(ChallengeAbyssData.constantCfg.heroNum), 1 + draw(MAX_FLOOR), draw(MAX_CLIMBED), seed)
      : levelParam(team(), some(LevelData.getCopyList(), 1)[0].id, seed);
  const tactics = some(rowsOf('fightSkillBasicSetting'), TACTIC_COUNT);
  param.campInfo[PLAYER].roleInfoList!.at(-1)!.skillInfo = {
    skillInfoList: tactics.map(({ id }) => skillOf(id, 1 + draw(10))),
  };
  return param;
}

export function playRandomBattles(count: number, firstSeed: number, again = true): RandomReport {
  const report: RandomReport = { won: 0, faulty: [], cpuMs: 0, battleMs: 0, hashes: [] };
  for (let seed = firstSeed; seed < firstSeed + count; seed++) {
    const param = randomBattle(seed);
    const watchman = new AnomalyDetector();
    const live = (): Outcome => {
      const player = new SimulatedPlayer(seed, RANDOM_PLAYER);
      return play(param, {
        toleratesFailedScripts: true,
        player: {
          act(scene, tick) {
            watchman.check(scene, tick);
            player.act(scene, tick);
          },
        },
      });
    };
    const first = live();
    report.hashes.push(first.hash);
    if (first.winCamp === PLAYER) report.won++;
    if (!again) continue;
    const second = live();
    const replay = play(param, { inputs: first.inputs, toleratesFailedScripts: true });
    const what =
      first.faults[0] ??
      watchman.anomaly ??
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
