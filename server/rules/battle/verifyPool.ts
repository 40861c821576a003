// Verifies battles in worker threads, which replay the player's inputs.
//
// | a battle …                        | what happens                                                             |
// | --------------------------------- | ------------------------------------------------------------------------ |
// | has ended                         | The least busy thread replays it, and compares the result.               |
// | has a false report                | It is rejected, and the player's next battles wait longer.               |
// | has ended when the thread crashes | A new thread replays it, unless it has caused two crashes.               |
// | has ended, but no thread starts   | It stays stored, and the client reports it again.                        |

import { availableParallelism } from 'node:os';
import path from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { Worker } from 'node:worker_threads';
import { buildSync } from 'esbuild';
import { Clock } from '../../clock';
import { logError, logLine } from '../../log';
import { readContent } from '../common/tables';
import type { VerifiedResult } from './battleReplay';
import type { ThreadData, VerifyJob, VerifyResponse } from './verifyThread';

const MAX_HEAP_MB = 512;
/** Value of `currentUid[0]` until the thread is ready. Later it is the player whose battle was replayed last. */
const THREAD_STARTING = -1;
/** Another thread starts if each has so many battles. Replaying them takes about as long as the start. */
const MAX_PENDING_BATTLES = 5;
/** One core is reserved for the server itself. */
const MAX_WORKERS = Math.max(1, availableParallelism() - 1);
/** A battle is rejected after causing this many crashes. */
const MAX_CRASHES = 2;
/** `VerifyJob.delayMs` for each rejected report of the player. */
const REJECTION_DELAY_MS = 60_000;

/** Number of each player's rejected reports since the server started. */
const rejectionCounts = new Map<number, number>();

/** Compiles the code of the threads. The server's own loader makes battles twice as slow, because it names all functions. */
function loadThreadFiles() {
  const { outputFiles } = buildSync({
    entryPoints: [path.join(import.meta.dirname, 'verifyThread.ts')],
    bundle: true,
    write: false,
    format: 'cjs',
    // All other modules of Node.js are errors, so that the thread can't read files.
    external: ['node:worker_threads'],
  });
  const content = { tables: readContent('config.data'), scripts: readContent('battle/battlecfg.data') };
  return { code: outputFiles[0].text, content };
}
/** Loaded only once, because an update may replace the files while the server is running. */
let threadFiles: ReturnType<typeof loadThreadFiles> | undefined;

/** Outcome of a job if the thread exits before the result. */
interface ThreadExit {
  /** Player whose battle was replayed last, or `THREAD_STARTING`. */
  lastUid: number;
}

class VerifyWorker {
  private _thread: Worker | null = null;
  /** Callbacks by player. */
  private readonly _callbacks = new Map<number, (outcome: VerifyResponse | ThreadExit) => void>();

  get pendingCount(): number {
    return this._callbacks.size;
  }
  /** Starts the thread unless it is running. It takes about a second to get ready. */
  start(): Worker {
    if (this._thread) return this._thread;
    // Shared with the thread, which writes the player whose battle it replays.
    const currentUid = new Float64Array(new SharedArrayBuffer(8)).fill(THREAD_STARTING);
    threadFiles ??= loadThreadFiles();
    const { code, content } = threadFiles;
    const thread = new Worker(code, {
      eval: true,
      workerData: { currentUid, ...content } satisfies ThreadData,
      resourceLimits: { maxOldGenerationSizeMb: MAX_HEAP_MB },
    });
    thread.on('message', (result: VerifyResponse) => this.resolveJob(result.uid, result));
    thread.on('error', (error) => logError('verification thread', error));
    thread.on('exit', () => {
      this._thread = null;
      for (const uid of [...this._callbacks.keys()]) this.resolveJob(uid, { lastUid: currentUid[0] });
    });
    thread.unref();
    this._thread = thread;
    return thread;
  }

  /** Replays a battle. Repeats that after a crash, unless the battle has caused two. Throws if the thread can't start. */
  async verify(job: VerifyJob): Promise<VerifyResponse> {
    const { uid } = job;
    let crashCount = 0;
    while (crashCount < MAX_CRASHES) {
      const thread = this.start();
      // Keep the process alive until the result arrives.
      thread.ref();
      thread.postMessage(job);
      const outcome = await new Promise<VerifyResponse | ThreadExit>((resolve) =>
        this._callbacks.set(uid, resolve),
      );
      if ('result' in outcome) return outcome;
      // The cause passes, for example a lack of memory or file handles, so the battle must not be rejected.
      if (outcome.lastUid === THREAD_STARTING) throw new Error("the verification thread can't start");
      // Other battles were only interrupted.
      if (outcome.lastUid === uid) crashCount++;
    }
    return { uid, result: null, reason: 'the verification thread crashed twice' };
  }
  private resolveJob(uid: number, outcome: VerifyResponse | ThreadExit): void {
    const resolve = this._callbacks.get(uid);
    this._callbacks.delete(uid);
    if (this._callbacks.size === 0) this._thread?.unref();
    resolve?.(outcome);
  }
}

const workers = [new VerifyWorker()];

function findWorker(): VerifyWorker {
  const leastBusy = workers.reduce((a, b) => (b.pendingCount < a.pendingCount ? b : a));
  if (leastBusy.pendingCount < MAX_PENDING_BATTLES || workers.length === MAX_WORKERS) return leastBusy;
  const worker = new VerifyWorker();
  workers.push(worker);
  return worker;
}

/** Called when the server starts, so that the first thread is ready when a battle ends. */
export const startWorker = (): Worker => workers[0].start();

const verifyingUids = new Set<number>();
/** Whether a battle of this player has ended, but isn't verified yet. */
export const isVerifying = (uid: number): boolean => verifyingUids.has(uid);

/**
 * Replays an ended battle. Returns the verified result, or null if the report is false. Waits until
 * `getEarliestEnd`, so that no victory is confirmed before it can be won.
 */
export async function verifyBattle(
  request: Omit<VerifyJob, 'delayMs'>,
  getEarliestEnd: (result: VerifiedResult) => number = Clock.now,
): Promise<VerifiedResult | null> {
  const { uid, startParam } = request;
  verifyingUids.add(uid);
  try {
    const rejectionCount = rejectionCounts.get(uid) ?? 0;
    const job = { ...request, delayMs: rejectionCount * REJECTION_DELAY_MS };
    const { result, reason } = await findWorker().verify(job);
    if (reason) {
      logLine('battle rejected', `${startParam.battleId} of player ${uid}: ${reason}`);
      rejectionCounts.set(uid, rejectionCount + 1);
    }
    const remainingMs = result ? getEarliestEnd(result) - Clock.now() : 0;
    if (remainingMs > 0) await delay(remainingMs);
    return result;
  } finally {
    verifyingUids.delete(uid);
  }
}
