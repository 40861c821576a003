// What makes heroes stronger and the economy richer, one function for each source. The server and the client reckon with
// the same ones. `strength.ts` and `economy.ts` put them together: a new source has its line there.

import type { CellReader } from '../base/ids';
import {
  Buffs,
  EquipSlots,
  Equips,
  Fashions,
  Global,
  Guests,
  Medal,
  PaidCards,
  ResearchLevels,
} from './cells';
import { EquipData } from './equipData';
import { BartenderData, FashionData, HandbookData, MedalData } from './featureData';
import { EffectKind, ResearchBranch } from './research';
import type { ForgeSettingRow } from './rows';
import { byId, rowsOf, splitList, splitNumbers } from './tables';

/** Values by `Attr`, or by `Eco`. Most are shares in ten-thousandths. */
export type AttrSums = Record<number, number>;

const equipRow = byId('equipItems');
const cardRow = byId('monthlyCardBasic');
const buffRow = byId('buffItems');

/** Adds "id:value#id:value". */
function addText(sums: AttrSums, text: string | undefined, times = 1): AttrSums {
  for (const pair of splitList(text)) {
    const [id, value = 0] = pair.split(':').map(Number);
    sums[id] = (sums[id] ?? 0) + value * times;
  }
  return sums;
}
const parseSums = (texts: readonly (string | undefined)[]): AttrSums =>
  texts.reduce<AttrSums>((sums, text) => addText(sums, text), {});
export function addSums(all: readonly AttrSums[]): AttrSums {
  const sums: AttrSums = {};
  for (const each of all) for (const id in each) sums[id] = (sums[id] ?? 0) + each[id];
  return sums;
}

/** All medals that were reached strengthen the camps, and help the economy. */
export const medalSums = (cells: CellReader, column: 'heroProps1' | 'buildingAdd1'): AttrSums =>
  parseSums(
    MedalData.medalBasicCfgs.filter(({ id }) => id <= cells.get(Medal.level)).map((row) => row[column]),
  );

/** Research helps the economy, the heroes of a career, or a kind of unit. */
export function researchSums(cells: CellReader, kind: number, target = 0): AttrSums {
  const isEconomy = kind === EffectKind.economy;
  const helps = ({ talentType, targetType, targetId }: ForgeSettingRow): boolean =>
    isEconomy
      ? talentType === ResearchBranch.economy
      : talentType === ResearchBranch.battle &&
        splitNumbers(targetType, ',').includes(kind) &&
        splitNumbers(targetId, ',').includes(target);
  const textOf = ({ id, addEconomyValue, addFightValue }: ForgeSettingRow): string | undefined =>
    splitList(isEconomy ? addEconomyValue : addFightValue)[cells.get(ResearchLevels.at(id)) - 1];
  return parseSums(rowsOf('forgeSetting').filter(helps).map(textOf));
}

/** Adds the values of each equipped item once per level of its slot. */
export function equipmentSums(cells: CellReader, building: number): AttrSums {
  const sums: AttrSums = {};
  for (const [, { equipmentId, equipmentLevel }] of cells.all(EquipSlots)) {
    const item = equipRow(cells.get(Equips.at(equipmentId))?.mId ?? 0);
    const row = item && EquipData.getEquipCfg(item.type, item.quality);
    if (row && splitNumbers(row.effectUnit).includes(building)) addText(sums, row.base, equipmentLevel);
  }
  return sums;
}

/** What the claimed rewards of the book of heroes add. */
export const handbookSums = (cells: CellReader): AttrSums =>
  parseSums(HandbookData.rewardCfgs.slice(0, cells.get(Global.handbookTier)).map(({ propsAdd }) => propsAdd));

export const fashionSums = (cells: CellReader): AttrSums =>
  parseSums(
    FashionData.fashionBasicSettings
      .filter(({ id }) => cells.get(Fashions.at(id)) !== null)
      .map(({ collectedAttribute }) => collectedAttribute),
  );

const guests = (cells: CellReader) =>
  BartenderData.showChessattendantCfg.flatMap((row) => {
    const level = cells.get(Guests.at(row.id))?.level;
    return level === undefined ? [] : { row, level };
  });
export const guestSums = (cells: CellReader): AttrSums =>
  parseSums(
    guests(cells).map(({ row, level }) => BartenderData.getChessAttentantLvUpCfg(row.id, level)?.getProps),
  );
/** From their highest level on they help the economy too. */
export const guestEffects = (cells: CellReader): AttrSums =>
  parseSums(guests(cells).flatMap(({ row, level }) => (level >= row.maxLevel ? row.privilege : [])));

export const hasCard = (cells: CellReader, card: number, now: number): boolean =>
  cells.get(PaidCards.at(card)).endTime > now;
/** What a card adds to the economy for who has it. */
export const cardEffects = (card: number): AttrSums => parseSums([cardRow(card)?.buff]);

export const buffItemEffects = (cells: CellReader, now: number): AttrSums =>
  parseSums(
    cells
      .all(Buffs)
      .flatMap(([, { mId, expiredTime }]) => (expiredTime > now ? buffRow(mId)?.addEconomyValue : [])),
  );
