// Installs the packages when they are missing or belong to another lock file. Needs only Node.

import { spawnSync } from 'node:child_process';
import fs from 'node:fs';

const MARK = 'node_modules/.installed';
const lock = fs.readFileSync('package-lock.json', 'utf8');
const have = fs.existsSync(MARK) && fs.readFileSync(MARK, 'utf8') === lock;

const [major, minor] = process.versions.node.split('.').map(Number);
const served = JSON.parse(fs.readFileSync('package.json', 'utf8')).engines.node.split(' || ');
const fits = served.some((range) => {
  const [first, least] = range.match(/\d+/g).map(Number);
  return major === first ? minor >= least : major > first && range.startsWith('>=');
});
if (!fits) {
  const versions = served.map((range) => range.replace(/^\D+/, '').replace(/(\.0)+$/, ''));
  console.error(`Node.js ${versions.join(', ')} or newer is needed, this is ${process.version}.`);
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
