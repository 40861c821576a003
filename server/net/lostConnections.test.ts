import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { expect, it, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { setErrorSink } from '../../src/base/report';
import { defineStoredValues, valuePerId } from '../../src/data/defineStoredValues';
import { NetEvent, NetManager } from '../../src/framework/net/netManager';
import { OutMessage } from '../../src/framework/net/outMessage';
import { GameServer } from '../game';
import { Store } from '../player/store';
import { Connection } from './connection';
import type { RequestContext } from './requestContext';

const REQUESTS = 150;
const Counts = defineStoredValues(999, { at: valuePerId(() => 0) });

it('each request is executed and answered once, however often the connection is lost', async () => {
  vi.stubGlobal('WebSocket', WebSocket);
  vi.spyOn(console, 'log').mockImplementation(() => {});
  setErrorSink((title, error) => {
    throw new Error(`${title} ${error}`);
  });
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'cuts-'));
  const store = new Store(folder);
  const uid = store.createPlayer('guest', 1, 'guest', 0);
  const executed: number[] = [];
  const binaryHandlers = {
    add: (
      context: RequestContext,
      reader: { readInt(): number },
      reply: { writeInt(value: number): unknown },
    ) => {
      const number = reader.readInt();
      executed.push(number);
      context.player.set(Counts.at(number), 1);
      reply.writeInt(number);
    },
  };
  const game = new GameServer(store, { port: 0, dataDir: folder, isDeveloperMode: true }, { binaryHandlers });
  const server = new WebSocketServer({ port: 0 });
  let cuts = 0;
  server.on('connection', (socket) => {
    new Connection(socket, game, {} as never, '').bind(uid);
    // Called before the request, between request and reply, and after the reply.
    const cutRandomly = (): void => {
      if (Math.random() > 0.08) return;
      cuts++;
      socket.terminate();
    };
    socket.on('message', cutRandomly);
    const send = socket.send.bind(socket) as (data: Buffer) => void;
    socket.send = ((data: Buffer) => {
      cutRandomly();
      if (socket.readyState === WebSocket.OPEN) send(data);
      cutRandomly();
    }) as typeof socket.send;
  });

  const net = new NetManager();
  const connect = (): void =>
    net.connectToServer(`ws://localhost:${(server.address() as { port: number }).port}`);
  net.on(NetEvent.CONNECTED, () => {
    net.resetSeqNumber();
    net.markLogin();
    net.notifyReconnect(() => {});
  });
  net.on(NetEvent.DISCONNECTED, () => setTimeout(connect, 2));
  connect();
  const answers: number[] = [];
  for (let i = 0; i < REQUESTS; i++) {
    const message = OutMessage.fromPool().formatForLogicMessage('add');
    message.writeInt(i);
    net.send(message, (reply) => answers.push(reply.readInt()));
    await new Promise((resolve) => setTimeout(resolve, Math.random() * 3));
  }
  await expect.poll(() => answers.length).toBeGreaterThanOrEqual(REQUESTS);

  const expected = Array.from({ length: REQUESTS }, (_, i) => i);
  expect(cuts).toBeGreaterThan(5);
  expect([...executed].sort((a, b) => a - b)).toEqual(expected);
  expect([...answers].sort((a, b) => a - b)).toEqual(expected);

  // The connection may have been lost after the last reply.
  await expect.poll(() => net.connected).toBe(true);
  net.dispose();
  net.close();
  server.close();
  await expect.poll(() => game.isOnline(uid)).toBe(false);
  store.close();
  fs.rmSync(folder, { recursive: true });
  setErrorSink(null);
  vi.unstubAllGlobals();
});
