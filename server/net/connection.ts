// Connection to one client over a WebSocket. Malformed input never stops the server.

import type { WebSocket } from 'ws';
import {
  Channel,
  ControlId,
  type Frame,
  FrameKind,
  NO_REPLY,
  readFrame,
  SystemType,
  writeFrame,
} from '../../src/base/socketFrames';
import type { ClientConnection, GameServer } from '../game';
import { logError, logLine } from '../log';
import type { WebRoutes } from '../web/routes';
import { ClientQueue } from './fairQueue';

const decoder = new TextDecoder();
const encoder = new TextEncoder();
const CONTROL_IDS: string[] = Object.values(ControlId);
/** Send buffer limit. Clients that don't read their messages are disconnected. */
const MAX_BUFFERED_BYTES = 4 << 20;
/** Frame size limit before the login. */
const MAX_PRE_LOGIN_BYTES = 1 << 16;
const MAX_QUEUED_REQUESTS = 100;
/** Heartbeat interval. Phones that lose their network don't close the socket. */
const PING_INTERVAL_MS = 10_000;
const MAX_UNANSWERED_PINGS = 3;

export class Connection implements ClientConnection {
  /** Player ID, 0 before the login. */
  uid = 0;
  private readonly _queue = new ClientQueue();
  private _unansweredPings = 0;
  private readonly _heartbeatTimer = setInterval(() => this.checkHeartbeat(), PING_INTERVAL_MS).unref();

  constructor(
    private readonly _socket: WebSocket,
    private readonly _game: GameServer,
    private readonly _routes: WebRoutes,
    private readonly _clientAddress: string,
    /**
     * Called with true after a login, and with false when the server closes the connection, which stays open until the
     * client confirms that.
     */
    private readonly _onPlayerChanged: (hasPlayer: boolean) => void = () => {},
  ) {
    _socket.on('message', (data: Buffer, isBinary) => {
      if (_socket.readyState !== _socket.OPEN) return;
      this._queue.add(() => this.onData(data, isBinary));
      // Backpressure: further messages wait in the client's send buffer, until `onData` has handled the queued ones.
      if (this._queue.requests.length >= MAX_QUEUED_REQUESTS) _socket.pause();
    });
    _socket.on('pong', () => (this._unansweredPings = 0));
    _socket.on('close', () => this.onClose());
    _socket.on('error', (error) => logLine('socket', `player ${this.uid}: ${error.message}`));
  }

  send(frame: Frame): void {
    if (this._socket.readyState !== this._socket.OPEN) return;
    if (this._socket.bufferedAmount > MAX_BUFFERED_BYTES) this.terminate('send buffer full');
    else this._socket.send(writeFrame(frame));
  }
  /** Closes the socket and drops queued requests, which would overtake the client's retries. */
  close(reason: string): void {
    this._queue.clear();
    this._socket.close(1000, reason);
    this._onPlayerChanged(false);
  }
  /** Assigns the connection to a player after the login. */
  bind(uid: number): void {
    // The client may have disconnected while the platform checked the login.
    if (this._socket.readyState !== this._socket.OPEN) return;
    if (this.uid !== 0 && this.uid !== uid) this._game.disconnect(this.uid, this);
    this.uid = uid;
    this._game.connect(uid, this);
    this._onPlayerChanged(true);
  }

  private terminate(reason: string): void {
    logLine('connection closed', `player ${this.uid}: ${reason}`);
    this._queue.clear();
    this._socket.terminate();
  }
  private checkHeartbeat(): void {
    // Paused sockets don't read the client's pongs.
    if (this._socket.isPaused) return;
    if (this._unansweredPings === MAX_UNANSWERED_PINGS) {
      this.terminate('heartbeat timeout');
      return;
    }
    this._unansweredPings++;
    this._socket.ping();
  }

  /** Handles a message. Disconnects after an error, because the client then reconnects and retries. */
  private onData(data: Buffer, isBinary: boolean): void {
    // The last queued request has started, so the client may send more.
    if (this._socket.isPaused && this._queue.requests.length === 0) this._socket.resume();
    try {
      this.dispatchFrame(data, isBinary);
    } catch (error) {
      logError('frame', error, `player ${this.uid}`);
      this.terminate('request failed');
    }
  }

  private dispatchFrame(data: Buffer, isBinary: boolean): void {
    if (this.uid === 0 && data.length > MAX_PRE_LOGIN_BYTES) {
      this.terminate(`${data.length} bytes before the login`);
      return;
    }
    let frame: Frame;
    try {
      if (!isBinary) throw new Error('expected a binary frame, got text');
      frame = readFrame(data);
    } catch (error) {
      logLine('unreadable frame', `player ${this.uid}: ${(error as Error).message}`);
      // 0 is no system type. The reply only shows that the connection is alive.
      this.sendSystemFrame(0);
      return;
    }
    if (frame.kind === FrameKind.CONTROL) this.onControlFrame(frame);
    else if (frame.kind === FrameKind.HTTP) void this.onHttpRequest(frame);
    else if (frame.kind === FrameKind.MESSAGE) this.onMessage(frame);
  }

  private onControlFrame(frame: Frame): void {
    if (frame.id === ControlId.CHAT_LOGIN)
      this.sendSystemFrame(this.uid ? SystemType.CHAT_LOGGED_IN : SystemType.CHAT_LOGIN_REQUIRED);
    // Other control frames only check the connection, so they are echoed.
    else if (CONTROL_IDS.includes(frame.id)) this.send({ ...frame, body: new Uint8Array() });
  }

  private onMessage(frame: Frame): void {
    if (this.uid) this._game.handle(this.uid, frame, this);
    else this.sendSystemFrame(SystemType.LOGIN_REQUIRED);
  }

  /** Handles a web request that the client sends over the socket. Never throws, because `WebRoutes` returns errors. */
  private async onHttpRequest(frame: Frame): Promise<void> {
    const response = await this._routes.handle(
      frame.id,
      decoder.decode(frame.body),
      this._clientAddress,
      this,
    );
    const body = encoder.encode(JSON.stringify(response));
    this._game.send([{ connection: this, frame: { ...frame, body } }]);
  }

  private sendSystemFrame(type: number): void {
    this.send({
      kind: FrameKind.SYSTEM,
      channel: Channel.LOGIC,
      seq: NO_REPLY,
      key: 0,
      id: String(type),
      body: new Uint8Array(),
    });
  }

  private onClose(): void {
    clearInterval(this._heartbeatTimer);
    this._queue.clear();
    if (this.uid) this._game.disconnect(this.uid, this);
  }
}
