// npm start: builds the game, then runs the server.

import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readSettings } from '../server/settings';
import { checkStart } from '../server/startChecks';
import { applySettingsOrExit } from './cliArguments';

applySettingsOrExit();
try {
  await checkStart(readSettings());
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
// Build in a child process, so that the server doesn't hold the build's memory.
const build = spawn(process.execPath, [...process.execArgv, 'tools/build.ts'], { stdio: ['ignore', 2, 2] });
const [exitCode] = await once(build, 'exit');
if (exitCode !== 0) process.exit(1);
await import('../server/main');
