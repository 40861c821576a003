// Runs in a thread of its own: repeats battles from what their players did, so that the server tells how they ended.
// Long battles are repeated while they are still being played, so that little is left to do at their end.

import fs from 'node:fs';
import path from 'node:path';
import { parentPort, workerData } from 'node:worker_threads';
import { gunzipText } from '../../../src/base/gzipUtils';
import type { BattleEnterParam } from '../../../src/battle/define/enterParam';
import { TimelineLibrary } from '../../../src/battle/define/timelineLibrary';
import { loadTables } from '../ground/tables';
import { checkInputs, type EndParam, RepeatedBattle, type TrueEnd } from './repeatedBattle';
import { train } from './training';

const SCRIPTS = path.resolve(import.meta.dirname, '../../../res/battle/battlecfg.data');
/** So long one battle is repeated before it is the next one's turn. */
const TURN_MS = 10;
const KEPT = 200;
const KEPT_MS = 600_000;
/** In place of a player's number. */
const NOBODY = 0;
let loaded = 0;

export interface Job {
  uid: number;
  param: BattleEnterParam;
  /** The end as the player's side tells it, or how far the battle has come; packed. */
  record: Uint8Array;
  hasEnded: boolean;
}
/** Without an end when the player's side tells it otherwise. */
export interface Finding {
  uid: number;
  end: TrueEnd | null;
  fault?: string;
}

interface Task {
  job: Job;
  /** Unpacked at its first turn. */
  told?: EndParam;
}

/** Whose battle is being repeated. It outlives the thread. */
const current = workerData as Float64Array;
/** By player, the one that has not been heard of for longest first. */
const battles = new Map<number, { battle: RepeatedBattle; heard: number }>();
/** By player, in the order of their turns. */
const tasks = new Map<number, Task>();

function loadScripts(): void {
  const { mtimeMs } = fs.statSync(SCRIPTS);
  if (mtimeMs === loaded) return;
  loaded = mtimeMs;
  TimelineLibrary.clear();
  TimelineLibrary.add(Object.fromEntries(JSON.parse(gunzipText(fs.readFileSync(SCRIPTS)))));
}

function unpack(record: Uint8Array): EndParam {
  const told: EndParam = JSON.parse(gunzipText(record));
  checkInputs(told.userCtlData ?? {});
  return told;
}

function drop(uid: number): void {
  battles.get(uid)?.battle.dispose();
  battles.delete(uid);
}

/** A battle goes on where its last part ended, unless that part was not what really happened. */
function battleOf({ uid, param, hasEnded }: Job, { userCtlData = {}, endFrame }: EndParam): RepeatedBattle {
  // What happens at the told frame itself may not all be told.
  const goal = hasEnded ? Number.POSITIVE_INFINITY : endFrame - 1;
  let battle = battles.get(uid)?.battle;
  if (battle?.param.battleId !== param.battleId || !battle.follow(userCtlData, goal)) {
    drop(uid);
    loadTables();
    loadScripts();
    battle = new RepeatedBattle(param);
    battle.follow(userCtlData, goal);
  }
  battles.delete(uid);
  battles.set(uid, { battle, heard: Date.now() });
  const [[oldest, { heard }]] = battles;
  if (battles.size > KEPT || heard < Date.now() - KEPT_MS) drop(oldest);
  return battle;
}

function check(end: TrueEnd | null, told: EndParam): TrueEnd {
  if (!end) throw new Error('no end');
  for (const key of ['winCampId', 'endFrame', 'houseHpPer'] as const)
    if (end[key] !== told[key]) throw new Error(`${key} is ${end[key]}, not ${told[key]}`);
  return JSON.parse(JSON.stringify(end));
}

/** Null when the battle needs one more turn. */
function repeat(task: Task): Finding | null {
  const { job } = task;
  const { uid, hasEnded } = job;
  try {
    const known = task.told && battles.get(uid)?.battle;
    task.told ??= unpack(job.record);
    const battle = known ?? battleOf(job, task.told);
    if (!battle.play(TURN_MS)) return null;
    return { uid, end: hasEnded ? check(battle.end, task.told) : null };
  } catch (error) {
    drop(uid);
    return { uid, end: null, fault: (error as Error).message };
  }
}

/** Players take turns, so that nobody's battle holds up another one. Those that have ended come first. */
function nextTurn(): void {
  const all = [...tasks.values()];
  const task = all.find(({ job }) => job.hasEnded) ?? all[0];
  const { uid, hasEnded } = task.job;
  tasks.delete(uid);
  current[0] = uid;
  const finding = repeat(task);
  current[0] = NOBODY;
  if (!finding) tasks.set(uid, task);
  else if (hasEnded) {
    drop(uid);
    parentPort!.postMessage(finding);
  }
  if (tasks.size > 0) setImmediate(nextTurn);
}

// The first battle would wait for the compiler.
loadTables();
loadScripts();
train();
current[0] = NOBODY;
parentPort!.on('message', (job: Job) => {
  if (tasks.size === 0) setImmediate(nextTurn);
  tasks.set(job.uid, { job });
});
