import type { TableWithIds } from './rows';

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

/** For each type of material, the table that defines them. */
export const materialTables: Record<number, TableWithIds> = {
  [MaterialType.MONEY]: 'basicCurrency',
  [MaterialType.ITEM]: 'basicItems',
  [MaterialType.CHEST]: 'randomItems',
  [MaterialType.PROFILE_PICTURE]: 'headItems',
  [MaterialType.PROFILE_FRAME]: 'headFrameItems',
  [MaterialType.HERO]: 'heroItems',
  [MaterialType.TACTICS]: 'fightSkillItems',
  [MaterialType.BUFF]: 'buffItems',
  [MaterialType.FASHION]: 'fashionSetting',
  [MaterialType.EQUIP]: 'equipItems',
  [MaterialType.GEM]: 'gemItems',
};
