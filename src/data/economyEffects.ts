// Effects of research, medals, guests, cards and potions on the economy.

import { VentureType } from './adventureData';

export const EconomyEffect = {
  allOutposts: 4,
  treasureBay: 6,
  darkTide: 7,
  whisperingForest: 8,
  researchSpeed: 9,
  pickaxeSpeed: 10,
  pickaxeLimit: 11,
  sawmill: 12,
  sweepReward: 13,
  soldierStoreRefresh: 18,
  dispatchSpeed: 19,
} as const;
/** Effects on a single outpost, by its ID. */
export const outpostEffects: Record<number, number> = {
  [VentureType.CBHW]: EconomyEffect.treasureBay,
  [VentureType.ACMJ]: EconomyEffect.darkTide,
  [VentureType.DYSL]: EconomyEffect.whisperingForest,
  [VentureType.FMC]: EconomyEffect.sawmill,
};

/** Names of all effects. Values of percentages are in basis points (0.01 %). */
const EFFECTS: Record<number, { name: string; isPercentage?: true }> = {
  1: { name: '藏宝海湾金币' },
  2: { name: '暗潮秘境英雄升级材料' },
  3: { name: '低语森林兵营升级材料' },
  4: { name: '全冒险建筑生产率提升', isPercentage: true },
  5: { name: '战斗结算金币', isPercentage: true },
  6: { name: '藏宝海湾生产效率', isPercentage: true },
  7: { name: '暗潮秘境生产效率', isPercentage: true },
  8: { name: '低语森林生产效率', isPercentage: true },
  // Speed of research, which is done in the smithy.
  9: { name: '锻造速度', isPercentage: true },
  10: { name: '矿镐恢复速度', isPercentage: true },
  11: { name: '每日矿镐上限' },
  12: { name: '伐木场生产效率', isPercentage: true },
  13: { name: '扫荡奖励提升率', isPercentage: true },
  14: { name: '战斗2倍速' },
  15: { name: '每日扫荡次数增加' },
  16: { name: '每日深渊次数增加' },
  17: { name: '冒险存储上限增加' },
  18: { name: '雇佣兵营地刷新缩短', isPercentage: true },
  19: { name: '出兵缩短', isPercentage: true },
};

export const getEconomyEffectName = (effect: number): string => EFFECTS[effect]?.name ?? '';
export const formatPercent = (value: number): string => `${(value / 100).toFixed(2)}%`;
export const formatEconomyValue = (effect: number, value: number): string =>
  EFFECTS[effect]?.isPercentage ? formatPercent(value) : String(value);
