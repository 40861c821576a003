// Everything that must hold: content, types, lint, unit tests, the built page and play-throughs in a browser.

import { spawn } from 'node:child_process';
import { findBrowser } from './browser';
import { applySettingsOrExit } from './cliArguments';

interface Step {
  name: string;
  command: string[];
  /** It counts tests and closes with a summary. */
  tests?: true;
}

const node = (...args: string[]): string[] => [process.execPath, ...args];
const vitest = (...args: string[]): string[] => node('node_modules/vitest/vitest.mjs', 'run', ...args);
const tsc = (project: string): string[] => node('node_modules/typescript/bin/tsc', '-p', project);

/** Steps of one group run side by side; a group begins when the one before is through. */
const GROUPS: Step[][] = [
  // Everything else reads what it writes.
  [{ name: 'content', command: node('--import', 'tsx', 'tools/content/build.ts') }],
  [
    { name: 'types', command: tsc('tsconfig.json') },
    { name: 'types without a screen', command: tsc('tsconfig.pure.json') },
    { name: 'lint', command: node('node_modules/@biomejs/biome/bin/biome', 'check', '--error-on-warnings') },
    { name: 'imports', command: node('--import', 'tsx', 'tools/imports.ts') },
    { name: 'page', command: node('--import', 'tsx', 'tools/build.ts') },
    { name: 'unit tests', command: vitest(), tests: true },
  ],
  [{ name: 'play-throughs', command: vitest('--config', 'tests/vitest.config.ts'), tests: true }],
];

applySettingsOrExit();
const env = { ...process.env, NO_COLOR: '1', FORCE_COLOR: undefined };
let passed = 0;
let failed = 0;
let skipped = 0;

/** A step whose own child process was killed, or that was refused memory. */
const KILLED = /\bSIGKILL\b|heap out of memory|Cannot allocate memory|std::bad_alloc/;

/** The last lines of a test run: how many files and tests, and how long it took. */
const summaryOf = (output: string): string => /^ *Test Files [\s\S]*/m.exec(output)?.[0].trimEnd() ?? '';

function count(step: Step, good: boolean, output: string): void {
  const number = (pattern: string): number => Number(new RegExp(pattern, 'm').exec(output)?.[1] ?? 0);
  passed += step.tests ? number('^ *Tests .*?(\\d+) passed') : Number(good);
  // A file that doesn't load or whose preparation fails takes its tests along; an error that nobody caught counts too.
  const wrong = number('^ *Tests .*?(\\d+) failed') + number('Failed Suites (\\d+)');
  failed += good ? 0 : Math.max(1, wrong);
  skipped += number('^ *Tests .*?(\\d+) skipped');
}

/** What a step prints is shown when it ends, so that steps side by side don't mix. */
function run(step: Step): Promise<boolean> {
  const start = Date.now();
  console.log(`       ${step.name} …`);
  return new Promise((resolve) => {
    const [command, ...args] = step.command;
    const child = spawn(command, args, { env });
    let output = '';
    const add = (data: Buffer) => {
      output += data;
    };
    child.stdout.on('data', add);
    child.stderr.on('data', add);
    child.on('close', (code, signal) => {
      const good = code === 0;
      const seconds = ((Date.now() - start) / 1000).toFixed(1);
      console.log(`${good ? 'ok    ' : 'FAILED'} ${step.name} (${seconds} s)`);
      const shown = good ? summaryOf(output) : output.trimEnd();
      if (shown) console.log(shown);
      if (!good && (signal === 'SIGKILL' || KILLED.test(output)))
        console.log(`The system has killed ${step.name}, probably because it ran out of memory.`);
      count(step, good, output);
      resolve(good);
    });
  });
}

try {
  // The tools that run the tests read "%" as the start of an encoded letter.
  if (process.cwd().includes('%')) throw new Error('Tests need a folder without "%" in its path.');
  findBrowser();
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
for (const group of GROUPS) {
  const good = (await Promise.all(group.map(run))).every(Boolean);
  if (!good && group === GROUPS[0]) break;
}
console.log(`${passed} passed, ${failed} failed${skipped ? `, ${skipped} skipped` : ''}`);
process.exitCode = failed ? 1 : 0;
