// How much an outpost makes, and from what that comes.

import { AdventureData, ALL_OUTPOSTS, type House, outpostBonus } from '../../../data/adventureData';
import { Eco, ecoOfOutpost } from '../../../data/ecoEffects';
import { CardType } from '../../../data/products';
import { EffectKind } from '../../../data/research';
import { serviceOf } from '../../framework/serviceMgr';

export const OutputKind = {
  Base: 1,
  Level: 2,
  LevelP: 3,
  HeroPowerP: 4,
  FurnaceP: 6,
  MedalUpAddP: 8,
  MonthCardP: 9,
  Bartenders: 10,
} as const;
/** The kinds that are amounts. All others are shares that are added to them, in ten-thousandths. */
const AMOUNTS: number[] = [OutputKind.Base, OutputKind.Level];

export interface OutputPart {
  type: number;
  value: number;
  /** Whether the part is listed on the screen. */
  isShow: boolean;
}
export function outputParts(house: House, mainLevel: number, heroPower: number): OutputPart[] {
  const { adventureId: id, adventureLevel: level } = house;
  if (level < 1) return [];
  const both = (sums: Record<number, number> | null | undefined): number =>
    (sums?.[ecoOfOutpost[id]] ?? 0) + (sums?.[Eco.allOutposts] ?? 0);
  const cards = serviceOf('PrivilegeCardService');
  const card = (effect: number): number => cards.getCardBuffValue(CardType.month, effect);
  const part = (type: number, value: number, isShow = true): OutputPart => ({ type, value, isShow });
  const { instance: data } = AdventureData;
  return [
    part(OutputKind.Base, Number(data.getVentureLvCfg(id, level)?.props.split(':')[2] ?? 0)),
    part(OutputKind.LevelP, outpostBonus(ALL_OUTPOSTS, mainLevel), false),
    part(OutputKind.Level, id === ALL_OUTPOSTS ? 0 : outpostBonus(id, mainLevel), false),
    part(OutputKind.MedalUpAddP, both(serviceOf('MedalService').buildAttrMap)),
    part(OutputKind.FurnaceP, both(serviceOf('FurnaceService').getAttrAddValueMap(EffectKind.economy))),
    part(OutputKind.HeroPowerP, data.getAdventurePowerAdd(heroPower)),
    part(
      OutputKind.MonthCardP,
      cards.checkCardActived(CardType.month) ? card(ecoOfOutpost[id]) + card(Eco.allOutposts) : 0,
    ),
    part(OutputKind.Bartenders, both(serviceOf('BartenderService').ecoAttrMap), false),
  ];
}

/** How much the outpost makes in a minute, with two digits after the point. */
export function perMinute(parts: OutputPart[], gapMinutes: number): number {
  const sum = (isAmount: boolean): number =>
    parts.reduce((all, { type, value }) => (AMOUNTS.includes(type) === isAmount ? all + value : all), 0);
  return Number(((sum(true) * (1 + sum(false) / 10000)) / gapMinutes).toFixed(2));
}
