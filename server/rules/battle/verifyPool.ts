// Hands battles to the threads that repeat them.

import { availableParallelism } from 'node:os';
import { setTimeout as pause } from 'node:timers/promises';
import { Worker } from 'node:worker_threads';
import { Clock } from '../../clock';
import { logError, logLine } from '../../log';
import type { VerifiedEnd } from './battleReplay';
import type { VerifyJob, VerifyResult } from './verifyThread';

const MEMORY_MB = 512;
const STARTING = -1;
/** Battles that one thread follows at once: each takes about 6 MB. */
const MAX_LIVE_REPLAYS = 50;
/** With so many players another thread begins: if all their battles end at once, each waits for those before it. */
const PLAYERS_PER_THREAD = 12;
const MAX_BATTLE_MS = 1_800_000;
/** A battle that takes more computing time is refused. An honest one takes 100 to 500 ms. */
export const MAX_VERIFY_MS = 20_000;

/** Values of `VerifyJob.delayMs`. */
const DELAY_MS = { perWastedMs: 10, newPlayer: 1000, unfinished: 3_600_000 };

/** ms that each player's rejected records have cost since the server's start. New players have no entry. */
const wastedMs = new Map<number, number>();

/** A thread that repeats battles, and starts anew when it has died. */
class VerifyWorker {
  /** Battles that have ended, by player. */
  readonly waiting = new Map<
    number,
    { job: VerifyJob; done: (finding: VerifyResult) => void; hasSeenStop?: boolean }
  >();
  /** When the battles that this thread has to judge began, by player. */
  readonly battles = new Map<number, number>();
  private _thread: Worker | null = null;

  get load(): number {
    // Some players leave a battle without an end.
    for (const [uid, began] of this.battles) {
      if (began > performance.now() - MAX_BATTLE_MS) break;
      this.battles.delete(uid);
    }
    return [...this.battles.keys()].filter((uid) => !wastedMs.get(uid)).length;
  }

  /** Starts the thread, which needs a second until it is ready. */
  start(): Worker {
    if (this._thread) return this._thread;
    const current = new Float64Array(new SharedArrayBuffer(8)).fill(STARTING);
    const thread = new Worker(new URL('./thread.mjs', import.meta.url), {
      workerData: { current, room: MAX_LIVE_REPLAYS },
      resourceLimits: { maxOldGenerationSizeMb: MEMORY_MB },
    });
    thread.on('message', (finding: VerifyResult) => this.onResult(finding));
    thread.on('error', (error) => logError('referee', error));
    thread.on('exit', () => {
      this._thread = null;
      // The next one repeats them all. Only a battle that stops it again is to blame, and nobody else's victory is
      // lost.
      for (const [uid, battle] of [...this.waiting]) {
        const isSuspect = current[0] === STARTING || current[0] === uid;
        if (isSuspect && battle.hasSeenStop)
          this.onResult({ uid, end: null, reason: 'the referee has stopped twice', spent: MAX_VERIFY_MS });
        else {
          battle.hasSeenStop ||= isSuspect;
          this.start().postMessage(battle.job);
        }
      }
    });
    thread.unref();
    this._thread = thread;
    return thread;
  }

  verify(job: VerifyJob): Promise<VerifyResult> {
    return new Promise((done) => {
      this.waiting.set(job.uid, { job, done });
      const thread = this.start();
      // The process doesn't end before the verdict.
      thread.ref();
      thread.postMessage(job);
    });
  }

  private onResult(finding: VerifyResult): void {
    const done = this.waiting.get(finding.uid)?.done;
    this.waiting.delete(finding.uid);
    this.battles.delete(finding.uid);
    if (this.waiting.size === 0) this._thread?.unref();
    done?.(finding);
  }
}

/** One core is left to the server itself. */
const MAX_WORKERS = Math.max(1, availableParallelism() - 1);
const workers: VerifyWorker[] = [];

/** The thread for a player. A new one begins only when all others are busy: each takes 80 MB and has to warm up. */
function assignWorker(uid: number): VerifyWorker {
  const known = workers.find(({ battles }) => battles.has(uid));
  if (known) return known;
  let [referee] = workers.toSorted((a, b) => a.load - b.load);
  if (!referee || (referee.load >= PLAYERS_PER_THREAD && workers.length < MAX_WORKERS)) {
    referee = new VerifyWorker();
    workers.push(referee);
  }
  referee.battles.set(uid, performance.now());
  return referee;
}

/** Called when a battle begins: its end finds the thread ready. */
export const startWorker = (uid: number): Worker => assignWorker(uid).start();

const verifying = new Set<number>();
/** A battle of this player has ended, and how isn't told yet. */
export const isVerifying = (uid: number): boolean => verifying.has(uid);
/** The same for any player. */
export const isAnyVerifying = (): boolean => verifying.size > 0;

/**
 * How the battle really ended; null when the claim is false. One battle of each player at a time. Nobody hears of a
 * victory sooner than it can be won: `soonest` tells when.
 */
export async function verifyBattle(
  ended: Omit<VerifyJob, 'hasEnded' | 'delayMs'>,
  soonest: (end: VerifiedEnd) => number = Clock.now,
): Promise<VerifiedEnd | null> {
  const { uid, param } = ended;
  verifying.add(uid);
  try {
    const wasted = wastedMs.get(uid);
    const delayMs = wasted === undefined ? DELAY_MS.newPlayer : wasted * DELAY_MS.perWastedMs;
    const job = { ...ended, hasEnded: true, delayMs };
    const { end, reason, spent = 0 } = await assignWorker(uid).verify(job);
    if (reason) logLine('battle not accepted', `${param.battleId} of player ${uid}: ${reason}`);
    wastedMs.set(uid, (wasted ?? 0) + (reason ? spent : 0));
    const early = end ? soonest(end) - Clock.now() : 0;
    if (early > 0) await pause(early);
    return end;
  } finally {
    verifying.delete(uid);
  }
}

/** Replays a battle as far as it has been reported. */
export function replayPartially(part: Omit<VerifyJob, 'hasEnded' | 'delayMs'>): void {
  const job: VerifyJob = { ...part, hasEnded: false, delayMs: DELAY_MS.unfinished };
  if (!isVerifying(part.uid)) startWorker(part.uid).postMessage(job);
}
