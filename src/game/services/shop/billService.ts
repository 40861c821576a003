import { BonusWrapper } from '../../../base/bonus';
import type { CellType, FeatureId } from '../../../base/ids';
import { PayData, ShopRechargeData } from '../../../data/activityData';
import { BillLimits, Bills, Settings } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { GenProtoSendHelper, ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { PlatformEventUtills } from '../../../projectCore/platform/platformEvents';
import { afterCodeLoaded } from '../../framework/deferredCode';
import { getUserGenData, serviceOf } from '../../framework/serviceMgr';
import { onSuccess, showAward } from '../featureService';
import { parseBuyLimit } from './buyLimits';
import { GenBillService, type PaidBill, type ProductCfg } from './genBillService';

/** Payments with real money or vouchers. */
export class BillService extends GenBillService {
  private _thanked = 0;

  override getModuleId(): FeatureId {
    return ModuleId.Bill;
  }
  protected override getBillGenDataType(): CellType {
    return Bills.type;
  }
  protected override getBillBuyLimitGenDataType(): CellType {
    return BillLimits.type;
  }
  protected override getShopCfg(billId: number): ProductCfg | undefined {
    return PayData.getCfgById(billId);
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    ProtoSendHelper.instance.on_PushRechargeReward(({ result, reward, chargeConfigId }) => {
      if (result === 0) this.onReward(reward, chargeConfigId);
    }, this);
    this.thankForMissed();
    // Called after each login, when all data are there.
    serviceOf('UserDataService').on('SE_ON_INIT_SUCC', this.thankForMissed, this);
  }
  private onReward(reward: string, chargeConfigId: number): void {
    // The window with the reward takes the place of the one with the thanks.
    this.thanks?.close();
    showAward(BonusWrapper.parseFromString(reward, true));
    const price = ShopRechargeData.getShopRechargeCfg(chargeConfigId)?.price;
    if (price) PlatformEventUtills.postDouyinEventPay(price / 100);
  }

  /** Thanks for purchases of which the page has heard nothing: many players pay in another app. */
  private thankForMissed(): void {
    const thanked = Math.max(this._thanked, Number(getUserGenData().get(Settings.thanked)));
    const missed = getUserGenData()
      .get(Bills.last)
      .filter(({ number }) => number > thanked);
    this._thanked = Math.max(thanked, ...missed.map(({ number }) => number));
    afterCodeLoaded(() => {
      for (const { billId, orderId, chargeConfigId, reward } of missed) {
        super.onPaid({ billId, orderId, tolvOrderId: String(orderId), useProduct: Number(orderId === 0) });
        if (reward) this.onReward(reward, chargeConfigId);
      }
      if (missed.length > 0) this.saveThanked();
    });
  }
  protected override onPaid(bill: PaidBill): void {
    super.onPaid(bill);
    this._thanked = getUserGenData().get(Bills.last).at(-1)?.number ?? 0;
    this.saveThanked();
  }
  private saveThanked(): void {
    GenProtoSendHelper.instance.GenUserChangeSettingItem(
      Settings.thanked.id,
      String(this._thanked),
      onSuccess('thanked purchases '),
    );
  }
  /** Thanks the player, except for packs: they show what they bring instead. */
  protected override afterBillSucc(billId: number): void {
    this.thanks = null;
    if (!serviceOf('GiftActivityService').getPackReward(billId)?.itemCount) super.afterBillSucc(billId);
  }

  getPurchaseLimit(billId: number): number {
    return parseBuyLimit(this.getShopCfg(billId)?.buyLimit);
  }
  hasReachedLimit(billId: number): boolean {
    return this.getBillBuyTimes(billId) >= this.getPurchaseLimit(billId);
  }
}
