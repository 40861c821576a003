// Access to the tables of shops, packs, and everything else that is sold for money.

import { ActivityDateCheckUtil, ActivityOpenDataItem } from './activityTime';
import { gameState } from './gameState';
import { byId, cacheByTables, groupBy, indexBy, rowsOf, settingsOf } from './tables';

const activityById = byId('activitySetting');
const activitiesByType = groupBy('activitySetting', (row) => row.activityTypeID);
const activityItemsById = cacheByTables(
  () => new Map(rowsOf('activityOpenTimeSetting').map((row) => [row.id, new ActivityOpenDataItem(row)])),
);

/** Access to the tables of packs, rewards for total payments ("recharge"), and open times. */
export const ActivityData = {
  getActCfgById: activityById,
  /** Leaves out packs for money if the platform has no payments. */
  getActCfgByActId: (type: number) =>
    activitiesByType(type)?.filter(
      ({ typeParameter: priceInYuan }) => priceInYuan <= 0 || gameState.canPay(),
    ),
  getRechargeCfg: byId('addRechargeBasicSetting'),
  getRechargeActCfgByActId: groupBy('addRechargeSetting', (row) => row.activityID),
  getActivityOpenDataItem: byId('activityOpenTimeSetting'),
  get timedActivities(): number[] {
    return [...activityItemsById().keys()];
  },
  getActivityOpenDataItem2: (id: number): ActivityOpenDataItem | undefined =>
    activityItemsById().get(Number(id)),
  /** Connects the rules for open times to their table. */
  init(): void {
    ActivityDateCheckUtil.setActivityData(ActivityData.getActivityOpenDataItem2);
  },

  // All below is unused so far, meant for a list of all activities, open or not.
  get configs() {
    return rowsOf('activitySetting');
  },
};

/** Products for money. `functionID1` is the kind of a product, and `functionID2` the ID of what it sells. */
const productById = byId('shopProductSetting');
const productsByKind = groupBy('shopProductSetting', (row) => row.functionID1);
export const PayData = {
  getCfgById: productById,
  getOneProductCfg: (kind: number, id: number) => productsByKind(kind)?.find((row) => row.functionID2 === id),
};

const shopItemsByShop = groupBy('shopItemsSetting', (row) => row.shopId);
/** Period after which the purchase limit of an item is reset. */
export const RepeatPeriod = { DAY: 1, WEEK: 2, MONTH: 3 } as const;

export const ShopData = {
  get basicConfigs() {
    return rowsOf('shopBasicSetting');
  },
  get shopItemConfigs() {
    return rowsOf('shopItemsSetting');
  },
  getBasicConfigByShopType: indexBy('shopBasicSetting', (row) => row.type),
  getShopItemConfigById: byId('shopItemsSetting'),
  getGoldShopItemCfgs: () => rowsOf('sellIngotsSetting'),
  /** Returns the bit in `Purchases.usedFirstPurchaseBonuses` for diamonds. Their `functionID2` starts at 1. */
  getDoubledBit: (productId: number): number => 1 << (productById(productId)!.functionID2 - 1),

  // All below is unused so far, meant for the items of a shop by its type instead of its ID.
  getGoodsCfgs(type: number) {
    const shop = ShopData.getBasicConfigByShopType(type);
    return shop && shopItemsByShop(shop.ID);
  },
};

const paidCardById = byId('monthlyCardBasic');
export const PrivilegeCardData = {
  get extraConfig() {
    return settingsOf('monthlyCardExtraSetting');
  },
  getCardBasicCfg: paidCardById,
};

/** The "convention shop" contains the packs that cost nothing, such as rewards for sharing. */
export const ConventionShopData = { getConventionShopItem: byId('conventionShopItemsSetting') };

const pushGiftById = byId('pushGiftSetting');
export const PushGiftData = {
  getGiftCfg: pushGiftById,
  getActivityCfg(giftId: number) {
    const gift = pushGiftById(giftId);
    const product = gift && productById(gift.productID);
    // For products of activities, `functionID2` is the ID of the activity.
    return product && activityById(product.functionID2);
  },

  // All below is unused so far, meant for a list of all push gifts.
  get giftCfgs() {
    return rowsOf('pushGiftSetting');
  },
};

export const FirstPayData = {
  get firstPayBasicCfg() {
    return [...rowsOf('firstRechargeSetting')].sort((a, b) => a.id - b.id);
  },

  // All below is unused so far, meant for the reward of one day.
  getFirstPayCfgByDay: byId('firstRechargeSetting'),
};

export const LevelGiftData = {
  getGiftCfg: byId('chapterActivityBasicSetting'),
  findGiftOfChapter: indexBy('chapterActivityBasicSetting', (row) => row.chapter),

  // All below is unused so far, meant for a list of all level gifts.
  get giftCfgs() {
    return rowsOf('chapterActivityBasicSetting');
  },
};

export const GemGobletData = {
  get basicCfg() {
    return settingsOf('goldActivityBasicSetting');
  },
};

export const PermitsData = {
  getPermitsBasicCfg: indexBy('energyPassportBasic', (row) => row.groupID),
  getPermitsActivityCfg: groupBy('energyPassportActivityId', (row) => row.group),
  getPermitsRewardCfg: groupBy('energyPassportReward', (row) => row.groupID),
};

// All below is unused so far, meant for lists of diamond prices and paid cards.
export const ShopRechargeData = { getShopRechargeCfg: byId('rechargeBasicSetting') };
/** Reads the same tables as `PrivilegeCardData`. */
export const MonthlyCardData = {
  get getExtraConfig() {
    return settingsOf('monthlyCardExtraSetting');
  },
  getCardBasicCfg: paidCardById,
};
