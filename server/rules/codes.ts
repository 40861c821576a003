// Codes that players exchange for gifts.

import { all, Chest, chest, diamonds, gold, Item, item } from '../../src/data/items';

export const CODES: Record<string, string> = {
  PAW666: all(diamonds(100), item(Item.recruitTicket, 2)),
  PAW888: all(gold(8888), chest(Chest.training, 2)),
  CARROT: all(chest(Chest.silver), item(Item.fish, 5)),
};
