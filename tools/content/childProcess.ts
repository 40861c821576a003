// Runs steps of the build in processes of their own: their memory is free again when they end. As many run side by side
// as the machine has memory for.

import { fork } from 'node:child_process';
import { once } from 'node:events';
import os from 'node:os';
import { ContentError } from './report';
import { createSemaphore } from './semaphore';
import type { Step } from './steps';
import type { Trace } from './trace';

/** Bytes. The largest step takes half of them, together with the processes that wait for it. */
const BYTES_PER_STEP = 2 ** 30;
const memory = Math.min(os.totalmem(), process.constrainedMemory() || Number.POSITIVE_INFINITY);
const limitConcurrency = createSemaphore(Math.max(1, Math.floor(memory / BYTES_PER_STEP / 2)));

/** `file` is the program of the new process: it does the step that its argument names, and sends what came of it. */
export const inChildProcess =
  (file: string) =>
  (step: Step): Promise<Trace> =>
    limitConcurrency(async () => {
      const child = fork(file, [step.name], {
        serialization: 'advanced',
        stdio: ['ignore', 2, 2, 'ipc'],
        // All cores draw pictures. They share the system's heap: with one for each the process would grow.
        env: { ...process.env, UV_THREADPOOL_SIZE: String(os.availableParallelism()), MALLOC_ARENA_MAX: '2' },
      });
      let outcome: Trace | { fault: string } = { fault: 'it was ended' };
      child.once('message', (message) => {
        outcome = message as typeof outcome;
      });
      const [[code, signal]] = await Promise.all([once(child, 'exit'), once(child, 'disconnect')]);
      if (code === 134 || signal === 'SIGABRT' || signal === 'SIGKILL')
        throw new ContentError('there is not enough memory: the build needs 1 GB');
      if ('fault' in outcome) throw new ContentError(outcome.fault);
      return outcome;
    });
