// The shop: goods for diamonds, packs, monthly cards and the pass. Product prices are in hundredths of a yuan.

import { DAY_MS } from '../../src/base/dateUtil';
import { OpenType } from '../../src/data/activityTime';
import { EconomyEffect } from '../../src/data/economyEffects';
import { FeatureId } from '../../src/data/features';
import {
  Chest,
  chest,
  concatRewards,
  diamonds,
  gold,
  heroCard,
  Item,
  item,
  stamina,
  trainingBooks,
} from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import { PackKind, PaidCardType, PlatformPack, ProductKind } from '../../src/data/products';
import type {
  ActivityOpenTimeRow,
  DiamondPriceRow,
  DiamondProductRow,
  FirstPayRewardRow,
  FreePackRow,
  LevelGiftRow,
  PackRow,
  PaidCardRow,
  PaidCardSettingsRow,
  PassRewardRow,
  PassRow,
  PassTrackRow,
  PiggyBankRow,
  PopupOfferRow,
  ShopItemRow,
  ShopProductRow,
  ShopRow,
  TotalPaymentRewardRow,
  TotalPaymentTaskRow,
} from '../../src/data/rows';
import { RepeatPeriod } from '../../src/data/shopData';
import { MONTHLY_COUNTER_OFFSET, TaskType } from '../../src/data/taskTypes';
import { LEVELS_IN_CHAPTER } from '../world/chapters';
import { sortByAmount } from './tasks';

// Special values in lists of prices, and of `buyType`.
const FREE_PRICE = '-1';
const AD_PRICE = '-2';

const DAILY_SHOP = 1;
const RESOURCE_SHOP = 2;
export const shopBasicSetting: ShopRow[] = [
  { ID: DAILY_SHOP, type: 1 },
  { ID: RESOURCE_SHOP, type: 2 },
];

interface ShopItem {
  id: number;
  /** Goods that the player receives. */
  reward: string;
  /**
   * Prices of the first purchase, the second one, and so on. The last one repeats. Only one of them may cost
   * something, because the shop shows a single price.
   */
  price: string[];
  /** Maximum number of purchases in each `repeatPeriod`, or -1. */
  limit: number;
  /** By default, a day. */
  repeatPeriod?: number;
  /** Displayed discount, in tenths of the normal price: 7 means 70 %. */
  discount?: number;
  /** Minutes until the goods are available again. */
  restockMinutes?: number;
  /** Feature that uses the goods. They are on sale once it is unlocked. The lobby is always unlocked. */
  requiredFeature: keyof typeof FeatureId;
}
/** Buildings whose upgrades require training books or blueprints. */
const CAMPS = ['SwordCamp', 'PikeCamp', 'ArcherCamp', 'CavalryCamp', 'SorcererCamp', 'CastleHouse'] as const;
const shopItems: Record<number, ShopItem[]> = {
  [DAILY_SHOP]: [
    {
      id: 101,
      reward: diamonds(20),
      price: [FREE_PRICE, AD_PRICE],
      limit: 2,
      restockMinutes: 60,
      requiredFeature: 'Lobby',
    },
    { id: 102, reward: gold(3000), price: [AD_PRICE, diamonds(20)], limit: 4, requiredFeature: 'Lobby' },
    {
      id: 103,
      reward: item(Item.recruitTicket),
      price: [diamonds(80)],
      limit: 3,
      discount: 7,
      requiredFeature: 'Lobby',
    },
    {
      id: 104,
      reward: item(Item.towerTicket),
      price: [diamonds(50)],
      limit: 2,
      requiredFeature: 'ChallengeAbyss',
    },
    {
      id: 105,
      reward: chest(Chest.training),
      price: [diamonds(20)],
      limit: 5,
      requiredFeature: 'CavalryCamp',
    },
    { id: 106, reward: chest(Chest.equip), price: [diamonds(60)], limit: 5, requiredFeature: 'RoleEquip' },
    {
      id: 107,
      reward: chest(Chest.treasureBay),
      price: [diamonds(20)],
      limit: 3,
      requiredFeature: 'TreasureBay',
    },
    {
      id: 108,
      reward: item(Item.treasureTicket),
      price: [diamonds(90)],
      limit: 3,
      discount: 9,
      requiredFeature: 'LotteryTreasure',
    },
    {
      id: 109,
      reward: chest(Chest.gold),
      price: [diamonds(280)],
      limit: 1,
      repeatPeriod: RepeatPeriod.WEEK,
      discount: 6,
      requiredFeature: 'Lobby',
    },
  ],
  [RESOURCE_SHOP]: [
    { id: 201, reward: gold(10000), price: [diamonds(50)], limit: -1, requiredFeature: 'Lobby' },
    {
      id: 202,
      reward: gold(60000),
      price: [diamonds(270)],
      limit: -1,
      discount: 9,
      requiredFeature: 'Lobby',
    },
    ...CAMPS.map((requiredFeature, i) => ({
      id: 203 + i,
      reward: trainingBooks(i + 1, 60),
      price: [diamonds(60)],
      limit: 10,
      requiredFeature,
    })),
    { id: 209, reward: item(Item.wood, 500), price: [diamonds(50)], limit: 10, requiredFeature: 'Adventure' },
    {
      id: 210,
      reward: item(Item.sunIron, 50),
      price: [diamonds(60)],
      limit: 10,
      requiredFeature: 'FurnaceEco',
    },
    {
      id: 211,
      reward: item(Item.moonSilver, 50),
      price: [diamonds(80)],
      limit: 10,
      requiredFeature: 'FurnaceBattle',
    },
    { id: 212, reward: item(Item.cake, 2), price: [diamonds(60)], limit: 5, requiredFeature: 'Bartender' },
    {
      id: 213,
      reward: item(Item.forgeStone, 100),
      price: [diamonds(60)],
      limit: 10,
      requiredFeature: 'RoleEquip',
    },
    {
      id: 214,
      reward: item(Item.forgeOil, 20),
      price: [diamonds(80)],
      limit: 10,
      requiredFeature: 'RoleEquip',
    },
  ],
};
export const shopItemsSetting: ShopItemRow[] = Object.entries(shopItems).flatMap(([shop, list]) =>
  list.map(
    ({
      id,
      reward,
      price,
      limit,
      repeatPeriod = RepeatPeriod.DAY,
      discount,
      restockMinutes = 0,
      requiredFeature,
    }) => ({
      id,
      shopId: Number(shop),
      functionOpenID: FeatureId[requiredFeature],
      itemsId: reward,
      needItems: price.join('#'),
      buyLimit: limit,
      buyType: repeatPeriod,
      buyRefresh: restockMinutes,
      discount: discount ? String(discount) : '',
      discountIcon: discount ? 'sale' : '',
    }),
  ),
);

/** Purchase limits, as "period:count". */
const perDay = (count: number) => `1:${count}` as const;
const perWeek = (count: number) => `2:${count}` as const;
const perMonth = (count: number) => `4:${count}` as const;
const perOfferPeriod = (count: number) => `5:${count}` as const;
const ONCE_EVER = '3:1';
const UNLIMITED = '-1';
const toCents = (price: number): number => price * 100;

/** Never change the keys, because saved data uses them as bit positions for doubled first purchases. */
const DIAMOND_PRICES = sortByAmount({ 1: 6, 2: 30, 3: 68, 4: 128, 5: 328, 6: 648 });
/** Product ID = this offset + key in `DIAMOND_PRICES`. */
const DIAMONDS_PRODUCT_OFFSET = 10007;
const DOUBLED_DIAMONDS_PRODUCT_OFFSET = 10107;
export const sellIngotsSetting: DiamondProductRow[] = DIAMOND_PRICES.map(([id, price]) => ({
  name: `${price * 10}钻石`,
  price,
  productID: DIAMONDS_PRODUCT_OFFSET + id,
  multipleProductID: DOUBLED_DIAMONDS_PRODUCT_OFFSET + id,
}));
export const rechargeBasicSetting: DiamondPriceRow[] = DIAMOND_PRICES.map(([id, price]) => ({
  id,
  price: toCents(price),
}));

type Pack = {
  id: number;
  type: number;
  name: string;
  /** 0 for free packs. */
  price: number;
  reward: string;
  /** Percentage on the sale badge. */
  discount?: number;
  /** Requires a rewarded ad. */
  requiresAd?: boolean;
} & (
  | {
      /** Purchase limit per day, per week, in total or per month. */
      limit: `${1 | 2 | 3 | 4}:${number}`;
    }
  | {
      /** Purchase limit per offer period. */
      limit: `5:${number}`;
      /** First day of the weekly offer period. Monday is 0. */
      startDay: number;
      /** Day on which the offer is no longer available. 7 is the next Monday. */
      endDay: number;
    }
);
const packs: Pack[] = [
  {
    id: 101,
    type: PackKind.daily,
    name: '每日补给',
    price: 0,
    limit: perDay(1),
    reward: concatRewards(gold(1000), stamina(10)),
  },
  {
    id: 102,
    type: PackKind.daily,
    name: '视频补给',
    price: 0,
    limit: perDay(2),
    requiresAd: true,
    reward: concatRewards(diamonds(20), item(Item.wood, 50)),
  },
  {
    id: 103,
    type: PackKind.daily,
    name: '训练礼包',
    price: 6,
    limit: perDay(1),
    reward: concatRewards(diamonds(60), chest(Chest.training, 3)),
  },
  {
    id: 104,
    type: PackKind.daily,
    name: '招募礼包',
    price: 12,
    limit: perDay(1),
    reward: concatRewards(diamonds(120), item(Item.recruitTicket, 3)),
  },
  {
    id: 201,
    type: PackKind.weekly,
    name: '每周心意',
    price: 0,
    limit: perWeek(1),
    reward: concatRewards(diamonds(50), item(Item.recruitTicket), `${MaterialType.BUFF}:2:3`),
  },
  {
    id: 202,
    type: PackKind.weekly,
    name: '铁匠礼包',
    price: 30,
    limit: perWeek(2),
    reward: concatRewards(diamonds(300), chest(Chest.equip, 10), item(Item.forgeStone, 200)),
  },
  {
    id: 203,
    type: PackKind.weekly,
    name: '学者礼包',
    price: 30,
    limit: perWeek(2),
    reward: concatRewards(diamonds(300), item(Item.sunIron, 200), item(Item.moonSilver, 150)),
  },
  {
    id: 301,
    type: PackKind.monthly,
    name: '月初礼物',
    price: 0,
    limit: perMonth(1),
    reward: concatRewards(diamonds(100), chest(Chest.gold)),
  },
  {
    id: 302,
    type: PackKind.monthly,
    name: '英雄盛宴',
    price: 98,
    limit: perMonth(2),
    reward: concatRewards(diamonds(980), item(Item.recruitTicket, 30), chest(Chest.gold, 5)),
  },
  {
    id: 303,
    type: PackKind.monthly,
    name: '宝石盛宴',
    price: 98,
    limit: perMonth(2),
    reward: concatRewards(diamonds(980), item(Item.treasureTicket, 30), item(Item.gemDust, 100)),
  },
  {
    id: 401,
    type: PackKind.heroesWeek,
    name: '集结礼包',
    price: 0,
    limit: perDay(1),
    requiresAd: true,
    reward: item(Item.recruitTicket),
  },
  {
    id: 402,
    type: PackKind.heroesWeek,
    name: '集结大礼包',
    price: 30,
    limit: perOfferPeriod(2),
    startDay: 0,
    endDay: 7,
    reward: concatRewards(diamonds(300), item(Item.recruitTicket, 10)),
  },
  {
    id: 501,
    type: PackKind.mineWeek,
    name: '矿工礼包',
    price: 0,
    limit: perDay(1),
    requiresAd: true,
    reward: item(Item.sparePickaxe, 20),
  },
  {
    id: 502,
    type: PackKind.mineWeek,
    name: '矿工大礼包',
    price: 30,
    limit: perOfferPeriod(2),
    startDay: 0,
    endDay: 7,
    reward: concatRewards(diamonds(300), item(Item.bomb, 10), item(Item.drill, 10)),
  },
  {
    id: 601,
    type: PackKind.afterFirstPay,
    name: '龙牙神枪',
    price: 68,
    limit: ONCE_EVER,
    reward: concatRewards(heroCard(206), diamonds(680), chest(Chest.gold, 2)),
  },
  {
    id: 602,
    type: PackKind.afterFirstPay,
    name: '流星火雨',
    price: 168,
    limit: ONCE_EVER,
    reward: concatRewards(`${MaterialType.TACTICS}:9008:1`, diamonds(1680), chest(Chest.gold, 5)),
  },
  {
    id: 801,
    type: PackKind.fashion,
    name: '银狼披风',
    price: 68,
    limit: perOfferPeriod(1),
    startDay: 3,
    endDay: 5,
    reward: concatRewards(`${MaterialType.FASHION}:2:1`, diamonds(680)),
  },
  {
    id: 802,
    type: PackKind.fashion,
    name: '霜原战甲',
    price: 128,
    limit: perOfferPeriod(1),
    startDay: 5,
    endDay: 7,
    reward: concatRewards(`${MaterialType.FASHION}:3:1`, diamonds(1280)),
  },
  {
    id: 901,
    type: PackKind.offers,
    name: '重整旗鼓',
    price: 6,
    limit: perDay(1),
    discount: 500,
    reward: concatRewards(diamonds(60), trainingBooks(1, 100), trainingBooks(3, 100), gold(20000)),
  },
  {
    id: 902,
    type: PackKind.offers,
    name: '乘胜追击',
    price: 30,
    limit: perDay(1),
    discount: 600,
    reward: concatRewards(diamonds(300), item(Item.recruitTicket, 10), stamina(120)),
  },
  {
    id: PlatformPack.sidebar,
    type: PackKind.platform,
    name: '入口奖励',
    price: 0,
    limit: perDay(1),
    reward: concatRewards(diamonds(20), gold(1000)),
  },
  {
    id: PlatformPack.desktopShortcut,
    type: PackKind.platform,
    name: '添加桌面',
    price: 0,
    limit: ONCE_EVER,
    reward: concatRewards(diamonds(100), item(Item.recruitTicket, 2)),
  },
  {
    id: PlatformPack.battleShare,
    type: PackKind.platform,
    name: '战报分享',
    price: 0,
    limit: perDay(1),
    reward: diamonds(20),
  },
];
export const activitySetting: PackRow[] = packs.map(({ id, type, name, price, reward, discount }) => ({
  id,
  activityID: type,
  activityTypeID: type,
  name,
  reward,
  typeParameter: price,
  discount: discount ? String(discount) : '',
}));
/** Excludes the reward for sharing recorded battles, because they can't be shared yet. */
export const conventionShopItemsSetting: FreePackRow[] = packs
  .filter(({ id, price }) => price === 0 && id !== PlatformPack.battleShare)
  .map(({ id, limit, requiresAd }) => ({ id, buyLimit: limit, buyType: requiresAd ? AD_PRICE : FREE_PRICE }));

/** Fashions alternate at the end of the week. The packs of weekly targets are available all week. */
export const activityOpenTimeSetting: ActivityOpenTimeRow[] = packs.flatMap((pack) => {
  if (!('startDay' in pack)) return [];
  const startTime = pack.startDay * DAY_MS;
  const endTime = pack.endDay * DAY_MS;
  return {
    id: pack.id,
    openType: OpenType.thisWeek,
    type: '',
    severOpen: 1,
    severOpenTime: startTime,
    severCloseTime: endTime,
    clientOpenTime: startTime,
    clientCloseTime: endTime,
    clientDisplayBegin: startTime,
    clientDisplayEnd: endTime,
    isLoop: 0,
    intervalLoopTime: 0,
    loopTime: 0,
  };
});

// Product IDs of the payment service. For offsets, the ID of the pack or gift is added.
const PRIVILEGE_CARD_PRODUCT_ID = 20001;
const MONTH_CARD_PRODUCT_ID = 20002;
const BASIC_PASS_PRODUCT_ID = 30002;
const PREMIUM_PASS_PRODUCT_ID = 30003;
const PACK_PRODUCT_OFFSET = 40000;
const PIGGY_BANK_PRODUCT_ID = 50001;
const LEVEL_GIFT_PRODUCT_OFFSET = 60000;
const FIRST_PAY_PRODUCT_ID = 70001;

/** Packs after certain chapters, with a fixed reward and one to choose. */
const LEVEL_GIFTS = [
  { id: 1, chapter: 1, price: 12 },
  { id: 2, chapter: 2, price: 30 },
  { id: 3, chapter: 5, price: 30 },
  { id: 4, chapter: 7, price: 68 },
  { id: 5, chapter: 10, price: 68 },
];
export const chapterActivityBasicSetting: LevelGiftRow[] = LEVEL_GIFTS.map(({ id, chapter }) => ({
  id,
  chapter,
  name: `第${chapter * LEVELS_IN_CHAPTER}关庆功礼包`,
  basicReward: concatRewards(diamonds(200 + 100 * id), gold(10000 * 2 ** id)),
  choiceReward: concatRewards(
    item(Item.recruitTicket, 10),
    item(Item.treasureTicket, 10),
    chest(Chest.equip, 12),
    chest(Chest.training, 15),
    item(Item.moonSilver, 150),
  ),
  shopProductID: LEVEL_GIFT_PRODUCT_OFFSET + id,
}));

interface Product {
  id: number;
  kind: number;
  /** ID of the pack, card, pass track or gift that the player gets. The kind defines which table it refers to. */
  content: number;
  price: number;
  limit?: string;
}
const products: Product[] = [
  ...DIAMOND_PRICES.map(([id, price]) => ({
    id: DIAMONDS_PRODUCT_OFFSET + id,
    kind: ProductKind.diamonds,
    content: id,
    price,
  })),
  ...DIAMOND_PRICES.map(([id, price]) => ({
    id: DOUBLED_DIAMONDS_PRODUCT_OFFSET + id,
    kind: ProductKind.diamonds,
    content: id,
    price,
    limit: ONCE_EVER,
  })),
  { id: PRIVILEGE_CARD_PRODUCT_ID, kind: ProductKind.card, content: PaidCardType.privilege, price: 30 },
  { id: MONTH_CARD_PRODUCT_ID, kind: ProductKind.card, content: PaidCardType.month, price: 30 },
  { id: BASIC_PASS_PRODUCT_ID, kind: ProductKind.pass, content: 2, price: 30, limit: perMonth(1) },
  { id: PREMIUM_PASS_PRODUCT_ID, kind: ProductKind.pass, content: 3, price: 68, limit: perMonth(1) },
  ...packs
    .filter(({ price }) => price > 0)
    .map(({ id, price, limit }) => ({
      id: PACK_PRODUCT_OFFSET + id,
      kind: ProductKind.pack,
      content: id,
      price,
      limit,
    })),
  { id: PIGGY_BANK_PRODUCT_ID, kind: ProductKind.piggyBank, content: 1, price: 30, limit: perWeek(1) },
  ...LEVEL_GIFTS.map(({ id, price }) => ({
    id: LEVEL_GIFT_PRODUCT_OFFSET + id,
    kind: ProductKind.levelGift,
    content: id,
    price,
    limit: ONCE_EVER,
  })),
  { id: FIRST_PAY_PRODUCT_ID, kind: ProductKind.firstPay, content: 1, price: 6, limit: ONCE_EVER },
];
export const shopProductSetting: ShopProductRow[] = products.map(
  ({ id, kind, content, price, limit = UNLIMITED }) => ({
    id,
    functionID1: kind,
    functionID2: content,
    price: toCents(price),
    buyLimit: limit,
    useProduct: '',
  }),
);
/** Piggy bank, which collects diamonds from battles until the player buys them. */
export const goldActivityBasicSetting: PiggyBankRow[] = [
  { limitNum: 1200, shopProductID: PIGGY_BANK_PRODUCT_ID },
];

/** Value of `pushType` for offers that are created at the end of a battle, and shown in the lobby. */
const SHOWN_IN_LOBBY = 5;
export const pushGiftSetting: PopupOfferRow[] = [
  {
    id: 1,
    productID: PACK_PRODUCT_OFFSET + 901,
    pushType: SHOWN_IN_LOBBY,
    pushBg: 'push_bg1',
    pushArtDes: 'push_text1',
    pushRole: 'push_role1',
  },
  {
    id: 2,
    productID: PACK_PRODUCT_OFFSET + 902,
    pushType: SHOWN_IN_LOBBY,
    pushBg: 'push_bg2',
    pushArtDes: 'push_text2',
    pushRole: 'push_role2',
  },
];

/** Rewards on three days after the first purchase. */
export const firstRechargeSetting: FirstPayRewardRow[] = [
  { id: 1, itemId: concatRewards(heroCard(404), item(Item.recruitTicket, 5), gold(20000)) },
  { id: 2, itemId: concatRewards(chest(Chest.gold), chest(Chest.training, 5), stamina(60)) },
  { id: 3, itemId: concatRewards(heroCard(504), diamonds(200), chest(Chest.equip, 5)) },
];
export const addRechargeBasicSetting: TotalPaymentTaskRow[] = [{ id: 1, taskType: TaskType.recharge }];
/**
 * Total purchases in yuan that earn a reward, by row ID. Claimed rewards are stored by ID, so new amounts need
 * new IDs.
 */
const REQUIRED_PAYMENTS = { 1: 0, 2: 6, 3: 30, 4: 98, 5: 198, 6: 328, 7: 648, 8: 1000, 9: 2000 };
export const addRechargeSetting: TotalPaymentRewardRow[] = sortByAmount(REQUIRED_PAYMENTS).map(
  ([id, requiredAmount], i) => {
    // The first reward is free.
    if (requiredAmount === 0)
      return { id, activityID: 1, name: '见面礼', need: 0, reward: concatRewards(diamonds(50), gold(2000)) };
    return {
      id,
      activityID: 1,
      name: `累计充值${requiredAmount}元`,
      need: requiredAmount,
      reward: concatRewards(
        diamonds(requiredAmount * 2),
        item(Item.recruitTicket, 2 + i * 2),
        i % 2 === 0 && chest(Chest.gold, i),
      ),
    };
  },
);

/** Bonus of the monthly card for outposts and sweeps. */
const CARD_BONUS_PERCENT = 20;
/** Unit of economy effects: 0.01 %. */
const CARD_BONUS_BASIS_POINTS = CARD_BONUS_PERCENT * 100;
/** Points by which the privilege card raises the stamina limit. */
const CARD_STAMINA = 40;
/** Diamonds that each card grants when it is bought. */
const CARD_DIAMONDS = 300;
export const monthlyCardBasic: PaidCardRow[] = [
  {
    id: 1,
    des: `立得${CARD_DIAMONDS}钻石#解锁全部战斗速度#免看视频直接领奖#体力上限提高${CARD_STAMINA}点#扫荡次数不限`,
    firstReward: diamonds(CARD_DIAMONDS),
    cycleReward: '',
    buff: '',
  },
  {
    id: 2,
    des: `冒险产量提高${CARD_BONUS_PERCENT}%#扫荡奖励提高${CARD_BONUS_PERCENT}%#每天领取钻石与招募令`,
    firstReward: diamonds(CARD_DIAMONDS),
    cycleReward: concatRewards(diamonds(100), item(Item.recruitTicket)),
    buff: `${EconomyEffect.allOutposts}:${CARD_BONUS_BASIS_POINTS}#${EconomyEffect.sweepReward}:${CARD_BONUS_BASIS_POINTS}`,
  },
];
export const monthlyCardExtraSetting: PaidCardSettingsRow[] = [{ monthlyCardPrivilege1: CARD_STAMINA }];

// ---- The monthly pass. Spending stamina raises its level.

const PASS_LEVELS = 30;
const STAMINA_PER_LEVEL = 60;
/** How often the pass can be restarted per month. */
const MAX_PASS_RESTARTS = 2;
/** Stamina to spend at the maximum level before the pass can be restarted. */
const STAMINA_PER_RESTART = 600;
export const energyPassportBasic: PassRow[] = [
  {
    groupID: 1,
    fuctionID: FeatureId.PhysicalPermits,
    resetNeed: `${MONTHLY_COUNTER_OFFSET + TaskType.spendStamina}:${STAMINA_PER_RESTART}`,
    resetTimes: MAX_PASS_RESTARTS,
    des: `消耗体力即可提升等级#已满级，消耗体力可重来，每月${MAX_PASS_RESTARTS}次`,
  },
];
export const energyPassportActivityId: PassTrackRow[] = [
  { id: 1, group: 1, firstReward: 0, shopProductID: 0 },
  { id: 2, group: 1, firstReward: 60, shopProductID: BASIC_PASS_PRODUCT_ID },
  { id: 3, group: 1, firstReward: 180, shopProductID: PREMIUM_PASS_PRODUCT_ID },
];
/** Each reward starts with the name of its track. */
export const energyPassportReward: PassRewardRow[] = Array.from({ length: PASS_LEVELS }, (_, i) => {
  const level = i + 1;
  const isMilestone = level % 5 === 0;
  const highReward =
    level === PASS_LEVELS
      ? heroCard(406)
      : concatRewards(isMilestone ? chest(Chest.gold) : diamonds(40), trainingBooks((i % 5) + 1, 50));
  return {
    id: level,
    level,
    groupID: 1,
    needNum: String(STAMINA_PER_LEVEL * level),
    freeReward: `免费|${isMilestone ? item(Item.recruitTicket) : gold(1000 + 200 * level)}`,
    lowReward: `勇士|${isMilestone ? item(Item.recruitTicket, 3) : diamonds(30)}`,
    highReward: `王者|${highReward}`,
  };
});
