// Proxy in front of the game server that simulates a bad mobile network.

import {
  createServer,
  type IncomingMessage,
  type Server,
  type ServerResponse,
  request as sendRequest,
} from 'node:http';
import { type AddressInfo, connect, type Socket } from 'node:net';
import type { Duplex } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import type { Page } from 'playwright-core';

/**
 * How a response is lost. "truncated" sends half of the file with a matching Content-Length, so that browsers cache it.
 * They also cache that a file is "empty" or "missing".
 */
export type Loss = 'no response' | 'connection reset' | 'cut off' | 'truncated' | 'empty' | 'missing';

export interface NetworkConditions {
  /** Delay until all connections break the next time, in ms. By default they don't break. */
  getBreakDelay?(): number;
  /**
   * Number of bytes of scripts after which all connections break. Scripts that are requested together share them equally.
   * Counts bytes instead of time, so that busy machines get as far as others.
   */
  bytesPerBreak?: number;
  /** Returns how the response for a URL is lost, if it is. */
  findLoss(url: string): Loss | undefined;
  bitsPerSecond: number;
}

/** A script that is being sent in small parts. */
interface Transfer {
  response: ServerResponse;
  content: Buffer;
  sentBytes: number;
}
const PART_BYTES = 20_000;
const PART_INTERVAL_MS = 5;

/** Sends half of a response. If it is cut off, the browser notices that the rest is missing. */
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
  private readonly _transfers = new Set<Transfer>();
  private _bytesSinceBreak = 0;
  private _transferTimer: NodeJS.Timeout | undefined;
  private _breakTimer: NodeJS.Timeout | undefined;
  private _serverPort = 0;

  private constructor(private readonly _conditions: NetworkConditions) {
    this._server = createServer((request, response) => this.onRequest(request, response));
    this._server.on('connection', (socket) => {
      this._sockets.add(socket);
      socket.on('close', () => this._sockets.delete(socket));
    });
    this._server.on('upgrade', (request, socket, head) => this.connectWebSocket(request, socket, head));
  }
  private onRequest(request: IncomingMessage, response: ServerResponse): void {
    const { url = '' } = request;
    // The page itself always loads, because only its scripts can retry.
    const loss = url.startsWith('/?') ? undefined : this._conditions.findLoss(url);
    if (loss) this.log.push(`${loss}: ${url}`);
    const cachedHeaders = { 'Cache-Control': 'max-age=600', 'Content-Type': 'text/javascript' };
    switch (loss) {
      case 'no response':
        // Stays open when the other connections break, so that only a timeout can detect it.
        this._sockets.delete(request.socket);
        break;
      case 'connection reset':
        request.socket.resetAndDestroy();
        break;
      case 'missing':
        response.writeHead(404, cachedHeaders).end();
        break;
      case 'empty':
        response.writeHead(200, cachedHeaders).end();
        break;
      default:
        this.forwardRequest(request, response, loss);
    }
  }
  private forwardRequest(
    request: IncomingMessage,
    response: ServerResponse,
    loss: 'cut off' | 'truncated' | undefined,
  ): void {
    const { url = '', method, headers } = request;
    if (loss) headers['accept-encoding'] = 'identity';
    const options = { port: this._serverPort, path: url, method, headers };
    const serverRequest = sendRequest(options, async (serverResponse) => {
      if (loss) {
        await sendHalf(serverResponse, response, loss === 'cut off');
        return;
      }
      response.writeHead(serverResponse.statusCode!, serverResponse.headers);
      const isSentInParts = this._conditions.bytesPerBreak && url.endsWith('.js');
      if (isSentInParts)
        this._transfers.add({ response, content: await buffer(serverResponse), sentBytes: 0 });
      else serverResponse.pipe(response);
    });
    serverRequest.on('error', () => response.destroy());
    request.pipe(serverRequest);
  }
  /** Repeats the request for a WebSocket at the game server, and then forwards all data. */
  private connectWebSocket({ url, rawHeaders }: IncomingMessage, socket: Duplex, head: Buffer): void {
    const serverSocket = connect(this._serverPort, 'localhost');
    // `rawHeaders` contains names and values alternately.
    const headerLines = rawHeaders
      .map((text, index) => (index % 2 === 0 ? `${text}: ` : `${text}\r\n`))
      .join('');
    serverSocket.write(`GET ${url} HTTP/1.1\r\n${headerLines}\r\n`);
    serverSocket.write(head);
    serverSocket.pipe(socket).pipe(serverSocket);
    serverSocket.on('error', () => {}).on('close', () => socket.destroy());
    socket.on('error', () => {}).on('close', () => serverSocket.destroy());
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
    if (this._conditions.bytesPerBreak)
      this._transferTimer = setInterval(() => this.sendPart(), PART_INTERVAL_MS);
  }
  close(): void {
    clearTimeout(this._breakTimer);
    clearInterval(this._transferTimer);
    this._server.close();
    this._server.closeAllConnections();
  }
  private breakConnections(): void {
    this.log.push(`${this._sockets.size} connections break`);
    for (const socket of this._sockets) socket.destroy();
  }
  private scheduleBreak(): void {
    if (!this._conditions.getBreakDelay) return;
    this._breakTimer = setTimeout(() => {
      this.breakConnections();
      this.scheduleBreak();
    }, this._conditions.getBreakDelay());
  }
  /** Sends a part of the script that is furthest behind. */
  private sendPart(): void {
    const [transfer] = [...this._transfers].sort((a, b) => a.sentBytes - b.sentBytes);
    if (!transfer) return;
    const part = transfer.content.subarray(transfer.sentBytes, transfer.sentBytes + PART_BYTES);
    transfer.sentBytes += part.length;
    this._bytesSinceBreak += part.length;
    if (transfer.sentBytes < transfer.content.length) transfer.response.write(part);
    else {
      transfer.response.end(part);
      this._transfers.delete(transfer);
    }
    if (this._bytesSinceBreak < this._conditions.bytesPerBreak!) return;
    this._bytesSinceBreak = 0;
    this._transfers.clear();
    this.breakConnections();
  }
}
