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

const EFFECT_NAMES: Record<number, string> = {
  1: '藏宝海湾金币',
  2: '暗潮秘境英雄升级材料',
  3: '低语森林兵营升级材料',
  4: '全冒险建筑生产率提升',
  5: '战斗结算金币',
  6: '藏宝海湾生产效率',
  7: '暗潮秘境生产效率',
  8: '低语森林生产效率',
  9: '锻造速度', // Speed of research, which is done in the smithy.
  10: '矿镐恢复速度',
  11: '每日矿镐上限',
  12: '伐木场生产效率',
  13: '扫荡奖励提升率',
  14: '战斗2倍速',
  15: '每日扫荡次数增加',
  16: '每日深渊次数增加',
  17: '冒险存储上限增加',
  18: '雇佣兵营地刷新缩短',
  19: '出兵缩短',
};
/** Effects whose values are in basis points (0.01 %). */
const PERCENT_EFFECTS = [4, 5, 6, 7, 8, 9, 10, 12, 13, 18, 19];

export const getEconomyEffectName = (effect: number): string => EFFECT_NAMES[effect] ?? '';
export const formatPercent = (value: number): string => `${(value / 100).toFixed(2)}%`;
export const formatEconomyValue = (effect: number, value: number): string =>
  PERCENT_EFFECTS.includes(effect) ? formatPercent(value) : String(value);
