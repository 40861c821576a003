// The one connection to the servers: messages with replies, pushes, web requests, login marks, and what happens to
// all of them when the connection is lost.

import { AppEventDispatcher } from '../base/events';
import { getTimer } from '../base/getTimer';
import { reportError } from '../base/report';
import { Channel, type Frame, FrameKind, NO_REPLY, readFrame, SystemType, writeFrame } from '../base/wire';
import { InMessage, type OutMessage } from './outMessage';
import { getJson, postJson, type WebAnswer } from './web';

export const NetEvent = {
  CONNECTED: 'NE_WS_CONNECTED',
  DISCONNECTED: 'NE_WS_DISCONNECTED',
  RECONNECTED: 'NE_WS_RECONNECTED_MESSAGE',
  SYSTEM: 'NE_WS_SYS_MESSAGE',
  LOGIC: 'NE_WS_LOGIC_MESSAGE',
  LOGIN: 'NE_WS_LOGIN_SUCC',
  CHAT_LOGIN: 'NE_WS_CHAT_LOGIN_SUCC',
} as const;

type ReplyHandler = (message: InMessage) => void;

/** A request that has no answer yet. It outlives the connection: after the next login it is sent again. */
interface Pending {
  frame: Frame;
  handler: ReplyHandler | null;
  sent: boolean;
}

interface PendingWeb {
  callback: WebAnswer | null;
  receiver: unknown;
}

/** Numbers of the requests on one connection. */
export class SeqNumGenerator {
  private _next = 0;
  nextSeq(): number {
    return this._next++;
  }
  resetGenerator(_from: unknown = null): this {
    this._next = 0;
    return this;
  }
}

/** No word from the server for so long after a sign of life was sent: the connection is dead, whatever it says. */
const SILENCE_MS = 12_000;
const encoder = new TextEncoder();
const decoder = new TextDecoder();

export class NetManager extends AppEventDispatcher {
  static readonly instance = new NetManager();
  static useChatServer = true;

  enableReconnect = false;
  private _socket: WebSocket | null = null;
  private _login = false;
  private _chatLogin = false;
  private _wasLost = false;
  private _askedAt = -1;
  private _site = '';
  private readonly _seq = new SeqNumGenerator();
  private _pending: Pending[] = [];
  private readonly _web = new Map<number, PendingWeb>();
  /** Differs between runs of the client, so that keys never meet. */
  private _nextKey = Math.floor(Math.random() * 2 ** 31) * 2 ** 20 + 1;
  private _recover: (done: () => void) => void = (done) => done();

  get connected(): boolean {
    return this._socket?.readyState === 1;
  }
  get hasLogin(): boolean {
    return this._login;
  }
  get hasChatLogin(): boolean {
    return this._chatLogin;
  }

  connectToServer(url: string): void {
    this.close();
    const socket = new WebSocket(url);
    socket.binaryType = 'arraybuffer';
    this._socket = socket;
    socket.onopen = () => {
      if (socket !== this._socket) return;
      this._askedAt = -1;
      this.fire(NetEvent.CONNECTED);
    };
    socket.onmessage = (event) => {
      if (socket === this._socket) this.onBytes(new Uint8Array(event.data as ArrayBuffer));
    };
    socket.onclose = () => {
      if (socket === this._socket) this.onLost();
    };
  }

  markLogin(): void {
    this._login = true;
    this.resend(false);
    this.fire(NetEvent.LOGIN);
    if (!this._wasLost) return;
    this._wasLost = false;
    this.fire(NetEvent.RECONNECTED);
  }

  markChatLogin(): void {
    if (this._chatLogin) return;
    this._chatLogin = true;
    this.resend(true);
    this.fire(NetEvent.CHAT_LOGIN);
  }
  markChatNotLogin(): void {
    this._chatLogin = false;
  }

  /** What makes the services recover; called with a continuation. */
  setRecovery(recover: (done: () => void) => void): void {
    this._recover = recover;
  }
  notifyReconnect(callback: () => void, receiver: unknown = null): void {
    this._recover(() => callback.call(receiver));
  }

  resetSeqNumber(from: unknown = null): void {
    this._seq.resetGenerator(from);
  }

  /** A request's handler is called once, also when the connection is lost meanwhile. */
  send(message: OutMessage, handler: ReplyHandler | null = null): void {
    if (message.kind !== FrameKind.MESSAGE) {
      this._askedAt = this._askedAt < 0 ? getTimer() : this._askedAt;
      if (getTimer() - this._askedAt > SILENCE_MS) this.drop();
      else this.write(message.toFrame());
      return;
    }
    const pending: Pending = { frame: message.toFrame(NO_REPLY, this._nextKey++), handler, sent: false };
    this._pending.push(pending);
    if (this.mayCarry(pending.frame)) this.sendPending(pending);
  }

  setHttpSite(url: string): void {
    this._site = url;
  }

  /** A web request over the socket. The callback gets success, the JSON answer or null, and the status. */
  sendHttpLoginMsg(
    path: string,
    data: object,
    callback: WebAnswer | null = null,
    receiver: unknown = null,
  ): void {
    const seq = this._seq.nextSeq();
    this._web.set(seq, { callback, receiver });
    const body = encoder.encode(JSON.stringify(data));
    this.write({ kind: FrameKind.WEB, channel: Channel.LOGIC, seq, key: 0, id: path, body });
  }

  sendHttpRequestJSON(
    path: string,
    data: object,
    callback: WebAnswer | null = null,
    receiver: unknown = null,
  ): void {
    postJson(path.includes('://') ? path : this._site + path, data, callback, receiver);
  }

  sendHttpGetJSON(url: string, callback: WebAnswer, receiver: unknown = null): void {
    getJson(url, callback, receiver);
  }

  close(): void {
    const socket = this._socket;
    if (!socket) return;
    this.onLost();
    socket.close();
  }

  /** Chat messages wait for the chat's login, all others for the game's. */
  private mayCarry(frame: Frame): boolean {
    return this.connected && (frame.channel === Channel.CHAT ? this._chatLogin : this._login);
  }

  private sendPending(pending: Pending): void {
    pending.frame.seq = this._seq.nextSeq();
    pending.sent = true;
    this.write(pending.frame);
    // Without a handler nobody waits, but the server's answer still confirms that it has arrived.
  }

  private resend(chat: boolean): void {
    for (const pending of [...this._pending]) {
      if (!pending.sent && (pending.frame.channel === Channel.CHAT) === chat) this.sendPending(pending);
    }
  }

  private write(frame: Frame): void {
    if (this.connected) this._socket!.send(writeFrame(frame) as Uint8Array<ArrayBuffer>);
  }

  private drop(): void {
    reportError(`no sign of life from the server for ${SILENCE_MS} ms, connection dropped`);
    this.close();
  }

  private onLost(): void {
    const opened = this._socket?.readyState !== 0;
    this._socket = null;
    this._askedAt = -1;
    this._wasLost ||= this._login;
    this._login = false;
    this._chatLogin = false;
    for (const pending of this._pending) pending.sent = false;
    const web = [...this._web.values()];
    this._web.clear();
    for (const { callback, receiver } of web) callback?.call(receiver, false, null, 0);
    if (opened) this.fire(NetEvent.DISCONNECTED);
  }

  private onBytes(bytes: Uint8Array): void {
    this._askedAt = -1;
    let frame: Frame;
    try {
      frame = readFrame(bytes);
    } catch (error) {
      reportError('unreadable frame from the server', error);
      return;
    }
    if (frame.kind === FrameKind.SYSTEM) this.onSystem(Number(frame.id));
    else if (frame.kind === FrameKind.WEB) this.onWebAnswer(frame);
    else if (frame.kind === FrameKind.MESSAGE) this.onMessage(frame);
  }

  private onSystem(sysCmdType: number): void {
    if (sysCmdType === SystemType.LOGIN_GONE) this._login = false;
    this.fire(NetEvent.SYSTEM, { sysCmdType });
  }

  private onWebAnswer(frame: Frame): void {
    const waiting = this._web.get(frame.seq);
    this._web.delete(frame.seq);
    if (!waiting?.callback) return;
    let answer: any = null;
    try {
      answer = frame.body.length > 0 ? JSON.parse(decoder.decode(frame.body)) : null;
    } catch (error) {
      reportError(`answer of ${frame.id} is not JSON`, error);
    }
    waiting.callback.call(waiting.receiver, answer !== null, answer, answer === null ? 500 : 200);
  }

  private onMessage(frame: Frame): void {
    const message = new InMessage(frame.id, frame.body);
    if (frame.seq === NO_REPLY) {
      this.fire(NetEvent.LOGIC, message);
      message.position = 0;
      this.fire(frame.id, message);
      return;
    }
    const at = this._pending.findIndex((pending) => pending.sent && pending.frame.seq === frame.seq);
    if (at < 0) return;
    const [pending] = this._pending.splice(at, 1);
    try {
      pending.handler?.(message);
    } catch (error) {
      reportError(`reply handler of ${frame.id}`, error);
    }
  }
}

/** The second way out that some messages name; it leads over the same connection. */
export const SocketManager = {
  instance: {
    send(message: OutMessage, handler: ReplyHandler | null = null): void {
      NetManager.instance.send(message, handler);
    },
  },
};
