// Keeps replaced files for an hour, because open pages still request them.

import fs from 'node:fs';
import path from 'node:path';
import { ARCHIVE_DIR, archivedFileName } from '../../server/pageVersions.ts';
import type { VersionedFile } from './versions.ts';

const HOUR_MS = 3_600_000;

/**
 * Deletes scripts and style sheets an hour after they were replaced. Their names differ between builds. Current files
 * have the date 0, and get the present date at the first build without them.
 */
export function pruneScripts(folder: string, currentNames: string[]): void {
  const now = new Date();
  for (const name of fs.readdirSync(folder)) {
    const file = path.join(folder, name);
    const { mtimeMs } = fs.statSync(file);
    if (currentNames.includes(name)) fs.utimesSync(file, 0, 0);
    else if (mtimeMs === 0) fs.utimesSync(file, now, now);
    else if (mtimeMs < now.getTime() - HOUR_MS) fs.rmSync(file);
  }
}

/**
 * Keeps replaced game files, whose names don't change. Each current file has a hard link in `ARCHIVE_DIR`. After a
 * build replaces the file, only this link is left, and its change time says since when.
 */
export function archiveGameFiles(folder: string, files: Map<string, VersionedFile>): void {
  const currentFiles = new Map(
    [...files].map(([name, { version }]) => [archivedFileName(version, name), name.replace(/^res\//, '')]),
  );
  fs.mkdirSync(ARCHIVE_DIR, { recursive: true });
  for (const name of fs.readdirSync(ARCHIVE_DIR)) {
    const { nlink, ctimeMs } = fs.statSync(path.join(ARCHIVE_DIR, name));
    const isReplaced = nlink === 1;
    // After a rollback, the file is part of the build again, and needs a link to the new copy.
    if (isReplaced && (currentFiles.has(name) || ctimeMs < Date.now() - HOUR_MS))
      fs.rmSync(path.join(ARCHIVE_DIR, name));
  }
  try {
    for (const [name, file] of currentFiles) {
      const link = path.join(ARCHIVE_DIR, name);
      if (!fs.existsSync(link)) fs.linkSync(path.join(folder, file), link);
    }
  } catch {
    // Some file systems don't support hard links. Open pages get the current files there.
  }
}
