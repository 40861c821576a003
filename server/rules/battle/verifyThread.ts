// Worker thread that verifies battles by replaying the player's inputs. Long battles are replayed while they
// are still being played, so that little remains at their end. `verifyPool.ts` lists what happens to each battle.

import { isDeepStrictEqual } from 'node:util';
import { parentPort, workerData } from 'node:worker_threads';
import { gunzipText } from '../../../src/base/gzipUtils';
import type { BattleConfig } from '../../../src/battle/define/battleConfig';
import { loadBattleScripts, loadTables } from '../common/tables';
import { BattleReplay, checkInputs, type ReportedResult, type VerifiedResult } from './battleReplay';
import { warmUp } from './warmUp';

/** Time slice per battle. After it, the thread continues with the most urgent one. */
const TIME_SLICE_MS = 10;
/** Longer battles get a lower priority. Honest ones rarely last more than 2000 ticks. */
const TYPICAL_TICKS = 3000;
/** Size limit of a decompressed report. */
const MAX_REPORT_BYTES = 4 << 20;

export interface VerifyJob {
  uid: number;
  startParam: BattleConfig;
  /** Gzipped JSON with the reported result, or with the progress of a running battle. */
  report: Uint8Array;
  hasEnded: boolean;
  /** Lowers the priority: the battle is treated as if it had arrived this many ms later. */
  delayMs: number;
}
/** Result of a verification. `result` is null if the report was rejected for `reason`. */
export interface VerifyResponse {
  uid: number;
  result: VerifiedResult | null;
  reason?: string;
  /** Time that the verification took, in ms. */
  spentMs: number;
}

interface Task {
  job: VerifyJob;
  /** Each step replays the battle for `TIME_SLICE_MS`. */
  steps: ReturnType<typeof verify>;
  arrivedAt: number;
  spentMs: number;
}

/**
 * `currentUid[0]` is the ID of the player whose battle was replayed last. The main thread reads it after a crash, to find
 * the cause. `maxReplays` limits the replays of running battles.
 */
const { currentUid, maxReplays } = workerData as { currentUid: Float64Array; maxReplays: number };
/**
 * Replays by player, the one with the oldest report first. It is discarded if there are too many, because its battle is
 * probably abandoned. If another report arrives, the replay starts over.
 */
const replays = new Map<number, BattleReplay>();
/** Pending tasks by player. */
const tasks = new Map<number, Task>();

function parseReport(data: Uint8Array): ReportedResult {
  // The last 4 bytes of gzip data are the decompressed length. A forged one is safe, because `gunzipText` cuts off the rest.
  const length = new DataView(data.buffer, data.byteOffset).getUint32(data.length - 4, true);
  if (length > MAX_REPORT_BYTES) throw new Error('too long');
  const report: ReportedResult = JSON.parse(gunzipText(data));
  checkInputs(report.userCtlData ?? {});
  return report;
}

function disposeReplay(uid: number): void {
  replays.get(uid)?.dispose();
  replays.delete(uid);
}

/**
 * Continues a player's replay, or restarts it if earlier inputs have changed. Compares all start parameters,
 * because battle IDs can repeat within one process.
 */
function resumeReplay(
  { uid, startParam, hasEnded }: VerifyJob,
  { userCtlData = {}, endFrame }: ReportedResult,
): BattleReplay {
  // Inputs of the reported frame itself may still be missing.
  const targetTick = hasEnded ? Number.POSITIVE_INFINITY : endFrame - 1;
  let replay = replays.get(uid);
  if (
    !replay ||
    !isDeepStrictEqual(replay.startParam, startParam) ||
    !replay.extendTo(userCtlData, targetTick)
  ) {
    disposeReplay(uid);
    if (replays.size >= maxReplays) {
      const unusedUid = [...replays.keys()].find((uid) => !tasks.has(uid));
      if (unusedUid) disposeReplay(unusedUid);
      // Running battles can wait, because they are also replayed at their end.
      else if (!hasEnded) throw new Error('too many battles');
    }
    loadTables();
    loadBattleScripts();
    replay = new BattleReplay(startParam);
    replay.extendTo(userCtlData, targetTick);
  }
  replays.delete(uid);
  replays.set(uid, replay);
  return replay;
}

function assertSameResult(result: VerifiedResult | null, report: ReportedResult): VerifiedResult {
  if (!result) throw new Error('no end');
  for (const key of ['winCampId', 'endFrame', 'houseHpPer'] as const)
    if (result[key] !== report[key]) throw new Error(`${key} is ${result[key]}, not ${report[key]}`);
  return JSON.parse(JSON.stringify(result));
}

/** Replays a battle step by step. Returns the verified result, or null if the battle is still running. */
function* verify(job: VerifyJob): Generator<undefined, VerifiedResult | null> {
  const report = parseReport(job.report);
  const replay = resumeReplay(job, report);
  while (!replay.play(TIME_SLICE_MS)) yield;
  return job.hasEnded ? assertSameResult(replay.result, report) : null;
}

/**
 * Returns the priority of a task: the lowest value is next. Later tasks have higher values, so every task
 * gets its turn. Each tick beyond `TYPICAL_TICKS` adds 1 ms.
 */
const dueTimeOf = ({ job: { uid, delayMs }, arrivedAt }: Task): number =>
  arrivedAt + delayMs + Math.max(0, (replays.get(uid)?.ticks ?? 0) - TYPICAL_TICKS);

function runNextStep(): void {
  const [task] = [...tasks.values()].toSorted((a, b) => dueTimeOf(a) - dueTimeOf(b));
  const { uid, hasEnded } = task.job;
  let outcome: Pick<VerifyResponse, 'result' | 'reason'> | null = null;
  currentUid[0] = uid;
  const startedAt = performance.now();
  try {
    const { done, value } = task.steps.next();
    if (done) outcome = { result: value };
  } catch (error) {
    outcome = { result: null, reason: (error as Error).message };
  }
  task.spentMs += performance.now() - startedAt;
  if (outcome) {
    tasks.delete(uid);
    if (hasEnded || outcome.reason) disposeReplay(uid);
    if (hasEnded)
      parentPort!.postMessage({ uid, spentMs: task.spentMs, ...outcome } satisfies VerifyResponse);
  }
  if (tasks.size > 0) setImmediate(runNextStep);
}

// Warm up the JIT compiler before the first player's battle.
loadTables();
loadBattleScripts();
warmUp();
currentUid[0] = 0;
parentPort!.on('message', (job: VerifyJob) => {
  if (tasks.size === 0) setImmediate(runNextStep);
  tasks.delete(job.uid);
  tasks.set(job.uid, { job, steps: verify(job), arrivedAt: performance.now(), spentMs: 0 });
});
