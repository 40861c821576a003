// Backs up the database, and replaces a corrupt one by its backup.

import fs from 'node:fs';
import { logLine } from '../log';
import { Sqlite, SqliteCode, sqliteCodeOf } from './sqlite';

/** Path of the regular backup. */
const backupPathOf = (file: string): string => `${file}-copy`;

/** Throws if the file can't be accessed, for example because a network disk doesn't respond. */
export const hasData = (file: string): boolean =>
  (fs.statSync(file, { throwIfNoEntry: false })?.size ?? 0) > 0;

/** Copies an open database. Replaces the previous copy after the new one is complete. */
export function saveCopy(db: Sqlite, copy = backupPathOf(db.file)): void {
  const temporaryFile = `${copy}.tmp`;
  fs.rmSync(temporaryFile, { force: true });
  try {
    // Fails if a record is unreadable, so the copy of a corrupt file never replaces an intact one.
    db.run('VACUUM INTO ?', temporaryFile);
    fs.renameSync(temporaryFile, copy);
  } finally {
    fs.rmSync(temporaryFile, { force: true });
  }
}

/**
 * Creates the regular backup, also while the game is running. Throws if the file is empty or was deleted, because its
 * backup would be empty, too.
 */
export function createBackup(file: string): void {
  if (!hasData(file)) throw new Error(`${file} is empty or was deleted`);
  Sqlite.withFile(file, (db) => saveCopy(db));
}

/** Whether an error means that the file is corrupt, unlike a full disk. */
export function isCorruption(error: unknown): boolean {
  const code = sqliteCodeOf(error);
  return code === SqliteCode.CORRUPT || code === SqliteCode.NOT_A_DATABASE;
}

/** Throws errors that don't mean corruption. */
function isIntact(file: string): boolean {
  try {
    // `integrity_check` would also compare all indexes with their tables, which takes more than twice as long.
    return Sqlite.withFile(
      file,
      (db) => !db.get("SELECT 1 FROM pragma_quick_check WHERE quick_check <> 'ok'"),
    );
  } catch (error) {
    if (isCorruption(error)) return false;
    throw error;
  }
}

/** Called at startup. Replaces a missing or corrupt file by its backup, and throws if the backup isn't intact either. */
export function restoreIfNeeded(file: string): void {
  const backupTime = fs.statSync(backupPathOf(file), { throwIfNoEntry: false })?.mtime;
  if (fs.existsSync(file)) {
    // An empty file passes the check. It can be a backup that was made on a full disk.
    if (!hasData(file) || !isIntact(file)) restoreBackup(file, backupTime, 'corrupt');
    return;
  }
  const isNewGame = !backupTime;
  if (isNewGame) return;
  // Unlike `existsSync`, `lstatSync` also finds links whose target is missing. The backup would replace the link, and the
  // game would lose what has been played since.
  const isBrokenLink = fs.lstatSync(file, { throwIfNoEntry: false }) !== undefined;
  if (isBrokenLink)
    throw new Error(
      `${file} links to a missing file. Connect its disk, or delete the link to restore the backup`,
    );
  restoreBackup(file, backupTime, 'missing');
}

function restoreBackup(file: string, backupTime: Date | undefined, problem: 'corrupt' | 'missing'): void {
  const backup = backupPathOf(file);
  // A power failure can leave an empty backup, which passes the check.
  if (!backupTime || !hasData(backup) || !isIntact(backup))
    throw new Error(
      `${file} is ${problem}, and there is no intact backup. Rename the folder, then start a new game or put your own backup into a new folder`,
    );
  // Move the log, too: SQLite would apply it to the backup.
  for (const suffix of ['', '-wal', '-shm'])
    if (fs.existsSync(file + suffix)) fs.renameSync(file + suffix, `${file}-damaged${suffix}`);
  fs.renameSync(backup, file);
  const newName = problem === 'corrupt' ? `, and is now called ${file}-damaged` : '';
  logLine(
    'backup restored',
    `${file} is ${problem}${newName}. The game continues as it was on ${backupTime.toLocaleString()}`,
  );
}
