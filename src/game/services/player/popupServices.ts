import type { BonusWrapper } from '../../../base/bonus';
import type { FeatureIdOf } from '../../../base/ids';
import { FeatureId } from '../../../data/features';
import type { UIObject } from '../../../engine/ui/uiObject';
import { ServiceBase } from '../../../framework/services/serviceBase';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import type { ScreenArgs } from '../../registry/screenArgs';
import type { ScreenName } from '../../registry/screenTable';

/** Rewards that a tooltip shows above `target`. */
export interface RewardTooltipData {
  target: UIObject;
  awards: BonusWrapper;
}
/** Attributes that a tooltip shows above `target`. */
export interface AttributeTooltipData {
  target: UIObject;
  props: { propType: number; propValue: number }[];
}

/** Opens a popup. Updates it first if it is already open. */
function openOrUpdate<Name extends ScreenName>(
  id: FeatureIdOf<Name>,
  update: () => void,
  ...data: ScreenArgs<Name>
): void {
  if (GameModuleMgr.me.isOpen(id)) update();
  GameModuleMgr.me.openModule(id, ...data);
}

/** Shows rewards in a tooltip. */
export class PreviewAwardService extends ServiceBase {
  declare readonly eventTypes: ServiceBase['eventTypes'] & { INFO_CHANGE: RewardTooltipData };
  override getModuleId(): FeatureId {
    return FeatureId.PreviewAward;
  }
  showAward(data: RewardTooltipData): void {
    openOrUpdate(FeatureId.PreviewAward, () => this.fire('INFO_CHANGE', data), data);
  }
}
/** Shows attributes in a tooltip. */
export class PropInformationService extends ServiceBase {
  declare readonly eventTypes: ServiceBase['eventTypes'] & {
    PropInformation_INFO_CHANGE: AttributeTooltipData;
  };
  override getModuleId(): FeatureId {
    return FeatureId.PropInformation;
  }
  showProp(data: AttributeTooltipData): void {
    openOrUpdate(FeatureId.PropInformation, () => this.fire('PropInformation_INFO_CHANGE', data), data);
  }
}
