// Test client that can send any request, including invalid ones.

import { WebSocket } from 'ws';
import { ByteReader } from '../../src/base/bytes';
import { Channel, type Frame, FrameKind, readFrame, writeFrame } from '../../src/base/socketFrames';
import { SOCKET_PATH } from '../server';

export const post = async (port: number, address: string, body: object): Promise<any> => {
  // Don't reuse connections, because the server closes idle ones after some seconds, possibly during the next
  // request.
  const init = { method: 'POST', headers: { connection: 'close' }, body: JSON.stringify(body) };
  return (await fetch(`http://localhost:${port}/${address}`, init)).json();
};

const TIMEOUT_MS = 120_000;

/** WebSocket client without any checks. */
export class RawClient {
  readonly frames: Frame[] = [];
  readonly socket: WebSocket;
  readonly closed: Promise<number>;
  private _seq = 0;

  constructor(port: number) {
    this.socket = new WebSocket(`ws://localhost:${port}${SOCKET_PATH}`);
    this.closed = new Promise((resolve) => this.socket.once('close', resolve));
    this.socket.on('message', (data: Buffer) => this.frames.push(readFrame(data)));
    this.socket.on('error', () => {});
  }
  async open(): Promise<this> {
    await new Promise((resolve) => this.socket.once('open', resolve));
    return this;
  }
  /** Sends a message. Returns the reply or the next system message. */
  async ask(
    id: string,
    body: Uint8Array = new Uint8Array(),
    kind: number = FrameKind.MESSAGE,
  ): Promise<Frame> {
    const seq = this._seq++;
    const response = new Promise<Frame>((resolve, reject) => {
      setTimeout(reject, TIMEOUT_MS, new Error(`no answer to ${id}`)).unref();
      const onMessage = (data: Buffer): void => {
        const frame = readFrame(data);
        if (frame.seq !== seq && frame.kind !== FrameKind.SYSTEM) return;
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
  async result(id: string, body?: Uint8Array): Promise<number> {
    return new ByteReader((await this.ask(id, body)).body).readInt();
  }
}
