// npm start: builds what is out of date, then serves the game.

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
// A process of its own: the server doesn't keep the build's memory.
const { status } = spawnSync(process.execPath, ['--import', 'tsx', 'tools/build.ts'], {
  stdio: ['ignore', 2, 2],
});
if (status !== 0) process.exit(1);
await import('../server/main');

// The shell between npm and this process keeps signals to itself: whoever ends npm means the server.
const shell = process.ppid;
const watch = setInterval(() => {
  if (process.ppid === shell) return;
  clearInterval(watch);
  process.kill(process.pid, 'SIGTERM');
}, 500).unref();
