import type { FeatureId } from '../../../base/ids';
import { StrategyData } from '../../../data/featureData';
import type { StrategyTipRow } from '../../../data/rows';
import { splitList } from '../../../data/tables';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { isUnlockedOrShowToast } from '../../services/moduleOpenService';
import { StrategyBinder, type StrategyItem, StrategyMain } from '../../ui/Strategy';
import { isClickInside } from '../../utils/clickTarget';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';

/** The dialog with advice after a defeat. */
export class StrategyCntlr extends PopupCntlr<StrategyMain> {
  private _tipList!: CL_ListComp<StrategyTipRow, StrategyItem>;

  constructor() {
    super(StrategyMain, { binder: StrategyBinder });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._tipList = createVirtualList(this.ui.list, (row: StrategyTipRow, cell) => {
      cell.img_banner.url = ImagePathUtils.getUIImgPath('strategy', row.bg);
      cell.img_icon.url = ImagePathUtils.getUIImgPath('strategy', row.icon);
      cell.txt_desc.text = row.dec;
    });
    this._tipList.onClick((row, cell, _index, event) => {
      if (isClickInside(event, cell.btn)) this.openLinkedScreens(row.jump);
    });
  }
  protected override onShow(): void {
    const moduleOpenService = serviceOf('ModuleOpenService');
    this._tipList.refresh(
      StrategyData.strongMethodCfgs.filter(({ limit }) => moduleOpenService.checkCondEnough(limit)),
    );
  }
  /** Opens the screens in `jump`, a list of `screen` or `screen:data`. */
  private openLinkedScreens(jump: string): void {
    const linkedScreens = splitList(jump)
      .map((target) => target.split(':').map(Number) as [FeatureId, number?])
      .filter(([id]) => isUnlockedOrShowToast(id));
    for (const [id, data] of linkedScreens) GameModuleMgr.me.openUntyped(id, data);
    if (linkedScreens.length > 0) this.closeMe();
  }
}
export const StrategyModule = screenModule(StrategyCntlr);
