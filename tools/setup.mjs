// What every command needs first: a Node.js and a folder in which the game can be built, and the installed packages.
// Needs only Node.

import { spawn } from 'node:child_process';
import { once } from 'node:events';
import fs from 'node:fs';
import { rm } from 'node:fs/promises';
import { setTimeout as pause } from 'node:timers/promises';

/** Whoever installs touches it every second. One that was left alone was left by a start that was killed. */
const INSTALLING = '.cache/installing';
const LEFT_MS = 10_000;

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

const touch = (flag) => fs.writeFileSync(INSTALLING, String(Date.now()), { flag });

/** False while another start does it. */
async function install() {
  let wasCut = false;
  try {
    fs.mkdirSync('.cache', { recursive: true });
    touch('wx');
  } catch (error) {
    if (error.code !== 'EEXIST') throw error;
    const touched = fs.statSync(INSTALLING, { throwIfNoEntry: false })?.mtimeMs ?? Date.now();
    wasCut = Math.abs(Date.now() - touched) > LEFT_MS;
    if (!wasCut) return false;
    touch('w');
  }
  const touching = setInterval(() => touch('w'), 1000);
  // npm takes half a package for a whole one.
  if (wasCut) await rm('node_modules', { recursive: true, force: true });
  // Unlike "npm ci" it keeps what is there when the network is missing.
  const npm = spawn('npm install --no-save --no-audit --no-fund --loglevel=error --no-engine-strict', {
    stdio: ['ignore', 2, 2],
    shell: true,
  });
  const [status] = await once(npm, 'exit').catch(() => [1]);
  clearInterval(touching);
  fs.rmSync(INSTALLING, { force: true });
  if (status !== 0) end('npm could not install the packages; its message above says why.');
  return true;
}

if (!isInstalled()) console.error('installing packages …');
while (!isInstalled() && !(await install())) await pause(200);
