// Purchases with real money, paid with a voucher or through the host platform. The server confirms each purchase.

import { BonusItem } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import type { StoredValueType } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { ActivityDateCheckUtil } from '../../../data/activityTime';
import { GenBuyLimitUtils, LimitPeriod, parseBuyLimit } from '../../../data/buyLimits';
import { FloatTipsManager } from '../../../framework/panels/floatTips';
import { type MessageDialog, SystemPanels } from '../../../framework/panels/systemPanels';
import { GenProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { PlatformEventUtills } from '../../../projectCore/platform/platformEvents';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { HostEnvironment, type PlatformOrder } from '../../../projectCore/starter/environment';
import { UserGenericData } from '../../../protocol/records/userGenericData';
import { ServiceMgr } from '../../registry/serviceMgr';

const NO_VOUCHER = '-1';

interface PayRequest {
  billId: number;
  /** Listeners can set this to false to cancel the payment. */
  canPay: boolean;
}
export interface PaidBill {
  /** ID of the product. */
  billId: number;
  orderId: number;
  /** Order ID of the payment provider. */
  tolvOrderId: string;
  /** 1 if a voucher paid for the product, otherwise 0. */
  useProduct: number;
}
export interface ProductCfg {
  id: number;
  /** Voucher that can pay for the product, as "type:id:count", or `NO_VOUCHER`. */
  useProduct: string;
  buyLimit: string;
  functionID2: number;
  price: number;
}

let findActivityRow: (id: number) => unknown = () => null;
/** Provides the rows of activities, for purchase limits that restart with each run of an activity. */
export const GenActivityDataUtil = {
  setActivityCfgData(findRow: (id: number) => unknown): void {
    findActivityRow = findRow;
  },
  getActivityCfgData: (id: number): unknown => findActivityRow(id),
};

/** Starts payments, and reports completed ones. In all names, `billId` is the ID of the product. */
export abstract class GenBillService extends ServiceBaseWithReconnect {
  declare readonly eventTypes: ServiceBaseWithReconnect['eventTypes'] & {
    BE_USER_PAY_SUCCESS: { billId: number };
    // No listeners so far: for platforms that check payments before they start.
    BE_BEFORE_PAY: PayRequest;
  };
  protected successDialog: MessageDialog | null = null;

  protected abstract getShopCfg(billId: number): ProductCfg | null | undefined;
  protected abstract getBillGenDataType(): StoredValueType;
  protected abstract getBillBuyLimitGenDataType(): StoredValueType;
  /** Hook that requests the rewards of a paid order. */
  protected tryAwardOrder(_orderId: number, _billId: number): void {}
  protected afterBillSucc(_billId: number): void {
    this.successDialog = SystemPanels.showSuccessPanel('恭喜充值成功!');
  }
  get genNetHelper(): typeof GenProtoSendHelper.instance {
    return GenProtoSendHelper.instance;
  }

  protected override initOKEnd(): void {
    this.genNetHelper.on_PushBillPaySucc(({ result, ...bill }) => {
      if (result === 0) this.onPaid(bill);
      else reportError(`充值失败!billId:${bill.billId},errCode:${result}`);
    }, this);
  }
  protected onPaid({ billId, orderId, tolvOrderId, useProduct }: PaidBill): void {
    HostEnvironment.callFunc('funcUserChargeSucc', billId, orderId, tolvOrderId, useProduct);
    const price = this.getShopCfg(billId)?.price;
    // Vouchers are no payment. Prices are in fen, and the platform expects yuan.
    if (price && !useProduct) PlatformEventUtills.postDouyinEventPay(price / 100);
    this.tryAwardOrder(orderId, billId);
    this.fire('BE_USER_PAY_SUCCESS', { billId });
    this.afterBillSucc(billId);
  }

  /** Pays with a voucher if the player has one, otherwise through the host platform. */
  pay(billId: number): void {
    if (this.payWithCoin(billId)) return;
    // Listeners and the platform can cancel the payment by setting `canPay` to false.
    const request: PayRequest = { billId, canPay: true };
    this.fire('BE_BEFORE_PAY', request);
    HostEnvironment.callFunc('funcBeforeUserCharge', request);
    if (!request.canPay || !HostEnvironment.getVar('funcPlatformPay')) return;
    this.payCommon(billId, (param) => HostEnvironment.callFunc('funcPlatformPay', param));
  }

  /**
   * Pays with a voucher. Returns false if the player has none for this product. If the server refuses the voucher, no other
   * payment starts.
   */
  payWithCoin(billId: number): boolean {
    const voucherText = this.getShopCfg(billId)?.useProduct;
    if (!voucherText || voucherText === NO_VOUCHER) return false;
    const voucher = BonusItem.parseFromString(voucherText);
    if (!voucher) return false;
    if (ServiceMgr.me.getMaterialCount(voucher.materialType, voucher.materialId) < voucher.count)
      return false;
    this.genNetHelper.GenBuyByVoucher(billId, ({ result }) => {
      if (result === 0) return;
      reportError(`代金券购买失败!billId:${billId},errCode:${result}`);
      FloatTipsManager.instance.addFloatTips('购买失败');
    });
    return true;
  }

  /** Creates an order on the server, and calls back with its data for the platform. */
  payCommon(billId: number, callback: (order: PlatformOrder) => void): void {
    this.genNetHelper.GenGetOrderInfo(billId, ({ result, payParam }) => {
      if (result === 0) {
        callback(JSON.parse(payParam) as PlatformOrder);
        return;
      }
      // Without an order, the log contains the ID of the product.
      reportError(`获取订单信息错误!orderId:${billId},errCode:${result}`);
      FloatTipsManager.instance.addFloatTips('购买失败');
    });
  }

  /** Returns the number of purchases in the current period of the product's limit. */
  getBillBuyTimes(billId: number): number {
    const product = this.getShopCfg(billId);
    if (!product) return 0;
    const { period } = parseBuyLimit(product.buyLimit);
    const id =
      period === LimitPeriod.activity
        ? this.getDataIdActivity(product.functionID2, billId)
        : GenBuyLimitUtils.getDataId(period, billId, DateUtil.getServerTimeInMs());
    if (id === null) return 0;
    return UserGenericData.instance.getData<number>(this.getBillBuyLimitGenDataType(), id) ?? 0;
  }

  /** Returns the ID of the counter for purchases in the current run of an activity. */
  getDataIdActivity(activityId: number, billId: number): number {
    if (!GenActivityDataUtil.getActivityCfgData(activityId)) return billId;
    const state = ActivityDateCheckUtil.checkUserActivityTime(activityId);
    if (state.isOpen) return GenBuyLimitUtils.getDataIdActivity(billId, state.curLoopStartTime);
    reportError(`act bill err! activityId:${activityId} is not open! billId:${billId}`);
    return billId;
  }

  // All below is unused so far, meant for rewards that depend on all previous payments.
  /** Returns the total of all payments, at current prices. */
  getTotalSpentMoney(): number {
    const { instance: userData } = UserGenericData;
    const type = this.getBillGenDataType();
    let total = 0;
    for (const billId of userData.getDataIds(type)) {
      const purchases = userData.getData<number>(type, billId) ?? 0;
      total += purchases * (this.getShopCfg(billId)?.price ?? 0);
    }
    return total;
  }
}
