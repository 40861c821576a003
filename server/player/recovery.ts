// Checks the database file before it is used, and recovers a corrupt one.
//
// | the file …                         | with a backup                       | without one                |
// | ---------------------------------- | ----------------------------------- | -------------------------- |
// | is intact                          | is used                             | is used                    |
// | has the WAL of another file        | is used without that WAL            | is used without that WAL   |
// | is missing or empty                | is replaced by the backup           | starts a new game          |
// | has a corrupt index                | is rebuilt from its records         | is rebuilt, too            |
// | has a corrupt column name          | is rebuilt from its records         | fails at some requests     |
// | has a value that isn't valid JSON  | gets the value from the backup      | fails for this player      |
// | has unreadable records             | gets these records from the backup  | causes an error            |
// | isn't a database                   | gets all records from the backup    | causes an error            |
//
// WAL is SQLite's write-ahead log. The server doesn't start after an error. If it is already running, it logs the error,
// continues with the file, and keeps the previous backup. A corrupt backup counts as none.

import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { DateUtil } from '../../src/base/dateUtil';
import { Clock } from '../clock';
import { logError, logLine } from '../log';
import { runMigrations, schemaVersionOf, type Table, tablesOf } from './migrations';
import { backupPathOf, isTransient, type OpenMode, Sqlite, type SqlValue } from './sqlite';

type Row = Record<string, SqlValue>;
/** Keys before and after all others. SQLite sorts numbers before text, and text before binary data. */
const KEY_BOUNDS = { ASC: Number.NEGATIVE_INFINITY, DESC: new Uint8Array() };

/** Returns null if the file is corrupt. Throws errors that don't mean corruption, such as a full disk. */
function tryWithFile<T>(file: string, mode: OpenMode, callback: (db: Sqlite) => T): T | null {
  try {
    return Sqlite.withFile(file, mode, callback);
  } catch (error) {
    if (isTransient(error)) throw error;
    return null;
  }
}
const hasIntegrity = (file: string, mode: OpenMode): boolean =>
  tryWithFile(
    file,
    mode,
    (db) => !db.get("SELECT 1 FROM pragma_integrity_check WHERE integrity_check <> 'ok'"),
  ) === true;
const versionOf = (db: Sqlite): number =>
  db.get<{ user_version: number }>('PRAGMA user_version')!.user_version;

/**
 * Returns true for files made by `VACUUM INTO` or `recover`. Their header says that they have no write-ahead log, until a
 * game runs on them: bytes 18 and 19 are 1 for files without one, and 2 for files with one.
 */
function isBackup(file: string): boolean {
  const header = Buffer.alloc(20);
  const descriptor = fs.openSync(file, 'r');
  fs.readSync(descriptor, header);
  fs.closeSync(descriptor);
  return header[18] === 1 && header[19] === 1;
}

/** Returns true if the file can be used. Moves a write-ahead log away that belongs to another file. */
function checkFile(file: string): boolean {
  const log = `${file}-wal`;
  const hasLog = fs.existsSync(log);
  // If a backup or repaired file has replaced the file, SQLite would apply the old log to it, and mix both.
  const isForeignLog = hasLog && isBackup(file);
  // Only reads if there is a log, because closing would write the log into the file.
  let isReadable = !isForeignLog && hasIntegrity(file, hasLog ? 'read-only' : 'read-write');
  if (hasLog && !isReadable) {
    isReadable = hasIntegrity(`${pathToFileURL(file)}?immutable=1`, 'read-only');
    if (isForeignLog || isReadable) {
      fs.renameSync(log, `${file}-damaged-wal`);
      logLine('corrupt save data', `ignored the log of ${file}, which belongs to another file`);
    }
  }
  const isWritable = (db: Sqlite): boolean => {
    db.exec('BEGIN IMMEDIATE; COMMIT');
    return true;
  };
  return isReadable && tryWithFile(file, 'read-write', isWritable) === true;
}

/** Returns the SQL condition for values that aren't valid JSON, but have a valid one in the attached backup, `old`. */
function lostValueCondition({ name, keys, json }: Table): string {
  const sameKeyCondition = keys.map((key) => `${name}.${key} = old.${key}`).join(' AND ');
  return `NOT json_valid(${name}.${json}) AND json_valid(old.${json}) AND ${sameKeyCondition}`;
}
/** Returns false if the backup, which has the same schema version, has a column or valid value that the file has lost. */
function hasAllValues(db: Sqlite, backupFile: string, version: number): boolean {
  db.run('ATTACH ? AS backup', backupFile);
  const columnsOf = (schema: string): string =>
    `SELECT tables.name, columns.name
     FROM ${schema}.sqlite_schema AS tables, pragma_table_info(tables.name, '${schema}') AS columns`;
  if (db.get(`${columnsOf('backup')} EXCEPT ${columnsOf('main')}`)) return false;
  return !tablesOf(version).some(
    (table) =>
      table.json &&
      db.get(`SELECT 1 FROM ${table.name}, backup.${table.name} AS old WHERE ${lostValueCondition(table)}`),
  );
}
/** Returns false if a column or value is corrupt in an otherwise intact file, but valid in its backup. */
function isComplete(file: string): boolean {
  const backupFile = backupPathOf(file);
  const [version, backupVersion] = [file, backupFile].map((path) =>
    Sqlite.withFile(path, 'read-only', schemaVersionOf),
  );
  const compare = (comparedFile: string): boolean =>
    Sqlite.withFile(file, 'read-only', (db) => hasAllValues(db, comparedFile, version));
  // An older file isn't compared, because it was restored on purpose.
  if (version < backupVersion) return true;
  if (version === backupVersion) return compare(backupFile);
  // Until the first backup after an update, compare with a migrated copy.
  const migratedFile = `${backupFile}-migrated`;
  try {
    fs.copyFileSync(backupFile, migratedFile);
    Sqlite.withFile(migratedFile, 'read-write', (db) => runMigrations(db, backupVersion, version));
    return compare(migratedFile);
  } finally {
    fs.rmSync(migratedFile, { force: true });
  }
}

/**
 * Copies records up to the first unreadable one, from the start or end of a table, or of one player in it. Returns the
 * first column of the last key, or null if all records were copied.
 */
function copyRecords(
  damagedDb: Sqlite,
  db: Sqlite,
  { name, keys }: Table,
  order: 'ASC' | 'DESC',
  ...uid: number[]
): SqlValue {
  const isInOrder = (row: Row, nextRow: Row): boolean => {
    const key = keys.find((keyColumn) => row[keyColumn] !== nextRow[keyColumn])!;
    return nextRow[key]! > row[key]! === (order === 'ASC');
  };
  const condition = uid.length > 0 ? 'WHERE uid = ?' : '';
  const orderByTerms = keys.map((key) => `${key} ${order}`);
  let [previousRow, lastRow]: (Row | undefined)[] = [];
  try {
    for (const row of damagedDb.iterate<Row>(
      `SELECT * FROM ${name} ${condition} ORDER BY ${orderByTerms}`,
      ...uid,
    )) {
      if (lastRow && !isInOrder(lastRow, row)) {
        // One of both keys is corrupt. It is the last one if this record fits the previous one.
        if (!previousRow || isInOrder(previousRow, row)) {
          const key = keys.map((keyColumn) => lastRow![keyColumn]);
          db.run(`DELETE FROM ${name} WHERE (${keys}) = (${key.map(() => '?')})`, ...key);
          lastRow = previousRow;
        }
        throw new Error('wrong order');
      }
      const values = Object.values(row);
      db.run(`INSERT INTO ${name} VALUES (${values.map(() => '?')})`, ...values);
      [previousRow, lastRow] = [lastRow, row];
    }
    return null;
  } catch (error) {
    if (isTransient(error)) throw error;
    return lastRow ? lastRow[keys[0]] : KEY_BOUNDS[order];
  }
}

/**
 * Restores accounts and nicknames from their indexes, which contain a second copy. Players whose record was readable
 * only get names that are also in the backup.
 */
function recoverNames(damagedDb: Sqlite, db: Sqlite, players: Table): void {
  const namesByUid = new Map<number, Row>();
  for (const columns of ['nickname', 'account, zone'])
    try {
      for (const row of damagedDb.iterate<Row & { uid: number }>(
        `SELECT uid, ${columns} FROM players ORDER BY ${columns}`,
      ))
        namesByUid.set(row.uid, { ...namesByUid.get(row.uid), ...row });
    } catch (error) {
      if (isTransient(error)) throw error;
    }
  const now = Clock.now();
  const defaultValues = {
    ...Object.fromEntries(players.times!.map((column) => [column, now])),
    [players.json!]: JSON.stringify({ day: DateUtil.getLocalDayStartTime(now) }),
  };
  for (const [uid, indexedNames] of namesByUid) {
    // Changes nothing if the player was copied before.
    copyRecords(damagedDb, db, players, 'ASC', uid);
    const backupRow = db.get<Row>('SELECT * FROM backup.players WHERE uid = ?', uid);
    const player = { nickname: `#${uid}`, ...defaultValues, ...backupRow, ...indexedNames };
    const [columns, values] = [Object.keys(player), Object.values(player)];
    // Ignores players that already exist.
    db.run(`INSERT OR IGNORE INTO players (${columns}) VALUES (${values.map(() => '?')})`, ...values);
    for (const column in indexedNames)
      if (indexedNames[column] === backupRow?.[column])
        db.run(`UPDATE OR IGNORE players SET ${column} = ? WHERE uid = ?`, backupRow[column], uid);
  }
}

/** Returns true for the table with the stored values of players. */
const isOwnedByPlayers = ({ keys }: Table): boolean => keys[0] === 'uid' && keys.length > 1;

/** Copies the readable records of a table, and the others from the backup. Returns false if there were others. */
function recoverTable(damagedDb: Sqlite, db: Sqlite, table: Table): boolean {
  const { name, keys, json } = table;
  const damageStart = copyRecords(damagedDb, db, table, 'ASC');
  const damageEnd = damageStart === null ? null : copyRecords(damagedDb, db, table, 'DESC');
  if (name === 'players') recoverNames(damagedDb, db, table);
  if (damageStart !== null && damageEnd !== null) {
    // Damaged pages can be far apart. Most players between them are readable, if they are read separately.
    if (isOwnedByPlayers(table))
      for (const { uid } of db.all<{ uid: number }>(
        'SELECT uid FROM players WHERE uid BETWEEN ? AND ?',
        damageStart,
        damageEnd,
      )) {
        copyRecords(damagedDb, db, table, 'ASC', uid);
        copyRecords(damagedDb, db, table, 'DESC', uid);
      }
    // Takes no records from the backup outside of the damage, because they may have been deleted since then.
    const sql = `INSERT OR IGNORE INTO ${name} SELECT * FROM backup.${name} WHERE ${keys[0]} BETWEEN ? AND ?`;
    db.run(sql, damageStart, damageEnd);
  }
  if (json)
    db.exec(
      `UPDATE ${name} SET ${json} = old.${json} FROM backup.${name} AS old WHERE ${lostValueCondition(table)}`,
    );
  return damageStart === null || damageEnd === null;
}

/**
 * Replaces the file by one with all its readable records, and with the others from the backup. Keeps the old files as
 * `-damaged` and `-copy-before`.
 */
function recover(file: string): void {
  const backupFile = backupPathOf(file);
  const folder = `${file}-recovery`;
  const [result, backup] = ['result', 'backup'].map((name) => path.join(folder, name));
  fs.rmSync(folder, { recursive: true, force: true });
  fs.mkdirSync(folder);
  // Creates a missing file, which is then treated like an empty one.
  fs.appendFileSync(file, '');
  try {
    const hasBackup = fs.existsSync(backupFile) && hasIntegrity(backupFile, 'read-only');
    if (hasBackup) fs.copyFileSync(backupFile, backup);
    const backupVersion = Sqlite.withFile(backup, 'read-write', schemaVersionOf);
    const fileVersion = tryWithFile(file, 'tolerant', versionOf) ?? 0;
    // Takes all records from the backup if the file isn't a database, or needs migrations that the backup has had.
    const source = fileVersion < backupVersion ? backup : file;
    const version = Math.max(fileVersion, backupVersion);
    Sqlite.withFile(backup, 'read-write', (db) => runMigrations(db, backupVersion, version));
    const tables = tablesOf(version);
    Sqlite.withFile(result, 'read-write', (db) => {
      runMigrations(db, 0, version);
      db.run('ATTACH ? AS backup', backup);
      // The migrations have stored the schema version, which is also among the copied records.
      db.exec('BEGIN; DELETE FROM shared');
      const areComplete = Sqlite.withFile(source, 'tolerant', (damagedDb) =>
        tables.map((table) => recoverTable(damagedDb, db, table)),
      );
      if (!hasBackup && areComplete.includes(false)) throw new Error('records are missing');
      // A new player would get the stored values of an unreadable one with the same ID.
      const { name } = tables.find(isOwnedByPlayers)!;
      db.exec(`DELETE FROM ${name} WHERE uid NOT IN (SELECT uid FROM players); COMMIT`);
    });
    if (hasBackup) fs.copyFileSync(backupFile, `${backupFile}-before`);
    fs.copyFileSync(file, `${file}-damaged`);
    // Move the log after the file that needs it. If the server is killed in between, `checkFile` moves the log.
    fs.renameSync(result, file);
    for (const suffix of ['-wal', '-shm'])
      if (fs.existsSync(file + suffix)) fs.renameSync(file + suffix, `${file}-damaged${suffix}`);
    logLine('corrupt save data', `${file} was repaired. The corrupt file is now ${file}-damaged`);
  } catch (error) {
    if (isTransient(error)) throw error;
    throw new Error(
      `${file} is corrupt, and can't be repaired. Move it and its "-wal" file away, then restore your own backup or start a new game`,
      { cause: error },
    );
  } finally {
    fs.rmSync(folder, { recursive: true });
  }
}

/**
 * Checks and repairs the file. Throws if the game can't use it. Returns false if lost values can't be restored yet, for
 * example because the disk is full. The file must not replace the backup then.
 */
export function checkDatabase(file: string): boolean {
  const hasBackup = fs.existsSync(backupPathOf(file));
  const hasData = fs.existsSync(file) && fs.statSync(file).size > 0;
  if (!hasData && !hasBackup) return true;
  const isUsable = hasData && checkFile(file);
  try {
    if (!isUsable || (hasBackup && !isComplete(file))) recover(file);
    return true;
  } catch (error) {
    if (!isUsable) throw error;
    logError('recovery', error);
    return !isTransient(error);
  }
}
