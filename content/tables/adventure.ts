// Outposts that produce while the player is offline, the mine, and the soldier store.

import { OutpostRequirement } from '../../src/data/adventureData';
import { FeatureId } from '../../src/data/features';
import {
  Chest,
  chest,
  concatRewards,
  diamonds,
  gold,
  heroCard,
  Item,
  item,
  roundForDisplay,
} from '../../src/data/items';
import type {
  HeroPowerBonusRow,
  MercenaryShopItemRow,
  MercenaryShopSettingsRow,
  MineCellRow,
  MineSettingsRow,
  MineTreasureRow,
  OutpostLevelRow,
  OutpostRow,
} from '../../src/data/rows';
import { heroes } from '../world/heroes';
import { getLevelOfMilestone } from '../world/milestones';

const SAWMILL_ID = 4;
/**
 * `firstAmount` is the amount that level 1 produces in every interval. It is multiplied by `growth` with each level.
 */
const outposts = [
  {
    id: 1,
    module: FeatureId.TreasureBay,
    output: gold(1),
    intervalMinutes: 10,
    firstAmount: 40,
    growth: 1.12,
  },
  {
    id: 2,
    module: FeatureId.DarkTide,
    output: item(Item.moonSilver),
    intervalMinutes: 25,
    firstAmount: 2,
    growth: 1.1,
  },
  {
    id: 3,
    module: FeatureId.WhisperingForest,
    output: item(Item.sunIron),
    intervalMinutes: 25,
    firstAmount: 2,
    growth: 1.1,
  },
  {
    id: SAWMILL_ID,
    module: FeatureId.LumberYard,
    output: item(Item.wood),
    intervalMinutes: 10,
    firstAmount: 20,
    growth: 1.1,
  },
];

export const adventureTimesLimitSetting: OutpostRow[] = outposts.map(
  ({ id, module, output, intervalMinutes }) => ({
    id,
    functionOpenID: module,
    itemID: output,
    isOpen: 1,
    gapTime: intervalMinutes,
    // One day, so that players who collect once a day lose nothing.
    maxTime: 1440,
    // The first hero slot is always unlocked, the others after these levels.
    appointCondition: '1:0#1:20#1:64',
  }),
);

/** Returns the requirements for the next level. Other outposts can be one level above the sawmill, but not more. */
function getUpgradeCondition(outpostId: number, level: number): string {
  const { campaignLevel, sawmill } = OutpostRequirement;
  return outpostId === SAWMILL_ID
    ? `${campaignLevel}:${getLevelOfMilestone(8 + level)}`
    : `${campaignLevel}:${getLevelOfMilestone(10 + level)}#${sawmill}:${level}`;
}

const MAX_LEVEL = 25;
export const buildingLevelSetting: OutpostLevelRow[] = outposts.flatMap(({ id, firstAmount, growth }) =>
  Array.from({ length: MAX_LEVEL }, (_, i) => {
    const level = i + 1;
    const isMaxLevel = level === MAX_LEVEL;
    return {
      type: id,
      level,
      // Amount of material. Its type is in `adventureTimesLimitSetting`.
      props: `0:0:${(firstAmount * growth ** i).toFixed(1)}`,
      cost: isMaxLevel
        ? ''
        : concatRewards(item(Item.wood, roundForDisplay(250 * 1.45 ** i)), gold(500 * 1.25 ** i)),
      condition: isMaxLevel ? '' : getUpgradeCondition(id, level),
    };
  }),
);

/** Production bonus by the power of the dispatched heroes, in basis points. Even the weakest hero gives a bonus. */
export const adventureAddSetting: HeroPowerBonusRow[] = [
  [100, 500],
  [800, 1000],
  [3_000, 1500],
  [10_000, 2000],
  [20_000, 2500],
  [40_000, 3000],
  [80_000, 4000],
  [160_000, 5000],
].map(([heroPower, addPercent]) => ({ heroPower, addPercent }));

export const mineCaveConstantSetting: MineSettingsRow[] = [
  {
    miningPickToplimit: 30,
    restoreTime: 12,
    // Ads per day, for each of the rewards below.
    advertisementMax: '3#2#2',
    advertisementRestore: concatRewards(item(Item.sparePickaxe, 10), item(Item.bomb), item(Item.drill)),
  },
];
const NO_REWARD = '-1:0:0';
/** Types of mine cells: soil, stone, two ores, and the treasure. */
export const mineCaveBasicSetting: MineCellRow[] = [
  { id: 1, reward: NO_REWARD, rewardIncrease: 0, maxIncreaseTimes: 0 },
  { id: 2, reward: NO_REWARD, rewardIncrease: 0, maxIncreaseTimes: 0 },
  { id: 4, reward: item(Item.sunIron, 3), rewardIncrease: 1, maxIncreaseTimes: 10 },
  { id: 5, reward: item(Item.moonSilver, 2), rewardIncrease: 1, maxIncreaseTimes: 10 },
  { id: 999, reward: NO_REWARD, rewardIncrease: 0, maxIncreaseTimes: 0 },
];
export const mineCaveTreasureSetting: MineTreasureRow[] = (
  [
    [30, gold(3000)],
    [20, item(Item.sunIron, 30)],
    [15, diamonds(30)],
    [15, chest(Chest.darkTide)],
    [10, chest(Chest.gem)],
    [7, item(Item.recruitTicket, 2)],
    [3, chest(Chest.gold)],
  ] as const
).map(([weight, reward], i) => ({ id: i + 1, weight, reward }));

/** Three new heroes every 4 hours. */
export const mercenariesShopSetting: MercenaryShopSettingsRow[] = [{ refreshType: 240 }];
/** Prices in diamonds, indexed by quality. Heroes without a price aren't offered. */
const HIRE_PRICES = [0, 0, 30, 60, 120, 260, 600];
/** Relative probabilities of an offer, indexed by quality. */
const HIRE_WEIGHTS = [0, 0, 40, 30, 18, 8, 2];
export const mercenariesShopItemsSetting: MercenaryShopItemRow[] = heroes
  .filter(({ quality }) => HIRE_PRICES[quality] > 0)
  .map(({ id, quality }) => ({
    id,
    reward: heroCard(id),
    weight: HIRE_WEIGHTS[quality],
    needItems: diamonds(HIRE_PRICES[quality]),
    discount: '0',
    discountIcon: '',
  }));
