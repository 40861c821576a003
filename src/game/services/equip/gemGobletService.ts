import type { CellType, FeatureId } from '../../../base/ids';
import { GemGobletData } from '../../../data/activityData';
import { Goblet } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { serviceOf } from '../../framework/serviceMgr';
import { FeatureService } from '../featureService';

/** A cup in which diamonds gather while levels are won. When it is full it can be bought. */
export class GemGobletService extends FeatureService {
  private _mayPopup = true;

  override getModuleId(): FeatureId {
    return ModuleId.GemGoblet;
  }
  override getGenDataType(): CellType {
    return Goblet.type;
  }
  protected override onNextDay(): void {
    this._mayPopup = true;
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
  /** Whether the window should open by itself, once a day. Asking uses the "yes" up. */
  get needPopup(): boolean {
    if (!this._mayPopup || !this.isFull || !this.openEntry) return false;
    this._mayPopup = false;
    return true;
  }
}
