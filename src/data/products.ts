// Types of products that players pay for, and of packs.

/** Prices that aren't paid with materials. `ad` requires a rewarded ad. */
export const SpecialPrice = { free: '-1', ad: '-2' } as const;

/** Values of `functionID1` of a product. `functionID2` is the ID within that type. */
export const ProductKind = {
  diamonds: 1,
  card: 2,
  pass: 3,
  pack: 4,
  piggyBank: 5,
  levelGift: 6,
  firstPay: 7,
} as const;

/** Group of the pass whose level rises with spent stamina. */
export const PermitsGroup = { Physical: 1 } as const;

export const PaidCardType = { privilege: 1, month: 2 } as const;

/** Kinds of weekly targets. Weeks with points for heroes and for ore alternate. */
export const WeeklyTargetKind = { heroes: 4, mine: 5 } as const;
/** Values of `activityID` of a pack. Packs of a weekly target share its ID. */
export const PackKind = {
  daily: 1,
  weekly: 2,
  monthly: 3,
  heroesWeek: WeeklyTargetKind.heroes,
  mineWeek: WeeklyTargetKind.mine,
  afterFirstPay: 6,
  fashion: 8,
  offers: 9,
  platform: 10,
} as const;
/** IDs of the packs of kind `platform`: rewards for opening the game by its shortcuts, and for sharing it. */
export const PlatformPack = { sidebar: 54001, desktopShortcut: 54002, battleShare: 54003 } as const;
