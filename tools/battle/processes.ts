// Long work is shared among processes: each answers some questions, one after another.

import { type ChildProcess, fork } from 'node:child_process';
import { availableParallelism } from 'node:os';
import path from 'node:path';

/** Leaves a core to whoever works beside. */
const AT_ONCE = Math.max(1, availableParallelism() - 1);

const ask = (worker: ChildProcess, question: object): Promise<unknown> =>
  new Promise((done, failed) => {
    const stop = (): void => failed(new Error(`This has failed: ${JSON.stringify(question)}`));
    worker.once('exit', stop);
    worker.once('message', (answer) => {
      worker.off('exit', stop);
      done(answer);
    });
    worker.send(question);
  });

/** The answers come in the order of the questions. Whoever is another one after an answer gets only one question. */
export async function inProcesses<Answer>(
  file: string,
  questions: readonly object[],
  onlyOne = false,
): Promise<Answer[]> {
  const answers: Answer[] = [];
  const next = questions.entries();
  const work = async (): Promise<void> => {
    let worker: ChildProcess | null = null;
    for (const [i, question] of next) {
      worker ??= fork(path.resolve('tools/battle', file));
      answers[i] = (await ask(worker, question)) as Answer;
      if (!onlyOne) continue;
      worker.kill();
      worker = null;
    }
    worker?.kill();
  };
  await Promise.all(Array.from({ length: AT_ONCE }, work));
  return answers;
}
