import { DateUtil } from '../../../base/dateUtil';
import type { StoredValueType } from '../../../base/ids';
import { OfferDateCheckUtil } from '../../../data/activityTime';
import { FeatureId } from '../../../data/features';
import { PackKind } from '../../../data/products';
import { ActivityData } from '../../../data/shopData';
import { FreePacks } from '../../../data/storedValues';
import { serviceOf } from '../../registry/serviceMgr';
import { FeatureService, markOfferShown, wasOfferShown } from '../featureService';
import type { GiftActivityService, PurchaseCallback } from './giftActivityService';

/** Key that stores when the offer was last shown. */
const OFFER_KEY = 'outfit sale';

/** Limited-time sale of a costume. */
export class FashionBuyService extends FeatureService {
  override getModuleId(): FeatureId {
    return FeatureId.FashionBuy;
  }
  override getGenDataType(): StoredValueType {
    return FreePacks.type;
  }
  /** ID of the pack on sale, or -1. */
  get activityId(): number {
    const packs = ActivityData.getActCfgByActId(PackKind.fashion) ?? [];
    return packs.find(({ id }) => OfferDateCheckUtil.checkUserActivityTime(id).isOpen)?.id ?? -1;
  }
  private get gifts(): GiftActivityService {
    return serviceOf('GiftActivityService');
  }
  get isActivityOpen(): boolean {
    const id = this.activityId;
    return id !== -1 && !this.gifts.hasBuyActivityGiftFull(id);
  }
  canOpenModule(): boolean {
    return this.isActivityOpen;
  }
  get actEndTime(): number {
    return this.isActivityOpen ? OfferDateCheckUtil.checkUserActivityTime(this.activityId).curLoopEndTime : 0;
  }
  /** True once a day during the sale. */
  get needPopup(): boolean {
    return this.isActivityOpen && !wasOfferShown(OFFER_KEY, DateUtil.getLocalDayStartTime());
  }
  onPopupOpened(): void {
    markOfferShown(OFFER_KEY, DateUtil.getLocalDayStartTime());
  }
  buyActivityGift(callback: PurchaseCallback = null): void {
    this.gifts.buyActivityGift(this.activityId, callback);
  }
}
