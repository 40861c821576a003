// Values that were stored by earlier rules are adjusted to the current ones.

import { afterEach, expect, it, vi } from 'vitest';
import { DAY_MS } from '../../src/base/dateUtil';
import { randInfo } from '../../src/base/randomUtil';
import { PLAYER_CAMP } from '../../src/battle/define/camps';
import { careers, HOUSE } from '../../src/data/careers';
import { Camps, Heroes, Level, Teams, Tower } from '../../src/data/storedValues';
import { installBuiltContent } from '../../tools/battle/content';
import { play } from '../../tools/battle/play';
import { SimulatedPlayer } from '../../tools/battle/simulatedPlayer';
import { Clock } from '../clock';
import { BOT_PREFIX } from '../rules/common/bots';
import { createTestGame, type TestGame } from '../testing/game';
import { createOldSave } from '../testing/saves';

const HEROES = [103, 204, 303, 403, 503];
const BATTLES = 6;

let game: TestGame;
afterEach(() => {
  vi.restoreAllMocks();
  game.close();
});

it('a tower record from before the rebalancing leads to a run whose first floor can be won', () => {
  installBuiltContent();
  game = createTestGame((dataDir) =>
    createOldSave(dataDir, 2, (db) => {
      const now = Clock.now();
      db.run("INSERT INTO players VALUES (1, 'guest', 1, 'guest', ?, ?, '{}')", now, now);
      const save = ({ type, id }: { type: number; id: number }, value: unknown): void =>
        void db.run('INSERT INTO cells VALUES (1, ?, ?, ?)', type, id, JSON.stringify(value));
      for (const camp of [...careers, HOUSE]) save(Camps.byId(camp), { campLevel: 50 });
      save(Level.lastWonLevel, 25);
      save(Tower.highestFloor, 35);
    }),
  );
  game.change(({ player }) => {
    for (const id of HEROES) player.set(Heroes.byId(id), { mId: id, heroStar: 5, heroPiece: 0, force: 0 });
    player.set(Teams.byId(0), { ...player.get(Teams.byId(0)), heroIdList: HEROES });
  });
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  expect(game.ask('TowerStart').result).toBe(0);
  expect(game.ask('TowerPickBattleHero', { heroIdList: HEROES }).result).toBe(0);
  for (
    let offer = game.player.get(Tower.offeredCards);
    offer.length > 0;
    offer = game.player.get(Tower.offeredCards)
  )
    game.ask('TowerPickRogueEvent', { rougeEventList: [offer[0]] });
  const { fightStartParam } = game.ask('TowerBattleStart', { clientVersion: '' });
  vi.restoreAllMocks();
  const param = JSON.parse(fightStartParam.getJsonStr()!);
  const wins = Array.from({ length: BATTLES }, (_, seed) =>
    play({ ...param, randInfo: randInfo(seed + 1) }, { player: new SimulatedPlayer(seed) }),
  ).filter(({ winCamp }) => winCamp === PLAYER_CAMP);
  expect([param.modeData.floor, wins.length]).toEqual([12, BATTLES]);
});

it('players get the power of the current rules when they return, or when others look at them', () => {
  game = createTestGame();
  const away = game.join('away');
  const getPowers = (): number[] =>
    game
      .ask('GenGetRankList', { rankType: 2, rankSeason: 0, isGlobalData: false })
      .rankData.filter(({ userInfo }) => [game.uid, away.uid].includes(userInfo.userUID))
      .map(({ rankValue }) => rankValue);
  away.ask('GenGetUserInfo');
  game.change(({ player }) => player.set(Tower.highestFloor, 41));
  const [power, awayPower] = getPowers();
  // The previous version had other rules, and fewer floors.
  const { store } = game.game;
  store.db.run("UPDATE players SET state = json_set(state, '$.power', 1)");
  store.saveEntry(game.uid, Tower.tableFloor.type, Tower.tableFloor.id, '30');
  game.restart();
  expect(getPowers()).toEqual([power, 1]);
  const { userInfo } = game.ask('RelationGetUserInfo', { uid: away.uid }).userDetailInfo;
  expect([userInfo.battleNumber, getPowers()]).toEqual([awayPower, [power, awayPower]]);
  expect(game.player.get(Tower.tableFloor)).toBe(40);
});

it("corrupt data of one player don't affect other players", () => {
  game = createTestGame();
  const away = game.join('away');
  const getRanking = (rankType: number) =>
    game.ask('GenGetRankList', { rankType, rankSeason: 0, isGlobalData: false });
  const playerCount = getRanking(1).rankData.length;
  const { store } = game.game;
  store.db.run("UPDATE players SET state = 'x' WHERE uid = ?", away.uid);
  // Bots are recomputed every day, so corrupt ones are repaired.
  const botQuery = (i: number): string => `(SELECT uid FROM players WHERE account = '${BOT_PREFIX}${i}')`;
  store.db.run(`UPDATE players SET state = 'x' WHERE uid = ${botQuery(7)}`);
  store.db.run(`UPDATE playerValues SET value = 'x' WHERE type = ${Teams.type} AND uid = ${botQuery(8)}`);
  for (const [collection, id] of [
    ['levelRecords', 1],
    ['chat', `1:${game.player.zone}`],
  ] as const)
    store.db.run("INSERT INTO shared VALUES (?, ?, 'x')", collection, String(id));
  game.restart();
  Clock.move(DAY_MS);
  for (const rankType of [1, 2, 3]) expect(getRanking(rankType).result).toBe(0);
  expect(getRanking(1).rankData).toHaveLength(playerCount);
  expect(game.ask('FriendSearch', { searchInfoStr: 'away' }).friendList).toHaveLength(1);
  expect(game.ask('MainLevelGetPassInfo', { mainLevel: 1 }).result).toBe(0);
  expect(game.ask('GenChatGetPublicOfflineMsg', { channel: 1 }).result).toBe(0);
  const send = vi.fn();
  game.game.connect(away.uid, { send, close() {} });
  game.change(({ player }) => player.set(Level.lastWonLevel, 30));
  const message = { channelType: 1, msg: 'hi', chatType: 0, chatExt: '' };
  expect(game.ask('GenChatSendPublic', message).result).toBe(0);
  expect(send).toHaveBeenCalledOnce();
});
