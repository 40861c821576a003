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

interface Work {
  /** As whoever waits for it calls it. */
  what: string;
  /** How long one answer usually takes. */
  seconds: number;
  /** Whoever has answered is another one then, and gets only one question. */
  onlyOne?: boolean;
}

const inWords = (seconds: number): string =>
  seconds < 90
    ? `${Math.max(1, Math.round(seconds / 10)) * 10} seconds`
    : `${Math.round(seconds / 60)} minutes`;
/** How long work of so many seconds takes when it is shared. */
export const timeFor = (seconds: number): string => inWords(seconds / AT_ONCE);

/** Says at once and every ten seconds how far it is: to whoever waits, not into the results. */
function startTelling({ what, seconds }: Work, answers: unknown[], count: number): NodeJS.Timeout {
  const started = performance.now();
  const tell = (): void => {
    const passed = (performance.now() - started) / 1000;
    const answered = Object.keys(answers).length;
    // Those that are worked on are half done.
    const done = answered + Math.min(AT_ONCE, count - answered) / 2;
    const all = answered > 0 ? (passed * count) / done : (seconds * count) / AT_ONCE;
    console.error(
      `${what}: ${Math.floor((100 * answered) / count)} % done, about ${inWords(all - passed)} left`,
    );
  };
  tell();
  return setInterval(tell, 10_000);
}

/** The answers come in the order of the questions. */
export async function inProcesses<Answer>(
  file: string,
  questions: readonly object[],
  work: Work,
): Promise<Answer[]> {
  const answers: Answer[] = [];
  const next = questions.entries();
  const answer = async (): Promise<void> => {
    let worker: ChildProcess | null = null;
    for (const [i, question] of next) {
      worker ??= fork(path.resolve('tools/battle', file));
      answers[i] = (await ask(worker, question)) as Answer;
      if (!work.onlyOne) continue;
      worker.kill();
      worker = null;
    }
    worker?.kill();
  };
  const telling = startTelling(work, answers, questions.length);
  try {
    await Promise.all(Array.from({ length: AT_ONCE }, answer));
  } finally {
    clearInterval(telling);
  }
  return answers;
}
