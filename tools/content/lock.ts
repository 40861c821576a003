// Prevents parallel builds, which would do the same work twice.

import fs from 'node:fs';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { tryLock } from '../../server/player/sqlite';
import { CACHE_DIR } from './paths';

const LOCK_FILE = path.join(CACHE_DIR, 'build-lock');
const CHECK_INTERVAL_MS = 100;

/** Runs `callback` as soon as no other process is building. */
export async function withLock<T>(callback: () => Promise<T>): Promise<T> {
  fs.mkdirSync(CACHE_DIR, { recursive: true });
  for (;;) {
    const release = tryLock(LOCK_FILE);
    if (release)
      try {
        return await callback();
      } finally {
        release();
      }
    await sleep(CHECK_INTERVAL_MS);
  }
}
