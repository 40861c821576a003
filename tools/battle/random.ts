// Checks determinism with random battles: each is simulated twice, and replayed from its recorded inputs.

import { TRAINING_CAMP_STATS } from '../../content/world/strength';
import { createSeededRandom } from '../../src/base/randomUtil';
import type { BattleConfig } from '../../src/battle/define/battleConfig';
import { PLAYER_CAMP } from '../../src/battle/define/camps';
import { createSkillRecord } from '../../src/battle/mode/playerRoles';
import { ChallengeAbyssData, LevelData } from '../../src/data/levelData';
import { rowsOf } from '../../src/data/tables';
import { AnomalyDetector } from './anomalyDetector';
import { type Outcome, play } from './play';
import { createLevelParam, RANDOM_PLAYER, SimulatedPlayer } from './simulatedPlayer';
import type { Team } from './teams';
import { createTowerParam } from './tower';

/** Number of random tactics that the player can use. */
const TACTIC_COUNT = 3;
const MAX_TACTIC_LEVEL = 10;
const MAX_STAR = 31;
/** Highest random floor. The tables end earlier, and the last row then applies to all floors above. */
const MAX_FLOOR = 100;
/** Random runs have cleared fewer floors than this. Longer runs are rare. */
const MAX_CLEARED_FLOORS = 12;

interface RandomBattleReport {
  wonCount: number;
  /** Seeds with different results, errors or anomalies. */
  failures: { seed: number; message: string }[];
  /** Computing time of the replays. */
  cpuMs: number;
  /** Duration of the battles in simulated time. */
  battleMs: number;
  /** Hash of each battle's final state. */
  hashes: string[];
}

/** Creates a random battle in a level or tower floor. Many are impossible to win. */
function createRandomBattle(seed: number): BattleConfig {
  const random = createSeededRandom(seed);
  const randomInt = (max: number): number => Math.floor(random.nextFloat() * max);
  const pickRandomItems = <T>(items: readonly T[], count: number): T[] => {
    const remainingItems = [...items];
    return Array.from({ length: count }, () => remainingItems.splice(randomInt(remainingItems.length), 1)[0]);
  };
  const heroes = rowsOf('heroBasicSetting').map(({ id }) => id);
  const createRandomTeam = (size = 3 + randomInt(3)): Team => ({
    heroes: pickRandomItems(heroes, size),
    level: 1 + randomInt(TRAINING_CAMP_STATS.maxLevel),
    star: 1 + randomInt(MAX_STAR),
  });
  const param =
    randomInt(3) === 0
      ? createTowerParam(
          createRandomTeam(ChallengeAbyssData.constantCfg.heroNum),
          1 + randomInt(MAX_FLOOR),
          randomInt(MAX_CLEARED_FLOORS),
          seed,
        )
      : createLevelParam(createRandomTeam(), pickRandomItems(LevelData.getCopyList(), 1)[0].id, seed);
  const tactics = pickRandomItems(rowsOf('fightSkillBasicSetting'), TACTIC_COUNT);
  // The last role is the leader, who uses the tactics.
  const leader = param.campInfo[PLAYER_CAMP].roleInfoList!.at(-1)!;
  leader.skillInfo = {
    skillInfoList: tactics.map(({ id }) => createSkillRecord(id, 1 + randomInt(MAX_TACTIC_LEVEL))),
  };
  return param;
}

/** Simulates battles with successive seeds. `verify` repeats and replays each of them. */
export function playRandomBattles(count: number, firstSeed: number, verify = true): RandomBattleReport {
  const report: RandomBattleReport = { wonCount: 0, failures: [], cpuMs: 0, battleMs: 0, hashes: [] };
  for (let seed = firstSeed; seed < firstSeed + count; seed++) {
    const param = createRandomBattle(seed);
    const detector = new AnomalyDetector(); // Checks both runs.
    const playLive = (): Outcome => {
      const player = new SimulatedPlayer(seed, RANDOM_PLAYER);
      return play(param, {
        toleratesFailedScripts: true,
        player: {
          act(scene, tick) {
            detector.check(scene, tick);
            player.act(scene, tick);
          },
        },
      });
    };
    const firstRun = playLive();
    report.hashes.push(firstRun.hash);
    if (firstRun.winCamp === PLAYER_CAMP) report.wonCount++;
    if (!verify) continue;
    // The same inputs must lead to the same result, played again as well as replayed from the record.
    const secondRun = playLive();
    const replay = play(param, { inputs: firstRun.inputs, toleratesFailedScripts: true });
    const message = [
      firstRun.errors[0],
      detector.anomaly,
      secondRun.hash !== firstRun.hash && 'two runs differ',
      replay.hash !== firstRun.hash && 'its record differs',
    ].find(Boolean);
    if (message) report.failures.push({ seed, message });
    report.cpuMs += replay.cpuMs;
    report.battleMs += replay.battleMs;
  }
  return report;
}
