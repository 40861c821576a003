// SQLite database file with a lock, so that only one server writes it. Other programs may read and copy it.

import fs from 'node:fs';
import path from 'node:path';
import { DatabaseSync, type DatabaseSyncInstance, type StatementSyncInstance } from '@photostructure/sqlite';
import { Clock } from '../clock';

export type SqlValue = number | string | Uint8Array | null;

/** Timeout for database locks of other programs. The server is blocked while it waits. */
export const BUSY_TIMEOUT_MS = 500;
/** SQLite result code. */
const BUSY = 5;
/** SQLite result codes that don't mean corruption: no permission, locked, out of memory, disk full, can't open. */
const TRANSIENT_ERRORS = [3, BUSY, 6, 7, 13, 14];
/** Disk error. Treated as transient, except for `READ_ERRORS`, which mean that the file is corrupt. */
const IO_ERROR = 10;
/** Extended result codes: read error, truncated file, wrong checksum, corrupt file system. */
const READ_ERRORS = [IO_ERROR, 266, 522, 8202, 8458];

/** Path of the backup. */
export const backupPathOf = (file: string): string => `${file}-copy`;

const withFileName = (file: string, cause: unknown): Error =>
  new Error(`${file}: ${(cause as Error).message}`, { cause });
const codeOf = (error: unknown): number | undefined => (error as { errcode?: number }).errcode;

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
    if (codeOf(error) === BUSY) return null;
    throw withFileName(file, error);
  }
}

/** Returns the start time of a process, because process IDs are reused. Empty if the system has no `/proc`. */
function processStartTime(pid: number | string): string {
  const stat = `/proc/${pid}/stat`;
  // The start time is field 22. Split after the process name, because it may contain spaces.
  return fs.existsSync(stat) ? fs.readFileSync(stat, 'utf8').split(') ').pop()!.split(' ')[19] : '';
}

/** Path of the lock file that earlier versions use. It contains the ID of the process. */
const ownerFileOf = (file: string): string => `${file}.owner`;

/** Throws if a server of an earlier version uses the file. Such servers also create the folder `.lock`. */
function checkOwner(file: string): void {
  const [owner, folder] = [ownerFileOf(file), `${file}.lock`];
  if (!fs.existsSync(owner) || !fs.existsSync(folder)) return;
  const [, pid, start] = /^(\d+) ?(\d*)/.exec(fs.readFileSync(owner, 'utf8')) ?? [];
  if (pid && isProcessAlive(pid, start))
    throw new Error(
      `${file} is in use by an older server, process ${pid}. Stop it first. If that process is another program, delete ${owner}`,
    );
  fs.rmSync(folder, { recursive: true });
}
function isProcessAlive(pid: string, start: string): boolean {
  try {
    process.kill(Number(pid), 0);
  } catch (error) {
    // EPERM: the process exists, but belongs to another user.
    if ((error as NodeJS.ErrnoException).code !== 'EPERM') return false;
  }
  return !start || ['', start].includes(processStartTime(pid));
}

/** Path of the file that contains the URL of the running server. */
export const addressFileOf = (file: string): string => `${file}-address`;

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
  for (const each of [path.dirname(file), file, `${file}-wal`, `${file}-shm`, lock]) checkAccess(each);
  checkOwner(file);
  const release = tryLock(lock);
  if (release) {
    const owner = ownerFileOf(file);
    const unlock = (): void => {
      fs.rmSync(owner, { force: true });
      release();
    };
    try {
      fs.writeFileSync(owner, `${process.pid} ${processStartTime(process.pid)}`);
      return unlock;
    } catch (error) {
      unlock();
      throw withFileName(owner, error);
    }
  }
  const address = addressFileOf(file);
  throw new Error(
    `The game is already running${fs.existsSync(address) ? `: ${fs.readFileSync(address, 'utf8')}` : ''}`,
  );
}

export class Sqlite {
  /** Number of statements that were executed with `run`. */
  changeCount = 0;
  private _db!: DatabaseSyncInstance;
  private readonly _statements = new Map<string, StatementSyncInstance>();

  /** Opens the file, read-only if the journal mode is null. */
  constructor(
    readonly file: string,
    private readonly _journalMode: 'WAL' | 'DELETE' | null = 'WAL',
  ) {
    this.open();
  }
  /** Reopens the file after `close`. */
  open(): void {
    this.withFileNameInErrors(() => {
      this._db = new DatabaseSync(this.file, { timeout: BUSY_TIMEOUT_MS, readOnly: !this._journalMode });
    });
    // FULL makes commits survive a power failure.
    if (this._journalMode) this.exec(`PRAGMA journal_mode = ${this._journalMode}; PRAGMA synchronous = FULL`);
  }
  close(): void {
    this._statements.clear();
    // Write the log into the file, because closing doesn't do so while another program reads it.
    try {
      if (this._journalMode === 'WAL') this.exec('PRAGMA wal_checkpoint(TRUNCATE)');
    } finally {
      this._db.close();
    }
  }

  /** Time of the last backup, 0 if there is none. */
  get lastBackupAt(): number {
    return fs.statSync(backupPathOf(this.file), { throwIfNoEntry: false })?.mtimeMs ?? 0;
  }
  /** Creates a backup. Replaces the previous one after the new one is complete. */
  copy(): void {
    const temporaryFile = `${backupPathOf(this.file)}-half`;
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

  exec(sql: string): void {
    this.withFileNameInErrors(() => this._db.exec(sql));
  }
  /** Executes a statement and returns the ID of the inserted row. */
  run(sql: string, ...values: SqlValue[]): number {
    this.changeCount++;
    return this.withFileNameInErrors(() => Number(this.statement(sql).run(...values).lastInsertRowid));
  }
  all<T>(sql: string, ...values: SqlValue[]): T[] {
    return this.withFileNameInErrors(() => this.statement(sql).all(...values) as T[]);
  }
  /** Reads rows one by one, so that rows before a corrupt page can be used. */
  iterate<T>(sql: string, ...values: SqlValue[]): Iterable<T> {
    return this.withFileNameInErrors(() => this.statement(sql).iterate(...values) as Iterable<T>);
  }
  get<T>(sql: string, ...values: SqlValue[]): T | undefined {
    return this.withFileNameInErrors(() => this.statement(sql).get(...values) as T | undefined);
  }

  get isInTransaction(): boolean {
    return this._db.isTransaction;
  }
  /** Executes BEGIN, COMMIT and similar statements, without increasing `changeCount`. */
  controlTransaction(sql: string): void {
    this.withFileNameInErrors(() => this.statement(sql).run());
  }

  /** Adds the file name to SQLite errors, such as "database or disk is full". */
  private withFileNameInErrors<T>(work: () => T): T {
    try {
      return work();
    } catch (error) {
      throw withFileName(this.file, error);
    }
  }

  private statement(sql: string): StatementSyncInstance {
    let statement = this._statements.get(sql);
    if (!statement) this._statements.set(sql, (statement = this._db.prepare(sql)));
    return statement;
  }
}
