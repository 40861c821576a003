import { execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Camps, Tower } from '../../src/data/storedValues';
import { copyFirstSave, createOldSave } from '../testing/saves';
import { createBackup } from './backup';
import { MIGRATIONS } from './migrations';
import { Sqlite } from './sqlite';
import { Store } from './store';

let folder: string;
let file: string;
beforeEach(() => {
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'store-'));
  file = path.join(folder, 'game.sqlite');
});
afterEach(() => fs.rmSync(folder, { recursive: true }));

it('runs missing migrations once, and rejects data of newer versions', () => {
  copyFirstSave(folder);
  new Store(folder).close();
  MIGRATIONS.push(
    `ALTER TABLE players ADD COLUMN pet TEXT NOT NULL DEFAULT 'none';
     UPDATE playerValues SET value = json_set(value, '$.mood', 1) WHERE type = 5`,
  );
  for (let starts = 0; starts < 2; starts++) {
    const store = new Store(folder);
    store.createPlayer(`new${starts}`, 1, `new${starts}`, 0);
    expect(new Set(store.db.all<{ pet: string }>('SELECT pet FROM players').map(({ pet }) => pet))).toEqual(
      new Set(['none']),
    );
    const heroes = store.loadEntries(1).filter(([type]) => type === 5);
    expect(heroes.length).toBeGreaterThan(0);
    for (const [, , hero] of heroes) expect(JSON.parse(hero)).toMatchObject({ force: 0, mood: 1 });
    store.close();
  }
  MIGRATIONS.pop();
  expect(() => new Store(folder)).toThrow(`${file} was written by a newer version`);
  // The backup from before the migration can still be opened.
  fs.renameSync(`${file}-before-update`, file);
  new Store(folder).close();
  // SQL dumps lose the version.
  Sqlite.withFile(file, (db) => db.exec('PRAGMA user_version = 0'));
  expect(() => new Store(folder)).toThrow('has no schema version');
});

it('moves the orders of players into their table', () => {
  createOldSave(folder, 9, (db) => {
    const buyerOrders = [
      { id: 10002, billId: 10108, price: 600 },
      { id: 10003, billId: 10108, price: 600, isFulfilled: true },
      { id: 10004, billId: 20001 },
    ];
    const sql = 'INSERT INTO players (account, zone, nickname, createdAt, state) VALUES (?1, 1, ?1, 0, ?2)';
    db.run(sql, 'buyer', JSON.stringify({ level: 3, lastOrder: 4, orders: buyerOrders }));
    db.run(sql, 'corrupt', '{"lastOrder":1,');
    // The state of older orders is unknown, because only the last 100 were stored.
    const orders = Array.from({ length: 100 }, (_, i) => ({ id: 30002 + i, billId: 10108, price: 600 }));
    db.run(sql, 'regular', JSON.stringify({ lastOrder: 101, orders }));
  });
  const store = new Store(folder);
  const orders = store.db.all(
    'SELECT id, uid, billId, price, fulfilledAt IS NOT NULL AS isFulfilled FROM orders ORDER BY id LIMIT 5',
  );
  expect(orders.map((order) => Object.values(order as object))).toEqual([
    [10001, 1, null, null, 1],
    [10002, 1, 10108, 600, 0],
    [10003, 1, 10108, 600, 1],
    [10004, 1, 20001, null, 0],
    [30002, 3, 10108, 600, 0],
  ]);
  expect(store.findByUid(1)!.state).toBe('{"level":3}');
  store.close();
});

it('raises the levels of old camps once', () => {
  const powerRecord = '{"minForcePassInfo":[{"battleForce":500}]}';
  createOldSave(folder, 1, (db) =>
    db.exec(`
      INSERT INTO cells VALUES (1, ${Camps.type}, 0, '{"campLevel":30}'), (1, ${Camps.type}, 2, '{"campLevel":120}'),
        (1, ${Camps.type}, 1, '{"campLevel":84,"campType":601}'), (1, ${Camps.type}, 3, '{"campType":601}'),
        (1, ${Tower.type}, ${Tower.highestFloor.id}, '180'), (1, ${Tower.type}, ${Tower.round.id}, '5');
      INSERT INTO shared VALUES ('passes', '9', '${powerRecord}'), ('passes', '15', '${powerRecord}'), ('passes', '16', '${powerRecord}')`),
  );
  for (let starts = 0; starts < 2; starts++) {
    const store = new Store(folder);
    expect(store.loadEntries(1).map(([, , value]) => JSON.parse(value))).toEqual([
      { campLevel: 30 },
      { campLevel: 156, campType: 601 },
      { campLevel: 200 },
      { campType: 601 },
      15,
      1,
    ]);
    // Records of later levels are deleted, because their monsters have changed.
    const records = [9, 15, 16].map((level) => store.getSharedValue('levelRecords', level));
    expect(records).toEqual([JSON.parse(powerRecord), null, null]);
    store.close();
  }
});

it('a migration renames tables, columns and fields without losing data, also in a restored backup', () => {
  createOldSave(folder, 5, (db) => {
    const before = { id: 3, verdict: { winCamp: 2 } };
    const battle = { id: 4, began: 9, resumes: 2, verdict: { winCamp: 1 }, before };
    const profile = { battle, ended: [{ mId: 7 }], fashionId: 5 };
    db.run("INSERT INTO players VALUES (1, 'guest', 1, 'says \"gave\":', 5, 6, ?)", JSON.stringify(profile));
    db.exec(`
      INSERT INTO players VALUES (2, 'resident-0', 1, 'bot', 5, 5, 'corrupt'), (3, 'bot-7', 1, 'player', 5, 6, '{}');
      INSERT INTO cells VALUES (1, 5, 101, '{"cells":1}'), (1, 30, 1, '12');
      INSERT INTO answers VALUES (1, 77, x'0102', 1);
      INSERT INTO shared VALUES
        ('chat', '3', '[{"msg":"hi","senderInfo":{"userUID":1,"platformId":"a"}},{"msg":"ho","recverInfo":{"userUID":1,"platformId":"a"}}]'),
        ('steps', 'taken', '5'), ('zones', 'founded', '8'), ('passes', '3', '{"ended":1}'),
        ('friends', '1', '{"2":{"type":1,"since":5,"gave":1,"got":2,"took":3}}'),
        ('days', '1', '[{"start":1,"cells":[[29,1,{"a":2}]],"bought":[3]}]')`);
  });
  for (const isRestored of [false, true]) {
    if (isRestored) fs.renameSync(`${file}-before-update`, file);
    const store = new Store(folder);
    const { state, ...row } = store.findPlayer('guest', 1)!;
    expect(row).toEqual({
      uid: 1,
      account: 'guest',
      zone: 1,
      nickname: 'says "gave":',
      createdAt: 5,
      lastSeenAt: 6,
      lastWonLevel: 12,
      power: null,
      highestFloor: null,
    });
    expect(JSON.parse(state)).toEqual({
      battle: {
        id: 4,
        startedAt: 9,
        resumeCount: 2,
        outcome: { winCamp: 1 },
        previousBattle: { id: 3, outcome: { winCamp: 2 } },
      },
      costumeId: 5,
      lastWonLevel: 12,
    });
    expect(store.findPlayer('bot\n0', 1)).toMatchObject({ uid: 2, state: 'corrupt' });
    expect(store.findPlayer('bot-7', 1)).toMatchObject({ uid: 3 });
    expect(store.loadEntries(1)).toEqual([
      [5, 101, '{"cells":1}'],
      [30, 1, '12'],
    ]);
    expect([...store.cachedReply(1, 77)!]).toEqual([1, 2]);
    expect(store.db.all('SELECT * FROM shared ORDER BY collection')).toEqual([
      {
        collection: 'chat',
        id: '3',
        value: '[{"msg":"hi","senderInfo":{"userUID":1}},{"msg":"ho","recverInfo":{"userUID":1}}]',
      },
      {
        collection: 'friends',
        id: '1',
        value: expect.stringContaining('"giftSentDay":1,"giftReceivedDay":2,"giftClaimedDay":3'),
      },
      { collection: 'levelRecords', id: '3', value: '{"ended":1}' },
      { collection: 'zones', id: 'launchedAt', value: '8' },
    ]);
    store.close();
  }
});

it('after a shutdown, the database file alone contains all data', () => {
  const store = new Store(folder);
  store.createPlayer('guest', 1, 'guest', 0);
  store.close();
  const copies = path.join(folder, 'copies');
  fs.mkdirSync(copies);
  fs.copyFileSync(file, path.join(copies, 'game.sqlite'));
  const copy = new Store(copies);
  expect(copy.hasPlayers).toBe(true);
  copy.close();
});

it('errors name the file, and a first start that fails can be repeated', () => {
  // SQLite needs this file for the first write.
  fs.mkdirSync(`${file}-journal`);
  expect(() => new Store(folder)).toThrow(file);
  fs.rmdirSync(`${file}-journal`);
  const store = new Store(folder);
  store.db.exec('PRAGMA max_page_count = 1');
  const fill = (): void => {
    for (let i = 0; i < 1000; i++) store.createPlayer(`guest${i}`, 1, `guest${i}`, 0);
  };
  expect(fill).toThrow(`${file}: database or disk is full`);
  store.close();
});

it('waits at least 100 ms for file locks of other programs', () => {
  const store = new Store(folder);
  expect(store.db.get<{ timeout: number }>('PRAGMA busy_timeout')!.timeout).toBeGreaterThanOrEqual(100);
  store.close();
});

/** Returns all data of the player "veteran". */
const getVeteranData = (store: Store): unknown => [
  store.findPlayer('guest', 1),
  store.loadEntries(1),
  store.getSharedValue('friends', 1),
];

it('a corrupt file is replaced by its backup, and rejected without one or if it is empty', () => {
  copyFirstSave(folder);
  const intact = fs.readFileSync(file);
  const corruptFiles: Record<string, Buffer> = {
    'a hole in the middle': Buffer.concat([
      intact.subarray(0, 50_000),
      Buffer.alloc(20_000),
      intact.subarray(70_000),
    ]),
    'no end': intact.subarray(0, 70_000),
    'another file': Buffer.from('hello '.repeat(1000)),
    'an empty file': Buffer.alloc(0),
  };
  for (const [name, bytes] of Object.entries(corruptFiles)) {
    fs.writeFileSync(file, bytes);
    expect(() => new Store(folder), name).toThrow(`${file} is corrupt`);
  }
  fs.writeFileSync(`${file}-copy`, '');
  expect(() => new Store(folder)).toThrow(`${file} is corrupt`);
  fs.writeFileSync(file, intact);
  const before = new Store(folder);
  const expected = getVeteranData(before);
  createBackup(file);
  before.close();
  for (const [name, bytes] of Object.entries(corruptFiles)) {
    fs.writeFileSync(file, bytes);
    const store = new Store(folder);
    expect(getVeteranData(store), name).toEqual(expected);
    expect(fs.readFileSync(`${file}-damaged`), name).toEqual(bytes);
    createBackup(file);
    store.close();
  }
});

it.skipIf(process.platform === 'win32')('keeps the log of a crashed server if the disk is full', () => {
  let store = new Store(folder);
  createBackup(file);
  store.createPlayer('guest', 1, 'guest', 0);
  const crashed = path.join(folder, 'crashed');
  fs.mkdirSync(crashed);
  for (const suffix of ['', '-wal'])
    fs.copyFileSync(file + suffix, path.join(crashed, `game.sqlite${suffix}`));
  store.close();
  // SQLite can't extend a pipe, and reports the same error as on a full disk.
  const index = path.join(crashed, 'game.sqlite-shm');
  execFileSync('mkfifo', [index]);
  expect(() => new Store(crashed)).toThrow('Is the disk full?');
  fs.rmSync(index);
  store = new Store(crashed);
  expect(store.hasPlayers).toBe(true);
  store.close();
});

it.each([
  { damage: 'corrupt', message: ': database disk image is malformed' },
  { damage: 'empty', message: ' is empty or was deleted' },
])(
  'notices that the file gets $damage while the game runs, and keeps the backup',
  async ({ damage, message }) => {
    copyFirstSave(folder);
    const store = new Store(folder);
    createBackup(file);
    const backup = fs.readFileSync(`${file}-copy`);
    if (damage === 'empty') fs.truncateSync(file);
    else {
      const descriptor = fs.openSync(file, 'r+');
      fs.writeSync(descriptor, Buffer.alloc(20_000), 0, 20_000, 50_000);
      fs.closeSync(descriptor);
    }
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    store.backUpInThread();
    await store.backupEnd;
    expect(store.findDamage()).toBe('corrupt');
    expect(log.mock.calls[0][0]).toContain(file + message);
    log.mockRestore();
    if (damage === 'corrupt') {
      // Without the pages in memory, it can't be saved either.
      store.db.exec('PRAGMA shrink_memory');
      fs.rmSync(file);
      store.saveDeletedData();
    }
    store.close();
    expect(fs.readFileSync(`${file}-copy`)).toEqual(backup);
  },
);

it("isn't damaged if a backup fails, the folder can't be accessed, or its disk changes the inodes of empty files", async () => {
  const store = new Store(folder);
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  fs.mkdirSync(`${file}-copy.tmp`);
  store.backUpInThread();
  await store.backupEnd;
  expect(log).toHaveBeenCalled();
  expect(store.findDamage()).toBeNull();
  const { statSync, fstatSync } = fs;
  const newInode = { ino: 999_999_999 };
  vi.spyOn(fs, 'statSync').mockImplementation((name, options) => {
    const stats = statSync(name, options)!;
    return name === file ? stats : Object.assign(stats, newInode);
  });
  vi.spyOn(fs, 'fstatSync').mockImplementation((log) => Object.assign(fstatSync(log), newInode));
  expect(store.findDamage()).toBeNull();
  vi.spyOn(fs, 'statSync').mockImplementation(() => {
    throw new Error('permission denied');
  });
  expect(store.findDamage()).toBeNull();
  vi.restoreAllMocks();
  store.close();
});

/** Script of a program that reads the database until `disconnect` is called. */
const READER_SCRIPT = `
  import { DatabaseSync } from '@photostructure/sqlite';
  const db = new DatabaseSync(process.argv[1]);
  db.exec('BEGIN; SELECT * FROM players');
  process.send('reading');
  process.on('disconnect', () => process.exit());`;

it.skipIf(process.platform === 'win32').each(['game.sqlite', 'game.sqlite-wal'])(
  'saves all data if %s was deleted while another program reads it',
  async (deletedName) => {
    const store = new Store(folder);
    const readerArgs = ['--input-type=module', '-e', READER_SCRIPT, file];
    const reader = spawn(process.execPath, readerArgs, { stdio: ['ignore', 'inherit', 'inherit', 'ipc'] });
    await once(reader, 'message');
    store.transactions.savepoint(() => store.createPlayer('guest', 1, 'guest', 0));
    const deletedFile = path.join(folder, deletedName);
    fs.rmSync(deletedFile);
    // The next program that opens the database creates an empty file instead.
    fs.appendFileSync(deletedFile, '');
    const end = once(reader, 'exit');
    if (deletedFile !== file) {
      expect(() => store.saveDeletedData()).toThrow('another program');
      reader.disconnect();
      await end;
    }
    store.saveDeletedData();
    store.close();
    const restarted = new Store(folder);
    expect(restarted.findPlayer('guest', 1)).toBeDefined();
    restarted.close();
    if (reader.connected) reader.disconnect();
    await end;
  },
);

it.skipIf(process.platform === 'win32')('keeps a backup that was restored while the game runs', () => {
  let store = new Store(folder);
  createBackup(file);
  store.createPlayer('guest', 1, 'guest', 0);
  fs.renameSync(`${file}-copy`, file);
  // SQLite would apply the log to the backup, also if the server is killed before it can save its data.
  const obstacle = `${file}-copy.tmp`;
  fs.mkdirSync(obstacle);
  expect(() => store.saveDeletedData()).toThrow(obstacle);
  expect(fs.existsSync(`${file}-wal`)).toBe(false);
  fs.rmdirSync(obstacle);
  store.saveDeletedData();
  store.close();
  store = new Store(folder);
  expect(store.hasPlayers).toBe(false);
  expect(Sqlite.withFile(`${file}-replaced`, (db) => db.all('SELECT * FROM players'))).toHaveLength(1);
  // A copy of a running server's folder has a log.
  store.createPlayer('guest', 1, 'guest', 0);
  const backup = path.join(folder, 'backup');
  fs.mkdirSync(backup);
  for (const name of ['game.sqlite', 'game.sqlite-wal'])
    fs.copyFileSync(path.join(folder, name), path.join(backup, name));
  for (const name of fs.readdirSync(backup)) fs.renameSync(path.join(backup, name), path.join(folder, name));
  store.saveDeletedData();
  store.close();
  // The second replacement keeps the game that the first one saved.
  const countPlayers = (db: Sqlite) => db.all('SELECT * FROM players').length;
  expect(['replaced', 'replaced2'].map((name) => Sqlite.withFile(`${file}-${name}`, countPlayers))).toEqual([
    1, 1,
  ]);
  store = new Store(folder);
  expect(store.hasPlayers).toBe(true);
  store.close();
});

it.skipIf(process.platform === 'win32')('restores the game if a damaged copy replaced its database', () => {
  let store = new Store(folder);
  createBackup(file);
  store.createPlayer('guest', 1, 'guest', 0);
  fs.writeFileSync(`${file}-part`, fs.readFileSync(`${file}-copy`).subarray(0, 10_000));
  fs.renameSync(`${file}-part`, file);
  store.saveDeletedData();
  store.close();
  store = new Store(folder);
  expect(store.hasPlayers).toBe(true);
  store.close();
});

it.skipIf(process.platform !== 'linux')("rejects a folder that can't be created", () => {
  expect(() => new Store('/proc/game/data')).toThrow("mkdir '/proc/game'");
});

it.skipIf(process.platform === 'win32')("keeps a link to a disk that isn't there yet", () => {
  const linkedFolder = path.join(folder, 'data');
  fs.symlinkSync(path.join(folder, 'disk'), linkedFolder);
  expect(() => new Store(linkedFolder)).toThrow('links to a missing folder');
  fs.symlinkSync(path.join(folder, 'disk', 'game.sqlite'), file);
  expect(() => new Store(folder)).toThrow(file);
  const backups = path.join(folder, 'backups');
  new Store(backups).close();
  createBackup(path.join(backups, 'game.sqlite'));
  fs.renameSync(path.join(backups, 'game.sqlite-copy'), `${file}-copy`);
  expect(() => new Store(folder)).toThrow('links to a missing file');
  expect(fs.lstatSync(file).isSymbolicLink()).toBe(true);
});

it.skipIf(process.platform === 'win32')('restores the game if the database behind a link was deleted', () => {
  const disk = path.join(folder, 'disk');
  fs.mkdirSync(disk);
  fs.symlinkSync(path.join(disk, 'game.sqlite'), file);
  let store = new Store(folder);
  store.createPlayer('guest', 1, 'guest', 0);
  fs.rmSync(disk, { recursive: true });
  store.saveDeletedData();
  store.close();
  store = new Store(folder);
  expect(store.hasPlayers).toBe(true);
  store.close();
});

it.skipIf(process.platform === 'win32')('makes a restored backup private', () => {
  new Store(folder).close();
  fs.chmodSync(file, 0o644);
  new Store(folder).close();
  expect(fs.statSync(file).mode & 0o777).toBe(0o600);
});
