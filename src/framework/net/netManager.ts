import { AppEventDispatcher } from '../../base/events';
import { getTimer } from '../../base/getTimer';
import { reportError } from '../../base/report';
import { type Frame, FrameKind, NO_REPLY, readFrame, SystemType, writeFrame } from '../../base/wire';
import { getIdleMs } from '../../page/fetchFile';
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
 * The connection counts as lost after this many pings without an answer, and `PING_TIMEOUT_MS`. Time alone doesn't prove
 * it, because a page that was asleep hasn't read the replies yet.
 */
const MAX_UNANSWERED_PINGS = 4;
const PING_TIMEOUT_MS = 12_000;
/** Applies while files arrive, because replies may be queued behind them. */
const BUSY_PING_TIMEOUT_MS = 20_000;
/** Limits how long requests wait for the services to recover after a reconnect. */
const RECOVERY_TIMEOUT_MS = 10_000;

/**
 * The connection to the game server. What happens to requests depends on its state:
 *
 * | state                                | requests                                                         |
 * | not connected, or not logged in      | wait                                                             |
 * | logged in again, services recovering | wait up to 10 s, unless `withPriority` sends them                |
 * | logged in                            | are sent, and resent if the connection was lost before the reply |
 *
 * Each request gets one reply. Web requests don't need a login, and fail if the connection is lost.
 */
export class NetManager extends AppEventDispatcher {
  static readonly instance = new NetManager();
  /** Whether chat messages wait for a separate chat login. */
  static useChatServer = true;

  enableReconnect = false;
  private _socket: WebSocket | null = null;
  private _login = false;
  private _chatLogin = false;
  /** True from the loss of the login until the services have recovered. */
  private _outdated = false;
  /** True during `withPriority`. */
  private _hasPriority = false;
  private _recoveryTimer: ReturnType<typeof setTimeout> | undefined;
  private _unansweredPings = 0;
  private _lastMessageAt = 0;
  private _httpSite = '';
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
    let wasOpen = false;
    socket.onopen = () => {
      if (socket !== this._socket) return;
      wasOpen = true;
      this.resetTimeout();
      this.fire(NetEvent.CONNECTED);
    };
    socket.onmessage = ({ data }) => {
      if (socket === this._socket) this.onData(data);
    };
    socket.onclose = () => {
      if (socket === this._socket) this.onDisconnected(wasOpen);
    };
  }

  /** Requests that `work` sends don't wait for the recovery, because the services need them for it. */
  withPriority(work: () => void): void {
    this._hasPriority = true;
    try {
      work();
    } finally {
      this._hasPriority = false;
    }
  }

  markLogin(): void {
    const isRenewed = this._outdated && !this._login;
    this._login = true;
    this._requests.sendPending(!this._outdated);
    clearTimeout(this._recoveryTimer);
    if (this._outdated) this._recoveryTimer = setTimeout(() => this.flushPending(), RECOVERY_TIMEOUT_MS);
    this.fire(NetEvent.LOGIN);
    if (isRenewed) this.fire(NetEvent.RECONNECTED);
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

  /** `recover` makes the services reload their data, and then calls `done`. */
  setRecovery(recover: (done: () => void) => void): void {
    this._recover = recover;
  }
  /**
   * Lets the services recover, then resends the requests from before the loss. In this order the services know the
   * changes when the replies arrive, although the pushes about them were lost.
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

  /** Calls `handler` once, also if the connection is lost before the reply. */
  send(message: OutMessage, handler: ReplyHandler | null = null): void {
    if (message.kind === FrameKind.MESSAGE) {
      this._requests.add(message, handler, this._outdated && !this._hasPriority);
    } else if (this.checkTimeout()) {
      reportError(`no data from the server for ${PING_TIMEOUT_MS} ms, connection closed`);
      this.close();
    } else this.write(message.toFrame());
  }

  setHttpSite(url: string): void {
    this._httpSite = url;
  }

  /** Sends a web request over the socket. It fails without a connection. */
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
    postJson(path.includes('://') ? path : this._httpSite + path, data, callback, receiver);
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
    const timeout = getIdleMs() < PING_TIMEOUT_MS ? BUSY_PING_TIMEOUT_MS : PING_TIMEOUT_MS;
    return ++this._unansweredPings > MAX_UNANSWERED_PINGS && getTimer() - this._lastMessageAt > timeout;
  }
  private resetTimeout(): void {
    this._unansweredPings = 0;
    this._lastMessageAt = getTimer();
  }

  private flushPending(): void {
    // The login was lost while the services recovered.
    if (!this._login) return;
    clearTimeout(this._recoveryTimer);
    this._outdated = false;
    this._requests.sendPending(true);
  }

  private resetLogin(matches: (channel: number) => boolean): void {
    clearTimeout(this._recoveryTimer);
    this._outdated ||= this._login;
    this._login = false;
    this._requests.markUnsent(matches, this._outdated);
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
      if (!(data instanceof ArrayBuffer)) throw new Error('expected a binary frame, got text');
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

/** Alias of the network manager for generated messages. */
export const SocketManager = {
  instance: {
    send(message: OutMessage, handler: ReplyHandler | null = null): void {
      NetManager.instance.send(message, handler);
    },
  },
};
