// Bonuses for heroes and for the economy, with a function for each source. The server and the client share them.
// `strength.ts` and `economy.ts` combine them: add new sources there.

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

/** Values by `Attr` or by `EconomyEffect`. Most are in basis points (0.01 %). */
export type AttrSums = Record<number, number>;

const equipRow = byId('equipItems');
const cardRow = byId('monthlyCardBasic');
const buffRow = byId('buffItems');

/** Adds the values of "id:value#id:value" to `sums`. */
function addValues(sums: AttrSums, text: string | undefined, times = 1): AttrSums {
  for (const pair of splitList(text)) {
    const [id, value = 0] = pair.split(':').map(Number);
    sums[id] = (sums[id] ?? 0) + value * times;
  }
  return sums;
}
const parseSums = (texts: readonly (string | undefined)[]): AttrSums =>
  texts.reduce<AttrSums>((sums, text) => addValues(sums, text), {});
export function sumBonuses(list: readonly AttrSums[]): AttrSums {
  const sums: AttrSums = {};
  for (const bonuses of list) for (const id in bonuses) sums[id] = (sums[id] ?? 0) + bonuses[id];
  return sums;
}

/** Returns the bonuses of the player's medals for the camps, or for the economy. */
export const getMedalBonuses = (cells: CellReader, column: 'heroProps1' | 'buildingAdd1'): AttrSums =>
  parseSums(
    MedalData.medalBasicCfgs.filter(({ id }) => id <= cells.get(Medal.level)).map((row) => row[column]),
  );

/** Returns the bonuses of research for the economy, for the heroes of a career, or for a type of unit. */
export function getResearchBonuses(cells: CellReader, kind: number, target = 0): AttrSums {
  const isEconomy = kind === EffectKind.economy;
  const appliesToTarget = ({ talentType: branch, targetType, targetId }: ForgeSettingRow): boolean =>
    isEconomy
      ? branch === ResearchBranch.economy
      : branch === ResearchBranch.battle &&
        splitNumbers(targetType, ',').includes(kind) &&
        splitNumbers(targetId, ',').includes(target);
  const getValueText = ({ id, addEconomyValue, addFightValue }: ForgeSettingRow): string | undefined =>
    splitList(isEconomy ? addEconomyValue : addFightValue)[cells.get(ResearchLevels.at(id)) - 1];
  return parseSums(rowsOf('forgeSetting').filter(appliesToTarget).map(getValueText));
}

/** Returns the bonuses of the equipped items for a building. Each level of a slot adds the item's values once. */
export function getEquipBonuses(cells: CellReader, building: number): AttrSums {
  const sums: AttrSums = {};
  for (const [, { equipmentId, equipmentLevel }] of cells.all(EquipSlots)) {
    const item = equipRow(cells.get(Equips.at(equipmentId))?.mId ?? 0);
    const row = item && EquipData.getEquipCfg(item.type, item.quality);
    if (row && splitNumbers(row.effectUnit).includes(building)) addValues(sums, row.base, equipmentLevel);
  }
  return sums;
}

/** Returns the bonuses of the claimed handbook rewards. */
export const getHandbookBonuses = (cells: CellReader): AttrSums =>
  parseSums(HandbookData.rewardCfgs.slice(0, cells.get(Global.handbookTier)).map(({ propsAdd }) => propsAdd));

export const getFashionBonuses = (cells: CellReader): AttrSums =>
  parseSums(
    FashionData.fashionBasicSettings
      .filter(({ id }) => cells.get(Fashions.at(id)) !== null)
      .map(({ collectedAttribute }) => collectedAttribute),
  );

const getOwnedGuests = (cells: CellReader) =>
  BartenderData.showChessattendantCfg.flatMap((row) => {
    const level = cells.get(Guests.at(row.id))?.level;
    return level === undefined ? [] : { row, level };
  });
export const getGuestBonuses = (cells: CellReader): AttrSums =>
  parseSums(
    getOwnedGuests(cells).map(
      ({ row, level }) => BartenderData.getChessAttentantLvUpCfg(row.id, level)?.getProps,
    ),
  );
/** Returns the economy bonuses of all guests at their maximum level. */
export const getGuestEconomyBonuses = (cells: CellReader): AttrSums =>
  parseSums(getOwnedGuests(cells).flatMap(({ row, level }) => (level >= row.maxLevel ? row.privilege : [])));

export const hasCard = (cells: CellReader, card: number, now: number): boolean =>
  cells.get(PaidCards.at(card)).endTime > now;
/** Returns the economy bonuses of a paid card. */
export const getCardEconomyBonuses = (card: number): AttrSums => parseSums([cardRow(card)?.buff]);

export const getPotionEconomyBonuses = (cells: CellReader, now: number): AttrSums =>
  parseSums(
    cells
      .all(Buffs)
      .flatMap(([, { mId, expiredTime }]) => (expiredTime > now ? buffRow(mId)?.addEconomyValue : [])),
  );
