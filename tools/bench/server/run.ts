// Latency of the server with many players. The baseline is an echo server and a database commit.

import { spawn } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { WebSocket } from 'ws';
import { Sqlite } from '../../../server/player/sqlite';
import { Store } from '../../../server/player/store';
import { readSettings } from '../../../server/settings';
import { copyFirstSave } from '../../../server/testing/saves';
import { ByteWriter } from '../../../src/base/bytes';
import { Channel, FrameKind, readFrame, writeFrame } from '../../../src/base/socketFrames';
import { genericProtocol } from '../../../src/protocol/messages';
import { type BenchmarkResult, formatMs } from '../result';

const PLAYER_COUNT = 200;
/** Time over which the logins are spread. */
const RAMP_UP_MS = 5000;
const MEASURED_SECONDS = 10;
/** Maximum latency, relative to the echo server and a database commit. */
const MAX_RATIO = 10;
/** Setting that the players change. Which one doesn't matter. */
const SETTING_ID = 1;
const encoder = new TextEncoder();

/** Runs a server that prints its URL, and stops it after `callback`. */
async function withServer<T>(
  file: string,
  env: NodeJS.ProcessEnv,
  callback: (baseUrl: string) => Promise<T>,
): Promise<T> {
  const child = spawn(process.execPath, ['--import', 'tsx', file], {
    env: { ...process.env, ...env },
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  const exitPromise = once(child, 'exit');
  try {
    const [output] = await once(child.stdout, 'data');
    return await callback(String(output).trim());
  } finally {
    child.kill('SIGKILL');
    await exitPromise;
  }
}

const sleep = (time: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, time));

/** Sends frames and returns the response time in ms. */
class Client {
  private _seq = 0;
  private readonly _pendingCallbacks = new Map<number, () => void>();

  constructor(private readonly _socket: WebSocket) {
    _socket.on('message', (data: Buffer) => this._pendingCallbacks.get(readFrame(data).seq)?.());
  }
  async request(kind: number, id: string, body: Uint8Array): Promise<number> {
    const seq = this._seq++;
    const sentTime = performance.now();
    // The server stores replies for retries, unless the key is 0.
    const key = seq + 1;
    this._socket.send(writeFrame({ kind, channel: Channel.LOGIC, seq, key, id, body }));
    await new Promise<void>((resolve) => this._pendingCallbacks.set(seq, resolve));
    return performance.now() - sentTime;
  }
}

/** Logs in new players one by one, who then change a setting every second. */
async function simulatePlayers(
  baseUrl: string,
  logins: object[],
  seconds: number,
  rampUpMs: number,
): Promise<{ logins: number[]; saves: number[] }> {
  const responseTimes = { logins: [] as number[], saves: [] as number[] };
  await Promise.all(
    logins.map(async (login, i) => {
      const socket = new WebSocket(`${baseUrl.replace('http', 'ws')}websocket`);
      await new Promise((resolve) => socket.once('open', resolve));
      const client = new Client(socket);
      await sleep((i / logins.length) * rampUpMs);
      responseTimes.logins.push(
        await client.request(FrameKind.HTTP, 'user/login.do', encoder.encode(JSON.stringify(login))),
      );
      // Doesn't wait for the previous response, so that a slow server gets the same number of requests.
      const saves = Array.from({ length: seconds }, async (_, second) => {
        await sleep((second + 1) * 1000);
        const body = new ByteWriter().writeInt(SETTING_ID).writeUTF(`${second}`).toBytes();
        responseTimes.saves.push(
          await client.request(FrameKind.MESSAGE, genericProtocol.GenUserChangeSettingItem.id, body),
        );
      });
      await Promise.all(saves);
      socket.terminate();
    }),
  );
  return responseTimes;
}

const percentile99 = (times: number[]): number =>
  times.sort((a, b) => a - b)[Math.floor(times.length * 0.99)];

/** Returns the 99th percentile of the commit time, as for the server's responses. */
function measureCommitMs(folder: string): number {
  const db = new Sqlite(path.join(folder, 'baseline.sqlite'));
  db.exec('CREATE TABLE baseline (value INTEGER)');
  const times = Array.from({ length: 200 }, (_, i) => {
    const start = performance.now();
    db.run('INSERT INTO baseline VALUES (?)', i);
    return performance.now() - start;
  });
  db.close();
  return percentile99(times);
}

/**
 * Creates save data with a trigger that gives new players the values of player 1, who has played for 50 days: 22 heroes,
 * 20 items and 44 gems.
 */
function createSaveData(folder: string): void {
  copyFirstSave(folder);
  const store = new Store(folder);
  store.saveSharedValue('accounts', 'key', randomBytes(32).toString('hex'));
  store.db.exec(`
    CREATE TRIGGER copy_save_data AFTER INSERT ON players BEGIN
      INSERT INTO playerValues SELECT NEW.uid, type, id, value FROM playerValues WHERE uid = 1;
      UPDATE players SET state = (SELECT state FROM players WHERE uid = 1) WHERE uid = NEW.uid;
    END`);
  store.close();
}

export async function benchServer(isSmokeTest = false): Promise<BenchmarkResult[]> {
  const players = isSmokeTest ? 5 : PLAYER_COUNT;
  const seconds = isSmokeTest ? 1 : MEASURED_SECONDS;
  const rampUpMs = isSmokeTest ? 0 : RAMP_UP_MS;
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'bench-'));
  // Baseline: a server that only echoes.
  const echoLatencies = await withServer('tools/bench/server/echo.ts', {}, (baseUrl) =>
    simulatePlayers(baseUrl, Array(players).fill({}), seconds, rampUpMs),
  );
  const dbMs = measureCommitMs(folder);
  createSaveData(folder);
  const { version } = readSettings({});
  const serverLatencies = await withServer(
    'server/main.ts',
    { PORT: '0', DATA_DIR: folder },
    async (baseUrl) => {
      const createLogin = async (nickname: string): Promise<object> => {
        const response = await fetch(`${baseUrl}host/guest`, { method: 'POST', body: '{}' });
        const account = (await response.json()) as object;
        return { ...account, subZoneId: 1, nickname, version };
      };
      const logins = await Promise.all(Array.from({ length: players }, (_, i) => createLogin(`player${i}`)));
      // The first login creates the player, and lets the server compile its code.
      await simulatePlayers(baseUrl, logins, 1, rampUpMs);
      return simulatePlayers(baseUrl, logins, seconds, rampUpMs);
    },
  );
  fs.rmSync(folder, { recursive: true });
  return (['logins', 'saves'] as const).map((action) => {
    const latencyMs = percentile99(serverLatencies[action]);
    const echoMs = percentile99(echoLatencies[action]);
    return {
      label: `latency of ${action} (p99), ${players} players`,
      value: formatMs(latencyMs),
      baseline: `echo ${formatMs(echoMs)}, database ${formatMs(dbMs)}`,
      ratio: latencyMs / (echoMs + dbMs),
      limit: `ratio under ${MAX_RATIO}`,
      isMet: latencyMs < (echoMs + dbMs) * MAX_RATIO,
    };
  });
}
