// What raises the output of outposts and sweeps, the speed of research and the number of picks. Most values are shares
// in ten-thousandths, some are plain counts.

import { MINUTE_MS } from '../../../src/base/dateUtil';
import { Buffs, Guests, Medal, ResearchLevels } from '../../../src/data/cells';
import { Eco } from '../../../src/data/ecoEffects';
import { BartenderData, FurnaceData, MedalData } from '../../../src/data/featureData';
import { CardType } from '../../../src/data/products';
import { ResearchBranch } from '../../../src/data/research';
import { byId, numbersOf, partsOf, rowsOf, settingsOf } from '../../../src/data/tables';
import type { Player } from '../../player/player';
import { hasCard } from './modules';

const card = byId('monthlyCardBasic');
const buff = byId('buffItems');

/** Sum of one effect in "effect:value#effect:value". */
function valueIn(text: string | undefined, effect: number): number {
  return partsOf(text).reduce((sum, pair) => {
    const [id, value] = pair.split(':').map(Number);
    return sum + (id === effect ? value : 0);
  }, 0);
}

export function researchEffect(player: Player, effect: number): number {
  return rowsOf('forgeSetting').reduce((sum, row) => {
    const level = row.talentType === ResearchBranch.economy ? player.get(ResearchLevels.at(row.id)) : 0;
    return level > 0 ? sum + valueIn(partsOf(row.addEconomyValue)[level - 1], effect) : sum;
  }, 0);
}
export function medalEffect(player: Player, effect: number): number {
  const level = player.get(Medal.level);
  return MedalData.medalBasicCfgs.reduce(
    (sum, row) => sum + (row.id <= level ? valueIn(row.buildingAdd1, effect) : 0),
    0,
  );
}
/** Guests help from their highest level on. */
export function guestEffect(player: Player, effect: number): number {
  return BartenderData.showChessattendantCfg.reduce((sum, row) => {
    const level = player.get(Guests.at(row.id))?.level ?? 1;
    return sum + (level >= row.maxLevel ? valueIn(row.privilege, effect) : 0);
  }, 0);
}
export function cardEffect(player: Player, effect: number, now: number): number {
  return hasCard(player, CardType.month, now) ? valueIn(card(CardType.month)?.buff, effect) : 0;
}
export function buffEffect(player: Player, effect: number, now: number): number {
  return player
    .all(Buffs)
    .reduce(
      (sum, [, { mId, expiredTime }]) =>
        expiredTime > now ? sum + valueIn(buff(mId)?.addEconomyValue, effect) : sum,
      0,
    );
}

/** How much more a sweep gives, in ten-thousandths. */
export const sweepBonus = (player: Player, now: number): number =>
  researchEffect(player, Eco.sweeping) +
  guestEffect(player, Eco.sweeping) +
  cardEffect(player, Eco.sweeping, now) +
  buffEffect(player, Eco.sweeping, now);

/** How long the next level of a research takes. */
export function researchMs(player: Player, id: number): number {
  const minutes = numbersOf(FurnaceData.getFurnaceConfigById(id)?.costTime)[
    player.get(ResearchLevels.at(id))
  ];
  return (minutes * MINUTE_MS) / (1 + researchEffect(player, Eco.researchSpeed) / 10000);
}
export const researchCosts = (): { diamondsAMinute: number; videosADay: number } => {
  const { forgeSpeedCost, freeAdTimes } = settingsOf('initializeSetting');
  return { diamondsAMinute: forgeSpeedCost, videosADay: freeAdTimes };
};
