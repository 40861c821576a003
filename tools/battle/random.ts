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
/** Random tower battles start after fewer cleared floors than this. */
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
  const pickRandomItem = <T>(items: readonly T[]): T => items[randomInt(items.length)];
  const pickRandomItems = <T>(items: readonly T[], count: number): T[] => {
    const remainingItems = [...items];
    const pickedItems: T[] = [];
    for (let i = 0; i < count; i++)
      pickedItems.push(...remainingItems.splice(randomInt(remainingItems.length), 1));
    return pickedItems;
  };
  const heroes = rowsOf('heroBasicSetting').map(({ id }) => id);
  const createRandomTeam = (size: number): Team => ({
    heroes: pickRandomItems(heroes, size),
    level: 1 + randomInt(TRAINING_CAMP_STATS.maxLevel),
    star: 1 + randomInt(MAX_STAR),
  });
  const createRandomFloor = (): BattleConfig => {
    const team = createRandomTeam(ChallengeAbyssData.constantCfg.heroNum);
    const floor = 1 + randomInt(MAX_FLOOR);
    return createTowerParam(team, { floor, clearedFloors: randomInt(MAX_CLEARED_FLOORS), seed });
  };
  const createRandomLevel = (): BattleConfig => {
    const team = createRandomTeam(3 + randomInt(3));
    return createLevelParam(team, { level: pickRandomItem(LevelData.getCopyList()).id, seed });
  };
  const isTower = randomInt(3) === 0;
  const param = isTower ? createRandomFloor() : createRandomLevel();
  const tactics = pickRandomItems(rowsOf('fightSkillBasicSetting'), TACTIC_COUNT);
  // The last role is the leader, who uses the tactics.
  const leader = param.campInfo[PLAYER_CAMP].roleInfoList!.at(-1)!;
  leader.skillInfo = {
    skillInfoList: tactics.map(({ id }) => createSkillRecord(id, 1 + randomInt(MAX_TACTIC_LEVEL))),
  };
  return param;
}

/** Simulates a battle with a player who acts randomly. */
function playRandomly(param: BattleConfig, seed: number, detector: AnomalyDetector): Outcome {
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
}

/**
 * Simulates battles with successive seeds. `verify` also repeats each battle with the same player, and replays its recorded
 * inputs. Both must lead to the same result.
 */
export function playRandomBattles(count: number, firstSeed: number, verify = true): RandomBattleReport {
  const report: RandomBattleReport = { wonCount: 0, failures: [], cpuMs: 0, battleMs: 0, hashes: [] };
  for (let seed = firstSeed; seed < firstSeed + count; seed++) {
    const param = createRandomBattle(seed);
    const detector = new AnomalyDetector(); // Checks both runs.
    const firstRun = playRandomly(param, seed, detector);
    report.hashes.push(firstRun.hash);
    if (firstRun.winCamp === PLAYER_CAMP) report.wonCount++;
    if (!verify) continue;
    const secondRun = playRandomly(param, seed, detector);
    const replay = play(param, { inputs: firstRun.inputs, toleratesFailedScripts: true });
    const messages = firstRun.errors.slice(0, 1);
    if (detector.anomaly) messages.push(detector.anomaly);
    if (secondRun.hash !== firstRun.hash) messages.push('two runs differ');
    if (replay.hash !== firstRun.hash) messages.push('its record differs');
    // Later messages are often consequences of the first one.
    if (messages.length > 0) report.failures.push({ seed, message: messages[0] });
    report.cpuMs += replay.cpuMs;
    report.battleMs += replay.battleMs;
  }
  return report;
}
