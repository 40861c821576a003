// What makes the badge of each place red, and the events after which the answer may be another one.

import { BonusItem } from '../../base/bonus';
import type { FeatureId } from '../../base/ids';
import { ActivityData } from '../data/activityData';
import { MineCaveData } from '../data/featureData';
import { ModuleId } from '../data/features';
import { numbersOf } from '../data/tables';
import { ServiceMgr, serviceOf } from '../framework/serviceMgr';
import type { Watched } from '../services/serviceClasses';
import type { RedPointType } from './typeIds';

export interface LeafRule {
  on: Watched[];
  /** All of these features must be open. */
  gate?: FeatureId[];
  isRed: () => boolean;
  /** Asked with the first event, not at the start. */
  late?: boolean;
  /** While a feature is closed the badge stays as it is. */
  keepWhileClosed?: boolean;
  /** Time changes the answer too: ask again after so many ms. */
  every?: number;
}

const MATERIALS = 'ME_MATERIAL_UPDATE';
const items: Watched = ['BasicItemService', MATERIALS];
const money: Watched = ['MoneyService', MATERIALS];
const opened: Watched = ['ModuleOpenService', 'MOE_NEW_MODULE_OPEN'];
const heroes: Watched = ['HeroService', 'HERO_INFO_UPGRADE', 'UP_HERO_DATA_UPDATE'];

export const BASE = 6;
const TREASURE_LOTTERY = 2;

export const castleRule = (type: number): LeafRule => ({
  on: [['CastleService', 'CASTLE_INFO_UPGRADE'], items, money],
  gate: type === BASE ? [ModuleId.Castle, ModuleId.CastleHouse] : [ModuleId.Castle],
  isRed: () => {
    const info = serviceOf('CastleService').castleMapInfo?.[type];
    return Boolean(info?.canUp || info?.canSkillUp || info?.canUnlock);
  },
});
export const campSkillRule = (row: number): LeafRule => ({
  on: [['CastleService', 'CASTLE_INFO_UPGRADE'], items, money],
  gate: [ModuleId.Castle, ModuleId.CastleHouse],
  isRed: () => serviceOf('CastleService').getCampSkillIsLevelUp(row),
});
export const lotteryRule = (type: number): LeafRule => ({
  on: [['LotteryService', 'LOTTERY_INFO_UPGRADE'], items, opened],
  gate: type === TREASURE_LOTTERY ? [ModuleId.LotteryTreasure] : [],
  isRed: () => {
    const info = serviceOf('LotteryService').getLotteryInfo(type);
    return Boolean(info?.canAdLottery || info?.canLottery);
  },
});
export const rogueSkillRule = (career: number): LeafRule => ({
  on: [['BattleRogueSkillService', 'BattleRogueSkill_UPDATA_INFO']],
  gate: [ModuleId.Castle],
  isRed: () => serviceOf('BattleRogueSkillService').checkJobState(career),
});

/** Tools for the mine, and the place of each in the list of advertisements. */
const TOOLS: [reward: string, ad: number | null][] = [
  ['2:10:1', 2],
  ['2:7:1', 0],
  ['2:9:1', 1],
  ['2:8:1', null],
];
function canDig(): boolean {
  const most = numbersOf(MineCaveData.constantConfig[0]?.advertisementMax);
  const seen: number[] = serviceOf('MineCaveService').adTimes;
  return TOOLS.some(([reward, ad]) => {
    const { materialType, materialId } = BonusItem.parseFromString(reward)!;
    if (ServiceMgr.me.getMaterialCount(materialType, materialId) > 0) return true;
    return ad !== null && most[ad] - (seen[ad] ?? 0) > 0;
  });
}

const packRule = (activity: number): LeafRule => ({
  on: [
    opened,
    ['PermitsService', 'PERMITS_UPDATA_INFO'],
    ['GiftActivityService', 'BS_BUY_FREE_GOODS_SUCCESS'],
    ['PrivilegeCardService', 'MONTHLY_CARD_BUY_SUCCESS'],
  ],
  // A new day brings new packs.
  every: 60_000,
  isRed: () => serviceOf('GiftActivityService').hasFreePack(activity),
});

const RECHARGE = 1;
function hasRechargeReward(): boolean {
  const counter = ActivityData.getRechargeCfg(RECHARGE)?.taskType;
  const paid = counter === undefined ? 0 : serviceOf('TaskService').getTaskProgress(counter);
  return (ActivityData.getRechargeActCfgByActId(RECHARGE) ?? []).some(
    ({ id, need }) =>
      paid >= need && serviceOf('GiftActivityService').getRechargeBuyLimit(RECHARGE, id) === 0,
  );
}

interface Mail {
  hasRead: boolean;
  hasGotAward: boolean;
  rewardList: { itemCount: number };
}
const signIn: LeafRule['on'] = [['SignInService', 'SIGN_INFO_CHANGE'], opened];
const taskRule = (kind: number): LeafRule => ({
  on: [['TaskService', 'TASK_INFO_INIT_OK', 'get_award_success', 'TASK_PROGRESS_CHANGE'], opened],
  isRed: () => serviceOf('TaskService').checkHaveReward(kind),
});
const researchRule = (kind: number): LeafRule => ({
  on: [['FurnaceService', 'FE_INFO_UPDATE'], items],
  gate: [ModuleId.Smithing],
  isRed: () => serviceOf('FurnaceService').hasUpgradableResearch(kind),
});
const MONTH_CARD = 2;
const PASS = 1;

/** Rules of the places that exist once. */
export const leafRules: Partial<Record<RedPointType, LeafRule>> = {
  CHAT: {
    on: [['ChatService', 'GCE_addChatMsg', 'CHAT_REDTIP']],
    gate: [ModuleId.Chat],
    isRed: () => serviceOf('ChatService').isShowRed(),
  },
  HERO_CAN_STAR_UP: {
    on: [[...heroes, MATERIALS], items],
    gate: [ModuleId.HeroRoot],
    isRed: () =>
      serviceOf('HeroService')
        .getMyMaterials?.()
        .some((hero: { canUpgrade: boolean }) => hero.canUpgrade),
  },
  VENTURE_HOUSE: {
    on: [
      ['LevelService', 'MAIN_LEVEL_INFO_CHANGE'],
      ['AdventureService', 'VENTURE_INFO_CHANGE'],
      ['UserDataService', 'GUDE_userInfoUpdate'],
      opened,
    ],
    gate: [ModuleId.Adventure],
    isRed: () => {
      const adventure = serviceOf('AdventureService');
      return (
        adventure.haveVentureHeroSeat || adventure.haveVentureFullRes || adventure.haveNeedUpgradeVenture
      );
    },
  },
  SOLDIER_STORE: {
    on: [opened, ['SoldierStoreService', 'UPDATA_STORE_INFO']],
    every: 30_000,
    isRed: () => serviceOf('SoldierStoreService').showRed,
  },
  MINECAVE_BTN_ITEM: { on: [items, opened], gate: [ModuleId.MineCave], late: true, isRed: canDig },
  FURNACE_ECO: researchRule(1),
  FURNACE_BATTLE: researchRule(2),
  FRIENDAPPLY: {
    on: [['FriendService', 'FRIEND_UPDATA_INFO']],
    isRed: () => serviceOf('FriendService').haveApplyAddMe,
  },
  FRIENDPHYSICAL: {
    on: [['FriendService', 'FRIEND_UPDATA_INFO']],
    isRed: () => serviceOf('FriendService').havePhysical,
  },
  MAIL_BTN: {
    on: [['MailService', 'GME_mailUpdated', 'GME_mailAdded', 'GME_mailDeleted']],
    isRed: () =>
      serviceOf('MailService')
        .getMailList()
        .some((mail: Mail) => !mail.hasRead || (!mail.hasGotAward && mail.rewardList.itemCount > 0)),
  },
  EQUIP_SMITHING: {
    on: [['EquipService', 'EQUIP_UPDATA_INFO'], money, items, opened],
    gate: [ModuleId.Equip],
    isRed: () => serviceOf('EquipService').haveUpgradeEquip || serviceOf('EquipService').haveBetterEquip,
  },
  GEM_INLAY: {
    on: [
      ['GemService', 'Gem_UPDATA_INFO', 'SE_ON_INIT_SUCC'],
      ['EquipService', 'SE_ON_INIT_SUCC'],
    ],
    isRed: () => serviceOf('GemService').checkHaveBestGem(),
  },
  SIGN_IN: { on: signIn, isRed: () => serviceOf('SignInService').haveReward },
  TODAY_SIGN_IN: { on: signIn, isRed: () => serviceOf('SignInService').todayIsSign === false },
  FREE_GOODS: {
    on: [['ShopService', 'GOODS_INFO_INIT_OK', 'SE_shopBuyDailySucc'], opened],
    isRed: () => serviceOf('ShopService').checkHaveFreeGoods(),
  },
  MONTH_CARD: {
    on: [opened, ['PrivilegeCardService', 'MONTHLY_CARD_INFO_INIT', 'MONTHLY_CARD_INFO_UPDATE']],
    gate: [ModuleId.MonthCard],
    late: true,
    keepWhileClosed: true,
    isRed: () => serviceOf('PrivilegeCardService').checkCardHaveReward(MONTH_CARD),
  },
  DAILY_TASK: taskRule(0),
  ACHIVE_TASK: taskRule(1),
  GIFT_DAILY: packRule(1),
  GIFT_WEEKLY: packRule(2),
  GIFT_MONTHLY: packRule(3),
  GIFT_RECHARGE: {
    on: [
      ['GiftActivityService', 'BS_BUY_FIRST_PAY_SUCCESS', 'GET_RECHARGE_GOODS_SUCCESS'],
      ['BillService', 'BE_USER_PAY_SUCCESS'],
    ],
    isRed: hasRechargeReward,
  },
  WEEKLY_TARGET: {
    on: [['GiftActivityService', 'BS_BUY_FREE_GOODS_SUCCESS']],
    isRed: () => serviceOf('WeeklyTargetService').haveFreeGift,
  },
  FIRST_PAY: {
    on: [['FirstPayService', 'REWARD_STATE_REFRESH']],
    isRed: () => serviceOf('FirstPayService').haveReward,
  },
  PERMITS_PHYSICAL: {
    on: [
      ['BillService', 'BE_USER_PAY_SUCCESS'],
      ['PermitsService', 'PERMITS_UPDATA_INFO'],
    ],
    gate: [ModuleId.PhysicalPermits],
    isRed: () => Boolean(serviceOf('PermitsService').getGroupInfo(PASS)?.red),
  },
  LOBBY_BTN_MEDAL: {
    on: [['MedalService', 'MEDAL_UPDATA_INFO']],
    gate: [ModuleId.MedalRoot],
    isRed: () => serviceOf('MedalService').checkState(),
  },
  HERO_TACTICS: {
    on: [['HeroTacticsService', 'HeroTactics_UPDATA_INFO']],
    gate: [ModuleId.Tactics],
    isRed: () => serviceOf('HeroTacticsService').checkState(),
  },
  HANDBOOK: {
    on: [heroes, ['HandbookService', 'HANDBOOK_SCORE_CHANGE', 'HANDBOOK_REWARD_CHANGE']],
    gate: [ModuleId.HeroRoot],
    isRed: () => serviceOf('HandbookService').showRed,
  },
  CHALLENGEABYSS: {
    on: [items],
    gate: [ModuleId.Campaign],
    isRed: () => serviceOf('ChallengeAbyssService').checkState(),
  },
  LOBBY_BTN_BARTENDER: {
    on: [['BartenderService', 'BARTENDER_UPDATA_INFO'], items],
    gate: [ModuleId.Attendant],
    isRed: () => serviceOf('BartenderService').hasRed,
  },
  CHAPTER_REWARD: {
    on: [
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
};
