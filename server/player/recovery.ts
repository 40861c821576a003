// Checks the database file before it is used, and recovers a corrupt one.
//
// | the file …                         | with a backup                      | without one             |
// | ---------------------------------- | ---------------------------------- | ----------------------- |
// | is intact                          | is used                            | is used                 |
// | is intact, but has another's log   | is used without the log            | is used without the log |
// | is missing or empty                | is replaced by the backup          | starts a new game       |
// | has values that aren't valid JSON  | gets those values from the backup  | is used                 |
// | has unreadable records             | gets those records from the backup | causes an error         |
// | has no readable tables             | is replaced by the backup          | causes an error         |
//
// After an error, the server doesn't start. If it is already running, it logs the error, continues with the file, and
// doesn't replace the backup.

import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { DateUtil } from '../../src/base/dateUtil';
import { Clock } from '../clock';
import { logError, logLine } from '../log';
import { runMigrations, schemaVersionOf } from './migrations';
import { backupPathOf, isTransient, type Mode, Sqlite, type SqlValue } from './sqlite';

type Row = Record<string, SqlValue>;
/** Tables with the columns of their primary key, and the column that contains JSON. */
const TABLES: { name: string; keys: string[]; json?: string }[] = [
  { name: 'players', keys: ['uid'], json: 'profile' },
  { name: 'cells', keys: ['uid', 'type', 'id'], json: 'value' },
  { name: 'answers', keys: ['number'] },
  { name: 'shared', keys: ['topic', 'id'], json: 'value' },
];
type Table = (typeof TABLES)[0];

/** Returns false if a check fails, or can't run because the file is corrupt. Throws errors such as a full disk. */
function passes(file: string, mode: Mode, check: (db: Sqlite) => boolean): boolean {
  try {
    return Sqlite.use(file, mode, check);
  } catch (error) {
    if (isTransient(error)) throw error;
    return false;
  }
}
const hasIntegrity = (db: Sqlite): boolean =>
  !db.get("SELECT 1 FROM pragma_integrity_check WHERE integrity_check <> 'ok'");
const isWritable = (db: Sqlite): boolean => {
  db.exec('BEGIN IMMEDIATE; COMMIT');
  return true;
};

/** Returns true for files made by `VACUUM INTO`: their header says that they have no log, until a game runs on them. */
function isBackup(file: string): boolean {
  const header = Buffer.alloc(20);
  const descriptor = fs.openSync(file, 'r');
  fs.readSync(descriptor, header);
  fs.closeSync(descriptor);
  return header[18] === 1 && header[19] === 1;
}

function isIntact(file: string): boolean {
  const log = `${file}-wal`;
  // Only reads if there is a log, because closing would write the log into the file.
  if (!fs.existsSync(log))
    return passes(file, 'unchanged', hasIntegrity) && passes(file, 'unchanged', isWritable);
  // If a backup was copied over the file, SQLite would apply the old log to it, and mix both games.
  if (isBackup(file) || !passes(file, 'read-only', hasIntegrity)) {
    if (!passes(`${pathToFileURL(file)}?immutable=1`, 'read-only', hasIntegrity)) return false;
    fs.renameSync(log, `${file}-damaged-wal`);
    logLine('corrupt save data', `ignored the log of ${file}, which belongs to another file`);
  }
  return passes(file, 'unchanged', isWritable);
}

/** Condition for values that aren't valid JSON, but have a valid one in the attached backup. */
function isLost({ name, keys, json }: Table): string {
  const isSameRecord = keys.map((key) => `${name}.${key} = old.${key}`).join(' AND ');
  return `NOT json_valid(${name}.${json}) AND json_valid(old.${json}) AND ${isSameRecord}`;
}
/** Returns false if single corrupt bytes in an otherwise intact file have changed a value or the name of a column. */
function isComplete(db: Sqlite): boolean {
  db.run('ATTACH ? AS backup', backupPathOf(db.file));
  const versionOf = (schema: string): number =>
    db.get<{ user_version: number }>(`PRAGMA ${schema}.user_version`)!.user_version;
  // An older file isn't compared, because it was restored on purpose.
  if (versionOf('main') < versionOf('backup')) return true;
  const columnsOf = (schema: string): string =>
    `SELECT tables.name, columns.name FROM ${schema}.sqlite_schema AS tables, pragma_table_info(tables.name, '${schema}') AS columns`;
  if (db.get(`${columnsOf('backup')} EXCEPT ${columnsOf('main')}`)) return false;
  return !TABLES.some(
    (table) =>
      table.json && db.get(`SELECT 1 FROM ${table.name}, backup.${table.name} AS old WHERE ${isLost(table)}`),
  );
}

/**
 * Copies records from one end of a table up to the first unreadable one. Returns the key of the last copied record, or
 * null if the whole table was copied. The key consists of nulls if no record was copied.
 */
function copyRecords(
  damaged: Sqlite,
  db: Sqlite,
  { name, keys }: Table,
  order: 'ASC' | 'DESC',
): SqlValue[] | null {
  const keyOf = (row: Row | undefined): SqlValue[] => keys.map((key) => row?.[key] ?? null);
  const isInOrder = (row: Row, next: Row): boolean => {
    const key = keys.find((each) => row[each] !== next[each])!;
    return next[key]! > row[key]! === (order === 'ASC');
  };
  let [previous, last]: Row[] = [];
  try {
    const ordering = keys.map((key) => `${key} ${order}`);
    for (const row of damaged.iterate<Row>(`SELECT * FROM ${name} NOT INDEXED ORDER BY ${ordering}`)) {
      if (last && !isInOrder(last, row)) {
        // One of both keys is corrupt. It is the last one if this record fits the previous one.
        if (previous && !isInOrder(previous, row)) return keyOf(last);
        db.run(`DELETE FROM ${name} WHERE (${keys}) = (${keys.map(() => '?')})`, ...keyOf(last));
        return keyOf(previous);
      }
      const values = Object.values(row);
      db.run(`INSERT INTO ${name} VALUES (${values.map(() => '?')})`, ...values);
      [previous, last] = [last, row];
    }
    return null;
  } catch (error) {
    if (isTransient(error)) throw error;
    return keyOf(last);
  }
}

/**
 * Restores accounts and nicknames from their indexes, which contain a second copy. Players whose record was readable
 * only get names that are also in the backup.
 */
function recoverNames(damaged: Sqlite, db: Sqlite): void {
  const names = new Map<SqlValue, Row>();
  for (const columns of ['nickname', 'account, zone'])
    try {
      for (const row of damaged.iterate<Row>(`SELECT uid, ${columns} FROM players ORDER BY ${columns}`))
        names.set(row.uid, { ...names.get(row.uid), ...row });
    } catch (error) {
      if (isTransient(error)) throw error;
    }
  const now = Clock.now();
  const profile = JSON.stringify({ day: DateUtil.getLocalDayStartTime(now) });
  for (const [uid, indexed] of names) {
    const old = db.get<Row>('SELECT * FROM backup.players WHERE uid = ?', uid);
    const player = { nickname: `#${uid}`, created: now, seen: now, profile, ...old, ...indexed };
    const [columns, values] = [Object.keys(player), Object.values(player)];
    // Ignores players that already exist.
    db.run(`INSERT OR IGNORE INTO players (${columns}) VALUES (${values.map(() => '?')})`, ...values);
    for (const column in indexed)
      if (indexed[column] === old?.[column])
        db.run(`UPDATE OR IGNORE players SET ${column} = ? WHERE uid = ?`, old[column], uid);
  }
}

/** Copies the readable records of a table, and the others from the backup. Returns false if there were others. */
function recoverTable(damaged: Sqlite, db: Sqlite, table: Table): boolean {
  const { name, keys, json } = table;
  const start = copyRecords(damaged, db, table, 'ASC');
  const end = start && copyRecords(damaged, db, table, 'DESC');
  if (name === 'players') recoverNames(damaged, db);
  if (start && end) {
    // Only takes records between both keys, because others may have been deleted since the backup.
    const key = keys.map(() => '?');
    db.run(
      `INSERT OR IGNORE INTO ${name} SELECT * FROM backup.${name}
       WHERE (${keys}) <= (${key}) IS NOT TRUE AND (${keys}) >= (${key}) IS NOT TRUE`,
      ...start,
      ...end,
    );
    logLine('corrupt save data', `took unreadable records of ${name} from the backup`);
  }
  if (json)
    db.exec(`UPDATE ${name} SET ${json} = old.${json} FROM backup.${name} AS old WHERE ${isLost(table)}`);
  return !start || !end;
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
    const hasBackup = fs.existsSync(backupFile) && passes(backupFile, 'read-only', hasIntegrity);
    if (hasBackup) fs.copyFileSync(backupFile, backup);
    const backupVersion = Sqlite.use(backup, 'unchanged', schemaVersionOf);
    let version = 0;
    passes(file, 'tolerant', (db) => {
      version = db.get<{ user_version: number }>('PRAGMA user_version')!.user_version;
      return true;
    });
    // Takes all records from the backup if the file has no readable tables, or is so old that its columns may differ.
    const source = version < backupVersion ? backup : file;
    version = Math.max(version, backupVersion);
    Sqlite.use(backup, 'unchanged', (db) => runMigrations(db, backupVersion, version));
    Sqlite.use(result, 'unchanged', (db) => {
      runMigrations(db, 0, version);
      db.run('ATTACH ? AS backup', backup);
      db.exec('BEGIN; DELETE FROM shared');
      const areComplete = Sqlite.use(source, 'tolerant', (damaged) =>
        TABLES.map((table) => recoverTable(damaged, db, table)),
      );
      if (!hasBackup && areComplete.includes(false)) throw new Error('records are missing');
      // A new player would get the cells of an unreadable one with the same ID.
      db.exec('DELETE FROM cells WHERE uid NOT IN (SELECT uid FROM players); COMMIT');
    });
    if (hasBackup) fs.copyFileSync(backupFile, `${backupFile}-before`);
    fs.copyFileSync(file, `${file}-damaged`);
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
  const isUsable = hasData && isIntact(file);
  try {
    if (!isUsable || (hasBackup && !passes(file, 'read-only', isComplete))) recover(file);
    return true;
  } catch (error) {
    if (!isUsable) throw error;
    logError('recovery', error);
    return !isTransient(error);
  }
}
