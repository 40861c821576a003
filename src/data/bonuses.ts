// What makes heroes stronger and the economy richer, one function for each source. The server and the client reckon with
// the same ones. `strength.ts` and `economy.ts` put them together: a new source has its line there.

import type { HasCells } from '../base/ids';
import { Buffs, Equips, Fashions, Global, Guests, Medal, PaidCards, ResearchLevels, Slots } from './cells';
import { EquipData, WORN } from './equipData';
import { BartenderData, FashionData, HandbookData, MedalData } from './featureData';
import { EffectKind, ResearchBranch } from './research';
import type { ForgeSettingRow } from './rows';
import { byId, numbersOf, partsOf, rowsOf } from './tables';

/** Values by `Attr`, or by `Eco`. Most are shares in ten-thousandths. */
export type Sums = Record<number, number>;

const equipRow = byId('equipItems');
const cardRow = byId('monthlyCardBasic');
const buffRow = byId('buffItems');

/** Adds "id:value#id:value". */
function addText(sums: Sums, text: string | undefined, times = 1): Sums {
  for (const pair of partsOf(text)) {
    const [id, value = 0] = pair.split(':').map(Number);
    sums[id] = (sums[id] ?? 0) + value * times;
  }
  return sums;
}
const sumOf = (texts: readonly (string | undefined)[]): Sums =>
  texts.reduce<Sums>((sums, text) => addText(sums, text), {});
export function joined(all: readonly Sums[]): Sums {
  const sums: Sums = {};
  for (const each of all) for (const id in each) sums[id] = (sums[id] ?? 0) + each[id];
  return sums;
}

/** All medals that were reached strengthen the camps, and help the economy. */
export const medalSums = (cells: HasCells, column: 'heroProps1' | 'buildingAdd1'): Sums =>
  sumOf(MedalData.medalBasicCfgs.filter(({ id }) => id <= cells.get(Medal.level)).map((row) => row[column]));

/** Research helps the economy, the heroes of a career, or a kind of unit. */
export function researchSums(cells: HasCells, kind: number, target = 0): Sums {
  const isEconomy = kind === EffectKind.economy;
  const helps = ({ talentType, targetType, targetId }: ForgeSettingRow): boolean =>
    isEconomy
      ? talentType === ResearchBranch.economy
      : talentType === ResearchBranch.battle &&
        numbersOf(targetType, ',').includes(kind) &&
        numbersOf(targetId, ',').includes(target);
  const textOf = ({ id, addEconomyValue, addFightValue }: ForgeSettingRow): string | undefined =>
    partsOf(isEconomy ? addEconomyValue : addFightValue)[cells.get(ResearchLevels.at(id)) - 1];
  return sumOf(rowsOf('forgeSetting').filter(helps).map(textOf));
}

/** Each level of its place adds the values of a worn piece once more. */
export function equipmentSums(cells: HasCells, building: number): Sums {
  const sums: Sums = {};
  for (const [, { mId, wearState }] of cells.all(Equips)) {
    const item = equipRow(mId);
    const row = item && EquipData.getEquipCfg(item.type, item.quality);
    if (wearState === WORN && row && numbersOf(row.effectUnit).includes(building))
      addText(sums, row.base, cells.get(Slots.at(item.type)).equipmentLevel);
  }
  return sums;
}

/** What the claimed rewards of the book of heroes add. */
export const handbookSums = (cells: HasCells): Sums =>
  sumOf(HandbookData.rewardCfgs.slice(0, cells.get(Global.handbookTier)).map(({ propsAdd }) => propsAdd));

export const outfitSums = (cells: HasCells): Sums =>
  sumOf(
    FashionData.fashionBasicSettings
      .filter(({ id }) => cells.get(Fashions.at(id)) !== null)
      .map(({ collectedAttribute }) => collectedAttribute),
  );

const guests = (cells: HasCells) =>
  BartenderData.showChessattendantCfg.flatMap((row) => {
    const level = cells.get(Guests.at(row.id))?.level;
    return level === undefined ? [] : { row, level };
  });
export const guestSums = (cells: HasCells): Sums =>
  sumOf(
    guests(cells).map(({ row, level }) => BartenderData.getChessAttentantLvUpCfg(row.id, level)?.getProps),
  );
/** From their highest level on they help the economy too. */
export const guestEffects = (cells: HasCells): Sums =>
  sumOf(guests(cells).flatMap(({ row, level }) => (level >= row.maxLevel ? row.privilege : [])));

export const hasCard = (cells: HasCells, card: number, now: number): boolean =>
  cells.get(PaidCards.at(card)).endTime > now;
/** What a card adds to the economy for who has it. */
export const cardEffects = (card: number): Sums => sumOf([cardRow(card)?.buff]);

export const potionEffects = (cells: HasCells, now: number): Sums =>
  sumOf(
    cells
      .all(Buffs)
      .flatMap(([, { mId, expiredTime }]) => (expiredTime > now ? buffRow(mId)?.addEconomyValue : [])),
  );
