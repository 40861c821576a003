// What the player gets outside of battles: how much an outpost makes, and how long things take.

import { MINUTE_MS } from '../base/dateUtil';
import type { CellReader } from '../base/ids';
import { AdventureData, ALL_OUTPOSTS, type OutpostInfo, outpostBonus } from './adventureData';
import {
  type AttrSums,
  buffItemEffects,
  cardEffects,
  guestEffects,
  hasCard,
  medalSums,
  researchSums,
} from './bonuses';
import { Level, ResearchLevels } from './cells';
import { EconomyEffect, outpostEffects } from './economyEffects';
import { FurnaceData, MineCaveData, SoldierStoreData } from './featureData';
import { CardType } from './products';
import { EffectKind } from './research';
import { splitNumbers } from './tables';

/** From what the output of an outpost comes, in the order in which it is listed. */
export const OutputKind = {
  Base: 1,
  LevelP: 3,
  Level: 2,
  MedalUpAddP: 8,
  FurnaceP: 6,
  HeroPowerP: 4,
  MonthCardP: 9,
  Bartenders: 10,
} as const;
/** The kinds that are amounts. All others are shares that are added to them, in ten-thousandths. */
const AMOUNTS: number[] = [OutputKind.Base, OutputKind.Level];
const LISTED_KINDS = [
  OutputKind.Base,
  OutputKind.MedalUpAddP,
  OutputKind.FurnaceP,
  OutputKind.HeroPowerP,
  OutputKind.MonthCardP,
] as const;
/** The kinds that the screen of an outpost lists, by name. */
export type ListedKind = (typeof LISTED_KINDS)[number];

type Source = (cells: CellReader, now: number) => AttrSums;
/** All that helps the economy: what is added here counts for everything below. */
const effectSources: { [Kind in (typeof OutputKind)[keyof typeof OutputKind]]?: Source } = {
  [OutputKind.MedalUpAddP]: (cells) => medalSums(cells, 'buildingAdd1'),
  [OutputKind.FurnaceP]: (cells) => researchSums(cells, EffectKind.economy),
  [OutputKind.MonthCardP]: (cells, now) =>
    hasCard(cells, CardType.month, now) ? cardEffects(CardType.month) : {},
  [OutputKind.Bartenders]: guestEffects,
};
/**
 * What they add together to one effect of `EconomyEffect`. So do potions, but not to the output of outposts: they would count for
 * all the hours before they were drunk.
 */
export const economyBonus = (cells: CellReader, effect: number, now: number): number =>
  [...Object.values(effectSources), buffItemEffects].reduce(
    (sum, source) => sum + (source(cells, now)[effect] ?? 0),
    0,
  );

export interface OutputPart {
  type: number;
  value: number;
  /** Whether the part is listed on the screen. */
  isShow: boolean;
}
/** `heroPower` is that of the heroes who are there. */
export function outputParts(
  cells: CellReader,
  { adventureId: id, adventureLevel: level }: Pick<OutpostInfo, 'adventureId' | 'adventureLevel'>,
  heroPower: number,
  now: number,
): OutputPart[] {
  if (level < 1) return [];
  const mainLevel = cells.get(Level.passed);
  const { instance: data } = AdventureData;
  const values: Record<number, number> = {
    [OutputKind.Base]: Number(data.getVentureLvCfg(id, level)?.props.split(':')[2] ?? 0),
    [OutputKind.LevelP]: outpostBonus(ALL_OUTPOSTS, mainLevel),
    [OutputKind.Level]: id === ALL_OUTPOSTS ? 0 : outpostBonus(id, mainLevel),
    [OutputKind.HeroPowerP]: data.getAdventurePowerAdd(heroPower),
  };
  return Object.values(OutputKind).map((type) => {
    const sums = effectSources[type]?.(cells, now) ?? {};
    const value = values[type] ?? (sums[outpostEffects[id]] ?? 0) + (sums[EconomyEffect.allOutposts] ?? 0);
    return { type, value, isShow: LISTED_KINDS.some((shown) => shown === type) };
  });
}
/** How much the outpost makes in a minute, with two digits after the point. */
export function outputRate(parts: readonly OutputPart[], gapMinutes: number): number {
  const sum = (isAmount: boolean): number =>
    parts.reduce((all, { type, value }) => (AMOUNTS.includes(type) === isAmount ? all + value : all), 0);
  return Math.round((sum(true) * (1 + sum(false) / 10000) * 100) / gapMinutes) / 100;
}

/** How long the next level of a research takes. */
export function researchMs(cells: CellReader, id: number, now: number): number {
  const level = cells.get(ResearchLevels.at(id));
  const minutes = splitNumbers(FurnaceData.getFurnaceConfigById(id)?.costTime)[level] ?? 0;
  return (minutes * MINUTE_MS) / (1 + economyBonus(cells, EconomyEffect.researchSpeed, now) / 10000);
}
/** How many picks come back by themselves, and how long each takes. */
export function pickaxeRefill(cells: CellReader, now: number): { limit: number; period: number } {
  const { restoreTime, miningPickToplimit } = MineCaveData.constantConfig[0];
  return {
    limit: miningPickToplimit + economyBonus(cells, EconomyEffect.pickaxeLimit, now),
    period: (restoreTime * MINUTE_MS) / (1 + economyBonus(cells, EconomyEffect.pickaxeSpeed, now) / 10000),
  };
}
/** How long the soldiers for hire stay. */
export const soldierRefreshMs = (cells: CellReader, now: number): number =>
  SoldierStoreData.basicCfg.refreshType *
  MINUTE_MS *
  (1 - economyBonus(cells, EconomyEffect.soldierStore, now) / 10000);
/** The time between two troops that a hero sends out in a battle. */
export const dispatchIntervalMs = (cells: CellReader, plainMs: number, now: number): number =>
  plainMs / (1 + economyBonus(cells, EconomyEffect.dispatch, now) / 10000);
