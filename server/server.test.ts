import { createHash, randomBytes } from 'node:crypto';
import fs from 'node:fs';
import { get, request } from 'node:http';
import { connect } from 'node:net';
import os from 'node:os';
import path from 'node:path';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { randomNames } from '../content/loginTexts/names';
import { ByteReader, ByteWriter } from '../src/base/bytes';
import { DAY_MS } from '../src/base/dateUtil';
import { ControlId, FrameKind, SystemType } from '../src/base/socketFrames';
import { findNameError } from '../src/data/nameValidation';
import { Purchases } from '../src/data/storedValues';
import { rowsOf } from '../src/data/tables';
import { ProtoCfgParser } from '../src/protocol/codec/protoCfgParser';
import { type Message, TypeCode as WireCode } from '../src/protocol/fieldTypes';
import { GZipInfoData } from '../src/protocol/records/gzipInfoData';
import { Accounts, ensureSigningKey } from './accounts';
import { Clock } from './clock';
import { lastLine, setQuiet } from './log';
import { protocol, ResultCode } from './net/requestHandler';
import { Sqlite } from './player/sqlite';
import { Store } from './player/store';
import { requestHandlers } from './rules';
import { type RunningServer, SOCKET_PATH, startServer } from './server';
import { readSettings, type Settings } from './settings';
import { post, RawClient } from './testing/rawClient';
import { copyFirstSave } from './testing/saves';

let folder: string;
let server: RunningServer;
/** A valid login request. */
let guest: { username: string; token: string; subZoneId: string; nickname: string };
const CLOSED_ZONE = '3';

beforeAll(async () => {
  setQuiet(true);
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'server-'));
  const settings = { port: 0, dataDir: folder, isDeveloperMode: false, superLoginKey: 'master' };
  server = await startServer(settings);
  guest = { ...(await post(server.port, 'host/guest', {})), subZoneId: '1', nickname: '小屋' };
});
afterAll(async () => {
  await server.close();
  fs.rmSync(folder, { recursive: true });
  setQuiet(false);
});

const getStatus = (address: string): Promise<number> =>
  new Promise((resolve) =>
    get({ port: server.port, path: address }, (response) => {
      response.resume();
      resolve(response.statusCode!);
    }),
  );

it('empty settings have the default value, and errors name the invalid one', () => {
  expect(readSettings({ PORT: '', DATA_DIR: '', GAME_PAGE: '' })).toEqual(readSettings({}));
  for (const [name, value] of Object.entries({ PORT: 'x', GAME_PAGE: 'https://:8080' }))
    expect(() => readSettings({ [name]: value })).toThrow(name);
});

it('the signing key is stored in the database, and imported from earlier versions', () => {
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'key-'));
  const file = path.join(dataDir, 'secret.key');
  const withStore = <T>(look: (store: Store) => T): T => {
    const store = new Store(dataDir);
    try {
      return look(store);
    } finally {
      store.close();
    }
  };
  copyFirstSave(dataDir);
  expect(() => withStore(ensureSigningKey)).toThrow('missing');
  const old = randomBytes(32);
  fs.writeFileSync(file, old.subarray(1));
  expect(() => withStore(ensureSigningKey)).toThrow('truncated');
  fs.writeFileSync(file, old);
  expect(withStore(ensureSigningKey)).toEqual(old);
  fs.writeFileSync(file, randomBytes(32));
  expect(withStore(ensureSigningKey)).toEqual(old);
  fs.rmSync(dataDir, { recursive: true });
});

it("a platform session lasts some days, expires, and isn't valid as a token", () => {
  const accounts = new Accounts(randomBytes(32));
  const { username } = accounts.createGuest();
  const session = accounts.createSession(username);
  expect(session.split(' ').filter((word) => accounts.verifyToken(username, word))).toEqual([]);
  const after = [0, 20, 20].map((days) => {
    Clock.move(days * DAY_MS);
    return accounts.verifySession(session);
  });
  Clock.move(-40 * DAY_MS);
  expect(after).toEqual([username, username, null]);
});

it('the first backup after an update contains the signing key', async () => {
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'update-'));
  copyFirstSave(dataDir);
  const file = path.join(dataDir, 'game.sqlite');
  const key = randomBytes(32);
  fs.writeFileSync(path.join(dataDir, 'secret.key'), key);
  const settings = { port: 0, dataDir, isDeveloperMode: false };
  const before = [fs.readdirSync(dataDir), fs.readFileSync(file)];
  await expect(startServer({ ...settings, port: server.port })).rejects.toThrow('is already in use');
  expect([fs.readdirSync(dataDir), fs.readFileSync(file)]).toEqual(before);
  await (await startServer(settings)).close();
  fs.rmSync(path.join(dataDir, 'secret.key'));
  fs.renameSync(`${file}-copy`, file);
  const copy = new Store(dataDir);
  expect(ensureSigningKey(copy)).toEqual(key);
  copy.close();
  fs.rmSync(dataDir, { recursive: true });
});

it('a shutdown completes the running backup', async () => {
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'shutdown-'));
  const { close } = await startServer({ port: 0, dataDir, isDeveloperMode: false });
  await close();
  expect(fs.readdirSync(dataDir)).toEqual(['game.sqlite', 'game.sqlite-copy', 'game.sqlite-lock']);
  fs.rmSync(dataDir, { recursive: true });
});

it('serves only its own folders', async () => {
  expect(await getStatus('/res/proto.json')).toBe(200);
  for (const address of [
    '/../package.json',
    '/res/..%2fpackage.json',
    '/res/%2e%2e/package.json',
    '/%00',
    '/%zz',
    '/res/proto.json/more',
    `/${'long'.repeat(100)}`,
  ])
    expect(await getStatus(address), address).toBe(404);
});

/** Headers whose values are constant. */
const CONSTANT_HEADERS = ['content-type', 'content-encoding', 'cache-control', 'vary', 'access-control'];
/** Sends an HTTP request, and describes its response and log line. */
async function describeExchange(
  { port }: RunningServer,
  target: string,
  { body = '', ...headers }: Record<string, string> = {},
): Promise<string> {
  const [method, address] = target.split(' ');
  const logBefore = lastLine;
  const answer = await fetch(`http://localhost:${port}${address}`, {
    method,
    headers: { connection: 'close', 'accept-encoding': 'identity', ...headers },
    body: method === 'POST' ? body : undefined,
  });
  const isStatic = answer.headers.has('etag');
  const text = (await answer.text()).replace(/(?<=guest-|"token":")\w+/g, '…');
  const shownHeaders = [...answer.headers].filter(([name]) =>
    CONSTANT_HEADERS.some((start) => name.startsWith(start)),
  );
  return [
    `${target} ${body.slice(0, 60)}${JSON.stringify(headers)}`,
    `${answer.status} ${shownHeaders.map((header) => header.join(': ')).join(', ')}`,
    isStatic ? `${text ? 'with' : 'without'} content` : text.slice(0, 200),
    lastLine === logBefore ? '' : `logs ${lastLine}`,
  ]
    .filter(Boolean)
    .join('\n  ');
}

it('sends the expected status, headers and data for each kind of HTTP request', async () => {
  const file = '/res/proto.json';
  const data = fs.readFileSync(`.${file}`);
  const etag = `"${createHash('sha1').update(data).digest('hex').slice(0, 16)}"`;
  const lines: string[] = [];
  const send = async (target: string, options?: Record<string, string>): Promise<void> =>
    void lines.push(await describeExchange(server, target, options));
  for (const encoding of ['br, gzip', 'gzip', 'identity']) {
    await send(`GET ${file}`, { 'accept-encoding': encoding });
    await send('GET /res/login/badwords.bin', { 'accept-encoding': encoding });
  }
  await send(`HEAD ${file}`);
  await send(`GET ${file}`, { 'if-none-match': etag });
  await send('GET /resource/default.res.json');
  await send('GET /no/such/file');
  await send('OPTIONS /api/user/login.do');
  for (const body of ['{"version":"1"}', 'no JSON', 'null', ''])
    await send('POST /api/user/version.do', { body });
  await send('POST /api/zone/get.do', { body: '{"startZoneId":3,"endZoneId":3}' });
  await send('POST /api/notice/get.do');
  await send('POST /api/client/log/error.do', { body: '{"content":"broken"}' });
  await send('POST /api/client/log/behavior.do');
  await send('POST /api/user/login.do', { body: '{"username":"guest"}' });
  await send('POST /api/no/such.do');
  for (const body of ['{}', 'no JSON']) await send('POST /host/guest', { body });
  await send('POST /host/pay', { body: '{"orderId":1,"price":1}' });
  for (const name of ['/host/clock', '/host/toString', '/other']) await send(`POST ${name}`);
  await send('POST /host/guest', { body: ' '.repeat((1 << 20) + 1) });
  await send('POST /host/guest', { body: `${' '.repeat((1 << 20) - 2)}{}` });
  await send('POST /host/guest', { origin: 'https://evil.example' });
  await withServer({ pageOrigin: 'https://game.example' }, async (other) => {
    for (const target of [`GET ${file}`, 'OPTIONS /host/guest', 'POST /host/guest', 'POST /host/pay'])
      lines.push(await describeExchange(other, target, { origin: 'https://game.example' }));
  });
  // Times, ports and hashes differ between runs.
  const text = lines.join('\n').replace(/\d{13}|(?<=localhost:)\d+|(?<=\\")\w{16}/g, '…');
  await expect(`${text}\n`).toMatchFileSnapshot(path.join(import.meta.dirname, 'testing/responses.txt'));
});

it('accepts as many account cookies as browsers store', async () => {
  const cookie = Array.from({ length: 180 }, (_, i) => `account_${i}=${'x'.repeat(100)}`).join('; ');
  const options = { method: 'POST', headers: { cookie }, body: '{}' };
  expect((await fetch(`http://localhost:${server.port}/host/guest`, options)).status).toBe(200);
});

it('requires a valid token for the login, and rejects requests before it', async () => {
  const client = await new RawClient(server.port).open();
  expect(await client.ask('g_1_1')).toMatchObject({
    kind: FrameKind.SYSTEM,
    id: String(SystemType.LOGIN_REQUIRED),
  });
  const { username, token: _, ...choice } = guest;
  const rejected: [object, number][] = [
    [{ ...guest, token: '0'.repeat(64) }, -10001],
    [{ ...choice, username }, -10001],
    [{ ...choice, _superLoginKey_: 'any', _superLoginPlatformKey_: username }, -10001],
    [{ ...choice, _superLoginKey_: 'master' }, -10001],
    [{ ...guest, subZoneId: CLOSED_ZONE }, -10003],
    [{ ...guest, nickname: '<b>' }, -10008],
  ];
  for (const [request, result] of rejected) expect((await client.login(request)).result).toBe(result);
  expect((await post(server.port, 'api/user/login.do', guest)).result).not.toBe(0);
  const chat = async (): Promise<string> =>
    (await client.ask(ControlId.CHAT_LOGIN, undefined, FrameKind.CONTROL)).id;
  expect(await chat()).toBe(String(SystemType.CHAT_LOGIN_REQUIRED));
  const first = await client.login(guest);
  expect(first).toMatchObject({ result: 0, isFirstLogin: true, subZoneId: 1, masterZoneId: 1 });
  const { userUID, registTime } = first;
  expect(await chat()).toBe(String(SystemType.CHAT_LOGGED_IN));
  expect(await client.askForResult('g_1_1')).toBe(0);
  expect(await client.login(guest)).toMatchObject({ userUID, registTime, isFirstLogin: false });
  const own = await post(server.port, 'api/zone/getMine.do', guest);
  expect(own.zoneResult).toMatchObject({ lastZoneId: 4, mineZones: [{ zoneId: 1 }] });
  expect(await post(server.port, 'api/zone/getMine.do', { username })).toMatchObject({
    zoneResult: { mineZones: [] },
  });
  const some = await post(server.port, 'api/zone/get.do', { startZoneId: 2, endZoneId: 3 });
  expect(some.zoneInfos.map(({ zoneId }: { zoneId: number }) => zoneId)).toEqual([2, 3]);
  const master = { ...choice, _superLoginKey_: 'master', _superLoginPlatformKey_: username };
  expect(await client.login(master)).toMatchObject({ result: 0, userUID });
  client.socket.close();
});

it('rejects malformed and forbidden requests, and continues', async () => {
  const client = await new RawClient(server.port).open();
  const { userUID } = await client.login(guest);
  const copy = new ByteWriter().writeDouble(userUID).writeDouble(userUID).toBytes();
  const before = server.game.player(userUID)!.serializeValues();
  const cases: [string, Uint8Array, number][] = [
    ['_no_such', new Uint8Array(), ResultCode.UNKNOWN],
    ['__proto__', new Uint8Array(), ResultCode.UNKNOWN],
    ['g_6_1', new Uint8Array(3), ResultCode.BAD_REQUEST],
    ['g_1_1', new Uint8Array(3), ResultCode.BAD_REQUEST],
    ['g_2_1', new ByteWriter().writeInt(2 ** 31 - 1).toBytes(), ResultCode.BAD_REQUEST],
    ['g_1_6', copy, ResultCode.NOT_ALLOWED],
  ];
  for (const [id, body, code] of cases) expect(await client.askForResult(id, body), id).toBe(code);
  expect(await client.askForResult('_999_1', new ByteWriter().writeInt(1).writeInt(0).toBytes())).not.toBe(0);
  expect(server.game.player(userUID)!.serializeValues()).toEqual(before);

  const countSystemMessages = (): number =>
    client.frames.filter(({ kind }) => kind === FrameKind.SYSTEM).length;
  for (let size = 0; size < 200; size++) client.socket.send(randomBytes(size));
  client.socket.send('text');
  await expect.poll(countSystemMessages).toBe(201);
  expect(await client.askForResult('g_1_1')).toBe(0);
  const large = await new RawClient(server.port).open();
  large.socket.send(Buffer.alloc(10_000_000));
  expect(await large.closed).toBe(1009);
  expect(await client.askForResult('g_1_1')).toBe(0);
  client.socket.close();
});

it('a second login disconnects the first one', async () => {
  const first = await new RawClient(server.port).open();
  await first.login(guest);
  const second = await new RawClient(server.port).open();
  const { userUID } = await second.login(guest);
  await first.closed;
  expect(first.frames.at(-1)!.id).toBe('0_4');
  expect(server.game.isOnline(userUID)).toBe(true);
  expect(await second.askForResult('g_1_1')).toBe(0);
  second.socket.close();
});

/** Runs a server with one logged-in player. */
async function withServer(
  options: Partial<Settings>,
  play: (other: RunningServer, client: RawClient) => Promise<void>,
): Promise<void> {
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'server-'));
  const other = await startServer({ port: 0, dataDir, isDeveloperMode: false, ...options });
  const client = await new RawClient(other.port).open();
  try {
    const account = await post(other.port, 'host/guest', {});
    const login = { ...account, nickname: '城主', version: options.version };
    expect(await client.login(login)).toMatchObject({ result: 0 });
    await play(other, client);
  } finally {
    await other.close();
    fs.rmSync(dataDir, { recursive: true });
  }
}

it('shuts down while another program locks the database, without waiting for each player', async () => {
  await withServer({}, async ({ game, port, close }) => {
    const other = await new RawClient(port).open();
    await other.login({ ...(await post(port, 'host/guest', {})), nickname: '邻居' });
    expect(game.onlineUids).toHaveLength(2);
    const program = new Sqlite(game.store.db.file);
    program.exec('BEGIN IMMEDIATE');
    const attempts = vi.spyOn(game.store.transactions, 'savepoint');
    await close();
    expect(attempts).toHaveBeenCalledTimes(1);
    program.close();
  });
});

it("pages with other rules can't log in, and those without a version reload", async () => {
  await withServer({ version: 'today' }, async ({ port }, client) => {
    for (const version of ['yesterday', undefined])
      expect((await client.login({ ...guest, version })).result).toBe(-10010);
    const fetchVersion = async (version?: string) =>
      (await post(port, 'api/user/version.do', { version })).version as string;
    expect(await fetchVersion('yesterday')).toBe('today');
    const first = await fetchVersion();
    await expect.poll(() => fetchVersion()).not.toBe(first);
  });
});

it('suggests free names if all plain ones are taken, and creates bots in a zone', async () => {
  await withServer({}, async ({ port, game }, client) => {
    const { store } = game;
    const [first, second] = randomNames;
    store.transactions.savepoint(() => {
      for (const start of first)
        for (const end of second) store.createPlayer(start + end, 1, start + end, Clock.now());
    });
    const join = async (nickname: string) =>
      client.login({ ...(await post(port, 'host/guest', {})), subZoneId: '2', nickname });
    const { result, names } = await join(first[0] + second[0]);
    expect([result, new Set(names).size]).toEqual([-10008, 30]);
    expect(names.filter(findNameError)).toEqual([]);
    expect((await join(names[0])).result).toBe(0);
    const late = await join(names[0]);
    expect([late.result, late.names.includes(names[0])]).toEqual([-10008, false]);
    expect((await join(late.names[0])).result).toBe(0);
    const { id, body } = everyRequest().find(({ name }) => name === 'FriendGetRecommendList')!;
    expect(await client.askForResult(id, body)).toBe(0);
  });
});

/** The smallest valid body of each request. */
const everyRequest = (): { name: string; id: string; body: Uint8Array }[] =>
  Object.entries(protocol).flatMap(([name, { id, request = [] }]: [string, Message]) => {
    if (!Object.hasOwn(requestHandlers, name)) return [];
    const values = request.map(([field, type]) => {
      if (type.depth > 0) return [field, []];
      if (type.code === WireCode.CLASS) return [field, new GZipInfoData().setJsonStr('')];
      return [field, type.code === WireCode.TEXT ? '' : Math.max(type.min, 1)];
    });
    const body = new ByteWriter();
    ProtoCfgParser.instance.write(id, body, Object.fromEntries(values));
    return [{ name, id, body: body.toBytes() }];
  });

it.each([2000, 2040])('a server that starts in the year %i answers every request', async (year) => {
  const away = Date.UTC(year, 1, 29) - Clock.now();
  Clock.move(away);
  await withServer({}, async (other, client) => {
    const { zoneInfos } = await post(other.port, 'api/zone/get.do', { startZoneId: 1, endZoneId: 99 });
    expect(zoneInfos).toHaveLength(4);
    for (const { name, id, body } of everyRequest())
      expect(await client.askForResult(id, body), name).not.toBe(ResultCode.UNKNOWN);
  });
  Clock.move(-away);
});

const externalAddress = Object.values(os.networkInterfaces())
  .flat()
  .find((each) => each?.family === 'IPv4' && !each.internal)?.address;
const ORDER = 'g_5_1';
const CODE = 'g_1_5';

it.each([
  { host: undefined, isOpen: false },
  { host: '0.0.0.0', isOpen: true },
])(
  'listening on $host is public: $isOpen, and public servers accept no unconfirmed payments',
  async ({ host, isOpen }) => {
    await withServer({ host }, async (other, client) => {
      const postTo = async (address: string): Promise<number | undefined> =>
        (await fetch(`http://${address}`, { method: 'POST', body: '{}' }).catch(() => null))?.status;
      if (externalAddress) {
        expect(await postTo(`${externalAddress}:${other.port}/host/guest`)).toBe(isOpen ? 200 : undefined);
        expect(other.addresses.includes(`http://${externalAddress}:${other.port}/`)).toBe(isOpen);
      }
      expect(other.addresses[0]).toBe(`http://localhost:${other.port}/`);
      expect(await postTo(`localhost:${other.port}/host/pay`)).toBe(isOpen ? 404 : 402);
      expect(await postTo(`localhost:${other.port}/host/clock`)).toBe(404);
      const order = new ByteWriter().writeInt(10108).toBytes();
      expect((await client.askForResult(ORDER, order)) === 0).toBe(!isOpen);
      // Everyone can read the codes in the source.
      expect((await client.askForResult(CODE, new ByteWriter().writeUTF('CARROT').toBytes())) === 0).toBe(
        !isOpen,
      );
      other.game.store.db.exec("INSERT INTO shared VALUES ('giftCodes', 'SPRING', '1:2:100')");
      expect(await client.askForResult(CODE, new ByteWriter().writeUTF('SPRING').toBytes())).toBe(0);
    });
    if (isOpen) expect(() => readSettings({ GAME_HOST: host, DEVELOPER: '1' })).toThrow('DEVELOPER');
  },
);

it.each([
  { site: 'localhost', isOwn: true },
  { site: '127.0.0.1', isOwn: true },
  { site: 'localhost', origin: 'http://evil.example', isOwn: false },
  { site: 'localhost', origin: 'null', isOwn: false },
  // A domain that resolves to this computer.
  { site: 'evil.example', isOwn: false },
  { pageOrigin: 'https://game.example', site: 'any.example', origin: 'https://game.example', isOwn: true },
  { pageOrigin: 'https://game.example', site: 'any.example', origin: 'https://evil.example', isOwn: false },
])('a page of $origin can use $site: $isOwn', async ({ site, isOwn, pageOrigin, origin }) => {
  await withServer({ pageOrigin }, async ({ port }) => {
    const host = `${site}:${port}`;
    const headers = { host, origin: origin ?? `http://${host}` };
    const asked = new Promise((resolve) =>
      request({ port, path: '/host/guest', method: 'POST', headers }, ({ statusCode }) =>
        resolve(statusCode),
      ).end('{}'),
    );
    expect(await asked).toBe(isOwn ? 200 : 403);
    const socket = new WebSocket(`ws://localhost:${port}${SOCKET_PATH}`, { headers });
    const opened = new Promise((resolve) =>
      socket.once('open', () => resolve(true)).once('error', () => resolve(false)),
    );
    expect(await opened).toBe(isOwn);
    socket.terminate();
  });
});

it('a platform authenticates the players of its pages, and confirms their payments', async () => {
  const asked: unknown[] = [];
  let answerLate = (_account: string): void => {};
  const platform = {
    // The platform accepts each token only once.
    accountOf: async ({ username, token }: Record<string, unknown>) => {
      if (token === 'late') return new Promise<string>((answer) => (answerLate = answer));
      if (token === 'early') return asked.push(token) > 1 ? '玩家 8' : null;
      return token === 'once' && !asked.includes(username) && asked.push(username)
        ? `玩家 ${username}`
        : null;
    },
    paidOrder: async (notice: string) => (notice.startsWith('{') ? JSON.parse(notice) : null),
  };
  await withServer({ pageOrigin: 'https://game.example', platform }, async (other, client) => {
    const login = { username: '7', token: 'once', channel_name: 'any', nickname: '小熊' };
    expect(await post(other.port, 'api/zone/getMine.do', { ...login, token: 'forged' })).not.toHaveProperty(
      'sessionInfo',
    );
    // The platform may accept a request that it has refused before.
    for (const isAccepted of [false, true])
      expect(
        'sessionInfo' in (await post(other.port, 'api/zone/getMine.do', { ...login, token: 'early' })),
      ).toBe(isAccepted);
    // Clients repeat a request until they get the response.
    const ask = (): Promise<{ sessionInfo?: string }> => post(other.port, 'api/zone/getMine.do', login);
    const responses = [...(await Promise.all([ask(), ask()])), await ask()];
    expect(responses.map(({ sessionInfo }) => typeof sessionInfo)).toEqual(Array(3).fill('string'));
    const [{ sessionInfo }] = responses;
    expect((await client.login({ ...login, sessionKey: `${sessionInfo}1` })).result).toBe(-10001);
    Clock.move(1000);
    const again = await post(other.port, 'api/zone/getMine.do', { sessionKey: sessionInfo });
    expect(again.sessionInfo).toBe(sessionInfo);
    const { result, userUID } = await client.login({ ...login, sessionKey: sessionInfo });
    expect([result, other.game.player(userUID)!.account]).toEqual([0, '玩家 7']);

    // A client that disconnects before the platform answers doesn't replace the current one.
    const gone = await new RawClient(other.port).open();
    void gone.login({ ...login, token: 'late' });
    await gone.ask('user/version.do', new Uint8Array(), FrameKind.HTTP);
    gone.socket.terminate();
    await gone.closed;
    await post(other.port, 'api/user/version.do', {});
    answerLate('玩家 7');
    await post(other.port, 'api/user/version.do', {});
    expect(client.socket.readyState).toBe(client.socket.OPEN);

    const { body } = await client.ask(ORDER, new ByteWriter().writeInt(10108).toBytes());
    const order = ProtoCfgParser.instance.read(ORDER, new ByteReader(body)) as { payParam: string };
    const { orderId, price } = JSON.parse(order.payParam);
    const pay = async (notice: object): Promise<number> => {
      const init = { method: 'POST', headers: { connection: 'close' }, body: JSON.stringify(notice) };
      return (await fetch(`http://localhost:${other.port}/host/pay`, init)).status;
    };
    const bought = (): number => other.game.player(userUID)!.get(Purchases.byId(10108));
    // The price changes with an update in the meantime.
    const row = rowsOf('shopProductSetting').find(({ id }) => id === 10108)!;
    const today = row.price;
    Object.assign(row, { price: 2 * today });
    // The page may have reported another price to the platform.
    expect(await pay({ orderId, price: price - 1 })).toBe(402);
    expect(await pay([])).toBe(402);
    // Forged notifications have their own limit of log lines, so that they can't hide others.
    expect(lastLine).toMatch(/^payment notification rejected/);
    const save = vi.spyOn(other.game.store, 'saveEntry').mockImplementation(() => {
      throw new Error('disk full');
    });
    expect([await pay({ orderId, price }), bought()]).toEqual([402, 0]);
    save.mockRestore();
    const { db } = other.game.store;
    const { exec } = db;
    const commit = vi
      .spyOn(db, 'exec')
      .mockImplementation((sql) => exec.call(db, sql.replace('COMMIT', 'fail')));
    expect([await pay({ orderId, price }), bought()]).toEqual([500, 0]);
    commit.mockRestore();
    // Platforms repeat notifications for days. Fields of a form are texts.
    for (let days = 0; days < 2; days++)
      expect([await pay({ orderId: `${orderId}`, price: `${price}` }), bought()]).toEqual([200, 1]);
    expect(await pay({ orderId: orderId + 1, price })).toBe(402);
    expect(lastLine).toBe(`payment not confirmed: order ${orderId + 1}, ${price} yuan: unknown order`);
    Object.assign(row, { price: today });
  });
});

it('logins that a platform refuses take no memory', async () => {
  setFlagsFromString('--expose_gc');
  const collectGarbage: () => void = runInNewContext('gc');
  const platform = { accountOf: async () => null, paidOrder: async () => null };
  await withServer({ pageOrigin: 'https://game.example', platform }, async ({ port }) => {
    const getHeapAfter = async (logins: number): Promise<number> => {
      for (let i = 0; i < logins; i++)
        await post(port, 'api/zone/getMine.do', { username: `${Math.random()}`.padEnd(1e6) });
      collectGarbage();
      return process.memoryUsage().heapUsed;
    };
    const before = await getHeapAfter(2);
    expect(await getHeapAfter(20)).toBeLessThan(before + 1e7);
  });
});

it('any number of platform players can share an address, but each has only one connection', async () => {
  const platform = {
    accountOf: async ({ username }: Record<string, unknown>) => `player ${username}`,
    paidOrder: async () => null,
  };
  await withServer({ pageOrigin: 'https://game.example', platform }, async ({ port }) => {
    const connect = async (name: string): Promise<void> => {
      const client = await new RawClient(port).open();
      expect((await client.login({ username: name, nickname: name })).result).toBe(0);
      // Never confirms that the next login closes this connection.
      client.socket.pause();
    };
    for (let i = 0; i < 310; i++) await connect(`小熊${i}`);
    for (let i = 0; i < 310; i++) await connect('小熊');
    expect(lastLine).toContain('too many connections: from 127.0.0.1. A reverse proxy needs');
  });
});

it('limits connections per network, including those with unfinished requests', async () => {
  await withServer({ host: '0.0.0.0' }, async ({ port }) => {
    let closedCount = 0;
    const sockets = Array.from({ length: 500 }, () =>
      connect(port, 'localhost')
        .on('error', () => {})
        .on('close', () => closedCount++),
    );
    for (const socket of sockets) socket.write('POST / HTTP/1.1\r\n');
    await expect.poll(() => closedCount).toBeGreaterThan(190);
    for (const socket of sockets) socket.destroy();
  });
  // Behind a proxy, all connections come from one computer.
  await withServer({ pageOrigin: 'https://game.example' }, async ({ port }) => {
    const canConnect = (visitor: string): Promise<boolean> => {
      const headers = { 'x-forwarded-for': `1.1.1.1, ${visitor}` };
      const socket = new WebSocket(`ws://localhost:${port}${SOCKET_PATH}`, { headers });
      return new Promise((done) => socket.on('open', () => done(true)).on('error', () => done(false)));
    };
    // Many IPv6 addresses in one household network, and one IPv4 address with different ports.
    for (const visitor of [(i: number) => `2001:db8::2:0:0:0:${i}`, (i: number) => `2.2.2.2:${5000 + i}`]) {
      const connections = Array.from({ length: 320 }, (_, i) => canConnect(visitor(i)));
      expect((await Promise.all(connections)).filter(Boolean)).toHaveLength(300);
    }
    for (const other of ['2001:db8:0:3::1', '[2001:db8:0:4::1]:80', '3.3.3.3'])
      expect(await canConnect(other)).toBe(true);
  });
});
