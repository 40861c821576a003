import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { ByteReader } from '../src/base/bytes';
import { DAY_MS } from '../src/base/dateUtil';
import { FrameKind, readFrame, writeFrame } from '../src/base/socketFrames';
import { defineStoredValues, valuePerId } from '../src/data/defineStoredValues';
import { ProtoCfgParser } from '../src/protocol/codec/protoCfgParser';
import { schema } from '../src/protocol/messages';
import { Clock } from './clock';
import { type BinaryHandler, GameServer } from './game';
import { setQuiet } from './log';
import { Connection } from './net/connection';
import { Store } from './player/store';

const Counts = defineStoredValues(999, { at: valuePerId(() => 0) });
const Texts = defineStoredValues(998, { at: valuePerId(() => '') });
const COLLECTION = 'test';

/** Each request increases stored counters, and all except the last one fail at a different stage. */
const add: BinaryHandler = ({ player, server }, _reader, reply) => {
  player.set(Counts.at(1), player.get(Counts.at(1)) + 1);
  player.state.level = player.get(Counts.at(1));
  server.store.saveSharedValue(COLLECTION, 1, player.get(Counts.at(1)));
  reply.writeInt(0).writeInt(player.get(Counts.at(1)));
};
const fail = (): never => {
  throw new Error('no');
};
const binaryHandlers: Record<string, BinaryHandler> = {
  atOnce: fail,
  afterChanges: (...args) => {
    add(...args);
    fail();
  },
  inTheAnswer: (...args) => {
    add(...args);
    args[2].writeUTF('0'.repeat(70_000));
  },
  inThePush: (...args) => {
    add(...args);
    args[0].player.set(Texts.at(1), '0'.repeat(70_000));
  },
  withInfinity: ({ player }) => player.set(Counts.at(1), Number.POSITIVE_INFINITY),
  withNewPlayers: (...args) => {
    const { server } = args[0];
    server.player(server.store.createPlayer('phantom', 1, 'phantom', 0))!.set(Counts.at(1), 1);
    fail();
  },
  add,
};

let folder: string;
let store: Store;
let game: GameServer;
let uid: number;
let server: WebSocketServer;
let socket: WebSocket;
beforeEach(async () => {
  setQuiet(true);
  ProtoCfgParser.instance.buildFromString(JSON.stringify(schema));
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'turns-'));
  store = new Store(folder);
  uid = store.createPlayer('guest', 1, 'guest', 0);
  game = new GameServer(store, { port: 0, dataDir: folder, isDeveloperMode: false }, { binaryHandlers });
  server = new WebSocketServer({ port: 0 });
  server.on('connection', (clientSocket) => new Connection(clientSocket, game, {} as never, '').bind(uid));
  await connect();
});
afterEach(async () => {
  socket.terminate();
  server.close();
  await expect.poll(() => game.isOnline(uid)).toBe(false);
  store.close();
  fs.rmSync(folder, { recursive: true });
  setQuiet(false);
});

async function connect(): Promise<void> {
  socket = new WebSocket(`ws://localhost:${(server.address() as { port: number }).port}`);
  await new Promise((resolve) => socket.once('open', resolve));
}
function ask(id: string, key: number): Promise<ByteReader> {
  socket.send(writeFrame({ kind: FrameKind.MESSAGE, channel: 0, seq: key, key, id, body: new Uint8Array() }));
  return new Promise((resolve, reject) => {
    socket.on('message', (data: Buffer) => {
      const { seq, body } = readFrame(data);
      if (seq === key) resolve(new ByteReader(body));
    });
    socket.once('close', reject);
  });
}
const state = (): unknown[] =>
  structuredClone([
    game.player(uid)!.serializeValues(),
    game.player(uid)!.state,
    store.getSharedValue(COLLECTION, 1),
  ]);
const stored = (): unknown[] => {
  const player = new GameServer(store, game.settings, {}).player(uid)!;
  return [player.serializeValues(), player.state, store.getSharedValue(COLLECTION, 1)];
};

it('failed requests are rolled back, and the next request succeeds', async () => {
  let key = 0;
  for (const name of Object.keys(binaryHandlers)) {
    const before = state();
    const result = (await ask(name, ++key)).readInt();
    if (name !== 'add') {
      expect(result, name).toBeLessThan(0);
      expect(state(), name).toEqual(before);
    }
    expect(stored(), name).toEqual(state());
  }
  expect(state()[2]).toBe(1);
  // The ID of the rolled-back player is reused, but not its data.
  expect(game.player(store.createPlayer('rabbit', 1, 'rabbit', 0))!.nickname).toBe('rabbit');
});

it('a failed commit gets no reply, and its changes are applied once after a retry', async () => {
  await ask('add', 1);
  const { exec } = store.db;
  vi.spyOn(store.db, 'exec').mockImplementation((sql) => {
    if (sql === 'COMMIT') {
      vi.restoreAllMocks();
      // Requests that directly follow are dropped, because they would overtake the retry.
      ask('add', 3).catch(() => {});
      fail();
    }
    exec.call(store.db, sql);
  });
  await expect(ask('add', 2)).rejects.toBeDefined();
  await connect();
  expect(stored()).toEqual(state());
  const answers = [await ask('add', 2), await ask('add', 2)].map((reader) => [
    reader.readInt(),
    reader.readInt(),
  ]);
  expect(answers).toEqual([
    [0, 2],
    [0, 2],
  ]);
});

it('retries get the stored reply even days later, also if the clock was changed', async () => {
  await ask('add', 1);
  for (const days of [3, 400, -800]) {
    Clock.move(days * DAY_MS);
    await ask('add', 1000 + days);
    const retry = await ask('add', 1);
    expect([retry.readInt(), retry.readInt()]).toEqual([0, 1]);
  }
  Clock.move(397 * DAY_MS);
});

it('checkpoints keep the write-ahead log small', () => {
  for (let i = 0; i < 200; i++) {
    store.transactions.savepoint(() => store.saveEntry(uid, 1, i % 2, String(i).repeat(20_000)));
    store.findByUid(uid);
    store.transactions.commit();
  }
  expect(fs.statSync(path.join(folder, 'game.sqlite-wal')).size).toBeLessThan(6 << 20);
});
