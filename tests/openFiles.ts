// Fails tests that delete temporary files before closing them, because Windows would refuse that. Runs on Linux, which
// lists such files.

import fs from 'node:fs';
import { tmpdir } from 'node:os';
import { afterAll, expect } from 'vitest';

const DESCRIPTORS_DIR = '/proc/self/fd';

function listDeletedOpenFiles(): string[] {
  if (!fs.existsSync(DESCRIPTORS_DIR)) return [];
  const files = fs.readdirSync(DESCRIPTORS_DIR).map((name) => {
    try {
      return fs.readlinkSync(`${DESCRIPTORS_DIR}/${name}`);
    } catch {
      // The descriptor of the directory listing has been closed since.
      return '';
    }
  });
  return files.filter((file) => file.startsWith(tmpdir()) && file.endsWith(' (deleted)'));
}

// Ignores files of earlier tests in the same process, because those tests have already reported them.
const earlierFiles = listDeletedOpenFiles();
afterAll(() => {
  const deleted = listDeletedOpenFiles().filter((file) => !earlierFiles.includes(file));
  expect(deleted, 'deleted while they were open').toEqual([]);
});
