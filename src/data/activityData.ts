import { ActivityDateCheckUtil, ActivityOpenDataItem } from './activityTime';
import { gameState } from './gameState';
import { HeroData } from './heroData';
import { PackKind } from './products';
import { byId, groupBy, once, rowsOf, settingsOf, splitList } from './tables';

const activity = byId('activitySetting');
const byType = groupBy('activitySetting', (row) => row.activityTypeID);
const rechargeBasic = byId('addRechargeBasicSetting');
const rechargeSteps = groupBy('addRechargeSetting', (row) => row.activityID);
const openTime = byId('activityOpenTimeSetting');
const openItems = once(
  () => new Map(rowsOf('activityOpenTimeSetting').map((row) => [row.id, new ActivityOpenDataItem(row)])),
);

export const ActivityData = {
  getActCfgById: activity,
  /** Where nobody can pay, nothing is offered for money. */
  getActCfgByActId: (type: number) =>
    byType(type)?.filter(({ typeParameter }) => typeParameter <= 0 || gameState.canPay()),
  getRechargeCfg: rechargeBasic,
  getRechargeActCfgByActId: rechargeSteps,
  getActivityOpenDataItem: openTime,
  get timedActivities(): number[] {
    return [...openItems().keys()];
  },
  getActivityOpenDataItem2: (id: number): ActivityOpenDataItem | undefined => openItems().get(Number(id)),
  /** Gives the time rules their rows. */
  init(): void {
    ActivityDateCheckUtil.setActivityData(ActivityData.getActivityOpenDataItem2);
  },

  // Unused so far: for a list of all activities, open or not.
  get configs() {
    return rowsOf('activitySetting');
  },
};

const product = byId('shopProductSetting');
const productsByKind = groupBy('shopProductSetting', (row) => row.functionID1);
export const PayData = {
  getCfgById: product,
  getOneProductCfg: (functionID1: number, functionID2: number) =>
    productsByKind(functionID1)?.find((row) => row.functionID2 === functionID2),
};

const shopByType = groupBy('shopBasicSetting', (row) => row.type);
const goods = byId('shopItemsSetting');
const goodsOf = groupBy('shopItemsSetting', (row) => row.shopId);
/** How often goods may be bought anew. */
export const RepeatPeriod = { DAY: 1, WEEK: 2, MONTH: 3 } as const;

export const ShopData = {
  get basicConfigs() {
    return rowsOf('shopBasicSetting');
  },
  get shopItemConfigs() {
    return rowsOf('shopItemsSetting');
  },
  getBasicConfigByShopType: (type: number) => shopByType(type)?.at(-1),
  getShopItemConfigById: goods,
  getGoldShopItemCfgs: () => rowsOf('sellIngotsSetting'),
  /** The bit of a product in `Bills.doubled`, where its doubled first purchase is marked as used up. */
  getDoubledBit: (bill: number): number => 1 << (product(bill)!.functionID2 - 1),

  // Unused so far: for the goods of a shop by its type, not its id.
  getGoodsCfgs(type: number) {
    const shop = ShopData.getBasicConfigByShopType(type);
    return shop && goodsOf(shop.ID);
  },
};

const recharge = byId('rechargeBasicSetting');
export const ShopRechargeData = { getShopRechargeCfg: recharge };

const monthCard = byId('monthlyCardBasic');
export const PrivilegeCardData = {
  get extraConfig() {
    return settingsOf('monthlyCardExtraSetting');
  },
  getCardBasicCfg: monthCard,
};

const freePack = byId('conventionShopItemsSetting');
export const ConventionShopData = { getConventionShopItem: freePack };

const pushGift = byId('pushGiftSetting');
export const PushGiftData = {
  getGiftCfg: pushGift,
  getActivityCfg(giftId: number) {
    const bill = pushGift(giftId)?.productID;
    const activityId = bill === undefined ? undefined : product(bill)?.functionID2;
    return activityId === undefined ? undefined : activity(activityId);
  },

  // Unused so far: for a list of all such packs.
  get giftCfgs() {
    return rowsOf('pushGiftSetting');
  },
};

const firstPay = byId('firstRechargeSetting');
export const FirstPayData = {
  get firstPayBasicCfg() {
    return [...rowsOf('firstRechargeSetting')].sort((a, b) => a.id - b.id);
  },

  // Unused so far: for the reward of one day.
  getFirstPayCfgByDay: firstPay,
};

const levelGift = byId('chapterActivityBasicSetting');
export const LevelGiftData = {
  getGiftCfg: levelGift,

  // Unused so far: for a list of all such packs.
  get giftCfgs() {
    return rowsOf('chapterActivityBasicSetting');
  },
};

export const GemGobletData = {
  get basicCfg() {
    return settingsOf('goldActivityBasicSetting');
  },
};

const passBasic = groupBy('energyPassportBasic', (row) => row.groupID);
const passTracks = groupBy('energyPassportActivityId', (row) => row.group);
const passRewards = groupBy('energyPassportReward', (row) => row.groupID);
export const PermitsData = {
  getPermitsBasicCfg: (group: number) => passBasic(group)?.at(-1),
  getPermitsActivityCfg: passTracks,
  getPermitsRewardCfg: passRewards,
};

const weekly = groupBy('circulateWeekBasicSetting', (row) => row.type);
const weeklyReward = byId('circulateWeekRewardSetting');
/**
 * Finds the entry that begins with the numbers of `key`, and answers its last number: [2, 5] finds 30 in
 * "2:4:10#2:5:30".
 */
const pointsOf = (text: string | undefined, key: number[]): number =>
  Number(
    splitList(text)
      .find((entry) => entry.startsWith(`${key.join(':')}:`))
      ?.split(':')
      .at(-1) ?? 0,
  );
export const WeeklyTargetData = {
  get basicCfg() {
    return rowsOf('circulateWeekBasicSetting');
  },
  getBasicCfgByType: (type: number) => weekly(type)?.at(-1),
  /** What a hero counts who is won in the week of heroes; his quality decides. */
  getHeroPoints: (heroId: number): number =>
    pointsOf(WeeklyTargetData.getBasicCfgByType(PackKind.heroesWeek)?.heroPoints, [
      HeroData.getHeroCfg(heroId)?.heroQuality ?? 0,
    ]),
  /** What a find counts in the week of the mine. */
  getOrePoints: (materialType: number, id: number): number =>
    pointsOf(WeeklyTargetData.getBasicCfgByType(PackKind.mineWeek)?.propPoints, [materialType, id]),
  get rewardCfgs() {
    return rowsOf('circulateWeekRewardSetting');
  },
  getRewardCfgsByActId: (actId: number) =>
    rowsOf('circulateWeekRewardSetting').filter((row) => row.actId === actId),

  // Unused so far: for one reward by its number.
  getRewardCfgsById: weeklyReward,
};

// Unused so far: for screens that know the privilege cards as monthly cards.
export const MonthlyCardData = {
  get getExtraConfig() {
    return settingsOf('monthlyCardExtraSetting');
  },
  getCardBasicCfg: monthCard,
};
