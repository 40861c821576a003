// Assigns battles to worker threads that verify them by replaying.

import { availableParallelism } from 'node:os';
import { setTimeout as pause } from 'node:timers/promises';
import { Worker } from 'node:worker_threads';
import { Clock } from '../../clock';
import { logError, logLine } from '../../log';
import type { VerifiedEnd } from './battleReplay';
import type { VerifyJob, VerifyResult } from './verifyThread';

const MAX_HEAP_MB = 512;
/** Value of `current[0]` until the thread is ready. Later it is the player whose battle is being replayed. */
const STARTING = -1;
/** Limit of concurrent replays per thread. Each takes about 6 MB. */
const MAX_LIVE_REPLAYS = 50;
/** Another thread starts when all have this many players, because their battles may end at the same time. */
const PLAYERS_PER_THREAD = 12;
const MAX_BATTLE_MS = 1_800_000;
/** Battles that take more CPU time are rejected. Honest ones take 100 to 500 ms. */
export const MAX_VERIFY_MS = 20_000;

/** Values of `VerifyJob.delayMs`. */
const DELAY_MS = { perWastedMs: 10, newPlayer: 1000, unfinished: 3_600_000 };

/**
 * Time in ms that each player's rejected reports have taken since the server started. New players have no
 * entry.
 */
const wastedMs = new Map<number, number>();

/** A worker thread that replays battles. It is restarted after a crash. */
class VerifyWorker {
  /** Ended battles that wait for their result, by player. */
  readonly waiting = new Map<
    number,
    { job: VerifyJob; resolve: (result: VerifyResult) => void; hasCrashed?: boolean }
  >();
  /** Start times of the battles that are assigned to this thread, by player. */
  readonly battles = new Map<number, number>();
  private _thread: Worker | null = null;

  /** Number of running battles, without those of players whose reports were rejected before. */
  get load(): number {
    // Remove battles whose end was never reported.
    for (const [uid, began] of this.battles) {
      if (began > performance.now() - MAX_BATTLE_MS) break;
      this.battles.delete(uid);
    }
    return [...this.battles.keys()].filter((uid) => !wastedMs.get(uid)).length;
  }

  /** Starts the thread, which takes about a second to get ready. */
  start(): Worker {
    if (this._thread) return this._thread;
    const current = new Float64Array(new SharedArrayBuffer(8)).fill(STARTING);
    const thread = new Worker(new URL('./thread.mjs', import.meta.url), {
      workerData: { current, maxReplays: MAX_LIVE_REPLAYS },
      resourceLimits: { maxOldGenerationSizeMb: MAX_HEAP_MB },
    });
    thread.on('message', (result: VerifyResult) => this.onResult(result));
    thread.on('error', (error) => logError('verification thread', error));
    thread.on('exit', () => {
      this._thread = null;
      // The next thread repeats all pending battles. Only a battle that may have caused two crashes is
      // rejected.
      for (const [uid, battle] of [...this.waiting]) {
        const isSuspect = current[0] === STARTING || current[0] === uid;
        if (isSuspect && battle.hasCrashed)
          this.onResult({
            uid,
            end: null,
            reason: 'the verification thread crashed twice',
            spentMs: MAX_VERIFY_MS,
          });
        else {
          battle.hasCrashed ||= isSuspect;
          this.start().postMessage(battle.job);
        }
      }
    });
    thread.unref();
    this._thread = thread;
    return thread;
  }

  verify(job: VerifyJob): Promise<VerifyResult> {
    return new Promise((resolve) => {
      this.waiting.set(job.uid, { job, resolve });
      const thread = this.start();
      // Keep the process alive until the result arrives.
      thread.ref();
      thread.postMessage(job);
    });
  }

  private onResult(result: VerifyResult): void {
    const resolve = this.waiting.get(result.uid)?.resolve;
    this.waiting.delete(result.uid);
    this.battles.delete(result.uid);
    if (this.waiting.size === 0) this._thread?.unref();
    resolve?.(result);
  }
}

/** One core is reserved for the server itself. */
const MAX_WORKERS = Math.max(1, availableParallelism() - 1);
const workers: VerifyWorker[] = [];

/**
 * Returns the thread of a player. Starts another one only if all are busy, because each takes 80 MB and has
 * to warm up.
 */
function assignWorker(uid: number): VerifyWorker {
  const assigned = workers.find(({ battles }) => battles.has(uid));
  if (assigned) return assigned;
  let [worker] = workers.toSorted((a, b) => a.load - b.load);
  if (!worker || (worker.load >= PLAYERS_PER_THREAD && workers.length < MAX_WORKERS)) {
    worker = new VerifyWorker();
    workers.push(worker);
  }
  worker.battles.set(uid, performance.now());
  return worker;
}

/** Called when a battle starts, so that the thread is ready at its end. */
export const startWorker = (uid: number): Worker => assignWorker(uid).start();

const verifying = new Set<number>();
/** Whether a battle of this player has ended, but isn't verified yet. */
export const isVerifying = (uid: number): boolean => verifying.has(uid);
/** Whether any battle has ended, but isn't verified yet. */
export const isAnyVerifying = (): boolean => verifying.size > 0;

/**
 * Replays an ended battle. Returns the verified result, or null if the report is false. Waits until
 * `soonest`, so that no victory is confirmed before it can be won.
 */
export async function verifyBattle(
  request: Omit<VerifyJob, 'hasEnded' | 'delayMs'>,
  soonest: (end: VerifiedEnd) => number = Clock.now,
): Promise<VerifiedEnd | null> {
  const { uid, param } = request;
  verifying.add(uid);
  try {
    const wastedBefore = wastedMs.get(uid);
    const delayMs = wastedBefore === undefined ? DELAY_MS.newPlayer : wastedBefore * DELAY_MS.perWastedMs;
    const job = { ...request, hasEnded: true, delayMs };
    const { end, reason, spentMs = 0 } = await assignWorker(uid).verify(job);
    if (reason) logLine('battle rejected', `${param.battleId} of player ${uid}: ${reason}`);
    wastedMs.set(uid, (wastedBefore ?? 0) + (reason ? spentMs : 0));
    const remainingMs = end ? soonest(end) - Clock.now() : 0;
    if (remainingMs > 0) await pause(remainingMs);
    return end;
  } finally {
    verifying.delete(uid);
  }
}

/** Replays a running battle up to its last report. */
export function replayPartially(request: Omit<VerifyJob, 'hasEnded' | 'delayMs'>): void {
  const job: VerifyJob = { ...request, hasEnded: false, delayMs: DELAY_MS.unfinished };
  if (!isVerifying(request.uid)) startWorker(request.uid).postMessage(job);
}
