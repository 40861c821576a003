import type { FeatureId } from '../../../base/ids';
import { ServiceBase } from '../../../framework/services/serviceBase';
import { ModuleId } from '../../data/features';
import { GameModuleMgr } from '../../framework/gameModuleMgr';

/** Opens a popup, or tells the open one what to show now. */
function showIn(id: FeatureId, data: unknown, tell: () => void): void {
  if (GameModuleMgr.me.isOpen(id)) tell();
  else GameModuleMgr.me.openModule(id, data);
}

export class PreviewAwardService extends ServiceBase {
  declare readonly fires: ServiceBase['fires'] & { INFO_CHANGE: any };
  override getModuleId(): FeatureId {
    return ModuleId.PreviewAward;
  }
  showAward(data: unknown): void {
    showIn(this.getModuleId(), data, () => this.fire('INFO_CHANGE', data));
  }
}
export class PropInformationService extends ServiceBase {
  declare readonly fires: ServiceBase['fires'] & { PropInformation_INFO_CHANGE: any };
  override getModuleId(): FeatureId {
    return ModuleId.PropInformation;
  }
  showProp(data: unknown): void {
    showIn(this.getModuleId(), data, () => this.fire('PropInformation_INFO_CHANGE', data));
  }
}
