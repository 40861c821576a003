import { execFileSync } from 'node:child_process';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DateUtil } from '../../src/base/dateUtil';
import { Camps, Tower } from '../../src/data/storedValues';
import { Clock } from '../clock';
import { copyFirstSave, revertSchema } from '../testing/saves';
import { MIGRATIONS, runMigrations, TABLES } from './migrations';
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
  fs.renameSync(`${file}-copy`, file);
  new Store(folder).close();
});

it('raises the levels of old camps once, even if the schema version or the whole file header is corrupt', () => {
  let store = new Store(folder);
  const uid = store.createPlayer('guest', 1, 'guest', 0);
  const camps = [{ campLevel: 30 }, { campLevel: 84, campType: 601 }, { campLevel: 120 }, { campType: 601 }];
  for (const [id, camp] of camps.entries()) store.saveEntry(uid, Camps.type, id, JSON.stringify(camp));
  store.saveEntry(uid, Tower.type, Tower.highestFloor.id, '180');
  store.saveEntry(uid, Tower.type, Tower.round.id, '5');
  for (const level of [9, 15, 16])
    store.saveGlobalValue('passes', level, { minForcePassInfo: [{ battleForce: 500 }] });
  revertSchema(store.db, 1);
  store.close();
  store = new Store(folder);
  // Records for the least power are deleted for later levels, because they are out of reach now.
  const records = [9, 15, 16].map((level) =>
    store.getGlobalValue<{ minForcePassInfo: object[] }>('levelRecords', level),
  );
  expect(records.map((record) => record!.minForcePassInfo.length)).toEqual([1, 0, 0]);
  store.close();
  const intact = fs.readFileSync(file);
  // Both versions in the file header are corrupt or lost, as in an SQL dump.
  for (const corruptFile of [intact.with(63, 0), intact.with(71, 0), intact.with(63, 0).with(71, 0)]) {
    fs.writeFileSync(file, corruptFile);
    store = new Store(folder);
    expect(store.loadEntries(uid).map(([, , value]) => JSON.parse(value))).toEqual([
      { campLevel: 30 },
      { campLevel: 156, campType: 601 },
      { campLevel: 200 },
      { campType: 601 },
      15,
      1,
    ]);
    expect(store.db.get('SELECT * FROM pragma_user_version, pragma_application_id')).toEqual({
      user_version: MIGRATIONS.length,
      application_id: MIGRATIONS.length,
    });
    store.close();
  }
  // A dump of an earlier version doesn't contain the schema version at all.
  store = new Store(folder);
  store.saveGlobalValue('accounts', 'key', '');
  store.saveGlobalValue('schema', 'version', null);
  store.db.exec('PRAGMA user_version = 0; PRAGMA application_id = 0');
  store.close();
  expect(() => new Store(folder)).toThrow('has no schema version');
});

it('a migration keeps the current pass in its month if the clock is behind', () => {
  let store = new Store(folder);
  const months = [{ start: 5, bought: [] }, { start: 9, bought: [], goesOn: true }, { start: 2 }];
  for (const [i, last] of [2, 1].entries()) {
    const uid = store.createPlayer(`guest${i}`, 1, `guest${i}`, 0);
    store.saveGlobalValue('days', uid, [...months.slice(0, last), months[2]]);
  }
  revertSchema(store.db, 4);
  store.close();
  store = new Store(folder);
  expect([1, 2].map((uid) => JSON.parse(store.findByUid(uid)!.state))).toEqual([{ passDay: 9 }, {}]);
  store.close();
});

it('a migration renames tables, columns and fields without losing data, also in a restored backup', () => {
  Sqlite.withFile(file, 'read-write', (db) => {
    runMigrations(db, 0, 5);
    const before = { id: 3, verdict: { winCamp: 2 } };
    const battle = { id: 4, began: 9, resumes: 2, verdict: { winCamp: 1 }, before };
    const profile = { battle, ended: [{ mId: 7 }], fashionId: 5 };
    db.run("INSERT INTO players VALUES (1, 'guest', 1, 'says \"gave\":', 5, 6, ?)", JSON.stringify(profile));
    db.exec(`
      INSERT INTO players VALUES (2, 'resident-0', 1, 'bot', 5, 6, 'corrupt');
      INSERT INTO cells VALUES (1, 5, 101, '{"cells":1}');
      INSERT INTO answers VALUES (1, 77, x'0102', 1);
      INSERT INTO shared VALUES ('steps', 'taken', '5'), ('zones', 'founded', '8'), ('passes', '3', '{"ended":1}'),
        ('friends', '1', '{"2":{"type":1,"since":5,"gave":1,"got":2,"took":3}}'),
        ('days', '1', '[{"start":1,"cells":[[29,1,{"a":2}]],"bought":[3]}]')`);
  });
  for (const isRestored of [false, true]) {
    if (isRestored) fs.renameSync(`${file}-copy`, file);
    const store = new Store(folder);
    const { state, ...row } = store.findPlayer('guest', 1)!;
    expect(row).toEqual({
      uid: 1,
      account: 'guest',
      zone: 1,
      nickname: 'says "gave":',
      createdAt: 5,
      lastSeenAt: 6,
    });
    expect(JSON.parse(state)).toEqual({
      battle: {
        id: 4,
        startedAt: 9,
        resumeCount: 2,
        outcome: { winCamp: 1 },
        previousBattle: { id: 3, outcome: { winCamp: 2 } },
      },
      expiredItems: [{ mId: 7 }],
      costumeId: 5,
    });
    expect(store.findPlayer('bot-0', 1)).toMatchObject({ uid: 2, state: 'corrupt' });
    expect(store.loadEntries(1)).toEqual([[5, 101, '{"cells":1}']]);
    expect([...store.cachedReply(1, 77)!]).toEqual([1, 2]);
    expect(store.db.all('SELECT * FROM shared ORDER BY collection')).toEqual([
      {
        collection: 'friends',
        id: '1',
        value: expect.stringContaining('"giftSentDay":1,"giftReceivedDay":2,"giftClaimedDay":3'),
      },
      { collection: 'levelRecords', id: '3', value: '{"ended":1}' },
      {
        collection: 'periodSnapshots',
        id: '1',
        value: '[{"lastDay":1,"values":[[29,1,{"a":2}]],"boughtTracks":[3]}]',
      },
      { collection: 'schema', id: 'version', value: String(MIGRATIONS.length) },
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

it('the recovery of corrupt files knows all tables', () => {
  const store = new Store(folder);
  const sql = "SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite_%'";
  expect(store.db.all<{ name: string }>(sql).map(({ name }) => name)).toEqual(TABLES.map(({ name }) => name));
  store.close();
});

it('errors name the file, also while rows are read', () => {
  const store = new Store(folder);
  store.db.exec('PRAGMA max_page_count = 1');
  const fill = (): void => {
    for (let i = 0; i < 1000; i++) store.createPlayer(`guest${i}`, 1, `guest${i}`, 0);
  };
  expect(fill).toThrow(`${file}: database or disk is full`);
  expect(() => [...store.db.iterate("SELECT json('{')")]).toThrow(`${file}: malformed JSON`);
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
  store.getGlobalValue('friends', 1),
];

it('a corrupt file is replaced by its backup, and rejected without one', () => {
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
  };
  for (const [name, bytes] of Object.entries(corruptFiles)) {
    fs.writeFileSync(file, bytes);
    expect(() => new Store(folder), name).toThrow(`${file} is corrupt`);
  }
  fs.writeFileSync(file, intact);
  const before = new Store(folder);
  const expected = getVeteranData(before);
  before.backUp(0);
  before.close();
  for (const [name, bytes] of Object.entries({ ...corruptFiles, 'an empty file': Buffer.alloc(0) })) {
    fs.writeFileSync(file, bytes);
    const store = new Store(folder);
    expect(getVeteranData(store), name).toEqual(expected);
    expect(fs.readFileSync(`${file}-damaged`), name).toEqual(bytes);
    store.backUp(0);
    store.close();
  }
});

it('a corrupt page only loses the changes that it contained, and no player', () => {
  const players = Array.from({ length: 60 }, (_, i) => `player${i}`);
  const ids = Array.from({ length: 50 }, (_, id) => id);
  let store = new Store(folder);
  const write = (uid: number, value: string): void => {
    for (const id of ids) store.saveEntry(uid, 1, id, id === 7 && value === '"new"' ? '' : value);
  };
  store.transactions.savepoint(() => {
    for (const name of players.slice(0, 40)) write(store.createPlayer(name, 1, name, 0), '"old"');
  });
  store.backUp(0);
  store.transactions.savepoint(() => {
    for (const name of players.slice(40)) store.createPlayer(name, 1, name, 0);
    for (const i of players.keys()) write(i + 1, '"new"');
    // Nicknames that other players had before.
    for (const suffix of ['!', ''])
      for (const i of players.keys()) store.saveState(i + 1, players[59 - i] + suffix, { day: 1 });
  });
  store.close();
  const [intact, copy] = [fs.readFileSync(file), fs.readFileSync(`${file}-copy`)];
  const countLostChanges = (bytes: Uint8Array): number => {
    fs.writeFileSync(file, bytes);
    fs.writeFileSync(`${file}-copy`, copy);
    store = new Store(folder);
    let lost = 0;
    for (const [i, name] of players.entries()) {
      expect(store.findPlayer(name, 1)).toMatchObject({ uid: i + 1, nickname: players[59 - i] });
      const storedEntries = store.loadEntries(i + 1);
      lost += storedEntries.filter(([, id, value]) => value === '"old"' || id === 7).length;
      lost += ids.length - 1 - storedEntries.filter(([, id]) => id !== 7).length;
    }
    store.createPlayer('late', 1, 'late', 0);
    store.close();
    return lost;
  };
  const lostChanges: number[] = [];
  for (let start = 4096; start < intact.length; start += 4096)
    lostChanges.push(countLostChanges(Buffer.from(intact).fill(0, start, start + 4096)));
  // Only the loss of the root page loses all changes.
  expect(lostChanges.filter((lost) => lost > 300)).toHaveLength(1);
  expect(lostChanges.filter((lost) => lost > 0).length).toBeGreaterThan(5);
  // Two pages that are far apart.
  const pages = lostChanges.flatMap((lost, i) => (lost > 0 && lost <= 300 ? [i + 1] : []));
  const twoHoles = Buffer.from(intact);
  for (const page of [pages[0], pages.at(-1)!]) twoHoles.fill(0, page * 4096, (page + 1) * 4096);
  expect(countLostChanges(twoHoles)).toBeLessThan(700);
  // The end of the file is missing.
  expect(countLostChanges(intact.subarray(0, -2 * 4096))).toBeLessThan(600);
  // A column has another name.
  expect(countLostChanges(intact.with(intact.indexOf('lastSeenAt REAL'), 'x'.charCodeAt(0)))).toBe(0);
});

it('a corrupt byte in the header, or a truncated last page, loses nothing', () => {
  copyFirstSave(folder);
  const before = new Store(folder);
  const expected = getVeteranData(before);
  before.backUp(0);
  before.close();
  const [intact, copy] = [fs.readFileSync(file), fs.readFileSync(`${file}-copy`)];
  // Bytes of the SQLite header: signature, page size, file format, schema format, text encoding and both versions.
  const corruptFiles = [0, 17, 18, 19, 47, 59, 60, 63, 71].map((offset) =>
    intact.with(offset, intact[offset] ^ 4),
  );
  for (const bytes of [...corruptFiles, intact.subarray(0, -1000)]) {
    fs.writeFileSync(file, bytes);
    fs.writeFileSync(`${file}-copy`, copy);
    const store = new Store(folder);
    expect(getVeteranData(store)).toEqual(expected);
    store.saveGlobalValue('test', 1, 1);
    store.close();
  }
});

it("a corrupt character in a name doesn't lock out the player", () => {
  const [account, nickname] = ['guest-5a3f09', '暖阳下的小狐狸'];
  let store = new Store(folder);
  const uid = store.createPlayer(account, 1, nickname, 0);
  store.createPlayer('other', 1, 'renamed', 0);
  store.backUp(0);
  store.saveState(2, 'paid for', {});
  store.close();
  const [intact, copy] = [fs.readFileSync(file), fs.readFileSync(`${file}-copy`)];
  let occurrences = 0;
  for (const name of [account, nickname])
    for (let offset = intact.indexOf(name); offset >= 0; offset = intact.indexOf(name, offset + 1)) {
      occurrences++;
      fs.writeFileSync(file, intact.with(offset + 7, intact[offset + 7] ^ 1));
      fs.writeFileSync(`${file}-copy`, copy);
      store = new Store(folder);
      store.backUp(1);
      expect(store.findPlayer(account, 1)).toMatchObject({ uid, nickname });
      expect(store.findByName('paid for')?.uid).toBe(2);
      expect(fs.readFileSync(`${file}-copy-before`)).toEqual(copy);
      store.close();
    }
  expect(occurrences).toBe(4);
});

it('a backup that is copied over the file after a crash is used without the old log', () => {
  copyFirstSave(folder);
  let store = new Store(folder);
  const expected = getVeteranData(store);
  store.backUp(0);
  store.close();
  const backup = fs.readFileSync(`${file}-copy`);
  // Use new paths, which this process hasn't opened before.
  const [running, ...crashedFiles] = ['running', 'crashed', 'corrupt'].map((name) => {
    fs.mkdirSync(path.join(folder, name));
    return path.join(folder, name, 'game.sqlite');
  });
  // The game had continued from that backup, so its log would match the file.
  fs.writeFileSync(running, backup);
  store = new Store(path.dirname(running));
  for (let i = 0; i < 50; i++) store.createPlayer(`later${i}`, 1, `later${i}`, 0);
  store.saveEntry(1, 5, 1, '{}');
  for (const crashed of crashedFiles) fs.copyFileSync(`${running}-wal`, `${crashed}-wal`);
  store.close();
  for (const [i, crashed] of crashedFiles.entries()) {
    fs.writeFileSync(`${crashed}-copy`, backup);
    fs.writeFileSync(crashed, i === 0 ? backup : Buffer.from(backup).fill(0, 50_000, 70_000));
    store = new Store(path.dirname(crashed));
    expect(getVeteranData(store)).toEqual(expected);
    expect(fs.existsSync(`${crashed}-damaged-wal`)).toBe(true);
    store.close();
  }
});

it.skipIf(process.platform === 'win32')('keeps the log of a crashed server if the disk is full', () => {
  let store = new Store(folder);
  store.backUp(0);
  store.createPlayer('guest', 1, 'guest', 0);
  const crashed = path.join(folder, 'crashed');
  fs.mkdirSync(crashed);
  for (const suffix of ['', '-wal'])
    fs.copyFileSync(file + suffix, path.join(crashed, `game.sqlite${suffix}`));
  store.close();
  // SQLite can't extend a pipe, and reports the same error as on a full disk.
  const index = path.join(crashed, 'game.sqlite-shm');
  execFileSync('mkfifo', [index]);
  expect(() => new Store(crashed)).toThrow('disk I/O error');
  fs.rmSync(index);
  store = new Store(crashed);
  expect(store.hasPlayers).toBe(true);
  store.close();
});

it('a corrupt backup is replaced, and leaves an intact file alone', () => {
  copyFirstSave(folder);
  const store = new Store(folder);
  fs.writeFileSync(`${file}-copy`, 'hello '.repeat(1000));
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  store.backUp(0);
  log.mockRestore();
  store.close();
  expect(fs.existsSync(`${file}-damaged`)).toBe(false);
  expect(fs.readFileSync(`${file}-copy`, 'latin1')).toContain('SQLite format');
});

it('a few lost bytes are restored from the backup', () => {
  copyFirstSave(folder);
  const before = new Store(folder);
  const expected = getVeteranData(before);
  before.backUp(0);
  before.close();
  const bytes = fs.readFileSync(file, 'latin1');
  const corruptText = bytes.replace(/"(heroStar|headPortrait|since)"/g, (word) => '\0'.repeat(word.length));
  fs.writeFileSync(file, corruptText, 'latin1');
  // While the disk is full, the repair and the backup are postponed.
  const full = vi.spyOn(fs, 'copyFileSync').mockImplementation(() => {
    throw Object.assign(new Error('no space left on device'), { syscall: 'copyfile' });
  });
  let store = new Store(folder);
  store.backUp(0);
  store.close();
  full.mockRestore();
  store = new Store(folder);
  expect(getVeteranData(store)).toEqual(expected);
  store.close();
  // Without a backup, corrupt values stay, but don't affect other players.
  fs.writeFileSync(file, corruptText, 'latin1');
  fs.rmSync(`${file}-copy`);
  store = new Store(folder);
  expect(() => getVeteranData(store)).toThrow(SyntaxError);
  store.close();
});

it('a value that became corrupt before an update is restored from the backup, and migrated', () => {
  const texts = ['{"campLevel":84}', '{"campLevel":50}', '35'];
  const damage = (text: string): string => text.replace(/\d/, 'x');
  const write = (store: Store, values: string[]): void => {
    for (const [i, [type, id]] of [
      [29, 1],
      [29, 2],
      [38, 2],
    ].entries())
      store.saveEntry(1, type, id, values[i]);
  };
  const read = (store: Store): string[] => store.loadEntries(1).map(([, , value]) => value);
  let store = new Store(folder);
  store.createPlayer('guest', 1, 'guest', 0);
  write(store, texts);
  revertSchema(store.db, 1);
  store.db.createBackup();
  store.close();
  const [old, copy] = [file, `${file}-copy`].map((each) => fs.readFileSync(each));
  store = new Store(folder);
  const migrated = read(store);
  expect(migrated).toEqual(['{"campLevel":156}', '{"campLevel":60}', '6']);
  // On the day of the update, the backup still has the old schema.
  write(store, migrated.map(damage));
  store.backUp(DateUtil.getLocalDayStartTime(Clock.now()));
  expect(read(store)).toEqual(migrated);
  store.close();
  for (const hasCopy of [true, false])
    for (const i of texts.keys()) {
      fs.writeFileSync(file, old);
      fs.rmSync(`${file}-copy`, { force: true });
      const before = new Sqlite(file);
      before.run('UPDATE cells SET value = ? WHERE value = ?', damage(texts[i]), texts[i]);
      before.close();
      if (hasCopy) fs.writeFileSync(`${file}-copy`, copy);
      store = new Store(folder);
      expect(read(store)[i]).toBe(hasCopy ? migrated[i] : damage(texts[i]));
      store.close();
    }
});

it.skipIf(process.platform === 'win32')('makes a restored backup private', () => {
  new Store(folder).close();
  fs.chmodSync(file, 0o644);
  new Store(folder).close();
  expect(fs.statSync(file).mode & 0o777).toBe(0o600);
});

it('finds all players in an incomplete copy whose index is out of date', () => {
  copyFirstSave(folder);
  new Store(folder).close();
  const oldFile = fs.readFileSync(file);
  let store = new Store(folder);
  const { rootpage } = store.db.get<{ rootpage: number }>(
    "SELECT rootpage FROM sqlite_schema WHERE name = 'sqlite_autoindex_players_2'",
  )!;
  const uid = store.createPlayer('late', 1, 'late', 0);
  store.close();
  const intact = fs.readFileSync(file);
  oldFile.copy(intact, (rootpage - 1) * 4096, (rootpage - 1) * 4096, rootpage * 4096);
  fs.writeFileSync(file, intact);
  store = new Store(folder);
  expect(store.findPlayer('late', 1)?.uid).toBe(uid);
  store.close();
});
