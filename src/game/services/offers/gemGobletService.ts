import { DateUtil } from '../../../base/dateUtil';
import type { StoredValueType } from '../../../base/ids';
import { FeatureId } from '../../../data/features';
import { GemGobletData } from '../../../data/shopData';
import { PiggyBank } from '../../../data/storedValues';
import { serviceOf } from '../../registry/serviceMgr';
import { FeatureService } from '../featureService';

/** Collects diamonds when levels are won. The player can buy them once the piggy bank is full. */
export class GemGobletService extends FeatureService {
  /** Day on which the offer was last shown, as the time of its midnight. */
  private _popupDay = 0;

  override getModuleId(): FeatureId {
    return FeatureId.GemGoblet;
  }
  override getGenDataType(): StoredValueType {
    return PiggyBank.type;
  }
  /** Number of diamonds in the piggy bank. */
  get storageNum(): number {
    return this.read(PiggyBank.diamondCount);
  }
  get isFull(): boolean {
    return this.storageNum >= GemGobletData.basicCfg.limitNum;
  }
  /** True if the player has reached the purchase limit. */
  get sellNull(): boolean {
    return serviceOf('BillService').hasReachedLimit(GemGobletData.basicCfg.shopProductID);
  }
  get openEntry(): boolean {
    return !this.sellNull;
  }
  canOpenModule(): boolean {
    return this.openEntry;
  }
  /** True if the offer wasn't shown today. Also true after a reload. */
  get needPopup(): boolean {
    return this.isFull && this.openEntry && this._popupDay !== DateUtil.getLocalDayStartTime();
  }
  onPopupOpened(): void {
    this._popupDay = DateUtil.getLocalDayStartTime();
  }
}
