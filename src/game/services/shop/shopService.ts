import { DateUtil, MINUTE_MS } from '../../../base/dateUtil';
import type { StoredValueType } from '../../../base/ids';
import { FeatureId } from '../../../data/features';
import { PaidCardType, SpecialPrice } from '../../../data/products';
import type { ShopItemRow } from '../../../data/rows';
import { ShopData } from '../../../data/shopData';
import { Purchases, Shops } from '../../../data/storedValues';
import { splitList } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import {
  createResultHandler,
  createRewardHandler,
  FeatureService,
  type ResultCallback,
  type RewardCallback,
} from '../featureService';
import { isFeatureUnlocked, isUnlockedOrShowToast } from '../moduleOpenService';

/** Sections of the shop screen: daily goods, resources and products for real money. */
export const SHOP_SELL_TYPE = { DAILY: 0, RES: 1, PAY: 2 } as const;

/** Shop types of the sections `DAILY` and `RES`. In the tables, shop types start at 1. */
const STORE_TYPES = [1, 2];

/** Sells goods for items of the game. `BillService` sells products for real money. */
export class ShopService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & {
    /** Fired whenever the goods may have changed, not only at the start. */
    GOODS_INFO_INIT_OK: null;
    SE_shopBuyDailySucc: null;
    /** Fired after a purchase with real money, which is called gold in several names. */
    SE_shopGoldBuySucc: null;
    /** Fired to scroll the open shop to where it sells a currency. */
    OPEN_SHOP_PAGE: number;
  };
  override getModuleId(): FeatureId {
    return FeatureId.Shop;
  }
  override getGenDataType(): StoredValueType {
    return Shops.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    serviceOf('BillService').on('BE_USER_PAY_SUCCESS', ({ data }) => {
      const { billId } = data;
      const isShopProduct = ShopData.getGoldShopItemCfgs().some((row) =>
        [row.productID, row.multipleProductID].includes(billId),
      );
      if (isShopProduct) this.fire('SE_shopGoldBuySucc');
    });
    this.fire('GOODS_INFO_INIT_OK');
  }
  protected override onStoredValueChanged(): void {
    this.fire('GOODS_INFO_INIT_OK');
  }
  protected override onNextDay(): void {
    this.fire('GOODS_INFO_INIT_OK');
  }

  private findPurchase(goodsId: number) {
    const shopId = ShopData.getShopItemConfigById(goodsId)?.shopId;
    return shopId === undefined ? undefined : this.read(Shops.byId(shopId)).shopItemBuyInfoMap[goodsId];
  }
  getPurchaseCount(goodsId: number): number {
    return this.findPurchase(goodsId)?.buyNum ?? 0;
  }
  getPurchaseLimit(goodsId: number): number {
    const limit = ShopData.getShopItemConfigById(goodsId)?.buyLimit ?? 0;
    return limit < 0 ? Number.POSITIVE_INFINITY : limit;
  }
  hasReachedLimit(goodsId: number): boolean {
    return this.getPurchaseCount(goodsId) >= this.getPurchaseLimit(goodsId);
  }
  getLastBuyTime(goodsId: number): number {
    return this.findPurchase(goodsId)?.buyTime ?? 0;
  }
  /**
   * Returns the next entry of the price list. Returns undefined after its end, where the last price continues to apply:
   * it is never free or an ad, unless the goods are sold out by then.
   */
  private findNextPrice(goodsId: number): string | undefined {
    return splitList(ShopData.getShopItemConfigById(goodsId)?.needItems)[this.getPurchaseCount(goodsId)];
  }
  checkGoodsIsFree(goodsId: number): boolean {
    return this.findNextPrice(goodsId) === SpecialPrice.free;
  }
  checkGoodsIsNeedAd(goodsId: number): boolean {
    return this.findNextPrice(goodsId) === SpecialPrice.ad;
  }
  private isFreeOrForAd(goodsId: number): boolean {
    return this.checkGoodsIsFree(goodsId) || this.checkGoodsIsNeedAd(goodsId);
  }
  /** Returns the time in ms until the goods can be bought again. Only purchases with a price have to wait. */
  getGoodsCoolingTime(goodsId: number): number {
    const minutes = ShopData.getShopItemConfigById(goodsId)?.buyRefresh ?? 0;
    const lastTime = this.getLastBuyTime(goodsId);
    if (this.isFreeOrForAd(goodsId) || minutes <= 0 || lastTime === 0) return 0;
    return Math.max(0, lastTime + minutes * MINUTE_MS - DateUtil.getServerTimeInMs());
  }
  getGoodsListByStoreType(storeType: number): ShopItemRow[] {
    const shopId = ShopData.getBasicConfigByShopType(storeType)?.ID;
    const ids = shopId === undefined ? [] : this.read(Shops.byId(shopId)).shopItemList;
    return ids.map((id) => ShopData.getShopItemConfigById(id)).filter((row) => row !== undefined);
  }
  checkHaveFreeGoods(): boolean {
    if (!isFeatureUnlocked(FeatureId.Shop)) return false;
    return STORE_TYPES.flatMap((storeType) => this.getGoodsListByStoreType(storeType)).some(
      ({ id }) => !this.hasReachedLimit(id) && this.isFreeOrForAd(id),
    );
  }
  /** Bit field of the diamond packs whose first purchase, which gives double, is used up. */
  get goldShopFlag(): number {
    return this.read(Purchases.usedFirstPurchaseBonuses);
  }
  /** True if the player owns the card that replaces rewarded ads. */
  get hasBoughtAdFreeGift(): boolean {
    return serviceOf('PrivilegeCardService').checkCardActived(PaidCardType.privilege);
  }

  buyShopItem(goodsId: number, count: number, callback: RewardCallback = null): void {
    ProtoSendHelper.instance.ShopBuy(
      goodsId,
      count,
      createRewardHandler('buyShopItem fail!', (result, reward) => {
        this.fire('SE_shopBuyDailySucc');
        callback?.(result, reward);
      }),
    );
  }
  /** Opens the shop where it sells the given currency. */
  openShopModule(currency: number): void {
    if (!isUnlockedOrShowToast(FeatureId.Shop)) return;
    if (GameModuleMgr.me.isOpen(FeatureId.Shop)) this.fire('OPEN_SHOP_PAGE', currency);
    // Ignored by an open shop, unless it is still loading.
    GameModuleMgr.me.openModule(FeatureId.Shop, currency);
  }

  // All below is unused so far, meant for a button that restocks a shop.
  getGoodsShopId(goodsId: number): number | undefined {
    return ShopData.getShopItemConfigById(goodsId)?.shopId;
  }
  /** Restocks a shop, including goods of recently unlocked features. */
  reqShopRefresh(shopId: number, callback: ResultCallback = null): void {
    ProtoSendHelper.instance.ShopRefresh(shopId, createResultHandler('reqShopRefresh fail!', callback));
  }
}
