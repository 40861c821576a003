// All stored values of a player, with their types, IDs and default values. Shared by client and server. The types and
// IDs identify the values in the server's database, so a change needs a migration.

import type { StoredMail } from '../protocol/records/storedMail';
import type { OutpostInfo } from './adventureData';
import {
  counterPerId,
  defineStoredValues,
  listValue,
  nullableValuePerId,
  numberValue,
  resetDaily,
  singleValue,
  valuePerId,
} from './defineStoredValues';
import { MaterialType } from './materialType';

export const PlayerValues = defineStoredValues(0, {
  /** Number of players that this one has invited. */
  invitedCount: numberValue(1),
  /** ID of the selected team. */
  selectedTeam: numberValue(3),
  experience: numberValue(4),
  /** All heroes that the player has ever owned. */
  ownedHeroIds: listValue(8),
  /** Number of claimed handbook rewards. */
  handbookRewardCount: numberValue(9),
  shareCount: resetDaily(numberValue(10)),
  renameCount: numberValue(13),
  /** Highest step that the player has reached in the tutorial. */
  guideStep: numberValue(16),
  /** ID of the running battle, whose result hasn't arrived yet. */
  runningBattle: numberValue(17),
});

// ---- Materials. Those that aren't counted are stored by a unique ID, or by the ID of their kind.

interface StoredTimedItem {
  mId: number;
  expiredTime: number;
}
export interface StoredHero {
  mId: number;
  heroStar: number;
  heroPiece: number;
  force: number;
}
interface StoredTactic {
  mId: number;
  skillId: number;
  /** 0 until the tactic was learnt by completing its tasks. */
  level: number;
  exp: number;
  completedTaskList: number[];
}
export interface StoredEquipment {
  mId: number;
  /** 1: equipped. */
  wearState: number;
}
export interface StoredGem {
  mId: number;
  count: number;
  newFlag: number;
  entryId: number;
  /** 1: one gem of this stack is in an equipped item. */
  wearFlag: number;
  lockFlag: number;
}
export const Money = defineStoredValues(1, { byId: counterPerId });
export const Items = defineStoredValues(2, { byId: counterPerId });
export const Chests = defineStoredValues(6, { byId: counterPerId });
export const ProfilePictures = defineStoredValues(3, { byId: nullableValuePerId<StoredTimedItem>() });
export const ProfileFrames = defineStoredValues(4, { byId: nullableValuePerId<StoredTimedItem>() });
export const Buffs = defineStoredValues(41, { byId: nullableValuePerId<StoredTimedItem>() });
export const Heroes = defineStoredValues(5, { byId: nullableValuePerId<StoredHero>() });
export const Tactics = defineStoredValues(39, {
  byId: valuePerId((id): StoredTactic => ({ mId: id, skillId: id, level: 0, exp: 0, completedTaskList: [] })),
});
export const Fashions = defineStoredValues(45, { byId: nullableValuePerId<{ mId: number }>() });
export const Equipment = defineStoredValues(46, { byId: nullableValuePerId<StoredEquipment>() });
export const Gems = defineStoredValues(47, { byId: nullableValuePerId<StoredGem>() });

/** Stored counts of materials, by material type. */
export const countedMaterials: Record<number, typeof Money | undefined> = {
  [MaterialType.MONEY]: Money,
  [MaterialType.ITEM]: Items,
  [MaterialType.CHEST]: Chests,
};
/** Stored materials that expire, by material type. */
export const timedMaterials: Record<number, typeof ProfilePictures | undefined> = {
  [MaterialType.PROFILE_PICTURE]: ProfilePictures,
  [MaterialType.PROFILE_FRAME]: ProfileFrames,
  [MaterialType.BUFF]: Buffs,
};

// ---- Account.

/** Settings of the client, which the server only stores. */
export const Settings = defineStoredValues(11, {
  byId: valuePerId(() => ''),
  /** Number of the last purchase whose confirmation was shown. */
  lastConfirmedPurchase: singleValue(98, () => ''),
  tutorialProgress: singleValue(99, () => ''),
});
export const RedeemedCodes = defineStoredValues(12, { byId: valuePerId(() => '') });
export const Mails = defineStoredValues(16, { byId: nullableValuePerId<StoredMail>() });
export const Stamina = defineStoredValues(19, {
  /** Time up to which stamina was restored automatically. */
  recoverTime: numberValue(2),
  /** Purchases that were paid with a rewarded ad. */
  adPurchases: resetDaily(numberValue(3)),
  paidPurchases: resetDaily(numberValue(4)),
});
export const FriendGifts = defineStoredValues(48, {
  received: resetDaily(numberValue(1)),
  given: resetDaily(numberValue(2)),
});
/** Unused so far: for rewards of rankings. */
export const RankAwards = defineStoredValues(15, {});

// ---- Tasks and their rewards.

/** Counters by task type. */
export const TaskProgress = defineStoredValues(14, { byId: counterPerId });
/** ID of the first list of claimed achievements. There are several, because each change sends a whole list. */
export const FIRST_ACHIEVEMENT_LIST = 10;
export const ClaimedTasks = defineStoredValues(26, {
  daily: resetDaily(listValue(1)),
  /** ID of the last list of achievements. */
  lastAchievementListId: numberValue(3, FIRST_ACHIEVEMENT_LIST),
  achievements: valuePerId((): number[] => []),
});
export const SignIn = defineStoredValues(22, {
  /** Number of days that count for the weekly rewards. */
  weeklyRewardDays: numberValue(1),
  /** Number of the current week, because each week has other rewards. */
  weekNumber: numberValue(2, /* default */ 1),
  lastTime: numberValue(3),
  /** Total number of days, which has separate rewards. */
  totalDays: numberValue(4),
  /** Number of the current cycle of rewards for `totalDays`. */
  cycleNumber: numberValue(5, /* default */ 1),
  claimedTotalDaysRewards: listValue(6),
});
export const WeeklyTarget = defineStoredValues(202, {
  /** ID of this week's target, or 0. */
  targetId: numberValue(1),
  endTime: numberValue(2),
  /** Number of times that all rewards were earned. */
  round: numberValue(3),
  /** Number of rewards earned in the current round. */
  rewardCount: numberValue(4),
  score: numberValue(5),
});
export const Medal = defineStoredValues(37, {
  /** Number of reached medals. */
  level: numberValue(1),
  /** Medals whose daily reward was claimed. */
  claimedDailyRewards: resetDaily(listValue(2)),
  completedTasks: listValue(3),
  /** Value of `level` at the start of the day. */
  levelAtDayStart: numberValue(4),
});
export const Handbook = defineStoredValues(40, {
  score: numberValue(0),
  /** Stars that were already added to the score. */
  hero: valuePerId((heroId) => ({ heroId, level: 0 })),
});

// ---- Battles.

export interface Team {
  formationId: number;
  battleForce: number;
  formationName: string;
  /** Hero IDs by slot. */
  heroIdList: readonly number[];
  skillList: readonly number[];
}
export const Teams = defineStoredValues(27, {
  byId: valuePerId(
    (formationId): Team => ({
      formationId,
      formationName: '',
      heroIdList: [],
      skillList: [],
      battleForce: 0,
    }),
  ),
});
export const Level = defineStoredValues(30, {
  /** Last level that the player has won. */
  lastWonLevel: numberValue(1),
  sweeps: resetDaily(numberValue(2)),
  /** Chapters whose final reward was claimed. */
  claimedChapterRewards: listValue(3),
  /** Stars of each level. */
  stars: listValue(4),
  /** Number of rewards that were doubled by ads. */
  adDoubledRewardCount: resetDaily(numberValue(6)),
  /** IDs of the claimed star rewards. Each list contains a range of 100 IDs: list 5 has 0 to 99, list 105 the next. */
  claimedStarRewards: valuePerId(
    (): number[] => [],
    (rangeIndex) => 100 * rangeIndex + 5,
  ),
});
export const TowerState = { idle: 1, running: 2 } as const;
export const Tower = defineStoredValues(38, {
  state: numberValue(1, TowerState.idle),
  /** Highest floor before the current run. */
  highestFloor: numberValue(2, /* default */ 1),
  /** Number of floors won in the current run. */
  round: numberValue(3),
  /** Number of times that the player has picked cards. */
  pickCount: numberValue(5),
  /** Cards to choose from. */
  offeredCards: listValue(6),
  pickedCards: listValue(7),
  monsterSkills: listValue<{ skillId: number; skillLevel: number }>(8),
  heroes: listValue(9),
  /** Floor whose table row applies to the current one. */
  tableFloor: numberValue(10, /* default */ 1),
});
/** Cards of battles, in lists of up to `CARDS_PER_LIST`. */
export const CardCollection = defineStoredValues(42, {
  rewarded: valuePerId(
    (): number[] => [],
    (i) => 20 + i,
  ),
  picked: valuePerId(
    (): number[] => [],
    (i) => 30 + i,
  ),
});
export const CARDS_PER_LIST = 50;

// ---- Castle with its training camps, smithy, outposts.

export interface StoredCamp {
  campLevel?: number;
  campType?: number;
  unlockTypeList?: readonly number[];
  /** Levels of camp skills, by the row that unlocks them. */
  skillInfoMap?: Readonly<Record<string, number>>;
  unlockRogueEventList?: readonly number[];
}
export const Camps = defineStoredValues(29, { byId: valuePerId((): StoredCamp => ({})) });
/** Equipment slots. */
export const EquipmentSlots = defineStoredValues(43, {
  byId: valuePerId((equipmentType) => ({ equipmentId: 0, equipmentType, equipmentLevel: 1 })),
});
/** Running research. There can be one in each `ResearchBranch`, whose values have the IDs 1 and 2, or 4 and 5. */
export const Research = defineStoredValues(24, {
  running: valuePerId(
    () => -1,
    (branch) => 3 * branch - 2,
  ),
  finishTime: valuePerId(
    () => 0,
    (branch) => 3 * branch - 1,
  ),
  watchedAdCount: resetDaily(numberValue(3)),
});
export const ResearchLevels = defineStoredValues(25, { byId: counterPerId });
export const Outposts = defineStoredValues(32, { byId: nullableValuePerId<OutpostInfo>() });
export interface StoredGuest {
  level: number;
  exp: number;
}
/** Guests of the tavern. */
export const Guests = defineStoredValues(44, {
  /** ID of the guest that the player has chosen. */
  selectedId: numberValue(0, /* default */ 1),
  byId: nullableValuePerId<StoredGuest>(),
});
export interface SoldierCard {
  /** True after the player has revealed the card. */
  showFlag: boolean;
  buyFlag: boolean;
  reward: string;
  /** Row ID in the table of the mercenary camp's offers. */
  mercenaryCampId: number;
}
export const SoldierStore = defineStoredValues(33, {
  goods: listValue<SoldierCard>(1),
  refreshTime: numberValue(2),
});
export interface MineCell {
  depth: number;
  index: number;
  configId: number;
  /** Number of hits that the cell still needs. 0: the cell is open. */
  brokenNum: number;
  reachable: boolean;
}
export const Mine = defineStoredValues(21, {
  /** Depth of the lowest visible line. */
  depth: numberValue(1, /* default */ 6),
  recoverTime: numberValue(2),
  /** Rewarded ads of today, for pickaxes, bombs and drills. */
  watchedAdCounts: resetDaily(singleValue(4, () => [0, 0, 0])),
  shopIndex: numberValue(5),
  shopTime: numberValue(6),
  /** The seven visible rows, top to bottom. */
  row: valuePerId(
    (): MineCell[] => [],
    (i) => 100 + i,
  ),
});

// ---- Shops and offers.

export interface StoredPool {
  /** Draws of today. */
  drawCount: number;
  /** Draws of today that were paid with a rewarded ad. */
  freeDrawCount: number;
  /** Total number of draws. */
  totalDrawCount: number;
  /** Draws that count towards a guaranteed reward, by its name. */
  guaranteeInfo: Record<string, number>;
}
export const LotteryPools = defineStoredValues(23, {
  byId: valuePerId(
    (): StoredPool => ({ drawCount: 0, freeDrawCount: 0, totalDrawCount: 0, guaranteeInfo: {} }),
  ),
});
interface StoredShop {
  shopId: number;
  /** Items on sale, in display order. */
  shopItemList: number[];
  /** Purchases by item. */
  shopItemBuyInfoMap: Record<string, { shopItemId: number; buyNum: number; buyTime: number }>;
}
export const Shops = defineStoredValues(28, {
  byId: valuePerId((shopId): StoredShop => ({ shopId, shopItemList: [], shopItemBuyInfoMap: {} })),
});
export interface Purchase {
  /** Serial number, starting at 1 for each player. */
  number: number;
  billId: number;
  /** 0 if paid with a voucher. */
  orderId: number;
  reward: string;
}
export const Purchases = defineStoredValues(34, {
  /** Bit mask of the products whose doubled first purchase was used. */
  usedFirstPurchaseBonuses: numberValue(1),
  /** The last purchases, for players who were offline at the time of delivery. */
  recentPurchases: listValue<Purchase>(2),
  /** Total number of purchases of a product. */
  byId: counterPerId,
});
/** Number of purchases of a product in the current period. */
export const PurchaseCounts = defineStoredValues(35, { byId: counterPerId });
export const FreePacks = defineStoredValues(208, { byId: counterPerId });
export interface PaidCard {
  endTime: number;
  lastTakeRewardTime: number;
  /** Number of paid daily rewards that were neither claimed nor sent by mail. */
  rewardsLeft?: number;
}
/** Paid cards by `PaidCardType`. */
export const PaidCards = defineStoredValues(201, {
  byId: valuePerId((): PaidCard => ({ endTime: 0, lastTakeRewardTime: 0 })),
});
export interface StoredPass {
  resetCount?: number;
  passportActiveList?: readonly number[];
  /** Highest claimed level, by track. */
  passportRewardInfo?: Readonly<Record<string, number>>;
}
export const Passes = defineStoredValues(203, { byId: valuePerId((): StoredPass => ({})) });
export const FirstPay = defineStoredValues(204, { payTime: numberValue(1), claimedDays: numberValue(2) });
/** Claimed rewards of each activity. */
export const RechargeRewards = defineStoredValues(205, { byId: valuePerId((): number[] => []) });
/** Piggy bank: diamonds from battles that the player can buy. */
export const PiggyBank = defineStoredValues(206, { diamondCount: numberValue(1) });
export interface LevelGift {
  packageId: number;
  endTime: number;
  buyFlag: number;
  rewardIndex?: number;
}
export const LevelGifts = defineStoredValues(207, { byId: nullableValuePerId<LevelGift>() });
export interface PopupOffer {
  packageId: number;
  packageEndTime: number;
}
/** Packs that are offered in a popup after certain events, such as a defeat. */
export const PopupOffers = defineStoredValues(209, { byId: nullableValuePerId<PopupOffer>() });
