// SQLite database file with a lock, so that only one server writes it. Other programs may read and copy it.

import fs from 'node:fs';
import path from 'node:path';
import { DatabaseSync, type DatabaseSyncInstance, type StatementSyncInstance } from '@photostructure/sqlite';

type SqlValue = number | string | Uint8Array | null;

/** Timeout for database locks of other programs. The server is blocked while it waits. */
const BUSY_TIMEOUT_MS = 500;

function withFileName(file: string, cause: unknown): Error {
  // SQLite also reports this if a completely full disk has no space for its temporary files.
  const message = (cause as Error).message.replace(/^disk I\/O error$/, '$&. Is the disk full?');
  return new Error(`${file}: ${message}`, { cause });
}
/** Result codes of SQLite. */
export const SqliteCode = { BUSY: 5, CORRUPT: 11, FULL: 13, NOT_A_DATABASE: 26 } as const;
/** Returns SQLite's code of an error, or undefined for other errors. */
export function sqliteCodeOf(error: unknown): number | undefined {
  // `withFileName` stores SQLite's error as the cause.
  const { errcode } = ((error as Error).cause ?? error) as { errcode?: number };
  // The higher bytes contain details, for example that an index is corrupt.
  return errcode === undefined ? undefined : errcode & 0xff;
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
    if (sqliteCodeOf(error) === SqliteCode.BUSY) return null;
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
  const url = fs.existsSync(urlFile) ? `: ${fs.readFileSync(urlFile, 'utf8')}` : '';
  throw new Error(`The game is already running${url}`);
}

export class Sqlite {
  /** Number of statements that were executed with `run`. */
  changeCount = 0;
  private readonly _db: DatabaseSyncInstance;
  private readonly _statements = new Map<string, StatementSyncInstance>();

  constructor(readonly file: string) {
    this._db = this.withFileNameInErrors(() => new DatabaseSync(file, { timeout: BUSY_TIMEOUT_MS }));
    try {
      // The write-ahead log lets other programs read the file meanwhile. FULL makes commits survive a power failure.
      this.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL');
    } catch (error) {
      this._db.close();
      throw error;
    }
  }
  /** Opens a file while `callback` is running. */
  static withFile<T>(file: string, callback: (db: Sqlite) => T): T {
    const db = new Sqlite(file);
    try {
      return callback(db);
    } finally {
      db.close();
    }
  }
  close(): void {
    this._db.close();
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
    if (!statement) {
      statement = this._db.prepare(sql);
      this._statements.set(sql, statement);
    }
    return statement;
  }
}
