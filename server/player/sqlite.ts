// One database file. One server writes it, while other programs may look into it and copy it.

import fs from 'node:fs';
import path from 'node:path';
import { DatabaseSync, type DatabaseSyncInstance, type StatementSyncInstance } from '@photostructure/sqlite';
import { Clock } from '../clock';

export type SqlValue = number | string | Uint8Array | null;

/** How long the server waits for a program that keeps the file from being written. Meanwhile nobody is served. */
export const BUSY_TIMEOUT_MS = 500;
const BUSY = 5;
/** Codes for what passes and leaves the file whole: no right, locked, no memory, a full disk, no way to open it. */
const TRANSIENT_ERRORS = [3, BUSY, 6, 7, 13, 14];
/** The disk fails. It passes, too, unless the file can't be read: then it counts as damaged. */
const IO_ERROR = 10;
const READ_ERRORS = [IO_ERROR, 266, 522, 8202, 8458];

/** The copy of the file's last good state. */
export const backupPathOf = (file: string): string => `${file}-copy`;

const withFileName = (file: string, cause: unknown): Error =>
  new Error(`${file}: ${(cause as Error).message}`, { cause });
const codeOf = (error: unknown): number | undefined => (error as { errcode?: number }).errcode;

/** True when the system or the engine is only in the way, and no file is damaged. */
export function isTransient(error: unknown): boolean {
  const reason = (error as Error).cause ?? error;
  const code = codeOf(reason);
  if (code === undefined) return (reason as NodeJS.ErrnoException).syscall !== undefined;
  return (code & 255) === IO_ERROR ? !READ_ERRORS.includes(code) : TRANSIENT_ERRORS.includes(code & 255);
}

/**
 * Holds a file until the answer is called; null when it is held already. The system itself keeps the lock: it knows of
 * other containers too, and frees what belonged to a process that has died.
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

/** When a process was started, where the system knows it: its number may have been another one's before. */
function processStartTime(pid: number | string): string {
  const stat = `/proc/${pid}/stat`;
  return fs.existsSync(stat) ? fs.readFileSync(stat, 'utf8').split(') ').pop()!.split(' ')[19] : '';
}

/** Earlier versions of the game don't know the lock: they write here which process has the file, and look for that. */
const ownerFileOf = (file: string): string => `${file}.owner`;

/** Fails while a server of an earlier version has the file. Those also make a folder beside it. */
function checkOwner(file: string): void {
  const [owner, folder] = [ownerFileOf(file), `${file}.lock`];
  if (!fs.existsSync(owner) || !fs.existsSync(folder)) return;
  const [, pid, start] = /^(\d+) ?(\d*)/.exec(fs.readFileSync(owner, 'utf8')) ?? [];
  if (pid && isProcessAlive(pid, start))
    throw new Error(
      `${file} belongs to a running server of an earlier version, process ${pid}; end it first, or delete ${owner} when that is another program`,
    );
  fs.rmSync(folder, { recursive: true });
}
function isProcessAlive(pid: string, start: string): boolean {
  try {
    process.kill(Number(pid), 0);
  } catch (error) {
    // Of another user, but alive.
    if ((error as NodeJS.ErrnoException).code !== 'EPERM') return false;
  }
  return !start || ['', start].includes(processStartTime(pid));
}

/** Here the server that runs on the file leaves its address. */
export const addressFileOf = (file: string): string => `${file}-address`;

/** Fails when the file may not be written. One that isn't there is fine, also when another program deletes it just now. */
function checkAccess(file: string): void {
  try {
    fs.accessSync(file, fs.constants.R_OK | fs.constants.W_OK);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
  }
}

/** The file is this process's own until the answer is called; fails when a game runs on it. */
export function lockDatabase(file: string): () => void {
  const lock = `${file}-lock`;
  // The engine wouldn't tell which of these files it may not write.
  for (const each of [path.dirname(file), file, `${file}-wal`, `${file}-shm`, lock]) checkAccess(each);
  checkOwner(file);
  const release = tryLock(lock);
  if (release) {
    const owner = ownerFileOf(file);
    const leave = (): void => {
      fs.rmSync(owner, { force: true });
      release();
    };
    try {
      fs.writeFileSync(owner, `${process.pid} ${processStartTime(process.pid)}`);
      return leave;
    } catch (error) {
      leave();
      throw withFileName(owner, error);
    }
  }
  const address = addressFileOf(file);
  throw new Error(
    `The game runs already${fs.existsSync(address) ? `: ${fs.readFileSync(address, 'utf8')}` : ''}`,
  );
}

export class Sqlite {
  /** Counts the changes. */
  changeCount = 0;
  private _db!: DatabaseSyncInstance;
  private readonly _statements = new Map<string, StatementSyncInstance>();

  /** Without a journal mode the file is only read. */
  constructor(
    readonly file: string,
    private readonly _journalMode: 'WAL' | 'DELETE' | null = 'WAL',
  ) {
    this.open();
  }
  /** Called to use a closed file again. */
  open(): void {
    this.withFileNameInErrors(() => {
      this._db = new DatabaseSync(this.file, { timeout: BUSY_TIMEOUT_MS, readOnly: !this._journalMode });
    });
    // A commit waits for the disk once, and is safe when the power fails.
    if (this._journalMode) this.exec(`PRAGMA journal_mode = ${this._journalMode}; PRAGMA synchronous = FULL`);
  }
  close(): void {
    this._statements.clear();
    // Moves the log into the file. Closing does so only when no other program looks into it.
    try {
      if (this._journalMode === 'WAL') this.exec('PRAGMA wal_checkpoint(TRUNCATE)');
    } finally {
      this._db.close();
    }
  }

  /** When the last copy was made; 0 without one. */
  get lastBackupAt(): number {
    return fs.statSync(backupPathOf(this.file), { throwIfNoEntry: false })?.mtimeMs ?? 0;
  }
  /** Makes a new copy. The one before stays until the new one is whole. */
  copy(): void {
    const half = `${backupPathOf(this.file)}-half`;
    fs.rmSync(half, { force: true });
    try {
      this.withFileNameInErrors(() => this._db.prepare('VACUUM INTO ?').run(half));
      // The server's clock is not always the machine's.
      const now = new Date(Clock.now());
      fs.utimesSync(half, now, now);
      fs.renameSync(half, backupPathOf(this.file));
    } finally {
      fs.rmSync(half, { force: true });
    }
  }

  exec(sql: string): void {
    this.withFileNameInErrors(() => this._db.exec(sql));
  }
  /** Answers the id of the inserted row. */
  run(sql: string, ...values: SqlValue[]): number {
    this.changeCount++;
    return this.withFileNameInErrors(() => Number(this.statement(sql).run(...values).lastInsertRowid));
  }
  all<T>(sql: string, ...values: SqlValue[]): T[] {
    return this.withFileNameInErrors(() => this.statement(sql).all(...values) as T[]);
  }
  /** Reads rows one by one, so that those before a damaged page arrive. */
  iterate<T>(sql: string, ...values: SqlValue[]): Iterable<T> {
    return this.withFileNameInErrors(() => this.statement(sql).iterate(...values) as Iterable<T>);
  }
  get<T>(sql: string, ...values: SqlValue[]): T | undefined {
    return this.withFileNameInErrors(() => this.statement(sql).get(...values) as T | undefined);
  }

  get inTransaction(): boolean {
    return this._db.isTransaction;
  }
  /** Begins and ends transactions. */
  controlTransaction(sql: string): void {
    this.withFileNameInErrors(() => this.statement(sql).run());
  }

  /** The engine says what is wrong, but not where: "database or disk is full". */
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
