// Executes the requests of players as database transactions, and sends replies and push messages.

import { ByteReader, ByteWriter } from '../src/base/bytes';
import { Channel, type Frame, FrameKind, NO_REPLY } from '../src/base/socketFrames';
import { ProtoCfgParser } from '../src/protocol/codec/protoCfgParser';
import { readRequest } from '../src/protocol/codec/readRequest';
import type { Message, Reply } from '../src/protocol/fieldTypes';
import { Clock } from './clock';
import { logError, logLine } from './log';
import type { PushName, ServerContext, TransactionContext } from './net/requestContext';
import {
  type AnyHandler,
  protocol,
  RequestError,
  type RequestHandlers,
  ResultCode,
  throwRequestError,
} from './net/requestHandler';
import { Player } from './player/player';
import type { Store } from './player/store';
import type { Settings } from './settings';

/** Connection to a player's client. */
export interface ClientConnection {
  send(frame: Frame): void;
  close(reason: string): void;
}

/** Request handler that reads and writes the binary body itself, because the message has no schema. */
export type BinaryHandler = (context: TransactionContext, reader: ByteReader, reply: ByteWriter) => void;

type TransactionCallback = (context: TransactionContext, reply: ByteWriter) => void;
/** Reply of a transaction. After an error, its changes were rolled back. */
interface TransactionResult {
  body: Uint8Array;
  error?: unknown;
}
interface OutgoingFrame {
  connection: ClientConnection;
  frame: Frame;
}
/** A message from the server that no request has asked for. */
interface PushMessage {
  uid: number | 'all';
  /** Limits a push for all players to those of a zone. */
  zone: number | null;
  frame: Frame;
}

/** Number of offline players that stay in memory. */
const MAX_OFFLINE_CACHED = 200;
/** Message ID that tells a client that the player has logged in on another device. */
const LOGGED_IN_ELSEWHERE = '0_4';

/** What the server does with requests. */
interface GameRules {
  requestHandlers?: RequestHandlers;
  /** By message ID. */
  binaryHandlers?: Record<string, BinaryHandler>;
  /** Called before each request, in a separate transaction. */
  beforeRequest?(context: TransactionContext): void;
  /** Called after loading and before saving a player. */
  updateDerivedValues?(player: Player): void;
}

export class GameServer implements ServerContext {
  /** Handlers by message ID. The name is for the log. */
  private readonly _handlers = new Map<string, { name: string; handler: BinaryHandler }>();
  private readonly _players = new Map<number, Player>();
  private readonly _connections = new Map<number, ClientConnection>();
  /** Players that the current transaction has loaded. Their changes are saved at its end. */
  private _playersInTransaction = new Set<Player>();
  /** Messages of the current transaction, which are sent after it is committed. */
  private _pendingPushes: PushMessage[] = [];

  constructor(
    readonly store: Store,
    readonly settings: Settings,
    private readonly _rules: GameRules,
  ) {
    const { requestHandlers = {}, binaryHandlers = {} } = _rules;
    for (const [name, requestHandler] of Object.entries(requestHandlers as Record<string, AnyHandler>)) {
      const message = protocol[name as keyof typeof protocol];
      this._handlers.set(message.id, { name, handler: createHandler(message, requestHandler) });
    }
    for (const [id, handler] of Object.entries(binaryHandlers)) this._handlers.set(id, { name: id, handler });
  }

  /** Called after a login. Disconnects the player's previous device. */
  connect(uid: number, connection: ClientConnection): void {
    const previousConnection = this._connections.get(uid);
    if (previousConnection === connection) return;
    if (previousConnection) {
      const closePrevious = (): void => {
        previousConnection.send(createFrame(LOGGED_IN_ELSEWHERE, Channel.LOGIC, new Uint8Array()));
        previousConnection.close('logged in elsewhere');
      };
      // Close it after the replies that still wait for a commit, whether that succeeds or not.
      this.store.transactions.sendAfterCommit({ send: closePrevious, discard: closePrevious });
    }
    this._connections.set(uid, connection);
    this.markSeen([uid]);
  }
  disconnect(uid: number, connection: ClientConnection): void {
    if (this._connections.get(uid) !== connection) return;
    this._connections.delete(uid);
    this.saveLogouts([uid]);
  }
  /**
   * Called at the shutdown, before the sockets are closed. Saves all logouts together, because each attempt takes half a
   * second while another program locks the database.
   */
  logOutAll(): void {
    const uids = this.onlineUids;
    this._connections.clear();
    this.saveLogouts(uids);
  }
  private saveLogouts(uids: number[]): void {
    try {
      this.markSeen(uids);
    } catch (error) {
      logError('logout', error);
    }
  }
  private markSeen(uids: number[]): void {
    this.store.transactions.savepoint(() => {
      for (const uid of uids) this.store.updateLastSeen(uid, Clock.now());
    });
  }

  /** Creates a player with the initial items, and returns the new ID. */
  createPlayer(account: string, zone: number, nickname: string): number {
    const uid = this.store.transactions.savepoint(() =>
      this.store.createPlayer(account, zone, nickname, Clock.now()),
    );
    // Needs no request: the time-based changes before it add the initial items.
    this.runForPlayer(uid, 'welcome', () => {});
    return uid;
  }

  isOnline(uid: number): boolean {
    return this._connections.has(uid);
  }
  get onlineUids(): number[] {
    return [...this._connections.keys()];
  }

  /** Returns a player, whose changes are saved at the end of the current transaction, or null for unknown IDs. */
  player(uid: number): Player | null {
    let player = this._players.get(uid);
    if (!player) {
      const row = this.store.findByUid(uid);
      if (!row) return null;
      player = new Player(row, this.store);
      // An update may have changed the rules since the player was saved.
      this._rules.updateDerivedValues?.(player);
      this.evictOffline();
      this._players.set(uid, player);
    }
    this._playersInTransaction.add(player);
    return player;
  }

  /** Sends a message after the current transaction, if the player is online. */
  push<K extends PushName>(uid: number, name: K, values: Omit<Reply<(typeof protocol)[K]>, 'result'>): void {
    this._pendingPushes.push({ uid, zone: null, frame: encodePush(name, values) });
  }
  pushToAll<K extends PushName>(
    zone: number | null,
    name: K,
    values: Omit<Reply<(typeof protocol)[K]>, 'result'>,
  ): void {
    this._pendingPushes.push({ uid: 'all', zone, frame: encodePush(name, values) });
  }

  /** Sends frames in order, and only after the changes are committed. */
  send(frames: OutgoingFrame[], onDiscard: () => void = () => {}): void {
    this.store.transactions.sendAfterCommit({
      send() {
        for (const { connection, frame } of frames) connection.send(frame);
      },
      // The client reconnects and retries requests that have no reply.
      discard() {
        onDiscard();
        for (const { connection } of frames) connection.close('not saved');
      },
    });
  }

  /** Handles a request of a logged-in player. */
  handle(uid: number, frame: Frame, connection: ClientConnection): void {
    const { id, key } = frame;
    const reply = (body: Uint8Array): void => {
      if (frame.seq !== NO_REPLY) this.send([{ connection, frame: { ...frame, key: 0, body } }]);
    };
    // Retries have the key of the first attempt. They get the stored reply, because the request was already executed.
    const cachedReply = key > 0 ? this.store.cachedReply(uid, key) : undefined;
    if (cachedReply) {
      reply(cachedReply);
      return;
    }
    const entry = this._handlers.get(id);
    if (!entry) {
      logLine('unknown message', `${id} of player ${uid}`);
      reply(encodeResult(ResultCode.UNKNOWN));
      return;
    }
    const { name, handler } = entry;
    const { body } = this.runForPlayer(
      uid,
      name,
      (context, writer) => handler(context, new ByteReader(frame.body), writer),
      key,
    );
    reply(body);
  }

  /**
   * Runs a request or another task, such as a payment, in a transaction of this player. If the request can be retried, its
   * reply is stored under `key`.
   */
  runForPlayer(uid: number, name: string, callback: TransactionCallback, key = 0): TransactionResult {
    // Time-based changes have a separate transaction, so that they are kept if the request is rejected.
    const beforeRequest = (context: TransactionContext): void => this._rules.beforeRequest?.(context);
    const preparation = this.runTransaction(uid, `time before ${name}`, beforeRequest, 0);
    return preparation.error ? preparation : this.runTransaction(uid, name, callback, key);
  }

  private runTransaction(
    uid: number,
    name: string,
    callback: TransactionCallback,
    key: number,
  ): TransactionResult {
    const playersInTransaction = new Set<Player>();
    this._playersInTransaction = playersInTransaction;
    this._pendingPushes = [];
    const evictPlayers = (): void => {
      for (const { uid } of playersInTransaction) this._players.delete(uid);
    };
    try {
      // The savepoint is atomic, even if the request changes several players.
      const { body, frames } = this.store.transactions.savepoint(() => {
        const changeCountBefore = this.store.db.changeCount;
        const context: TransactionContext = {
          player: this.player(uid)!,
          now: Clock.now(),
          server: this,
          isTransaction: true,
        };
        const reply = new ByteWriter();
        callback(context, reply);
        const body = reply.toBytes();
        const frames = [...playersInTransaction].flatMap((player) => this.savePlayer(player));
        // Requests that only read can be executed again.
        if (key > 0 && this.store.db.changeCount > changeCountBefore) this.store.cacheReply(uid, key, body);
        return { body, frames: [...frames, ...this.collectPushes()] };
      });
      this.send(frames, evictPlayers);
      return { body };
    } catch (error) {
      // The next request reloads these players without the failed changes.
      evictPlayers();
      const description = `${name} of player ${uid}`;
      if (error instanceof RequestError) {
        logLine('rejected', `${description}: ${error.message}`);
        return { body: encodeResult(error.code), error };
      }
      logError('request', error, description);
      return { body: encodeResult(ResultCode.UNKNOWN), error };
    }
  }

  /** Saves a player's changes and returns the frames that notify the client. */
  private savePlayer(player: Player): OutgoingFrame[] {
    this._rules.updateDerivedValues?.(player);
    const { changedEntries, changedPublicFields } = player.save(this.store);
    const connection = this._connections.get(player.uid);
    if (!connection) return [];
    const frames = [
      ...changedEntries.map(([dataType, dataId, dataValue]) =>
        encodePush('on_PushUserGenDataChange', { dataType, dataId, dataValue }),
      ),
      ...changedPublicFields.map(([changeKey, changeValue]) =>
        encodePush('on_PushUserInfoDataChange', { changeKey, changeValue }),
      ),
    ];
    return frames.map((frame) => ({ connection, frame }));
  }
  private collectPushes(): OutgoingFrame[] {
    // Doesn't load players, because a corrupt one would prevent all messages to the zone.
    const zoneOf = (uid: number) => (this._players.get(uid) ?? this.store.findByUid(uid))?.zone;
    const outgoing: OutgoingFrame[] = [];
    for (const { uid, zone, frame } of this._pendingPushes) {
      const recipients = uid === 'all' ? this.onlineUids : [uid];
      for (const recipient of recipients) {
        const connection = this._connections.get(recipient);
        const isInZone = zone === null || zoneOf(recipient) === zone;
        if (connection && isInZone) outgoing.push({ connection, frame });
      }
    }
    return outgoing;
  }

  /** Removes the oldest offline players from memory if there are too many. */
  private evictOffline(): void {
    for (const [uid, player] of this._players) {
      if (this._players.size < MAX_OFFLINE_CACHED + this._connections.size) return;
      if (!this._connections.has(uid) && !this._playersInTransaction.has(player)) this._players.delete(uid);
    }
  }
}

/** Wraps a request handler: parses the request body by the message's schema, and writes the reply. */
function createHandler({ id, request = [] }: Message, handler: AnyHandler): BinaryHandler {
  return (context, reader, reply) => {
    const values = handler(context, readRequestBody(request, reader));
    ProtoCfgParser.instance.writeReply(id, reply, { result: 0, ...values });
  };
}

/** Parses a request. Rejects malformed ones, so that they aren't logged as server errors. */
function readRequestBody(fields: NonNullable<Message['request']>, reader: ByteReader): object {
  try {
    return readRequest(fields, reader);
  } catch (error) {
    return throwRequestError((error as Error).message, ResultCode.BAD_REQUEST);
  }
}

function encodePush<K extends PushName>(name: K, values: object): Frame {
  const { id, channel } = protocol[name];
  const body = new ByteWriter();
  ProtoCfgParser.instance.writeReply(id, body, { result: 0, ...values });
  return createFrame(id, channel, body.toBytes());
}

function createFrame(id: string, channel: number, body: Uint8Array): Frame {
  return { kind: FrameKind.MESSAGE, channel, seq: NO_REPLY, key: 0, id, body };
}

function encodeResult(code: number): Uint8Array {
  return new ByteWriter().writeInt(code).toBytes();
}
