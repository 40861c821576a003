// All stored values of a player, with their types, IDs and default values. Shared by client and server.

import type { MailCell } from '../protocol/records/mailCell';
import type { OutpostInfo } from './adventureData';
import { MaterialType } from './materialType';
import {
  cellPerId,
  counterPerId,
  defineStoredCells,
  listCell,
  nullableCellPerId,
  numberCell,
  resetDaily,
  singleCell,
} from './storedCells';

export const Global = defineStoredCells(0, {
  /** Number of players that this one has invited. */
  invitedCount: numberCell(1),
  /** ID of the selected team. */
  selectedTeam: numberCell(3),
  experience: numberCell(4),
  /** All heroes that the player has ever owned. */
  heroKinds: listCell(8),
  /** Number of claimed handbook rewards. */
  handbookTier: numberCell(9),
  shares: resetDaily(numberCell(10)),
  renames: numberCell(13),
  /** Highest step that the player has reached in the tutorial. */
  guideStep: numberCell(16),
  /** ID of the running battle, whose result hasn't arrived yet. */
  runningBattle: numberCell(17),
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
export interface StoredTactic {
  mId: number;
  skillId: number;
  /** 0 until the tactic was learnt by completing its tasks. */
  level: number;
  exp: number;
  completedTaskList: number[];
}
export interface StoredEquip {
  mId: number;
  /** 1: equipped. */
  wearState: number;
}
export interface StoredGem {
  mId: number;
  count: number;
  newFlag: number;
  entryId: number;
  /** 1: one gem of this stack is in an equip. */
  wearFlag: number;
  lockFlag: number;
}
export const Money = defineStoredCells(1, { at: counterPerId });
export const Items = defineStoredCells(2, { at: counterPerId });
export const Chests = defineStoredCells(6, { at: counterPerId });
export const Heads = defineStoredCells(3, { at: nullableCellPerId<StoredTimedItem>() });
export const HeadFrames = defineStoredCells(4, { at: nullableCellPerId<StoredTimedItem>() });
export const Buffs = defineStoredCells(41, { at: nullableCellPerId<StoredTimedItem>() });
export const Heroes = defineStoredCells(5, { at: nullableCellPerId<StoredHero>() });
export const Tactics = defineStoredCells(39, {
  at: cellPerId((id): StoredTactic => ({ mId: id, skillId: id, level: 0, exp: 0, completedTaskList: [] })),
});
export const Fashions = defineStoredCells(45, { at: nullableCellPerId<{ mId: number }>() });
export const Equips = defineStoredCells(46, { at: nullableCellPerId<StoredEquip>() });
export const Gems = defineStoredCells(47, { at: nullableCellPerId<StoredGem>() });

/** Cells of materials that are counted, by material type. */
export const countedMaterials: Record<number, typeof Money | undefined> = {
  [MaterialType.MONEY]: Money,
  [MaterialType.ITEM]: Items,
  [MaterialType.CHEST]: Chests,
};
/** Cells of materials that expire, by material type. */
export const timedMaterials: Record<number, typeof Heads | undefined> = {
  [MaterialType.HEAD]: Heads,
  [MaterialType.HEAD_FRAME]: HeadFrames,
  [MaterialType.BUFF]: Buffs,
};

// ---- Account.

/** Settings of the client, which the server only stores. */
export const Settings = defineStoredCells(11, {
  at: cellPerId(() => ''),
  /** Number of the last purchase whose confirmation was shown. */
  lastConfirmedPurchase: singleCell(98, () => ''),
  guide: singleCell(99, () => ''),
});
export const RedeemedCodes = defineStoredCells(12, { at: cellPerId(() => '') });
export const Mails = defineStoredCells(16, { at: nullableCellPerId<MailCell>() });
export const Stamina = defineStoredCells(19, {
  /** Time up to which stamina was restored automatically. */
  recoverTime: numberCell(2),
  /** Purchases that were paid with a rewarded ad. */
  adPurchases: resetDaily(numberCell(3)),
  paidPurchases: resetDaily(numberCell(4)),
});
export const FriendGifts = defineStoredCells(48, {
  received: resetDaily(numberCell(1)),
  given: resetDaily(numberCell(2)),
});
/** Unused so far: for rewards of rankings. */
export const RankAwards = defineStoredCells(15, {});

// ---- Tasks and their rewards.

/** Counters by task type. */
export const TaskProgress = defineStoredCells(14, { at: counterPerId });
/** Claimed achievements are stored in several lists, whose IDs start here. */
export const FIRST_ACHIEVEMENT_LIST = 10;
export const ClaimedTasks = defineStoredCells(26, {
  daily: resetDaily(listCell(1)),
  /** ID of the last list of achievements. */
  lastAchievements: numberCell(3, FIRST_ACHIEVEMENT_LIST),
  achievements: cellPerId((): number[] => []),
});
export const SignIn = defineStoredCells(22, {
  /** Number of days that count for the weekly rewards. */
  count: numberCell(1),
  /** Number of the current week, because each week has other rewards. */
  phase: numberCell(2, 1),
  lastTime: numberCell(3),
  /** Total number of days, which has separate rewards. */
  total: numberCell(4),
  /** Like `phase`, for the rewards for `total`. */
  totalPhase: numberCell(5, 1),
  /** Claimed rewards for `total`. */
  claimedIds: listCell(6),
});
export const WeeklyTarget = defineStoredCells(202, {
  /** ID of this week's target, or 0. */
  targetId: numberCell(1),
  endTime: numberCell(2),
  /** Number of times that all rewards were earned. */
  round: numberCell(3),
  /** Number of rewards earned in the current round. */
  rewardCount: numberCell(4),
  score: numberCell(5),
});
export const Medal = defineStoredCells(37, {
  /** Number of reached medals. */
  level: numberCell(1),
  /** Medals whose daily reward was claimed. */
  daily: resetDaily(listCell(2)),
  /** Completed tasks. */
  tasks: listCell(3),
  /** Value of `level` at the start of the day. */
  levelAtDayStart: numberCell(4),
});
export const Handbook = defineStoredCells(40, {
  score: numberCell(0),
  /** Stars that were already added to the score. */
  hero: cellPerId((heroId) => ({ heroId, level: 0 })),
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
export const Teams = defineStoredCells(27, {
  at: cellPerId(
    (formationId): Team => ({
      formationId,
      formationName: '',
      heroIdList: [],
      skillList: [],
      battleForce: 0,
    }),
  ),
});
export const Level = defineStoredCells(30, {
  /** Last level that the player has won. */
  passed: numberCell(1),
  sweeps: resetDaily(numberCell(2)),
  /** Chapters whose final reward was claimed. */
  chapters: listCell(3),
  /** Stars of each level. */
  stars: listCell(4),
  /** Number of rewards that were doubled by ads. */
  adDoubles: resetDaily(numberCell(6)),
  /** IDs of the claimed star rewards. Each cell contains a range of 100 IDs: cell 5 has 0 to 99, cell 105 the next. */
  claimedStarRewards: cellPerId(
    (): number[] => [],
    (rangeIndex) => 100 * rangeIndex + 5,
  ),
});
export const TowerState = { idle: 1, running: 2 } as const;
export const Tower = defineStoredCells(38, {
  state: numberCell(1, TowerState.idle),
  /** Highest floor before the current run. */
  highestFloor: numberCell(2, 1),
  /** Number of floors won in the current run. */
  round: numberCell(3),
  /** Number of times that the player has picked cards. */
  pickCount: numberCell(5),
  /** Cards to choose from. */
  offeredCards: listCell(6),
  pickedCards: listCell(7),
  monsterSkills: listCell<{ skillId: number; skillLevel: number }>(8),
  heroes: listCell(9),
  chapter: numberCell(10, 1),
});
/** Cards of battles. When a cell is full, the list continues in the next one. */
export const CardCollection = defineStoredCells(42, {
  rewarded: cellPerId(
    (): number[] => [],
    (i) => 20 + i,
  ),
  picked: cellPerId(
    (): number[] => [],
    (i) => 30 + i,
  ),
});
export const CARDS_PER_CELL = 50;

// ---- Castle, smithy, outposts.

export interface StoredCamp {
  campLevel?: number;
  campType?: number;
  unlockTypeList?: readonly number[];
  /** Levels of camp skills, by the row that unlocks them. */
  skillInfoMap?: Readonly<Record<string, number>>;
  unlockRogueEventList?: readonly number[];
}
export const Camps = defineStoredCells(29, { at: cellPerId((): StoredCamp => ({})) });
/** Equipment slots. */
export const EquipSlots = defineStoredCells(43, {
  at: cellPerId((equipmentType) => ({ equipmentId: 0, equipmentType, equipmentLevel: 1 })),
});
/** Running research. There can be one in each `ResearchBranch`, whose cells have the IDs 1 and 2, or 4 and 5. */
export const Research = defineStoredCells(24, {
  running: cellPerId(
    () => -1,
    (branch) => 3 * branch - 2,
  ),
  finishTime: cellPerId(
    () => 0,
    (branch) => 3 * branch - 1,
  ),
  ads: resetDaily(numberCell(3)),
});
export const ResearchLevels = defineStoredCells(25, { at: counterPerId });
export const Outposts = defineStoredCells(32, { at: nullableCellPerId<OutpostInfo>() });
export interface StoredGuest {
  level: number;
  exp: number;
}
export const Guests = defineStoredCells(44, {
  inUse: numberCell(0, 1),
  at: nullableCellPerId<StoredGuest>(),
});
export interface SoldierCard {
  showFlag: boolean;
  buyFlag: boolean;
  reward: string;
  /** ID in the table of soldiers for hire. */
  mercenaryCampId: number;
}
export const SoldierStore = defineStoredCells(33, {
  goods: listCell<SoldierCard>(1),
  refreshTime: numberCell(2),
});
export interface MineCell {
  depth: number;
  index: number;
  configId: number;
  /** Remaining hits. 0: the cell is open. */
  brokenNum: number;
  reachable: boolean;
}
export const Mine = defineStoredCells(21, {
  /** Depth of the lowest visible line. */
  depth: numberCell(1, 6),
  recoverTime: numberCell(2),
  /** Rewarded ads of today, for pickaxes, bombs and drills. */
  ads: resetDaily(singleCell(4, () => [0, 0, 0])),
  shopIndex: numberCell(5),
  shopTime: numberCell(6),
  /** The seven visible lines, top to bottom. */
  line: cellPerId(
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
export const LotteryPools = defineStoredCells(23, {
  at: cellPerId((): StoredPool => ({ drawCount: 0, freeDrawCount: 0, totalDrawCount: 0, guaranteeInfo: {} })),
});
interface StoredShop {
  shopId: number;
  /** Items on sale, in display order. */
  shopItemList: number[];
  /** Purchases by item. */
  shopItemBuyInfoMap: Record<string, { shopItemId: number; buyNum: number; buyTime: number }>;
}
export const Shops = defineStoredCells(28, {
  at: cellPerId((shopId): StoredShop => ({ shopId, shopItemList: [], shopItemBuyInfoMap: {} })),
});
export interface Purchase {
  number: number;
  billId: number;
  /** 0 if paid with a voucher. */
  orderId: number;
  chargeConfigId: number;
  reward: string;
}
export const Bills = defineStoredCells(34, {
  /** Bit mask of the products whose doubled first purchase was used. */
  doubled: numberCell(1),
  /** The last purchases, for players who were offline at the time of delivery. */
  last: listCell<Purchase>(2),
  at: counterPerId,
});
/** Purchases of a product in the current period. */
export const BillLimits = defineStoredCells(35, { at: counterPerId });
export const FreePacks = defineStoredCells(208, { at: counterPerId });
export interface PaidCard {
  endTime: number;
  lastTakeRewardTime: number;
  /** Number of paid daily rewards that were neither claimed nor sent by mail. */
  rewardsLeft?: number;
}
/** Paid cards by `CardType`. */
export const PaidCards = defineStoredCells(201, {
  at: cellPerId((): PaidCard => ({ endTime: 0, lastTakeRewardTime: 0 })),
});
export interface StoredPass {
  resetCount?: number;
  passportActiveList?: readonly number[];
  /** Highest claimed level, by track. */
  passportRewardInfo?: Readonly<Record<string, number>>;
}
export const Passes = defineStoredCells(203, { at: cellPerId((): StoredPass => ({})) });
export const FirstPay = defineStoredCells(204, { payTime: numberCell(1), claimedDays: numberCell(2) });
/** Claimed rewards of each activity. */
export const RechargeRewards = defineStoredCells(205, { at: cellPerId((): number[] => []) });
/** Diamonds that the goblet has collected for the player. */
export const GemGoblet = defineStoredCells(206, { stored: numberCell(1) });
export interface LevelGift {
  packageId: number;
  endTime: number;
  buyFlag: number;
  rewardIndex?: number;
}
export const LevelGifts = defineStoredCells(207, { at: nullableCellPerId<LevelGift>() });
export interface PushGift {
  packageId: number;
  packageEndTime: number;
}
export const PushGifts = defineStoredCells(209, { at: nullableCellPerId<PushGift>() });
