// npm test: builds the game and runs all checks, unit tests and browser tests.

import { spawn } from 'node:child_process';
import { applySettingsOrExit } from './cliArguments';

interface Step {
  name: string;
  command: string[];
  /** The output ends with a test summary, whose numbers are added to the result. */
  countsTests?: true;
}

// Commands that run a tool in a new Node.js process.
const node = (...args: string[]): string[] => [process.execPath, ...args];
const vitest = (...args: string[]): string[] =>
  node(
    'node_modules/vitest/vitest.mjs',
    'run',
    '--reporter=default',
    '--reporter=tests/runningFiles.ts',
    ...args,
  );
const tsc = (project: string): string[] => node('node_modules/typescript/bin/tsc', '-p', project);

/** Run first, because the checks need the generated files and a browser. */
const PREPARATIONS: Step[] = [
  { name: 'content', command: node('--import', 'tsx', 'tools/content/build.ts') },
  { name: 'browser', command: node('--import', 'tsx', 'tools/installBrowser.ts') },
];
/** Run in parallel, because the browser tests spend half of their time waiting. */
const CHECKS: Step[] = [
  { name: 'browser tests', command: vitest('--config', 'tests/vitest.config.ts'), countsTests: true },
  { name: 'unit tests', command: vitest(), countsTests: true },
  { name: 'types', command: tsc('tsconfig.json') },
  // Shared code must not use types of browsers or Node.js.
  { name: 'types (shared code)', command: tsc('tsconfig.shared.json') },
  { name: 'lint', command: node('node_modules/@biomejs/biome/bin/biome', 'check', '--error-on-warnings') },
  { name: 'imports', command: node('--import', 'tsx', 'tools/imports.ts') },
];

applySettingsOrExit();
const env = {
  ...process.env,
  NO_COLOR: '1',
  FORCE_COLOR: undefined,
};
let passed = 0;
let failed = 0;
let skipped = 0;

/** Interval at which the files of a slow test run are printed, so that a test that hangs can be found. */
const SLOW_STEP_INTERVAL_MS = 120_000;

/** Output of a step that ran out of memory, or whose child process was killed. */
const KILLED_PATTERN = /\bSIGKILL\b|heap out of memory|Cannot allocate memory|std::bad_alloc/;

/** Returns the last lines of a test run: the numbers of files and tests, and the duration. */
const getSummary = (output: string): string => /^ *Test Files [\s\S]*/m.exec(output)?.[0].trimEnd() ?? '';

/** Adds the tests of a step to the result, from a line such as "Tests  1 failed | 20 passed | 3 skipped (24)". */
function countResults(step: Step, hasPassed: boolean, output: string): void {
  const findNumber = (pattern: RegExp): number => Number(pattern.exec(output)?.[1] ?? 0);
  passed += step.countsTests ? findNumber(/^ *Tests .*?(\d+) passed/m) : Number(hasPassed);
  skipped += findNumber(/^ *Tests .*?(\d+) skipped/m);
  if (hasPassed) return;
  // Test files that fail to load report no tests, so each counts as one failure. So does an uncaught error.
  const failedTests = findNumber(/^ *Tests .*?(\d+) failed/m) + findNumber(/Failed Suites (\d+)/m);
  failed += Math.max(1, failedTests);
}

/** Runs a step and prints its output at the end, so that the output of parallel steps doesn't mix. */
function run(step: Step): Promise<boolean> {
  const start = Date.now();
  console.log(`       ${step.name} …`);
  return new Promise((resolve) => {
    const [command, ...args] = step.command;
    const child = spawn(command, args, { env, stdio: ['ignore', 'pipe', 'pipe', 'ipc'] });
    let output = '';
    for (const stream of [child.stdout!, child.stderr!])
      stream.on('data', (data: Buffer) => {
        output += data;
      });
    let runningFiles: string[] = [];
    child.on('message', (files: string[]) => {
      runningFiles = files;
    });
    const slowStepTimer = setInterval(
      () => console.log(['       still running', step.name, ...runningFiles].join('  ')),
      SLOW_STEP_INTERVAL_MS,
    );
    child.on('close', (code, signal) => {
      clearInterval(slowStepTimer);
      const hasPassed = code === 0;
      const seconds = ((Date.now() - start) / 1000).toFixed(1);
      console.log(`${hasPassed ? 'ok    ' : 'FAILED'} ${step.name} (${seconds} s)`);
      const details = hasPassed ? getSummary(output) : output.trimEnd();
      if (details) console.log(details);
      if (!hasPassed && (signal === 'SIGKILL' || KILLED_PATTERN.test(output)))
        console.log(`The system killed the step "${step.name}", probably because memory ran out.`);
      countResults(step, hasPassed, output);
      resolve(hasPassed);
    });
  });
}

/** Runs steps in parallel. Returns true if all have passed. */
const runAll = async (steps: Step[]): Promise<boolean> => (await Promise.all(steps.map(run))).every(Boolean);

// Vitest decodes "%" in paths as an escape sequence.
if (process.cwd().includes('%')) {
  console.error('Tests can\'t run in a folder with "%" in its path.');
  process.exit(1);
}
if (await runAll(PREPARATIONS)) await runAll(CHECKS);
console.log(`${passed} passed, ${failed} failed${skipped ? `, ${skipped} skipped` : ''}`);
process.exitCode = failed ? 1 : 0;
