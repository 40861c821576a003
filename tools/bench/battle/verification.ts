// Time that players wait for the result of the longest battle, and the server's CPU time when many battles end.

import { setQuiet } from '../../../server/log';
import { verifyBattle } from '../../../server/rules/battle/verifyPool';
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
/** The battles of levels 1 to 20 are simulated to find the longest. It is one that the team barely wins or loses. */
const LEVEL_COUNT = 20;
// Players whose battles are verified. Other benchmarks run at the same time, with real players from ID 1.
const USER_ID = 1001;
const OTHER_USER_ID = 1002;
const FIRST_SIMULTANEOUS_USER_ID = 1003;
const SIMULTANEOUS_LEVELS = [1, 3, 5, 8, 10];
const SIMULTANEOUS_BATTLES = 20;
/**
 * Only the fastest round counts, because a busy host slows down the verification. The first one also starts threads,
 * which are slow until V8 has optimized their code. Servers start them only once.
 */
const ROUNDS = 3;

const compress = (data: object | null): Uint8Array => gzipText(JSON.stringify(data));

/**
 * Maximum CPU time to verify a battle, relative to its simulation. Usually 0.8 to 1.1. It can be under 1, because the
 * loader of the benchmarks only slows down the simulation.
 */
const MAX_CPU_RATIO = 1.3;

/** Measures CPU time, because the time on the clock depends on the cores that a busy host leaves to the threads. */
async function measureCpuTime(count: number, rounds: number): Promise<BenchmarkResult> {
  const simulationStart = process.cpuUsage();
  const battles = Array.from({ length: count }, (_, i) => {
    const level = SIMULTANEOUS_LEVELS[i % SIMULTANEOUS_LEVELS.length];
    const param = createLevelParam(TEAM, { level, seed: i });
    const { verifiedResult } = play(param, { player: new SimulatedPlayer(i) });
    return { param, record: compress(verifiedResult) };
  });
  const simulationMicros = process.cpuUsage(simulationStart).user;
  const roundMicros: number[] = [];
  for (let round = 0; round < rounds; round++) {
    const verificationStart = process.cpuUsage();
    const results = await Promise.all(
      battles.map(({ param, record }, i) =>
        verifyBattle({ uid: FIRST_SIMULTANEOUS_USER_ID + i, startParam: param, report: record }),
      ),
    );
    roundMicros.push(process.cpuUsage(verificationStart).user);
    if (results.includes(null)) throw new Error('a valid result was rejected');
  }
  const verificationMicros = Math.min(...roundMicros);
  const ratio = verificationMicros / simulationMicros;
  const formatPerBattle = (micros: number): string => formatMs(micros / 1000 / count);
  return {
    label: `CPU time per battle, if ${count} end simultaneously`,
    value: formatPerBattle(verificationMicros),
    baseline: `${formatPerBattle(simulationMicros)} simulated by one core`,
    ratio,
    limit: `ratio under ${MAX_CPU_RATIO}`,
    isMet: ratio < MAX_CPU_RATIO,
  };
}

// Ticks that `addUnusedInputs` fills.
const FIRST_FILLED_TICK = 3;
const FILLED_TICKS = 170;
/** The server's limit. */
const MAX_INPUTS_PER_TICK = 20;

/** Use of tactic 1 at the position (1, 1). No player owns it, so that the battle doesn't change. */
const UNUSED_INPUT: PlayerInput = { campId: PLAYER_CAMP, btnType: InputType.leaderSkill, btnParam: '1#1_1' };

/** Fills a record with as many inputs as possible, which makes its replay slower. */
function addUnusedInputs({ userTriggerBtnInfo = {} }: UserCtlData): UserCtlData {
  const inputsByTick = { ...userTriggerBtnInfo };
  for (let tick = FIRST_FILLED_TICK; tick < FIRST_FILLED_TICK + FILLED_TICKS; tick++) {
    const recordedInputs = inputsByTick[tick] ?? [];
    const unusedInputs = Array(MAX_INPUTS_PER_TICK - recordedInputs.length).fill(UNUSED_INPUT);
    inputsByTick[tick] = [...recordedInputs, ...unusedInputs];
  }
  return { userTriggerBtnInfo: inputsByTick };
}

/** Measures how long players wait for the verification after a battle. */
export async function benchVerification(isSmokeTest = false): Promise<BenchmarkResult[]> {
  installBuiltContent();
  setQuiet(true);
  const rounds = isSmokeTest ? 1 : ROUNDS;
  const battles = Array.from({ length: isSmokeTest ? 2 : LEVEL_COUNT }, (_, i) => {
    const level = i + 1;
    const seed = level;
    const param = createLevelParam(TEAM, { level, seed });
    return { param, ...play(param, { player: new SimulatedPlayer(seed) }) };
  });
  const longestBattle = battles.reduce((a, b) => (b.ticks > a.ticks ? b : a));
  const { param, verifiedResult, inputs, cpuMs } = longestBattle;
  const verifyReport = async (uid: number, report: Uint8Array): Promise<void> => {
    if (!(await verifyBattle({ uid, startParam: param, report })))
      throw new Error('a valid result was rejected');
  };
  /** Measures the verification of a battle that ends after those of `earlierReports`. */
  const measure = async ({
    label,
    maxRatio,
    earlierReports = [],
  }: {
    label: string;
    maxRatio: number;
    earlierReports?: Uint8Array[];
  }): Promise<BenchmarkResult> => {
    const times: number[] = [];
    for (let round = 0; round < rounds; round++) {
      const earlierVerifications = earlierReports.map((report) => verifyReport(OTHER_USER_ID, report));
      const start = performance.now();
      await verifyReport(USER_ID, compress(verifiedResult));
      times.push(performance.now() - start);
      await Promise.all(earlierVerifications);
    }
    const waitMs = Math.min(...times);
    return {
      label,
      value: formatMs(waitMs),
      baseline: `${formatMs(cpuMs)} simulated without a server`,
      ratio: waitMs / cpuMs,
      limit: `ratio under ${maxRatio}`,
      isMet: waitMs < cpuMs * maxRatio,
    };
  };
  const largestReport = compress({ ...verifiedResult, userCtlData: addUnusedInputs(inputs!) });
  return [
    await measure({ label: 'verification after the longest battle', maxRatio: 2 }),
    await measure({
      label: 'same, behind the largest possible replay',
      maxRatio: 4,
      earlierReports: [largestReport],
    }),
    await measureCpuTime(isSmokeTest ? 2 : SIMULTANEOUS_BATTLES, rounds),
  ];
}
