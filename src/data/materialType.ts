/** Types of everything that players can own. */
export const MaterialType = {
  MONEY: 1,
  ITEM: 2,
  CHEST: 3,
  PROFILE_PICTURE: 4,
  PROFILE_FRAME: 5,
  HERO: 6,
  TACTICS: 7,
  BUFF: 8,
  FASHION: 9,
  EQUIP: 10,
  GEM: 11,
} as const;
