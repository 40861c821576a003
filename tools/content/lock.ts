// Two builds at a time would do the same work twice: the second waits, and then finds little left to do.

import fs from 'node:fs';
import path from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { holderOf, ownMark } from '../../server/owner';
import { CACHE } from './paths';

const FILE = path.join(CACHE, 'build.lock');
const LOOK_MS = 100;

function take(): boolean {
  const own = `${FILE}.${process.pid}`;
  fs.mkdirSync(CACHE, { recursive: true });
  fs.writeFileSync(own, ownMark());
  try {
    // The file is never seen without its number.
    fs.linkSync(own, FILE);
    return true;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
    // Left behind by a build that was killed.
    if (holderOf(FILE) === 0) fs.rmSync(FILE, { force: true });
    return false;
  } finally {
    fs.rmSync(own);
  }
}

export async function alone<T>(work: () => Promise<T>): Promise<T> {
  while (!take()) await pause(LOOK_MS);
  try {
    return await work();
  } finally {
    fs.rmSync(FILE, { force: true });
  }
}
