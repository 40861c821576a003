// All badges, with their parents, their conditions, and the screens where players clear them. Tables refer to their
// names.

import { careers, HOUSE } from '../../data/careers';
import { CastleData } from '../../data/castleData';
import { LotteryType, MineCaveData } from '../../data/featureData';
import { castleFeatures, FeatureId } from '../../data/features';
import { Item } from '../../data/items';
import { MaterialType } from '../../data/materialType';
import { PackKind, PaidCardType, PermitsGroup } from '../../data/products';
import { ResearchBranch } from '../../data/research';
import { ActivityData } from '../../data/shopData';
import { splitNumbers } from '../../data/tables';
import { TaskCategory } from '../../data/taskTypes';
import { ServiceMgr, serviceOf } from '../registry/serviceMgr';
import type { ServiceEventList } from '../registry/serviceNames';
import type { Badge } from './badge';

// Each list starts with the name of a service, followed by its events.
const itemEvents: ServiceEventList = ['BasicItemService', 'ME_MATERIAL_UPDATE'];
const moneyEvents: ServiceEventList = ['MoneyService', 'ME_MATERIAL_UPDATE'];
const castleEvents: ServiceEventList = ['CastleService', 'CASTLE_INFO_UPGRADE'];

/** Update interval for badges of packs, because no event is fired when the packs renew at midnight. */
const REFRESH_MS = 60_000;
/** Activity with rewards for the total amount of payments. */
const RECHARGE_ACTIVITY_ID = 1;

const MINE_TOOLS = [Item.pickaxe, Item.sparePickaxe, Item.bomb, Item.drill];
/** Returns whether the player has a tool for the mine, or can watch a rewarded ad for one. */
function canDig(): boolean {
  // Ads allowed per day, one number for each tool that an ad can grant.
  const maxAds = splitNumbers(MineCaveData.constantConfig[0]?.advertisementMax);
  const watchedAds = serviceOf('MineCaveService').adTimes;
  return (
    MINE_TOOLS.some((tool) => ServiceMgr.me.getMaterialCount(MaterialType.ITEM, tool) > 0) ||
    maxAds.some((maxCount, toolIndex) => (watchedAds[toolIndex] ?? 0) < maxCount)
  );
}
/** Returns whether the player has spent enough for a reward that isn't claimed yet. */
function hasRechargeReward(): boolean {
  const taskType = ActivityData.getRechargeCfg(RECHARGE_ACTIVITY_ID)?.taskType;
  const paidAmount = taskType === undefined ? 0 : serviceOf('TaskService').getTaskProgress(taskType);
  const isClaimed = (rewardId: number): boolean =>
    serviceOf('GiftActivityService').getRechargeBuyLimit(RECHARGE_ACTIVITY_ID, rewardId) > 0;
  const rewards = ActivityData.getRechargeActCfgByActId(RECHARGE_ACTIVITY_ID) ?? [];
  return rewards.some(({ id, need }) => paidAmount >= need && !isClaimed(id));
}

const createLotteryBadge = (lotteryType: number) => ({
  events: [['LotteryService', 'LOTTERY_INFO_UPGRADE'], itemEvents] as const,
  instanceIds: () => [lotteryType],
  isActive: () => {
    const info = serviceOf('LotteryService').getLotteryInfo(lotteryType);
    return Boolean(info?.canAdLottery || info?.canLottery);
  },
});
const createResearchBadge = (branch: number) => ({
  events: [['FurnaceService', 'FE_INFO_UPDATE'], itemEvents] as const,
  isActive: () => serviceOf('FurnaceService').hasUpgradableResearch(branch),
});
const createTaskBadge = (taskType: TaskCategory) => ({
  path: [FeatureId.Task],
  events: [['TaskService', 'TASK_INFO_INIT_OK', 'get_award_success', 'TASK_PROGRESS_CHANGE']] as const,
  isActive: () => serviceOf('TaskService').checkHaveReward(taskType),
});
const createPackBadge = (kind: number) => ({
  events: [
    ['PermitsService', 'PERMITS_UPDATA_INFO'],
    ['GiftActivityService', 'BS_BUY_FREE_GOODS_SUCCESS'],
    ['PrivilegeCardService', 'MONTHLY_CARD_BUY_SUCCESS'],
  ] as const,
  intervalMs: REFRESH_MS,
  isActive: () => serviceOf('GiftActivityService').hasFreePack(kind),
});

/** A visible badge also shows its `parent`. Its `path` leads to the screen where the player clears it. */
const badgeTable = {
  LOBBY_BTN_HERO: { parent: null },
  HERO_CAN_STAR_UP: {
    parent: 'HERO_CULTIVATE',
    path: [FeatureId.HeroRoot],
    events: [
      ['HeroService', 'HERO_INFO_UPGRADE', 'UP_HERO_DATA_UPDATE', 'ME_MATERIAL_UPDATE'],
      itemEvents,
      moneyEvents,
    ],
    isActive: () =>
      serviceOf('HeroService')
        .getMyMaterials()
        .some((hero) => hero.canAffordStar),
  },
  LOBBY_BTN_CASTLE: { parent: null },
  CASTLE_CAN_LEVEL_UP_ITEM: {
    parent: 'LOBBY_BTN_CASTLE',
    instanceIds: () => [HOUSE, ...careers],
    path: (building) => [FeatureId.Castle, castleFeatures[building]],
    events: [castleEvents, itemEvents, moneyEvents],
    isActive: (building) => {
      const info = serviceOf('CastleService').findBuildingInfo(building);
      return Boolean(info?.canUp || info?.canSkillUp || info?.canUnlock);
    },
  },
  LOBBY_BTN_LOTTERY: { parent: null },
  LOTTERY_ROLE: { parent: 'LOBBY_BTN_LOTTERY' },
  LOTTERY_ITEM: {
    parent: 'LOTTERY_ROLE',
    path: [FeatureId.Summon, FeatureId.Lottery],
    ...createLotteryBadge(LotteryType.Normal),
  },
  LOTTERY_TREASURE: { parent: 'LOBBY_BTN_LOTTERY' },
  LOTTERY_TREASURE_ITEM: {
    parent: 'LOTTERY_TREASURE',
    path: [FeatureId.Summon, FeatureId.LotteryTreasure],
    ...createLotteryBadge(LotteryType.Treasure),
  },
  MINECAVE_BTN: { parent: 'VENTURE' },
  MINECAVE_BTN_ITEM: {
    parent: 'MINECAVE_BTN',
    path: [FeatureId.MineCave],
    events: [itemEvents],
    isActive: canDig,
  },
  FURNACE_BTN: { parent: 'VENTURE' },
  FURNACE_ECO: {
    parent: 'FURNACE_BTN',
    path: [FeatureId.Smithing, FeatureId.FurnaceEco],
    ...createResearchBadge(ResearchBranch.economy),
  },
  FURNACE_BATTLE: {
    parent: 'FURNACE_BTN',
    path: [FeatureId.Smithing, FeatureId.FurnaceBattle],
    ...createResearchBadge(ResearchBranch.battle),
  },
  VENTURE: { parent: null },
  VENTURE_HOUSE: {
    parent: 'VENTURE',
    path: [FeatureId.Adventure],
    events: [
      ['LevelService', 'MAIN_LEVEL_INFO_CHANGE'],
      ['AdventureService', 'VENTURE_INFO_CHANGE'],
      ['UserDataService', 'GUDE_userInfoUpdate'],
      moneyEvents,
      itemEvents,
    ],
    // Outposts fill up over time, without an event.
    intervalMs: 30_000,
    isActive: () => {
      const outposts = serviceOf('AdventureService');
      return outposts.haveVentureHeroSeat || outposts.haveVentureFullRes || outposts.haveNeedUpgradeVenture;
    },
  },
  SHOP: { parent: null },
  MONTH_CARD: {
    parent: 'LOBBY_MONTHCARD',
    path: [FeatureId.MonthCard],
    events: [['PrivilegeCardService', 'MONTHLY_CARD_INFO_INIT', 'MONTHLY_CARD_INFO_UPDATE']],
    isActive: () => serviceOf('PrivilegeCardService').checkCardHaveReward(PaidCardType.month),
  },
  FREE_GOODS: {
    parent: 'SHOP',
    path: [FeatureId.Shop],
    events: [['ShopService', 'GOODS_INFO_INIT_OK', 'SE_shopBuyDailySucc']],
    isActive: () => serviceOf('ShopService').checkHaveFreeGoods(),
  },
  TASK: { parent: null },
  DAILY_TASK: { parent: 'TASK', ...createTaskBadge(TaskCategory.daily) },
  ACHIVE_TASK: { parent: 'TASK', ...createTaskBadge(TaskCategory.achievement) },
  WEEKLY_TARGET: {
    parent: null,
    path: [FeatureId.WeeklyTarget],
    events: [
      ['GiftActivityService', 'BS_BUY_FREE_GOODS_SUCCESS'],
      ['WeeklyTargetService', 'ACT_INFO_CHANGE'],
    ],
    intervalMs: REFRESH_MS,
    isActive: () => serviceOf('WeeklyTargetService').haveFreeGift,
  },
  MAIL_BTN: {
    parent: null,
    path: [FeatureId.Mail],
    events: [['MailService', 'GME_mailUpdated', 'GME_mailAdded', 'GME_mailDeleted']],
    isActive: () =>
      serviceOf('MailService')
        .getMailList()
        .some((mail) => !mail.hasRead || (!mail.hasGotAward && mail.rewardList.itemCount > 0)),
  },
  FIRST_PAY: {
    parent: null,
    path: [FeatureId.FirstPay],
    events: [['FirstPayService', 'REWARD_STATE_REFRESH']],
    isActive: () => serviceOf('FirstPayService').haveReward,
  },
  SOLDIER_STORE: {
    parent: 'VENTURE',
    path: [FeatureId.SoldierStore],
    events: [['SoldierStoreService', 'UPDATA_STORE_INFO']],
    intervalMs: 30_000,
    isActive: () => serviceOf('SoldierStoreService').showRed,
  },
  SIGN_IN: {
    parent: null,
    path: [FeatureId.SignIn],
    events: [['SignInService', 'SIGN_INFO_CHANGE']],
    isActive: () => serviceOf('SignInService').haveReward,
  },
  TODAY_SIGN_IN: {
    parent: 'SIGN_IN',
    path: [FeatureId.SignIn],
    events: [['SignInService', 'SIGN_INFO_CHANGE']],
    isActive: () => !serviceOf('SignInService').todayIsSign,
  },
  ACTIVITY_BTN: { parent: null },
  GIFT_DAILY: {
    parent: 'ACTIVITY_BTN',
    path: [FeatureId.Activity, FeatureId.GiftDaily],
    ...createPackBadge(PackKind.daily),
  },
  GIFT_WEEKLY: {
    parent: 'ACTIVITY_BTN',
    path: [FeatureId.Activity, FeatureId.GiftWeekly],
    ...createPackBadge(PackKind.weekly),
  },
  GIFT_MONTHLY: {
    parent: 'ACTIVITY_BTN',
    path: [FeatureId.Activity, FeatureId.GiftMonthly],
    ...createPackBadge(PackKind.monthly),
  },
  GIFT_RECHARGE: {
    parent: 'ACTIVITY_BTN',
    path: [FeatureId.Activity, FeatureId.GiftRecharge],
    events: [
      ['GiftActivityService', 'BS_BUY_FIRST_PAY_SUCCESS', 'GET_RECHARGE_GOODS_SUCCESS'],
      ['BillService', 'BE_USER_PAY_SUCCESS'],
    ],
    isActive: hasRechargeReward,
  },
  PERMITS_BTN: { parent: null },
  PERMITS_PHYSICAL: {
    parent: 'PERMITS_BTN',
    path: [FeatureId.Permits, FeatureId.PhysicalPermits],
    events: [
      ['BillService', 'BE_USER_PAY_SUCCESS'],
      ['PermitsService', 'PERMITS_UPDATA_INFO'],
    ],
    isActive: () => Boolean(serviceOf('PermitsService').getGroupInfo(PermitsGroup.Physical)?.red),
  },
  LOBBY_BTN_MEDAL: {
    parent: null,
    path: [FeatureId.MedalRoot, FeatureId.Medal],
    events: [['MedalService', 'MEDAL_UPDATA_INFO']],
    isActive: () => serviceOf('MedalService').checkState(),
  },
  HERO_CULTIVATE: { parent: 'LOBBY_BTN_HERO' },
  HERO_TACTICS: {
    parent: 'ROLE',
    path: [FeatureId.RoleRoot, FeatureId.Tactics],
    events: [['HeroTacticsService', 'HeroTactics_UPDATA_INFO']],
    isActive: () => serviceOf('HeroTacticsService').checkState(),
  },
  HANDBOOK: {
    parent: 'HERO_CULTIVATE',
    path: [FeatureId.HeroRoot, FeatureId.Handbook],
    events: [
      ['HeroService', 'HERO_INFO_UPGRADE', 'UP_HERO_DATA_UPDATE'],
      ['HandbookService', 'HANDBOOK_SCORE_CHANGE', 'HANDBOOK_REWARD_CHANGE'],
    ],
    isActive: () => serviceOf('HandbookService').showRed,
  },
  CHALLENGEABYSS: {
    parent: 'VENTURE',
    path: [FeatureId.Campaign, FeatureId.ChallengeAbyss],
    events: [itemEvents, ['BattleEventService', 'BE_AFTER_END_BATTLE_EVENT']],
    isActive: () => serviceOf('ChallengeAbyssService').checkState(),
  },
  ROLE: { parent: null },
  ROLE_EQUIP: { parent: 'ROLE' },
  EQUIP_SMITHING: {
    parent: 'ROLE_EQUIP',
    path: [FeatureId.RoleRoot, FeatureId.RoleEquip, FeatureId.Equip],
    events: [['EquipService', 'EQUIP_UPDATA_INFO'], moneyEvents, itemEvents],
    isActive: () => serviceOf('EquipService').haveUpgradeEquip || serviceOf('EquipService').haveBetterEquip,
  },
  BATTLE_ROGUE_SKILL: {
    parent: 'CASTLE_CAN_LEVEL_UP_ITEM',
    parentInstanceId: (career) => career,
    instanceIds: () => careers,
    path: (career) => [FeatureId.Castle, castleFeatures[career]],
    events: [['BattleRogueSkillService', 'BattleRogueSkill_UPDATA_INFO'], castleEvents],
    isActive: (career) => serviceOf('BattleRogueSkillService').checkJobState(career),
  },
  ROLE_GEM: { parent: 'ROLE' },
  GEM_INLAY: {
    parent: 'ROLE_GEM',
    path: [FeatureId.RoleRoot, FeatureId.RoleGem],
    events: [['GemService', 'Gem_UPDATA_INFO']],
    isActive: () => serviceOf('GemService').checkHaveBestGem(),
  },
  GEM_MERGE: { parent: 'ROLE_GEM' },
  FRIEND: { parent: null },
  FRIENDAPPLY: {
    parent: 'FRIEND',
    path: [FeatureId.Friend],
    events: [['FriendService', 'FRIEND_UPDATA_INFO']],
    isActive: () => serviceOf('FriendService').haveApplyAddMe,
  },
  FRIENDPHYSICAL: {
    parent: 'FRIEND',
    path: [FeatureId.Friend],
    events: [['FriendService', 'FRIEND_UPDATA_INFO']],
    isActive: () => serviceOf('FriendService').havePhysical,
  },
  LOBBY_BTN_BARTENDER: {
    parent: null,
    path: [FeatureId.Attendant, FeatureId.Bartender],
    events: [['BartenderService', 'BARTENDER_UPDATA_INFO'], itemEvents],
    isActive: () => serviceOf('BartenderService').hasRed,
  },
  CASTLE_SKILL_CAN_LEVEL_UP_ITEM: {
    parent: 'CASTLE_CAN_LEVEL_UP_ITEM',
    parentInstanceId: () => HOUSE,
    instanceIds: () => CastleData.getUnitUnlockCfgList(HOUSE).map(({ id }) => id),
    path: [FeatureId.Castle, FeatureId.CastleHouse],
    events: [castleEvents, itemEvents, moneyEvents],
    isActive: (skill) => serviceOf('CastleService').getCampSkillIsLevelUp(skill),
  },
  LOBBY_MONTHCARD: { parent: null },
  CHAPTER_REWARD: {
    parent: null,
    path: [FeatureId.Chapter, FeatureId.ChapterReward],
    events: [
      [
        'LevelService',
        'MAIN_LEVEL_INFO_CHANGE',
        'MAIN_LEVEL_START_INFO_CHANGE',
        'START_REWARD_LIST_CHANGE',
        'CHAPTER_REWARD_LIST_CHANGE',
      ],
    ],
    isActive: () => serviceOf('LevelService').haveNoGetReward(),
  },
  CHAT: {
    parent: null,
    path: [FeatureId.Chat],
    events: [
      ['ChatService', 'GCE_addChatMsg', 'CHAT_REDTIP'],
      ['FriendService', 'FRIEND_UPDATA_INFO'],
    ],
    isActive: () => serviceOf('ChatService').isShowRed(),
  },
} as const satisfies Record<string, Badge>;
export type BadgeName = keyof typeof badgeTable;
/** Names of the badges with their own condition, without parents of others. */
export type LeafName = {
  [Name in BadgeName]: (typeof badgeTable)[Name] extends { isActive: unknown } ? Name : never;
}[BadgeName];
/** The same table, typed so that `parent` only accepts names of badges. */
export const badges: Readonly<Record<BadgeName, Badge<BadgeName>>> = badgeTable;
