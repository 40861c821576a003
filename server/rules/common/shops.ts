// Goods of the shops, and how many of each the player has bought.

import { RepeatPeriod, ShopData } from '../../../src/data/shopData';
import { Shops } from '../../../src/data/storedValues';
import type { Player } from '../../player/player';
import { isFeatureUnlocked } from './modules';

/** Updates the goods to the unlocked features, and resets the purchase counts of periods that are over. */
export function updateShops(
  player: Player,
  { isNewDay = false, isNewWeek = false, isNewMonth = false } = {},
): void {
  const hasPeriodEnded: Record<number, boolean> = {
    [RepeatPeriod.DAY]: isNewDay,
    [RepeatPeriod.WEEK]: isNewWeek,
    [RepeatPeriod.MONTH]: isNewMonth,
  };
  for (const { ID } of ShopData.basicConfigs) {
    const goods = ShopData.shopItemConfigs.filter(({ shopId }) => shopId === ID);
    const availableGoods = goods.filter(({ functionOpenID }) => isFeatureUnlocked(player, functionOpenID));
    const { shopItemBuyInfoMap } = player.get(Shops.byId(ID));
    const keptPurchases = Object.entries(shopItemBuyInfoMap).filter(([id]) =>
      goods.some((row) => row.id === Number(id) && !hasPeriodEnded[row.buyType]),
    );
    player.set(Shops.byId(ID), {
      shopId: ID,
      shopItemList: availableGoods.map(({ id }) => id),
      shopItemBuyInfoMap: Object.fromEntries(keptPurchases),
    });
  }
}
