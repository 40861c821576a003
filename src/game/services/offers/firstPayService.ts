import { DAY_MS, DateUtil } from '../../../base/dateUtil';
import type { StoredValueType } from '../../../base/ids';
import { FeatureId } from '../../../data/features';
import { PackKind, ProductKind } from '../../../data/products';
import type { PackRow, ShopProductRow } from '../../../data/rows';
import { ActivityData, FirstPayData, PayData } from '../../../data/shopData';
import { FirstPay } from '../../../data/storedValues';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { serviceOf } from '../../registry/serviceMgr';
import { createRewardHandler, FeatureService, type RewardCallback } from '../featureService';

/** Manages the pack for the first payment, which grants a reward on several days, and the packs offered after it. */
export class FirstPayService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & {
    FIRST_PAY_FINISH: null;
    REWARD_STATE_REFRESH: null;
  };
  private _canPopup = true;
  /** Battles of today that were won or lost, but not aborted. */
  private _battleCount = 0;
  /** Product that the player is buying, or -1. */
  private _billId = -1;

  override getModuleId(): FeatureId {
    return FeatureId.FirstPay;
  }
  override getGenDataType(): StoredValueType {
    return FirstPay.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    serviceOf('BillService').on('BE_USER_PAY_SUCCESS', ({ data }) => {
      if (data.billId === this._billId) this.fire('FIRST_PAY_FINISH');
    });
    serviceOf('BattleEventService').on('BE_AFTER_END_BATTLE_EVENT', ({ data }) => {
      if (!data.isWin && !data.isDefeat) return;
      // The popup returns if the player loses the first battle of the day.
      if (data.isDefeat && this._battleCount === 0) this._canPopup = true;
      this._battleCount++;
    });
  }
  protected override onStoredValueChanged(): void {
    this.fire('REWARD_STATE_REFRESH');
  }
  protected override onNextDay(): void {
    if (!this.openEntry) return;
    this._canPopup = true;
    this._battleCount = 0;
    this.fire('REWARD_STATE_REFRESH');
  }

  get payCfg(): ShopProductRow | undefined {
    return PayData.getOneProductCfg(ProductKind.firstPay, /* id */ 1);
  }
  /** First pack offered afterwards that the player hasn't bought. */
  get advanceGift(): PackRow | undefined {
    return ActivityData.getActCfgByActId(PackKind.afterFirstPay)?.find(({ id }) => {
      const product = PayData.getOneProductCfg(ProductKind.pack, id);
      return product && serviceOf('BillService').getBillBuyTimes(product.id) <= 0;
    });
  }
  get advancePayCfg(): ShopProductRow | undefined {
    const gift = this.advanceGift;
    return gift && PayData.getOneProductCfg(ProductKind.pack, gift.id);
  }
  /** Time of the first payment, or 0. */
  get payTime(): number {
    return this.read(FirstPay.payTime);
  }
  /** True if the player has bought the first pack. */
  get isActive(): boolean {
    return this.payTime !== 0;
  }
  /** Number of claimed daily rewards. */
  get rewardIndex(): number {
    return this.read(FirstPay.claimedDays);
  }
  /** Number of daily rewards that have become available, including the one for the day of the payment. */
  get maxGetRewardCount(): number {
    if (!this.isActive) return 0;
    // An integer, because the game's time zone is fixed and has no daylight saving time.
    const days = (DateUtil.getLocalDayStartTime() - DateUtil.getLocalDayStartTime(this.payTime)) / DAY_MS;
    return Math.min(days + 1, FirstPayData.firstPayBasicCfg.length);
  }
  get haveReward(): boolean {
    return this.rewardIndex < this.maxGetRewardCount;
  }
  /** True until the last daily reward is claimed. */
  get openBaseGift(): boolean {
    return !this.isActive || this.rewardIndex < FirstPayData.firstPayBasicCfg.length;
  }
  /** True if the screen still has something to offer. */
  get openEntry(): boolean {
    return this.openBaseGift || Boolean(this.advanceGift);
  }
  canOpenModule(): boolean {
    return this.openEntry;
  }
  /** True once a day, after a reload, and after the first battle of a day if it was lost. */
  get needPopup(): boolean {
    return this._canPopup && this.openEntry && (!this.isActive || this.haveReward);
  }
  onPopupOpened(): void {
    this._canPopup = false;
  }

  reqPay(billId: number): void {
    this._billId = billId;
    serviceOf('BillService').pay(billId);
  }
  /** Claims the reward for the first payment. */
  getReward(callback: RewardCallback = null): void {
    ProtoSendHelper.instance.FirstPayTakeReward(
      createRewardHandler('FirstPayTakeReward errorCode = ', (result, reward) => {
        this.fire('REWARD_STATE_REFRESH');
        callback?.(result, reward);
      }),
    );
  }
}
