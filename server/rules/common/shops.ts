// What lies on the shelves, and how much of it the player has bought.

import { RepeatPeriod, ShopData } from '../../../src/data/activityData';
import { Shops } from '../../../src/data/cells';
import type { Player } from '../../player/player';
import { isOpen } from './modules';

export function restockShops(player: Player, newDay: boolean, newWeek: boolean, newMonth: boolean): void {
  const isOver: Record<number, boolean> = {
    [RepeatPeriod.DAY]: newDay,
    [RepeatPeriod.WEEK]: newWeek,
    [RepeatPeriod.MONTH]: newMonth,
  };
  for (const { ID } of ShopData.basicConfigs) {
    const goods = ShopData.shopItemConfigs.filter(({ shopId }) => shopId === ID);
    const useful = goods.filter(({ functionOpenID }) => isOpen(player, functionOpenID));
    const { shopItemBuyInfoMap } = player.get(Shops.at(ID));
    const kept = Object.entries(shopItemBuyInfoMap).filter(([id]) =>
      goods.some((row) => row.id === Number(id) && !isOver[row.buyType]),
    );
    player.set(Shops.at(ID), {
      shopId: ID,
      shopItemList: useful.map(({ id }) => id),
      shopItemBuyInfoMap: Object.fromEntries(kept),
    });
  }
}
