// Checks the database file before it is used, and recovers a corrupt one from its backup.
//
// | the file …                                | with a backup                            | without one           |
// | ----------------------------------------- | ---------------------------------------- | --------------------- |
// | is intact                                 | is used                                  | is used               |
// | is intact without its log                 | is used, and the log is moved away       | the same              |
// | is missing or empty                       | is replaced by the backup                | starts a new game     |
// | has a corrupt page, index, name or value  | gets the unreadable records from there   | throws if any is lost |
// | isn't a database                          | is replaced by the backup                | throws                |

import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { DatabaseSync, type DatabaseSyncInstance } from '@photostructure/sqlite';
import { DateUtil } from '../../src/base/dateUtil';
import { Clock } from '../clock';
import { logError, logLine } from '../log';
import { runMigrations, schemaVersionOf } from './migrations';
import { BUSY_TIMEOUT_MS, backupPathOf, isTransient, Sqlite, type SqlValue } from './sqlite';

type Row = Record<string, SqlValue>;

/** Name of the JSON column by table. */
const JSON_COLUMNS: Record<string, string> = { players: 'profile', cells: 'value', shared: 'value' };

/** Result code SQLITE_NOMEM. */
const NO_MEMORY = 7;
/** SQL that fails if the file is corrupt. */
const INTEGRITY_CHECK = `
  CREATE TEMP TABLE findings (text CHECK (text = 'ok'));
  INSERT INTO findings SELECT * FROM pragma_integrity_check;
  DROP TABLE findings`;

/** Returns false if the SQL fails because the file is corrupt. Throws other errors, for example if the disk is full. */
function tryExec(file: string, sql: string, readOnly = false): boolean {
  let db: DatabaseSyncInstance | undefined;
  try {
    db = new DatabaseSync(file, { timeout: BUSY_TIMEOUT_MS, readOnly });
    db.exec(sql);
    return true;
  } catch (error) {
    if (!(error as { errcode?: number }).errcode || isTransient(error))
      throw new Error(`${file}: ${(error as Error).message}`, { cause: error });
    return false;
  } finally {
    db?.close();
  }
}

/** Returns true for files made by `VACUUM INTO`: their header says that they have no log, until a game runs on them. */
function isBackup(file: string): boolean {
  const header = Buffer.alloc(20);
  const descriptor = fs.openSync(file, 'r');
  fs.readSync(descriptor, header);
  fs.closeSync(descriptor);
  return header[18] === 1 && header[19] === 1;
}
function moveLogAway(file: string): void {
  fs.renameSync(`${file}-wal`, `${file}-damaged-wal`);
  logLine('corrupt save data', `ignored the log of ${file}, which belongs to another file`);
}

function isIntact(file: string): boolean {
  const hasLog = (): boolean => fs.existsSync(`${file}-wal`);
  // If a backup was copied over the file, the old log would still be applied to it, and mix both games.
  if (hasLog() && isBackup(file)) moveLogAway(file);
  // Only reads if there is a log, because closing would write the log into the file.
  let isSound = tryExec(file, INTEGRITY_CHECK, hasLog());
  if (!isSound && hasLog() && tryExec(`${pathToFileURL(file)}?immutable=1`, INTEGRITY_CHECK, true)) {
    moveLogAway(file);
    isSound = true;
  }
  return isSound && tryExec(file, 'BEGIN IMMEDIATE; COMMIT');
}

interface Table {
  name: string;
  /** Columns of the primary key, separated by commas. */
  keys: string;
}
const tablesOf = (db: Sqlite): Table[] =>
  db.all(`SELECT tables.name, group_concat(columns.name) AS keys
    FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns
    WHERE tables.type = 'table' AND tables.name NOT LIKE 'sqlite_%' AND pk > 0 GROUP BY tables.name`);

/** Condition for values that can't be parsed in the file, but in the attached backup. */
function isLostValue({ name, keys }: Table): string {
  const column = JSON_COLUMNS[name];
  const isSame = keys.split(',').map((key) => `own.${key} = old.${key}`);
  return [...isSame, `NOT json_valid(own.${column})`, `json_valid(old.${column})`].join(' AND ');
}
function hasLostValues(file: string): boolean {
  const db = new Sqlite(file);
  try {
    db.run('ATTACH ? AS backup', backupPathOf(file));
    return tablesOf(db)
      .filter(({ name }) => name in JSON_COLUMNS)
      .some((table) =>
        db.get(`SELECT 1 FROM ${table.name} AS own, backup.${table.name} AS old WHERE ${isLostValue(table)}`),
      );
  } finally {
    db.close();
  }
}

function insert(db: Sqlite, table: string, row: Row, onConflict = 'ABORT'): void {
  const [columns, values] = [Object.keys(row), Object.values(row)];
  db.run(`INSERT OR ${onConflict} INTO ${table} (${columns}) VALUES (${values.map(() => '?')})`, ...values);
}

/** Rethrows errors that aren't caused by corrupt records. Those can cause out-of-memory errors by a wrong length. */
function rethrowUnlessCorrupt(error: unknown): void {
  if (isTransient(error) && (error as { errcode?: number }).errcode !== NO_MEMORY) throw error;
}

/**
 * Copies records from one end of a table up to the damage. Returns the key of the last one, which is empty if there is
 * none, or null if the whole table was copied.
 */
function copyRecords(
  damaged: Sqlite,
  db: Sqlite,
  { name, keys }: Table,
  order: 'ASC' | 'DESC',
): SqlValue[] | null {
  const columns = keys.split(',');
  const keyOf = (row: Row | undefined): SqlValue[] => (row ? columns.map((column) => row[column]) : []);
  const isAfter = (row: Row, other: Row): boolean => {
    const column = columns.find((each) => row[each] !== other[each])!;
    return row[column]! > other[column]! === (order === 'ASC');
  };
  let [before, last]: Row[] = [];
  try {
    const ordering = columns.map((column) => `${column} ${order}`);
    for (const row of damaged.iterate<Row>(`SELECT * FROM ${name} NOT INDEXED ORDER BY ${ordering}`)) {
      if (last && !isAfter(row, last)) {
        // The order is wrong, so one of the keys is corrupt: the last one if this record fits the one before it.
        if (before && !isAfter(row, before)) return keyOf(last);
        db.run(`DELETE FROM ${name} WHERE (${keys}) = (${columns.map(() => '?')})`, ...keyOf(last));
        return keyOf(before);
      }
      insert(db, name, row);
      [before, last] = [last, row];
    }
    return null;
  } catch (error) {
    rethrowUnlessCorrupt(error);
    return keyOf(last);
  }
}

/**
 * Restores accounts and nicknames from their indexes, which contain a second copy. Readable players are changed only if
 * index and backup agree.
 */
function recoverNames(damaged: Sqlite, db: Sqlite): void {
  const names = new Map<SqlValue, Row>();
  for (const columns of ['nickname', 'account, zone'])
    try {
      for (const row of damaged.iterate<Row>(`SELECT uid, ${columns} FROM players ORDER BY ${columns}`))
        names.set(row.uid, { ...names.get(row.uid), ...row });
    } catch (error) {
      rethrowUnlessCorrupt(error);
    }
  const now = Clock.now();
  const defaults = {
    created: now,
    seen: now,
    profile: JSON.stringify({ day: DateUtil.getLocalDayStartTime(now) }),
  };
  for (const [uid, indexed] of names) {
    const [current, backedUp] = ['main', 'backup'].map((schema) =>
      db.get<Row>(`SELECT * FROM ${schema}.players WHERE uid = ?`, uid),
    );
    if (!current)
      insert(db, 'players', { nickname: `#${uid}`, ...defaults, ...backedUp, ...indexed }, 'IGNORE');
    else
      for (const [column, value] of Object.entries(indexed))
        if (value === backedUp?.[column] && value !== current[column])
          db.run(`UPDATE OR IGNORE players SET ${column} = ? WHERE uid = ?`, value, uid);
  }
}

/** Copies a table. Returns false if records were unreadable, and had to be restored from the backup. */
function recoverTable(damaged: Sqlite | null, db: Sqlite, table: Table): boolean {
  const { name, keys } = table;
  // Copy from both ends of the table, so that only the records around the damage come from the backup.
  const first = damaged ? copyRecords(damaged, db, table, 'ASC') : [];
  const last = damaged && first ? copyRecords(damaged, db, table, 'DESC') : first;
  if (damaged && name === 'players') recoverNames(damaged, db);
  if (first && last) {
    const createKeyCondition = (key: SqlValue[], operator: string): string =>
      key.length > 0 ? `(${keys}) ${operator} (${key.map(() => '?')})` : 'TRUE';
    db.run(
      `INSERT OR IGNORE INTO ${name} SELECT * FROM backup.${name} WHERE ${createKeyCondition(first, '>')} AND ${createKeyCondition(last, '<')}`,
      ...first,
      ...last,
    );
    const { count } = db.get<{ count: number }>('SELECT changes() AS count')!;
    logLine('corrupt save data', `restored ${count} records of ${name} from the backup`);
  }
  const column = JSON_COLUMNS[name];
  if (column)
    db.exec(
      `UPDATE ${name} AS own SET ${column} = old.${column} FROM backup.${name} AS old WHERE ${isLostValue(table)}`,
    );
  return !first || !last;
}

/**
 * Builds a new file from the corrupt one and its backup, then replaces the corrupt one. The old files are kept as
 * `-damaged` and `-copy-before`.
 */
function recover(file: string): void {
  const backupFile = backupPathOf(file);
  const folder = `${file}-recovery`;
  const [result, copy] = ['result', 'backup'].map((name) => path.join(folder, name));
  const connections: Sqlite[] = [];
  const connect = (path: string, journalMode: 'DELETE' | null): Sqlite => {
    connections.unshift(new Sqlite(path, journalMode));
    return connections[0];
  };
  fs.rmSync(folder, { recursive: true, force: true });
  fs.mkdirSync(folder);
  try {
    const hasBackup = fs.existsSync(backupFile) && tryExec(backupFile, INTEGRITY_CHECK, true);
    if (hasBackup) fs.copyFileSync(backupFile, copy);
    const backup = connect(copy, 'DELETE');
    const backupVersion = schemaVersionOf(backup);
    const isReadable = fs.existsSync(file) && tryExec(file, 'SELECT * FROM sqlite_schema', true);
    const damaged = isReadable ? connect(file, null) : null;
    const ownVersion = damaged?.get<{ user_version: number }>('PRAGMA user_version')?.user_version ?? 0;
    const version = Math.max(ownVersion, backupVersion);
    const db = connect(result, 'DELETE');
    runMigrations(backup, backupVersion, version);
    runMigrations(db, 0, version);
    db.run('ATTACH ? AS backup', copy);
    db.exec('BEGIN; DELETE FROM shared');
    // Use only the backup if its schema is newer, because the columns may differ.
    const source = ownVersion === version ? damaged : null;
    const areComplete = tablesOf(db).map((table) => recoverTable(source, db, table));
    if (!hasBackup && areComplete.includes(false)) throw new Error('records are missing');
    // A new player would get the cells of an unreadable one with the same ID.
    db.exec('DELETE FROM cells WHERE uid NOT IN (SELECT uid FROM players); COMMIT');
    for (const connection of connections.splice(0)) connection.close();
    if (hasBackup) fs.copyFileSync(backupFile, `${backupFile}-before`);
    if (fs.existsSync(file)) fs.copyFileSync(file, `${file}-damaged`);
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
    for (const connection of connections) connection.close();
    fs.rmSync(folder, { recursive: true });
  }
}

/**
 * Checks and repairs the file. Throws if the game can't use it. Returns false if corrupt values couldn't be repaired
 * yet, for example because the disk is full. The file must not replace the backup then.
 */
export function checkDatabase(file: string): boolean {
  const hasBackup = fs.existsSync(backupPathOf(file));
  const hasData = (fs.statSync(file, { throwIfNoEntry: false })?.size ?? 0) > 0;
  if (!hasData && !hasBackup) return true;
  const isSound = hasData && isIntact(file);
  try {
    if (!isSound || (hasBackup && hasLostValues(file))) recover(file);
    return true;
  } catch (error) {
    if (!isSound) throw error;
    logError('recovery', error);
    return !isTransient(error);
  }
}
