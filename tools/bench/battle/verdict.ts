// Time that players wait for the result of the longest battle after a server start, and the number of battles that
// a core can verify.

import { setQuiet } from '../../../server/log';
import { replayPartially, verifyBattle } from '../../../server/rules/battle/verifyPool';
import { gzipText } from '../../../src/base/gzipUtils';
import type { PlayerInput, UserCtlData } from '../../../src/battle/core/record/recordModelBase';
import { PLAYER_CAMP } from '../../../src/battle/define/camps';
import { InputType } from '../../../src/battle/mode/playerInputs';
import { installBuiltContent } from '../../battle/content';
import { play } from '../../battle/play';
import { createLevelParam, SimulatedPlayer } from '../../battle/simulatedPlayer';
import { type BenchmarkResult, formatMs } from '../result';

/** Team of all battles. */
const TEAM = { heroes: [101, 103, 201, 302, 401], level: 10, star: 1 };
/** The team wins some of these levels and loses others. The longest battle is in between. */
const LEVEL_COUNT = 20;
/** Interval at which clients send intermediate results. */
const PARTIAL_RESULT_TICKS = 900;
// Players whose battles are verified. Separate IDs prevent that one's intermediate results speed up another.
const [FIRST_USER_ID, SECOND_USER_ID, OTHER_USER_ID, FIRST_SIMULTANEOUS_USER_ID] = [1, 2, 3, 4];
const SIMULTANEOUS_LEVELS = [1, 3, 5, 8, 10];
/** Number of battles that end simultaneously. A single thread verifies them. */
const SIMULTANEOUS_BATTLES = 40;

const compress = (data: object | null): Uint8Array => gzipText(JSON.stringify(data));

/** Measures how many battles a core verifies per second when many end simultaneously. */
async function measureThroughput(count: number): Promise<BenchmarkResult> {
  const battles = Array.from({ length: count }, (_, i) => {
    const level = SIMULTANEOUS_LEVELS[i % SIMULTANEOUS_LEVELS.length];
    const param = createLevelParam(TEAM, level, i);
    const { verifiedResult, cpuMs } = play(param, { player: new SimulatedPlayer(i) });
    return { param, record: compress(verifiedResult), cpuMs };
  });
  const simulationMs = battles.reduce((sum, { cpuMs }) => sum + cpuMs, 0);
  const start = performance.now();
  const results = await Promise.all(
    battles.map(({ param, record }, i) =>
      verifyBattle({ uid: FIRST_SIMULTANEOUS_USER_ID + i, startParam: param, report: record }),
    ),
  );
  const verifyMs = performance.now() - start;
  if (results.includes(null)) throw new Error('a valid result was rejected');
  const getRatePerSecond = (totalMs: number): string => ((count * 1000) / totalMs).toFixed(1);
  return {
    label: 'battles verified per second and core',
    value: getRatePerSecond(verifyMs),
    baseline: `${getRatePerSecond(simulationMs)} simulated without a server`,
    ratio: simulationMs / verifyMs,
    limit: 'ratio from 0.8',
    isMet: simulationMs >= verifyMs * 0.8,
  };
}

// Ticks that `addMaxInputs` fills.
const FIRST_FILLED_TICK = 3;
const FILLED_TICKS = 170;
/** The server's limit. */
const MAX_INPUTS_PER_TICK = 20;

/**
 * Fills a record with as many inputs as possible, which makes its replay slower. The additional inputs use a tactic that
 * no player owns, so that they don't change the battle.
 */
function addMaxInputs({ userTriggerBtnInfo = {} }: UserCtlData): UserCtlData {
  const input: PlayerInput = { campId: PLAYER_CAMP, btnType: InputType.leaderSkill, btnParam: '1#1_1' };
  const filledTicks = Array.from({ length: FILLED_TICKS }, (_, i) => {
    const tick = FIRST_FILLED_TICK + i;
    const recordedInputs = userTriggerBtnInfo[tick] ?? [];
    return [tick, [...recordedInputs, ...Array(MAX_INPUTS_PER_TICK - recordedInputs.length).fill(input)]];
  });
  return { userTriggerBtnInfo: { ...userTriggerBtnInfo, ...Object.fromEntries(filledTicks) } };
}

/** Measures how long players wait for the verification after a battle. */
export async function benchVerification(isSmokeTest = false): Promise<BenchmarkResult[]> {
  installBuiltContent();
  setQuiet(true);
  const battles = Array.from({ length: isSmokeTest ? 2 : LEVEL_COUNT }, (_, i) => {
    const param = createLevelParam(TEAM, i + 1, i + 1);
    return { param, ...play(param, { player: new SimulatedPlayer(i + 1) }) };
  });
  const { param, verifiedResult, inputs, ticks, cpuMs } = battles.reduce((a, b) =>
    b.ticks > a.ticks ? b : a,
  );
  // Wait until the worker thread is ready.
  await verifyBattle({ uid: OTHER_USER_ID, startParam: param, report: new Uint8Array() });

  /** Returns the time in ms from the end of a battle to its verification. */
  const measureVerification = async (uid: number): Promise<number> => {
    const start = performance.now();
    if (!(await verifyBattle({ uid, startParam: param, report: compress(verifiedResult) })))
      throw new Error('a valid result was rejected');
    return performance.now() - start;
  };
  const sendPartialResults = async (uid: number): Promise<void> => {
    // On average, battles end half an interval after the last intermediate result.
    for (
      let tick = (ticks + PARTIAL_RESULT_TICKS / 2) % PARTIAL_RESULT_TICKS;
      tick < ticks;
      tick += PARTIAL_RESULT_TICKS
    ) {
      replayPartially({ uid, startParam: param, report: compress({ ...verifiedResult, endFrame: tick }) });
      // Give the worker time to replay this part.
      await new Promise((resolve) => setTimeout(resolve, cpuMs * 3));
    }
  };
  await sendPartialResults(FIRST_USER_ID);
  const partialMs = await measureVerification(FIRST_USER_ID);
  // Baseline: a full replay by the same thread, for a player who has sent no intermediate results.
  const fullMs = await measureVerification(OTHER_USER_ID);
  await sendPartialResults(SECOND_USER_ID);
  const largestReplay = verifyBattle({
    uid: OTHER_USER_ID,
    startParam: param,
    report: compress({ ...verifiedResult, userCtlData: addMaxInputs(inputs!) }),
  });
  const queuedMs = await measureVerification(SECOND_USER_ID);
  await largestReplay;

  const createResult = (label: string, waitMs: number, maxRatio: number): BenchmarkResult => ({
    label,
    value: formatMs(waitMs),
    baseline: `${formatMs(fullMs)} for a full replay`,
    ratio: waitMs / fullMs,
    limit: `ratio under ${maxRatio}`,
    isMet: waitMs < fullMs * maxRatio,
  });
  return [
    createResult('verification after the longest battle', partialMs, 0.5),
    // The largest replay is ahead in the queue, which adds the time of a whole battle.
    createResult('same, behind the largest possible replay', queuedMs, 1.5),
    await measureThroughput(isSmokeTest ? 2 : SIMULTANEOUS_BATTLES),
  ];
}
