// Proxy in front of the game server that simulates a bad mobile network.

import {
  createServer,
  type IncomingMessage,
  type Server,
  type ServerResponse,
  request as sendRequest,
} from 'node:http';
import { type AddressInfo, connect, type Socket } from 'node:net';
import { buffer } from 'node:stream/consumers';
import type { Page } from 'playwright-core';

/**
 * How a response is lost. "truncated" sends half of the file with a matching Content-Length, so that browsers cache it.
 * They also cache that a file is "missing".
 */
export type Loss = 'no response' | 'connection reset' | 'cut off' | 'truncated' | 'missing';

export interface NetworkConditions {
  /** Delay until all connections break the next time, in ms. By default they don't break. */
  getBreakDelay?(): number;
  /** Returns how the response for a URL is lost, if it is. */
  findLoss(url: string): Loss | undefined;
  bitsPerSecond: number;
}

async function sendHalf(
  serverResponse: IncomingMessage,
  response: ServerResponse,
  isCutOff: boolean,
): Promise<void> {
  const { statusCode, headers } = serverResponse;
  const body = await buffer(serverResponse);
  const half = body.subarray(0, body.length / 2);
  response.writeHead(statusCode!, { ...headers, 'content-length': (isCutOff ? body : half).length });
  if (isCutOff) response.write(half, () => response.destroy());
  else response.end(half);
}

export class UnstableNetwork {
  /** Simulated failures, printed if the test fails. */
  readonly log: string[] = [];
  private readonly _server: Server;
  private readonly _sockets = new Set<Socket>();
  private _breakTimer: NodeJS.Timeout | undefined;
  private _serverPort = 0;

  private constructor(private readonly _conditions: NetworkConditions) {
    this._server = createServer((request, response) => {
      const { url = '', method, headers } = request;
      // The page itself always loads, because only its scripts can retry.
      const loss = url.startsWith('/?') ? undefined : _conditions.findLoss(url);
      if (loss) this.log.push(`${loss}: ${url}`);
      // Stays open when the other connections break, so that only a timeout can detect it.
      if (loss === 'no response') return void this._sockets.delete(request.socket);
      if (loss === 'connection reset') return void request.socket.resetAndDestroy();
      if (loss === 'missing') return void response.writeHead(404, { 'Cache-Control': 'max-age=600' }).end();
      if (loss) headers['accept-encoding'] = 'identity';
      const serverRequest = sendRequest(
        { port: this._serverPort, path: url, method, headers },
        (serverResponse) => {
          if (loss) void sendHalf(serverResponse, response, loss === 'cut off');
          else {
            response.writeHead(serverResponse.statusCode!, serverResponse.headers);
            serverResponse.pipe(response);
          }
        },
      );
      serverRequest.on('error', () => response.destroy());
      request.pipe(serverRequest);
    });
    this._server.on('connection', (socket) => {
      this._sockets.add(socket);
      socket.on('close', () => this._sockets.delete(socket));
    });
    this._server.on('upgrade', ({ url, rawHeaders }, socket, head) => {
      const serverSocket = connect(this._serverPort, 'localhost');
      const headerLines = rawHeaders
        .map((text, index) => (index % 2 === 0 ? `${text}: ` : `${text}\r\n`))
        .join('');
      serverSocket.write(`GET ${url} HTTP/1.1\r\n${headerLines}\r\n`);
      serverSocket.write(head);
      serverSocket.pipe(socket).pipe(serverSocket);
      serverSocket.on('error', () => {}).on('close', () => socket.destroy());
      socket.on('error', () => {}).on('close', () => serverSocket.destroy());
    });
  }
  static async open(conditions: NetworkConditions): Promise<UnstableNetwork> {
    const network = new UnstableNetwork(conditions);
    await new Promise<void>((resolve) => network._server.listen(0, resolve));
    return network;
  }
  get url(): string {
    return `http://localhost:${(this._server.address() as AddressInfo).port}`;
  }

  /** Forwards requests to the game server at `port`, and limits the bandwidth of the page. */
  async connect(page: Page, port: number): Promise<void> {
    this._serverPort = port;
    const session = await page.context().newCDPSession(page);
    const bytesPerSecond = this._conditions.bitsPerSecond / 8;
    await session.send('Network.emulateNetworkConditions', {
      offline: false,
      latency: 50,
      downloadThroughput: bytesPerSecond,
      uploadThroughput: bytesPerSecond,
    });
    this.scheduleBreak();
  }
  close(): void {
    clearTimeout(this._breakTimer);
    this._server.close();
    this._server.closeAllConnections();
  }
  private scheduleBreak(): void {
    if (!this._conditions.getBreakDelay) return;
    this._breakTimer = setTimeout(() => {
      this.log.push(`${this._sockets.size} connections break`);
      for (const socket of this._sockets) socket.destroy();
      this.scheduleBreak();
    }, this._conditions.getBreakDelay());
  }
}
