// All badges, with their parents, their conditions, and the screens where players clear them. Tables refer to their
// names.

import { ActivityData } from '../../data/activityData';
import { careers, HOUSE } from '../../data/careers';
import { CastleData } from '../../data/castleData';
import { LotteryType, MineCaveData } from '../../data/featureData';
import { castleFeatures, FeatureId } from '../../data/features';
import { Item } from '../../data/items';
import { MaterialType } from '../../data/materialType';
import { CardType, PackKind, PermitsGroup } from '../../data/products';
import { ResearchBranch } from '../../data/research';
import { splitNumbers } from '../../data/tables';
import { TaskKind } from '../../data/taskTypes';
import { ServiceMgr, serviceOf } from '../framework/serviceMgr';
import type { ServiceEventList } from '../framework/serviceNames';
import type { Badge } from './badge';

const itemEvents: ServiceEventList = ['BasicItemService', 'MATERIALS_CHANGED'];
const moneyEvents: ServiceEventList = ['MoneyService', 'MATERIALS_CHANGED'];
const castleEvents: ServiceEventList = ['CastleService', 'CASTLE_CHANGED'];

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
    maxAds.some((count, index) => count > (watchedAds[index] ?? 0))
  );
}
/** Returns whether the player has spent enough for a reward that isn't claimed yet. */
function hasRechargeReward(): boolean {
  const taskType = ActivityData.getRechargeCfg(RECHARGE_ACTIVITY_ID)?.taskType;
  const paidAmount = taskType === undefined ? 0 : serviceOf('TaskService').getTaskProgress(taskType);
  return (ActivityData.getRechargeActCfgByActId(RECHARGE_ACTIVITY_ID) ?? []).some(
    ({ id, need }) =>
      paidAmount >= need &&
      serviceOf('GiftActivityService').getRechargeBuyLimit(RECHARGE_ACTIVITY_ID, id) === 0, // 0: not claimed.
  );
}

const createLotteryBadge = (lotteryType: number) => ({
  events: [['LotteryService', 'LOTTERY_CHANGED'], itemEvents] as const,
  items: () => [lotteryType],
  isActive: () => {
    const info = serviceOf('LotteryService').getLotteryInfo(lotteryType);
    return Boolean(info?.canAdLottery || info?.canLottery);
  },
});
const createResearchBadge = (branch: number) => ({
  events: [['FurnaceService', 'RESEARCH_CHANGED'], itemEvents] as const,
  isActive: () => serviceOf('FurnaceService').hasUpgradableResearch(branch),
});
const createTaskBadge = (kind: TaskKind) => ({
  path: [FeatureId.Task],
  events: [['TaskService', 'TASKS_LOADED', 'TASK_REWARD_CLAIMED', 'TASK_PROGRESS_CHANGED']] as const,
  isActive: () => serviceOf('TaskService').checkHaveReward(kind),
});
const createPackBadge = (kind: number) => ({
  events: [
    ['PermitsService', 'PASS_CHANGED'],
    ['GiftActivityService', 'FREE_PACK_TAKEN'],
    ['PrivilegeCardService', 'MONTHLY_CARD_BOUGHT'],
  ] as const,
  intervalMs: REFRESH_MS,
  isActive: () => serviceOf('GiftActivityService').hasFreePack(kind),
});

const badgeTable = {
  LOBBY_BTN_HERO: { parent: null },
  HERO_CAN_STAR_UP: {
    parent: 'HERO_CULTIVATE',
    path: [FeatureId.HeroRoot],
    events: [['HeroService', 'HEROES_CHANGED', 'TEAM_CHANGED', 'MATERIALS_CHANGED'], itemEvents, moneyEvents],
    isActive: () =>
      serviceOf('HeroService')
        .getMyMaterials()
        .some((hero) => hero.canAffordStar),
  },
  LOBBY_BTN_CASTLE: { parent: null },
  CASTLE_CAN_LEVEL_UP_ITEM: {
    parent: 'LOBBY_BTN_CASTLE',
    items: () => [HOUSE, ...careers],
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
      ['LevelService', 'PASSED_LEVEL_CHANGED'],
      ['AdventureService', 'OUTPOSTS_CHANGED'],
      ['UserDataService', 'USER_INFO_CHANGED'],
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
    events: [['PrivilegeCardService', 'MONTHLY_CARDS_CHANGED', 'MONTHLY_CARD_REWARD_CLAIMED']],
    isActive: () => serviceOf('PrivilegeCardService').checkCardHaveReward(CardType.month),
  },
  FREE_GOODS: {
    parent: 'SHOP',
    path: [FeatureId.Shop],
    events: [['ShopService', 'GOODS_CHANGED', 'GOODS_BOUGHT']],
    isActive: () => serviceOf('ShopService').checkHaveFreeGoods(),
  },
  TASK: { parent: null },
  DAILY_TASK: { parent: 'TASK', ...createTaskBadge(TaskKind.daily) },
  ACHIVE_TASK: { parent: 'TASK', ...createTaskBadge(TaskKind.achievement) },
  WEEKLY_TARGET: {
    parent: null,
    path: [FeatureId.WeeklyTarget],
    events: [
      ['GiftActivityService', 'FREE_PACK_TAKEN'],
      ['WeeklyTargetService', 'WEEKLY_TARGET_CHANGED'],
    ],
    intervalMs: REFRESH_MS,
    isActive: () => serviceOf('WeeklyTargetService').haveFreeGift,
  },
  MAIL_BTN: {
    parent: null,
    path: [FeatureId.Mail],
    events: [['MailService', 'MAIL_CHANGED', 'MAIL_ADDED', 'MAIL_DELETED']],
    isActive: () =>
      serviceOf('MailService')
        .getMailList()
        .some((mail) => !mail.hasRead || (!mail.hasGotAward && mail.rewardList.itemCount > 0)),
  },
  FIRST_PAY: {
    parent: null,
    path: [FeatureId.FirstPay],
    events: [['FirstPayService', 'FIRST_PAY_CHANGED']],
    isActive: () => serviceOf('FirstPayService').haveReward,
  },
  SOLDIER_STORE: {
    parent: 'VENTURE',
    path: [FeatureId.SoldierStore],
    events: [['SoldierStoreService', 'STORE_CHANGED']],
    intervalMs: 30_000,
    isActive: () => serviceOf('SoldierStoreService').showRed,
  },
  SIGN_IN: {
    parent: null,
    path: [FeatureId.SignIn],
    events: [['SignInService', 'SIGN_IN_CHANGED']],
    isActive: () => serviceOf('SignInService').haveReward,
  },
  TODAY_SIGN_IN: {
    parent: 'SIGN_IN',
    path: [FeatureId.SignIn],
    events: [['SignInService', 'SIGN_IN_CHANGED']],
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
      ['GiftActivityService', 'PACK_PAID', 'RECHARGE_REWARD_CLAIMED'],
      ['BillService', 'PAYMENT_SUCCEEDED'],
    ],
    isActive: hasRechargeReward,
  },
  PERMITS_BTN: { parent: null },
  PERMITS_PHYSICAL: {
    parent: 'PERMITS_BTN',
    path: [FeatureId.Permits, FeatureId.PhysicalPermits],
    events: [
      ['BillService', 'PAYMENT_SUCCEEDED'],
      ['PermitsService', 'PASS_CHANGED'],
    ],
    isActive: () => Boolean(serviceOf('PermitsService').getGroupInfo(PermitsGroup.Physical)?.red),
  },
  LOBBY_BTN_MEDAL: {
    parent: null,
    path: [FeatureId.MedalRoot, FeatureId.Medal],
    events: [['MedalService', 'MEDALS_CHANGED']],
    isActive: () => serviceOf('MedalService').checkState(),
  },
  HERO_CULTIVATE: { parent: 'LOBBY_BTN_HERO' },
  HERO_TACTICS: {
    parent: 'ROLE',
    path: [FeatureId.RoleRoot, FeatureId.Tactics],
    events: [['HeroTacticsService', 'TACTICS_CHANGED']],
    isActive: () => serviceOf('HeroTacticsService').checkState(),
  },
  HANDBOOK: {
    parent: 'HERO_CULTIVATE',
    path: [FeatureId.HeroRoot, FeatureId.Handbook],
    events: [
      ['HeroService', 'HEROES_CHANGED', 'TEAM_CHANGED'],
      ['HandbookService', 'HANDBOOK_SCORE_CHANGED', 'HANDBOOK_REWARD_CHANGED'],
    ],
    isActive: () => serviceOf('HandbookService').showRed,
  },
  CHALLENGEABYSS: {
    parent: 'VENTURE',
    path: [FeatureId.Campaign, FeatureId.ChallengeAbyss],
    events: [itemEvents, ['BattleEventService', 'BATTLE_CLOSED']],
    isActive: () => serviceOf('ChallengeAbyssService').checkState(),
  },
  ROLE: { parent: null },
  ROLE_EQUIP: { parent: 'ROLE' },
  EQUIP_SMITHING: {
    parent: 'ROLE_EQUIP',
    path: [FeatureId.RoleRoot, FeatureId.RoleEquip, FeatureId.Equip],
    events: [['EquipService', 'EQUIP_CHANGED'], moneyEvents, itemEvents],
    isActive: () => serviceOf('EquipService').haveUpgradeEquip || serviceOf('EquipService').haveBetterEquip,
  },
  BATTLE_ROGUE_SKILL: {
    parent: 'CASTLE_CAN_LEVEL_UP_ITEM',
    parentItem: (career) => career,
    items: () => careers,
    path: (career) => [FeatureId.Castle, castleFeatures[career]],
    events: [['BattleRogueSkillService', 'CARD_COLLECTION_CHANGED'], castleEvents],
    isActive: (career) => serviceOf('BattleRogueSkillService').checkJobState(career),
  },
  ROLE_GEM: { parent: 'ROLE' },
  GEM_INLAY: {
    parent: 'ROLE_GEM',
    path: [FeatureId.RoleRoot, FeatureId.RoleGem],
    events: [['GemService', 'GEMS_CHANGED']],
    isActive: () => serviceOf('GemService').checkHaveBestGem(),
  },
  GEM_MERGE: { parent: 'ROLE_GEM' },
  FRIEND: { parent: null },
  FRIENDAPPLY: {
    parent: 'FRIEND',
    path: [FeatureId.Friend],
    events: [['FriendService', 'FRIENDS_CHANGED']],
    isActive: () => serviceOf('FriendService').haveApplyAddMe,
  },
  FRIENDPHYSICAL: {
    parent: 'FRIEND',
    path: [FeatureId.Friend],
    events: [['FriendService', 'FRIENDS_CHANGED']],
    isActive: () => serviceOf('FriendService').havePhysical,
  },
  LOBBY_BTN_BARTENDER: {
    parent: null,
    path: [FeatureId.Attendant, FeatureId.Bartender],
    events: [['BartenderService', 'GUESTS_CHANGED'], itemEvents],
    isActive: () => serviceOf('BartenderService').hasRed,
  },
  CASTLE_SKILL_CAN_LEVEL_UP_ITEM: {
    parent: 'CASTLE_CAN_LEVEL_UP_ITEM',
    parentItem: () => HOUSE,
    items: () => CastleData.getUnitUnlockCfgList(HOUSE).map(({ id }) => id),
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
        'PASSED_LEVEL_CHANGED',
        'LEVEL_STARS_CHANGED',
        'STAR_REWARDS_CHANGED',
        'CHAPTER_REWARDS_CHANGED',
      ],
    ],
    isActive: () => serviceOf('LevelService').haveNoGetReward(),
  },
  CHAT: {
    parent: null,
    path: [FeatureId.Chat],
    events: [
      ['ChatService', 'CHAT_MESSAGE_ADDED', 'CHAT_BADGE_CHANGED'],
      ['FriendService', 'FRIENDS_CHANGED'],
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
