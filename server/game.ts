// Answers requests: checks, changes, keeps the change and its answer in one transaction, pushes, replies.

import { ByteReader, ByteWriter } from '../src/base/bytes';
import { Channel, type Frame, FrameKind, NO_REPLY } from '../src/base/wire';
import { ProtoCfgParser } from '../src/projectCore/net/codec/protoCfgParser';
import type { Reply } from '../src/projectCore/protos/words';
import { Clock } from './clock';
import { logError, logLine } from './log';
import { Code, protocol, Refusal, type Rules } from './net/rules';
import type { PushName, Turn, World } from './net/turn';
import { Player } from './player/player';
import type { Store } from './player/store';
import type { Settings } from './settings';

/** Where frames for a player go. */
export interface Line {
  send(frame: Frame): void;
  close(reason: string): void;
}

/** Messages without a schema entry: they write their own bodies. */
export type RawRule = (turn: Turn, reader: ByteReader, reply: ByteWriter) => void;

type Answer = (turn: Turn, reader: ByteReader, reply: ByteWriter) => void;
interface Push {
  uid: number | 'all';
  zone: number | null;
  frame: Frame;
}

/** So many players that are offline stay in memory. */
const KEPT_OFFLINE = 200;
const KICKED = '0_4';
/** The time and the whole state: asked again after a lost connection, they must tell the present. */
const QUESTIONS = ['0_0', 'g_1_1', 'g_1_2'];

export class Game implements World {
  private readonly _answers = new Map<string, Answer>();
  private readonly _players = new Map<number, Player>();
  private readonly _lines = new Map<number, Line>();
  private _touched = new Set<Player>();
  private _pushes: Push[] = [];

  constructor(
    readonly store: Store,
    readonly settings: Settings,
    rules: Rules[],
    rawRules: Record<string, RawRule>,
    private readonly _beforeTurn: (turn: Turn) => void = () => {},
  ) {
    for (const [name, rule] of rules.flatMap((set) => Object.entries(set))) {
      const { id } = protocol[name as keyof typeof protocol];
      this._answers.set(id, typed(id, rule as (turn: Turn, request: any) => object | void));
    }
    for (const [id, rule] of Object.entries(rawRules)) this._answers.set(id, rule);
  }

  connect(uid: number, line: Line): void {
    const older = this._lines.get(uid);
    if (older === line) return;
    if (older) {
      older.send(message(KICKED, Channel.LOGIC, new Uint8Array()));
      older.close('logged in elsewhere');
    }
    this._lines.set(uid, line);
    this.store.markSeen(uid, Clock.now());
  }
  disconnect(uid: number, line: Line): void {
    if (this._lines.get(uid) !== line) return;
    this._lines.delete(uid);
    this.store.markSeen(uid, Clock.now());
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
      this.forgetOld();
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

  /** A request of a logged-in player. */
  handle(uid: number, frame: Frame, line: Line): void {
    const reply = (body: Uint8Array): void => {
      if (frame.seq !== NO_REPLY) line.send({ ...frame, key: 0, body });
    };
    // A request that was sent again after a lost connection has been carried out already.
    const key = QUESTIONS.includes(frame.id) ? 0 : frame.key;
    const earlier = key > 0 ? this.store.answerOf(uid, key) : undefined;
    if (earlier) {
      reply(earlier);
      return;
    }
    const answer = this._answers.get(frame.id);
    if (!answer) {
      logLine(`unknown message ${frame.id} of player ${uid}`);
      reply(resultOf(Code.UNKNOWN));
      return;
    }
    reply(this.turn(uid, frame.id, key, (turn, body) => answer(turn, new ByteReader(frame.body), body)));
  }

  /** Work for one player outside a request: day changes, payments, what developers ask for. */
  act(uid: number, name: string, work: (turn: Turn) => void): void {
    this.turn(uid, name, 0, work);
  }

  private turn(
    uid: number,
    name: string,
    key: number,
    work: (turn: Turn, body: ByteWriter) => void,
  ): Uint8Array {
    this._touched = new Set();
    this._pushes = [];
    const player = this.player(uid)!;
    const turn: Turn = { player, now: Clock.now(), world: this };
    let reply: Uint8Array;
    try {
      // All or nothing, also of what belongs to several players.
      reply = this.store.transaction(() => {
        this._beforeTurn(turn);
        const body = new ByteWriter();
        work(turn, body);
        for (const each of this._touched) each.save(this.store);
        if (key > 0) this.store.saveAnswer(uid, key, body.toBytes());
        return body.toBytes();
      });
    } catch (error) {
      for (const each of this._touched) each.rollback();
      const refusal = error instanceof Refusal ? error : null;
      if (refusal) logLine(`${name} of player ${uid} refused: ${refusal.message}`);
      else logError(`${name} of player ${uid}`, error);
      const code = refusal?.code ?? (error instanceof RangeError ? Code.BAD_REQUEST : Code.UNKNOWN);
      return resultOf(code);
    }
    this.tell();
    return reply;
  }

  private tell(): void {
    for (const player of this._touched) {
      const { cells, infos } = player.changes();
      player.begin();
      const line = this._lines.get(player.uid);
      if (!line) continue;
      for (const [dataType, dataId, dataValue] of cells)
        line.send(encodePush('on_PushUserGenDataChange', { dataType, dataId, dataValue }));
      for (const [changeKey, changeValue] of infos)
        line.send(encodePush('on_PushUserInfoDataChange', { changeKey, changeValue }));
    }
    for (const { uid, zone, frame } of this._pushes) {
      if (uid !== 'all') this._lines.get(uid)?.send(frame);
      else
        for (const [each, line] of this._lines)
          if (zone === null || this._players.get(each)?.zone === zone) line.send(frame);
    }
  }

  private forgetOld(): void {
    if (this._players.size < KEPT_OFFLINE + this._lines.size) return;
    for (const [uid, player] of this._players) {
      if (this._lines.has(uid) || this._touched.has(player)) continue;
      this._players.delete(uid);
      return;
    }
  }
}

function typed(id: string, rule: (turn: Turn, request: object) => object | void): Answer {
  return (turn, reader, reply) => {
    const request = ProtoCfgParser.instance.readRequest(id, reader);
    ProtoCfgParser.instance.writeReply(id, reply, { result: 0, ...rule(turn, request) });
  };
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

function resultOf(code: number): Uint8Array {
  return new ByteWriter().writeInt(code).toBytes();
}
