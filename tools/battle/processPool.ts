// Long work is shared among processes: each answers some questions, one after another.

import { type ChildProcess, fork } from 'node:child_process';
import { availableParallelism } from 'node:os';
import path from 'node:path';

/** Leaves a core to whoever works beside. */
const POOL_SIZE = Math.max(1, availableParallelism() - 1);

/** What a process says: how much of its question is done, from 0 to 1, and at last the answer. */
export interface WorkerMessage {
  done: number;
  answer?: unknown;
}
const runTask = (worker: ChildProcess, question: object, tell: (done: number) => void): Promise<unknown> =>
  new Promise((answered, failed) => {
    const stop = (): void => failed(new Error(`This has failed: ${JSON.stringify(question)}`));
    const listen = ({ done, answer }: WorkerMessage): void => {
      tell(done);
      if (done < 1) return;
      worker.off('exit', stop).off('message', listen);
      answered(answer);
    };
    worker.once('exit', stop).on('message', listen);
    worker.send(question);
  });

export const formatDuration = (seconds: number): string =>
  seconds < 90
    ? `${Math.max(1, Math.round(seconds / 10)) * 10} seconds`
    : `${Math.round(seconds / 60)} minutes`;
/** How long so many questions take that are shared, when one takes so many seconds. */
export const estimateSeconds = (count: number, seconds: number): number =>
  Math.ceil(count / POOL_SIZE) * seconds;

interface PoolOptions {
  /** What is told to whoever waits: "weighing 45 levels". */
  label: string;
  /** How long one answer usually takes; if that isn't known, the first ones show it. */
  seconds?: number;
  /** Each question gets a new process: an answer leaves traces in the old one. */
  freshProcess?: boolean;
}

/** The answers come in the order of the questions. Whoever waits reads every ten seconds how far it is. */
export async function mapInProcesses<Answer>(
  file: string,
  questions: readonly object[],
  { label, seconds, freshProcess }: PoolOptions,
): Promise<Answer[]> {
  const answers: Answer[] = [];
  const parts = questions.map(() => 0);
  const next = questions.entries();
  const work = async (): Promise<void> => {
    let worker: ChildProcess | null = null;
    for (const [i, question] of next) {
      worker ??= fork(path.resolve('tools/battle', file));
      answers[i] = (await runTask(worker, question, (done) => {
        parts[i] = done;
      })) as Answer;
      if (!freshProcess) continue;
      worker.kill();
      worker = null;
    }
    worker?.kill();
  };
  const started = performance.now();
  const tell = (): void => {
    const done = parts.reduce((sum, part) => sum + part, 0) / parts.length;
    const passed = (performance.now() - started) / 1000;
    const left =
      done > 0.05 ? passed / done - passed : estimateSeconds(questions.length, seconds ?? 0) - passed;
    // Not among the results, which may go into a file.
    console.error(
      `${label}: ${Math.floor(100 * done)} %${left > 0 ? `, about ${formatDuration(left)} left` : ''}`,
    );
  };
  tell();
  const telling = setInterval(tell, 10_000);
  try {
    await Promise.all(Array.from({ length: POOL_SIZE }, work));
  } finally {
    clearInterval(telling);
  }
  return answers;
}
