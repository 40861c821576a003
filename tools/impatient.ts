// npm run impatient -- 1-200: runs the randomised browser tests, once for each seed.

import { spawnSync } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { parseArguments } from './cliArguments';

const [seeds = '1-20', ...extraArguments] = parseArguments();
if (extraArguments.length > 0 || !/^\d+(-\d+)?$/.test(seeds)) {
  console.error('Expected a range of seeds: npm run impatient -- 1-200');
  process.exit(1);
}
const concurrency = Math.max(1, Math.floor(availableParallelism() / 3));
const { status } = spawnSync(
  process.execPath,
  [
    'node_modules/vitest/vitest.mjs',
    'run',
    '--config=tests/vitest.config.ts',
    '--reporter=verbose',
    '--sequence.concurrent',
    `--maxConcurrency=${concurrency}`,
    'tests/impatient.play.ts',
  ],
  { env: { ...process.env, SEEDS: seeds }, stdio: 'inherit' },
);
process.exitCode = status ?? 1;
