import { BonusWrapper } from '../../../base/bonus';
import type { CellType, FeatureId } from '../../../base/ids';
import { PayData, ShopRechargeData } from '../../../data/activityData';
import { BillLimits, Bills } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { PlatformEventUtills } from '../../../login/utils/platformEvents';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { serviceOf } from '../../framework/serviceMgr';
import { showAward } from '../featureService';
import { limitOf } from './buyLimits';
import { GenBillService, type ProductCfg } from './genBillService';

/** Payments with real money or vouchers. */
export class BillService extends GenBillService {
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
      if (result !== 0) return;
      // The reward says enough.
      this.thanks?.close();
      showAward(BonusWrapper.parseFromString(reward, true));
      const price = ShopRechargeData.getShopRechargeCfg(chargeConfigId)?.price;
      if (price) PlatformEventUtills.postDouyinEventPay(price / 100);
    }, this);
  }
  /** A pack shows what it brings instead. */
  protected override afterBillSucc(billId: number): void {
    if (!serviceOf('GiftActivityService').getPackReward(billId)?.itemCount) super.afterBillSucc(billId);
  }

  getPurchaseLimit(billId: number): number {
    return limitOf(this.getShopCfg(billId)?.buyLimit);
  }
  hasReachedLimit(billId: number): boolean {
    return this.getBillBuyTimes(billId) >= this.getPurchaseLimit(billId);
  }
}
