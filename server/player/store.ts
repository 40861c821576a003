// All save data, in one SQLite file. Every change is one transaction, so a killed process loses nothing that was
// answered.

import fs from 'node:fs';
import path from 'node:path';
import { Sqlite } from './sqlite';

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
interface Cell {
  type: number;
  id: number;
  value: string;
}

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

/**
 * So many answers a player are kept for requests that are sent again. More than a client ever has waiting: what is
 * forgotten while it waits would be carried out twice.
 */
const KEPT_ANSWERS = 1000;

export class Store {
  readonly db: Sqlite;

  constructor(dataDir: string) {
    fs.mkdirSync(dataDir, { recursive: true });
    this.db = new Sqlite(path.join(dataDir, 'game.sqlite'));
    this.db.exec(SCHEMA);
  }

  close(): void {
    this.db.close();
  }
  transaction<T>(work: () => T): T {
    return this.db.transaction(work);
  }

  findPlayer(account: string, zone: number): PlayerRow | undefined {
    return this.db.get('SELECT * FROM players WHERE account = ? AND zone = ?', account, zone);
  }
  findByUid(uid: number): PlayerRow | undefined {
    return this.db.get('SELECT * FROM players WHERE uid = ?', uid);
  }
  findByName(nickname: string): PlayerRow | undefined {
    return this.db.get('SELECT * FROM players WHERE nickname = ?', nickname);
  }
  playersOf(account: string): (PlayerRow & { seen: number })[] {
    return this.db.all('SELECT * FROM players WHERE account = ? ORDER BY seen DESC', account);
  }
  allPlayers(zone: number): PlayerRow[] {
    return this.db.all('SELECT * FROM players WHERE zone = ?', zone);
  }

  /** Fails when the nickname is taken. */
  createPlayer(account: string, zone: number, nickname: string, now: number): number {
    const sql = 'INSERT INTO players (account, zone, nickname, created, seen) VALUES (?, ?, ?, ?, ?)';
    return this.db.run(sql, account, zone, nickname, now, now);
  }
  saveProfile(uid: number, nickname: string, profile: object): void {
    const text = JSON.stringify(profile);
    this.db.run('UPDATE players SET nickname = ?, profile = ? WHERE uid = ?', nickname, text, uid);
  }
  markSeen(uid: number, now: number): void {
    this.db.run('UPDATE players SET seen = ? WHERE uid = ?', now, uid);
  }

  cellsOf(uid: number): CellRow[] {
    return this.db
      .all<Cell>('SELECT type, id, value FROM cells WHERE uid = ?', uid)
      .map(({ type, id, value }) => [type, id, value]);
  }
  cell(uid: number, type: number, id: number): string | undefined {
    const sql = 'SELECT type, id, value FROM cells WHERE uid = ? AND type = ? AND id = ?';
    return this.db.get<Cell>(sql, uid, type, id)?.value;
  }
  /** An empty text deletes the cell. */
  saveCell(uid: number, type: number, id: number, value: string): void {
    if (value === '') this.db.run('DELETE FROM cells WHERE uid = ? AND type = ? AND id = ?', uid, type, id);
    else this.db.run('INSERT OR REPLACE INTO cells VALUES (?, ?, ?, ?)', uid, type, id, value);
  }

  answerOf(uid: number, key: number): Uint8Array | undefined {
    const sql = 'SELECT reply FROM answers WHERE uid = ? AND key = ?';
    return this.db.get<{ reply: Uint8Array }>(sql, uid, key)?.reply;
  }
  saveAnswer(uid: number, key: number, reply: Uint8Array): void {
    this.db.run('INSERT INTO answers (uid, key, reply) VALUES (?, ?, ?)', uid, key, reply);
    // Now and then; by chance, so that every player's turn comes.
    if (Math.random() * KEPT_ANSWERS >= 1) return;
    this.db.run(
      `DELETE FROM answers WHERE uid = ? AND number <= (
         SELECT number FROM answers WHERE uid = ? ORDER BY number DESC LIMIT 1 OFFSET ${KEPT_ANSWERS})`,
      uid,
      uid,
    );
  }

  /** What belongs to no single player: friendships, chat, records. */
  shared<T>(topic: string, id: string | number): T | null {
    const sql = 'SELECT value FROM shared WHERE topic = ? AND id = ?';
    const row = this.db.get<{ value: string }>(sql, topic, String(id));
    return row ? JSON.parse(row.value) : null;
  }
  allShared<T>(topic: string): [string, T][] {
    return this.db
      .all<{ id: string; value: string }>('SELECT id, value FROM shared WHERE topic = ?', topic)
      .map(({ id, value }) => [id, JSON.parse(value)]);
  }
  saveShared(topic: string, id: string | number, value: unknown): void {
    if (value === null) this.db.run('DELETE FROM shared WHERE topic = ? AND id = ?', topic, String(id));
    else
      this.db.run('INSERT OR REPLACE INTO shared VALUES (?, ?, ?)', topic, String(id), JSON.stringify(value));
  }
}
