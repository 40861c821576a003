import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { ByteReader, ByteWriter } from '../../src/base/bytes';
import { Channel, FrameKind, readFrame, writeFrame } from '../../src/base/socketFrames';
import { ProtoCfgParser } from '../../src/protocol/codec/protoCfgParser';
import { schema } from '../../src/protocol/messages';
import { protocol } from '../net/requestHandler';
import { Store } from '../player/store';

const KILLS = 6;
/** Limit of pending requests. The server stores more replies than that. */
const MAX_PENDING = 60;
const GOODS = 201;
const PRICE = 50;
const GOLD = 10_000;
const DIAMONDS = 100_000_000;
/** Script that reads and copies the database without a pause, like a backup program. Ends with the test, even a killed one. */
const READER_SCRIPT = `
  const fs = require('node:fs');
  const { DatabaseSync } = require('@photostructure/sqlite');
  const [file, copy] = process.argv.slice(1);
  const testPid = process.ppid;
  for (let copies = 1; process.ppid === testPid; copies++) {
    const db = new DatabaseSync(file, { timeout: 5000 });
    db.prepare('SELECT COUNT(*) FROM playerValues').get();
    fs.rmSync(copy + '.tmp', { force: true });
    db.prepare('VACUUM INTO ?').run(copy + '.tmp');
    db.close();
    fs.renameSync(copy + '.tmp', copy);
    process.send(copies);
  }`;

/** Errors in callbacks must not stop the server. */
const FAILING_PLATFORM = `
  export const accountOf = async () => null;
  export const paidOrder = accountOf;
  setTimeout(() => { throw new Error('uncaught'); });`;

let folder: string;
let copies: string;
let child: ChildProcess;
let reader: ChildProcess | undefined;
let errorOutput: string;
let socket: WebSocket;
let account: object;
let replyHandlers = new Map<number, (body: Uint8Array) => void>();

beforeAll(() => {
  ProtoCfgParser.instance.buildFromString(JSON.stringify(schema));
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kills-'));
  copies = path.join(folder, 'copies');
  fs.mkdirSync(copies);
  fs.writeFileSync(path.join(folder, 'platform.mjs'), FAILING_PLATFORM);
});
afterAll(() => {
  child.kill('SIGKILL');
  reader?.kill('SIGKILL');
  fs.rmSync(folder, { recursive: true });
});

let seq = 0;
function send(kind: number, id: string, body: Uint8Array, key = 0): Promise<Uint8Array> {
  seq++;
  socket.send(writeFrame({ kind, channel: Channel.LOGIC, seq, key, id, body }));
  return new Promise((resolve) => replyHandlers.set(seq, resolve));
}
async function ask(name: keyof typeof protocol, request: object, key = 0): Promise<number> {
  const { id } = protocol[name];
  const body = new ByteWriter();
  ProtoCfgParser.instance.write(id, body, request);
  return new ByteReader(await send(FrameKind.MESSAGE, id, body.toBytes(), key)).readInt();
}

/** Starts the real server and logs in. */
async function start(): Promise<void> {
  const platform = path.join(folder, 'platform.mjs');
  const env = { ...process.env, PORT: '0', DATA_DIR: folder, DEVELOPER: '1', GAME_PLATFORM: platform };
  const files = ['tsx', './tests/startClock.ts'].flatMap((file) => ['--import', file]);
  child = spawn(process.execPath, [...files, 'server/main.ts'], {
    env,
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  errorOutput = '';
  child.stderr!.on('data', (text) => {
    errorOutput += text;
  });
  const address = await new Promise<string>((resolve, reject) => {
    child.stdout!.once('data', (text) => resolve(String(text).trim()));
    child.once('exit', () => reject(new Error(`The server does not start: ${errorOutput}`)));
  });
  account ??= await (await fetch(`${address}host/guest`, { method: 'POST', body: '{}' })).json();
  replyHandlers = new Map();
  socket = new WebSocket(`${address.replace('http', 'ws')}websocket`);
  socket.on('error', () => {});
  socket.on('message', (data: Buffer) => {
    const frame = readFrame(data);
    replyHandlers.get(frame.seq)?.(frame.body);
  });
  await new Promise((resolve) => socket.once('open', resolve));
  // Ask the server, because a build may have replaced the page since its start.
  const versionReply = await fetch(`${address}api/user/version.do`, {
    method: 'POST',
    body: '{"version":""}',
  });
  const { version } = (await versionReply.json()) as { version: string };
  const login = JSON.stringify({ ...account, subZoneId: 1, nickname: 'buyer', version });
  await send(FrameKind.HTTP, 'user/login.do', new TextEncoder().encode(login));
}
async function kill(target = child): Promise<void> {
  const exited = new Promise((resolve) => target.once('exit', resolve));
  target.kill('SIGKILL');
  await exited;
}

/** Returns the number of purchases, and checks that all their changes are consistent. */
function countPurchases(dataDir = folder): number {
  const store = new Store(dataDir);
  const values = new Map(store.loadEntries(1).map(([type, id, value]) => [`${type}:${id}`, value]));
  const readValue = (type: number, id: number) => JSON.parse(values.get(`${type}:${id}`) ?? '0');
  const { buyNum } = readValue(28, 2).shopItemBuyInfoMap[GOODS] ?? { buyNum: 0 };
  const paid = (DIAMONDS - readValue(1, 2)) / PRICE;
  const got = (readValue(1, 1) - GOLD) / GOLD;
  const counted = readValue(14, 20);
  store.close();
  expect([paid, got, counted]).toEqual([buyNum, buyNum, buyNum]);
  return buyNum;
}

it('purchases are atomic, even if the server is killed while other programs read its file', async () => {
  await start();
  expect(() => new Store(folder)).toThrow(/^The game is already running: http/);
  await ask('CheatOp', { cheatType: 2, param: ['10'] });
  await ask('CheatOp', { cheatType: 1, param: [`1:2:${DIAMONDS - 300}#1:1:${GOLD - 2000}`] });

  let finishedReads = 0;
  reader = spawn(
    process.execPath,
    ['-e', READER_SCRIPT, path.join(folder, 'game.sqlite'), path.join(copies, 'game.sqlite')],
    { stdio: ['ignore', 'inherit', 'inherit', 'ipc'] },
  ).on('message', (count: number) => {
    finishedReads = count;
  });

  const pending = new Set<number>();
  let sent = 0;
  const buy = async (key: number): Promise<void> => {
    const result = await ask('ShopBuy', { shopItemId: GOODS, buyNum: 1 }, key);
    expect(result).toBe(0);
    pending.delete(key);
  };
  for (let kills = 0; kills < KILLS; kills++) {
    // Retry unanswered requests first.
    for (const key of pending) void buy(key);
    // Continue for a moment after another read is finished, because it may affect later requests.
    const readsBefore = finishedReads + 1;
    let killTime = Number.POSITIVE_INFINITY;
    while (Date.now() < killTime) {
      const isReadFinished = finishedReads > readsBefore || reader.exitCode !== null;
      if (isReadFinished) killTime = Math.min(killTime, Date.now() + 30 + Math.random() * 100);
      while (pending.size < MAX_PENDING) {
        pending.add(++sent);
        void buy(sent);
      }
      await new Promise((resolve) => setTimeout(resolve, 2));
    }
    await kill();
    const sold = countPurchases();
    expect(sold).toBeGreaterThanOrEqual(sent - pending.size);
    expect(sold).toBeLessThanOrEqual(sent);
    await start();
  }
  await Promise.all([...pending].map(buy));
  await kill();
  expect(countPurchases()).toBe(sent);
  expect(reader.exitCode).toBeNull();
  await kill(reader);
  expect(finishedReads).toBeGreaterThan(KILLS);
  expect(countPurchases(copies)).toBeLessThanOrEqual(sent);
});

it.skipIf(process.platform === 'win32')(
  'goes on selling until deleted save data are saved again',
  async () => {
    const soldBefore = countPurchases();
    await start();
    // The server can't create its folder again where a file is.
    fs.rmSync(folder, { recursive: true });
    fs.writeFileSync(folder, '');
    await expect.poll(() => errorOutput).toContain("server can't stop yet");
    expect(await ask('ShopBuy', { shopItemId: GOODS, buyNum: 1 })).toBe(0);
    fs.rmSync(folder);
    const exited = once(child, 'exit');
    child.kill();
    await exited;
    expect(countPurchases()).toBe(soldBefore + 1);
  },
);
