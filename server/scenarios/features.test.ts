import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DAY_MS, DateUtil, HOUR_MS, MINUTE_MS } from '../../src/base/dateUtil';
import { EquipData } from '../../src/data/equipData';
import { FriendData } from '../../src/data/featureData';
import { HeroData } from '../../src/data/heroData';
import { diamonds, Item, item, stamina } from '../../src/data/items';
import { CHEST_CONFIG_ID, MineTool, VISIBLE_ROWS } from '../../src/data/mine';
import { ChatChannel } from '../../src/data/social';
import {
  Equipment,
  Gems,
  Heroes,
  Level,
  LotteryPools,
  Mine,
  ResearchLevels,
  type StoredGem,
  Tactics,
  Teams,
} from '../../src/data/storedValues';
import { rowsOf } from '../../src/data/tables';
import type { UserInfoData } from '../../src/protocol/records/userInfoData';
import { Clock } from '../clock';
import { setQuiet } from '../log';
import { countOf, grant, parseItems } from '../rules/common/materials';
import { confirmOrder } from '../rules/payments';
import { startScheduler } from '../scheduler';
import { createTestGame, getLastLevel, type TestGame } from '../testing/game';

let game: TestGame;
beforeEach(() => {
  setQuiet(true);
  game = createTestGame();
  game.change((context) => context.player.set(Level.lastWonLevel, getLastLevel()));
});
afterEach(() => {
  game.close();
  setQuiet(false);
});
const grantItems = (text: string): void => game.change((context) => void grant(context, text));
const isSuccess = (answer: { result: number }): boolean => answer.result === 0;

it('drawing heroes costs tickets, then diamonds, and keeps its guarantees', () => {
  const [price] = parseItems(rowsOf('recruit')[0].price1);
  grantItems(`${price.bonusKey()}:${price.count * 500}#${item(Item.recruitTicket, 4)}`);
  const tickets = countOf(game.player, 2, Item.recruitTicket);
  const diamonds = countOf(game.player, 1, 2);
  const qualities: number[] = [];
  for (let i = 0; i < 30; i++) {
    const { reward } = game.ask('Lottery', { lotteryType: 1, count: 10, adFlag: 0 });
    for (const card of reward.split('#'))
      qualities.push(HeroData.getHeroCfg(Number(card.split(':')[1]))!.heroQuality);
  }
  expect(countOf(game.player, 1, 2)).toBe(diamonds - price.count * (300 - tickets));
  for (const [draws, quality] of [
    [10, 4],
    [50, 7],
  ])
    for (let i = draws; i <= qualities.length; i++)
      expect(Math.max(...qualities.slice(i - draws, i))).toBeGreaterThanOrEqual(quality);
  // The daily limit is 300 draws.
  expect(isSuccess(game.ask('Lottery', { lotteryType: 1, count: 1, adFlag: 1 }))).toBe(false);
});

it('the first drawn hero is a new one', () => {
  const first = (): string => {
    game.change(({ player }) =>
      player.set(LotteryPools.byId(1), {
        drawCount: 0,
        freeDrawCount: 0,
        totalDrawCount: 0,
        guaranteeInfo: {},
      }),
    );
    return game.ask('Lottery', { lotteryType: 1, count: 1, adFlag: 0 }).reward;
  };
  const ownedHeroes = new Set(game.player.ids(Heroes).map((id) => `6:${id}:1`));
  const drawable = rowsOf('itemsLibrary').filter(
    ({ recruitID, itemId }) => recruitID === 1 && !ownedHeroes.has(itemId),
  );
  expect(new Set(drawable.map(first))).toEqual(new Set(drawable.map(({ itemId }) => itemId)));
  // Players who own all heroes can still draw.
  expect(first()).toMatch(/^6:/);
});

it('drawn gems have the effect that the response contains', () => {
  grantItems(`2:${Item.treasureTicket}:10`);
  const { reward } = game.ask('Lottery', { lotteryType: 2, count: 10, adFlag: 0 });
  const bag = game.player.ids(Gems).map((id) => game.player.get(Gems.byId(id))!);
  const found = reward.split('#').map((card: string) => card.split(':').map(Number));
  expect(found).toHaveLength(10);
  for (const [, id, , effect] of found)
    expect(bag.some(({ mId, entryId }) => mId === id && entryId === effect)).toBe(true);
});

it('a costume grants its tactic once, and adds it to the team', () => {
  grantItems('9:2:1');
  grantItems('9:2:1');
  expect(game.player.get(Tactics.byId(9002))).toMatchObject({ level: 1, exp: 0 });
  expect(game.player.get(Teams.byId(0)).skillList).toEqual([9002]);
});

it('merging loses no gems, and skips locked and inserted ones', () => {
  const gems = (): StoredGem[] => game.player.ids(Gems).map((id) => game.player.get(Gems.byId(id))!);
  // Three gems of a quality are worth one of the next.
  const getTotalValue = (): number =>
    gems().reduce((sum, { mId, count }) => sum + count * 3 ** ((mId % 10) - 1), 0);
  grantItems('11:11:200#11:12:7#11:24:20');
  const [locked, worn] = game.player.ids(Gems);
  expect(isSuccess(game.ask('GemEquip', { gemId: locked, opFlag: 3, exchangeGemId: 0 }))).toBe(true);
  expect(isSuccess(game.ask('GemEquip', { gemId: worn, opFlag: 2, exchangeGemId: 0 }))).toBe(true);
  const before = getTotalValue();
  const lockedCount = game.player.get(Gems.byId(locked))!.count;
  expect(isSuccess(game.ask('GemCombine'))).toBe(true);
  expect(getTotalValue()).toBe(before);
  expect(game.player.get(Gems.byId(locked))!.count).toBe(lockedCount);
  expect(game.player.get(Gems.byId(worn))!.wearFlag).toBe(1);
  const free = (kind: number): number =>
    gems().reduce((sum, gem) => sum + (gem.mId === kind && !gem.lockFlag ? gem.count - gem.wearFlag : 0), 0);
  expect([11, 12, 13, 14, 24, 25].map(free).every((count) => count < 3)).toBe(true);
});

it("a bonus of 15 % isn't rounded down by one", () => {
  const counts = [100, 180, 200, 7].map((count) => parseItems(`1:1:${count}`, 1.15)[0].count);
  expect(counts).toEqual([115, 207, 230, 8]);
});

it('requests with a list handle all valid entries', () => {
  const unknownId = 9999;
  grantItems('10:15:1');
  game.change(({ player }) => player.set(Level.stars, Array(getLastLevel()).fill(3)));
  const unusedEquip = game.player.entries(Equipment).find(([, { wearState }]) => wearState === 0)![0];
  const worn = game.player.entries(Equipment).find(([, { wearState }]) => wearState === 1)![0];
  const decomposed = game.ask('EquipmentDecompose', { equipmentList: [worn, unusedEquip, unusedEquip] });
  const lists = [
    decomposed,
    game.ask('MainLevelTakeStarReward', { starRewardId: [unknownId, 1] }),
    game.ask('MainLevelTakeChapterReward', { chapterId: [unknownId, 1] }),
    game.ask('GenGetMailReward', { mailIds: [unknownId, 1] }),
    game.ask('GenDeleteUserMail', { mailIds: [unknownId, 1] }),
  ];
  expect(lists.map(isSuccess)).toEqual(lists.map(() => true));
  // Duplicate entries are rewarded once.
  expect(decomposed.rewards).toBe(EquipData.getEquipCfg(1, 5)!.exchange);
  expect(game.player.has(Equipment.byId(worn))).toBe(true);
});

it('the mine never ends, and always has something to dig', () => {
  grantItems(`2:${Item.sparePickaxe}:5000#2:${Item.drill}:50#2:${Item.bomb}:50`);
  const getRows = () => Array.from({ length: VISIBLE_ROWS }, (_, k) => game.player.get(Mine.row(k)));
  for (let i = 0; i < 400; i++) {
    const cells = getRows()
      .flat()
      .filter(({ reachable }) => reachable);
    const holes = cells.filter(({ brokenNum }) => brokenNum === 0);
    const chests = cells.filter(({ brokenNum, configId }) => brokenNum > 0 && configId === CHEST_CONFIG_ID);
    const rocks = cells.filter(({ brokenNum, configId }) => brokenNum > 0 && configId !== CHEST_CONFIG_ID);
    expect(rocks.length).toBeGreaterThan(0);

    let [type, targets]: [number, typeof cells] = [MineTool.PICKAXE, rocks];
    // Every ninth time, use a drill or a bomb.
    if (holes.length > 0 && i % 9 === 0) [type, targets] = [i % 2 ? MineTool.BOMB : MineTool.MANIS, holes];
    if (chests.length > 0) [type, targets] = [MineTool.GAIN_BOX, chests];
    const { depth, index } = targets[Math.floor(Math.random() * targets.length)];
    expect(game.ask('MineBlock', { type, depth, index }), `${type}`).toMatchObject({ result: 0 });
    const deepest = game.player.get(Mine.depth);
    expect(getRows().map((row) => row[0].depth)).toEqual([6, 5, 4, 3, 2, 1, 0].map((up) => deepest - up));
  }
  expect(game.player.get(Mine.depth)).toBeGreaterThan(50);
});

it('each paid order is fulfilled once, even after a server restart', () => {
  const { db } = game.game.store;
  const createOrder = (billId: number) => JSON.parse(game.ask('GenGetOrderInfo', { billId }).payParam);
  const order = createOrder(10108);
  // A double tap must not lead to two payments.
  expect(createOrder(10108)).toEqual(order);
  Clock.move(2000);
  const other = createOrder(10108);
  const diamondOrder = createOrder(10009);
  expect(diamondOrder.orderId).not.toBe(other.orderId);
  const before = countOf(game.player, 1, 2);
  const pay = ({ orderId, price }: { orderId: number; price: number }): boolean =>
    confirmOrder(game.game, orderId, price);
  game.restart();
  // The second payment started before the first one was confirmed.
  expect([pay(order), pay(other), pay(order)]).toEqual([true, true, true]);
  expect(countOf(game.player, 1, 2)).toBe(before + 120 + 60);
  expect(game.pushes('on_PushBillPaySucc')).toHaveLength(2);
  // The double reward of the first purchase is used up.
  expect(isSuccess(game.ask('GenGetOrderInfo', { billId: 10108 }))).toBe(false);
  // The next purchase of the same product isn't a double tap.
  expect(pay(diamondOrder)).toBe(true);
  expect(createOrder(10009).orderId).not.toBe(diamondOrder.orderId);

  // The product was removed by an update.
  const { orderId, price } = createOrder(20001);
  db.run('UPDATE orders SET billId = 1 WHERE id = ?', orderId);
  expect(confirmOrder(game.game, orderId, price)).toBe(true);
  expect(game.pushes('on_PushRechargeReward').at(-1)).toMatchObject({ reward: diamonds(10 * price) });

  // Attempts without a payment can't fill the disk.
  for (let tries = 0; tries < 1010; tries++) {
    Clock.move(2000);
    createOrder(20001);
  }
  const counts = db.get('SELECT COUNT(*) AS count, COUNT(fulfilledAt) AS fulfilledCount FROM orders');
  expect(counts).toEqual({ count: 1004, fulfilledCount: 4 });
  expect(pay(createOrder(20001))).toBe(true);
  // Platforms must not see an ID twice, even if an older backup was restored.
  db.run('DELETE FROM orders WHERE id > ?', orderId);
  expect(createOrder(20001).orderId).toBeGreaterThan(orderId + 1010 * 2000);
  // The clock was ahead until now.
  Clock.move(-HOUR_MS);
  expect(createOrder(20001)).toEqual(createOrder(20001));
});

it('research requires the highest level of its prerequisites', () => {
  grantItems(
    rowsOf('basicItems')
      .map(({ id }) => item(id, 100_000))
      .join('#'),
  );
  const research = rowsOf('forgeSetting');
  const { id: techId } = research.find(({ preconditions }) => preconditions)!;
  const canStart = [1, 0].map((missingLevels) => {
    game.change(({ player }) => {
      for (const { id, stage } of research)
        if (id !== techId) player.set(ResearchLevels.byId(id), stage - missingLevels);
    });
    return isSuccess(game.ask('ForgeUpgradeTechnology', { techId }));
  });
  expect(canStart).toEqual([false, true]);
});

/** Returns how SQLite executes the queries of `work`. */
function explainQueries(work: () => void): string[] {
  const { db } = game.game.store;
  const spies = [vi.spyOn(db, 'all'), vi.spyOn(db, 'get')];
  work();
  const queries = new Set(spies.flatMap(({ mock }) => mock.calls.map(([sql]) => sql)));
  vi.restoreAllMocks();
  return [...queries].flatMap((sql) =>
    db.all<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`).map(({ detail }) => detail),
  );
}

it("the ranking list agrees with the player's own rank, and neither reads or sorts all players", () => {
  const request = { rankType: 1, isGlobalData: true, rankSeason: 0 };
  const bots = game.ask('GenGetRankList', request).rankData;
  const { uid, ask } = game.join('late');
  // This player of another zone has never been in the tower.
  const stranger = game.game.store.createPlayer('stranger', 2, 'stranger', 0);
  game.change(({ server }) => {
    // Players with the same score are ranked by ID.
    for (const id of [uid, stranger]) server.player(id)!.set(Level.lastWonLevel, bots[5].rankValue);
  });
  const steps = explainQueries(() => {
    for (const rankType of [1, 2, 3])
      for (const isGlobalData of [false, true]) {
        const { rankData } = ask('GenGetRankList', { ...request, rankType, isGlobalData });
        const index = rankData.findIndex(({ userInfo }) => userInfo.userUID === uid);
        expect(ask('GenGetUserCurRankInfo', { ...request, rankType }).myRank).toBe(index + 1);
        expect(rankData.some(({ userInfo }) => userInfo.userUID === stranger)).toBe(
          isGlobalData && rankType === 1,
        );
      }
  });
  expect(steps.filter((step) => /SCAN players|TEMP B-TREE/.test(step))).toEqual([]);
});

it('bots make progress, whether anyone sees them or not', () => {
  const ranks = (): { userInfo: UserInfoData; rankValue: number }[] =>
    game.ask('GenGetRankList', { rankType: 2, isGlobalData: false, rankSeason: 0 }).rankData;
  const before = new Map(ranks().map(({ userInfo, rankValue }) => [userInfo.userUID, rankValue]));
  Clock.move(60 * DAY_MS);
  const weaker = ranks().filter(
    ({ userInfo: { userUID }, rankValue }) => userUID !== game.uid && rankValue < 2 * before.get(userUID)!,
  );
  expect([before.size, weaker]).toEqual([25, []]);
  // The clock was ahead.
  Clock.move(-90 * DAY_MS);
  expect(ranks()[0].rankValue).toBeLessThan(1.5 * [...before.values()][0]);
});

it('friends find each other, and send stamina once a day', () => {
  const other = game.join('rabbit');
  const { uid } = game;
  other.ask('GenGetUserInfo');
  const [found] = game.ask('FriendSearch', { searchInfoStr: 'RABBIT' }).friendList;
  expect(found.userUID).toBe(other.uid);
  expect(isSuccess(game.ask('FriendOperate', { userId: other.uid, opType: 1 }))).toBe(true);
  expect(game.ask('GetFriendList').friendList).toEqual([]);
  expect(isSuccess(other.ask('HandleFriendApply', { batchFlag: 1, opFlag: 1, userId: -1 }))).toBe(true);
  expect(game.ask('GetFriendList').friendList).toMatchObject([
    { userId: other.uid, relationType: 1, giftFlag: 0 },
  ]);

  const gift = { batchFlag: 0, userId: other.uid };
  const days = [1, 2].map(() => {
    const sent = [1, 2].map(() => isSuccess(game.ask('HandleFriendGift', { ...gift, opFlag: 0 })));
    const taken = [1, 2].map(
      () => other.ask('HandleFriendGift', { batchFlag: 0, opFlag: 1, userId: uid }).rewards,
    );
    Clock.move(DAY_MS);
    return [...sent, ...taken];
  });
  expect(days).toEqual(Array(2).fill([true, false, stamina(2), undefined]));

  expect(isSuccess(other.ask('FriendOperate', { userId: uid, opType: 2 }))).toBe(true);
  expect(game.ask('GetFriendList').friendList).toEqual([]);
  // A blocked player isn't told so, and can't send anything.
  expect(isSuccess(game.ask('FriendOperate', { userId: other.uid, opType: 1 }))).toBe(true);
  expect(other.ask('GetFriendList').friendList).toMatchObject([{ userId: uid, relationType: 2 }]);
});

it('accepts friend requests until the list is full, and deletes the oldest ones', () => {
  const { friendsMax } = FriendData.basicCfg;
  const others = Array.from({ length: friendsMax + 2 }, (_, i) => game.join(`guest ${i}`));
  for (const { ask } of others) ask('FriendOperate', { userId: game.uid, opType: 1 });
  const getRelationTypes = (): number[] =>
    game.ask('GetFriendList').friendList.map(({ relationType }: { relationType: number }) => relationType);
  expect(getRelationTypes()).toEqual(Array(50).fill(0));
  const [late, full] = [0, 1].map((i) => others[i].ask);
  for (const ask of [late, full]) ask('FriendOperate', { userId: game.uid, opType: 1 });
  game.change(({ server }) => {
    const relationships = Array.from({ length: friendsMax }, (_, i) => [1000 + i, { type: 1, since: 0 }]);
    server.store.saveSharedValue('friends', others[5].uid, Object.fromEntries(relationships));
  });
  expect(isSuccess(game.ask('HandleFriendApply', { batchFlag: 1, opFlag: 1, userId: 0 }))).toBe(true);
  expect(getRelationTypes().sort()).toEqual([0, ...Array(49).fill(1)]);
  expect(game.ask('HandleFriendApply', { batchFlag: 1, opFlag: 1, userId: 0 }).result).toBe(-560001);
  const [{ ask }] = others;
  for (let i = 0; i <= 200; i++) ask('FriendOperate', { userId: game.join(`bore ${i}`).uid, opType: 2 });
  expect(ask('GetFriendList').friendList.filter(({ relationType }) => relationType === 2)).toHaveLength(200);
});

it('suggests active players as friends, then bots of the zone', () => {
  // Publishing platforms choose the account names.
  const [activePlayer, inactivePlayer] = ['bot-7', 'gone'].map((name) => game.join(name).uid);
  game.game.store.updateLastSeen(activePlayer, Clock.now() - 13 * DAY_MS);
  game.game.store.updateLastSeen(inactivePlayer, Clock.now() - 15 * DAY_MS);
  const found: number[] = game
    .ask('FriendGetRecommendList')
    .friendList.map(({ userUID }: UserInfoData) => userUID);
  expect([found[0], found.length, found.includes(inactivePlayer)]).toEqual([activePlayer, 10, false]);
  // Of many active players, only the last ones are suggested.
  for (let i = 0; i < 200; i++)
    game.game.store.createPlayer(`active ${i}`, 1, `active ${i}`, Clock.now() - i * HOUR_MS);
  const names = game.ask('FriendGetRecommendList').friendList.map(({ nickName }) => nickName);
  expect(names.filter((name) => !/^active \d\d?$/.test(name!))).toEqual([]);
  const steps = explainQueries(() => game.ask('FriendGetRecommendList'));
  // A search by zone alone would read all its players.
  expect(steps.filter((step) => /SCAN players|\(zone=\?\)/.test(step))).toEqual([]);
});

it('the chat accepts messages that a bad connection has delayed, but no floods', () => {
  const players = Array.from({ length: 11 }, (_, i) => game.join(`player ${i}`));
  for (const { uid } of players)
    game.game.runForPlayer(uid, 'test', ({ player }) => player.set(Level.lastWonLevel, 20));
  const message = { channelType: ChatChannel.WORLD, msg: 'hello', chatType: 0, chatExt: '' };
  const sendAll = (): number =>
    players.filter(({ ask }) => ask('GenChatSendPublic', message).result === 0).length;
  expect(Array.from({ length: 6 }, sendAll)).toEqual([11, 11, 11, 11, 11, 0]);
  Clock.move(MINUTE_MS);
  // One message every 10 s. The first three arrive together, after 25 s.
  const delays = [0, 0, 0, 5, 10, 10, 10, 10];
  const sendLate = (seconds: number): number => {
    Clock.move(seconds * 1000);
    return sendAll();
  };
  expect(delays.map(sendLate)).toEqual(delays.map(() => 11));
});

it("strangers can only send one friend request, and private chats don't affect each other", () => {
  const [blocked, stranger, friend, busy] = ['blocked', 'stranger', 'friend', 'busy'].map((name) =>
    game.join(name),
  );
  const say = (from: typeof friend, msg: string): void => {
    Clock.move(4000);
    from.ask('GenChatSendPrivate', { friendUID: game.uid, msg, chatType: 0, chatExt: '' });
  };
  const getMessages = (who: Pick<typeof friend, 'ask'>): string[] =>
    who.ask('GenChatGetPrivateOfflineMsg').msgList.map(({ msg }: { msg: string }) => msg);
  game.ask('FriendOperate', { userId: blocked.uid, opType: 2 });
  for (const opType of [2, 3, 1]) blocked.ask('FriendOperate', { userId: game.uid, opType });
  expect(game.ask('GetFriendList').friendList).toMatchObject([{ userId: blocked.uid, relationType: 2 }]);
  say(blocked, 'let me in');
  const pushCount = game.pushes('on_PushFriendInfo').length;
  // Cancelled and sent again.
  for (const opType of [1, 1, 2, 1, 3, 1]) stranger.ask('FriendOperate', { userId: game.uid, opType });
  expect(game.pushes('on_PushFriendInfo')).toHaveLength(pushCount + 1);
  say(stranger, 'buy my gold');
  expect(getMessages(game)).toEqual([]);
  stranger.ask('FriendOperate', { userId: game.uid, opType: 2 });
  expect(isSuccess(game.ask('HandleFriendApply', { batchFlag: 0, opFlag: 1, userId: stranger.uid }))).toBe(
    true,
  );
  expect(game.ask('GetFriendList').friendList).toHaveLength(1);

  for (const { ask } of [friend, busy]) ask('FriendOperate', { userId: game.uid, opType: 1 });
  game.ask('HandleFriendApply', { batchFlag: 1, opFlag: 1, userId: -1 });
  say(friend, 'hello');
  for (let i = 0; i <= 50; i++) say(busy, `line ${i}`);
  expect(getMessages(game)).toEqual(['hello', ...Array.from({ length: 50 }, (_, i) => `line ${i + 1}`)]);
});

it('a chat ban applies at once, and the client learns of it at the next login', () => {
  const { db } = game.game.store;
  const canChat = (): [isAccepted: boolean, info: object] => {
    Clock.move(MINUTE_MS);
    const request = { channelType: 1, msg: 'hello', chatType: 0, chatExt: '' };
    return [
      isSuccess(game.ask('GenChatSendPublic', request)),
      game.ask('GenGetUserInfo').userInfo.getUserAuthInfo(),
    ];
  };
  expect(canChat()).toEqual([true, {}]);
  db.exec(`INSERT INTO shared VALUES ('chatBans', ${game.uid}, 'spam')`);
  expect(canChat()).toEqual([false, { userChatForbidden: 1 }]);
  db.exec("DELETE FROM shared WHERE collection = 'chatBans'");
  expect(canChat()).toEqual([true, {}]);
});

it('gift codes of operators work once, unless their reward is mistyped', () => {
  const redeem = (code: string, reward: string): boolean[] => {
    game.game.store.db.run("INSERT OR REPLACE INTO shared VALUES ('giftCodes', 'Spring', ?)", reward);
    return [1, 2].map(() => isSuccess(game.ask('GenUserUseExchangeCode', { code })));
  };
  // The letter O, a comma, an unknown item, and an unknown type.
  for (const reward of ['1:2:1OO', '1:2:100,2:3:1', '1:2:100#2:9999:1', '99:1:1', ''])
    expect(redeem('spring', reward), reward).toEqual([false, false]);
  const diamondCount = countOf(game.player, 1, 2);
  expect(redeem(' sprinG ', '1:2:100#2:3:1')).toEqual([true, false]);
  expect(countOf(game.player, 1, 2)).toBe(diamondCount + 100);

  const guesser = game.join('guesser');
  const guess = (code: string): number => guesser.ask('GenUserUseExchangeCode', { code }).result;
  for (let guesses = 0; guesses < 20; guesses++) guess(`${guesses}`);
  // The client says that a limit is reached.
  expect(guess('spring')).toBe(-10010007);
  Clock.move(HOUR_MS);
  expect(guess('spring')).toBe(0);
});

it('a new day also starts for players who send no requests', async () => {
  const scheduler = startScheduler(game.game);
  Clock.move(DateUtil.getLocalDayStartTime(Clock.now()) + DAY_MS - Clock.now());
  const logins = (): number =>
    game.pushes('on_PushUserGenDataChange').filter(({ dataType, dataId }) => dataType === 14 && dataId === 1)
      .length;
  const before = logins();
  await expect.poll(logins).toBe(before + 1);
  clearInterval(scheduler);
});
