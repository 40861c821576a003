// Installs the packages when they are missing or belong to another lock file. Needs only Node.

import { spawnSync } from 'node:child_process';
import fs from 'node:fs';

const MARK = 'node_modules/.installed';
const lock = fs.readFileSync('package-lock.json', 'utf8');
const have = fs.existsSync(MARK) && fs.readFileSync(MARK, 'utf8') === lock;

if (Number(process.versions.node.split('.')[0]) < 20) {
  console.error(`Node 20 or newer is needed, this is ${process.version}.`);
  process.exit(1);
}
if (!have) {
  console.error('installing packages …');
  const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm';
  const { status } = spawnSync(npm, ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    stdio: ['ignore', 2, 2],
    shell: process.platform === 'win32',
  });
  if (status !== 0) {
    console.error('The packages could not be installed; is this machine online?');
    process.exit(1);
  }
  fs.writeFileSync(MARK, lock);
}
