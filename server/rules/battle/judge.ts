// Hands battles to the thread that repeats them.

import { Worker } from 'node:worker_threads';
import { logError, logLine } from '../../log';
import type { Finding, Job } from './referee';
import type { TrueEnd } from './repeatedBattle';

const MEMORY_MB = 512;
const STARTING = -1;

let thread: Worker | null = null;
/** Battles that have ended, by player. */
const waiting = new Map<number, { job: Job; done: (finding: Finding) => void }>();

/** It needs a second until it is ready: called when the server starts. */
export function wakeReferee(): Worker {
  if (thread) return thread;
  const current = new Float64Array(new SharedArrayBuffer(8)).fill(STARTING);
  const worker = new Worker(new URL('./thread.mjs', import.meta.url), {
    workerData: current,
    resourceLimits: { maxOldGenerationSizeMb: MEMORY_MB },
  });
  worker.on('message', (finding: Finding) => settle(finding));
  worker.on('error', (error) => logError('referee', error));
  worker.on('exit', () => {
    thread = null;
    // The next one repeats the others.
    for (const [uid, { job }] of [...waiting])
      if (current[0] === STARTING || current[0] === uid)
        settle({ uid, end: null, fault: 'the referee has stopped' });
      else wakeReferee().postMessage(job);
  });
  worker.unref();
  thread = worker;
  return worker;
}

function settle(finding: Finding): void {
  const done = waiting.get(finding.uid)?.done;
  waiting.delete(finding.uid);
  if (waiting.size === 0) thread?.unref();
  done?.(finding);
}

/** A battle of this player has ended, and how isn't known yet. */
export const isJudged = (uid: number): boolean => waiting.has(uid);

/** How the battle really ended; null when the claim is false. One battle of each player at a time. */
export async function judgeBattle(ended: Omit<Job, 'hasEnded'>): Promise<TrueEnd | null> {
  const job = { ...ended, hasEnded: true };
  const finding = await new Promise<Finding>((done) => {
    waiting.set(job.uid, { job, done });
    const worker = wakeReferee();
    // Nobody leaves before the verdict.
    worker.ref();
    worker.postMessage(job);
  });
  if (finding.fault)
    logLine(`battle ${job.param.battleId} of player ${job.uid} is not accepted: ${finding.fault}`);
  return finding.end;
}

/** Repeats a battle as far as it has come. */
export function followBattle(part: Omit<Job, 'hasEnded'>): void {
  if (!isJudged(part.uid)) wakeReferee().postMessage({ ...part, hasEnded: false } satisfies Job);
}
