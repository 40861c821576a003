// A server with one new player, without a network.

import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { ByteReader, ByteWriter } from '../../src/base/bytes';
import { type Frame, FrameKind } from '../../src/base/socketFrames';
import { ProtoCfgParser } from '../../src/protocol/codec/protoCfgParser';
import type { Message, Reply } from '../../src/protocol/fieldTypes';
import { schema } from '../../src/protocol/messages';
import { registerRecords } from '../../src/protocol/records/registerRecords';
import { Clock } from '../clock';
import { initZones } from '../content';
import { type ClientConnection, GameServer } from '../game';
import type { TransactionContext } from '../net/requestContext';
import { protocol, wrapHandlers } from '../net/requestHandler';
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

/** Checks that each successful request changes something. `idle` collects those that don't. */
function watchRequests(store: Store) {
  const idle = new Set<string>();
  /** Requests that have succeeded in the current call of `handle`. */
  const succeeded: { name: Name; request: unknown }[] = [];
  const watchedHandlers = wrapHandlers(requestHandlers, (handler, name) => (context, request) => {
    const reply = handler(context, request);
    succeeded.push({ name: name as Name, request });
    return reply;
  });
  let nextKey = 1;
  class WatchedGame extends GameServer {
    override handle(uid: number, frame: Frame, connection: ClientConnection): void {
      succeeded.length = 0;
      const key = frame.key || nextKey++;
      super.handle(uid, { ...frame, key }, connection);
      // The reply is only stored if the request has changed something.
      const hasChanged = (): boolean => store.cachedReply(uid, key) !== undefined;
      for (const { name, request } of succeeded)
        if (mustChange(name) && !hasChanged())
          idle.add(
            `${name} ${JSON.stringify(request)} succeeds and changes nothing. Reject it, or define it with mayChangeNothing`,
          );
    }
  }
  const createGame = (settings: Settings): GameServer =>
    new WatchedGame(store, settings, {
      requestHandlers: watchedHandlers,
      binaryHandlers,
      beforeRequest,
      updateDerivedValues,
    });
  return { idle, createGame };
}

/** Creates the server. `prepare` can copy existing save data into the folder first. */
export function createTestGame(prepare: (dataDir: string) => void = () => {}) {
  registerRecords();
  ProtoCfgParser.instance.buildFromString(JSON.stringify(schema));
  loadTables();
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'game-'));
  prepare(dataDir);
  const store = new Store(dataDir);
  // Don't wait for the disk in thousands of commits.
  store.db.exec('PRAGMA synchronous = OFF');
  initZones(store);
  const uid = store.findPlayer('guest', 1)?.uid ?? store.createPlayer('guest', 1, 'guest', Clock.now());
  const settings = { port: 0, dataDir, isDeveloperMode: true };
  const { idle, createGame } = watchRequests(store);
  let game = createGame(settings);
  const frames: Frame[] = [];
  const connection = { send: (frame: Frame) => void frames.push(frame), close() {} };
  game.connect(uid, connection);
  /** Returns all frames that the request causes. The reply is the last one. */
  const send = (senderUid: number, frame: Pick<Frame, 'id' | 'channel' | 'body' | 'key'>): Frame[] => {
    const firstFrame = frames.length;
    game.handle(senderUid, { kind: FrameKind.MESSAGE, seq: 1, ...frame }, connection);
    store.transactions.commit();
    return frames.slice(firstFrame);
  };
  /** Sends a request and returns the parsed reply with its result code. */
  const askAs =
    (senderUid: number) =>
    <N extends Name>(name: N, request: object = {}): ReplyOf<N> => {
      const { id, channel } = protocol[name];
      const body = new ByteWriter();
      ProtoCfgParser.instance.write(id, body, request);
      const reply = send(senderUid, { id, channel, key: 0, body: body.toBytes() }).at(-1)!;
      return ProtoCfgParser.instance.read(id, new ByteReader(reply.body)) as ReplyOf<N>;
    };
  return {
    uid,
    get game() {
      return game;
    },
    get player() {
      return game.player(uid)!;
    },
    ask: askAs(uid),
    send: (frame: Parameters<typeof send>[1]) => send(uid, frame),
    /** Adds another player. Returns the ID and a function that sends requests as this player. */
    join(name: string) {
      const otherUid = store.createPlayer(name, 1, name, 0);
      return { uid: otherUid, ask: askAs(otherUid) };
    },
    change(work: (context: TransactionContext) => void): void {
      game.runForPlayer(uid, 'test', work);
      store.transactions.commit();
    },
    pushes<N extends Name>(name: N): ReplyOf<N>[] {
      store.transactions.commit();
      const { id } = protocol[name];
      return frames
        .filter((frame) => frame.id === id)
        .map(({ body }) => ProtoCfgParser.instance.read(id, new ByteReader(body)) as ReplyOf<N>);
    },
    /** Restarts the server. Unsaved data is lost. */
    restart(): void {
      game = createGame(settings);
      verifyPendingResults(game);
      game.connect(uid, connection);
    },
    close(): void {
      store.close();
      fs.rmSync(dataDir, { recursive: true });
      if (idle.size > 0) throw new Error([...idle].join('\n'));
    },
  };
}
