// The one connection to the servers: messages with replies, pushes, web requests, login marks, and what happens to
// all of them when the connection is lost.

import { AppEventDispatcher } from '../../base/events';
import { getTimer } from '../../base/getTimer';
import { reportError } from '../../base/report';
import { type Frame, FrameKind, NO_REPLY, readFrame, SystemType, writeFrame } from '../../base/wire';
import { InMessage, type OutMessage } from './outMessage';
import { isChat, type ReplyHandler, RequestQueue, SeqNumGenerator } from './requests';
import { getJson, postJson, type WebCallback, WebOverSocket } from './web';

export const NetEvent = {
  CONNECTED: 'NE_WS_CONNECTED',
  DISCONNECTED: 'NE_WS_DISCONNECTED',
  RECONNECTED: 'NE_WS_RECONNECTED_MESSAGE',
  SYSTEM: 'NE_WS_SYS_MESSAGE',
  LOGIC: 'NE_WS_LOGIC_MESSAGE',
  LOGIN: 'NE_WS_LOGIN_SUCC',
  CHAT_LOGIN: 'NE_WS_CHAT_LOGIN_SUCC',
} as const;

/**
 * So many signs of life without a word from the server, over so long a time, and the connection is dead, whatever
 * it says. Time alone doesn't tell: a page that was asleep has not heard the answers that wait for it.
 */
const MAX_UNANSWERED_PINGS = 4;
const PING_TIMEOUT_MS = 12_000;
/** While files come, the server's words may only wait behind them: its silence counts only after this time. */
const BUSY_PING_TIMEOUT_MS = 20_000;
/** Requests from before a loss wait no longer than this for the services to recover. */
const RECOVERY_TIMEOUT_MS = 10_000;

export class NetManager extends AppEventDispatcher {
  static readonly instance = new NetManager();
  /** Chat messages wait for the chat's own login; off: the game's login is enough for them. */
  static useChatServer = true;

  enableReconnect = false;
  private _socket: WebSocket | null = null;
  private _login = false;
  private _chatLogin = false;
  /** The connection was lost, and the player is not logged in again yet. */
  private _wasLost = false;
  /** The server may have carried out requests whose changes the client hasn't heard of. */
  private _outdated = false;
  /** True during `withPriority`. */
  private _goesFirst = false;
  private _patience: ReturnType<typeof setTimeout> | undefined;
  private _unheard = 0;
  private _heardAt = 0;
  /** `arrivals` at the last sign of life. */
  private _arrivals: number | undefined;
  private _site = '';
  private readonly _seq = new SeqNumGenerator();
  private readonly _requests = new RequestQueue(
    this._seq,
    (frame) => this.write(frame),
    (channel) =>
      this.connected && (isChat(channel) && NetManager.useChatServer ? this._chatLogin : this._login),
  );
  private readonly _web = new WebOverSocket(this._seq, (frame) => this.write(frame));
  private _recover: (done: () => void) => void = (done) => done();

  get connected(): boolean {
    return this._socket?.readyState === 1;
  }
  /** A try to connect has no answer yet. */
  get isConnecting(): boolean {
    return this._socket?.readyState === 0;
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
    let opened = false;
    socket.onopen = () => {
      if (socket !== this._socket) return;
      opened = true;
      this.resetTimeout();
      this.fire(NetEvent.CONNECTED);
    };
    socket.onmessage = ({ data }) => {
      if (socket === this._socket) this.onData(data);
    };
    socket.onclose = () => {
      if (socket === this._socket) this.onDisconnected(opened);
    };
  }

  /**
   * After a lost connection requests wait until the services know the present state, and then go in their old order.
   * Those that `work` sends, to ask for that state, go at once.
   */
  withPriority(work: () => void): void {
    this._goesFirst = true;
    try {
      work();
    } finally {
      this._goesFirst = false;
    }
  }

  markLogin(): void {
    this._login = true;
    this._requests.sendPending(!this._outdated);
    clearTimeout(this._patience);
    if (this._outdated) this._patience = setTimeout(() => this.flushPending(), RECOVERY_TIMEOUT_MS);
    this.fire(NetEvent.LOGIN);
    if (!this._wasLost) return;
    this._wasLost = false;
    this.fire(NetEvent.RECONNECTED);
  }

  markChatLogin(): void {
    if (this._chatLogin) return;
    this._chatLogin = true;
    this._requests.sendPending(!this._outdated);
    this.fire(NetEvent.CHAT_LOGIN);
  }
  markChatNotLogin(): void {
    this._chatLogin = false;
    this._requests.markUnsent(isChat, false);
  }

  /** `recover` makes the services ask for their data anew, and calls `done` then. */
  setRecovery(recover: (done: () => void) => void): void {
    this._recover = recover;
  }
  /**
   * The services ask for their data anew, then the requests from before the loss are sent again. In this order the
   * changes that they brought about are known when their answers come: the pushes about them went astray.
   */
  notifyReconnect(callback: () => void, receiver: unknown = null): void {
    this.withPriority(() =>
      this._recover(() => {
        this.flushPending();
        callback.call(receiver);
      }),
    );
  }

  resetSeqNumber(from: unknown = null): void {
    this._seq.resetGenerator(from);
  }

  /** A request's handler is called once, also when the connection is lost meanwhile. */
  send(message: OutMessage, handler: ReplyHandler | null = null): void {
    if (message.kind === FrameKind.MESSAGE) {
      this._requests.add(message, handler, this._outdated && !this._goesFirst);
    } else if (this.checkTimeout()) {
      reportError(`no sign of life from the server for ${PING_TIMEOUT_MS} ms, connection dropped`);
      this.close();
    } else this.write(message.toFrame());
  }

  setHttpSite(url: string): void {
    this._site = url;
  }

  /** A web request over the socket; without a socket it fails. */
  sendHttpLoginMsg(
    path: string,
    data: object,
    callback: WebCallback | null = null,
    receiver: unknown = null,
  ): void {
    this._web.send(path, data, callback, receiver, this.connected);
  }

  sendHttpRequestJSON(
    path: string,
    data: object,
    callback: WebCallback | null = null,
    receiver: unknown = null,
  ): void {
    postJson(path.includes('://') ? path : this._site + path, data, callback, receiver);
  }

  sendHttpGetJSON(url: string, callback: WebCallback, receiver: unknown = null): void {
    getJson(url, callback, receiver);
  }

  close(): void {
    const socket = this._socket;
    if (!socket) return;
    this.onDisconnected(socket.readyState === 1);
    socket.close();
  }

  private write(frame: Frame): void {
    if (this.connected) this._socket!.send(writeFrame(frame) as Uint8Array<ArrayBuffer>);
  }

  private checkTimeout(): boolean {
    const silence = getTimer() - this._heardAt;
    if (this._arrivals !== globalThis.arrivals && silence < BUSY_PING_TIMEOUT_MS) this._unheard = 0;
    this._arrivals = globalThis.arrivals;
    return ++this._unheard > MAX_UNANSWERED_PINGS && silence > PING_TIMEOUT_MS;
  }
  private resetTimeout(): void {
    this._unheard = 0;
    this._heardAt = getTimer();
  }

  private flushPending(): void {
    clearTimeout(this._patience);
    this._outdated = false;
    this._requests.sendPending(true);
  }

  private resetLogin(test: (channel: number) => boolean): void {
    clearTimeout(this._patience);
    this._wasLost ||= this._login;
    this._outdated ||= this._login;
    this._login = false;
    this._requests.markUnsent(test, this._outdated);
  }

  private onDisconnected(wasOpen: boolean): void {
    this._socket = null;
    this._chatLogin = false;
    this.resetLogin(() => true);
    this._web.failAll();
    if (wasOpen) this.fire(NetEvent.DISCONNECTED);
  }

  private onData(data: unknown): void {
    this.resetTimeout();
    let frame: Frame;
    try {
      if (!(data instanceof ArrayBuffer)) throw new Error('text instead of a frame');
      frame = readFrame(new Uint8Array(data));
    } catch (error) {
      reportError('unreadable frame from the server', error);
      return;
    }
    if (frame.kind === FrameKind.SYSTEM) this.onSystem(Number(frame.id));
    else if (frame.kind === FrameKind.WEB) this._web.resolve(frame);
    else if (frame.kind === FrameKind.MESSAGE) {
      if (frame.seq === NO_REPLY) this.onPush(frame);
      else this._requests.resolve(frame);
    }
  }

  private onSystem(sysCmdType: number): void {
    if (sysCmdType === SystemType.LOGIN_REQUIRED) this.resetLogin((channel) => !isChat(channel));
    this.fire(NetEvent.SYSTEM, { sysCmdType });
  }

  private onPush(frame: Frame): void {
    const message = new InMessage(frame.id, frame.body);
    this.fire(NetEvent.LOGIC, message);
    message.position = 0;
    this.fire(frame.id, message);
  }
}

/** Some messages name this as their way out. It leads over the same connection. */
export const SocketManager = {
  instance: {
    send(message: OutMessage, handler: ReplyHandler | null = null): void {
      NetManager.instance.send(message, handler);
    },
  },
};
