import { BonusWrapper } from '../../../base/bonus';
import type { AppEvent } from '../../../base/events';
import type { StoredValueType } from '../../../base/ids';
import { GenBuyLimitUtils, LimitPeriod, parseBuyLimit } from '../../../data/buyLimits';
import { FeatureId } from '../../../data/features';
import { MaterialType } from '../../../data/materialType';
import { PackKind, ProductKind, SpecialPrice } from '../../../data/products';
import type { ShopProductRow } from '../../../data/rows';
import { ActivityData, ConventionShopData, PayData } from '../../../data/shopData';
import { Fashions, FreePacks, RechargeRewards } from '../../../data/storedValues';
import { splitList } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import type { BadgeName } from '../../badges/badges';
import { getUserGenData, serviceOf } from '../../registry/serviceMgr';
import { createRewardResultHandler, FeatureService, type RewardResultCallback } from '../featureService';
import { isFeatureUnlocked } from '../moduleOpenService';
import type { BillService } from '../shop/billService';

/** A page of the screen with packs. */
interface GiftTab {
  moduleId: FeatureId;
  /** Notification badge. */
  red: BadgeName;
  /** Type of the packs on this page. The page with the recharge rewards has none. */
  type?: number;
}
const GIFT_TABS: GiftTab[] = [
  { moduleId: FeatureId.GiftDaily, red: 'GIFT_DAILY', type: PackKind.daily },
  { moduleId: FeatureId.GiftWeekly, red: 'GIFT_WEEKLY', type: PackKind.weekly },
  { moduleId: FeatureId.GiftMonthly, red: 'GIFT_MONTHLY', type: PackKind.monthly },
  { moduleId: FeatureId.GiftRecharge, red: 'GIFT_RECHARGE' },
];
const FREE_PRICES: (string | undefined)[] = [SpecialPrice.free, SpecialPrice.ad];

/** Returns whether the pack contains a costume that the player has, because buying it again would be useless. */
const containsOwnedFashion = (packId: number): boolean =>
  BonusWrapper.parseOrEmpty(ActivityData.getActCfgById(packId)?.reward)
    .getAllBonuses()
    .some(
      ({ materialType, materialId }) =>
        materialType === MaterialType.FASHION && getUserGenData().get(Fashions.byId(materialId)) !== null,
    );

export type PurchaseCallback = ((done: boolean, reward?: BonusWrapper | null) => void) | null;

/** Sells daily, weekly and monthly packs, and grants rewards for the total amount of payments. */
export class GiftActivityService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & {
    /** Fired when the player has taken a free pack, with its ID. */
    BS_BUY_FREE_GOODS_SUCCESS: number;
    /** Fired instead for free packs that are rewards, such as for sharing the game. */
    BS_GET_FREE_GOODS_SUCCESS: number;
    /** Fired after each payment for a pack, with its contents. */
    BS_BUY_FIRST_PAY_SUCCESS: { bonusWrapper: BonusWrapper };
    GET_RECHARGE_GOODS_SUCCESS: null;
    // No listeners so far: for an exchange screen.
    BS_GOTO_EXCHANGE_PANEL: null;
  };
  override getModuleId(): FeatureId {
    return FeatureId.GiftActivity;
  }
  override getGenDataType(): StoredValueType {
    return FreePacks.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    serviceOf('BillService').on('BE_USER_PAY_SUCCESS', this.onPaid, this);
  }
  /** Returns the reward of a paid pack on one of the pages, or null for other products. */
  getPackReward(billId: number): BonusWrapper | null {
    // `functionID2` is the ID of the pack that the product sells.
    const pack = ActivityData.getActCfgById(PayData.getCfgById(billId)?.functionID2 ?? 0);
    if (!pack) return null;
    const isTabPack = GIFT_TABS.some(({ type }) => type === pack.activityTypeID);
    return isTabPack ? BonusWrapper.parseOrEmpty(pack.reward) : null;
  }
  private onPaid({ data }: AppEvent<{ billId: number }>): void {
    const bonusWrapper = this.getPackReward(data.billId);
    // The rewards dialog opens on a message from the server, because only the server knows the contents of random
    // boxes.
    if (bonusWrapper) this.fire('BS_BUY_FIRST_PAY_SUCCESS', { bonusWrapper });
  }

  get unlockGiftModules(): GiftTab[] {
    return GIFT_TABS.filter(({ moduleId }) => isFeatureUnlocked(moduleId));
  }
  private get billService(): BillService {
    return serviceOf('BillService');
  }
  private getProduct(packId: number): ShopProductRow | undefined {
    return PayData.getOneProductCfg(ProductKind.pack, packId);
  }
  /** Returns whether the pack costs money. `typeParameter` is its price in yuan. */
  private isPaid(packId: number): boolean {
    return (ActivityData.getActCfgById(packId)?.typeParameter ?? 0) > 0;
  }

  /** Returns the number of purchases of a free pack in the current period. */
  getActBuyLimit(packId: number): number {
    const { period } = parseBuyLimit(ConventionShopData.getConventionShopItem(packId)?.buyLimit);
    // Each pack is an activity of its own.
    const id =
      period === LimitPeriod.activity
        ? this.billService.getDataIdActivity(/* activityId */ packId, /* billId */ packId)
        : GenBuyLimitUtils.getDataId(period, packId);
    return id === null ? 0 : this.read(FreePacks.byId(id));
  }
  /** Returns the number of purchases of a paid product in the current period. */
  getBillBuyLimit(billId: number): number {
    return this.billService.getBillBuyTimes(billId);
  }
  /** Returns how often the player can still buy the pack in the current period. */
  getRemainingPurchases(packId: number): number {
    if (containsOwnedFashion(packId)) return 0;
    if (!this.isPaid(packId)) {
      const { maxCount } = parseBuyLimit(ConventionShopData.getConventionShopItem(packId)?.buyLimit);
      return Math.max(0, maxCount - this.getActBuyLimit(packId));
    }
    const product = this.getProduct(packId);
    if (!product) return 0;
    return Math.max(0, parseBuyLimit(product.buyLimit).maxCount - this.getBillBuyLimit(product.id));
  }
  hasBuyActivityGiftFull(packId: number): boolean {
    return this.getRemainingPurchases(packId) === 0;
  }
  /** Returns whether the next purchase is free. Prices can differ for each purchase, and the last one repeats. */
  private isNextFree(packId: number): boolean {
    const prices = splitList(ConventionShopData.getConventionShopItem(packId)?.buyType);
    const price = prices[this.getActBuyLimit(packId)] ?? prices.at(-1);
    return FREE_PRICES.includes(price?.split(':')[0]);
  }
  /** Returns whether the page with packs of this type has a free one. */
  hasFreePack(type: number): boolean {
    if (!this.unlockGiftModules.some((tab) => tab.type === type)) return false;
    return (ActivityData.getActCfgByActId(type) ?? []).some(
      ({ id }) => !this.isPaid(id) && this.isNextFree(id) && this.getRemainingPurchases(id) > 0,
    );
  }

  /**
   * Buys a pack. For a paid pack, the callback runs when the payment starts, not when it is complete. `isPurchase` is
   * false for free rewards, which fire a separate event.
   */
  buyActivityGift(packId: number, callback: PurchaseCallback = null, isPurchase = true): void {
    if (this.isPaid(packId)) {
      const product = this.getProduct(packId);
      if (!product) return;
      this.billService.pay(product.id);
      callback?.(true);
    } else this.buyFreeGift(packId, (result, reward) => result === 0 && callback?.(true, reward), isPurchase);
  }
  /** Takes a pack that costs nothing or a rewarded ad. */
  buyFreeGift(packId: number, callback: RewardResultCallback = null, isPurchase = true): void {
    const onReply = createRewardResultHandler('BuyCommonPackage error', (result, reward) => {
      if (result === 0)
        this.fire(isPurchase ? 'BS_BUY_FREE_GOODS_SUCCESS' : 'BS_GET_FREE_GOODS_SUCCESS', packId);
      callback?.(result, reward);
    });
    ProtoSendHelper.instance.BuyCommonPackage(packId, onReply);
  }

  /** Claims a reward for the total amount of payments. */
  getRechargeGift(rewardId: number, callback: RewardResultCallback = null): void {
    const onReply = createRewardResultHandler('TakeAccumulateRechargeReward error', (result, reward) => {
      if (result === 0) this.fire('GET_RECHARGE_GOODS_SUCCESS');
      callback?.(result, reward);
    });
    ProtoSendHelper.instance.TakeAccumulateRechargeReward(rewardId, onReply);
  }
  /** Returns 1 if the reward was claimed, otherwise 0. */
  getRechargeBuyLimit(activityId: number, rewardId: number): number {
    const claimedIds = this.read(RechargeRewards.byId(activityId));
    return Number(claimedIds.includes(rewardId));
  }

  // All below is unused so far, meant for an exchange screen.
  exchange(): void {
    this.fire('BS_GOTO_EXCHANGE_PANEL');
  }
}
