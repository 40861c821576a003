// A server with one player, without a network.

import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { ByteReader, ByteWriter } from '../../src/base/bytes';
import { type Frame, FrameKind } from '../../src/base/socketFrames';
import { LevelData } from '../../src/data/levelData';
import { ProtoCfgParser } from '../../src/protocol/codec/protoCfgParser';
import type { Message, Reply } from '../../src/protocol/fieldTypes';
import { schema } from '../../src/protocol/messages';
import { registerRecords } from '../../src/protocol/records/registerRecords';
import { Clock } from '../clock';
import { initZones } from '../content';
import { type ClientConnection, GameServer } from '../game';
import type { TransactionContext } from '../net/requestContext';
import { protocol, wrapHandlers } from '../net/requestHandler';
import type { Player } from '../player/player';
import { Store } from '../player/store';
import { beforeRequest, binaryHandlers, requestHandlers, updateDerivedValues } from '../rules';
import { verifyPendingResults } from '../rules/battle/results';
import { loadTables } from '../rules/common/tables';
import type { Settings } from '../settings';

type Name = keyof typeof protocol;
export type ReplyOf<N extends Name> = Reply<(typeof protocol)[N]>;

/** Whether the request must be rejected if there is nothing to change. */
export const mustChange = (name: Name): boolean => {
  const { transaction, reply, mayChangeNothing }: Message = protocol[name];
  // A request whose reply is empty has no other purpose.
  return !mayChangeNothing && (transaction === true || reply.length === 0);
};

interface HandledRequest {
  name: Name;
  request: unknown;
}

/** Server that collects requests which succeed, but change nothing. */
class WatchedServer extends GameServer {
  /** Static, because a restarted server still knows the keys of earlier requests. */
  private static _lastKey = 0;
  /** Requests that have succeeded in the current call of `handle`. */
  private readonly _succeeded: HandledRequest[];

  constructor(
    store: Store,
    settings: Settings,
    private readonly _idleRequests: Set<string>,
  ) {
    const succeeded: HandledRequest[] = [];
    const watchedHandlers = wrapHandlers(requestHandlers, (handler, name) => (context, request) => {
      const reply = handler(context, request);
      succeeded.push({ name: name as Name, request });
      return reply;
    });
    super(store, settings, {
      requestHandlers: watchedHandlers,
      binaryHandlers,
      beforeRequest,
      updateDerivedValues,
    });
    this._succeeded = succeeded;
  }

  override handle(uid: number, frame: Frame, connection: ClientConnection): void {
    this._succeeded.length = 0;
    const key = frame.key || ++WatchedServer._lastKey;
    super.handle(uid, { ...frame, key }, connection);
    const changingRequests = this._succeeded.filter(({ name }) => mustChange(name));
    // The reply is only stored if the request has changed something.
    if (changingRequests.length === 0 || this.store.cachedReply(uid, key) !== undefined) return;
    for (const { name, request } of changingRequests)
      this._idleRequests.add(
        `${name} ${JSON.stringify(request)} succeeds and changes nothing. Reject it, or define it with mayChangeNothing`,
      );
  }
}

type RequestFrame = Pick<Frame, 'id' | 'channel' | 'body' | 'key'>;
const parseReply = <N extends Name>(name: N, { body }: Frame): ReplyOf<N> =>
  ProtoCfgParser.instance.read(protocol[name].id, new ByteReader(body)) as ReplyOf<N>;

/** Returns the last level of the campaign. Players who have won it have unlocked everything. */
export const getLastLevel = (): number => LevelData.getCopyList().length;

/** A server with the player "guest". Tests call it directly, and read what it sends. */
export class TestGame {
  readonly uid: number;
  /** The running server. */
  game: GameServer;
  private readonly _store: Store;
  private readonly _settings: Settings;
  /** Successful requests that have changed nothing. */
  private readonly _idleRequests = new Set<string>();
  /** All frames that the server has sent. */
  private readonly _frames: Frame[] = [];
  private readonly _connection: ClientConnection = {
    send: (frame) => void this._frames.push(frame),
    close() {},
  };

  constructor(dataDir: string) {
    this._settings = { port: 0, dataDir, isDeveloperMode: true };
    this._store = new Store(dataDir);
    // Don't wait for the disk in thousands of commits.
    this._store.db.exec('PRAGMA synchronous = OFF');
    initZones(this._store);
    this.uid =
      this._store.findPlayer('guest', 1)?.uid ?? this._store.createPlayer('guest', 1, 'guest', Clock.now());
    this.game = this.createServer();
    this.game.connect(this.uid, this._connection);
  }
  private createServer(): GameServer {
    return new WatchedServer(this._store, this._settings, this._idleRequests);
  }
  /** Restarts the server. Unsaved data is lost. */
  restart(): void {
    this.game = this.createServer();
    verifyPendingResults(this.game);
    this.game.connect(this.uid, this._connection);
  }
  /** Throws if a request has succeeded without a change. An arrow function, so that tests can wrap it. */
  close = (): void => {
    this._store.close();
    fs.rmSync(this._settings.dataDir, { recursive: true });
    if (this._idleRequests.size > 0) throw new Error([...this._idleRequests].join('\n'));
  };

  get player(): Player {
    return this.game.player(this.uid)!;
  }
  /** Changes the player in a transaction. */
  change(work: (context: TransactionContext) => void): void {
    this.game.runForPlayer(this.uid, 'test', work);
    this._store.transactions.commit();
  }
  /** Adds another player. Returns the ID and a function that sends requests as this player. */
  join(name: string) {
    const uid = this._store.createPlayer(name, 1, name, 0);
    return {
      uid,
      ask: <N extends Name>(requestName: N, request?: object) => this.askAs(uid, requestName, request),
    };
  }

  /** Sends a request and returns the parsed reply with its result code. */
  ask<N extends Name>(name: N, request?: object): ReplyOf<N> {
    return this.askAs(this.uid, name, request);
  }
  private askAs<N extends Name>(uid: number, name: N, request: object = {}): ReplyOf<N> {
    const { id, channel } = protocol[name];
    const body = new ByteWriter();
    ProtoCfgParser.instance.write(id, body, request);
    const reply = this.sendAs(uid, { id, channel, key: 0, body: body.toBytes() }).at(-1)!;
    return parseReply(name, reply);
  }
  /** Sends a request, and returns all frames that it causes. The reply is the last one. */
  send(frame: RequestFrame): Frame[] {
    return this.sendAs(this.uid, frame);
  }
  private sendAs(uid: number, frame: RequestFrame): Frame[] {
    const previousCount = this._frames.length;
    this.game.handle(uid, { kind: FrameKind.MESSAGE, seq: 1, ...frame }, this._connection);
    this._store.transactions.commit();
    return this._frames.slice(previousCount);
  }
  /** Returns all push messages of a kind that the server has sent so far. */
  pushes<N extends Name>(name: N): ReplyOf<N>[] {
    this._store.transactions.commit();
    return this._frames.filter(({ id }) => id === protocol[name].id).map((frame) => parseReply(name, frame));
  }
}

/** Creates a game in a new folder. `prepare` can copy existing save data into the folder first. */
export function createTestGame(prepare: (dataDir: string) => void = () => {}): TestGame {
  registerRecords();
  ProtoCfgParser.instance.buildFromString(JSON.stringify(schema));
  loadTables();
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'game-'));
  prepare(dataDir);
  return new TestGame(dataDir);
}
