// Distributes tasks to child processes.

import { type ChildProcess, fork } from 'node:child_process';
import { availableParallelism } from 'node:os';
import path from 'node:path';

/** Number of child processes. Leaves one core to other programs. */
const POOL_SIZE = Math.max(1, availableParallelism() - 1);

/** Message from a worker: progress from 0 to 1, finally with the result. */
export interface WorkerMessage {
  progress: number;
  result?: unknown;
}
/** Sends a task to a worker, and returns its result. */
const runTask = (
  worker: ChildProcess,
  task: object,
  reportProgress: (completedFraction: number) => void,
): Promise<unknown> =>
  new Promise((resolve, reject) => {
    const onExit = (): void => reject(new Error(`A worker process crashed at: ${JSON.stringify(task)}`));
    const onMessage = ({ progress, result }: WorkerMessage): void => {
      reportProgress(progress);
      const isLastMessage = progress === 1;
      if (!isLastMessage) return;
      worker.off('exit', onExit).off('message', onMessage);
      resolve(result);
    };
    worker.once('exit', onExit).on('message', onMessage);
    worker.send(task);
  });

const formatDuration = (seconds: number): string =>
  seconds < 90
    ? `${Math.max(1, Math.round(seconds / 10)) * 10} seconds`
    : `${Math.round(seconds / 60)} minutes`;

interface PoolOptions {
  /** Text of the progress messages, for example "rating 45 levels". */
  label: string;
  /** Runs each task in a new process, because tasks change global state. */
  usesProcessPerTask?: boolean;
}

/**
 * Runs all tasks, and returns their results in the same order. Prints the progress every 10 s. Rejects if a worker
 * crashes. The error then ends the command, and with it the other workers.
 */
export async function mapInProcesses<Result>(
  file: string,
  tasks: readonly object[],
  { label, usesProcessPerTask }: PoolOptions,
): Promise<Result[]> {
  const results: Result[] = [];
  const progress = tasks.map(() => 0);
  // Shared by all workers: each takes the next task.
  const remainingTasks = tasks.entries();
  const runWorker = async (): Promise<void> => {
    let worker: ChildProcess | null = null;
    for (const [i, task] of remainingTasks) {
      worker ??= fork(path.resolve('tools/battle', file));
      results[i] = (await runTask(worker, task, (completedFraction) => {
        progress[i] = completedFraction;
      })) as Result;
      if (usesProcessPerTask) {
        worker.kill();
        worker = null;
      }
    }
    worker?.kill();
  };
  const started = performance.now();
  const reportProgress = (): void => {
    const completedFraction = progress.reduce((sum, taskProgress) => sum + taskProgress, 0) / progress.length;
    const elapsed = (performance.now() - started) / 1000;
    const remainingSeconds = elapsed / completedFraction - elapsed;
    // The first results are too few for an estimate.
    const remaining = completedFraction > 0.05 ? `, about ${formatDuration(remainingSeconds)} left` : '';
    // Print to stderr, because stdout may be redirected to a file.
    console.error(`${label}: ${Math.floor(100 * completedFraction)} %${remaining}`);
  };
  reportProgress();
  const reportTimer = setInterval(reportProgress, 10_000);
  try {
    await Promise.all(Array.from({ length: POOL_SIZE }, runWorker));
  } finally {
    clearInterval(reportTimer);
  }
  return results;
}
