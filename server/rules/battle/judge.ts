// Hands battles that have ended to the thread that repeats them.

import { Worker } from 'node:worker_threads';
import type { BattleEnterParam } from '../../../src/game/battle/define/enterParam';
import { logError, logLine } from '../../log';
import type { EndParam, Finding, Job } from './referee';

const MEMORY_MB = 512;

let thread: Worker | null = null;
let numbers = 0;
const waiting = new Map<number, (finding: Finding) => void>();

/** Also called when a battle begins, so that the thread is ready at its end. */
export function wakeReferee(): Worker {
  if (thread) return thread;
  const worker = new Worker(new URL('./thread.mjs', import.meta.url), {
    resourceLimits: { maxOldGenerationSizeMb: MEMORY_MB },
  });
  worker.on('message', (finding: Finding) => settle(finding));
  worker.on('error', (error) => logError('referee', error));
  worker.on('exit', () => {
    thread = null;
    for (const number of [...waiting.keys()]) settle({ number, end: null, fault: 'the referee has stopped' });
  });
  worker.unref();
  thread = worker;
  return worker;
}

function settle(finding: Finding): void {
  const done = waiting.get(finding.number);
  waiting.delete(finding.number);
  if (waiting.size === 0) thread?.unref();
  done?.(finding);
}

/** How the battle really ended; null when the claim is false. */
export async function judgeBattle(param: BattleEnterParam, claim: Uint8Array): Promise<EndParam | null> {
  const worker = wakeReferee();
  worker.ref();
  const number = ++numbers;
  const finding = await new Promise<Finding>((resolve) => {
    waiting.set(number, resolve);
    worker.postMessage({ number, param, claim } satisfies Job);
  });
  if (finding.fault) logLine(`battle ${param.battleId} is not accepted: ${finding.fault}`);
  return finding.end;
}
