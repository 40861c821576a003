// One database file that only one server writes. The engine is WebAssembly: it runs wherever Node does.

import fs from 'node:fs';
import sqlite, { type Statement } from 'node-sqlite3-wasm';
import { holderOf, ownMark } from '../owner';

type Value = number | string | Uint8Array | null;

export class Sqlite {
  /** Counts the changes. */
  writes = 0;
  private readonly _db: InstanceType<typeof sqlite.Database>;
  private readonly _statements = new Map<string, Statement>();

  constructor(private readonly _file: string) {
    this.claim();
    this._db = new sqlite.Database(_file);
    // A commit waits for the disk once, and is safe when the power fails. Without shared memory the log beside the file
    // needs the file held.
    for (const setting of ['locking_mode = EXCLUSIVE', 'journal_mode = WAL', 'synchronous = FULL'])
      this._db.exec(`PRAGMA ${setting}`);
  }

  /** A killed server leaves its lock behind; a living one keeps its file. */
  private claim(): void {
    const owner = `${this._file}.owner`;
    const pid = holderOf(owner);
    if (pid !== 0 && pid !== process.pid)
      throw new Error(`${this._file} belongs to a running server (process ${pid}); choose another DATA_DIR`);
    fs.rmSync(`${this._file}.lock`, { recursive: true, force: true });
    fs.writeFileSync(owner, ownMark());
  }
  close(): void {
    for (const statement of this._statements.values()) statement.finalize();
    this._statements.clear();
    this._db.close();
    fs.rmSync(`${this._file}.owner`, { force: true });
  }

  exec(sql: string): void {
    this._db.exec(sql);
  }
  /** Answers the id of the inserted row. */
  run(sql: string, ...values: Value[]): number {
    this.writes++;
    return Number(this.statement(sql).run(values).lastInsertRowid);
  }
  all<T>(sql: string, ...values: Value[]): T[] {
    return this.statement(sql).all(values) as T[];
  }
  get<T>(sql: string, ...values: Value[]): T | undefined {
    // To its end: a question that is still open keeps the log from being emptied.
    return this.all<T>(sql, ...values)[0];
  }

  get inTransaction(): boolean {
    return this._db.inTransaction;
  }
  /** Begins and ends transactions. */
  control(sql: string): void {
    this.statement(sql).run();
  }

  private statement(sql: string): Statement {
    let statement = this._statements.get(sql);
    if (!statement) this._statements.set(sql, (statement = this._db.prepare(sql)));
    return statement;
  }
}
