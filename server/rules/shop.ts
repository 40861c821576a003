import { MINUTE_MS } from '../../src/base/dateUtil';
import { FeatureId } from '../../src/data/features';
import { ShopData } from '../../src/data/shopData';
import { Shops } from '../../src/data/storedValues';
import { splitList } from '../../src/data/tables';
import { throwRequestError } from '../net/requestHandler';
import { addTaskProgress, TaskType } from './common/counters';
import { grant, pay } from './common/materials';
import { requireFeature } from './common/modules';
import { updateShops } from './common/shops';

/** Prices have the form "type:id:count", while free goods have one of the `SpecialPrice` values. */
const isFree = (price: string): boolean => !price.includes(':');

/** Returns the prices of the next purchases. Each purchase has its own, and the last one in money is repeated. */
function getPrices(needItems: string, boughtCount: number, buyNum: number): string[] {
  const priceList = splitList(needItems);
  const lastPrice = priceList.findLast((price) => !isFree(price));
  return Array.from(
    { length: buyNum },
    (_, i) => priceList[boughtCount + i] ?? lastPrice ?? throwRequestError('no price'),
  );
}

export const shopHandlers = requireFeature(FeatureId.Shop, {
  /** Buys goods. The protocol only accepts a `buyNum` from 1 to 99. */
  ShopBuy(context, { shopItemId, buyNum }) {
    const { player, now } = context;
    const row = ShopData.getShopItemConfigById(shopItemId) ?? throwRequestError(`no goods ${shopItemId}`);
    const shop = player.get(Shops.byId(row.shopId));
    if (!shop?.shopItemList.includes(row.id)) throwRequestError(`goods ${shopItemId} are not on sale`);
    const previousPurchase = shop.shopItemBuyInfoMap[row.id] ?? { shopItemId: row.id, buyNum: 0, buyTime: 0 };
    if (row.buyLimit >= 0 && previousPurchase.buyNum + buyNum > row.buyLimit) throwRequestError('sold out');

    const prices = getPrices(row.needItems, previousPurchase.buyNum, buyNum);
    // Free goods can only be taken one at a time.
    if (buyNum > 1 && prices.some(isFree)) throwRequestError('only one at a time');
    if (!isFree(prices[0]) && now < previousPurchase.buyTime + row.buyRefresh * MINUTE_MS)
      throwRequestError('out of stock');
    for (const price of prices) if (!isFree(price)) pay(context, price);

    const info = { shopItemId: row.id, buyNum: previousPurchase.buyNum + buyNum, buyTime: now };
    player.set(Shops.byId(row.shopId), {
      ...shop,
      shopItemBuyInfoMap: { ...shop.shopItemBuyInfoMap, [row.id]: info },
    });
    addTaskProgress(context, TaskType.buyGoods, buyNum);
    return { reward: grant(context, row.itemsId, buyNum) };
  },
  /** Adds the goods of newly unlocked features. Sold-out goods are restocked by the daily reset. */
  ShopRefresh({ player }, { shopId }) {
    if (!player.has(Shops.byId(shopId))) throwRequestError(`no shop ${shopId}`);
    updateShops(player);
  },
});
