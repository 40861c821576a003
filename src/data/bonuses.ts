// Bonuses for heroes and for the economy, with a function for each source. The server and the client share them.
// `strength.ts` and `economy.ts` combine them: add new sources there.

import type { PlayerDataReader } from '../base/ids';
import { EquipData } from './equipData';
import { BartenderData, FashionData, HandbookData, MedalData } from './featureData';
import { ResearchBranch, ResearchTarget } from './research';
import type { GuestRow, ResearchRow } from './rows';
import {
  Buffs,
  Equipment,
  EquipmentSlots,
  Fashions,
  Guests,
  Medal,
  PaidCards,
  PlayerValues,
  ResearchLevels,
} from './storedValues';
import { byId, rowsOf, splitList, splitNumbers } from './tables';

/** Sums of bonuses by `Attr` or by `EconomyEffect`. Most are in basis points (0.01 %). */
export type BonusSums = Record<number, number>;

const equipRow = byId('equipItems');
const cardRow = byId('monthlyCardBasic');
const buffRow = byId('buffItems');

/** Adds the values of "id:value#id:value" to `sums`. */
function addValues(sums: BonusSums, text: string | undefined, times = 1): BonusSums {
  for (const pair of splitList(text)) {
    const [id, value = 0] = pair.split(':').map(Number);
    sums[id] = (sums[id] ?? 0) + value * times;
  }
  return sums;
}
/** Returns the sums of several texts for `addValues`. */
const parseSums = (texts: readonly (string | undefined)[]): BonusSums =>
  texts.reduce<BonusSums>((sums, text) => addValues(sums, text), {});
export function sumBonuses(list: readonly BonusSums[]): BonusSums {
  const sums: BonusSums = {};
  for (const bonuses of list) for (const id in bonuses) sums[id] = (sums[id] ?? 0) + bonuses[id];
  return sums;
}

/** Returns the bonuses of the player's medals for heroes (`heroProps1`) or the economy (`buildingAdd1`). */
export const getMedalBonuses = (
  playerData: PlayerDataReader,
  column: 'heroProps1' | 'buildingAdd1',
): BonusSums =>
  parseSums(
    MedalData.medalBasicCfgs.filter(({ id }) => id <= playerData.get(Medal.level)).map((row) => row[column]),
  );

/** Returns the bonuses of research for the economy, for the heroes of a career, or for a type of unit. */
export function getResearchBonuses(playerData: PlayerDataReader, target: number, targetId = 0): BonusSums {
  const sums: BonusSums = {};
  for (const row of rowsOf('forgeSetting')) {
    if (!isResearchFor(row, target, targetId)) continue;
    const level = playerData.get(ResearchLevels.byId(row.id));
    const valuesByLevel = splitList(
      target === ResearchTarget.economy ? row.addEconomyValue : row.addFightValue,
    );
    // Undefined at level 0, which has no bonus.
    addValues(sums, valuesByLevel[level - 1]);
  }
  return sums;
}
function isResearchFor(row: ResearchRow, target: number, targetId: number): boolean {
  if (target === ResearchTarget.economy) return row.talentType === ResearchBranch.economy;
  return (
    row.talentType === ResearchBranch.battle &&
    splitNumbers(row.targetType, ',').includes(target) &&
    splitNumbers(row.targetId, ',').includes(targetId)
  );
}

/** Returns the bonuses of the equipped items for a building. Each level of a slot adds the item's values once. */
export function getEquipBonuses(playerData: PlayerDataReader, building: number): BonusSums {
  const sums: BonusSums = {};
  for (const [, { equipmentId, equipmentLevel }] of playerData.entries(EquipmentSlots)) {
    const { mId = 0 } = playerData.get(Equipment.byId(equipmentId)) ?? {};
    const item = equipRow(mId);
    const row = item && EquipData.getEquipCfg(item.type, item.quality);
    if (row && splitNumbers(row.effectUnit).includes(building)) addValues(sums, row.base, equipmentLevel);
  }
  return sums;
}

export const getHandbookBonuses = (playerData: PlayerDataReader): BonusSums =>
  parseSums(
    HandbookData.rewardCfgs
      .slice(0, playerData.get(PlayerValues.handbookRewardCount))
      .map(({ propsAdd }) => propsAdd),
  );

export const getFashionBonuses = (playerData: PlayerDataReader): BonusSums =>
  parseSums(
    FashionData.fashionBasicSettings
      .filter(({ id }) => playerData.get(Fashions.byId(id)) !== null)
      .map(({ collectedAttribute }) => collectedAttribute),
  );

function getOwnedGuests(playerData: PlayerDataReader): { row: GuestRow; level: number }[] {
  const guests: { row: GuestRow; level: number }[] = [];
  for (const row of BartenderData.showChessattendantCfg) {
    const guest = playerData.get(Guests.byId(row.id));
    if (guest) guests.push({ row, level: guest.level });
  }
  return guests;
}
export const getGuestBonuses = (playerData: PlayerDataReader): BonusSums =>
  parseSums(
    getOwnedGuests(playerData).map(
      ({ row, level }) => BartenderData.getChessAttentantLvUpCfg(row.id, level)?.getProps,
    ),
  );
/** Returns the economy bonuses of all guests at their maximum level. */
export const getGuestEconomyBonuses = (playerData: PlayerDataReader): BonusSums =>
  parseSums(
    getOwnedGuests(playerData)
      .filter(({ row, level }) => level >= row.maxLevel)
      .map(({ row }) => row.privilege),
  );

export const hasPaidCard = (playerData: PlayerDataReader, card: number, now: number): boolean =>
  playerData.get(PaidCards.byId(card)).endTime > now;
/** Returns the economy bonuses of a paid card. */
export const getCardEconomyBonuses = (card: number): BonusSums => parseSums([cardRow(card)?.buff]);

export const getPotionEconomyBonuses = (playerData: PlayerDataReader, now: number): BonusSums =>
  parseSums(
    playerData
      .entries(Buffs)
      .filter(([, { expiredTime }]) => expiredTime > now)
      .map(([, { mId }]) => buffRow(mId)?.addEconomyValue),
  );
