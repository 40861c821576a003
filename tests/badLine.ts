// A line on which connections break now and then, and some requests are never answered.

import {
  request as ask,
  createServer,
  type IncomingMessage,
  type Server,
  type ServerResponse,
} from 'node:http';
import { type AddressInfo, connect, type Socket } from 'node:net';
import { buffer } from 'node:stream/consumers';
import type { Page } from 'playwright-core';

export interface Weather {
  /** Until the next break, in ms. */
  pause(): number;
  /** Whether nobody ever answers this request. */
  isLost(url: string): boolean;
  /** Whether only half of it comes, as if that were all. */
  isDamaged?(url: string): boolean;
  /** Bits in a second. */
  speed: number;
}

async function cutShort(answer: IncomingMessage, response: ServerResponse): Promise<void> {
  const whole = await buffer(answer);
  const half = whole.subarray(0, whole.length / 2);
  response.writeHead(answer.statusCode!, { ...answer.headers, 'content-length': half.length }).end(half);
}

export class BadLine {
  /** What the line did, for whoever looks for a fault. */
  readonly log: string[] = [];
  private readonly _server: Server;
  private readonly _sockets = new Set<Socket>();
  private _breaks: NodeJS.Timeout | undefined;
  private _port = 0;

  private constructor(private readonly _weather: Weather) {
    this._server = createServer((request, response) => {
      const { url = '', method, headers } = request;
      // Without the page itself there is nobody who could ask again.
      if (!url.startsWith('/?') && _weather.isLost(url)) {
        this.log.push(`no answer for ${url}`);
        // Nor does the page hear that its connection broke.
        this._sockets.delete(request.socket);
        return;
      }
      const isDamaged = this._weather.isDamaged?.(url);
      if (isDamaged) headers['accept-encoding'] = 'identity';
      const onward = ask({ port: this._port, path: url, method, headers }, (answer) => {
        if (isDamaged) void cutShort(answer, response);
        else {
          response.writeHead(answer.statusCode!, answer.headers);
          answer.pipe(response);
        }
      });
      onward.on('error', () => response.destroy());
      request.pipe(onward);
    });
    this._server.on('connection', (socket) => {
      this._sockets.add(socket);
      socket.on('close', () => this._sockets.delete(socket));
    });
    this._server.on('upgrade', ({ url, rawHeaders }, socket, head) => {
      const onward = connect(this._port, 'localhost');
      const lines = rawHeaders.map((text, i) => (i % 2 === 0 ? `${text}: ` : `${text}\r\n`)).join('');
      onward.write(`GET ${url} HTTP/1.1\r\n${lines}\r\n`);
      onward.write(head);
      onward.pipe(socket).pipe(onward);
      onward.on('error', () => {}).on('close', () => socket.destroy());
      socket.on('error', () => {}).on('close', () => onward.destroy());
    });
  }
  static async open(weather: Weather): Promise<BadLine> {
    const line = new BadLine(weather);
    await new Promise<void>((ready) => line._server.listen(0, ready));
    return line;
  }
  get home(): string {
    return `http://localhost:${(this._server.address() as AddressInfo).port}`;
  }

  /** From now on the page reaches this server. */
  async join(page: Page, port: number): Promise<void> {
    this._port = port;
    const session = await page.context().newCDPSession(page);
    const throughput = this._weather.speed / 8;
    await session.send('Network.emulateNetworkConditions', {
      offline: false,
      latency: 50,
      downloadThroughput: throughput,
      uploadThroughput: throughput,
    });
    this.breakLater();
  }
  close(): void {
    clearTimeout(this._breaks);
    this._server.close();
    this._server.closeAllConnections();
  }
  private breakLater(): void {
    this._breaks = setTimeout(() => {
      this.log.push(`${this._sockets.size} connections break`);
      for (const socket of this._sockets) socket.destroy();
      this.breakLater();
    }, this._weather.pause());
  }
}
