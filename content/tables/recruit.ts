// Draws of heroes in the tavern and gems in the vault.

import { LotteryType } from '../../src/data/featureData';
import { diamonds, heroCard, Item, item } from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import type { LootTableItemRow, LootTableRow, LotteryPoolRow } from '../../src/data/rows';
import { heroes } from '../world/heroes';

/** Probabilities by quality, in hundredths of a percent. Heroes of quality 7 can't be drawn. */
const HERO_WEIGHTS: Record<number, number> = { 1: 2000, 2: 3500, 3: 2800, 4: 1230, 5: 400, 6: 70 };
const GEM_WEIGHTS: Record<number, number> = { 1: 6000, 2: 2800, 3: 950, 4: 220, 5: 30 };
/** Offset of the numbers of gem loot tables, which follow those of heroes. */
const GEM_LOOT_TABLE_OFFSET = 10;

export const recruit: LotteryPoolRow[] = [
  {
    id: LotteryType.Normal,
    type: 1,
    // Draws per day: with rewarded ads, and in total.
    adv: 2,
    limitTimes: 300,
    cost1: item(Item.recruitTicket),
    cost2: item(Item.recruitTicket, 10),
    price1: diamonds(120),
    price2: diamonds(1200),
    // Guarantees after 10 and 50 draws, with their loot tables in the same order.
    guarant: '10#50',
    guarantItemsLibrary: '4#5',
  },
  {
    id: LotteryType.Treasure,
    type: 2,
    // Draws per day: with rewarded ads, and in total.
    adv: 1,
    limitTimes: 300,
    cost1: item(Item.treasureTicket),
    cost2: item(Item.treasureTicket, 10),
    price1: diamonds(100),
    price2: diamonds(1000),
    guarant: '10#50',
    guarantItemsLibrary: `${GEM_LOOT_TABLE_OFFSET + 3}#${GEM_LOOT_TABLE_OFFSET + 4}`,
  },
];

/** Creates the probabilities of a draw. There is one loot table ("library") for each quality. */
const createLootTables = (
  recruitID: number,
  weights: Record<number, number>,
  offset: number,
): LootTableRow[] => {
  const totalWeight = Object.values(weights).reduce((sum, weight) => sum + weight, 0);
  return Object.entries(weights).map(([quality, weight]) => ({
    recruitID,
    qualityLibraryID: offset + Number(quality),
    weight,
    showPercent: `${Number(((100 * weight) / totalWeight).toFixed(2))}%`,
  }));
};
export const recruitLibrary: LootTableRow[] = [
  ...createLootTables(LotteryType.Normal, HERO_WEIGHTS, 0),
  ...createLootTables(LotteryType.Treasure, GEM_WEIGHTS, GEM_LOOT_TABLE_OFFSET),
];

/** Items of all loot tables. The IDs of gems are moved by 1000, because heroes use the lower ones. */
export const itemsLibrary: LootTableItemRow[] = [
  ...heroes
    .filter(({ quality }) => HERO_WEIGHTS[quality])
    .map(({ id, quality }) => ({
      id,
      recruitID: LotteryType.Normal,
      qualityLibraryID: quality,
      itemId: heroCard(id),
    })),
  ...Object.keys(GEM_WEIGHTS).flatMap((quality) =>
    [1, 2, 3, 4, 5, 6].map((slot) => {
      // Gem IDs consist of the slot and the quality.
      const gem = slot * 10 + Number(quality);
      return {
        id: 1000 + gem,
        recruitID: LotteryType.Treasure,
        qualityLibraryID: GEM_LOOT_TABLE_OFFSET + Number(quality),
        itemId: `${MaterialType.GEM}:${gem}:1`,
      };
    }),
  ),
];
