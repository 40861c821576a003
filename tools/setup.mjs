// Runs before each npm command: checks the Node.js version and the path of the project, and installs missing packages.
// Imports no packages itself.

import { spawn } from 'node:child_process';
import { once } from 'node:events';
import fs from 'node:fs';
import { rm } from 'node:fs/promises';
import { setTimeout as sleep } from 'node:timers/promises';

/** The installing process updates this file every second. An older one is left over from a killed process. */
const LOCK_FILE = '.cache/installing';
const STALE_LOCK_MS = 10_000;

function exitWithError(message) {
  console.error(message);
  process.exit(1);
}

const [major, minor] = process.versions.node.split('.').map(Number);
// Ranges such as "^20.19.0" and ">=24.0.0". Only the latter includes later major versions.
const supportedRanges = JSON.parse(fs.readFileSync('package.json', 'utf8')).engines.node.split(' || ');
const isSupported = supportedRanges.some((range) => {
  const [minMajor, minMinor] = range.match(/\d+/g).map(Number);
  if (major === minMajor) return minor >= minMinor;
  return major > minMajor && range.startsWith('>=');
});
if (!isSupported) {
  // "^20.19.0" becomes "20.19".
  const versions = supportedRanges.map((range) => range.replace(/^\D+/, '').replace(/(\.0)+$/, ''));
  exitWithError(`Node.js ${versions.join(', ')} or newer is required, but this is ${process.version}.`);
}
const [invalidCharacter] = /[#?]/.exec(process.cwd()) ?? [];
if (invalidCharacter)
  exitWithError(
    `The game can't be built in a folder with "${invalidCharacter}" in its path. Move it to another one.`,
  );

const readPackages = (file) =>
  fs.existsSync(file) ? JSON.parse(fs.readFileSync(file, 'utf8')).packages : {};

/** Compares npm's list of installed packages with the lock file. Optional packages of other systems may be missing. */
function isInstalled() {
  if (fs.existsSync(LOCK_FILE)) return false;
  const installed = readPackages('node_modules/.package-lock.json');
  const { '': _game, ...required } = readPackages('package-lock.json');
  return Object.entries(required).every(([location, { integrity, optional }]) => {
    const installedPackage = installed[location];
    return installedPackage ? installedPackage.integrity === integrity : optional;
  });
}

const writeLock = (flag) => fs.writeFileSync(LOCK_FILE, String(Date.now()), { flag });

/** Installs the packages. Returns false if another process is installing them. */
async function install() {
  let wasInterrupted = false;
  try {
    fs.mkdirSync('.cache', { recursive: true });
    writeLock('wx'); // Throws if the file exists.
  } catch (error) {
    if (error.code !== 'EEXIST') throw error;
    // The other process may have finished, and deleted the file.
    const lockTime = fs.statSync(LOCK_FILE, { throwIfNoEntry: false })?.mtimeMs ?? Date.now();
    wasInterrupted = Math.abs(Date.now() - lockTime) > STALE_LOCK_MS;
    if (!wasInterrupted) return false;
    writeLock('w');
  }
  const lockTimer = setInterval(() => writeLock('w'), 1000);
  // npm doesn't detect incomplete packages, so start from an empty folder.
  if (wasInterrupted) await rm('node_modules', { recursive: true, force: true });
  // "npm ci" would delete the installed packages first, even while offline. Hosts often set NODE_ENV=production, which omits
  // the packages that build and run the game.
  const npm = spawn(
    'npm install --include=dev --no-save --no-audit --no-fund --loglevel=error --no-engine-strict',
    { stdio: ['ignore', 2, 2], shell: true },
  );
  const [status] = await once(npm, 'exit').catch(() => [1]);
  clearInterval(lockTimer);
  fs.rmSync(LOCK_FILE, { force: true });
  if (status !== 0) exitWithError('npm install failed, see its message above.');
  return true;
}

if (!isInstalled()) console.error('Installing packages …');
// Wait while another process installs them.
while (!isInstalled() && !(await install())) await sleep(200);
