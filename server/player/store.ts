// All save data, in one SQLite file.
//
// | table         | contents                                                                      |
// | ------------- | ----------------------------------------------------------------------------- |
// | players       | accounts, and the state that clients don't receive                            |
// | playerValues  | all data that clients receive, as JSON values with a type and an ID           |
// | cachedReplies | replies for retried requests                                                  |
// | orders        | purchases for money, paid or not                                              |
// | shared        | other data of the server in collections, whose IDs are often those of players |

import fs from 'node:fs';
import path from 'node:path';
import { Worker } from 'node:worker_threads';
import { logError, logLine } from '../log';
import { hasData, isCorruption, restoreIfNeeded, saveCopy } from './backup';
import { GroupCommit } from './groupCommit';
import { migrate } from './migrations';
import { lockDatabase, Sqlite } from './sqlite';

export interface PlayerRow {
  uid: number;
  account: string;
  zone: number;
  nickname: string;
  createdAt: number;
  /** Time of the last login or logout. */
  lastSeenAt: number;
  /** `PlayerState` as JSON. */
  state: string;
}
export type StoredEntry = [type: number, id: number, value: string];

/**
 * Size of the replies that are stored per player for retried requests. It must exceed what a client can be waiting for,
 * because a retry without a stored reply would be executed twice.
 */
const REPLY_CACHE_BYTES = 1 << 15;
/** Estimated size of a stored reply's other columns. */
const ROW_OVERHEAD_BYTES = 50;

/** Returns the number that identifies a file even if it is renamed, or undefined if it doesn't exist. */
const findInode = (file: string): number | undefined => fs.statSync(file, { throwIfNoEntry: false })?.ino;

/** Returns the name, or with a number after it if the file exists: "game.sqlite-replaced2". */
function findUnusedName(name: string): string {
  let unusedName = name;
  for (let number = 2; fs.existsSync(unusedName); number++) unusedName = `${name}${number}`;
  return unusedName;
}

export const databasePathIn = (dataDir: string): string => path.join(dataDir, 'game.sqlite');

/** Creates a folder and its parents, unless they exist. */
export function createFolder(folder: string): void {
  if (fs.existsSync(folder)) return;
  // `mkdirSync` would say that the file already exists.
  if (fs.lstatSync(folder, { throwIfNoEntry: false }))
    throw new Error(`${folder} links to a missing folder. Connect its disk`);
  const parent = path.dirname(folder);
  if (parent !== folder) createFolder(parent);
  // Not `recursive`, which would never return in folders such as "/proc".
  fs.mkdirSync(folder);
}

export class Store {
  readonly db: Sqlite;
  readonly transactions: GroupCommit;
  /** Resolves when no backup thread is running. If the process exits earlier, it crashes. */
  backupEnd: Promise<void> = Promise.resolve();
  private readonly _unlock: () => void;
  /** Inode of the open file. Another one means that the file was replaced. */
  private readonly _inode: number | undefined;
  /** Descriptor of SQLite's open log, or undefined because some network disks don't support logs. */
  private readonly _log: number | undefined;
  /** True after a backup has failed because the database is corrupt. */
  private _isCorrupt = false;

  constructor(dataDir: string) {
    createFolder(dataDir);
    const file = databasePathIn(dataDir);
    try {
      // Restored backups are often readable by other users, but contain the signing key of all accounts.
      fs.chmodSync(file, 0o600);
    } catch {
      // The file doesn't exist yet, or its file system doesn't support permissions.
    }
    this._unlock = lockDatabase(file);
    // `existsSync` would return false for a link to a disk that is missing.
    const isNewFile = !fs.lstatSync(file, { throwIfNoEntry: false });
    try {
      restoreIfNeeded(file);
      Sqlite.withFile(file, migrate);
      this.db = new Sqlite(file);
      this._inode = findInode(file);
      const log = `${file}-wal`;
      if (fs.existsSync(log)) this._log = fs.openSync(log, 'r');
    } catch (error) {
      // On a full disk, a new file stays empty. The next start would reject it as corrupt.
      if (isNewFile && !hasData(file)) fs.rmSync(file, { force: true });
      this._unlock();
      throw error;
    }
    this.transactions = new GroupCommit(this.db);
  }

  close(): void {
    this.transactions.commit();
    try {
      // Write the log into the file, because closing doesn't do so while another program reads it.
      this.db.exec('PRAGMA wal_checkpoint(TRUNCATE)');
    } catch (error) {
      // The next start reads the log.
      logError('checkpoint', error);
    }
    if (this._log !== undefined) fs.closeSync(this._log);
    this.db.close();
    this._unlock();
  }

  /**
   * Saves the data of deleted files, which exist until they are closed. Throws if that is impossible, for example on a full
   * disk.
   */
  saveDeletedData(): void {
    if (this.findDamage() !== 'replaced') return;
    this.transactions.commit();
    try {
      const isOnlyLogDeleted = findInode(this.db.file) === this._inode;
      if (isOnlyLogDeleted) this.writeLogIntoDatabase();
      else this.copyDeletedDatabase();
    } catch (error) {
      // The next start restores the last backup.
      if (!isCorruption(error)) throw error;
    }
  }
  private writeLogIntoDatabase(): void {
    const { busy } = this.db.get<{ busy: number }>('PRAGMA wal_checkpoint(TRUNCATE)')!;
    if (busy) throw new Error(`another program is using ${this.db.file}`);
  }
  private copyDeletedDatabase(): void {
    const { file } = this.db;
    // SQLite would apply the log to a backup that is restored now, and damage it.
    if (this.isLogInPlace) fs.rmSync(`${file}-wal`);
    fs.mkdirSync(path.dirname(file), { recursive: true });
    // The next start restores this copy if the file is missing or corrupt.
    saveCopy(this.db);
    // Delete a link to the missing file. Otherwise the next start would fail, because its disk could be missing.
    if (!fs.existsSync(file)) fs.rmSync(file, { force: true });
    const isReplaced = hasData(file);
    if (!isReplaced) return;
    // If the next start uses the new file, its first backup replaces the copy above. So save another one.
    const previousGame = findUnusedName(`${file}-replaced`);
    saveCopy(this.db, previousGame);
    logLine(
      'replaced data saved',
      `the next start uses the new ${file} if it is intact. The previous game is in ${previousGame}`,
    );
  }

  /** Backs up in a thread, because that takes a second with 200 MB of data. */
  backUpInThread(): void {
    const thread = new Worker(new URL('./backupThread.mjs', import.meta.url), { workerData: this.db.file });
    thread.on('error', (error) => {
      logError('backup', error);
      this._isCorrupt ||= isCorruption(error);
    });
    this.backupEnd = new Promise((resolve) => thread.on('exit', () => resolve()));
  }
  /** Whether the log next to the database is the open one. */
  private get isLogInPlace(): boolean {
    // The open log's inode isn't stored at the start, because some disks change it when an empty file is written.
    return this._log !== undefined && findInode(`${this.db.file}-wal`) === fs.fstatSync(this._log).ino;
  }
  /**
   * Returns why players would lose what they do until the next start, or null. SQLite continues to use files that were
   * replaced or deleted.
   */
  findDamage(): 'corrupt' | 'replaced' | null {
    const { file } = this.db;
    try {
      const isLogReplaced = this._log !== undefined && !this.isLogInPlace;
      if (isLogReplaced || findInode(file) !== this._inode) return 'replaced';
      const isEmpty = !hasData(file);
      return this._isCorrupt || isEmpty ? 'corrupt' : null;
    } catch {
      // The folder can't be accessed, but may still contain the open files.
      const isDeleted = this._log !== undefined && fs.fstatSync(this._log).nlink === 0;
      return isDeleted ? 'replaced' : null;
    }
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
  /** Returns the account's players, the last active one first. */
  findPlayersOf(account: string): PlayerRow[] {
    return this.db.all('SELECT * FROM players WHERE account = ? ORDER BY lastSeenAt DESC', account);
  }
  get hasPlayers(): boolean {
    return this.db.get('SELECT 1 FROM players LIMIT 1') !== undefined;
  }

  /** Creates a player and returns the ID. Throws if the nickname is taken. */
  createPlayer(account: string, zone: number, nickname: string, now: number): number {
    const sql = 'INSERT INTO players (account, zone, nickname, createdAt, lastSeenAt) VALUES (?, ?, ?, ?, ?)';
    return this.db.run(sql, account, zone, nickname, now, now);
  }
  saveState(uid: number, nickname: string, state: object): void {
    const text = JSON.stringify(state);
    this.db.run('UPDATE players SET nickname = ?, state = ? WHERE uid = ?', nickname, text, uid);
  }
  /**
   * Marks a player as the last active one of the account, even if others have a later time from a clock that was ahead.
   */
  updateLastSeen(uid: number, now: number): void {
    this.db.run(
      `UPDATE players SET lastSeenAt = IIF(uid = ?1, ?2, MIN(lastSeenAt, ?2 - 1))
       WHERE account = (SELECT account FROM players WHERE uid = ?1)`,
      uid,
      now,
    );
  }

  loadEntries(uid: number): StoredEntry[] {
    const sql = 'SELECT type, id, value FROM playerValues WHERE uid = ?';
    const rows = this.db.all<{ type: number; id: number; value: string }>(sql, uid);
    return rows.map(({ type, id, value }) => [type, id, value]);
  }
  /** Saves a value, or deletes it if the text is empty. */
  saveEntry(uid: number, type: number, id: number, value: string): void {
    if (value === '')
      this.db.run('DELETE FROM playerValues WHERE uid = ? AND type = ? AND id = ?', uid, type, id);
    else this.db.run('INSERT OR REPLACE INTO playerValues VALUES (?, ?, ?, ?)', uid, type, id, value);
  }

  /** Returns the reply to a request that was already executed. `key` is the same for all retries of a request. */
  cachedReply(uid: number, key: number): Uint8Array | undefined {
    const sql = 'SELECT reply FROM cachedReplies WHERE uid = ? AND key = ?';
    return this.db.get<{ reply: Uint8Array }>(sql, uid, key)?.reply;
  }
  cacheReply(uid: number, key: number, reply: Uint8Array): void {
    this.db.run('INSERT INTO cachedReplies (uid, key, reply) VALUES (?, ?, ?)', uid, key, reply);
    // Delete old replies only about ten times per `REPLY_CACHE_BYTES` of new ones, to save time.
    if (Math.random() * REPLY_CACHE_BYTES > 10 * (reply.length + ROW_OVERHEAD_BYTES)) return;
    this.db.run(
      `DELETE FROM cachedReplies WHERE number IN (
         SELECT number FROM (
           SELECT number, SUM(LENGTH(reply) + ${ROW_OVERHEAD_BYTES}) OVER (ORDER BY number DESC) AS size
           FROM cachedReplies WHERE uid = ?)
         WHERE size > ${REPLY_CACHE_BYTES})`,
      uid,
    );
  }

  /** Returns a value from the table `shared`, such as chat messages or the start parameters of a player's battle. */
  getSharedValue<T>(collection: string, id: string | number): T | null {
    const sql = 'SELECT value FROM shared WHERE collection = ? AND id = ?';
    const row = this.db.get<{ value: string }>(sql, collection, String(id));
    return row ? JSON.parse(row.value) : null;
  }
  /** Like `getSharedValue`, but returns null for corrupt values, so that optional data can't block players. */
  getSharedValueIfValid<T>(collection: string, id: string | number): T | null {
    try {
      return this.getSharedValue(collection, id);
    } catch (error) {
      if (!(error instanceof SyntaxError)) throw error;
      return null;
    }
  }
  saveSharedValue(collection: string, id: string | number, value: unknown): void {
    if (value === null)
      this.db.run('DELETE FROM shared WHERE collection = ? AND id = ?', collection, String(id));
    else
      this.db.run(
        'INSERT OR REPLACE INTO shared VALUES (?, ?, ?)',
        collection,
        String(id),
        JSON.stringify(value),
      );
  }
}
