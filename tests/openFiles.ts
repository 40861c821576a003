// Some systems refuse to delete what is open. Linux doesn't, but tells.

import fs from 'node:fs';
import { tmpdir } from 'node:os';
import { afterAll, expect } from 'vitest';

const OPEN = '/proc/self/fd';

function deletedOpen(): string[] {
  if (!fs.existsSync(OPEN)) return [];
  const files = fs.readdirSync(OPEN).map((name) => {
    try {
      return fs.readlinkSync(`${OPEN}/${name}`);
    } catch {
      // The list itself was open, too.
      return '';
    }
  });
  return files.filter((file) => file.startsWith(tmpdir()) && file.endsWith(' (deleted)'));
}

// The process may have run other tests, which were told theirs.
const before = deletedOpen();
afterAll(() => {
  const deleted = deletedOpen().filter((file) => !before.includes(file));
  expect(deleted, 'deleted while they were open').toEqual([]);
});
