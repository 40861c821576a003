// Runs build steps in child processes, which free their memory at the end. Available memory limits how many run at
// once.

import { fork } from 'node:child_process';
import { once } from 'node:events';
import os from 'node:os';
import { ContentError } from './report';
import { createSemaphore } from './semaphore';
import type { StepFiles } from './stepFiles';
import type { Step } from './steps';

/** Memory budget per step. The largest step needs half of it. */
const BYTES_PER_STEP = 2 ** 30;
const memory = Math.min(os.totalmem(), process.constrainedMemory() || Number.POSITIVE_INFINITY);
/** Steps may use half of the memory. */
const maxParallelSteps = Math.max(1, Math.floor(memory / 2 / BYTES_PER_STEP));
const limitConcurrency = createSemaphore(maxParallelSteps);

/** Returns a function that runs a step in a child process. `file` is the script of that process. */
export const createChildProcessRunner =
  (file: string) =>
  (step: Step): Promise<StepFiles> =>
    limitConcurrency(async () => {
      const child = fork(file, [step.name], {
        serialization: 'advanced',
        stdio: ['ignore', 2, 2, 'ipc'],
        execArgv: ['--import', 'tsx'],
        env: {
          ...process.env,
          // Vitest sets it to "test", which would change the page.
          NODE_ENV: 'production',
          // Render an image on each core. More threads for a single image would only slow down the others.
          UV_THREADPOOL_SIZE: String(os.availableParallelism()),
          VIPS_CONCURRENCY: '1',
          // One malloc arena per thread would multiply the memory use.
          MALLOC_ARENA_MAX: '2',
          // Reuse the memory of large images, because the system would have to clear it again. 32 MB is the limit of older
          // versions of glibc.
          MALLOC_MMAP_THRESHOLD_: String(32 * 2 ** 20),
          MALLOC_TRIM_THRESHOLD_: String(256 * 2 ** 20),
        },
      });
      let outcome: StepFiles | { errorMessage: string } = {
        errorMessage: `the process of the step "${step.name}" was terminated`,
      };
      child.once('message', (message) => {
        outcome = message as typeof outcome;
      });
      const [[code, signal]] = await Promise.all([once(child, 'exit'), once(child, 'disconnect')]);
      // Node.js aborts if its heap is full, which can also be reported as exit code 134. The system kills processes if no
      // memory is left.
      if (code === 134 || signal === 'SIGABRT' || signal === 'SIGKILL')
        throw new ContentError('out of memory: the build needs 1 GB');
      if ('errorMessage' in outcome) throw new ContentError(outcome.errorMessage);
      return outcome;
    });
