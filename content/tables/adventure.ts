// Outposts that work while the player is away, the mine, and the camp of the hired heroes.

import { ModuleId } from '../../src/data/features';
import {
  Chest,
  chest,
  concatRewards,
  diamonds,
  gold,
  heroCard,
  Item,
  item,
  round,
} from '../../src/data/items';
import type {
  AdventureAddSettingRow,
  AdventureTimesLimitSettingRow,
  BuildingLevelSettingRow,
  MercenariesShopItemsSettingRow,
  MercenariesShopSettingRow,
  MineCaveBasicSettingRow,
  MineCaveConstantSettingRow,
  MineCaveTreasureSettingRow,
} from '../../src/data/rows';
import { heroes } from '../world/heroes';

const SAWMILL = 4;
/** `base` and what levels add are made every so many minutes. */
const places = [
  { id: 1, module: ModuleId.TreasureBay, makes: gold(1), every: 10, base: 40, growth: 1.12 },
  { id: 2, module: ModuleId.DarkTide, makes: item(Item.moonSilver), every: 25, base: 2, growth: 1.1 },
  { id: 3, module: ModuleId.WhisperingForest, makes: item(Item.sunIron), every: 25, base: 2, growth: 1.1 },
  { id: SAWMILL, module: ModuleId.LumberYard, makes: item(Item.wood), every: 10, base: 20, growth: 1.1 },
];

/** A seat is free at once, the others come with levels of the campaign. */
export const adventureTimesLimitSetting: AdventureTimesLimitSettingRow[] = places.map(
  ({ id, module, makes, every }) => ({
    id,
    functionOpenID: module,
    itemID: makes,
    isOpen: 1,
    gapTime: every,
    // A day: who comes once a day loses nothing.
    maxTime: 1440,
    appointCondition: '1:0#1:20#1:40',
  }),
);

const MAX_LEVEL = 25;
export const buildingLevelSetting: BuildingLevelSettingRow[] = places.flatMap(({ id, base, growth }) =>
  Array.from({ length: MAX_LEVEL }, (_, i) => {
    const level = i + 1;
    const last = level === MAX_LEVEL;
    return {
      type: id,
      level,
      props: `0:0:${(base * growth ** i).toFixed(1)}`,
      cost: last ? '' : concatRewards(item(Item.wood, round(250 * 1.45 ** i)), gold(500 * 1.25 ** i)),
      // The sawmill leads: nothing grows higher than it does.
      condition: last ? '' : id === SAWMILL ? `1:${8 + level}` : `1:${10 + level}#3:${level}`,
    };
  }),
);

/** What strong heroes bring in, in ten-thousandths: the first one who is sent, whoever it is, brings something. */
export const adventureAddSetting: AdventureAddSettingRow[] = [
  [100, 500],
  [800, 1000],
  [3_000, 1500],
  [10_000, 2000],
  [20_000, 2500],
  [40_000, 3000],
  [80_000, 4000],
  [160_000, 5000],
].map(([heroPower, addPercent]) => ({ heroPower, addPercent }));

export const mineCaveConstantSetting: MineCaveConstantSettingRow[] = [
  {
    miningPickToplimit: 30,
    restoreTime: 12,
    advertisementMax: '3#2#2',
    advertisementRestore: concatRewards(item(Item.sparePick, 10), item(Item.bomb), item(Item.drill)),
  },
];
export const mineCaveBasicSetting: MineCaveBasicSettingRow[] = [
  { id: 1, reward: '-1:0:0', rewardIncrease: 0, maxIncreaseTimes: 0 },
  { id: 2, reward: '-1:0:0', rewardIncrease: 0, maxIncreaseTimes: 0 },
  { id: 4, reward: item(Item.sunIron, 3), rewardIncrease: 1, maxIncreaseTimes: 10 },
  { id: 5, reward: item(Item.moonSilver, 2), rewardIncrease: 1, maxIncreaseTimes: 10 },
  { id: 999, reward: '-1:0:0', rewardIncrease: 0, maxIncreaseTimes: 0 },
];
export const mineCaveTreasureSetting: MineCaveTreasureSettingRow[] = (
  [
    [30, gold(3000)],
    [20, item(Item.sunIron, 30)],
    [15, diamonds(30)],
    [15, chest(Chest.tide)],
    [10, chest(Chest.gem)],
    [7, item(Item.recruitTicket, 2)],
    [3, chest(Chest.gold)],
  ] as const
).map(([weight, reward], i) => ({ id: i + 1, weight, reward }));

/** Every four hours three heroes look for work. */
export const mercenariesShopSetting: MercenariesShopSettingRow[] = [{ refreshType: 240 }];
const HIRE_PRICES = [0, 0, 30, 60, 120, 260, 600];
export const mercenariesShopItemsSetting: MercenariesShopItemsSettingRow[] = heroes
  .filter(({ quality }) => HIRE_PRICES[quality] > 0)
  .map(({ id, quality }) => ({
    id,
    reward: heroCard(id),
    weight: [0, 0, 40, 30, 18, 8, 2][quality],
    needItems: diamonds(HIRE_PRICES[quality]),
    discount: '0',
    discountIcon: '',
  }));
