// SQLite database file with a lock, so that only one server writes it. Other programs may read and copy it.

import fs from 'node:fs';
import path from 'node:path';
import { DatabaseSync, type DatabaseSyncInstance, type StatementSyncInstance } from '@photostructure/sqlite';
import { Clock } from '../clock';

export type SqlValue = number | string | Uint8Array | null;

/** Timeout for database locks of other programs. The server is blocked while it waits. */
const BUSY_TIMEOUT_MS = 500;
/** SQLite result code. */
const SQLITE_BUSY = 5;
/**
 * SQLite result codes that don't mean corruption: no permission (3), busy (5), locked (6), disk full (13), can't open the
 * file (14). "Out of memory" isn't one of them, because corrupt records can cause it.
 */
const TRANSIENT_ERRORS = [3, SQLITE_BUSY, 6, 13, 14];
/** Result code of disk errors. They are transient, except for `READ_ERRORS`, which mean that the file is corrupt. */
const IO_ERROR = 10;
/** Extended result codes: read error, truncated file, wrong checksum, corrupt file system. */
const READ_ERRORS = [266, 522, 8202, 8458];

/** Path of the backup. */
export const backupPathOf = (file: string): string => `${file}-copy`;

const withFileName = (file: string, cause: unknown): Error =>
  new Error(`${file}: ${(cause as Error).message}`, { cause });
/** Returns the extended result code. `errcode` lacks the details in errors of prepared statements. */
const codeOf = (error: unknown): number | undefined =>
  (error as { sqliteExtendedCode?: number }).sqliteExtendedCode;

/** Returns true for errors that may disappear, such as a full disk, and false if the file is corrupt. */
export function isTransient(error: unknown): boolean {
  const reason = (error as Error).cause ?? error;
  const code = codeOf(reason);
  if (code === undefined) return (reason as NodeJS.ErrnoException).syscall !== undefined;
  // The lowest byte is the general result code, and the others give details.
  return (code & 255) === IO_ERROR ? !READ_ERRORS.includes(code) : TRANSIENT_ERRORS.includes(code & 255);
}

/**
 * Locks a file. Returns a function that releases it, or null if it is already locked. The operating system manages the
 * lock, so it also works across containers, and is released if the process crashes.
 */
export function tryLock(file: string): (() => void) | null {
  const db = new DatabaseSync(file, { timeout: 0 });
  try {
    db.exec('PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE');
    return () => db.close();
  } catch (error) {
    db.close();
    if (codeOf(error) === SQLITE_BUSY) return null;
    throw withFileName(file, error);
  }
}

/** Path of the file that contains the URL of the running server. */
export const urlFileOf = (file: string): string => `${file}-address`;

/** Throws if the file exists, but can't be read and written. */
function checkAccess(file: string): void {
  try {
    fs.accessSync(file, fs.constants.R_OK | fs.constants.W_OK);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
  }
}

/** Locks the database for this process. Returns a function that unlocks it. Throws if the game is already running. */
export function lockDatabase(file: string): () => void {
  const lock = `${file}-lock`;
  // SQLite errors don't say which of these files isn't writable.
  for (const checkedPath of [path.dirname(file), file, `${file}-wal`, `${file}-shm`, lock])
    checkAccess(checkedPath);
  const release = tryLock(lock);
  if (release) return release;
  const urlFile = urlFileOf(file);
  throw new Error(
    `The game is already running${fs.existsSync(urlFile) ? `: ${fs.readFileSync(urlFile, 'utf8')}` : ''}`,
  );
}

/**
 * - `wal`: Writes to a write-ahead log, so that other programs can read the file meanwhile.
 * - `read-write`: Keeps the journal mode of the file.
 * - `tolerant`: Read-only. Accepts errors in the schema, and pages that are missing at the end of the file.
 */
export type OpenMode = 'wal' | 'read-write' | 'read-only' | 'tolerant';

export class Sqlite {
  /** Number of statements that were executed with `run`. */
  changeCount = 0;
  private _db!: DatabaseSyncInstance;
  private readonly _statements = new Map<string, StatementSyncInstance>();

  constructor(
    readonly file: string,
    private readonly _mode: OpenMode = 'wal',
  ) {
    this.open();
  }
  /** Opens a file while `callback` is running. */
  static withFile<T>(file: string, mode: OpenMode, callback: (db: Sqlite) => T): T {
    const db = new Sqlite(file, mode);
    try {
      return callback(db);
    } finally {
      db.close();
    }
  }
  /** Reopens the file after `close`. */
  open(): void {
    this.withFileNameInErrors(() => {
      const isTolerant = this._mode === 'tolerant';
      const readOnly = isTolerant || this._mode === 'read-only';
      this._db = new DatabaseSync(this.file, { timeout: BUSY_TIMEOUT_MS, readOnly, defensive: !isTolerant });
    });
    if (this._mode === 'tolerant') this.exec('PRAGMA writable_schema = ON');
    // FULL makes commits survive a power failure.
    if (this._mode === 'wal') this.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL');
  }
  close(): void {
    this._statements.clear();
    // Write the log into the file, because closing doesn't do so while another program reads it.
    try {
      if (this._mode === 'wal') this.exec('PRAGMA wal_checkpoint(TRUNCATE)');
    } finally {
      this._db.close();
    }
  }

  /** Time of the last backup, 0 if there is none. */
  get lastBackupAt(): number {
    return fs.statSync(backupPathOf(this.file), { throwIfNoEntry: false })?.mtimeMs ?? 0;
  }
  /** Creates a backup. Replaces the previous one after the new one is complete. */
  createBackup(): void {
    const temporaryFile = `${backupPathOf(this.file)}.tmp`;
    fs.rmSync(temporaryFile, { force: true });
    try {
      this.withFileNameInErrors(() => this._db.prepare('VACUUM INTO ?').run(temporaryFile));
      // The server's clock may differ from the system clock.
      const now = new Date(Clock.now());
      fs.utimesSync(temporaryFile, now, now);
      fs.renameSync(temporaryFile, backupPathOf(this.file));
    } finally {
      fs.rmSync(temporaryFile, { force: true });
    }
  }

  /** Executes statements without increasing `changeCount`. */
  exec(sql: string): void {
    this.withFileNameInErrors(() => this._db.exec(sql));
  }
  /** Executes a statement and returns the ID of the inserted row. */
  run(sql: string, ...values: SqlValue[]): number {
    this.changeCount++;
    return this.withFileNameInErrors(() => Number(this.getStatement(sql).run(...values).lastInsertRowid));
  }
  all<T>(sql: string, ...values: SqlValue[]): T[] {
    return this.withFileNameInErrors(() => this.getStatement(sql).all(...values) as T[]);
  }
  /** Reads rows one by one, so that rows before a corrupt page can be used. */
  *iterate<T>(sql: string, ...values: SqlValue[]): Iterable<T> {
    try {
      yield* this.getStatement(sql).iterate(...values) as Iterable<T>;
    } catch (error) {
      throw withFileName(this.file, error);
    }
  }
  get<T>(sql: string, ...values: SqlValue[]): T | undefined {
    return this.withFileNameInErrors(() => this.getStatement(sql).get(...values) as T | undefined);
  }

  get isInTransaction(): boolean {
    return this._db.isTransaction;
  }

  /** Adds the file name to SQLite errors, such as "database or disk is full". */
  private withFileNameInErrors<T>(callback: () => T): T {
    try {
      return callback();
    } catch (error) {
      throw withFileName(this.file, error);
    }
  }

  private getStatement(sql: string): StatementSyncInstance {
    let statement = this._statements.get(sql);
    if (!statement) this._statements.set(sql, (statement = this._db.prepare(sql)));
    return statement;
  }
}
