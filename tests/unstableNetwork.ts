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

export interface NetworkConditions {
  /** Delay until all connections break the next time, in ms. */
  getBreakDelay(): number;
  /** Whether this request never gets a response. */
  isDropped(url: string): boolean;
  /** Whether only half of the file is sent, with a matching Content-Length. */
  isTruncated?(url: string): boolean;
  bitsPerSecond: number;
}

async function sendTruncated(serverResponse: IncomingMessage, response: ServerResponse): Promise<void> {
  const body = await buffer(serverResponse);
  const half = body.subarray(0, body.length / 2);
  response
    .writeHead(serverResponse.statusCode!, { ...serverResponse.headers, 'content-length': half.length })
    .end(half);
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
      if (!url.startsWith('/?') && _conditions.isDropped(url)) {
        this.log.push(`no response for ${url}`);
        // Stays open when the other connections break, so that only a timeout can detect it.
        this._sockets.delete(request.socket);
        return;
      }
      const isTruncated = this._conditions.isTruncated?.(url);
      if (isTruncated) headers['accept-encoding'] = 'identity';
      const serverRequest = sendRequest(
        { port: this._serverPort, path: url, method, headers },
        (serverResponse) => {
          if (isTruncated) void sendTruncated(serverResponse, response);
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
    this._breakTimer = setTimeout(() => {
      this.log.push(`${this._sockets.size} connections break`);
      for (const socket of this._sockets) socket.destroy();
      this.scheduleBreak();
    }, this._conditions.getBreakDelay());
  }
}
