// The game server: serves the page, its resources, web requests and the WebSocket on one port.

import fs from 'node:fs';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { networkInterfaces } from 'node:os';
import path from 'node:path';
import { type WebSocket, WebSocketServer } from 'ws';
import { BadWordChecker } from '../src/base/badWords';
import { gunzipText } from '../src/base/gzipUtils';
import { ProtoCfgParser } from '../src/protocol/codec/protoCfgParser';
import { schema } from '../src/protocol/messages';
import { registerRecords } from '../src/protocol/records/registerRecords';
import { Accounts, ensureSigningKey } from './accounts';
import { Clock } from './clock';
import { initZones } from './content';
import { GameServer } from './game';
import { logError, logLine } from './log';
import { Connection } from './net/connection';
import { ConnectionFilter } from './net/connectionFilter';
import { Store } from './player/store';
import { beforeRequest, binaryHandlers, confirmOrder, requestHandlers, updateDerivedValues } from './rules';
import { verifyPendingResults } from './rules/battle/results';
import { startWorker } from './rules/battle/verifyPool';
import { loadTables } from './rules/common/tables';
import { startScheduler } from './scheduler';
import { LOCALHOST, type Settings } from './settings';
import { listen } from './startChecks';
import { StaticFiles } from './web/files';
import { createPlatformRoutes } from './web/platformRoutes';
import { WebRoutes } from './web/routes';

const ROOT_DIR = path.resolve(import.meta.dirname, '..');
/** Limit for web requests and frames. Valid messages are much smaller. */
const MAX_BODY_BYTES = 1 << 20;
/** Browsers store a cookie for each account, up to about 180 per host. The default limit of 16 KB is too low for them. */
const MAX_HEADER_BYTES = 1 << 16;
export const SOCKET_PATH = '/websocket';

type HttpHandler = (request: IncomingMessage, response: ServerResponse) => void;
type AsyncHttpHandler = (request: IncomingMessage, response: ServerResponse) => Promise<void>;

export interface RunningServer {
  readonly game: GameServer;
  readonly port: number;
  /** URLs of the game. The first one is for this computer. */
  readonly addresses: string[];
  /**
   * Waits for a running backup, then stops the server. The next start verifies the battles whose verification is pending.
   * Rejects if the save data were deleted and can't be saved again. The server then continues, because its open files still
   * exist.
   */
  close(): Promise<void>;
}

/** Starts the server. `servePage` handles requests for files that don't exist, and replaces the built page. */
export async function startServer(settings: Settings, servePage?: HttpHandler): Promise<RunningServer> {
  registerRecords();
  ProtoCfgParser.instance.buildFromString(JSON.stringify(schema));
  Clock.sync();
  const badWords = path.join(ROOT_DIR, 'res/login/badwords.bin');
  if (fs.existsSync(badWords)) BadWordChecker.init(gunzipText(fs.readFileSync(badWords)));

  // Open the port before the save data, because another instance of the game may use both.
  const http = createServer({ maxHeaderSize: MAX_HEADER_BYTES });
  await listen(http, settings);
  try {
    return createGameServer(http, settings, servePage);
  } catch (error) {
    http.close();
    throw error;
  }
}

/** Must stay synchronous, so that no request arrives before the server is ready, and `startServer` catches its errors. */
function createGameServer(http: Server, settings: Settings, servePage?: HttpHandler): RunningServer {
  const store = new Store(settings.dataDir);
  // Store the signing key before the first backup is made.
  const accounts = new Accounts(ensureSigningKey(store));
  initZones(store);
  loadTables();
  const game = new GameServer(store, settings, {
    requestHandlers,
    binaryHandlers,
    beforeRequest,
    updateDerivedValues,
  });
  const scheduler = startScheduler(game);
  // Back up now, because the previous server process may have stopped between two backups.
  store.backUpInThread();
  startWorker();
  verifyPendingResults(game);
  const webRoutes = new WebRoutes(accounts, game, settings);
  const connectionFilter = new ConnectionFilter(settings);
  http.on('request', createRequestListener(game, accounts, connectionFilter, webRoutes, servePage));
  const sockets = acceptSockets(http, game, connectionFilter, webRoutes);

  const { address, port } = http.address() as AddressInfo;
  let closing: Promise<void> | undefined;
  const disconnectAndClose = async (): Promise<void> => {
    clearInterval(scheduler);
    // Stop accepting connections first, so that disconnected clients can't reconnect.
    const httpClosed = new Promise((resolve) => http.close(resolve));
    http.closeAllConnections();
    game.logOutAll();
    await Promise.all([...sockets.clients].map(disconnect));
    await httpClosed;
    store.close();
  };
  return {
    game,
    port,
    addresses: hostNamesOf(address).map((name) => `http://${name}:${port}/`),
    async close() {
      await store.backupEnd;
      // The same signal can arrive twice: from the terminal and from npm.
      if (!closing) {
        store.saveDeletedData();
        // Disconnects everybody in the same tick, because later changes wouldn't be saved.
        closing = disconnectAndClose();
      }
      await closing;
    },
  };
}

/** Returns the listener for HTTP requests. POST requests call a route, all others get a file. */
function createRequestListener(
  game: GameServer,
  accounts: Accounts,
  connectionFilter: ConnectionFilter,
  webRoutes: WebRoutes,
  servePage?: HttpHandler,
): HttpHandler {
  const { store, settings } = game;
  const platformRoutes = createPlatformRoutes(accounts, settings, (id, paidAmount) =>
    confirmOrder(game, id, paidAmount),
  );
  const folders: [string, string][] = [
    ['/res/', path.join(ROOT_DIR, 'res')],
    ['/resource/', path.join(ROOT_DIR, 'res/resource')],
  ];
  if (!servePage) folders.push(['/', path.join(ROOT_DIR, 'dist')]);
  const files = new StaticFiles(folders);

  /** Calls the route for a URL, such as "/api/user/login.do". Returns null if there is none. */
  const callRoute = async (
    body: string,
    request: IncomingMessage,
    response: ServerResponse,
  ): Promise<object | null> => {
    const [, folder, name] = /^\/(api|host)\/(.*)$/s.exec(pathOf(request)) ?? [];
    if (folder === 'api')
      return webRoutes.handle(name, body, connectionFilter.clientAddress(request), /* socket */ null);
    if (folder === 'host' && Object.hasOwn(platformRoutes, name))
      return platformRoutes[name](body, request.headers.cookie ?? '', (cookie) =>
        response.setHeader('Set-Cookie', cookie),
      );
    return null;
  };
  const handlePost: AsyncHttpHandler = async (request, response) => {
    if (!connectionFilter.isAllowedOrigin(request)) {
      response.writeHead(403).end();
      return;
    }
    const body = await readBody(request);
    if (body === null) {
      response.writeHead(413).end();
      return;
    }
    const result = await callRoute(body, request, response);
    // Like all replies, this one is only sent after the changes are committed.
    await waitForCommit(store);
    response.writeHead(statusOf(result), { 'Content-Type': 'application/json; charset=utf-8' });
    response.end(result ? JSON.stringify(result) : undefined);
  };
  const handleRequest: AsyncHttpHandler = async (request, response) => {
    if (settings.pageOrigin) {
      response.setHeader('Access-Control-Allow-Origin', settings.pageOrigin);
      // Allows the cookie with the account.
      response.setHeader('Access-Control-Allow-Credentials', 'true');
    }
    if (request.method === 'OPTIONS') {
      response.writeHead(204, { 'Access-Control-Allow-Headers': 'Content-Type' }).end();
      return;
    }
    if (request.method === 'POST') return handlePost(request, response);
    if (await files.serve(request, response)) return;
    if (servePage) servePage(request, response);
    else response.writeHead(404, { 'Content-Type': 'text/plain; charset=utf-8' }).end('not found');
  };

  return (request, response) => {
    handleRequest(request, response).catch((error) => endFailedRequest(request, response, error));
  };
}

function endFailedRequest(
  request: IncomingMessage,
  response: ServerResponse,
  error: NodeJS.ErrnoException,
): void {
  // Omit the query, because it may contain credentials.
  const target = `${request.method} ${pathOf(request)}`;
  const isClientError = error instanceof SyntaxError || error.code === 'ECONNRESET';
  if (isClientError) logLine('broken request', target);
  else logError('request', error, target);
  if (!response.headersSent) response.writeHead(isClientError ? 400 : 500);
  response.end();
}

/** Resolves when all previous changes are committed. Rejects if they can't be saved. */
const waitForCommit = ({ transactions }: Store): Promise<void> =>
  new Promise((resolve, reject) =>
    transactions.sendAfterCommit({ send: resolve, discard: () => reject(new Error('not saved')) }),
  );

/** Returns the path of a request's URL, without the query. */
const pathOf = ({ url = '/' }: IncomingMessage): string => url.split('?')[0];

/** Returns the HTTP status for the result of a route, which is null if the route doesn't exist. */
function statusOf(result: object | null): number {
  if (!result) return 404;
  // Platforms repeat a payment notification until its status is 200.
  const isUnpaid = 'paid' in result && !result.paid;
  return isUnpaid ? 402 : 200;
}

/** Returns the body, or null if it exceeds `MAX_BODY_BYTES`. */
function readBody(request: IncomingMessage): Promise<string | null> {
  return new Promise((resolve, reject) => {
    const chunks: Buffer[] = [];
    let size = 0;
    request.on('data', (chunk: Buffer) => {
      size += chunk.length;
      if (size <= MAX_BODY_BYTES) chunks.push(chunk);
    });
    request.on('end', () => resolve(size > MAX_BODY_BYTES ? null : Buffer.concat(chunks).toString('utf8')));
    request.on('error', reject);
  });
}

/** Accepts WebSocket connections on the port of the HTTP server, and tracks all connections until they have a player. */
function acceptSockets(
  http: Server,
  game: GameServer,
  connectionFilter: ConnectionFilter,
  webRoutes: WebRoutes,
): WebSocketServer {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: MAX_BODY_BYTES });
  // Connections of a proxy are counted later, because only the request contains the client's address.
  http.on('connection', (socket) => {
    if (!connectionFilter.isProxy(socket)) connectionFilter.trackConnection(socket);
  });
  http.on('upgrade', (request, socket, head) => {
    if (pathOf(request) !== SOCKET_PATH || !connectionFilter.isAllowedOrigin(request)) {
      socket.destroy();
      return;
    }
    const clientAddress = connectionFilter.clientAddress(request);
    if (connectionFilter.isProxy(request.socket))
      connectionFilter.trackConnection(request.socket, clientAddress);
    sockets.handleUpgrade(request, socket, head, (ws) => {
      new Connection(ws, game, webRoutes, clientAddress, (hasPlayer) => {
        if (hasPlayer) connectionFilter.releaseConnection(request.socket);
        // The socket stays open until the client confirms the end.
        else connectionFilter.trackConnection(request.socket, clientAddress);
      });
    });
  });
  return sockets;
}

const disconnect = (socket: WebSocket): Promise<void> =>
  new Promise((resolve) => {
    socket.once('close', () => resolve());
    socket.terminate();
  });

/** Returns the names under which browsers can reach a listening address. */
function hostNamesOf(address: string): string[] {
  if (address === LOCALHOST || address === '::1') return ['localhost'];
  const isAnyAddress = address === '0.0.0.0' || address === '::';
  if (!isAnyAddress) return [address.includes(':') ? `[${address}]` : address];
  const ownAddresses = Object.values(networkInterfaces())
    .flatMap((interfaceAddresses) => interfaceAddresses ?? [])
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map(({ address }) => address);
  return ['localhost', ...ownAddresses];
}
