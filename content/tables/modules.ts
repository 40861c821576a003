// Features and the levels that unlock them. There is a new one every few levels, which guides new players and
// motivates experienced ones.

import { buildingNames, HeroCareer } from '../../src/data/careers';
import { FeatureId } from '../../src/data/features';
import type { FeatureRow } from '../../src/data/rows';

// Values of `side`.
const LEFT_SIDE = '1';
const RIGHT_SIDE = '2';
/** Positions of the tabs at the bottom edge of the lobby. */
export const MainTab = { shop: 0, heroes: 1, role: 2, castle: 4, adventure: 5 } as const;
const pathToMainTab = (index: number): string =>
  JSON.stringify(['comp_bottom', 'group_menu', { childindex: index }]);
/** Path to a feature's button at the side of the lobby. The lobby finds it by the ID. */
const pathToEntry = (id: FeatureId): string => JSON.stringify([{ func: 'findFeatureButton', params: id }]);

interface FeatureDefinition {
  name: string;
  /** Campaign level that unlocks the feature. */
  level?: number;
  /** Side of the lobby with the feature's button, and its sort order there. */
  side?: string;
  sort?: number;
  /** Name of the notification badge. */
  badge?: string;
  /** Path of the button to which the icon flies when the feature is unlocked. */
  buttonPath?: string;
  /**
   * Opens the feature automatically in the lobby, the highest priority first. Use it rarely, because players have to
   * close each popup.
   */
  popupPriority?: number;
  /** Hides the feature if the platform doesn't allow payments. */
  requiresPayment?: boolean;
}

const featureDefinitions: { [Name in keyof typeof FeatureId]?: FeatureDefinition } = {
  ModuleOpen: { name: '新功能', popupPriority: 100 },
  Lobby: { name: '大厅' },
  Strategy: { name: '变强攻略', level: 3, popupPriority: 70 },
  Challenge: { name: '挑战' },
  LevelInfo: { name: '关卡信息' },
  LevelSweep: { name: '扫荡', level: 5 },
  ChapterReward: { name: '章节奖励' },
  Chapter: { name: '章节' },

  // Levels 1 to 8
  HeroRoot: { name: '英雄', level: 1, badge: 'LOBBY_BTN_HERO', buttonPath: pathToMainTab(MainTab.heroes) },
  Hero: { name: '英雄阵容', level: 1 },
  Handbook: { name: '英雄图鉴', level: 1, badge: 'HANDBOOK' },
  HeroResonance: { name: '英雄共鸣', level: 1 },
  Castle: { name: '城堡', level: 2, badge: 'LOBBY_BTN_CASTLE', buttonPath: pathToMainTab(MainTab.castle) },
  CastleHouse: { name: '爪爪大屋', level: 2 },
  CastleUpgrade: { name: '建筑升级', level: 2 },
  SwordCamp: { name: buildingNames[HeroCareer.Sword], level: 2 },
  ArcherCamp: { name: buildingNames[HeroCareer.Archer], level: 2 },
  Summon: {
    name: '酒馆招募',
    level: 3,
    badge: 'LOBBY_BTN_LOTTERY',
    buttonPath: JSON.stringify(['comp_right_fun', 'comp_zhaomu']),
  },
  Lottery: { name: '英雄招募', level: 3 },
  PikeCamp: { name: buildingNames[HeroCareer.Pike], level: 4 },
  Task: {
    name: '任务',
    level: 4,
    side: LEFT_SIDE,
    sort: 1,
    badge: 'TASK',
    buttonPath: pathToEntry(FeatureId.Task),
  },
  Mail: { name: '邮件', level: 1, side: LEFT_SIDE, sort: 2, badge: 'MAIL_BTN' },
  SignIn: {
    name: '每日签到',
    level: 5,
    side: RIGHT_SIDE,
    sort: 1,
    badge: 'SIGN_IN',
    buttonPath: pathToEntry(FeatureId.SignIn),
  },
  Shop: { name: '商店', level: 6, badge: 'SHOP', buttonPath: pathToMainTab(MainTab.shop) },
  SorcererCamp: { name: buildingNames[HeroCareer.Sorcerer], level: 6 },
  MedalRoot: {
    name: '王国勋章',
    level: 7,
    badge: 'LOBBY_BTN_MEDAL',
    buttonPath: JSON.stringify(['comp_left_fun', 'comp_medal']),
  },
  Medal: { name: '勋章', level: 7 },
  CavalryCamp: { name: buildingNames[HeroCareer.Cavalry], level: 8 },
  Rank: { name: '排行榜', level: 8, side: LEFT_SIDE, sort: 4, buttonPath: pathToEntry(FeatureId.Rank) },

  // Levels 9 to 20
  Adventure: { name: '冒险', level: 9, badge: 'VENTURE', buttonPath: pathToMainTab(MainTab.adventure) },
  LumberYard: { name: '伐木场', level: 9 },
  RoleRoot: { name: '角色', level: 10, badge: 'ROLE', buttonPath: pathToMainTab(MainTab.role) },
  Equip: { name: '装备', level: 10 },
  RoleEquip: { name: '装备', level: 10 },
  HeroTactics: { name: '战术', level: 10 },
  Tactics: { name: '战术', level: 10 },
  TacticsUpgrade: { name: '战术详情', level: 10 },
  Chat: { name: '聊天', level: 11, badge: 'CHAT' },
  ChatInput: { name: '发言', level: 11 },
  Friend: {
    name: '好友',
    level: 12,
    side: LEFT_SIDE,
    sort: 5,
    badge: 'FRIEND',
    buttonPath: pathToEntry(FeatureId.Friend),
  },
  WhisperingForest: { name: '低语森林', level: 15, buttonPath: pathToMainTab(MainTab.adventure) },
  // Research institute.
  Smithing: { name: '研究所', level: 17, badge: 'FURNACE_BTN', buttonPath: pathToMainTab(MainTab.adventure) },
  FurnaceEco: { name: '内政研究', level: 17 },
  FurnaceBattle: { name: '军事研究', level: 17 },
  Campaign: { name: '战役', level: 20, buttonPath: pathToMainTab(MainTab.adventure) },
  ChallengeAbyss: { name: '深渊之塔', level: 20, badge: 'CHALLENGEABYSS' },

  // Levels 21 and higher
  SoldierStore: {
    name: '佣兵营地',
    level: 22,
    badge: 'SOLDIER_STORE',
    buttonPath: pathToMainTab(MainTab.adventure),
  },
  MineCave: { name: '矿洞', level: 28, badge: 'MINECAVE_BTN', buttonPath: pathToMainTab(MainTab.adventure) },
  RoleGem: { name: '宝石', level: 34, badge: 'ROLE_GEM', buttonPath: pathToMainTab(MainTab.role) },
  LotteryTreasure: { name: '宝石密室', level: 34, badge: 'LOTTERY_TREASURE' },
  WeeklyTarget: {
    name: '每周目标',
    level: 40,
    side: RIGHT_SIDE,
    sort: 3,
    badge: 'WEEKLY_TARGET',
    buttonPath: pathToEntry(FeatureId.WeeklyTarget),
  },
  Attendant: { name: '酒馆客人', level: 47, badge: 'LOBBY_BTN_BARTENDER' },
  Bartender: { name: '酒馆客人', level: 47 },
  TreasureBay: { name: '藏宝海湾', level: 63, buttonPath: pathToMainTab(MainTab.adventure) },
  DarkTide: { name: '暗潮秘境', level: 75, buttonPath: pathToMainTab(MainTab.adventure) },
  FashionRoot: { name: '时装', level: 82, buttonPath: pathToMainTab(MainTab.role) },
  Fashion: { name: '时装', level: 82 },

  // Offers
  Activity: { name: '福利', level: 5, side: RIGHT_SIDE, sort: 2, badge: 'ACTIVITY_BTN' },
  GiftDaily: { name: '每日礼包', level: 5, badge: 'GIFT_DAILY' },
  GiftWeekly: { name: '每周礼包', level: 10, badge: 'GIFT_WEEKLY' },
  GiftMonthly: { name: '每月礼包', level: 15, badge: 'GIFT_MONTHLY' },
  GiftRecharge: { name: '累计充值', level: 5, badge: 'GIFT_RECHARGE', requiresPayment: true },
  Permits: { name: '通行证', level: 8, requiresPayment: true, badge: 'PERMITS_BTN' },
  PhysicalPermits: { name: '体力通行证', level: 8, requiresPayment: true, badge: 'PERMITS_PHYSICAL' },
  FirstPay: {
    name: '三日豪礼',
    level: 4,
    side: RIGHT_SIDE,
    sort: 4,
    badge: 'FIRST_PAY',
    requiresPayment: true,
  },
  LevelGift: { name: '庆功礼包', level: 10, side: RIGHT_SIDE, sort: 5, requiresPayment: true },
  // First in the list, because the offers expire.
  PushGift: {
    name: '限时礼包',
    level: 10,
    side: RIGHT_SIDE,
    sort: 0,
    popupPriority: 60,
    requiresPayment: true,
  },
  GemGoblet: { name: '钻石圣杯', level: 12, side: RIGHT_SIDE, sort: 7, requiresPayment: true },
  FashionBuy: {
    name: '时装特卖',
    level: 82,
    side: RIGHT_SIDE,
    sort: 8,
    requiresPayment: true,
  },
  PrivilegeCard: { name: '特权月卡', level: 3, requiresPayment: true },
  MonthCard: { name: '月卡', level: 5, requiresPayment: true, badge: 'LOBBY_MONTHCARD' },
  DailyShare: { name: '每日分享' },
  EntryReward: { name: '入口奖励', level: 5 },
};

/** Returns the campaign level that unlocks the feature, or 0. */
export const unlockLevelOf = (name: keyof typeof featureDefinitions): number =>
  featureDefinitions[name]?.level ?? 0;

export const moduleOpenSetting: FeatureRow[] = Object.entries(featureDefinitions).map(
  ([
    key,
    {
      name,
      level = 0,
      side = '',
      sort = 0,
      badge = '',
      buttonPath = '',
      popupPriority,
      requiresPayment = false,
    },
  ]) => ({
    id: FeatureId[key as keyof typeof FeatureId],
    name,
    // "1:level" requires a campaign level, and "-1" nothing.
    conditions: level > 0 ? `1:${level}` : '-1',
    show: level > 0 ? `通关第${level}关后开启` : '',
    isRecharge: Number(requiresPayment),
    isShow: 1,
    param: buttonPath,
    // 1 if a popup announces the unlocked feature. Its icon then flies to the button.
    reward: Number(buttonPath !== ''),
    push: popupPriority ? String(popupPriority) : '',
    redId: badge,
    side,
    sort,
  }),
);
