// Test player who has reached the highest levels and all daily limits, so that tests notice conditions that are off by
// one.

import type { TransactionContext } from '../../../server/net/requestContext';
import { CLAIMED_FLAG, sendMail } from '../../../server/rules/common/mail';
import { getPurchaseLimit } from '../../../server/rules/common/purchases';
import { DAY_MS } from '../../../src/base/dateUtil';
import { careers, HOUSE } from '../../../src/data/careers';
import { CastleData } from '../../../src/data/castleData';
import { EquipData } from '../../../src/data/equipData';
import {
  BartenderData,
  BuyStaminaData,
  FriendData,
  FurnaceData,
  HandbookData,
  LotteryData,
  MedalData,
  MineCaveData,
  TaskData,
} from '../../../src/data/featureData';
import { ChapterData } from '../../../src/data/levelData';
import { FirstPayData, GemGobletData, ShopData } from '../../../src/data/shopData';
import {
  CARDS_PER_LIST,
  Camps,
  CardCollection,
  ClaimedTasks,
  EquipmentSlots,
  FirstPay,
  FriendGifts,
  Guests,
  Handbook,
  Heroes,
  Items,
  Level,
  LevelGifts,
  LotteryPools,
  Mails,
  Medal,
  Mine,
  Outposts,
  PaidCards,
  PiggyBank,
  PurchaseCounts,
  Research,
  ResearchLevels,
  Shops,
  SignIn,
  Stamina,
  Tactics,
} from '../../../src/data/storedValues';
import { rowsOf, settingsOf, splitNumbers } from '../../../src/data/tables';
import { heroNumberOf, setUpCollector } from './collector';

/** Highest number of stars of all qualities. */
const MAX_STARS = 16;

export function setUpVeteran(context: TransactionContext): void {
  setUpCollector(context);
  reachHighestLevels(context);
  reachDailyLimits(context);
  buyItems(context);
  receiveMails(context);
}

function reachHighestLevels({ player, now }: TransactionContext): void {
  for (const { id } of rowsOf('basicItems')) player.set(Items.byId(id), 0);
  // Every other hero has all stars. The rest are at the highest level of their stars.
  for (const id of player.ids(Heroes))
    if (heroNumberOf(id) % 2 === 0)
      player.set(Heroes.byId(id), { ...player.get(Heroes.byId(id))!, heroStar: MAX_STARS });
  for (const campId of [...careers, HOUSE])
    player.set(Camps.byId(campId), {
      ...player.get(Camps.byId(campId)),
      campLevel: CastleData.castleBuildingsCfg(campId)!.campLvMax,
    });
  for (const slot of player.ids(EquipmentSlots)) {
    let equipmentLevel = 1;
    while (EquipData.getStrengthenCfg(slot, equipmentLevel + 1)) equipmentLevel++;
    player.set(EquipmentSlots.byId(slot), { ...player.get(EquipmentSlots.byId(slot)), equipmentLevel });
  }
  for (const { id, stage } of rowsOf('forgeSetting')) player.set(ResearchLevels.byId(id), stage);
  for (const id of player.ids(Outposts))
    player.set(Outposts.byId(id), {
      ...player.get(Outposts.byId(id))!,
      lastTakeRewardTime: now - 9 * DAY_MS,
    });
  for (const { id, maxLevel } of BartenderData.showChessattendantCfg)
    player.set(Guests.byId(id), { level: maxLevel, exp: 0 });
  for (const { fightSkillId: id, cd } of rowsOf('advancedLevelSetting')) {
    // `cd` lists the cooldown of each level.
    const maxLevel = splitNumbers(cd).length;
    player.set(Tactics.byId(id), { ...player.get(Tactics.byId(id)), level: maxLevel });
  }
  player.set(Medal.level, MedalData.medalBasicCfgs.length);
  player.set(Handbook.score, HandbookData.maxRewardCfg!.name);
  player.set(PiggyBank.diamondCount, GemGobletData.basicCfg.limitNum);

  const cards = rowsOf('rogueOptionSetting').map(({ id }) => id);
  for (let i = 0; i * CARDS_PER_LIST < cards.length; i++) {
    const cardList = cards.slice(i * CARDS_PER_LIST, (i + 1) * CARDS_PER_LIST);
    player.set(CardCollection.picked(i), cardList);
    player.set(CardCollection.rewarded(i), cardList);
  }
}

function reachDailyLimits({ player, now }: TransactionContext): void {
  player.set(SignIn.lastTime, now);
  player.set(Research.watchedAdCount, FurnaceData.basicConfig.freeAdTimes);
  player.set(Level.sweeps, settingsOf('initializeSetting').wipeoutLimit);
  player.set(Level.adDoubledRewardCount, ChapterData.barrierConstantCfg.doubleRewardTimes);
  player.set(Stamina.adPurchases, Number(BuyStaminaData.basicCfg.advertisementToplimit));
  player.set(Stamina.paidPurchases, Number(BuyStaminaData.basicCfg.purchaseToplimit));
  player.set(FriendGifts.given, FriendData.basicCfg.giveMax);
  player.set(FriendGifts.received, FriendData.basicCfg.receiveTimes);
  player.set(Mine.watchedAdCounts, splitNumbers(MineCaveData.constantConfig[0].advertisementMax));
  for (const { id, adv, limitTimes } of LotteryData.lotteryCfgs)
    player.set(LotteryPools.byId(id), {
      ...player.get(LotteryPools.byId(id)),
      drawCount: limitTimes,
      freeDrawCount: adv,
    });
  player.set(
    ClaimedTasks.daily,
    TaskData.dailyTaskCfgs.map(({ id }) => id),
  );
  for (const id of player.ids(PaidCards))
    player.set(PaidCards.byId(id), { endTime: now, lastTakeRewardTime: now });
}

function buyItems({ player, now }: TransactionContext): void {
  for (const shopId of player.ids(Shops)) {
    const shop = player.get(Shops.byId(shopId));
    // Every other item is sold out. The rest has been bought once, because the first one may be free.
    const purchases = shop.shopItemList.map((shopItemId, i) => {
      const { buyLimit } = ShopData.getShopItemConfigById(shopItemId)!;
      return [shopItemId, { shopItemId, buyNum: i % 2 === 0 ? 1 : Math.max(1, buyLimit), buyTime: now }];
    });
    player.set(Shops.byId(shopId), { ...shop, shopItemBuyInfoMap: Object.fromEntries(purchases) });
  }
  for (const row of rowsOf('shopProductSetting')) {
    const { counterId, limit } = getPurchaseLimit(player, row, now);
    if (Number.isFinite(limit)) player.set(PurchaseCounts.byId(counterId), limit);
  }
  player.set(FirstPay.claimedDays, FirstPayData.firstPayBasicCfg.length);
  player.set(LevelGifts.byId(1), { ...player.get(LevelGifts.byId(1))!, buyFlag: 1 });
}

/** Replaces all mails by one with a video, a claimed one, and one without a reward. */
function receiveMails({ player, now }: TransactionContext): void {
  for (const id of player.ids(Mails)) player.set(Mails.byId(id), null);
  for (const [title, reward] of [
    ['视频', '2:3:8'],
    ['已领', '2:3:9'],
    ['通知', ''],
  ])
    sendMail(player, now, { title, text: title, reward });
  const [adMailId, claimedMailId] = player.ids(Mails);
  player.set(Mails.byId(adMailId), { ...player.get(Mails.byId(adMailId))!, ad: 1 });
  player.set(Mails.byId(claimedMailId), { ...player.get(Mails.byId(claimedMailId))!, sts: CLAIMED_FLAG });
}
