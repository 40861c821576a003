// Runs in a thread of its own: repeats battles from what their players did, so that the server tells how they ended.
// Long battles are repeated while they are still being played, so that little is left to do at their end.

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
/** After so long with one battle the thread looks which one comes next. */
const TIME_SLICE_MS = 10;
/** Longer battles give way to others. Honest ones seldom last more than 2000 ticks. */
const USUAL_TICKS = 3000;
/** A battle of which nothing was heard for so long may be dropped: pages report after each minute that was fought. */
const BATTLE_EXPIRY_MS = 200_000;
/** Bytes of a record when it is unpacked. */
const MAX_REPORT_BYTES = 4 << 20;
/** In place of a player's number. */
const NO_PLAYER = 0;
let loaded = 0;

export interface VerifyJob {
  uid: number;
  param: BattleEnterParam;
  /** The end as the player's side tells it, or how far the battle has come; packed. */
  record: Uint8Array;
  hasEnded: boolean;
  /** ms by which the battle is treated as later than it arrived. */
  delayMs: number;
}
/** What the thread has found out. `end` is null when the record is refused; `reason` says why. */
export interface VerifyResult {
  uid: number;
  end: VerifiedEnd | null;
  reason?: string;
  /** ms that the judgement has taken. */
  spent?: number;
}

interface Task {
  job: VerifyJob;
  /** Unpacked at its first turn. */
  report?: EndParam;
  arrivedAt: number;
  spent: number;
}

/**
 * `current` holds the player whose battle is being repeated: it tells who was to blame when the thread has died. `room`
 * is how many battles are followed at once.
 */
const { current, room } = workerData as { current: Float64Array; room: number };
/** Battles that are being repeated, by player. The one that has not been heard of for longest comes first. */
const replays = new Map<number, { battle: BattleReplay; heard: number }>();
/** Pending tasks by player. */
const tasks = new Map<number, Task>();

function loadScripts(): void {
  const { mtimeMs } = fs.statSync(SCRIPTS);
  if (mtimeMs === loaded) return;
  loaded = mtimeMs;
  TimelineLibrary.clear();
  TimelineLibrary.add(Object.fromEntries(JSON.parse(gunzipText(fs.readFileSync(SCRIPTS)))));
}

function parseReport(record: Uint8Array): EndParam {
  // A packed text ends with its length.
  const length = new DataView(record.buffer, record.byteOffset).getUint32(record.length - 4, true);
  if (length > MAX_REPORT_BYTES) throw new Error('too long');
  const told: EndParam = JSON.parse(gunzipText(record));
  checkInputs(told.userCtlData ?? {});
  return told;
}

function disposeReplay(uid: number): void {
  replays.get(uid)?.battle.dispose();
  replays.delete(uid);
}

/**
 * A battle goes on where its last part ended, unless that part was not what really happened. Its number alone doesn't
 * tell it: a game that begins anew in the same process counts anew. Null when there is no room to follow one more: it
 * is repeated at its end, and none that has come far is lost.
 */
function resumeReplay(
  { uid, param, hasEnded }: VerifyJob,
  { userCtlData = {}, endFrame }: EndParam,
): BattleReplay | null {
  // What happens at the told frame itself may not all be told.
  const goal = hasEnded ? Number.POSITIVE_INFINITY : endFrame - 1;
  let battle = replays.get(uid)?.battle;
  if (!battle || !isDeepStrictEqual(battle.param, param) || !battle.extendTo(userCtlData, goal)) {
    disposeReplay(uid);
    if (!hasEnded && !tryFreeSlot()) return null;
    loadTables();
    loadScripts();
    battle = new BattleReplay(param);
    battle.extendTo(userCtlData, goal);
  }
  replays.delete(uid);
  replays.set(uid, { battle, heard: performance.now() });
  return battle;
}

function tryFreeSlot(): boolean {
  for (const [uid, { heard }] of replays) {
    if (heard > performance.now() - BATTLE_EXPIRY_MS) break;
    if (!tasks.has(uid)) disposeReplay(uid);
  }
  return replays.size < room;
}

function assertSameEnd(end: VerifiedEnd | null, told: EndParam): VerifiedEnd {
  if (!end) throw new Error('no end');
  for (const key of ['winCampId', 'endFrame', 'houseHpPer'] as const)
    if (end[key] !== told[key]) throw new Error(`${key} is ${end[key]}, not ${told[key]}`);
  return JSON.parse(JSON.stringify(end));
}

/** Null when the battle needs one more turn. */
function repeat(task: Task): VerifyResult | null {
  const { job } = task;
  const { uid, hasEnded } = job;
  try {
    const known = task.report && replays.get(uid)?.battle;
    task.report ??= parseReport(job.record);
    const battle = known ?? resumeReplay(job, task.report);
    if (battle && !battle.play(TIME_SLICE_MS)) return null;
    return { uid, end: hasEnded ? assertSameEnd(battle!.end, task.report) : null };
  } catch (error) {
    disposeReplay(uid);
    return { uid, end: null, reason: (error as Error).message };
  }
}

/**
 * Time that decides whose turn it is: the task with the earliest one is next. Nobody waits forever, because all tasks that
 * arrive after this time are behind. A battle gets a ms later with each tick beyond the usual ones.
 */
const dueTimeOf = ({ job: { uid, delayMs }, arrivedAt }: Task): number =>
  arrivedAt + delayMs + Math.max(0, (replays.get(uid)?.battle.ticks ?? 0) - USUAL_TICKS);

function runNextSlice(): void {
  const task = [...tasks.values()].reduce((first, each) =>
    dueTimeOf(each) < dueTimeOf(first) ? each : first,
  );
  const { uid, hasEnded } = task.job;
  current[0] = uid;
  const began = performance.now();
  const finding = repeat(task);
  task.spent += performance.now() - began;
  current[0] = NO_PLAYER;
  if (finding) {
    tasks.delete(uid);
    if (hasEnded) {
      disposeReplay(uid);
      parentPort!.postMessage({ ...finding, spent: task.spent } satisfies VerifyResult);
    }
  }
  if (tasks.size > 0) setImmediate(runNextSlice);
}

// The first player's battle shall not wait for the compiler.
loadTables();
loadScripts();
warmUp();
current[0] = NO_PLAYER;
parentPort!.on('message', (job: VerifyJob) => {
  if (tasks.size === 0) setImmediate(runNextSlice);
  tasks.delete(job.uid);
  tasks.set(job.uid, { job, arrivedAt: performance.now(), spent: 0 });
});
