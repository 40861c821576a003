// Test client that can send any request, including invalid ones.

import { once } from 'node:events';
import { WebSocket } from 'ws';
import { ByteReader } from '../../src/base/bytes';
import { Channel, type Frame, FrameKind, readFrame, writeFrame } from '../../src/base/socketFrames';
import { SOCKET_PATH } from '../server';

/** Sends an HTTP request, and returns the parsed reply. */
export const post = async (port: number, address: string, body: object): Promise<any> => {
  // Don't reuse connections, because the server closes idle ones after some seconds, possibly during the next
  // request.
  const init = { method: 'POST', headers: { connection: 'close' }, body: JSON.stringify(body) };
  return (await fetch(`http://localhost:${port}/${address}`, init)).json();
};

const TIMEOUT_MS = 120_000;

/** WebSocket client that sends messages as they are, even invalid ones. */
export class RawClient {
  readonly frames: Frame[] = [];
  readonly socket: WebSocket;
  readonly closed: Promise<number>;
  private _seq = 0;

  constructor(port: number) {
    this.socket = new WebSocket(`ws://localhost:${port}${SOCKET_PATH}`);
    this.closed = new Promise((resolve) => this.socket.once('close', resolve));
    this.socket.on('message', (data: Buffer) => this.frames.push(readFrame(data)));
    // Without a listener, errors would end the process. They also close the connection: see `closed`.
    this.socket.on('error', () => {});
  }
  async open(): Promise<this> {
    await once(this.socket, 'open');
    return this;
  }
  /** Sends a message and returns the reply. Before the login and for unreadable messages, it is a system message. */
  async ask(
    id: string,
    body: Uint8Array = new Uint8Array(),
    kind: number = FrameKind.MESSAGE,
  ): Promise<Frame> {
    const seq = this._seq++;
    const response = new Promise<Frame>((resolve, reject) => {
      setTimeout(() => reject(new Error(`no answer to ${id}`)), TIMEOUT_MS).unref();
      const onMessage = (data: Buffer): void => {
        const frame = readFrame(data);
        const isReply = frame.seq === seq || frame.kind === FrameKind.SYSTEM;
        if (!isReply) return;
        this.socket.off('message', onMessage);
        resolve(frame);
      };
      this.socket.on('message', onMessage);
    });
    this.socket.send(writeFrame({ kind, channel: Channel.LOGIC, seq, key: 0, id, body }));
    return response;
  }
  async login(request: object): Promise<any> {
    const { body } = await this.ask('user/login.do', Buffer.from(JSON.stringify(request)), FrameKind.HTTP);
    return JSON.parse(Buffer.from(body).toString());
  }
  /** Sends a request, and returns the result code at the start of the reply. */
  async askForResult(id: string, body?: Uint8Array): Promise<number> {
    return new ByteReader((await this.ask(id, body)).body).readInt();
  }
}
