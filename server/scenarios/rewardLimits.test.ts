// Limited rewards are granted once, however often and quickly they are requested.

import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { DAY_MS, DateUtil } from '../../src/base/dateUtil';
import { PLAYER_CAMP } from '../../src/battle/define/camps';
import {
  BuyStaminaData,
  FriendData,
  FurnaceData,
  LotteryData,
  MedalData,
  MineCaveData,
  ModuleOpenData,
  WeeklyTargetData,
} from '../../src/data/featureData';
import { diamonds, Item, item, stamina } from '../../src/data/items';
import { ChapterData } from '../../src/data/levelData';
import { PackKind, PlatformPack, ProductKind, WeeklyTargetKind } from '../../src/data/products';
import type { TableName, WeeklyTargetRewardRow } from '../../src/data/rows';
import {
  CardCollection,
  FirstPay,
  Handbook,
  Level,
  LevelGifts,
  Mails,
  Medal,
  PaidCards,
  PiggyBank,
  PopupOffers,
  Purchases,
  Research,
  SignIn,
  TaskProgress,
  WeeklyTarget,
} from '../../src/data/storedValues';
import { DataService, rowsOf, settingsOf, splitNumbers } from '../../src/data/tables';
import { type Message, TypeCode } from '../../src/protocol/fieldTypes';
import type { UserInfoData } from '../../src/protocol/records/userInfoData';
import { Clock } from '../clock';
import { setQuiet } from '../log';
import { protocol, ResultCode as Rejected } from '../net/requestHandler';
import { requestHandlers } from '../rules';
import { sendMail } from '../rules/common/mail';
import { countOf, grant } from '../rules/common/materials';
import { OfferTrigger, offerPack } from '../rules/common/offers';
import { fulfilPurchase, getPurchaseLimit, isOffered } from '../rules/common/purchases';
import { GIFT_CODES } from '../rules/giftCodes';
import { confirmOrder } from '../rules/payments';
import { addOrePoints } from '../rules/weekly';
import { createTestGame, getLastLevel, type TestGame } from '../testing/game';

type Name = Parameters<TestGame['ask']>[0];
const FAR_FUTURE = 4e12;
const PLENTY = 1e6;
const MEDAL = 3;
const COUNTERS = 300;

let game: TestGame;
beforeAll(() => {
  setQuiet(true);
  game = createTestGame();
  // Give the player all progress, so that everything can be claimed.
  game.change((context) => {
    const { player } = context;
    grant(context, `${diamonds(PLENTY)}#${stamina(PLENTY)}`);
    const levels = rowsOf('chapterSetting').length;
    player.set(Level.lastWonLevel, levels);
    player.set(Level.stars, Array(levels).fill(3));
    for (let id = 1; id < COUNTERS; id++) player.set(TaskProgress.byId(id), PLENTY);
    player.set(Medal.level, MEDAL);
    player.set(Handbook.score, PLENTY);
    player.set(SignIn.totalDays, 100);
    player.set(CardCollection.picked(0), [Number(rowsOf('scriptSetting')[0].rogueSkillId)]);
    player.set(PaidCards.byId(2), { endTime: FAR_FUTURE, lastTakeRewardTime: 0 });
    player.set(PiggyBank.diamondCount, PLENTY);
    player.set(FirstPay.payTime, 1);
    for (const packageId of Object.values(OfferTrigger)) offerPack(context, packageId);
    sendMail(player, context.now, { title: 'for a video', text: '', reward: diamonds(1) });
    rowsOf('shopProductSetting')
      .filter(({ functionID1 }) => functionID1 === ProductKind.levelGift)
      .forEach(({ functionID2 }, i) => {
        const gift = { packageId: functionID2, buyFlag: 0, endTime: FAR_FUTURE, rewardIndex: 0 };
        player.set(LevelGifts.byId(i + 1), gift);
      });
  });
  while (friends.length <= FriendData.basicCfg.giveMax) {
    const strangers = game
      .ask('FriendGetRecommendList')
      .friendList.map(({ userUID }: UserInfoData) => userUID);
    for (const userId of strangers) isSuccess('FriendOperate', { userId, opType: 1 });
    friends.push(...strangers);
  }
});
afterAll(() => {
  game.close();
  setQuiet(false);
});
const testedRequests = new Set<string>();
function isSuccess(name: Name, request: object): boolean {
  testedRequests.add(name);
  return game.ask(name, request).result === 0;
}
const idsOf = (table: TableName): number[] =>
  (rowsOf(table) as readonly { id: number }[]).map(({ id }) => Number(id));

const rewards: [name: Name, requests: () => object[]][] = [
  [
    'MedalTakeDailyReward',
    () =>
      idsOf('medalBasicSetting')
        .slice(0, MEDAL)
        .map((medalLevel) => ({ medalLevel })),
  ],
  ['MainLevelTakeStarReward', () => [{ starRewardId: idsOf('dungeonStarRewardSetting') }]],
  ['MainLevelTakeChapterReward', () => [{ chapterId: [1, 1, 2] }]],
  ['UserSign', () => [{}]],
  ['TakeSignAddUpReward', () => idsOf('addSignUpSetting').map((rewardId) => ({ rewardId }))],
  ['TakeAccumulateRechargeReward', () => idsOf('addRechargeSetting').map((rewardId) => ({ rewardId }))],
  ['SecretScriptRogueEventReward', () => [{ rogueEventId: Number(rowsOf('scriptSetting')[0].rogueSkillId) }]],
  ['TakeMonthCardDailyReward', () => [{ monthCardType: 2 }]],
  ['PassportTakeReward', () => [{ passportId: 1 }]],
  ['TakeDailyShareReward', () => [{}]],
  ['FirstPayTakeReward', () => idsOf('firstRechargeSetting').map(() => ({}))],
  ['IllustratedHandbookTakeTotalStarReward', () => idsOf('handbookRewardSetting').map(() => ({}))],
  ['GenGetMailReward', () => [{ mailIds: [1, 1] }]],
  ['GenGetAdMailReward', () => [{ mailId: 2 }]],
  ['GenUserUseExchangeCode', () => Object.keys(GIFT_CODES).map((code) => ({ code }))],
];
it.each(rewards)('%s grants each reward once', (name, requests) => {
  const all = requests();
  expect(all.filter((request) => isSuccess(name, request))).toEqual(all);
  expect(all.filter((request) => isSuccess(name, request))).toEqual([]);
});

/** Available from the start, or limited by something other than a level: a friend, a card, a battle or an outpost. */
const NO_FEATURE: Name[] = [
  'AdventureLevelUp',
  'AdventureTakeReward',
  'CheatOp',
  'EnergyBuyReward',
  'FirstPayTakeReward',
  'ForgeUpgradeSpeedUp',
  'GenBuyByVoucher',
  'GenGetAdMailReward',
  'GenGetMailReward',
  'GenGetOrderInfo',
  'GenUserUseExchangeCode',
  'HandleFriendGift',
  'HeroUpStar',
  'MainLevelFightStart',
  'MainLevelGetLastFightInfo',
  'MainLevelTakeAdReward',
  'MainLevelTakeChapterReward',
  'MainLevelTakeStarReward',
  'PassportReset',
  'PassportTakeReward',
  'SetNickname',
  'TakeAccumulateRechargeReward',
  'TakeMonthCardDailyReward',
  'TowerPickRogueEvent',
];
it('requests that change items check first whether their feature is unlocked', () => {
  const { uid, ask } = game.join('beginner');
  const card = Number(rowsOf('scriptSetting')[0].rogueSkillId);
  game.game.player(uid)!.set(CardCollection.picked(0), [card]);
  vi.spyOn(ModuleOpenData, 'getInfoById').mockReturnValue({ conditions: '3:9999' } as never);
  // Requests whose feature depends on their parameters.
  const parameters: { [K in Name]?: object } = {
    BuyCommonPackage: { packageId: 101 },
    CampTypeUnlock: { campType: idsOf('towerUnlockSetting')[0] },
    ForgeUpgradeTechnology: { techId: 101 },
    SecretScriptRogueEventReward: { rogueEventId: card },
  };
  const open = (Object.keys(requestHandlers) as Name[]).filter((name) => {
    const { transaction, request = [] } = protocol[name] as Message;
    const defaults = request.map(([field, { depth, code }]) => {
      if (depth) return [field, [1]];
      return [field, code === TypeCode.TEXT ? '' : 1];
    });
    return (
      transaction &&
      ask(name, parameters[name] ?? Object.fromEntries(defaults)).result !== Rejected.UNAVAILABLE
    );
  });
  vi.restoreAllMocks();
  expect(open.sort()).toEqual(NO_FEATURE);
});

type Task = { id: number; type: number; demand: number };
const tasks: [name: Name, rows: () => readonly Task[]][] = [
  ['DailyTaskComplete', () => rowsOf('dailyTaskSetting')],
  ['AchievementComplete', () => rowsOf('achiveTaskSetting')],
  ['SkillTaskComplete', () => rowsOf('fightSkillTaskSetting')],
  [
    'MedalTaskComplete',
    () =>
      splitNumbers(MedalData.id2medalConfigMap(MEDAL + 1)!.needTask).map(
        (id) => MedalData.id2medalTaskConfigMap(id)!,
      ),
  ],
];
it.each(tasks)('%s grants the reward when the task is completed, not before, and only once', (name, rows) => {
  const faults = rows().flatMap(({ id, type, demand }) => {
    const paid = [demand - 1, demand, demand].map((progress) => {
      game.change(({ player }) => player.set(TaskProgress.byId(type), progress));
      return isSuccess(name, { taskId: id });
    });
    return paid.join() === 'false,true,false' ? [] : `${id}: ${paid}`;
  });
  expect(faults).toEqual([]);
});

type DailyReward = [what: string, most: () => number, take: (index: number) => boolean];
const friends: number[] = [];
const handleGift = (userId: number, opFlag: number): boolean =>
  isSuccess('HandleFriendGift', { batchFlag: 0, opFlag, userId });
const dailyRewards: DailyReward[] = [
  ['shares', () => 1, () => isSuccess('TakeDailyShareReward', {})],
  ['the chest of a medal', () => 1, () => isSuccess('MedalTakeDailyReward', { medalLevel: MEDAL })],
  ['a task', () => 1, () => isSuccess('DailyTaskComplete', { taskId: 1 })],
  [
    'doubled rewards',
    () => ChapterData.barrierConstantCfg.doubleRewardTimes,
    () => {
      game.change(({ player }) => {
        player.state.battle = { id: 1, mode: 1, outcome: { rewards: diamonds(1), winCamp: PLAYER_CAMP } };
      });
      return isSuccess('MainLevelTakeAdReward', {});
    },
  ],
  ['gifts to friends', () => FriendData.basicCfg.giveMax, (i) => handleGift(friends[i], 0)],
  ['gifts from friends', () => FriendData.basicCfg.receiveTimes, (i) => handleGift(friends[i], 1)],
  ...[0, 1, 2].map(
    (adIndex): DailyReward => [
      `videos for tool ${adIndex} of the mine`,
      () => splitNumbers(MineCaveData.constantConfig[0].advertisementMax)[adIndex],
      () => isSuccess('MineTakeAdReward', { adIndex }),
    ],
  ),
  ...[1, 2].map(
    (lotteryType): DailyReward => [
      `videos for pool ${lotteryType}`,
      () => LotteryData.idlotteryConfig(lotteryType)!.adv,
      () => isSuccess('Lottery', { lotteryType, count: 1, adFlag: 1 }),
    ],
  ),
  [
    'videos for research',
    () => FurnaceData.basicConfig.freeAdTimes,
    () => {
      // A rewarded ad may finish the research.
      game.change(({ player }) => {
        player.set(Research.running(1), idsOf('forgeSetting')[0]);
        player.set(Research.finishTime(1), FAR_FUTURE);
      });
      return isSuccess('ForgeUpgradeSpeedUp', { opType: 0, technologyType: 1 });
    },
  ],
  [
    'stamina',
    () => BuyStaminaData.basicCfg.purchaseToplimit,
    () => isSuccess('EnergyBuyReward', { adFlag: 0 }),
  ],
  [
    'videos for stamina',
    () => BuyStaminaData.basicCfg.advertisementToplimit,
    () => isSuccess('EnergyBuyReward', { adFlag: 1 }),
  ],
  [
    'sweeps',
    () => settingsOf('initializeSetting').wipeoutLimit,
    () => {
      // The privilege card has no sweep limit.
      game.change(({ player }) => player.set(PaidCards.byId(2), { endTime: 0, lastTakeRewardTime: 0 }));
      return isSuccess('MainLevelSweep', {});
    },
  ],
];
it('free packs and products have the limits of their tables, and each order is paid once', () => {
  const wrongLimits: unknown[] = [];
  const check = (row: { id: number; buyLimit: string }, isForSale: boolean, buy: () => boolean): void => {
    const { limit } = getPurchaseLimit(game.player, row, Clock.now());
    const allowed = isForSale ? limit : 0;
    let count = 0;
    while (count <= allowed && buy()) count++;
    if (count !== allowed) wrongLimits.push({ id: row.id, count, allowed });
  };
  for (const row of rowsOf('conventionShopItemsSetting'))
    check(row, isOffered(game.player, row.id), () => isSuccess('BuyCommonPackage', { packageId: row.id }));
  for (const row of rowsOf('shopProductSetting')) {
    const { id: billId, buyLimit, functionID1, functionID2 } = row;
    if (buyLimit === '-1') continue;
    const isForSale = functionID1 !== ProductKind.pack || isOffered(game.player, functionID2);
    check(row, isForSale, () => {
      const { result, payParam } = game.ask('GenGetOrderInfo', { billId });
      if (result !== 0) return false;
      const { orderId, price } = JSON.parse(payParam);
      return [1, 2].every(() => confirmOrder(game.game, orderId, price));
    });
  }
  expect(wrongLimits).toEqual([]);
});

it('only players with an offer can buy it, until it expires', () => {
  const { uid, ask } = game.join('beaten');
  const { productID: billId } = rowsOf('pushGiftSetting').find(({ id }) => id === OfferTrigger.DEFEAT)!;
  const canOrder = (): boolean => ask('GenGetOrderInfo', { billId }).result === 0;
  const offerUntil = (packageEndTime: number): void =>
    game.game
      .player(uid)!
      .set(PopupOffers.byId(OfferTrigger.DEFEAT), { packageId: OfferTrigger.DEFEAT, packageEndTime });
  const seen = [canOrder()];
  for (const end of [FAR_FUTURE, Clock.now()]) {
    offerUntil(end);
    seen.push(canOrder());
  }
  expect(seen).toEqual([false, true, false]);
});

it('free packs require their feature, and those of the weekly target its week', () => {
  const { uid, ask } = game.join('weekly');
  const player = game.game.player(uid)!;
  const isTaken = (packageId: number): boolean => ask('BuyCommonPackage', { packageId }).result === 0;
  expect(idsOf('conventionShopItemsSetting').filter(isTaken)).toEqual([PlatformPack.desktopShortcut]);
  const kinds = { 401: PackKind.heroesWeek, 501: PackKind.mineWeek };
  const taken = () => Object.keys(kinds).map(Number).map(isTaken);
  player.set(Level.lastWonLevel, getLastLevel());
  expect(taken()).toEqual(Object.values(kinds).map((kind) => kind === player.get(WeeklyTarget.targetId)));
});

it('an order for a product that the player got in another way is converted to diamonds', () => {
  const buyer = game.join('buyer');
  const diamonds = (): number => countOf(game.game.player(buyer.uid)!, 1, 2);
  const { orderId, price } = JSON.parse(buyer.ask('GenGetOrderInfo', { billId: 10108 }).payParam);
  const row = rowsOf('shopProductSetting').find(({ id }) => id === 10108)!;
  const before = diamonds();
  game.game.runForPlayer(buyer.uid, 'voucher', (context) =>
    fulfilPurchase(context, row as never, { useProduct: true }),
  );
  expect(confirmOrder(game.game, orderId, price)).toBe(true);
  expect(diamonds()).toBe(before + 120 + 60);
  expect(game.game.player(buyer.uid)!.get(Purchases.byId(10108))).toBe(2);
});

it("a new step in the weekly target doesn't repeat rewards", () => {
  const countMails = (): number =>
    game.player.entries(Mails).filter(([, { t }]) => t === '每周目标奖励').length;
  const score = (pieces: number): void =>
    game.change((context) => {
      context.player.set(WeeklyTarget.targetId, WeeklyTargetKind.mine);
      addOrePoints(context, item(Item.sunIron, pieces));
    });
  const steps = rowsOf('circulateWeekRewardSetting') as WeeklyTargetRewardRow[];
  const { id: actId } = WeeklyTargetData.getBasicCfgByType(WeeklyTargetKind.mine)!;
  const activitySteps = steps.filter((row) => row.actId === actId);
  score(activitySteps[2].demand);
  const before = countMails();
  expect(before).toBe(3);
  steps.splice(steps.indexOf(activitySteps[1]), 0, {
    ...activitySteps[1],
    id: 999,
    demand: activitySteps[1].demand - 1,
  });
  DataService.instance.version++;
  score(1);
  expect(countMails()).toBe(before);
  score(activitySteps[3].demand - activitySteps[2].demand);
  expect(countMails()).toBe(before + 1);
  steps.splice(steps.indexOf(activitySteps[1]) - 1, 1);
  DataService.instance.version++;
});

it.each(dailyRewards)(
  '%s has the daily limit of the tables, and resets the next day',
  (_what, getLimit, claim) => {
    for (let day = 0; day < 2; day++) {
      // Start at midnight, so that the day can't end during the test.
      Clock.move(DateUtil.getLocalDayStartTime(Clock.now()) + DAY_MS - Clock.now());
      let count = 0;
      while (count <= getLimit() && claim(count)) count++;
      expect(count).toBe(getLimit());
    }
  },
);

/** Paid requests, rewards that can be earned repeatedly, and requests that never grant anything. */
const AS_OFTEN_AS_EARNED: Name[] = [
  'AdventureTakeReward',
  'EquipmentDecompose',
  'GemCombine',
  'HireMercenary',
  'MedalLevelUp',
  'MineBlock',
  'PveBattleEnd',
  'ShopBuy',
  'ShowMercenary',
];
it('this file covers every request with a reward, or gives a reason', () => {
  const untested = (Object.keys(requestHandlers) as Name[]).filter(
    (name) =>
      !testedRequests.has(name) &&
      !AS_OFTEN_AS_EARNED.includes(name) &&
      protocol[name].reply.some(([field]) => /^(rewards?|bonus)$/.test(field)),
  );
  expect(untested).toEqual([]);
});
