// Every badge: what it hangs under, what makes it red, and where the player puts it out. Tables name badges too.

import { ActivityData } from '../../data/activityData';
import { careers, HOUSE } from '../../data/careers';
import { CastleData } from '../../data/castleData';
import { LotteryType, MineCaveData } from '../../data/featureData';
import { castleFeatures, ModuleId } from '../../data/features';
import { Item } from '../../data/items';
import { MaterialType } from '../../data/materialType';
import { CardType, PackKind, PermitsGroup } from '../../data/products';
import { ResearchBranch } from '../../data/research';
import { splitNumbers } from '../../data/tables';
import { TaskKind } from '../../data/taskTypes';
import { ServiceMgr, serviceOf } from '../framework/serviceMgr';
import type { ServiceEventList } from '../framework/serviceNames';
import type { Badge } from './badge';

const items: ServiceEventList = ['BasicItemService', 'ME_MATERIAL_UPDATE'];
const money: ServiceEventList = ['MoneyService', 'ME_MATERIAL_UPDATE'];
const castle: ServiceEventList = ['CastleService', 'CASTLE_INFO_UPGRADE'];

/** Packs come anew every day, so their badges are asked again every minute. */
const REFRESH_MS = 60_000;
const RECHARGE_ACTIVITY = 1;

const TOOLS = [Item.pick, Item.sparePick, Item.bomb, Item.drill];
/** Whether the player has a tool for the mine, or may watch a video that brings one. */
function canDig(): boolean {
  const most = splitNumbers(MineCaveData.constantConfig[0]?.advertisementMax);
  const seen = serviceOf('MineCaveService').adTimes;
  return (
    TOOLS.some((tool) => ServiceMgr.me.getMaterialCount(MaterialType.ITEM, tool) > 0) ||
    most.some((count, place) => count > (seen[place] ?? 0))
  );
}
function hasRechargeReward(): boolean {
  const counter = ActivityData.getRechargeCfg(RECHARGE_ACTIVITY)?.taskType;
  const paid = counter === undefined ? 0 : serviceOf('TaskService').getTaskProgress(counter);
  return (ActivityData.getRechargeActCfgByActId(RECHARGE_ACTIVITY) ?? []).some(
    ({ id, need }) =>
      paid >= need && serviceOf('GiftActivityService').getRechargeBuyLimit(RECHARGE_ACTIVITY, id) === 0,
  );
}

const lotteryBadge = (list: number) => ({
  asks: [['LotteryService', 'LOTTERY_INFO_UPGRADE'], items] as const,
  items: () => [list],
  isRed: () => {
    const info = serviceOf('LotteryService').getLotteryInfo(list);
    return Boolean(info?.canAdLottery || info?.canLottery);
  },
});
const research = (branch: number) => ({
  asks: [['FurnaceService', 'FE_INFO_UPDATE'], items] as const,
  isRed: () => serviceOf('FurnaceService').hasUpgradableResearch(branch),
});
const taskBadge = (kind: number) => ({
  way: [ModuleId.Task],
  asks: [['TaskService', 'TASK_INFO_INIT_OK', 'get_award_success', 'TASK_PROGRESS_CHANGE']] as const,
  isRed: () => serviceOf('TaskService').checkHaveReward(kind),
});
const packBadge = (kind: number) => ({
  asks: [
    ['PermitsService', 'PERMITS_UPDATA_INFO'],
    ['GiftActivityService', 'BS_BUY_FREE_GOODS_SUCCESS'],
    ['PrivilegeCardService', 'MONTHLY_CARD_BUY_SUCCESS'],
  ] as const,
  every: REFRESH_MS,
  isRed: () => serviceOf('GiftActivityService').hasFreePack(kind),
});

const badgeTable = {
  LOBBY_BTN_HERO: { under: null },
  HERO_CAN_STAR_UP: {
    under: 'HERO_CULTIVATE',
    way: [ModuleId.HeroRoot],
    asks: [['HeroService', 'HERO_INFO_UPGRADE', 'UP_HERO_DATA_UPDATE', 'ME_MATERIAL_UPDATE'], items, money],
    isRed: () =>
      serviceOf('HeroService')
        .getMyMaterials()
        .some((hero) => hero.canPayStar),
  },
  LOBBY_BTN_CASTLE: { under: null },
  CASTLE_CAN_LEVEL_UP_ITEM: {
    under: 'LOBBY_BTN_CASTLE',
    items: () => [HOUSE, ...careers],
    way: (building) => [ModuleId.Castle, castleFeatures[building]],
    asks: [castle, items, money],
    isRed: (building) => {
      const info = serviceOf('CastleService').infoOf(building);
      return Boolean(info?.canUp || info?.canSkillUp || info?.canUnlock);
    },
  },
  LOBBY_BTN_LOTTERY: { under: null },
  LOTTERY_ROLE: { under: 'LOBBY_BTN_LOTTERY' },
  LOTTERY_ITEM: {
    under: 'LOTTERY_ROLE',
    way: [ModuleId.Summon, ModuleId.Lottery],
    ...lotteryBadge(LotteryType.Normal),
  },
  LOTTERY_TREASURE: { under: 'LOBBY_BTN_LOTTERY' },
  LOTTERY_TREASURE_ITEM: {
    under: 'LOTTERY_TREASURE',
    way: [ModuleId.Summon, ModuleId.LotteryTreasure],
    ...lotteryBadge(LotteryType.Treasure),
  },
  MINECAVE_BTN: { under: 'VENTURE' },
  MINECAVE_BTN_ITEM: { under: 'MINECAVE_BTN', way: [ModuleId.MineCave], asks: [items], isRed: canDig },
  FURNACE_BTN: { under: 'VENTURE' },
  FURNACE_ECO: {
    under: 'FURNACE_BTN',
    way: [ModuleId.Smithing, ModuleId.FurnaceEco],
    ...research(ResearchBranch.economy),
  },
  FURNACE_BATTLE: {
    under: 'FURNACE_BTN',
    way: [ModuleId.Smithing, ModuleId.FurnaceBattle],
    ...research(ResearchBranch.battle),
  },
  VENTURE: { under: null },
  VENTURE_HOUSE: {
    under: 'VENTURE',
    way: [ModuleId.Adventure],
    asks: [
      ['LevelService', 'MAIN_LEVEL_INFO_CHANGE'],
      ['AdventureService', 'VENTURE_INFO_CHANGE'],
      ['UserDataService', 'GUDE_userInfoUpdate'],
      money,
      items,
    ],
    // An outpost fills up with time, without any event.
    every: 30_000,
    isRed: () => {
      const outposts = serviceOf('AdventureService');
      return outposts.haveVentureHeroSeat || outposts.haveVentureFullRes || outposts.haveNeedUpgradeVenture;
    },
  },
  SHOP: { under: null },
  MONTH_CARD: {
    under: 'LOBBY_MONTHCARD',
    way: [ModuleId.MonthCard],
    asks: [['PrivilegeCardService', 'MONTHLY_CARD_INFO_INIT', 'MONTHLY_CARD_INFO_UPDATE']],
    isRed: () => serviceOf('PrivilegeCardService').checkCardHaveReward(CardType.month),
  },
  FREE_GOODS: {
    under: 'SHOP',
    way: [ModuleId.Shop],
    asks: [['ShopService', 'GOODS_INFO_INIT_OK', 'SE_shopBuyDailySucc']],
    isRed: () => serviceOf('ShopService').checkHaveFreeGoods(),
  },
  TASK: { under: null },
  DAILY_TASK: { under: 'TASK', ...taskBadge(TaskKind.daily) },
  ACHIVE_TASK: { under: 'TASK', ...taskBadge(TaskKind.achievement) },
  WEEKLY_TARGET: {
    under: null,
    way: [ModuleId.WeeklyTarget],
    asks: [
      ['GiftActivityService', 'BS_BUY_FREE_GOODS_SUCCESS'],
      ['WeeklyTargetService', 'ACT_INFO_CHANGE'],
    ],
    every: REFRESH_MS,
    isRed: () => serviceOf('WeeklyTargetService').haveFreeGift,
  },
  MAIL_BTN: {
    under: null,
    way: [ModuleId.Mail],
    asks: [['MailService', 'GME_mailUpdated', 'GME_mailAdded', 'GME_mailDeleted']],
    isRed: () =>
      serviceOf('MailService')
        .getMailList()
        .some((mail) => !mail.hasRead || (!mail.hasGotAward && mail.rewardList.itemCount > 0)),
  },
  FIRST_PAY: {
    under: null,
    way: [ModuleId.FirstPay],
    asks: [['FirstPayService', 'REWARD_STATE_REFRESH']],
    isRed: () => serviceOf('FirstPayService').haveReward,
  },
  SOLDIER_STORE: {
    under: 'VENTURE',
    way: [ModuleId.SoldierStore],
    asks: [['SoldierStoreService', 'UPDATA_STORE_INFO']],
    every: 30_000,
    isRed: () => serviceOf('SoldierStoreService').showRed,
  },
  SIGN_IN: {
    under: null,
    way: [ModuleId.SignIn],
    asks: [['SignInService', 'SIGN_INFO_CHANGE']],
    isRed: () => serviceOf('SignInService').haveReward,
  },
  TODAY_SIGN_IN: {
    under: 'SIGN_IN',
    way: [ModuleId.SignIn],
    asks: [['SignInService', 'SIGN_INFO_CHANGE']],
    isRed: () => !serviceOf('SignInService').todayIsSign,
  },
  ACTIVITY_BTN: { under: null },
  GIFT_DAILY: {
    under: 'ACTIVITY_BTN',
    way: [ModuleId.Activity, ModuleId.GiftDaily],
    ...packBadge(PackKind.daily),
  },
  GIFT_WEEKLY: {
    under: 'ACTIVITY_BTN',
    way: [ModuleId.Activity, ModuleId.GiftWeekly],
    ...packBadge(PackKind.weekly),
  },
  GIFT_MONTHLY: {
    under: 'ACTIVITY_BTN',
    way: [ModuleId.Activity, ModuleId.GiftMonthly],
    ...packBadge(PackKind.monthly),
  },
  GIFT_RECHARGE: {
    under: 'ACTIVITY_BTN',
    way: [ModuleId.Activity, ModuleId.GiftRecharge],
    asks: [
      ['GiftActivityService', 'BS_BUY_FIRST_PAY_SUCCESS', 'GET_RECHARGE_GOODS_SUCCESS'],
      ['BillService', 'BE_USER_PAY_SUCCESS'],
    ],
    isRed: hasRechargeReward,
  },
  PERMITS_BTN: { under: null },
  PERMITS_PHYSICAL: {
    under: 'PERMITS_BTN',
    way: [ModuleId.Permits, ModuleId.PhysicalPermits],
    asks: [
      ['BillService', 'BE_USER_PAY_SUCCESS'],
      ['PermitsService', 'PERMITS_UPDATA_INFO'],
    ],
    isRed: () => Boolean(serviceOf('PermitsService').getGroupInfo(PermitsGroup.Physical)?.red),
  },
  LOBBY_BTN_MEDAL: {
    under: null,
    way: [ModuleId.MedalRoot, ModuleId.Medal],
    asks: [['MedalService', 'MEDAL_UPDATA_INFO']],
    isRed: () => serviceOf('MedalService').checkState(),
  },
  HERO_CULTIVATE: { under: 'LOBBY_BTN_HERO' },
  HERO_TACTICS: {
    under: 'ROLE',
    way: [ModuleId.RoleRoot, ModuleId.Tactics],
    asks: [['HeroTacticsService', 'HeroTactics_UPDATA_INFO']],
    isRed: () => serviceOf('HeroTacticsService').checkState(),
  },
  HANDBOOK: {
    under: 'HERO_CULTIVATE',
    way: [ModuleId.HeroRoot, ModuleId.Handbook],
    asks: [
      ['HeroService', 'HERO_INFO_UPGRADE', 'UP_HERO_DATA_UPDATE'],
      ['HandbookService', 'HANDBOOK_SCORE_CHANGE', 'HANDBOOK_REWARD_CHANGE'],
    ],
    isRed: () => serviceOf('HandbookService').showRed,
  },
  CHALLENGEABYSS: {
    under: 'VENTURE',
    way: [ModuleId.Campaign, ModuleId.ChallengeAbyss],
    asks: [items, ['BattleEventService', 'BE_AFTER_END_BATTLE_EVENT']],
    isRed: () => serviceOf('ChallengeAbyssService').checkState(),
  },
  ROLE: { under: null },
  ROLE_EQUIP: { under: 'ROLE' },
  EQUIP_SMITHING: {
    under: 'ROLE_EQUIP',
    way: [ModuleId.RoleRoot, ModuleId.RoleEquip, ModuleId.Equip],
    asks: [['EquipService', 'EQUIP_UPDATA_INFO'], money, items],
    isRed: () => serviceOf('EquipService').haveUpgradeEquip || serviceOf('EquipService').haveBetterEquip,
  },
  BATTLE_ROGUE_SKILL: {
    under: 'CASTLE_CAN_LEVEL_UP_ITEM',
    underItem: (career) => career,
    items: () => careers,
    way: (career) => [ModuleId.Castle, castleFeatures[career]],
    asks: [['BattleRogueSkillService', 'BattleRogueSkill_UPDATA_INFO'], castle],
    isRed: (career) => serviceOf('BattleRogueSkillService').checkJobState(career),
  },
  ROLE_GEM: { under: 'ROLE' },
  GEM_INLAY: {
    under: 'ROLE_GEM',
    way: [ModuleId.RoleRoot, ModuleId.RoleGem],
    asks: [['GemService', 'Gem_UPDATA_INFO']],
    isRed: () => serviceOf('GemService').checkHaveBestGem(),
  },
  GEM_MERGE: { under: 'ROLE_GEM' },
  FRIEND: { under: null },
  FRIENDAPPLY: {
    under: 'FRIEND',
    way: [ModuleId.Friend],
    asks: [['FriendService', 'FRIEND_UPDATA_INFO']],
    isRed: () => serviceOf('FriendService').haveApplyAddMe,
  },
  FRIENDPHYSICAL: {
    under: 'FRIEND',
    way: [ModuleId.Friend],
    asks: [['FriendService', 'FRIEND_UPDATA_INFO']],
    isRed: () => serviceOf('FriendService').havePhysical,
  },
  LOBBY_BTN_BARTENDER: {
    under: null,
    way: [ModuleId.Attendant, ModuleId.Bartender],
    asks: [['BartenderService', 'BARTENDER_UPDATA_INFO'], items],
    isRed: () => serviceOf('BartenderService').hasRed,
  },
  CASTLE_SKILL_CAN_LEVEL_UP_ITEM: {
    under: 'CASTLE_CAN_LEVEL_UP_ITEM',
    underItem: () => HOUSE,
    items: () => CastleData.getUnitUnlockCfgList(HOUSE).map(({ id }) => id),
    way: [ModuleId.Castle, ModuleId.CastleHouse],
    asks: [castle, items, money],
    isRed: (skill) => serviceOf('CastleService').getCampSkillIsLevelUp(skill),
  },
  LOBBY_MONTHCARD: { under: null },
  CHAPTER_REWARD: {
    under: null,
    way: [ModuleId.Chapter, ModuleId.ChapterReward],
    asks: [
      [
        'LevelService',
        'MAIN_LEVEL_INFO_CHANGE',
        'MAIN_LEVEL_START_INFO_CHANGE',
        'START_REWARD_LIST_CHANGE',
        'CHAPTER_REWARD_LIST_CHANGE',
      ],
    ],
    isRed: () => serviceOf('LevelService').haveNoGetReward(),
  },
  CHAT: {
    under: null,
    way: [ModuleId.Chat],
    asks: [
      ['ChatService', 'GCE_addChatMsg', 'CHAT_REDTIP'],
      ['FriendService', 'FRIEND_UPDATA_INFO'],
    ],
    isRed: () => serviceOf('ChatService').isShowRed(),
  },
} as const satisfies Record<string, Badge>;
export type BadgeName = keyof typeof badgeTable;
/** The badges that tell by themselves whether they are red, not through others. */
export type LeafName = {
  [Name in BadgeName]: (typeof badgeTable)[Name] extends { isRed: unknown } ? Name : never;
}[BadgeName];
/** The same table, in which `under` may only name one of its own badges. */
export const badges: Readonly<Record<BadgeName, Badge<BadgeName>>> = badgeTable;
