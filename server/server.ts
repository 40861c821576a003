// The local server: the page, its resources, web requests and the game's socket on one port.

import fs from 'node:fs';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { networkInterfaces } from 'node:os';
import path from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { WebSocketServer } from 'ws';
import { BadWordChecker } from '../src/base/badWords';
import { gunzipText } from '../src/base/gzipUtils';
import { ProtoCfgParser } from '../src/protocol/codec/protoCfgParser';
import { schema } from '../src/protocol/messages';
import { registerRecords } from '../src/protocol/records/registerRecords';
import { Accounts, ensureSigningKey } from './accounts';
import { Clock } from './clock';
import { initZones } from './content';
import { Game } from './game';
import { logError, logLine } from './log';
import { Connection } from './net/connection';
import { ConnectionGuard } from './net/connectionGuard';
import { Store } from './player/store';
import { beforeRequest, beforeSave, confirmOrder, rawRules, rules } from './rules';
import { recomputeDerivedData } from './rules/afterUpdate';
import { verifyPendingEnds } from './rules/battle/results';
import { isAnyVerifying } from './rules/battle/verifyPool';
import { loadTables } from './rules/common/tables';
import { startScheduler } from './scheduler';
import { LOCALHOST, type Settings } from './settings';
import { listen } from './startChecks';
import { StaticFiles } from './web/files';
import { hostRoutes } from './web/hostRoutes';
import { WebRoutes } from './web/routes';

const ROOT = path.resolve(import.meta.dirname, '..');
/** Bytes of a web request or a frame. The limits of all messages are far below. */
const MAX_BODY_BYTES = 1 << 20;
export const SOCKET_PATH = '/websocket';
/** The end of the server waits for verdicts on battles no longer than this. */
const VERDICT_TIMEOUT_MS = 5000;
const CHECK_MS = 50;

type Handler = (request: IncomingMessage, response: ServerResponse) => void;

export interface GameServer {
  readonly game: Game;
  readonly port: number;
  /** Where the game can be opened, first the one for this machine. */
  readonly addresses: string[];
  /** Waits some seconds for the verdicts on battles that have just ended, unless it has to end at once. */
  close(atOnce?: boolean): Promise<void>;
}

/** `page` answers what the server has no file for, in place of the built page. */
export async function startServer(settings: Settings, page?: Handler): Promise<GameServer> {
  registerRecords();
  ProtoCfgParser.instance.buildFromString(JSON.stringify(schema));
  Clock.sync();
  const badWords = path.join(ROOT, 'res/login/badwords.bin');
  if (fs.existsSync(badWords)) BadWordChecker.init(gunzipText(fs.readFileSync(badWords)));

  // The port comes before the save data: a program that has it already may be the game itself, with the same data.
  const http = createServer();
  await listen(http, settings);
  try {
    return createGameServer(http, settings, page);
  } catch (error) {
    http.close();
    throw error;
  }
}

/** Nothing in here waits: so no request is heard before everything is there. */
function createGameServer(http: Server, settings: Settings, page?: Handler): GameServer {
  const store = new Store(settings.dataDir);
  // Puts the key of the accounts into the data, before these are copied for the first time.
  const accounts = new Accounts(ensureSigningKey(store));
  initZones(store);
  loadTables();
  recomputeDerivedData(store, settings.version);
  const game = new Game(store, settings, rules, rawRules, beforeRequest, beforeSave);
  const clock = startScheduler(game);
  verifyPendingEnds(game);
  const web = new WebRoutes(accounts, game, settings);
  const host = hostRoutes(accounts, settings, (id, proof) => confirmOrder(game, id, proof));
  const folders: [string, string][] = [
    ['/res/', path.join(ROOT, 'res')],
    ['/resource/', path.join(ROOT, 'res/resource')],
  ];
  if (!page) folders.push(['/', path.join(ROOT, 'dist')]);
  const files = new StaticFiles(folders);

  const door = new ConnectionGuard(settings);

  const answer = async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    const address = (request.url ?? '/').split('?')[0];
    if (settings.page) response.setHeader('Access-Control-Allow-Origin', settings.page);
    if (request.method === 'OPTIONS') {
      response.writeHead(204, { 'Access-Control-Allow-Headers': 'Content-Type' }).end();
      return;
    }
    if (request.method === 'POST') {
      if (!door.isAllowedOrigin(request)) {
        response.writeHead(403).end();
        return;
      }
      const body = await readBody(request);
      if (body === null) {
        response.writeHead(413).end();
        return;
      }
      let result: object | null = null;
      if (address.startsWith('/api/'))
        result = await web.handle(address.slice(5), body, door.clientAddress(request), null);
      else if (address.startsWith('/host/') && Object.hasOwn(host, address.slice(6)))
        result = await host[address.slice(6)](body);
      await new Promise<void>((go, lost) =>
        store.commits.sendAfterCommit({ send: go, discard: () => lost(new Error('not kept')) }),
      );
      response.writeHead(result ? 200 : 404, { 'Content-Type': 'application/json; charset=utf-8' });
      response.end(result ? JSON.stringify(result) : undefined);
      return;
    }
    if (await files.serve(request, response)) return;
    if (page) page(request, response);
    else response.writeHead(404, { 'Content-Type': 'text/plain; charset=utf-8' }).end('not found');
  };

  http.on('request', (request, response) => {
    answer(request, response).catch((error) => {
      // The address of the page may carry a login.
      const what = `${request.method} ${request.url?.split('?')[0]}`;
      const isTheirs = error instanceof SyntaxError || error.code === 'ECONNRESET';
      if (isTheirs) logLine('broken request', what);
      else logError('request', error, what);
      if (!response.headersSent) response.writeHead(isTheirs ? 400 : 500);
      response.end();
    });
  });
  const sockets = new WebSocketServer({ noServer: true, maxPayload: MAX_BODY_BYTES });
  http.on('connection', (socket) => {
    if (!door.isProxy(socket)) door.enter(socket);
  });
  http.on('upgrade', (request, socket, head) => {
    if (request.url?.split('?')[0] !== SOCKET_PATH) {
      socket.destroy();
      return;
    }
    if (!door.isAllowedOrigin(request)) {
      socket.destroy();
      return;
    }
    const from = door.clientAddress(request);
    if (door.isProxy(request.socket)) door.enter(request.socket, from);
    sockets.handleUpgrade(request, socket, head, (ws) => {
      new Connection(ws, game, web, from);
    });
  });

  const { address, port } = http.address() as AddressInfo;
  let waits = true;
  let closed: Promise<void> | undefined;
  const close = async (): Promise<void> => {
    const end = performance.now() + VERDICT_TIMEOUT_MS;
    // A verdict is sent as soon as it is found, and has left when the next look sees that none is missing.
    while (waits && isAnyVerifying() && performance.now() < end) await pause(CHECK_MS);
    clearInterval(clock);
    // Before the store closes: when a player leaves, that is written down.
    await Promise.all(
      [...sockets.clients].map(
        (socket) =>
          new Promise((closed) => {
            socket.once('close', closed);
            socket.terminate();
          }),
      ),
    );
    await new Promise((resolve) => {
      http.close(resolve);
      http.closeAllConnections();
    });
    store.close();
  };
  return {
    game,
    port,
    addresses: hostNamesOf(address).map((name) => `http://${name}:${port}/`),
    close(atOnce = false) {
      if (atOnce) waits = false;
      return (closed ??= close());
    },
  };
}

function hostNamesOf(address: string): string[] {
  if (address === LOCALHOST || address === '::1') return ['localhost'];
  if (!/^(0\.0\.0\.0|::)$/.test(address)) return [address.includes(':') ? `[${address}]` : address];
  const cards = Object.values(networkInterfaces()).flatMap((card) => card ?? []);
  return [
    'localhost',
    ...cards.flatMap((card) => (card.family === 'IPv4' && !card.internal ? card.address : [])),
  ];
}

function readBody(request: IncomingMessage): Promise<string | null> {
  return new Promise((resolve, reject) => {
    const parts: Buffer[] = [];
    let size = 0;
    request.on('data', (part: Buffer) => {
      size += part.length;
      if (size <= MAX_BODY_BYTES) parts.push(part);
    });
    request.on('end', () => resolve(size > MAX_BODY_BYTES ? null : Buffer.concat(parts).toString('utf8')));
    request.on('error', reject);
  });
}
