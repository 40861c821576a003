// Hands battles to the threads that repeat them.

import { availableParallelism } from 'node:os';
import { setTimeout as pause } from 'node:timers/promises';
import { Worker } from 'node:worker_threads';
import { Clock } from '../../clock';
import { logError, logLine } from '../../log';
import type { Finding, Job } from './referee';
import type { TrueEnd } from './repeatedBattle';

const MEMORY_MB = 512;
const STARTING = -1;
/** Battles that one thread follows at once: each takes about 6 MB. */
const MOST_FOLLOWED = 50;
/** With so many players another thread begins: if all their battles end at once, each waits for those before it. */
const CROWD = 12;
const LONGEST_MS = 1_800_000;
/** A battle that takes more computing time is refused. An honest one takes 100 to 500 ms. */
export const MOST_MS = 20_000;

/**
 * ms that the refused records of each player have cost since the server's start. Of a player without an entry no battle
 * was judged since then.
 */
const debts = new Map<number, number>();

/** A thread that repeats battles, and starts anew when it has died. */
class Referee {
  /** Battles that have ended, by player. */
  readonly waiting = new Map<number, { job: Job; done: (finding: Finding) => void; hasSeenStop?: boolean }>();
  /** When the battles that this thread has to judge began, by player. */
  readonly battles = new Map<number, number>();
  private _thread: Worker | null = null;

  get load(): number {
    // Some players leave a battle without an end.
    for (const [uid, began] of this.battles) {
      if (began > performance.now() - LONGEST_MS) break;
      this.battles.delete(uid);
    }
    return [...this.battles.keys()].filter((uid) => !debts.get(uid)).length;
  }

  /** Starts the thread, which needs a second until it is ready. */
  wake(): Worker {
    if (this._thread) return this._thread;
    const current = new Float64Array(new SharedArrayBuffer(8)).fill(STARTING);
    const thread = new Worker(new URL('./thread.mjs', import.meta.url), {
      workerData: { current, room: MOST_FOLLOWED },
      resourceLimits: { maxOldGenerationSizeMb: MEMORY_MB },
    });
    thread.on('message', (finding: Finding) => this.settle(finding));
    thread.on('error', (error) => logError('referee', error));
    thread.on('exit', () => {
      this._thread = null;
      // The next one repeats them all. Only a battle that stops it again is to blame, and nobody else's victory is
      // lost.
      for (const [uid, battle] of [...this.waiting]) {
        const isSuspect = current[0] === STARTING || current[0] === uid;
        if (isSuspect && battle.hasSeenStop)
          this.settle({ uid, end: null, fault: 'the referee has stopped twice', spent: MOST_MS });
        else {
          battle.hasSeenStop ||= isSuspect;
          this.wake().postMessage(battle.job);
        }
      }
    });
    thread.unref();
    this._thread = thread;
    return thread;
  }

  judge(job: Job): Promise<Finding> {
    return new Promise((done) => {
      this.waiting.set(job.uid, { job, done });
      const thread = this.wake();
      // The process doesn't end before the verdict.
      thread.ref();
      thread.postMessage(job);
    });
  }

  private settle(finding: Finding): void {
    const done = this.waiting.get(finding.uid)?.done;
    this.waiting.delete(finding.uid);
    this.battles.delete(finding.uid);
    if (this.waiting.size === 0) this._thread?.unref();
    done?.(finding);
  }
}

/** One core is left to the server itself. */
const MOST_REFEREES = Math.max(1, availableParallelism() - 1);
const referees: Referee[] = [];

/** The thread for a player. A new one begins only when all others are busy: each takes 80 MB and has to warm up. */
function refereeOf(uid: number): Referee {
  const known = referees.find(({ battles }) => battles.has(uid));
  if (known) return known;
  let [referee] = referees.toSorted((a, b) => a.load - b.load);
  if (!referee || (referee.load >= CROWD && referees.length < MOST_REFEREES)) {
    referee = new Referee();
    referees.push(referee);
  }
  referee.battles.set(uid, performance.now());
  return referee;
}

/** Called when a battle begins: its end finds the thread ready. */
export const wakeReferee = (uid: number): Worker => refereeOf(uid).wake();

const judged = new Set<number>();
/** A battle of this player has ended, and how isn't told yet. */
export const isJudged = (uid: number): boolean => judged.has(uid);
/** The same for any player. */
export const isAnyJudged = (): boolean => judged.size > 0;

/**
 * How the battle really ended; null when the claim is false. One battle of each player at a time. Nobody hears of a
 * victory sooner than it can be won: `soonest` tells when.
 */
export async function judgeBattle(
  ended: Omit<Job, 'hasEnded'>,
  soonest: (end: TrueEnd) => number = Clock.now,
): Promise<TrueEnd | null> {
  const { uid, param } = ended;
  judged.add(uid);
  try {
    const debt = debts.get(uid);
    const { end, fault, spent = 0 } = await refereeOf(uid).judge({ ...ended, hasEnded: true, debt });
    if (fault) logLine('battle not accepted', `${param.battleId} of player ${uid}: ${fault}`);
    debts.set(uid, (debt ?? 0) + (fault ? spent : 0));
    const early = end ? soonest(end) - Clock.now() : 0;
    if (early > 0) await pause(early);
    return end;
  } finally {
    judged.delete(uid);
  }
}

/** Repeats a battle as far as it has come. */
export function followBattle(part: Omit<Job, 'hasEnded'>): void {
  if (!isJudged(part.uid)) wakeReferee(part.uid).postMessage({ ...part, hasEnded: false } satisfies Job);
}
