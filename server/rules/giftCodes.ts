// Gift codes and their rewards.

import { Chest, chest, concatRewards, diamonds, gold, Item, item } from '../../src/data/items';

export const GIFT_CODES: Record<string, string> = {
  PAW666: concatRewards(diamonds(100), item(Item.recruitTicket, 2)),
  PAW888: concatRewards(gold(8888), chest(Chest.training, 2)),
  CARROT: concatRewards(chest(Chest.silver), item(Item.fish, 5)),
};
