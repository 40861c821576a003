/** Publishing platforms that show the game, by the names that they give themselves. */
export const PlatformTypeEnum = {
  douyin: 'douyinwx',
  wx: 'orvawx',
  pemuwx: 'pemuwx',
  orvaH5: 'orvaH5',
  zelbrin: 'zelbrin',
} as const;
