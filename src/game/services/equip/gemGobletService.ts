import { DateUtil } from '../../../base/dateUtil';
import type { CellType, FeatureId } from '../../../base/ids';
import { GemGobletData } from '../../../data/activityData';
import { Goblet } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { serviceOf } from '../../framework/serviceMgr';
import { FeatureService } from '../featureService';

/** A cup in which diamonds gather while levels are won. When it is full it can be bought. */
export class GemGobletService extends FeatureService {
  private _popupDay = 0;

  override getModuleId(): FeatureId {
    return ModuleId.GemGoblet;
  }
  override getGenDataType(): CellType {
    return Goblet.type;
  }
  get storageNum(): number {
    return this.read(Goblet.stored);
  }
  get isFull(): boolean {
    return this.storageNum >= GemGobletData.basicCfg.limitNum;
  }
  get sellNull(): boolean {
    return serviceOf('BillService').hasReachedLimit(GemGobletData.basicCfg.shopProductID);
  }
  get openEntry(): boolean {
    return !this.sellNull;
  }
  canOpenModule(): boolean {
    return this.openEntry;
  }
  /** Once a day, and after a reload. */
  get needPopup(): boolean {
    return this.isFull && this.openEntry && this._popupDay !== DateUtil.getLocalDayStartTime();
  }
  onPopupOpened(): void {
    this._popupDay = DateUtil.getLocalDayStartTime();
  }
}
