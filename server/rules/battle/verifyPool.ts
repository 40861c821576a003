// Verifies battles in worker threads, which replay the player's inputs.
//
// | a battle …                          | what happens                                                               |
// | ----------------------------------- | -------------------------------------------------------------------------- |
// | starts                              | The player's thread starts. There is one for every 12 players in battle.   |
// | is running                          | The thread replays it up to each report, while no ended battle is waiting. |
// | has ended                           | The thread replays the rest, and compares the result with the report.      |
// | has a false report                  | It is rejected, and the player's next battles wait longer.                 |
// | takes more than `MAX_VERIFY_MS`     | It is rejected, too.                                                       |
// | is running when the thread crashes  | The next report or battle starts a new thread, which replays it again.     |
// | has ended when the thread crashes   | A new thread replays it, unless it may have caused two crashes.            |

import { availableParallelism } from 'node:os';
import { setTimeout as delay } from 'node:timers/promises';
import { Worker } from 'node:worker_threads';
import { Clock } from '../../clock';
import { logError, logLine } from '../../log';
import type { VerifiedResult } from './battleReplay';
import type { VerifyJob, VerifyResponse } from './verifyThread';

const MAX_HEAP_MB = 512;
/** Value of `currentUid[0]` until the thread is ready. Later it is the player whose battle was replayed last. */
const THREAD_STARTING = -1;
/** Limit of concurrent replays per thread. Each takes about 6 MB. */
const MAX_CONCURRENT_REPLAYS = 50;
/** Players in battle for whom another thread starts, because their battles may end at the same time. */
const PLAYERS_PER_THREAD = 12;
/** One core is reserved for the server itself. */
const MAX_WORKERS = Math.max(1, availableParallelism() - 1);
/** Time after the last report when a battle counts as abandoned. */
const BATTLE_EXPIRY_MS = 1_800_000;
/** Limit of the CPU time per battle. Honest ones take 100 to 500 ms. */
export const MAX_VERIFY_MS = 20_000;

/** Values of `VerifyJob.delayMs`, which lower the priority. */
const DELAY_MS = {
  /** For players without a verified battle since the server started. */
  newPlayer: 1000,
  /** Longer than any other delay, so that ended battles come first: their players wait for the result. */
  runningBattle: 3_600_000,
};
/** For other players, the delay is the time spent on their rejected reports, times this factor. */
const REJECTION_DELAY_FACTOR = 10;

/** Time in ms that each player's rejected reports have taken since the server started. */
const rejectedReplayMs = new Map<number, number>();

class VerifyWorker {
  private _thread: Worker | null = null;
  /** Callbacks by player, for ended battles. After a crash, they get `currentUid[0]` instead of a result. */
  private readonly _callbacks = new Map<number, (outcome: VerifyResponse | number) => void>();

  constructor() {
    this.start();
  }
  /** Starts the thread unless it is running. It takes about a second to get ready. */
  start(): Worker {
    if (this._thread) return this._thread;
    const currentUid = new Float64Array(new SharedArrayBuffer(8)).fill(THREAD_STARTING);
    const thread = new Worker(new URL('./thread.mjs', import.meta.url), {
      workerData: { currentUid, maxReplays: MAX_CONCURRENT_REPLAYS },
      resourceLimits: { maxOldGenerationSizeMb: MAX_HEAP_MB },
    });
    thread.on('message', (result: VerifyResponse) => this.resolveJob(result.uid, result));
    thread.on('error', (error) => logError('verification thread', error));
    thread.on('exit', () => {
      this._thread = null;
      for (const uid of [...this._callbacks.keys()]) this.resolveJob(uid, currentUid[0]);
    });
    thread.unref();
    this._thread = thread;
    return thread;
  }

  /** Replays an ended battle. Repeats that after a crash, unless the battle may have caused two. */
  async verify(job: VerifyJob): Promise<VerifyResponse> {
    const { uid } = job;
    for (let crashCount = 0; crashCount < 2; ) {
      const thread = this.start();
      // Keep the process alive until the result arrives.
      thread.ref();
      thread.postMessage(job);
      const outcome = await new Promise<VerifyResponse | number>((resolve) =>
        this._callbacks.set(uid, resolve),
      );
      if (typeof outcome === 'object') return outcome;
      // Other battles were only interrupted.
      if (outcome === THREAD_STARTING || outcome === uid) crashCount++;
    }
    return { uid, result: null, reason: 'the verification thread crashed twice', spentMs: MAX_VERIFY_MS };
  }
  private resolveJob(uid: number, outcome: VerifyResponse | number): void {
    const resolve = this._callbacks.get(uid);
    this._callbacks.delete(uid);
    if (this._callbacks.size === 0) this._thread?.unref();
    resolve?.(outcome);
  }
}

const workers: VerifyWorker[] = [];
/** Times of the last report, by player in battle. */
const reportTimes = new Map<number, number>();

/** Returns the thread of a player. It changes when another thread is added, and then replays battles from the start. */
function findWorker(uid: number): VerifyWorker {
  const now = performance.now();
  reportTimes.set(uid, now);
  // Players with rejected reports don't count, so that cheaters can't occupy all cores.
  const { length: playerCount } = [...reportTimes].filter(
    ([playerUid, time]) => time > now - BATTLE_EXPIRY_MS && !rejectedReplayMs.get(playerUid),
  );
  if (playerCount >= workers.length * PLAYERS_PER_THREAD && workers.length < MAX_WORKERS)
    workers.push(new VerifyWorker());
  return workers[uid % workers.length];
}

/** Called when a battle starts, so that the thread is ready at its end. */
export const startWorker = (uid: number): Worker => findWorker(uid).start();

const verifyingUids = new Set<number>();
/** Whether a battle of this player has ended, but isn't verified yet. */
export const isVerifying = (uid: number): boolean => verifyingUids.has(uid);
/** Whether any battle has ended, but isn't verified yet. */
export const isAnyVerifying = (): boolean => verifyingUids.size > 0;

/**
 * Replays an ended battle. Returns the verified result, or null if the report is false. Waits until
 * `getEarliestEnd`, so that no victory is confirmed before it can be won.
 */
export async function verifyBattle(
  request: Omit<VerifyJob, 'hasEnded' | 'delayMs'>,
  getEarliestEnd: (result: VerifiedResult) => number = Clock.now,
): Promise<VerifiedResult | null> {
  const { uid, startParam } = request;
  verifyingUids.add(uid);
  try {
    const previousRejectedMs = rejectedReplayMs.get(uid);
    const delayMs =
      previousRejectedMs === undefined ? DELAY_MS.newPlayer : previousRejectedMs * REJECTION_DELAY_FACTOR;
    const job = { ...request, hasEnded: true, delayMs };
    const { result, reason, spentMs } = await findWorker(uid).verify(job);
    if (reason) logLine('battle rejected', `${startParam.battleId} of player ${uid}: ${reason}`);
    rejectedReplayMs.set(uid, (previousRejectedMs ?? 0) + (reason ? spentMs : 0));
    const remainingMs = result ? getEarliestEnd(result) - Clock.now() : 0;
    if (remainingMs > 0) await delay(remainingMs);
    return result;
  } finally {
    reportTimes.delete(uid);
    verifyingUids.delete(uid);
  }
}

/** Replays a running battle up to its last report. */
export function replayPartially(request: Omit<VerifyJob, 'hasEnded' | 'delayMs'>): void {
  const job: VerifyJob = { ...request, hasEnded: false, delayMs: DELAY_MS.runningBattle };
  if (!isVerifying(request.uid)) startWorker(request.uid).postMessage(job);
}
