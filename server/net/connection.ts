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
import type { Game, Line } from '../game';
import { logLine } from '../log';
import type { WebRoutes } from '../web/routes';

const decoder = new TextDecoder();
const encoder = new TextEncoder();

export class Connection implements Line {
  /** 0 before the login. */
  uid = 0;

  constructor(
    private readonly _socket: WebSocket,
    private readonly _game: Game,
    private readonly _routes: WebRoutes,
    private readonly _address: string,
  ) {
    _socket.on('message', (data: Buffer, isBinary) => this.onData(data, isBinary));
    _socket.on('close', () => this.onClose());
    _socket.on('error', (error) => logLine(`socket of player ${this.uid}: ${error.message}`));
  }

  send(frame: Frame): void {
    if (this._socket.readyState === 1) this._socket.send(writeFrame(frame));
  }
  close(reason: string): void {
    this._socket.close(1000, reason);
  }
  /** From now on everything on this socket belongs to this player. */
  bind(uid: number): void {
    if (this.uid !== 0 && this.uid !== uid) this._game.disconnect(this.uid, this);
    this.uid = uid;
    this._game.connect(uid, this);
  }

  private onData(data: Buffer, isBinary: boolean): void {
    let frame: Frame;
    try {
      if (!isBinary) throw new Error('text instead of a frame');
      frame = readFrame(data);
    } catch (error) {
      logLine(`unreadable frame of player ${this.uid}: ${(error as Error).message}`);
      this.system(0);
      return;
    }
    if (frame.kind === FrameKind.CONTROL) this.onControl(frame);
    else if (frame.kind === FrameKind.WEB) void this.onWeb(frame);
    else if (frame.kind === FrameKind.MESSAGE) this.onMessage(frame);
  }

  private onControl(frame: Frame): void {
    if (frame.id === ControlId.CHAT_LOGIN)
      this.system(this.uid ? SystemType.CHAT_LOGIN_DONE : SystemType.CHAT_LOGIN_GONE);
    else this.send(frame);
  }

  private onMessage(frame: Frame): void {
    if (this.uid) this._game.handle(this.uid, frame, this);
    else this.system(SystemType.LOGIN_GONE);
  }

  private async onWeb(frame: Frame): Promise<void> {
    const answer = await this._routes.answer(frame.id, decoder.decode(frame.body), this._address, this);
    this.send({ ...frame, body: encoder.encode(JSON.stringify(answer)) });
  }

  private system(type: number): void {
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
    if (this.uid) this._game.disconnect(this.uid, this);
  }
}
