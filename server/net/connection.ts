// One socket: frames in, frames out. Whatever comes in, the server goes on.

import type { WebSocket } from 'ws';
import {
  Channel,
  ControlId,
  type Frame,
  FrameKind,
  readFrame,
  SystemType,
  writeFrame,
} from '../../src/base/wire';
import type { FrameSink, Game } from '../game';
import { logError, logLine } from '../log';
import type { WebRoutes } from '../web/routes';
import { ClientQueue } from './fairQueue';

const decoder = new TextDecoder();
const encoder = new TextEncoder();
const CONTROLS: string[] = Object.values(ControlId);
/** A client that reads nothing would fill the memory. */
const MAX_BUFFERED_BYTES = 4 << 20;
/** Bytes of a frame before the login. */
const MAX_PRE_LOGIN_BYTES = 1 << 16;
const MAX_QUEUED_REQUESTS = 100;
/** A phone that has lost its network doesn't say so. */
const PING_INTERVAL_MS = 10_000;
const MAX_MISSED_PINGS = 3;

export class Connection implements FrameSink {
  /** 0 before the login. */
  uid = 0;
  private readonly _errands = new ClientQueue();
  private _unheard = 0;
  private readonly _check = setInterval(() => this.check(), PING_INTERVAL_MS).unref();

  constructor(
    private readonly _socket: WebSocket,
    private readonly _game: Game,
    private readonly _routes: WebRoutes,
    private readonly _address: string,
  ) {
    _socket.on('message', (data: Buffer, isBinary) => {
      if (_socket.readyState !== _socket.OPEN) return;
      this._errands.add(() => this.onData(data, isBinary));
      // What the client sends beyond these waits in its own system.
      if (this._errands.requests.length >= MAX_QUEUED_REQUESTS) _socket.pause();
    });
    _socket.on('pong', () => (this._unheard = 0));
    _socket.on('close', () => this.onClose());
    _socket.on('error', (error) => logLine('socket', `player ${this.uid}: ${error.message}`));
  }

  send(frame: Frame): void {
    if (this._socket.readyState !== this._socket.OPEN) return;
    if (this._socket.bufferedAmount > MAX_BUFFERED_BYTES) this.terminate('reads nothing');
    else this._socket.send(writeFrame(frame));
  }
  /** Requests that still wait here are dropped: they would overtake those that the client sends again. */
  close(reason: string): void {
    this._errands.clear();
    this._socket.close(1000, reason);
  }
  /** From now on everything on this socket belongs to this player. */
  bind(uid: number): void {
    // The client may have gone while a platform was asked who he is.
    if (this._socket.readyState !== this._socket.OPEN) return;
    if (this.uid !== 0 && this.uid !== uid) this._game.disconnect(this.uid, this);
    this.uid = uid;
    this._game.connect(uid, this);
  }

  private terminate(reason: string): void {
    logLine('socket cut', `player ${this.uid}: ${reason}`);
    this._errands.clear();
    this._socket.terminate();
  }
  private check(): void {
    if (this._socket.isPaused) return;
    if (this._unheard++ === MAX_MISSED_PINGS) this.terminate('no sign of life');
    else this._socket.ping();
  }

  /** A client that misses an answer connects anew and asks again. */
  private onData(data: Buffer, isBinary: boolean): void {
    if (this._socket.isPaused && this._errands.requests.length === 0) this._socket.resume();
    try {
      this.dispatchFrame(data, isBinary);
    } catch (error) {
      logError('frame', error, `player ${this.uid}`);
      this.terminate('an answer is missing');
    }
  }

  private dispatchFrame(data: Buffer, isBinary: boolean): void {
    if (this.uid === 0 && data.length > MAX_PRE_LOGIN_BYTES) {
      this.terminate(`${data.length} bytes before the login`);
      return;
    }
    let frame: Frame;
    try {
      if (!isBinary) throw new Error('text instead of a frame');
      frame = readFrame(data);
    } catch (error) {
      logLine('unreadable frame', `player ${this.uid}: ${(error as Error).message}`);
      this.sendSystem(0);
      return;
    }
    if (frame.kind === FrameKind.CONTROL) this.onControl(frame);
    else if (frame.kind === FrameKind.WEB) void this.onWeb(frame);
    else if (frame.kind === FrameKind.MESSAGE) this.onMessage(frame);
  }

  private onControl(frame: Frame): void {
    if (frame.id === ControlId.CHAT_LOGIN)
      this.sendSystem(this.uid ? SystemType.CHAT_LOGGED_IN : SystemType.CHAT_LOGIN_REQUIRED);
    else if (CONTROLS.includes(frame.id)) this.send({ ...frame, body: new Uint8Array() });
  }

  private onMessage(frame: Frame): void {
    if (this.uid) this._game.handle(this.uid, frame, this);
    else this.sendSystem(SystemType.LOGIN_REQUIRED);
  }

  private async onWeb(frame: Frame): Promise<void> {
    const answer = await this._routes.handle(frame.id, decoder.decode(frame.body), this._address, this);
    this._game.send([[this, { ...frame, body: encoder.encode(JSON.stringify(answer)) }]]);
  }

  private sendSystem(type: number): void {
    this.send({
      kind: FrameKind.SYSTEM,
      channel: Channel.LOGIC,
      seq: -1,
      key: 0,
      id: String(type),
      body: new Uint8Array(),
    });
  }

  private onClose(): void {
    clearInterval(this._check);
    this._errands.clear();
    if (this.uid) this._game.disconnect(this.uid, this);
  }
}
