// What every command needs first: a Node.js and a folder in which the game can be built, and the installed packages.
// Needs only Node.

import { spawnSync } from 'node:child_process';
import fs from 'node:fs';
import os from 'node:os';
import { setTimeout as pause } from 'node:timers/promises';

/** Holds the number of the process that installs. */
const INSTALLING = '.cache/installing';

function end(sentence) {
  console.error(sentence);
  process.exit(1);
}

const [major, minor] = process.versions.node.split('.').map(Number);
const served = JSON.parse(fs.readFileSync('package.json', 'utf8')).engines.node.split(' || ');
const fits = served.some((range) => {
  const [first, least] = range.match(/\d+/g).map(Number);
  return major === first ? minor >= least : major > first && range.startsWith('>=');
});
if (!fits) {
  const versions = served.map((range) => range.replace(/^\D+/, '').replace(/(\.0)+$/, ''));
  end(`Node.js ${versions.join(', ')} or newer is needed, this is ${process.version}.`);
}
const [sign] = /[#?]/.exec(process.cwd()) ?? [];
if (sign) end(`The game can't be built in a folder with "${sign}" in its path; move it to another one.`);

const packagesOf = (file) => (fs.existsSync(file) ? JSON.parse(fs.readFileSync(file, 'utf8')).packages : {});

/** By npm's own record, when it is complete. What is for other systems it leaves out. */
function isInstalled() {
  if (fs.existsSync(INSTALLING)) return false;
  const there = packagesOf('node_modules/.package-lock.json');
  const { '': _game, ...wanted } = packagesOf('package-lock.json');
  return Object.entries(wanted).every(([place, { integrity, optional }]) =>
    there[place] ? there[place].integrity === integrity : optional,
  );
}

/** Its number stays in the file when it was killed, and is another's after a restart of the machine. */
function isDead(file) {
  try {
    const number = Number(fs.readFileSync(file, 'utf8'));
    const isOlder = fs.statSync(file).mtimeMs < Date.now() - os.uptime() * 1000;
    return isOlder || number === process.pid || !process.kill(number, 0);
  } catch (error) {
    return error.code === 'ESRCH';
  }
}

/** False while another start does it. */
function install() {
  try {
    fs.mkdirSync('.cache', { recursive: true });
    fs.writeFileSync(INSTALLING, String(process.pid), { flag: 'wx' });
  } catch (error) {
    if (error.code !== 'EEXIST') throw error;
    if (isDead(INSTALLING)) fs.rmSync(INSTALLING, { force: true });
    return false;
  }
  // Unlike "npm ci" it keeps what is there when the network is missing.
  const { status } = spawnSync(
    process.platform === 'win32' ? 'npm.cmd' : 'npm',
    ['install', '--no-save', '--no-audit', '--no-fund', '--loglevel=error'],
    { stdio: ['ignore', 2, 2], shell: process.platform === 'win32' },
  );
  fs.rmSync(INSTALLING);
  if (status !== 0) end('The packages could not be installed; is this machine online?');
  return true;
}

if (!isInstalled()) console.error('installing packages …');
while (!isInstalled() && !install()) await pause(200);
