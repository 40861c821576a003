import { AppEventDispatcher } from '../../base/events';
import { reportError } from '../../base/report';
import {
  ControlId,
  type Frame,
  FrameKind,
  NO_REPLY,
  readFrame,
  SystemType,
  writeFrame,
} from '../../base/socketFrames';
import { getMsSinceDataReceived } from '../../page/fetchFile';
import { InMessage, type OutMessage } from './outMessage';
import { isChat, type ReplyHandler, RequestQueue, SeqNumGenerator } from './requests';
import { getJson, type HttpCallback, HttpOverWebSocket, postJson } from './web';

export const NetEvent = {
  CONNECTED: 'NE_WS_CONNECTED',
  DISCONNECTED: 'NE_WS_DISCONNECTED',
  RECONNECTED: 'NE_WS_RECONNECTED_MESSAGE',
  SYSTEM: 'NE_WS_SYS_MESSAGE',
  PUSH: 'NE_WS_LOGIC_MESSAGE',
  LOGIN: 'NE_WS_LOGIN_SUCC',
  CHAT_LOGIN: 'NE_WS_CHAT_LOGIN_SUCC',
} as const;

type NetEvents = {
  [NetEvent.CONNECTED]: null;
  [NetEvent.DISCONNECTED]: null;
  /** Fired after `LOGIN` if an earlier login was lost. */
  [NetEvent.RECONNECTED]: null;
  [NetEvent.SYSTEM]: { sysCmdType: number };
  /** Any message that isn't a reply. */
  [NetEvent.PUSH]: InMessage;
  /** Fired after every login. The services haven't recovered yet. */
  [NetEvent.LOGIN]: null;
  [NetEvent.CHAT_LOGIN]: null;
  /** The same message, under its ID. */
  [messageId: `${number}_${number}`]: InMessage;
};

/** Values of `WebSocket.readyState`. */
const CONNECTING = 0;
const OPEN = 1;
const PING_IDS: string[] = [ControlId.SERVER_PING, ControlId.SOCKET_PING];
/**
 * The fifth ping without a message from the server closes the connection. That takes 12 to 15 s, because the client sends
 * a ping every 3 s. Time alone proves no loss: a page that was asleep hasn't read the replies yet.
 */
const MAX_UNANSWERED_PINGS = 5;
/** Applies while files arrive, because replies may be queued behind them. Takes 18 to 21 s. */
const MAX_PINGS_WHILE_LOADING = 7;
/** Files count as arriving until none has received data for this time. */
const RECENT_DATA_MS = 12_000;

/** Message ID of the only request that doesn't wait until the services recover, because they need the server's time. */
export const SERVER_TIME_REQUEST = '0_0';

/**
 * The connection to the game server. What happens to requests depends on its state:
 *
 * | state                                    | requests                           |
 * | not connected, or not logged in          | wait                               |
 * | logged in again, until `notifyReconnect` | wait, except `SERVER_TIME_REQUEST` |
 * | logged in                                | are sent                           |
 *
 * Each request gets one reply: if the connection or the login is lost before that, it waits and is sent again. Web
 * requests don't need a login, and fail if the connection is lost.
 *
 * After a loss, `WebConnectionLostHandlerCommand` asks the player to reconnect, `ConnectToServerCommand` opens a new
 * connection, and `LoginToLogicCommand` logs in and calls `notifyReconnect`.
 */
export class NetManager extends AppEventDispatcher {
  declare readonly eventTypes: NetEvents;
  static readonly instance = new NetManager();
  /** Whether chat messages wait for a separate chat login. */
  static useChatServer = true;

  /**
   * Whether `ConnectToServerCommand` reopens a lost connection. False while the player chooses a zone, and until the player
   * confirms the dialog about the loss.
   */
  enableReconnect = false;
  /** True from the loss of the login until `notifyReconnect`. */
  needsRecovery = false;
  private _socket: WebSocket | null = null;
  private _hasLogin = false;
  private _hasChatLogin = false;
  /** Number of pings since the last message of the server. */
  private _unansweredPings = 0;
  private _httpBaseUrl = '';
  private readonly _seq = new SeqNumGenerator();
  private readonly _requests = new RequestQueue(
    this._seq,
    (frame) => this.write(frame),
    (frame) => this.canSend(frame),
  );
  private readonly _httpRequests = new HttpOverWebSocket(this._seq, (frame) => this.write(frame));
  /** Makes the services request their data again after a reconnect. */
  private _recover = (): void => {};

  get connected(): boolean {
    return this._socket?.readyState === OPEN;
  }
  get isConnecting(): boolean {
    return this._socket?.readyState === CONNECTING;
  }
  get hasLogin(): boolean {
    return this._hasLogin;
  }
  get hasChatLogin(): boolean {
    return this._hasChatLogin;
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
      this._unansweredPings = 0;
      this.fire(NetEvent.CONNECTED);
    };
    socket.onmessage = ({ data }) => {
      if (socket === this._socket) this.onData(data);
    };
    socket.onclose = () => {
      if (socket === this._socket) this.onDisconnected(wasOpen);
    };
  }

  /** Called after a successful login. */
  markLogin(): void {
    const isRenewed = this.needsRecovery && !this._hasLogin;
    this._hasLogin = true;
    // After a loss, this only sends `SERVER_TIME_REQUEST`. The others wait for `notifyReconnect`.
    this._requests.sendPending();
    this.fire(NetEvent.LOGIN);
    if (isRenewed) this.fire(NetEvent.RECONNECTED);
  }

  markChatLogin(): void {
    if (this._hasChatLogin) return;
    this._hasChatLogin = true;
    this._requests.sendPending();
    this.fire(NetEvent.CHAT_LOGIN);
  }
  markChatNotLogin(): void {
    this._hasChatLogin = false;
    this._requests.markUnsent(isChat);
  }

  setRecoveryCallback(recover: () => void): void {
    this._recover = recover;
  }
  /**
   * Lets the services recover, then resends the requests from before the loss. In this order the services know the
   * changes when the replies arrive, although the pushes about them were lost.
   */
  notifyReconnect(callback: () => void, thisArg: unknown = null): void {
    this.needsRecovery = false;
    this._recover();
    this._requests.sendPending();
    callback.call(thisArg);
  }

  resetSeqNumber(from: unknown = null): void {
    this._seq.resetGenerator(from);
  }

  /** Calls `handler` once, also if the connection is lost before the reply. */
  send(message: OutMessage, handler: ReplyHandler | null = null): void {
    if (message.kind === FrameKind.MESSAGE) {
      this._requests.add(message, handler);
      return;
    }
    if (PING_IDS.includes(message.id)) this._unansweredPings++;
    const areFilesArriving = getMsSinceDataReceived() < RECENT_DATA_MS;
    const maxPings = areFilesArriving ? MAX_PINGS_WHILE_LOADING : MAX_UNANSWERED_PINGS;
    if (this._unansweredPings >= maxPings) {
      reportError(`no reply from the server to ${this._unansweredPings - 1} pings, connection closed`);
      this.close();
      return;
    }
    this.write(message.toFrame());
  }

  setHttpSite(url: string): void {
    this._httpBaseUrl = url;
  }

  /** Sends a web request over the socket. It fails without a connection. */
  sendHttpLoginMsg(
    path: string,
    data: object,
    callback: HttpCallback | null = null,
    thisArg: unknown = null,
  ): void {
    this._httpRequests.send(path, data, callback?.bind(thisArg) ?? null, this.connected);
  }

  sendHttpRequestJSON(
    path: string,
    data: object,
    callback: HttpCallback | null = null,
    thisArg: unknown = null,
  ): void {
    const url = path.includes('://') ? path : this._httpBaseUrl + path;
    postJson(url, data, callback?.bind(thisArg) ?? null);
  }

  sendHttpGetJSON(url: string, callback: HttpCallback, thisArg: unknown = null): void {
    getJson(url, callback.bind(thisArg));
  }

  close(): void {
    const socket = this._socket;
    if (!socket) return;
    this.onDisconnected(socket.readyState === OPEN);
    socket.close();
  }

  /** Returns whether a request can be sent now. The others wait, see the table of this class. */
  private canSend({ channel, id }: Frame): boolean {
    const needsChatLogin = isChat(channel) && NetManager.useChatServer;
    const hasLogin = needsChatLogin ? this._hasChatLogin : this._hasLogin;
    const isHeldBack = this.needsRecovery && id !== SERVER_TIME_REQUEST;
    return this.connected && hasLogin && !isHeldBack;
  }

  private write(frame: Frame): void {
    if (this.connected) this._socket!.send(writeFrame(frame) as Uint8Array<ArrayBuffer>);
  }

  /** Marks the login as lost. Unanswered requests of the matching channels are resent after the next login. */
  private resetLogin(matchesChannel: (channel: number) => boolean): void {
    this.needsRecovery ||= this._hasLogin;
    this._hasLogin = false;
    this._requests.markUnsent(matchesChannel);
  }

  private onDisconnected(wasOpen: boolean): void {
    this._socket = null;
    this._hasChatLogin = false;
    this.resetLogin(() => true);
    this._httpRequests.failAll();
    if (wasOpen) this.fire(NetEvent.DISCONNECTED);
  }

  private onData(data: unknown): void {
    this._unansweredPings = 0;
    let frame: Frame;
    try {
      if (!(data instanceof ArrayBuffer)) throw new Error('expected a binary frame, got text');
      frame = readFrame(new Uint8Array(data));
    } catch (error) {
      reportError('unreadable frame from the server', error);
      return;
    }
    if (frame.kind === FrameKind.SYSTEM) this.onSystemFrame(Number(frame.id));
    else if (frame.kind === FrameKind.HTTP) this._httpRequests.resolve(frame);
    else if (frame.kind === FrameKind.MESSAGE) {
      if (frame.seq === NO_REPLY) this.onPush(frame);
      else this._requests.resolve(frame);
    }
  }

  private onSystemFrame(sysCmdType: number): void {
    if (sysCmdType === SystemType.LOGIN_REQUIRED) this.resetLogin((channel) => !isChat(channel));
    this.fire(NetEvent.SYSTEM, { sysCmdType });
  }

  private onPush(frame: Frame): void {
    const message = new InMessage(frame.id, frame.body);
    this.fire(NetEvent.PUSH, message);
    // Rewinds, because listeners of `PUSH` may have read the message.
    message.position = 0;
    this.dispatchEventWith(frame.id, message);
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
