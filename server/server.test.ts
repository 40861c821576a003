import { randomBytes } from 'node:crypto';
import fs from 'node:fs';
import { get } from 'node:http';
import os from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { ByteReader, ByteWriter } from '../src/base/bytes';
import { Channel, type Frame, FrameKind, readFrame, SystemType, writeFrame } from '../src/base/wire';
import { PATIENCE } from '../tests/patience';
import { setQuiet } from './log';
import { Code } from './net/rules';
import { type GameServer, SOCKET_PATH, startServer } from './server';

let folder: string;
let server: GameServer;
/** A login that is right in all parts. */
let guest: { username: string; token: string; subZoneId: string; nickname: string };
const CLOSED_ZONE = '3';

beforeAll(async () => {
  setQuiet(true);
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'server-'));
  const settings = { port: 0, dataDir: folder, developer: false, superLoginKey: 'master', version: '1' };
  server = await startServer(settings);
  guest = { ...(await post('host/guest', {})), subZoneId: '1', nickname: '小屋' };
});
afterAll(async () => {
  await server.close();
  fs.rmSync(folder, { recursive: true });
  setQuiet(false);
});

const post = async (address: string, body: object): Promise<any> => {
  const init = { method: 'POST', body: JSON.stringify(body) };
  return (await fetch(`http://localhost:${server.port}/${address}`, init)).json();
};

/** A client without manners. */
class Peer {
  readonly frames: Frame[] = [];
  readonly socket = new WebSocket(`ws://localhost:${server.port}${SOCKET_PATH}`);
  readonly closed = new Promise<number>((resolve) => this.socket.once('close', resolve));
  private _seq = 0;

  constructor() {
    this.socket.on('message', (data: Buffer) => this.frames.push(readFrame(data)));
    this.socket.on('error', () => {});
  }
  async open(): Promise<this> {
    await new Promise((resolve) => this.socket.once('open', resolve));
    return this;
  }
  /** The answer to what is sent: a reply, or a word of the server about it. */
  async ask(
    id: string,
    body: Uint8Array = new Uint8Array(),
    kind: number = FrameKind.MESSAGE,
  ): Promise<Frame> {
    const seq = this._seq++;
    const answer = new Promise<Frame>((resolve) => {
      const listen = (data: Buffer): void => {
        const frame = readFrame(data);
        if (frame.seq !== seq && frame.kind !== FrameKind.SYSTEM) return;
        this.socket.off('message', listen);
        resolve(frame);
      };
      this.socket.on('message', listen);
    });
    this.socket.send(writeFrame({ kind, channel: Channel.LOGIC, seq, key: 0, id, body }));
    return answer;
  }
  async login(request: object): Promise<any> {
    const { body } = await this.ask('user/login.do', Buffer.from(JSON.stringify(request)), FrameKind.WEB);
    return JSON.parse(Buffer.from(body).toString());
  }
  async result(id: string, body?: Uint8Array): Promise<number> {
    return new ByteReader((await this.ask(id, body)).body).readInt();
  }
}

const status = (address: string): Promise<number> =>
  new Promise((resolve) =>
    get({ port: server.port, path: address }, (response) => {
      response.resume();
      resolve(response.statusCode!);
    }),
  );

it('serves its folders and nothing beside them', async () => {
  expect(await status('/res/proto.json')).toBe(200);
  for (const address of [
    '/../package.json',
    '/res/..%2fpackage.json',
    '/res/%2e%2e/package.json',
    '/%00',
    '/%zz',
  ])
    expect(await status(address), address).toBe(404);
});

it('lets in only who has a token, over a socket, and takes nothing before', async () => {
  const peer = await new Peer().open();
  expect(await peer.ask('g_1_1')).toMatchObject({
    kind: FrameKind.SYSTEM,
    id: String(SystemType.LOGIN_GONE),
  });
  const { username, token: _, ...choice } = guest;
  const refused: [object, number][] = [
    [{ ...guest, token: '0'.repeat(64) }, -10001],
    [{ ...choice, username }, -10001],
    [{ ...choice, _superLoginKey_: 'any', _superLoginPlatformKey_: username }, -10001],
    [{ ...guest, subZoneId: CLOSED_ZONE }, -10003],
    [{ ...guest, nickname: '<b>' }, -10008],
  ];
  for (const [request, result] of refused) expect((await peer.login(request)).result).toBe(result);
  expect((await post('api/user/login.do', guest)).result).not.toBe(0);
  const { result, userUID } = await peer.login(guest);
  expect(result).toBe(0);
  expect(await peer.result('g_1_1')).toBe(0);
  const master = { ...choice, _superLoginKey_: 'master', _superLoginPlatformKey_: username };
  expect(await peer.login(master)).toMatchObject({ result: 0, userUID });
  peer.socket.close();
});

it('refuses what it cannot read and what players must not do, and goes on', async () => {
  const peer = await new Peer().open();
  const { userUID } = await peer.login(guest);
  const copy = new ByteWriter().writeDouble(userUID).writeDouble(userUID).toBytes();
  const before = server.game.player(userUID)!.allCells();
  const cases: [string, Uint8Array, number][] = [
    ['_no_such', new Uint8Array(), Code.UNKNOWN],
    ['__proto__', new Uint8Array(), Code.UNKNOWN],
    ['g_6_1', new Uint8Array(3), Code.BAD_REQUEST],
    ['g_1_1', new Uint8Array(3), Code.BAD_REQUEST],
    ['g_2_1', new ByteWriter().writeInt(2 ** 31 - 1).toBytes(), Code.BAD_REQUEST],
    ['g_1_6', copy, Code.NOT_ALLOWED],
  ];
  for (const [id, body, code] of cases) expect(await peer.result(id, body), id).toBe(code);
  expect(await peer.result('_999_1', new ByteWriter().writeInt(1).writeInt(0).toBytes())).not.toBe(0);
  expect(server.game.player(userUID)!.allCells()).toEqual(before);

  const words = (): number => peer.frames.filter(({ kind }) => kind === FrameKind.SYSTEM).length;
  for (let size = 0; size < 200; size++) peer.socket.send(randomBytes(size));
  peer.socket.send('text');
  await vi.waitFor(() => expect(words()).toBe(201), PATIENCE.expect.poll);
  expect(await peer.result('g_1_1')).toBe(0);
  const large = await new Peer().open();
  large.socket.send(Buffer.alloc(10_000_000));
  expect(await large.closed).toBe(1009);
  expect(await peer.result('g_1_1')).toBe(0);
  peer.socket.close();
});

it('a second login takes the place of the first', async () => {
  const first = await new Peer().open();
  await first.login(guest);
  const second = await new Peer().open();
  const { userUID } = await second.login(guest);
  await first.closed;
  expect(first.frames.at(-1)!.id).toBe('0_4');
  expect(server.game.isOnline(userUID)).toBe(true);
  expect(await second.result('g_1_1')).toBe(0);
  second.socket.close();
});
