// What the player pays for, and the kinds of packs.

/** `functionID1` of a product; `functionID2` tells which one of the kind it is. */
export const Product = {
  ingots: 1,
  card: 2,
  pass: 3,
  pack: 4,
  goblet: 5,
  levelGift: 6,
  firstPay: 7,
} as const;

/** This pass rises by the stamina that is spent. */
export const PermitsGroup = { Physical: 1 } as const;

export const CardType = { privilege: 1, month: 2 } as const;

/** `activityID` of a pack. Those of a week belong to its target, which has the same number. */
export const PackKind = {
  daily: 1,
  weekly: 2,
  monthly: 3,
  heroesWeek: 4,
  mineWeek: 5,
  afterFirstPay: 6,
  outfits: 8,
  offers: 9,
  service: 10,
} as const;
/** Packs of the kind `service`: thanks for bringing the game along. */
export const ServicePack = { entry: 54001, desktop: 54002, report: 54003 } as const;
