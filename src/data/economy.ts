// Economy outside battles: the output of outposts, and the duration of everything that takes time.

import { MINUTE_MS } from '../base/dateUtil';
import type { PlayerDataReader } from '../base/ids';
import { AdventureData, ALL_OUTPOSTS, getOutpostBonus, type OutpostInfo } from './adventureData';
import {
  type BonusSums,
  getCardEconomyBonuses,
  getGuestEconomyBonuses,
  getMedalBonuses,
  getPotionEconomyBonuses,
  getResearchBonuses,
  hasPaidCard,
} from './bonuses';
import { EconomyEffect, outpostEffects } from './economyEffects';
import { FurnaceData, MineCaveData, SoldierStoreData } from './featureData';
import { getReachedLevel } from './levelData';
import { PaidCardType } from './products';
import { ResearchTarget } from './research';
import { ResearchLevels } from './storedValues';
import { splitNumbers } from './tables';

/** Sources of an outpost's output. "P" at the end of a name means percentage. */
export const OutputKind = {
  Base: 1,
  Level: 2,
  LevelP: 3,
  HeroPowerP: 4,
  FurnaceP: 6,
  MedalUpAddP: 8,
  MonthCardP: 9,
  /** Guests of the bar. */
  Bartenders: 10,
} as const;
/** Kinds that are amounts. All others increase the sum of these by a percentage, in basis points. */
const AMOUNT_KINDS: number[] = [OutputKind.Base, OutputKind.Level];
const DISPLAYED_OUTPUT_KINDS = [
  OutputKind.Base,
  OutputKind.MedalUpAddP,
  OutputKind.FurnaceP,
  OutputKind.HeroPowerP,
  OutputKind.MonthCardP,
] as const;
/** Kinds that the outpost screen lists by name. */
export type DisplayedOutputKind = (typeof DISPLAYED_OUTPUT_KINDS)[number];

type BonusSource = (playerData: PlayerDataReader, now: number) => BonusSums;
/** All sources of economy bonuses. Add new ones to `getOutputBreakdown`, too. */
const bonusSources = {
  medals: (playerData) => getMedalBonuses(playerData, 'buildingAdd1'),
  research: (playerData) => getResearchBonuses(playerData, ResearchTarget.economy),
  monthCard: (playerData, now) =>
    hasPaidCard(playerData, PaidCardType.month, now) ? getCardEconomyBonuses(PaidCardType.month) : {},
  guests: getGuestEconomyBonuses,
  potions: getPotionEconomyBonuses,
} satisfies Record<string, BonusSource>;

/** Returns the sum of all bonuses for an `EconomyEffect`. */
export function getEconomyBonus(playerData: PlayerDataReader, effect: number, now: number): number {
  let sum = 0;
  for (const getBonuses of Object.values<BonusSource>(bonusSources))
    sum += getBonuses(playerData, now)[effect] ?? 0;
  return sum;
}
/** Returns the factor for a bonus in basis points: 1.5 for 5000. */
const toFactor = (basisPoints: number): number => 1 + basisPoints / 10000;

export interface OutputContribution {
  type: number;
  value: number;
  /** True if the contribution is listed on the screen. */
  isShow: boolean;
}
/**
 * Returns what contributes to an outpost's output, in display order. `heroPower` is the total power of the heroes at the
 * outpost. Potions aren't included, because they would also increase the output of the hours before they were used.
 */
export function getOutputBreakdown(
  playerData: PlayerDataReader,
  { adventureId: id, adventureLevel: level }: Pick<OutpostInfo, 'adventureId' | 'adventureLevel'>,
  heroPower: number,
  now: number,
): OutputContribution[] {
  if (level < 1) return [];
  const mainLevel = getReachedLevel(playerData);
  const { instance: data } = AdventureData;
  // `props` has the form "0:0:output".
  const baseOutput = Number(data.getVentureLvCfg(id, level)?.props.split(':')[2] ?? 0);
  const getBonus = (source: BonusSource): number => {
    const sums = source(playerData, now);
    return (sums[outpostEffects[id]] ?? 0) + (sums[EconomyEffect.allOutposts] ?? 0);
  };
  const contributions = [
    { type: OutputKind.Base, value: baseOutput },
    // Won levels increase the output of all outposts by a percentage, and that of single ones by an amount.
    { type: OutputKind.LevelP, value: getOutpostBonus(ALL_OUTPOSTS, mainLevel) },
    { type: OutputKind.Level, value: id === ALL_OUTPOSTS ? 0 : getOutpostBonus(id, mainLevel) },
    { type: OutputKind.MedalUpAddP, value: getBonus(bonusSources.medals) },
    { type: OutputKind.FurnaceP, value: getBonus(bonusSources.research) },
    { type: OutputKind.HeroPowerP, value: data.getAdventurePowerAdd(heroPower) },
    { type: OutputKind.MonthCardP, value: getBonus(bonusSources.monthCard) },
    { type: OutputKind.Bartenders, value: getBonus(bonusSources.guests) },
  ];
  return contributions.map(({ type, value }) => ({
    type,
    value,
    isShow: DISPLAYED_OUTPUT_KINDS.some((kind) => kind === type),
  }));
}
/** Returns the output per minute, rounded to two decimals. */
export function getOutputRate(contributions: readonly OutputContribution[], intervalMinutes: number): number {
  let amount = 0;
  let bonusBasisPoints = 0;
  for (const { type, value } of contributions) {
    if (AMOUNT_KINDS.includes(type)) amount += value;
    else bonusBasisPoints += value;
  }
  const output = amount * toFactor(bonusBasisPoints);
  return Math.round((output * 100) / intervalMinutes) / 100;
}

/** Returns the duration of the next level of a research. */
export function getResearchMs(playerData: PlayerDataReader, id: number, now: number): number {
  const level = playerData.get(ResearchLevels.byId(id));
  const minutes = splitNumbers(FurnaceData.getFurnaceConfigById(id)?.costTime)[level] ?? 0;
  return (minutes * MINUTE_MS) / toFactor(getEconomyBonus(playerData, EconomyEffect.researchSpeed, now));
}
/** Returns the number of pickaxes at which automatic restoring stops, and the time for each in ms. */
export function getPickaxeRefill(
  playerData: PlayerDataReader,
  now: number,
): { limit: number; period: number } {
  const { restoreTime, miningPickToplimit } = MineCaveData.constantConfig[0];
  return {
    limit: miningPickToplimit + getEconomyBonus(playerData, EconomyEffect.pickaxeLimit, now),
    period:
      (restoreTime * MINUTE_MS) / toFactor(getEconomyBonus(playerData, EconomyEffect.pickaxeSpeed, now)),
  };
}
/**
 * Returns the time after which the mercenary camp offers other heroes. The bonus shortens this time by up to 25 %, while
 * the other bonuses here increase a speed.
 */
export const getSoldierRefreshMs = (playerData: PlayerDataReader, now: number): number =>
  SoldierStoreData.basicCfg.refreshType *
  MINUTE_MS *
  toFactor(-getEconomyBonus(playerData, EconomyEffect.soldierStoreRefresh, now));
/** Returns the interval at which a hero sends soldiers into battles. */
export const getDispatchIntervalMs = (
  playerData: PlayerDataReader,
  baseIntervalMs: number,
  now: number,
): number => baseIntervalMs / toFactor(getEconomyBonus(playerData, EconomyEffect.dispatchSpeed, now));
