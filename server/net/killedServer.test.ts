import { type ChildProcess, fork } from 'node:child_process';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { NetEvent, NetManager } from '../../src/framework/net/netManager';
import { OutMessage } from '../../src/framework/net/outMessage';
import { Store } from '../player/store';

const KILLS = 6;
const COUNTS_TYPE = 999;
const SERVER = path.join(import.meta.dirname, '../testing/countingServer.ts');

let folder: string;
let child: ChildProcess;
beforeEach(() => {
  vi.stubGlobal('WebSocket', WebSocket);
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kills-'));
});
afterEach(() => {
  child.kill('SIGKILL');
  vi.unstubAllGlobals();
  fs.rmSync(folder, { recursive: true });
});

async function start(): Promise<string> {
  child = fork(SERVER, [folder], { execArgv: ['--import', 'tsx'] });
  const port = await new Promise((resolve) => child.once('message', resolve));
  return `ws://localhost:${port}`;
}

async function kill(): Promise<void> {
  const exited = new Promise((resolve) => child.once('exit', resolve));
  child.kill('SIGKILL');
  await exited;
}

it('a killed server loses no confirmed request, and executes none twice', async () => {
  const net = new NetManager();
  net.on(NetEvent.CONNECTED, () => {
    net.resetSeqNumber();
    net.markLogin();
    net.notifyReconnect(() => {});
  });
  const sent: number[] = [];
  const answered: number[] = [];
  const sendTimer = setInterval(() => {
    const message = OutMessage.fromPool().formatForLogicMessage('add');
    message.writeInt(sent.length);
    sent.push(sent.length);
    net.send(message, (reply) => answered.push(reply.readInt()));
  }, 5);

  for (let round = 0; round < KILLS; round++) {
    net.connectToServer(await start());
    const before = answered.length;
    await expect.poll(() => answered.length).toBeGreaterThan(before + 20);
    await new Promise((resolve) => setTimeout(resolve, Math.random() * 20));
    await kill();
    const store = new Store(folder);
    const storedCounts = new Map(store.loadEntries(1).map(([, number, times]) => [number, times]));
    store.close();
    expect(answered.filter((number) => storedCounts.get(number) !== '1')).toEqual([]);
  }
  clearInterval(sendTimer);
  net.connectToServer(await start());
  await expect.poll(() => answered.length).toBe(sent.length);
  net.dispose();
  net.close();
  await kill();

  const store = new Store(folder);
  const counts = store.loadEntries(1).filter(([type]) => type === COUNTS_TYPE);
  store.close();
  expect(counts.map(([, number, times]) => [number, times])).toEqual(sent.map((number) => [number, '1']));
});
