// Clients that don't read, send too much or disappear are disconnected, and others aren't affected.

import { EventEmitter } from 'node:events';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { WebSocket } from 'ws';
import { FrameKind, readFrame, writeFrame } from '../../src/base/socketFrames';
import { type BinaryHandler, GameServer } from '../game';
import { setQuiet } from '../log';
import { Store } from '../player/store';
import { Connection } from './connection';

const LONG_REPLY_BYTES = 60_000;
const MB = 1 << 20;
const servedPlayers: string[] = [];
const binaryHandlers: Record<string, BinaryHandler> = {
  short: ({ player }, _reader, reply) => {
    servedPlayers.push(player.nickname);
    reply.writeInt(0);
  },
  long: (_context, _reader, reply) => void reply.writeBytes(new Uint8Array(LONG_REPLY_BYTES)),
  slow: ({ player }, _reader, reply) => {
    servedPlayers.push(player.nickname);
    const end = performance.now() + 6;
    while (performance.now() < end);
    reply.writeInt(0);
  },
};

/** A socket without a network. Like a real one, it buffers messages while it is paused. */
class FakeSocket extends EventEmitter {
  readonly OPEN = 1;
  readyState = 1;
  bufferedAmount = 0;
  isPaused = false;
  pings = 0;
  readonly answers: number[] = [];
  private readonly _pausedMessages: Uint8Array[] = [];
  constructor(public isReading = true) {
    super();
  }
  send(data: Uint8Array): void {
    if (this.isReading) this.answers.push(readFrame(data).seq);
    else this.bufferedAmount += data.length;
  }
  ping(): void {
    this.pings++;
    if (this.isReading) this.emit('pong');
  }
  pause(): void {
    this.isPaused = true;
  }
  resume(): void {
    this.isPaused = false;
    for (const data of this._pausedMessages.splice(0)) this.receive(data);
  }
  terminate(): void {
    this.readyState = 3;
    this.emit('close');
  }
  receive(data: Uint8Array): void {
    if (this.isPaused) this._pausedMessages.push(data);
    else if (this.readyState === this.OPEN) this.emit('message', Buffer.from(data), true);
  }
  ask(id: string, count = 1, size = 0): void {
    for (let seq = 0; seq < count; seq++)
      this.receive(
        writeFrame({ kind: FrameKind.MESSAGE, channel: 0, seq, key: 0, id, body: new Uint8Array(size) }),
      );
  }
}

let folder: string;
let store: Store;
let game: GameServer;
beforeEach(() => {
  setQuiet(true);
  servedPlayers.length = 0;
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'clients-'));
  store = new Store(folder);
  game = new GameServer(store, { port: 0, dataDir: folder, isDeveloperMode: false }, { binaryHandlers });
});
afterEach(() => {
  vi.useRealTimers();
  store.close();
  fs.rmSync(folder, { recursive: true });
  setQuiet(false);
});
function join(name: string, socket = new FakeSocket()): FakeSocket {
  new Connection(socket as unknown as WebSocket, game, {} as never, '').bind(
    store.createPlayer(name, 1, name, 0),
  );
  return socket;
}

it("disconnects clients that don't read their messages, before the send buffer fills the memory", async () => {
  const silentClient = join('silent', new FakeSocket(false));
  const other = join('other');
  silentClient.ask('long', 90);
  other.ask('long', 90);
  // On a busy machine, either of them can be served first.
  await expect.poll(() => [silentClient.readyState, other.answers.length]).toEqual([3, 90]);
  expect(other.readyState).toBe(1);
  expect(silentClient.bufferedAmount).toBeGreaterThan(4 * MB);
  expect(silentClient.bufferedAmount).toBeLessThan(4 * MB + 2 * LONG_REPLY_BYTES);
});

it('pauses clients that send too fast, and replies to all requests in order', async () => {
  const fastClient = join('fast');
  fastClient.ask('short', 250);
  expect(fastClient.isPaused).toBe(true);
  await expect.poll(() => fastClient.answers.length).toBe(250);
  expect(fastClient.answers).toEqual(Array.from({ length: 250 }, (_, seq) => seq));
  expect(fastClient.isPaused).toBe(false);
});

it("requests of one client don't wait until all requests of another one are handled", async () => {
  join('greedy').ask('slow', 40);
  await expect.poll(() => servedPlayers.length).toBeGreaterThan(3);
  const before = servedPlayers.length;
  join('modest').ask('short');
  await expect.poll(() => servedPlayers.length).toBe(41);
  expect(servedPlayers.indexOf('modest')).toBeLessThan(before + 3);
});

it('disconnects clients without a heartbeat after 40 s', () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const deadClient = join('dead', new FakeSocket(false));
  const activeClient = join('active');
  vi.advanceTimersByTime(39_000);
  expect([deadClient.pings, deadClient.readyState, activeClient.readyState]).toEqual([3, 1, 1]);
  vi.advanceTimersByTime(100_000);
  expect([deadClient.pings, deadClient.readyState, activeClient.readyState]).toEqual([3, 3, 1]);
});

it('limits the frame size before the login', async () => {
  const sizes = [60_000, 70_000].map((size) => {
    const socket = new FakeSocket();
    new Connection(socket as unknown as WebSocket, game, {} as never, '');
    socket.ask('short', 1, size);
    return socket;
  });
  await expect.poll(() => sizes.map(({ readyState }) => readyState)).toEqual([1, 3]);
  expect(servedPlayers).toEqual([]);
});
