// All save data, in one SQLite file. Every change is one transaction, so a killed process loses nothing that was
// answered.

import fs from 'node:fs';
import path from 'node:path';
import Database from 'better-sqlite3';

export interface PlayerRow {
  uid: number;
  account: string;
  zone: number;
  nickname: string;
  created: number;
  /** JSON: head, frame, level, power and whatever else players see of each other. */
  profile: string;
}
export type CellRow = [type: number, id: number, value: string];

const SCHEMA = `
CREATE TABLE IF NOT EXISTS players (
  uid INTEGER PRIMARY KEY AUTOINCREMENT,
  account TEXT NOT NULL,
  zone INTEGER NOT NULL,
  nickname TEXT NOT NULL COLLATE NOCASE UNIQUE,
  created REAL NOT NULL,
  seen REAL NOT NULL DEFAULT 0,
  profile TEXT NOT NULL DEFAULT '{}',
  UNIQUE (account, zone)
);
CREATE TABLE IF NOT EXISTS cells (
  uid INTEGER NOT NULL,
  type INTEGER NOT NULL,
  id INTEGER NOT NULL,
  value TEXT NOT NULL,
  PRIMARY KEY (uid, type, id)
) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS answers (
  uid INTEGER NOT NULL,
  key REAL NOT NULL,
  reply BLOB NOT NULL,
  number INTEGER PRIMARY KEY AUTOINCREMENT
);
CREATE UNIQUE INDEX IF NOT EXISTS answers_by_key ON answers (uid, key);
CREATE TABLE IF NOT EXISTS shared (
  topic TEXT NOT NULL,
  id TEXT NOT NULL,
  value TEXT NOT NULL,
  PRIMARY KEY (topic, id)
) WITHOUT ROWID;
`;

/** So many answers a player are kept for requests that are sent again. */
const KEPT_ANSWERS = 100;

export class Store {
  readonly db: Database.Database;
  private readonly _statements = new Map<string, Database.Statement>();

  constructor(dataDir: string) {
    fs.mkdirSync(dataDir, { recursive: true });
    this.db = new Database(path.join(dataDir, 'game.sqlite'));
    this.db.pragma('journal_mode = WAL');
    this.db.pragma('synchronous = NORMAL');
    this.db.exec(SCHEMA);
  }

  close(): void {
    this.db.close();
  }

  transaction<T>(work: () => T): T {
    return this.db.transaction(work).immediate();
  }

  findPlayer(account: string, zone: number): PlayerRow | undefined {
    return this.run('SELECT * FROM players WHERE account = ? AND zone = ?').get(account, zone) as PlayerRow;
  }
  findByUid(uid: number): PlayerRow | undefined {
    return this.run('SELECT * FROM players WHERE uid = ?').get(uid) as PlayerRow;
  }
  findByName(nickname: string): PlayerRow | undefined {
    return this.run('SELECT * FROM players WHERE nickname = ?').get(nickname) as PlayerRow;
  }
  playersOf(account: string): (PlayerRow & { seen: number })[] {
    return this.run('SELECT * FROM players WHERE account = ? ORDER BY seen DESC').all(account) as never;
  }
  allPlayers(zone: number): PlayerRow[] {
    return this.run('SELECT * FROM players WHERE zone = ?').all(zone) as PlayerRow[];
  }

  /** Fails when the nickname is taken. */
  createPlayer(account: string, zone: number, nickname: string, now: number): number {
    const { lastInsertRowid } = this.run(
      'INSERT INTO players (account, zone, nickname, created, seen) VALUES (?, ?, ?, ?, ?)',
    ).run(account, zone, nickname, now, now);
    return Number(lastInsertRowid);
  }
  saveProfile(uid: number, nickname: string, profile: object): void {
    this.run('UPDATE players SET nickname = ?, profile = ? WHERE uid = ?').run(
      nickname,
      JSON.stringify(profile),
      uid,
    );
  }
  markSeen(uid: number, now: number): void {
    this.run('UPDATE players SET seen = ? WHERE uid = ?').run(now, uid);
  }

  cellsOf(uid: number): CellRow[] {
    return this.run('SELECT type, id, value FROM cells WHERE uid = ?').raw().all(uid) as CellRow[];
  }
  cell(uid: number, type: number, id: number): string | undefined {
    return this.run('SELECT value FROM cells WHERE uid = ? AND type = ? AND id = ?')
      .pluck()
      .get(uid, type, id) as string | undefined;
  }
  /** An empty text deletes the cell. */
  saveCell(uid: number, type: number, id: number, value: string): void {
    if (value === '') this.run('DELETE FROM cells WHERE uid = ? AND type = ? AND id = ?').run(uid, type, id);
    else this.run('INSERT OR REPLACE INTO cells VALUES (?, ?, ?, ?)').run(uid, type, id, value);
  }

  answerOf(uid: number, key: number): Uint8Array | undefined {
    return this.run('SELECT reply FROM answers WHERE uid = ? AND key = ?')
      .pluck()
      .get(uid, key) as Uint8Array;
  }
  saveAnswer(uid: number, key: number, reply: Uint8Array): void {
    this.run('INSERT INTO answers (uid, key, reply) VALUES (?, ?, ?)').run(uid, key, reply);
    // Now and then; by chance, so that every player's turn comes.
    if (Math.random() * KEPT_ANSWERS >= 1) return;
    this.run(
      `DELETE FROM answers WHERE uid = ? AND number <= (
         SELECT number FROM answers WHERE uid = ? ORDER BY number DESC LIMIT 1 OFFSET ${KEPT_ANSWERS})`,
    ).run(uid, uid);
  }

  /** What belongs to no single player: friendships, chat, records. */
  shared<T>(topic: string, id: string | number): T | null {
    const text = this.run('SELECT value FROM shared WHERE topic = ? AND id = ?')
      .pluck()
      .get(topic, String(id));
    return text ? JSON.parse(text as string) : null;
  }
  allShared<T>(topic: string): [string, T][] {
    const rows = this.run('SELECT id, value FROM shared WHERE topic = ?').raw().all(topic) as [
      string,
      string,
    ][];
    return rows.map(([id, value]) => [id, JSON.parse(value)]);
  }
  saveShared(topic: string, id: string | number, value: unknown): void {
    if (value === null) this.run('DELETE FROM shared WHERE topic = ? AND id = ?').run(topic, String(id));
    else
      this.run('INSERT OR REPLACE INTO shared VALUES (?, ?, ?)').run(
        topic,
        String(id),
        JSON.stringify(value),
      );
  }

  private run(sql: string): Database.Statement {
    let statement = this._statements.get(sql);
    if (!statement) this._statements.set(sql, (statement = this.db.prepare(sql)));
    return statement;
  }
}
