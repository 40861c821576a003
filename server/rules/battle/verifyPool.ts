// Verifies battles in worker threads, which replay the player's inputs.
//
// | a battle …                 | what happens                                                                  |
// | -------------------------- | ----------------------------------------------------------------------------- |
// | starts                     | It gets the thread with the fewest battles, or a new one if all are busy.     |
// | is still running           | Each report is replayed as soon as no ended battle is waiting.                |
// | has ended                  | The rest is replayed, and the result is compared with the reported one.       |
// | has a false report         | It is rejected. The player's next battles wait longer.                        |
// | takes `MAX_VERIFY_MS`      | It is rejected, too.                                                          |
// | is interrupted by a crash  | If it has ended, a new thread replays it, but rejects it after two crashes.   |
// |                            | If it is running, a new thread replays it from the start at the next report.  |
// | is abandoned               | Its thread counts it for `MAX_BATTLE_MS`.                                     |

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
/** One core is reserved for the server itself. */
const MAX_WORKERS = Math.max(1, availableParallelism() - 1);
const MAX_BATTLE_MS = 1_800_000;
/** Limit of the CPU time per battle. Honest ones take 100 to 500 ms. */
export const MAX_VERIFY_MS = 20_000;

/**
 * Values of `VerifyJob.delayMs`. New players are those without a verified battle since the server started. For others,
 * each ms that their rejected reports have taken counts as 10.
 */
const DELAY_MS = { newPlayer: 1000, perWastedMs: 10, unfinished: 3_600_000 };

/** Time in ms that each player's rejected reports have taken since the server started. */
const wastedMs = new Map<number, number>();

class VerifyWorker {
  /** Ended battles that wait for their result, by player. */
  readonly waiting = new Map<
    number,
    { job: VerifyJob; resolve: (result: VerifyResult) => void; hasCrashed?: boolean }
  >();
  /** Times of the last use by player. Each player's battles stay on one thread until they have ended. */
  readonly battles = new Map<number, number>();
  private _thread: Worker | null = null;

  /** Number of running battles, without those of players whose reports were rejected before. */
  get load(): number {
    const minTime = performance.now() - MAX_BATTLE_MS;
    return [...this.battles].filter(([uid, time]) => time > minTime && !wastedMs.get(uid)).length;
  }

  /** Starts the thread unless it is running. It takes about a second to get ready. */
  start(): Worker {
    if (this._thread) return this._thread;
    const current = new Float64Array(new SharedArrayBuffer(8)).fill(STARTING);
    const thread = new Worker(new URL('./thread.mjs', import.meta.url), {
      workerData: { current, maxReplays: MAX_LIVE_REPLAYS },
      resourceLimits: { maxOldGenerationSizeMb: MAX_HEAP_MB },
    });
    thread.on('message', (result: VerifyResult) => this.onResult(result));
    thread.on('error', (error) => logError('verification thread', error));
    thread.on('exit', () => this.onExit(current[0]));
    thread.unref();
    this._thread = thread;
    return thread;
  }

  verify(job: VerifyJob): Promise<VerifyResult> {
    return new Promise((resolve) => {
      this.waiting.set(job.uid, { job, resolve });
      this.send(job);
    });
  }
  private send(job: VerifyJob): void {
    const thread = this.start();
    // Keep the process alive until the result arrives.
    thread.ref();
    thread.postMessage(job);
  }

  private onResult(result: VerifyResult): void {
    const resolve = this.waiting.get(result.uid)?.resolve;
    this.waiting.delete(result.uid);
    this.battles.delete(result.uid);
    if (this.waiting.size === 0) this._thread?.unref();
    resolve?.(result);
  }
  /** Called when the thread has crashed. Only a battle that may have caused two crashes is rejected. */
  private onExit(replayedUid: number): void {
    this._thread = null;
    for (const [uid, battle] of [...this.waiting]) {
      const isSuspect = replayedUid === STARTING || replayedUid === uid;
      if (isSuspect && battle.hasCrashed) {
        const reason = 'the verification thread crashed twice';
        this.onResult({ uid, end: null, reason, spentMs: MAX_VERIFY_MS });
      } else {
        battle.hasCrashed ||= isSuspect;
        this.send(battle.job);
      }
    }
  }
}

const workers: VerifyWorker[] = [];

/** Returns the thread of a player. Starts another one only if all are busy, because each takes 80 MB. */
function assignWorker(uid: number): VerifyWorker {
  let worker = workers.find(({ battles }) => battles.has(uid));
  if (!worker) {
    [worker] = workers.toSorted((a, b) => a.load - b.load);
    if (!worker || (worker.load >= PLAYERS_PER_THREAD && workers.length < MAX_WORKERS))
      workers.push((worker = new VerifyWorker()));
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
    const { end, reason, spentMs } = await assignWorker(uid).verify(job);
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
