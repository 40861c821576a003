import { spawnSync } from 'node:child_process';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';

const SCRIPT = path.join(import.meta.dirname, 'setup.mjs');
const [major, minor] = process.versions.node.split('.').map(Number);

let project: string;
beforeAll(() => {
  project = fs.mkdtempSync(path.join(os.tmpdir(), 'setup-'));
  fs.mkdirSync(path.join(project, 'node_modules'));
});
afterAll(() => fs.rmSync(project, { recursive: true }));

const write = (file: string, value: object): void =>
  fs.writeFileSync(path.join(project, file), JSON.stringify(value));
/** Runs the setup of a project that requires these versions of Node.js. Returns the printed text. */
function runSetup(node = '>=1.0.0'): string {
  write('package.json', { engines: { node } });
  // Without npm in the path, nothing can be installed.
  const env = { ...process.env, PATH: project };
  const { status, stderr } = spawnSync(process.execPath, [SCRIPT], { cwd: project, env, encoding: 'utf8' });
  expect(status, stderr).toBe(stderr ? 1 : 0);
  return stderr;
}

it('accepts the required versions of Node.js, and refuses older ones', () => {
  expect(runSetup(`^${major}.${minor}.0 || >=99.0.0`)).toBe('');
  expect(runSetup(`^1.2.0 || >=${major - 1}.99.0`)).toBe('');
  expect(runSetup(`^${major - 1}.0.0 || >=${major}.${minor + 1}.0`)).toBe(
    `Node.js ${major - 1}, ${major}.${minor + 1} or newer is required, but this is ${process.version}.\n`,
  );
});

it('installs packages if one has changed, and reports a failure', () => {
  const hats = { integrity: 'new' };
  write('package-lock.json', { packages: { '': {}, hats, windowsOnly: { optional: true } } });
  write('node_modules/.package-lock.json', { packages: { hats } });
  expect(runSetup()).toBe('');
  write('node_modules/.package-lock.json', { packages: { hats: { integrity: 'old' } } });
  expect(runSetup()).toMatch(/^Installing packages …\n.*npm install failed/s);
  // Otherwise, the next start would wait for this one.
  expect(fs.readdirSync(path.join(project, '.cache'))).toEqual([]);
});
