import { BonusWrapper } from '../../../base/bonus';
import type { StoredValueType } from '../../../base/ids';
import { parseBuyLimit } from '../../../data/buyLimits';
import { FeatureId } from '../../../data/features';
import { PayData } from '../../../data/shopData';
import { PurchaseCounts, Purchases, Settings } from '../../../data/storedValues';
import { GenProtoSendHelper, ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { runAfterDeferredCode } from '../../registry/deferredCode';
import { getUserGenData, serviceOf } from '../../registry/serviceMgr';
import { createReplyHandler, showAward } from '../featureService';
import { GenBillService, type PaidBill, type ProductCfg } from './genBillService';

/** Manages payments, and confirms each purchase with a dialog. Purchases are numbered. */
export class BillService extends GenBillService {
  /** Number of the last purchase that was confirmed to the player by a dialog. */
  private _lastConfirmedNumber = 0;

  override getModuleId(): FeatureId {
    return FeatureId.Bill;
  }
  protected override getBillGenDataType(): StoredValueType {
    return Purchases.type;
  }
  protected override getBillBuyLimitGenDataType(): StoredValueType {
    return PurchaseCounts.type;
  }
  protected override getShopCfg(billId: number): ProductCfg | undefined {
    return PayData.getCfgById(billId);
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    ProtoSendHelper.instance.on_PushRechargeReward(({ result, reward }) => {
      if (result === 0) this.onReward(reward);
    }, this);
    this.confirmMissedPurchases();
    // Fired after each login, when all data has loaded.
    serviceOf('UserDataService').on('SE_ON_INIT_SUCC', this.confirmMissedPurchases, this);
  }
  private onReward(reward: string): void {
    // The rewards dialog replaces the one that thanks the player.
    this.successDialog?.close();
    showAward(BonusWrapper.parseOrEmpty(reward));
  }

  /** Confirms purchases that were completed while the page was closed. Many players pay in another app. */
  private confirmMissedPurchases(): void {
    const lastPurchaseNumber = Math.max(
      this._lastConfirmedNumber,
      Number(getUserGenData().get(Settings.lastConfirmedPurchase)),
    );
    const missedPurchases = getUserGenData()
      .get(Purchases.recentPurchases)
      .filter(({ number }) => number > lastPurchaseNumber);
    this._lastConfirmedNumber = Math.max(lastPurchaseNumber, ...missedPurchases.map(({ number }) => number));
    runAfterDeferredCode(() => {
      for (const { billId, orderId, reward } of missedPurchases) {
        const isPaidByVoucher = orderId === 0;
        // Not `this.onPaid`, which would save the number after each purchase.
        super.onPaid({ billId, orderId, tolvOrderId: String(orderId), useProduct: Number(isPaidByVoucher) });
        if (reward) this.onReward(reward);
      }
      if (missedPurchases.length > 0) this.saveLastConfirmedNumber();
    });
  }
  protected override onPaid(bill: PaidBill): void {
    super.onPaid(bill);
    // The server sends the new list before it reports the purchase.
    this._lastConfirmedNumber = getUserGenData().get(Purchases.recentPurchases).at(-1)?.number ?? 0;
    this.saveLastConfirmedNumber();
  }
  private saveLastConfirmedNumber(): void {
    GenProtoSendHelper.instance.GenUserChangeSettingItem(
      Settings.lastConfirmedPurchase.id,
      String(this._lastConfirmedNumber),
      createReplyHandler('saving the last confirmed purchase '),
    );
  }
  /** Thanks the player, except for packs, which show their rewards instead. */
  protected override afterBillSucc(billId: number): void {
    this.successDialog = null;
    if (!serviceOf('GiftActivityService').getPackReward(billId)?.itemCount) super.afterBillSucc(billId);
  }

  getPurchaseLimit(billId: number): number {
    return parseBuyLimit(this.getShopCfg(billId)?.buyLimit).maxCount;
  }
  hasReachedLimit(billId: number): boolean {
    return this.getBillBuyTimes(billId) >= this.getPurchaseLimit(billId);
  }
}
