import { spawn } from 'node:child_process';
import { availableParallelism } from 'node:os';

/** Leaves some cores to whoever works beside. */
const AT_ONCE = Math.max(1, availableParallelism() - 2);

/** This command with other arguments, in a process of its own: what it tells, line by line. */
function inProcess(args: string[]): Promise<unknown[]> {
  return new Promise((done, failed) => {
    const child = spawn(process.execPath, [...process.execArgv, process.argv[1], ...args, '--json'], {
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    let text = '';
    child.stdout.on('data', (part) => {
      text += part;
    });
    child.on('close', (code) => {
      if (code) failed(new Error(`This has failed: ${args.join(' ')}`));
      else
        done(
          text
            .trim()
            .split('\n')
            .map((line) => JSON.parse(line)),
        );
    });
  });
}

/** Some at a time; the answers come in the order of the questions. */
export async function inProcesses<T>(questions: string[][]): Promise<T[][]> {
  const answers: T[][] = [];
  const next = questions.entries();
  await Promise.all(
    Array.from({ length: AT_ONCE }, async () => {
      for (const [i, args] of next) answers[i] = (await inProcess(args)) as T[];
    }),
  );
  return answers;
}
