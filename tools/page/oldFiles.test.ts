import fs from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ARCHIVE_DIR } from '../../server/pageVersions';
import { archiveGameFiles, pruneScripts } from './oldFiles';

vi.mock('../../server/pageVersions', async (load) => ({
  ...(await load<typeof import('../../server/pageVersions')>()),
  ARCHIVE_DIR: path.resolve(import.meta.dirname, '../../.cache/test-old-files/old'),
}));

const folder = path.join(ARCHIVE_DIR, '../new');
const HOUR_MS = 3_600_000;
beforeEach(() => void fs.mkdirSync(folder, { recursive: true }));
afterEach(() => {
  vi.restoreAllMocks();
  fs.rmSync(path.dirname(folder), { recursive: true });
});

it('deletes scripts an hour after they were replaced', () => {
  const now = Date.now();
  const ages = { current: 0, replaced: now, recent: 0.9 * HOUR_MS, old: 1.1 * HOUR_MS };
  for (const [name, age] of Object.entries(ages)) {
    fs.writeFileSync(path.join(folder, name), '');
    fs.utimesSync(path.join(folder, name), 0, (now - age) / 1000);
  }
  pruneScripts(folder, ['current']);
  const isDated = (name: string): boolean => fs.statSync(path.join(folder, name)).mtimeMs > 0;
  expect(fs.readdirSync(folder).map((name) => [name, isDated(name)])).toEqual([
    ['current', false],
    ['recent', true],
    ['replaced', true],
  ]);
});

it('keeps replaced game files for an hour', () => {
  const build = (data: string): string[] => {
    // The build replaces files instead of writing to them.
    fs.rmSync(path.join(folder, 'a.png'), { force: true });
    fs.writeFileSync(path.join(folder, 'a.png'), data);
    archiveGameFiles(folder, new Map([['res/a.png', { data, version: data }]]));
    return fs
      .readdirSync(ARCHIVE_DIR)
      .map((name) => `${name} ${fs.statSync(path.join(ARCHIVE_DIR, name)).nlink}`);
  };
  expect(build('1')).toEqual(['1-a.png 2']);
  expect(build('2')).toEqual(['1-a.png 1', '2-a.png 2']);
  // After a rollback, the first version is current again.
  expect(build('1')).toEqual(['1-a.png 2', '2-a.png 1']);
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 1.1 * HOUR_MS);
  expect(build('3')).toEqual(['3-a.png 2']);
});
