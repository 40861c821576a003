/** Publishing platforms, with the names that their SDKs report. */
export const PlatformTypeEnum = {
  douyin: 'douyinwx',
  wx: 'orvawx',
  pemuwx: 'pemuwx',
  orvaH5: 'orvaH5',
  zelbrin: 'zelbrin',
} as const;
