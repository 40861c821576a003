// Everything that must hold: content, types, lint, unit tests, the built page and play-throughs in a browser.

import { spawn } from 'node:child_process';
import { findBrowser } from './browser';

interface Step {
  name: string;
  command: string[];
}

const bin = (name: string, ...args: string[]): string[] => [
  process.execPath,
  ...(name === 'tsx' ? ['--import', 'tsx'] : [`node_modules/${name}`]),
  ...args,
];

/** Steps of one group run side by side; a group begins when the one before is through. */
const GROUPS: Step[][] = [
  [{ name: 'content', command: bin('tsx', 'tools/content/build.ts') }],
  [
    { name: 'types', command: bin('typescript/bin/tsc', '-p', 'tsconfig.json') },
    { name: 'types without a screen', command: bin('typescript/bin/tsc', '-p', 'tsconfig.pure.json') },
    { name: 'lint', command: bin('@biomejs/biome/bin/biome', 'check', '--error-on-warnings') },
    { name: 'imports', command: bin('tsx', 'tools/imports.ts') },
    { name: 'page', command: bin('vite/bin/vite.js', 'build', '--logLevel', 'warn') },
  ],
  [{ name: 'unit tests', command: bin('vitest/vitest.mjs', 'run') }],
  [{ name: 'play-throughs', command: bin('vitest/vitest.mjs', 'run', '--config', 'tests/vitest.config.ts') }],
];

/** What a step prints is shown when it ends, so that steps side by side don't mix. */
function run({ name, command }: Step): Promise<boolean> {
  const start = Date.now();
  return new Promise((resolve) => {
    const child = spawn(command[0], command.slice(1), {
      env: { ...process.env, NO_COLOR: '1', FORCE_COLOR: undefined },
    });
    let output = '';
    const add = (data: Buffer) => {
      output += data;
    };
    child.stdout.on('data', add);
    child.stderr.on('data', add);
    child.on('close', (code) => {
      const good = code === 0;
      console.log(`${good ? 'ok    ' : 'FAILED'} ${name} (${((Date.now() - start) / 1000).toFixed(1)} s)`);
      if (!good || name.endsWith('s'))
        console.log(good ? output.trim().split('\n').slice(-6).join('\n') : output);
      resolve(good);
    });
  });
}

try {
  findBrowser();
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
let passed = 0;
let failed = 0;
for (const group of GROUPS) {
  for (const good of await Promise.all(group.map(run))) good ? passed++ : failed++;
  // Without content nothing else can be right.
  if (failed && group === GROUPS[0]) break;
}
console.log(`${passed} passed, ${failed} failed`);
process.exitCode = failed ? 1 : 0;
