// Worker thread that verifies battles by replaying the player's inputs. `verifyPool.ts` compiles and starts it.

import { parentPort, workerData } from 'node:worker_threads';
import { gunzipText } from '../../../src/base/gzipUtils';
import type { BattleConfig } from '../../../src/battle/define/battleConfig';
import { TimelineLibrary } from '../../../src/battle/define/timelineLibrary';
import type { BattleReport } from '../../../src/battle/model/recordModel';
import { ConfigParser } from '../../../src/data/configParser';
import { DataService } from '../../../src/data/tables';
import { checkInputs, replayBattle, type VerifiedResult } from './battleReplay';

/** Time slice per battle. After it, the thread continues with the most urgent one. */
const TIME_SLICE_MS = 10;
/** Longer battles get a lower priority. Honest ones rarely last more than 2000 ticks. */
const TYPICAL_TICKS = 2000;
/** Longer battles are delayed by this multiple of the time that they have used, so that they don't hold up the others. */
const LONG_BATTLE_DELAY_FACTOR = 10;
/** Size limit of a decompressed report. */
const MAX_REPORT_BYTES = 4 << 20;

export interface VerifyJob {
  uid: number;
  startParam: BattleConfig;
  /** Gzipped JSON with the reported result. */
  report: Uint8Array;
  /** Lowers the priority: the battle is treated as if it had arrived this many ms later. */
  delayMs: number;
}
export interface ThreadData {
  /** `currentUid[0]` is the player whose battle was replayed last. After a crash, the main thread finds the cause there. */
  currentUid: Float64Array;
  /** Gzipped JSON of all tables. */
  tables: Uint8Array;
  /** Gzipped JSON of all battle scripts with their paths. */
  scripts: Uint8Array;
}
/** Result of a verification. `result` is null if the report was rejected for `reason`. */
export interface VerifyResponse {
  uid: number;
  result: VerifiedResult | null;
  reason?: string;
}

interface Task {
  uid: number;
  /** Each step replays a tick. */
  steps: ReturnType<typeof verify>;
  ticks: number;
  /** Time of arrival in ms, plus the delays. The task with the lowest value is next, so every task gets its turn. */
  dueTime: number;
}

const { currentUid, tables, scripts } = workerData as ThreadData;
const tasks = new Set<Task>();

function parseReport(data: Uint8Array): BattleReport {
  // The last 4 bytes of gzip data are the decompressed length. A forged one is safe, because `gunzipText` cuts off the rest.
  const length = new DataView(data.buffer, data.byteOffset).getUint32(data.length - 4, true);
  if (length > MAX_REPORT_BYTES) throw new Error('too long');
  const report: BattleReport = JSON.parse(gunzipText(data));
  checkInputs(report.userCtlData ?? {});
  return report;
}

/** Replays a battle tick by tick, and compares its result with the report. */
function* verify({ startParam, report }: VerifyJob): Generator<undefined, VerifiedResult> {
  const reportedResult = parseReport(report);
  const result = yield* replayBattle(startParam, reportedResult.userCtlData ?? {});
  for (const key of ['winCampId', 'endFrame', 'houseHpPer'] as const)
    if (result[key] !== reportedResult[key])
      throw new Error(`${key} is ${result[key]}, not ${reportedResult[key]}`);
  return result;
}

/** Replays the most urgent battle for `TIME_SLICE_MS`. Returns the response if it is finished. */
function runNextSlice(): VerifyResponse | null {
  const task = [...tasks].reduce((first, other) => (other.dueTime < first.dueTime ? other : first));
  const { uid, steps } = task;
  // Tells the main thread whose battle is the cause if this thread crashes.
  currentUid[0] = uid;
  const startedAt = performance.now();
  try {
    let sliceMs = 0;
    while (sliceMs < TIME_SLICE_MS) {
      const { done, value } = steps.next();
      if (done) {
        tasks.delete(task);
        return { uid, result: value };
      }
      task.ticks++;
      sliceMs = performance.now() - startedAt;
    }
    if (task.ticks > TYPICAL_TICKS) task.dueTime += LONG_BATTLE_DELAY_FACTOR * sliceMs;
    return null;
  } catch (error) {
    tasks.delete(task);
    return { uid, result: null, reason: (error as Error).message };
  }
}

function run(): void {
  const response = runNextSlice();
  if (response) parentPort!.postMessage(response);
  if (tasks.size > 0) setImmediate(run);
}

const parser = new ConfigParser();
parser.buildFromString(gunzipText(tables));
DataService.instance.setupData(parser);
TimelineLibrary.add(Object.fromEntries(JSON.parse(gunzipText(scripts))));
currentUid[0] = 0;
parentPort!.on('message', (job: VerifyJob) => {
  if (tasks.size === 0) setImmediate(run);
  tasks.add({ uid: job.uid, steps: verify(job), ticks: 0, dueTime: performance.now() + job.delayMs });
});
