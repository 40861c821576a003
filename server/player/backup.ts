// Backs up the database, and replaces a corrupt one by its backup.

import fs from 'node:fs';
import { logLine } from '../log';
import { Sqlite, sqliteErrorName } from './sqlite';

/** Path of the regular backup. */
const backupPathOf = (file: string): string => `${file}-copy`;

/** Creates a backup, also while the game is running. Replaces the previous one after the new one is complete. */
export function createBackup(db: Sqlite, backup = backupPathOf(db.file)): void {
  const temporaryFile = `${backup}.tmp`;
  fs.rmSync(temporaryFile, { force: true });
  try {
    // Fails if a record is unreadable, so the backup of a corrupt file never replaces an intact one.
    db.run('VACUUM INTO ?', temporaryFile);
    fs.renameSync(temporaryFile, backup);
  } finally {
    fs.rmSync(temporaryFile, { force: true });
  }
}

/** Whether an error means that the file is corrupt, unlike a full disk. */
export const isCorruption = (error: unknown): boolean =>
  ['SQLITE_CORRUPT', 'SQLITE_NOTADB'].includes(sqliteErrorName(error)!);

/** Throws errors that don't mean corruption. */
function isIntact(file: string): boolean {
  try {
    return Sqlite.withFile(
      file,
      (db) => !db.get("SELECT 1 FROM pragma_integrity_check WHERE integrity_check <> 'ok'"),
    );
  } catch (error) {
    if (isCorruption(error)) return false;
    throw error;
  }
}

/** Called at startup. Replaces a missing or corrupt file by its backup, and throws if the backup isn't intact either. */
export function restoreIfCorrupt(file: string): void {
  const backup = backupPathOf(file);
  const hasData = fs.existsSync(file) && fs.statSync(file).size > 0;
  const backupTime = fs.statSync(backup, { throwIfNoEntry: false })?.mtime;
  const isNewGame = !hasData && !backupTime;
  if (isNewGame || (hasData && isIntact(file))) return;
  const problem = `${file} is ${hasData ? 'corrupt' : 'missing'}`;
  if (!backupTime || !isIntact(backup))
    throw new Error(
      `${problem}, and there is no intact backup. Rename the folder, then start a new game or put your own backup into a new folder`,
    );
  // Move the log, too: SQLite would apply it to the backup.
  for (const suffix of ['', '-wal', '-shm'])
    if (fs.existsSync(file + suffix)) fs.renameSync(file + suffix, `${file}-damaged${suffix}`);
  fs.renameSync(backup, file);
  const newName = hasData ? `, and is now called ${file}-damaged` : '';
  logLine(
    'backup restored',
    `${problem}${newName}. The game continues as it was on ${backupTime.toLocaleString()}`,
  );
}
