// Restores stamina over time, and sells it. Each battle costs stamina.

import { BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import type { StoredValueType } from '../../../base/ids';
import { BuyStaminaData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { Item } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { PaidCardType } from '../../../data/products';
import { PrivilegeCardData } from '../../../data/shopData';
import { Stamina } from '../../../data/storedValues';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { getUserGenData, ServiceMgr, serviceOf } from '../../registry/serviceMgr';
import { createReplyHandler } from '../featureService';
import type { DataChange } from './userDataService';

/** How the player pays for stamina. */
export const StaminaPayment = { price: 0, ad: 1 } as const;
export type StaminaPayment = (typeof StaminaPayment)[keyof typeof StaminaPayment];
const CHECK_INTERVAL_MS = 5000;
/** Additional delay of requests, so that they don't reach the server before the stamina is due. */
const SERVER_DELAY_MS = 1000;

/** In names, `energy` and `physical` mean stamina, too. */
export class BuyStaminaService extends ServiceBaseWithReconnect implements IFrameListener {
  declare readonly eventTypes: ServiceBaseWithReconnect['eventTypes'] & { ON_ENERGY_RECOVER: null };
  override getModuleId(): FeatureId {
    return FeatureId.BuyStamina;
  }
  getGenDataType(): StoredValueType {
    return Stamina.type;
  }
  /** Does nothing, because `UserDataService` reloads the player's data. */
  override handleReconnect(): void {}
  protected override initOKEnd(): void {
    EnterFrameDispatcher.instance.addTimeListener(this, CHECK_INTERVAL_MS);
    serviceOf('BasicItemService').on('ME_MATERIAL_UPDATE', this.onMaterialsChanged, this);
    serviceOf('UserDataService').on('UDE_pushUserGenDataChanged', this.onStoredValueChanged, this);
    serviceOf('PrivilegeCardService').on('MONTHLY_CARD_BUY_SUCCESS', this.energyCheckAndRecover, this);
    this.energyCheckAndRecover();
  }
  onEnterFrame(): void {
    this.energyCheckAndRecover();
  }
  private onMaterialsChanged(event: { data: { materialType: number; materialId: number }[] }): void {
    const hasStamina = event.data.some(
      (material) => material.materialType === MaterialType.ITEM && material.materialId === Item.stamina,
    );
    if (hasStamina) this.energyCheckAndRecover();
  }
  private onStoredValueChanged(event: { data: DataChange }): void {
    if (event.data.type === Stamina.type && event.data.id === Stamina.recoverTime.id)
      this.fire('ON_ENERGY_RECOVER');
  }

  private get cfg() {
    return BuyStaminaData.basicCfg;
  }
  get lastRecoverTime(): number {
    return getUserGenData().get(Stamina.recoverTime);
  }
  /** Time of the next request, with `SERVER_DELAY_MS` as a reserve. */
  get nextRecoverTime(): number {
    return this.lastRecoverTime + BuyStaminaData.restoreMs + SERVER_DELAY_MS;
  }
  /** Limit of the stamina that is restored automatically. */
  get physicalMaxValue(): number {
    const cardBonus = serviceOf('PrivilegeCardService').checkCardActived(PaidCardType.privilege)
      ? PrivilegeCardData.extraConfig.monthlyCardPrivilege1
      : 0;
    return this.cfg.staminaToplimit + cardBonus;
  }
  /** Requests the stamina that is due. */
  energyCheckAndRecover(): void {
    const count = ServiceMgr.me.getMaterialCount(MaterialType.ITEM, Item.stamina);
    const isDue = DateUtil.getServerTimeInMs() >= this.nextRecoverTime;
    if (isDue && count < this.physicalMaxValue) ProtoSendHelper.instance.EnergyCheckAndRecover();
  }

  reqEnergyBuyReward(payment: StaminaPayment, callback: (reward: BonusWrapper | null) => void): void {
    ProtoSendHelper.instance.EnergyBuyReward(
      payment,
      createReplyHandler('buyEnergy fail!', ({ reward }) => callback(BonusWrapper.parseFromString(reward))),
    );
  }
  getEnergBuyCount(payment: StaminaPayment): number {
    return getUserGenData().get(payment === StaminaPayment.ad ? Stamina.adPurchases : Stamina.paidPurchases);
  }
  getMaxBuyCount(payment: StaminaPayment): number {
    return payment === StaminaPayment.ad ? this.cfg.advertisementToplimit : this.cfg.purchaseToplimit;
  }
  getBuyReward(payment: StaminaPayment): string {
    return payment === StaminaPayment.ad ? this.cfg.advertisementRestore : this.cfg.purchaseRestore;
  }
  getPriceBuyCost(): string {
    return this.cfg.purchasePrice;
  }
}
