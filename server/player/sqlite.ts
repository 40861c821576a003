// One database file. One server writes it, while other programs may look into it and copy it.

import fs from 'node:fs';
import path from 'node:path';
import { DatabaseSync, type DatabaseSyncInstance, type StatementSyncInstance } from '@photostructure/sqlite';

type Value = number | string | Uint8Array | null;

/** So long others may keep the file from being written. */
const PATIENCE_MS = 5000;
const BUSY = 5;
/** Pages that don't fit together, and what was never a database. */
const DAMAGED = [11, 26];

const codeOf = (error: unknown): number | undefined => (error as { errcode?: number }).errcode;

/**
 * Holds a file until the answer is called; null when it is held already. The system itself keeps the lock: it knows of
 * other containers too, and frees what belonged to a process that has died.
 */
export function hold(file: string): (() => void) | null {
  const db = new DatabaseSync(file, { timeout: 0 });
  try {
    db.exec('PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE');
    return () => db.close();
  } catch (error) {
    db.close();
    if (codeOf(error) === BUSY) return null;
    throw error;
  }
}

function isSound(db: DatabaseSyncInstance): boolean {
  try {
    return Object.values(db.prepare('PRAGMA quick_check(1)').get()!)[0] === 'ok';
  } catch (error) {
    if (DAMAGED.includes(codeOf(error)!)) return false;
    throw error;
  }
}

export class Sqlite {
  /** Counts the changes. */
  writes = 0;
  private readonly _db: DatabaseSyncInstance;
  private readonly _release: () => void;
  private readonly _statements = new Map<string, StatementSyncInstance>();

  constructor(readonly file: string) {
    const lock = `${file}-lock`;
    // The engine wouldn't tell which of them it may not write.
    for (const each of [path.dirname(file), file, lock])
      if (fs.existsSync(each)) fs.accessSync(each, fs.constants.R_OK | fs.constants.W_OK);
    const release = hold(lock);
    if (!release) throw new Error(`${file} belongs to a running server; choose another DATA_DIR`);
    this._release = release;
    this._db = new DatabaseSync(file, { timeout: PATIENCE_MS });
    if (!isSound(this._db)) {
      this._db.close();
      release();
      throw new Error(
        `${file} is damaged; move it away with its "-wal" file, and put a copy from before in its place or begin anew`,
      );
    }
    // A commit waits for the disk once, and is safe when the power fails.
    this.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL');
  }
  close(): void {
    // The file alone holds everything then. Closing does so only once all statements are gone from memory.
    this.exec('PRAGMA wal_checkpoint(TRUNCATE)');
    this._db.close();
    this._release();
  }

  exec(sql: string): void {
    this._db.exec(sql);
  }
  /** Answers the id of the inserted row. */
  run(sql: string, ...values: Value[]): number {
    this.writes++;
    return Number(this.statement(sql).run(...values).lastInsertRowid);
  }
  all<T>(sql: string, ...values: Value[]): T[] {
    return this.statement(sql).all(...values) as T[];
  }
  get<T>(sql: string, ...values: Value[]): T | undefined {
    return this.statement(sql).get(...values) as T | undefined;
  }

  get inTransaction(): boolean {
    return this._db.isTransaction;
  }
  /** Begins and ends transactions. */
  control(sql: string): void {
    this.statement(sql).run();
  }

  private statement(sql: string): StatementSyncInstance {
    let statement = this._statements.get(sql);
    if (!statement) this._statements.set(sql, (statement = this._db.prepare(sql)));
    return statement;
  }
}
