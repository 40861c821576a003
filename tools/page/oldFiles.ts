// Pages that are open still ask for files of the build before: these stay for an hour after they were replaced.

import fs from 'node:fs';
import path from 'node:path';
import { OLD_FILES_DIR, oldFileName } from '../../server/pageVersions.ts';
import type { GameFile } from './versions.ts';

const HOUR_MS = 3_600_000;

/**
 * Scripts and style sheets, which have another name in each build. Those of today have no date; they get one when they
 * aren't part of the build any more, and their hour begins.
 */
export function pruneScripts(folder: string, today: string[]): void {
  const now = new Date();
  for (const name of fs.readdirSync(folder)) {
    const file = path.join(folder, name);
    const { mtimeMs } = fs.statSync(file);
    if (today.includes(name)) fs.utimesSync(file, 0, 0);
    else if (mtimeMs === 0) fs.utimesSync(file, now, now);
    else if (mtimeMs < now.getTime() - HOUR_MS) fs.rmSync(file);
  }
}

/**
 * The game's files, whose names stay. Each of today's gets a second name in `OLD_FILES_DIR`, which takes no room. When a build
 * replaces it there is only that name left, and it has the date of that moment.
 */
export function archiveGameFiles(folder: string, files: Map<string, GameFile>): void {
  const today = new Map(
    [...files].map(([name, { version }]) => [oldFileName(version, name), name.replace(/^res\//, '')]),
  );
  fs.mkdirSync(OLD_FILES_DIR, { recursive: true });
  for (const name of fs.readdirSync(OLD_FILES_DIR)) {
    const { nlink, ctimeMs } = fs.statSync(path.join(OLD_FILES_DIR, name));
    const isReplaced = nlink === 1;
    // After an update that was taken back the same file is part of the build again, and its hour hasn't begun.
    if (isReplaced && (today.has(name) || ctimeMs < Date.now() - HOUR_MS))
      fs.rmSync(path.join(OLD_FILES_DIR, name));
  }
  try {
    for (const [name, file] of today) {
      const kept = path.join(OLD_FILES_DIR, name);
      if (!fs.existsSync(kept)) fs.linkSync(path.join(folder, file), kept);
    }
  } catch {
    // Some disks know no second names: there old pages get today's files.
  }
}
