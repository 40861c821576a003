// npm start: builds the game, then runs the server.

import { spawnSync } from 'node:child_process';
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
const { status } = spawnSync(process.execPath, ['--import', 'tsx', 'tools/build.ts'], {
  stdio: ['ignore', 2, 2],
});
if (status !== 0) process.exit(1);
await import('../server/main');

// npm runs this process in a shell, which doesn't forward signals. Stop the server when the shell is gone.
const npmShell = process.ppid;
const parentCheck = setInterval(() => {
  if (process.ppid === npmShell) return;
  clearInterval(parentCheck);
  process.kill(process.pid, 'SIGTERM');
}, 500).unref();
