import { afterAll, beforeAll, expect, it } from 'vitest';
import { ByteReader, ByteWriter } from '../../src/base/bytes';
import { Chest, Item } from '../../src/data/items';
import { Chests, Level } from '../../src/data/storedValues';
import { setQuiet } from '../log';
import { protocol } from '../net/requestHandler';
import { grant } from '../rules/common/materials';
import { createTestGame, getLastLevel, type TestGame } from '../testing/game';

const HUGE = 2_147_483_647;
type Name = Parameters<TestGame['ask']>[0];

let game: TestGame;
beforeAll(() => {
  setQuiet(true);
  game = createTestGame();
  // A rich player with all features.
  game.change((context) => {
    context.player.set(Level.lastWonLevel, getLastLevel());
    grant(context, `1:1:1000000#1:2:1000000#10:12:1#11:11:5#11:13:1#2:${Item.pickaxe}:5#2:${Item.cake}:10`);
    context.player.set(Chests.byId(Chest.wood), 5);
  });
  for (const [name, request] of [
    ['UserSign', {}],
    ['GenGetMailReward', { mailIds: [1] }],
    ['TakeDailyShareReward', {}],
    ['DailyTaskComplete', { taskId: 1 }],
    ['GenUserUseExchangeCode', { code: 'CARROT' }],
    ['RefreshMercenaryInfo', {}],
    ['ForgeUpgradeTechnology', { techId: 101 }],
    ['BuyCommonPackage', { packageId: 101 }],
  ] as [Name, object][])
    game.ask(name, request);
});
afterAll(() => {
  game.close();
  setQuiet(false);
});

const getState = (): string => {
  const { player, game: server } = game;
  return JSON.stringify([
    player.serializeValues(),
    player.state,
    player.nickname,
    server.store.db.all('SELECT * FROM shared'),
  ]);
};

const invalidRequests: [name: Name, request: object][] = [
  // Invalid counts
  ...[0, -1, HUGE, -HUGE].map((buyNum): [Name, object] => ['ShopBuy', { shopItemId: 201, buyNum }]),
  ['HandleFriendGift', { batchFlag: 0, opFlag: 0, userId: 1.5 }],
  ['RelationGetUserInfo', { uid: Number.NaN }],
  ['RelationGetUserInfo', { uid: 0.5 }],
  ['FriendOperate', { userId: 1e300, opType: 1 }],
  ['BartenderExpUp', { bartenderId: 2, cost: `2:${Item.cake}:-5` }],
  ['BartenderExpUp', { bartenderId: 2, cost: `2:${Item.cake}:NaN` }],
  ['BartenderExpUp', { bartenderId: 2, cost: `2:${Item.cake}:10:a#2:${Item.cake}:10:b` }],
  ['Lottery', { lotteryType: 1, count: -10, adFlag: 0 }],
  ['Lottery', { lotteryType: 1, count: HUGE, adFlag: 0 }],
  ['GenGetMailReward', { mailIds: Array(1000).fill(1) }],
  // Items that don't exist, or belong to another player
  ['ShopBuy', { shopItemId: HUGE, buyNum: 1 }],
  ['HeroUpStar', { heroId: 406, autoFlag: 0 }],
  ['CampUpgrade', { campId: 7, oneKeyFlag: 1 }],
  ['CampUpgrade', { campId: -1, oneKeyFlag: 0 }],
  ['CampTypeChange', { campId: 6, campType: 604 }],
  ['FormationUpdate', { formationId: 3, formationName: '', heroIdList: [101], skillIdList: [] }],
  ['FormationUpdate', { formationId: 0, formationName: '', heroIdList: [101, 101], skillIdList: [] }],
  [
    'FormationUpdate',
    { formationId: 0, formationName: '七个字的队伍名', heroIdList: [101], skillIdList: [] },
  ],
  ['FormationUpdate', { formationId: 0, formationName: '', heroIdList: [406], skillIdList: [] }],
  ['FormationUpdate', { formationId: 0, formationName: '', heroIdList: [101], skillIdList: [9001] }],
  ['SetHeadPortrait', { headPortrait: 1406 }],
  ['SetFashion', { fashionId: 3 }],
  ['GemEquip', { gemId: 99, opFlag: 2, exchangeGemId: 0 }],
  ['EquipmentDecompose', { equipmentList: [1] }],
  ['AdventureSendHero', { opType: 1, heroId: 406, adventureId: 1, adventurePos: 1 }],
  ['HireMercenary', { rewardId: 0 }],
  ['MineBlock', { type: 1, depth: 5, index: 0 }],
  ['MineBlock', { type: 1, depth: -1, index: -1 }],
  ['ClientAddTaskProgress', { taskId: 13 }],
  ['GenGetOrderInfo', { billId: 1 }],
  ['GenBuyByVoucher', { billId: 10008 }],
  ['ChooseChapterRewardIndex', { packageId: 1, rewardIndex: 0 }],
  ['GenCopyUserGenData', { srcUserId: 77, destUserId: 1 }],
  // Rewards that were already claimed, or aren't unlocked
  ['UserSign', {}],
  ['TakeSignAddUpReward', { rewardId: 1 }],
  ['GenGetMailReward', { mailIds: [1] }],
  ['TakeDailyShareReward', {}],
  ['DailyTaskComplete', { taskId: 1 }],
  ['AchievementComplete', { taskId: 113 }],
  ['GenUserUseExchangeCode', { code: 'carrot' }],
  ['RefreshMercenaryInfo', {}],
  ['ForgeUpgradeTechnology', { techId: 101 }],
  ['BuyCommonPackage', { packageId: 101 }],
  ['BuyCommonPackage', { packageId: 103 }],
  ['MedalLevelUp', {}],
  ['MedalTakeDailyReward', { medalLevel: 0 }],
  ['TakeMonthCardDailyReward', { monthCardType: 2 }],
  ['PassportReset', { passportId: 1 }],
  ['FirstPayTakeReward', {}],
  ['IllustratedHandbookTakeTotalStarReward', {}],
];

it.each(invalidRequests)('%s %j is rejected and changes nothing', (name, request) => {
  const before = getState();
  expect(game.ask(name, request).result).toBeLessThan(0);
  expect(getState()).toBe(before);
});

it('opens only a positive integer number of chests that the player owns', () => {
  const openChests = (count: number): number => {
    const body = new ByteWriter().writeInt(1).writeInt(count).toBytes();
    return new ByteReader(game.send({ channel: 0, key: 0, id: '3_4', body }).at(-1)!.body).readInt();
  };
  const before = getState();
  expect([0, -1, 6, HUGE].map(openChests).every((result) => result < 0)).toBe(true);
  expect(getState()).toBe(before);
  expect(openChests(5)).toBe(0);
});

it('a retried request gets the same reply, but is executed once', () => {
  const { id, channel } = protocol.ShopBuy;
  const body = new ByteWriter().writeInt(201).writeInt(2).toBytes();
  const buy = (): Uint8Array => game.send({ channel, key: 4711, id, body }).at(-1)!.body;
  const reply = buy();
  const before = getState();
  expect(buy()).toEqual(reply);
  expect(getState()).toBe(before);
});
