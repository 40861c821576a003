// A server with one fresh player, without a network.

import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { ByteReader, ByteWriter } from '../../src/base/bytes';
import { type Frame, FrameKind } from '../../src/base/wire';
import { ProtoCfgParser } from '../../src/protocol/codec/protoCfgParser';
import type { Message } from '../../src/protocol/fieldTypes';
import { schema } from '../../src/protocol/messages';
import { registerRecords } from '../../src/protocol/records/registerRecords';
import { Clock } from '../clock';
import { initZones } from '../content';
import { Game } from '../game';
import type { TransactionContext } from '../net/requestContext';
import { protocol } from '../net/rules';
import { Store } from '../player/store';
import { beforeRequest, beforeSave, rawRules, rules } from '../rules';
import { verifyPendingEnds } from '../rules/battle/results';
import type { Settings } from '../settings';

type Name = keyof typeof protocol;

type AnyRule = (context: TransactionContext, request: object) => object | void;
/** What these requests ask for may be so already, or not be due yet. */
const MAY_CHANGE_NOTHING: Name[] = [
  'AdventureAutoSendHero',
  'CheatOp',
  'EnergyCheckAndRecover',
  'ForgeUpgradeEnd',
  'FriendOperate',
  'GemEquip',
  'GenClientDayChange',
  'GenGetOrderInfo',
  'GenUserTimeMatExpired',
  'MineCheckAndRewardPickaxe',
  'PveBattlePartVerify',
  'SecretScriptRogueEventPick',
  'SetFashion',
  'TowerPickBattleHero',
];
const isQuestion = ({ transaction, reply }: Message): boolean => !transaction && reply.length > 0;

/** A request that succeeds changes something: `idle` tells of those that don't. */
function watchRules(store: Store) {
  const idle = new Set<string>();
  let done: [name: Name, request: object][] = [];
  const watched = Object.fromEntries(
    Object.entries(rules as Record<string, AnyRule>).map(([name, rule]) => [
      name,
      (context: TransactionContext, request: object) => {
        const reply = rule(context, request);
        done.push([name as Name, request]);
        return reply;
      },
    ]),
  );
  let nextKey = 1;
  const newGame = (settings: Settings): Game => {
    const game = new Game(store, settings, watched, rawRules, beforeRequest, beforeSave);
    const handle = game.handle.bind(game);
    game.handle = (uid, frame, line) => {
      done = [];
      const key = frame.key || nextKey++;
      handle(uid, { ...frame, key }, line);
      // Only answers to changes are kept.
      for (const [name, request] of done)
        if (!isQuestion(protocol[name]) && !MAY_CHANGE_NOTHING.includes(name) && !store.cachedReply(uid, key))
          idle.add(`${name} ${JSON.stringify(request)} succeeds and changes nothing`);
    };
    return game;
  };
  return { idle, newGame };
}

/** `prepare` may put older data there. */
export function testGame(prepare: (dataDir: string) => void = () => {}) {
  registerRecords();
  ProtoCfgParser.instance.buildFromString(JSON.stringify(schema));
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'game-'));
  prepare(dataDir);
  const store = new Store(dataDir);
  // The power doesn't fail here, and thousands of commits needn't wait for the disk.
  store.db.exec('PRAGMA synchronous = OFF');
  initZones(store);
  const uid = store.findPlayer('guest', 1)?.uid ?? store.createPlayer('guest', 1, 'guest', Clock.now());
  const settings = { port: 0, dataDir, developer: true };
  const { idle, newGame } = watchRules(store);
  let game = newGame(settings);
  const frames: Frame[] = [];
  const line = { send: (frame: Frame) => void frames.push(frame), close() {} };
  game.connect(uid, line);
  /** Everything that it brings, the answer last. */
  const send = (who: number, frame: Pick<Frame, 'id' | 'channel' | 'body' | 'key'>): Frame[] => {
    const at = frames.length;
    game.handle(who, { kind: FrameKind.MESSAGE, seq: 1, ...frame }, line);
    store.commits.commit();
    return frames.slice(at);
  };
  /** The answer with its result. */
  const askAs =
    (who: number) =>
    (name: Name, request: object = {}): any => {
      const { id, channel } = protocol[name];
      const body = new ByteWriter();
      ProtoCfgParser.instance.write(id, body, request);
      const answer = send(who, { id, channel, key: 0, body: body.toBytes() }).at(-1)!;
      return ProtoCfgParser.instance.read(id, new ByteReader(answer.body));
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
    /** One more player; the answer are that one's number and questions. */
    join(name: string) {
      const other = store.createPlayer(name, 1, name, 0);
      return { uid: other, ask: askAs(other) };
    },
    change(work: (context: TransactionContext) => void): void {
      game.runForPlayer(uid, 'test', work);
      store.commits.commit();
    },
    pushes(name: Name): any[] {
      store.commits.commit();
      const { id } = protocol[name];
      return frames
        .filter((frame) => frame.id === id)
        .map(({ body }) => ProtoCfgParser.instance.read(id, new ByteReader(body)));
    },
    /** Everything that isn't written down is lost. */
    restart(): void {
      game = newGame(settings);
      verifyPendingEnds(game);
      game.connect(uid, line);
    },
    close(): void {
      store.close();
      fs.rmSync(dataDir, { recursive: true });
      if (idle.size > 0) throw new Error([...idle].join('\n'));
    },
  };
}
