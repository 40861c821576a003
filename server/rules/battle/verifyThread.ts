// Worker thread that verifies battles by replaying the player's inputs. Long battles are replayed while they
// are still being played, so that little remains at their end.

import fs from 'node:fs';
import path from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import { parentPort, workerData } from 'node:worker_threads';
import { gunzipText } from '../../../src/base/gzipUtils';
import type { BattleEnterParam } from '../../../src/battle/define/enterParam';
import { TimelineLibrary } from '../../../src/battle/define/timelineLibrary';
import { loadTables } from '../common/tables';
import { BattleReplay, checkInputs, type EndParam, type VerifiedEnd } from './battleReplay';
import { warmUp } from './warmUp';

const SCRIPTS = path.resolve(import.meta.dirname, '../../../res/battle/battlecfg.data');
/** Time slice per battle. After it the thread continues with the most urgent one. */
const TIME_SLICE_MS = 10;
/** Longer battles get a lower priority. Honest ones rarely last more than 2000 ticks. */
const USUAL_TICKS = 3000;
/** A replay without reports for this long may be dropped. Clients report after each minute of battle time. */
const BATTLE_EXPIRY_MS = 200_000;
/** Size limit of a decompressed report. */
const MAX_REPORT_BYTES = 4 << 20;
/** Value of `current[0]` while no battle is being replayed. */
const NO_PLAYER = 0;
let loadedMtimeMs = 0;

export interface VerifyJob {
  uid: number;
  param: BattleEnterParam;
  /** Gzipped JSON with the reported result, or with the progress of a running battle. */
  record: Uint8Array;
  hasEnded: boolean;
  /** Lowers the priority: the battle is treated as if it had arrived this many ms later. */
  delayMs: number;
}
/** Result of a verification. `end` is null if the report was rejected for `reason`. */
export interface VerifyResult {
  uid: number;
  end: VerifiedEnd | null;
  reason?: string;
  /** Time that the verification took, in ms. */
  spentMs?: number;
}

interface Task {
  job: VerifyJob;
  /** Parsed report. Undefined until the task runs for the first time. */
  report?: EndParam;
  arrivedAt: number;
  /** Time spent on this task, in ms. */
  spentMs: number;
}

/**
 * `current[0]` is the ID of the player whose battle is being replayed. The main thread reads it after a
 * crash, to find the cause. `maxReplays` limits the replays of running battles.
 */
const { current, maxReplays } = workerData as { current: Float64Array; maxReplays: number };
/** Replays by player, the one with the oldest report first. */
const replays = new Map<number, { replay: BattleReplay; lastReportAt: number }>();
/** Pending tasks by player. */
const tasks = new Map<number, Task>();

function loadScripts(): void {
  const { mtimeMs } = fs.statSync(SCRIPTS);
  if (mtimeMs === loadedMtimeMs) return;
  loadedMtimeMs = mtimeMs;
  TimelineLibrary.clear();
  TimelineLibrary.add(Object.fromEntries(JSON.parse(gunzipText(fs.readFileSync(SCRIPTS)))));
}

function parseReport(record: Uint8Array): EndParam {
  // The last 4 bytes of gzip data are the decompressed length.
  const length = new DataView(record.buffer, record.byteOffset).getUint32(record.length - 4, true);
  if (length > MAX_REPORT_BYTES) throw new Error('too long');
  const report: EndParam = JSON.parse(gunzipText(record));
  checkInputs(report.userCtlData ?? {});
  return report;
}

function disposeReplay(uid: number): void {
  replays.get(uid)?.replay.dispose();
  replays.delete(uid);
}

/**
 * Continues a player's replay, or restarts it if earlier inputs have changed. Returns null if no slot is
 * free. The battle is then replayed at its end.
 * Compares all start parameters, because battle IDs can repeat within one process.
 */
function resumeReplay(
  { uid, param, hasEnded }: VerifyJob,
  { userCtlData = {}, endFrame }: EndParam,
): BattleReplay | null {
  // Inputs of the reported frame itself may still be missing.
  const targetTick = hasEnded ? Number.POSITIVE_INFINITY : endFrame - 1;
  let replay = replays.get(uid)?.replay;
  if (!replay || !isDeepStrictEqual(replay.param, param) || !replay.extendTo(userCtlData, targetTick)) {
    disposeReplay(uid);
    if (!hasEnded && !tryFreeSlot()) return null;
    loadTables();
    loadScripts();
    replay = new BattleReplay(param);
    replay.extendTo(userCtlData, targetTick);
  }
  replays.delete(uid);
  replays.set(uid, { replay, lastReportAt: performance.now() });
  return replay;
}

function tryFreeSlot(): boolean {
  for (const [uid, { lastReportAt }] of replays) {
    if (lastReportAt > performance.now() - BATTLE_EXPIRY_MS) break;
    if (!tasks.has(uid)) disposeReplay(uid);
  }
  return replays.size < maxReplays;
}

function assertSameEnd(end: VerifiedEnd | null, report: EndParam): VerifiedEnd {
  if (!end) throw new Error('no end');
  for (const key of ['winCampId', 'endFrame', 'houseHpPer'] as const)
    if (end[key] !== report[key]) throw new Error(`${key} is ${end[key]}, not ${report[key]}`);
  return JSON.parse(JSON.stringify(end));
}

/** Runs a task for one time slice. Returns null if it isn't finished. */
function runTask(task: Task): VerifyResult | null {
  const { job } = task;
  const { uid, hasEnded } = job;
  try {
    const currentReplay = task.report && replays.get(uid)?.replay;
    task.report ??= parseReport(job.record);
    const replay = currentReplay ?? resumeReplay(job, task.report);
    if (replay && !replay.play(TIME_SLICE_MS)) return null;
    return { uid, end: hasEnded ? assertSameEnd(replay!.end, task.report) : null };
  } catch (error) {
    disposeReplay(uid);
    return { uid, end: null, reason: (error as Error).message };
  }
}

/**
 * Returns the priority of a task: the lowest value is next. Later tasks have higher values, so every task
 * gets its turn. Each tick beyond `USUAL_TICKS` adds 1 ms.
 */
const dueTimeOf = ({ job: { uid, delayMs }, arrivedAt }: Task): number =>
  arrivedAt + delayMs + Math.max(0, (replays.get(uid)?.replay.ticks ?? 0) - USUAL_TICKS);

function runNextSlice(): void {
  const task = [...tasks.values()].reduce((mostUrgent, each) =>
    dueTimeOf(each) < dueTimeOf(mostUrgent) ? each : mostUrgent,
  );
  const { uid, hasEnded } = task.job;
  current[0] = uid;
  const startedAt = performance.now();
  const result = runTask(task);
  task.spentMs += performance.now() - startedAt;
  current[0] = NO_PLAYER;
  if (result) {
    tasks.delete(uid);
    if (hasEnded) {
      disposeReplay(uid);
      parentPort!.postMessage({ ...result, spentMs: task.spentMs } satisfies VerifyResult);
    }
  }
  if (tasks.size > 0) setImmediate(runNextSlice);
}

// Warm up the JIT compiler before the first player's battle.
loadTables();
loadScripts();
warmUp();
current[0] = NO_PLAYER;
parentPort!.on('message', (job: VerifyJob) => {
  if (tasks.size === 0) setImmediate(runNextSlice);
  tasks.delete(job.uid);
  tasks.set(job.uid, { job, arrivedAt: performance.now(), spentMs: 0 });
});
