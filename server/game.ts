// Answers requests: checks, changes, keeps the change and its answer together, pushes, replies.

import { ByteReader, ByteWriter } from '../src/base/bytes';
import { Channel, type Frame, FrameKind, NO_REPLY } from '../src/base/wire';
import { ProtoCfgParser } from '../src/protocol/codec/protoCfgParser';
import { readRequest } from '../src/protocol/codec/readRequest';
import type { Message, Reply } from '../src/protocol/fieldTypes';
import { Clock } from './clock';
import { logError, logLine } from './log';
import type { PushName, TransactionContext, World } from './net/requestContext';
import { Code, protocol, Refusal, type Rules, refuse } from './net/rules';
import { Player } from './player/player';
import type { Store } from './player/store';
import type { Settings } from './settings';

/** Where frames for a player go. */
export interface FrameSink {
  send(frame: Frame): void;
  close(reason: string): void;
}

/** Messages without a schema entry: they write their own bodies. */
export type RawRule = (context: TransactionContext, reader: ByteReader, reply: ByteWriter) => void;

type RequestHandler = (context: TransactionContext, reader: ByteReader, reply: ByteWriter) => void;
type TransactionCallback = (context: TransactionContext, reply: ByteWriter) => void;
type Outgoing = [line: FrameSink, frame: Frame];
interface Push {
  uid: number | 'all';
  zone: number | null;
  frame: Frame;
}

/** So many players that are offline stay in memory. */
const MAX_OFFLINE_CACHED = 200;
const LOGGED_IN_ELSEWHERE = '0_4';

export class Game implements World {
  /** By id of the message; its name is for the log. */
  private readonly _answers = new Map<string, { name: string; answer: RequestHandler }>();
  private readonly _players = new Map<number, Player>();
  private readonly _lines = new Map<number, FrameSink>();
  private _touched = new Set<Player>();
  private _pushes: Push[] = [];

  constructor(
    readonly store: Store,
    readonly settings: Settings,
    rules: Rules,
    rawRules: Record<string, RawRule>,
    private readonly _beforeTurn: (context: TransactionContext) => void = () => {},
    private readonly _beforeKeeping: (player: Player) => void = () => {},
  ) {
    for (const [name, rule] of Object.entries(rules)) {
      const message = protocol[name as keyof typeof protocol];
      const answer = createHandler(
        message,
        rule as (context: TransactionContext, request: object) => object | void,
      );
      this._answers.set(message.id, { name, answer });
    }
    for (const [id, answer] of Object.entries(rawRules)) this._answers.set(id, { name: id, answer });
  }

  connect(uid: number, line: FrameSink): void {
    const older = this._lines.get(uid);
    if (older === line) return;
    if (older) {
      const go = (): void => {
        older.send(message(LOGGED_IN_ELSEWHERE, Channel.LOGIC, new Uint8Array()));
        older.close('logged in elsewhere');
      };
      this.store.commits.sendAfterCommit({ send: go, discard: go });
    }
    this._lines.set(uid, line);
    this.markSeen(uid);
  }
  disconnect(uid: number, line: FrameSink): void {
    if (this._lines.get(uid) !== line) return;
    this._lines.delete(uid);
    this.markSeen(uid);
  }
  private markSeen(uid: number): void {
    this.store.commits.savepoint(() => this.store.touchPlayer(uid, Clock.now()));
  }

  /** A new player's game begins at once: the first question finds it ready. */
  createPlayer(account: string, zone: number, nickname: string): number {
    const uid = this.store.commits.savepoint(() =>
      this.store.createPlayer(account, zone, nickname, Clock.now()),
    );
    this.runForPlayer(uid, 'welcome', () => {});
    return uid;
  }

  isOnline(uid: number): boolean {
    return this._lines.has(uid);
  }
  get onlineUids(): number[] {
    return [...this._lines.keys()];
  }

  player(uid: number): Player | null {
    let player = this._players.get(uid);
    if (!player) {
      const row = this.store.findByUid(uid);
      if (!row) return null;
      player = new Player(row, this.store);
      this.evictOffline();
      this._players.set(uid, player);
    }
    this._touched.add(player);
    return player;
  }

  push<K extends PushName>(uid: number, name: K, values: Omit<Reply<(typeof protocol)[K]>, 'result'>): void {
    this._pushes.push({ uid, zone: null, frame: encodePush(name, values) });
  }
  pushToAll<K extends PushName>(
    zone: number | null,
    name: K,
    values: Omit<Reply<(typeof protocol)[K]>, 'result'>,
  ): void {
    this._pushes.push({ uid: 'all', zone, frame: encodePush(name, values) });
  }

  /** Everything that leaves the server goes through here: in order, and not before it can't be lost any more. */
  send(frames: Outgoing[], lost: () => void = () => {}): void {
    this.store.commits.sendAfterCommit({
      send() {
        for (const [line, frame] of frames) line.send(frame);
      },
      // A client that misses an answer asks again, over a new connection.
      discard() {
        lost();
        for (const [line] of frames) line.close('not kept');
      },
    });
  }

  /** A request of a logged-in player. */
  handle(uid: number, frame: Frame, line: FrameSink): void {
    const { id, key } = frame;
    const reply = (body: Uint8Array): void => {
      if (frame.seq !== NO_REPLY) this.send([[line, { ...frame, key: 0, body }]]);
    };
    // A request that was sent again after a lost connection has been carried out already.
    const earlier = key > 0 ? this.store.cachedReply(uid, key) : undefined;
    if (earlier) {
      reply(earlier);
      return;
    }
    const known = this._answers.get(id);
    if (!known) {
      logLine('unknown message', `${id} of player ${uid}`);
      reply(encodeResult(Code.UNKNOWN));
      return;
    }
    const { name, answer } = known;
    reply(
      this.runForPlayer(uid, name, (context, body) => answer(context, new ByteReader(frame.body), body), key),
    );
  }

  /** Does work for a player: a request, but also a new day, a payment or what developers ask for. */
  runForPlayer(uid: number, name: string, work: TransactionCallback, key = 0): Uint8Array {
    // A turn of its own: what time has brought stays, also when the request is refused.
    const late = this.runTransaction(uid, `time before ${name}`, this._beforeTurn, 0);
    return late.refused ? late.body : this.runTransaction(uid, name, work, key).body;
  }

  private runTransaction(
    uid: number,
    name: string,
    work: TransactionCallback,
    key: number,
  ): { body: Uint8Array; refused?: true } {
    const touched = new Set<Player>();
    this._touched = touched;
    this._pushes = [];
    const forget = (): void => {
      for (const each of touched) this._players.delete(each.uid);
    };
    try {
      // All or nothing, also of what belongs to several players.
      const { body, frames } = this.store.commits.savepoint(() => {
        const before = this.store.db.changeCount;
        const context: TransactionContext = {
          player: this.player(uid)!,
          now: Clock.now(),
          world: this,
          isTransaction: true,
        };
        const reply = new ByteWriter();
        work(context, reply);
        const body = reply.toBytes();
        const frames = [...touched].flatMap((each) => this.savePlayer(each));
        // Only for requests that have changed something: a mere question is simply answered again.
        if (key > 0 && this.store.db.changeCount > before) this.store.cacheReply(uid, key, body);
        return { body, frames: [...frames, ...this.collectPushes()] };
      });
      this.send(frames, forget);
      return { body };
    } catch (error) {
      // The next turn reads these players anew, as they were before.
      forget();
      const refusal = error instanceof Refusal ? error : null;
      if (refusal) logLine('refused', `${name} of player ${uid}: ${refusal.message}`);
      else logError('request', error, `${name} of player ${uid}`);
      return { body: encodeResult(refusal?.code ?? Code.UNKNOWN), refused: true };
    }
  }

  /** Writes a player's changes down and answers the frames that tell the client of them. */
  private savePlayer(player: Player): Outgoing[] {
    if (player.hasChanged) this._beforeKeeping(player);
    const { cells, infos } = player.save(this.store);
    const line = this._lines.get(player.uid);
    if (!line) return [];
    return [
      ...cells.map(([dataType, dataId, dataValue]) =>
        encodePush('on_PushUserGenDataChange', { dataType, dataId, dataValue }),
      ),
      ...infos.map(([changeKey, changeValue]) =>
        encodePush('on_PushUserInfoDataChange', { changeKey, changeValue }),
      ),
    ].map((frame): Outgoing => [line, frame]);
  }
  private collectPushes(): Outgoing[] {
    return this._pushes.flatMap(({ uid, zone, frame }) =>
      [...(uid === 'all' ? this._lines : [[uid, this._lines.get(uid)] as const])].flatMap(
        ([each, line]): Outgoing[] =>
          line && (zone === null || this.player(each)?.zone === zone) ? [[line, frame]] : [],
      ),
    );
  }

  private evictOffline(): void {
    for (const [uid, player] of this._players) {
      if (this._players.size < MAX_OFFLINE_CACHED + this._lines.size) return;
      if (!this._lines.has(uid) && !this._touched.has(player)) this._players.delete(uid);
    }
  }
}

function createHandler(
  { id, request = [] }: Message,
  rule: (context: TransactionContext, request: object) => object | void,
): RequestHandler {
  return (context, reader, reply) => {
    const values = rule(context, readRequestBody(request, reader));
    ProtoCfgParser.instance.writeReply(id, reply, { result: 0, ...values });
  };
}

/** Reads a request. One that can't be read is refused, and no fault of the server. */
function readRequestBody(fields: NonNullable<Message['request']>, reader: ByteReader): object {
  try {
    return readRequest(fields, reader);
  } catch (error) {
    return refuse((error as Error).message, Code.BAD_REQUEST);
  }
}

function encodePush<K extends PushName>(name: K, values: object): Frame {
  const { id, channel } = protocol[name];
  const body = new ByteWriter();
  ProtoCfgParser.instance.writeReply(id, body, { result: 0, ...values });
  return message(id, channel, body.toBytes());
}

function message(id: string, channel: number, body: Uint8Array): Frame {
  return { kind: FrameKind.MESSAGE, channel, seq: NO_REPLY, key: 0, id, body };
}

function encodeResult(code: number): Uint8Array {
  return new ByteWriter().writeInt(code).toBytes();
}
