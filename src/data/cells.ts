// What is stored of a player: under which type and id it lies, and what it is. Client and server use the same words.

import { createDuplicateCheck } from '../base/duplicateCheck';
import type { Cell, CellType } from '../base/ids';
import type { MailCell } from '../protocol/records/mailCell';
import type { OutpostInfo } from './adventureData';
import { MaterialType } from './materialType';

type CellFactory<T> = (type: CellType) => T;
const value =
  <T>(id: number, missing: () => T): CellFactory<Cell<T>> =>
  (type) => ({ type, id, defaultValue: missing });
const number = (id: number, missing = 0) => value(id, () => missing);
const list = <T = number>(id: number) => value<T[]>(id, () => []);
/** A cell for each hero, shop, mail … `place` is its id where that is another number. */
export const cellPerId =
  <T>(missing: (of: number) => T, place = (of: number): number => of): CellFactory<(of: number) => Cell<T>> =>
  (type) =>
  (of) => ({ type, id: place(of), defaultValue: missing.bind(null, of) });
const count = cellPerId(() => 0);
/** A cell for each thing, null while there is none. */
const nullableCellPerId = <T>() => cellPerId<T | null>(() => null);

/** Emptied when a new day begins. Of `Pools` and others only a part is: server/rules/common/dailyReset.ts. */
export const dailyCells: Cell<any>[] = [];
const resetDaily =
  <T>(member: CellFactory<Cell<T>>): CellFactory<Cell<T>> =>
  (type) => {
    const cell = member(type);
    dailyCells.push(cell);
    return cell;
  };

const takeType = createDuplicateCheck('type');

export function cells<M extends Record<string, CellFactory<unknown>>>(type: number, members: M) {
  takeType(type, `{ ${Object.keys(members).join(', ')} }`);
  const takeId = createDuplicateCheck('id');
  const made = Object.entries(members).map(([name, member]) => {
    const cell = member(type as CellType);
    if (typeof cell === 'object') takeId((cell as Cell<unknown>).id, name);
    return [name, cell];
  });
  return { type, ...Object.fromEntries(made) } as { readonly type: CellType } & {
    readonly [Name in keyof M]: ReturnType<M[Name]>;
  };
}

export const Global = cells(0, {
  invited: number(1),
  /** Which of the teams fights. */
  team: number(3),
  experience: number(4),
  /** Every hero that was ever won. */
  heroKinds: list(8),
  handbookTier: number(9),
  shares: resetDaily(number(10)),
  renames: number(13),
  guideStep: number(16),
  /** The battle that goes on: its end hasn't come yet. */
  battle: number(17),
});

// ---- Materials. What is not counted has a number of its own, or that of its kind.

interface TimedCell {
  mId: number;
  expiredTime: number;
}
export interface HeroCell {
  mId: number;
  heroStar: number;
  heroPiece: number;
  force: number;
}
export interface TacticsCell {
  mId: number;
  skillId: number;
  /** 0 until its tasks are done, and it is learnt. */
  level: number;
  exp: number;
  completedTaskList: number[];
}
export interface EquipCell {
  mId: number;
  /** 1: it is worn. */
  wearState: number;
}
export interface GemCell {
  mId: number;
  count: number;
  newFlag: number;
  entryId: number;
  /** 1: one gem of this stack sits in a piece of equipment. */
  wearFlag: number;
  lockFlag: number;
}
export const Money = cells(1, { at: count });
export const Items = cells(2, { at: count });
export const Chests = cells(6, { at: count });
export const Heads = cells(3, { at: nullableCellPerId<TimedCell>() });
export const HeadFrames = cells(4, { at: nullableCellPerId<TimedCell>() });
export const Buffs = cells(41, { at: nullableCellPerId<TimedCell>() });
export const Heroes = cells(5, { at: nullableCellPerId<HeroCell>() });
export const Tactics = cells(39, {
  at: cellPerId((id): TacticsCell => ({ mId: id, skillId: id, level: 0, exp: 0, completedTaskList: [] })),
});
export const Fashions = cells(45, { at: nullableCellPerId<{ mId: number }>() });
export const Equips = cells(46, { at: nullableCellPerId<EquipCell>() });
export const Gems = cells(47, { at: nullableCellPerId<GemCell>() });

/** By type of material: what is counted, and what ends with time. */
export const countedMaterials: Record<number, typeof Money | undefined> = {
  [MaterialType.MONEY]: Money,
  [MaterialType.ITEM]: Items,
  [MaterialType.CHEST]: Chests,
};
export const timedMaterials: Record<number, typeof Heads | undefined> = {
  [MaterialType.HEAD]: Heads,
  [MaterialType.HEAD_FRAME]: HeadFrames,
  [MaterialType.BUFF]: Buffs,
};

// ---- The player's own.

/** Texts of the client, which the server only stores. */
export const Settings = cells(11, {
  at: cellPerId(() => ''),
  /** Number of the last purchase that the player was thanked for. */
  thanked: value(98, () => ''),
  guide: value(99, () => ''),
});
export const RedeemedCodes = cells(12, { at: cellPerId(() => '') });
export const Mails = cells(16, { at: nullableCellPerId<MailCell>() });
export const Stamina = cells(19, {
  recoverTime: number(2),
  byAd: resetDaily(number(3)),
  byPurchase: resetDaily(number(4)),
});
export const FriendGifts = cells(48, { received: resetDaily(number(1)), given: resetDaily(number(2)) });
export const RankAwards = cells(15, {});

// ---- What was done, and what it brought.

/** Counters by type of task. */
export const TaskProgress = cells(14, { at: count });
/** Claimed achievements fill one list after another, from this number on. */
export const FIRST_ACHIEVEMENT_LIST = 10;
export const ClaimedTasks = cells(26, {
  daily: resetDaily(list(1)),
  lastAchievements: number(3, FIRST_ACHIEVEMENT_LIST),
  achievements: cellPerId((): number[] => []),
});
export const Sign = cells(22, {
  count: number(1),
  phase: number(2, 1),
  lastTime: number(3),
  /** All days together, whose rewards come in rounds too. */
  total: number(4),
  totalPhase: number(5, 1),
  claimed: list(6),
});
export const Weekly = cells(202, {
  activity: number(1),
  endTime: number(2),
  round: number(3),
  reward: number(4),
  score: number(5),
});
export const Medal = cells(37, {
  level: number(1),
  daily: resetDaily(list(2)),
  tasks: list(3),
  /** The medal's level when the day began. */
  past: number(4),
});
export const Handbook = cells(40, {
  score: number(0),
  /** Stars that have been scored. */
  hero: cellPerId((heroId) => ({ heroId, level: 0 })),
});

// ---- Fights.

export interface Team {
  formationId: number;
  battleForce: number;
  formationName: string;
  /** By slot. */
  heroIdList: readonly number[];
  skillList: readonly number[];
}
export const Teams = cells(27, {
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
export const Level = cells(30, {
  passed: number(1),
  sweeps: resetDaily(number(2)),
  chapters: list(3),
  stars: list(4),
  adDoubles: resetDaily(number(6)),
  /** Ids of the star rewards that were claimed. Each cell holds those of a hundred ids. */
  claimed: cellPerId(
    (): number[] => [],
    (hundred) => 100 * hundred + 5,
  ),
});
export const TowerState = { resting: 1, running: 2 } as const;
export const Tower = cells(38, {
  state: number(1, TowerState.resting),
  /** Highest floor that was reached before this run. */
  top: number(2, 1),
  round: number(3),
  picks: number(5),
  offer: list(6),
  picked: list(7),
  monsterSkills: list<{ skillId: number; skillLevel: number }>(8),
  heroes: list(9),
  chapter: number(10, 1),
});
/** Cards of battles: a list goes on in the next cell when this one is full. */
export const Cards = cells(42, {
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

export interface CampCell {
  campLevel?: number;
  campType?: number;
  unlockTypeList?: readonly number[];
  /** Camp skills by the row that unlocks them. */
  skillInfoMap?: Readonly<Record<string, number>>;
  unlockRogueEventList?: readonly number[];
}
export const Camps = cells(29, { at: cellPerId((): CampCell => ({})) });
/** The places of what the player wears. */
export const EquipSlots = cells(43, {
  at: cellPerId((equipmentType) => ({ equipmentId: 0, equipmentType, equipmentLevel: 1 })),
});
/** One research at a time in each `ResearchBranch`. */
export const Research = cells(24, {
  running: cellPerId(
    () => -1,
    (branch) => 3 * branch - 2,
  ),
  finishTime: cellPerId(
    () => 0,
    (branch) => 3 * branch - 1,
  ),
  ads: resetDaily(number(3)),
});
export const ResearchLevels = cells(25, { at: count });
export const Outposts = cells(32, { at: nullableCellPerId<OutpostInfo>() });
export interface GuestCell {
  level: number;
  exp: number;
}
export const Guests = cells(44, {
  inUse: number(0, 1),
  at: nullableCellPerId<GuestCell>(),
});
export interface SoldierCard {
  showFlag: boolean;
  buyFlag: boolean;
  reward: string;
  /** Row of the goods. */
  mercenaryCampId: number;
}
export const Soldiers = cells(33, { goods: list<SoldierCard>(1), refreshTime: number(2) });
export interface MineCell {
  depth: number;
  index: number;
  configId: number;
  /** Blows that are left; 0 is a hole. */
  brokenNum: number;
  reachable: boolean;
}
export const Mine = cells(21, {
  /** Depth of the lowest line that is seen. */
  depth: number(1, 6),
  recoverTime: number(2),
  /** Videos that were watched today: for picks, bombs and drills. */
  ads: resetDaily(value(4, () => [0, 0, 0])),
  shopIndex: number(5),
  shopTime: number(6),
  /** The seven visible lines, from above. */
  line: cellPerId(
    (): MineCell[] => [],
    (i) => 100 + i,
  ),
});

// ---- Shops and offers.

export interface PoolCell {
  /** Draws of today, and those of them that a video has paid. */
  drawCount: number;
  freeDrawCount: number;
  /** Draws of all days. */
  totalDrawCount: number;
  /** Draws that count towards a sure success, by its name. */
  guaranteeInfo: Record<string, number>;
}
export const Pools = cells(23, {
  at: cellPerId((): PoolCell => ({ drawCount: 0, freeDrawCount: 0, totalDrawCount: 0, guaranteeInfo: {} })),
});
interface ShopCell {
  shopId: number;
  /** Goods on sale, in order. */
  shopItemList: number[];
  /** What the player has bought of them. */
  shopItemBuyInfoMap: Record<string, { shopItemId: number; buyNum: number; buyTime: number }>;
}
export const Shops = cells(28, {
  at: cellPerId((shopId): ShopCell => ({ shopId, shopItemList: [], shopItemBuyInfoMap: {} })),
});
export interface Purchase {
  number: number;
  billId: number;
  /** 0 when a voucher has paid. */
  orderId: number;
  chargeConfigId: number;
  reward: string;
}
export const Bills = cells(34, {
  /** One bit for each product whose doubled first purchase is used up. */
  doubled: number(1),
  /** The last purchases, for players who were away when they were delivered. */
  last: list<Purchase>(2),
  at: count,
});
/** Purchases in the running period of a product. */
export const BillLimits = cells(35, { at: count });
export const FreePacks = cells(208, { at: count });
export interface PaidCard {
  endTime: number;
  lastTakeRewardTime: number;
  /** So many daily rewards were paid for, and have neither been taken nor come by letter. */
  rewardsLeft?: number;
}
/** 1 privilege, 2 month. */
export const PaidCards = cells(201, {
  at: cellPerId((): PaidCard => ({ endTime: 0, lastTakeRewardTime: 0 })),
});
export interface PassCell {
  resetCount?: number;
  passportActiveList?: readonly number[];
  /** Highest level that was claimed, by track. */
  passportRewardInfo?: Readonly<Record<string, number>>;
}
export const Passes = cells(203, { at: cellPerId((): PassCell => ({})) });
export const FirstPay = cells(204, { payTime: number(1), claimedDays: number(2) });
/** Claimed steps of each activity. */
export const Recharges = cells(205, { at: cellPerId((): number[] => []) });
export const Goblet = cells(206, { stored: number(1) });
export interface LevelGift {
  packageId: number;
  endTime: number;
  buyFlag: number;
  rewardIndex?: number;
}
export const LevelGifts = cells(207, { at: nullableCellPerId<LevelGift>() });
export interface PushGift {
  packageId: number;
  packageEndTime: number;
}
export const PushGifts = cells(209, { at: nullableCellPerId<PushGift>() });
