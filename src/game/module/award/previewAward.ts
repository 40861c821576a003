import type { BonusItem, BonusWrapper } from '../../../base/bonus';
import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { AppEvent } from '../../../base/events';
import type { UIComponent } from '../../../engine/ui/uiComponent';
import { LayerManager } from '../../../framework/panels/layerManager';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { CC_ItemB } from '../../comp/common/items';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { getTooltipX, TooltipScreenCntlr } from '../../comp/tooltip';
import { createNonVirtualList } from '../../comp/virtualList';
import { GameModule } from '../../registry/gameModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { RewardTooltipData } from '../../services/player/popupServices';
import {
  PreviewAwardBinder,
  PreviewAwardComp,
  PreviewAwardItem,
  PreviewAwardMain,
} from '../../ui/PreviewAward';
import type { CL_ListComp } from '../../utils/clListComp';

/** Position of the chest's top centre, and the rewards to show. */
interface RewardTooltip {
  x: number;
  y: number;
  awards: BonusWrapper;
}
const CELL_SIZE_PX = 70;
const ITEM_GAP_PX = 10;
const TOOLTIP_PADDING_PX = 18;
/** Distance from the top of the tooltip to the top of the chest. */
const TOOLTIP_OFFSET_Y = 120;
/** Bottom edge of the tooltip, where its arrow (`img_cusp`) begins. */
const ARROW_OFFSET_Y = 94;

class PreviewItemCntlr extends ComponentCntlr<PreviewAwardItem, BonusItem> {
  protected override onRefresh(): void {
    CC_ItemB.of(this._ui.comp_itemB).setBonusItem(this._data);
  }
}
export class M_PreviewAwardItem extends withCntlr(PreviewAwardItem, PreviewItemCntlr) {}

/** The tooltip. Its width follows the number of rewards. */
class RewardTooltipCntlr extends ComponentCntlr<PreviewAwardComp, RewardTooltip> {
  private _rewardList!: CL_ListComp<BonusItem, M_PreviewAwardItem>;
  protected override onInited(): void {
    this._rewardList = createNonVirtualList(this._ui.list_award, M_PreviewAwardItem);
  }
  protected override onRefresh(): void {
    const { x, y, awards } = this._data;
    const items = awards.getAllBonuses();
    const width = CELL_SIZE_PX * items.length + ITEM_GAP_PX * (items.length - 1);
    this._rewardList.refresh(items);
    this._ui.setSize(width + 2 * TOOLTIP_PADDING_PX, this._ui.height);
    this._ui.list_award.width = width;
    const screenWidth = (this._ui.parent as UIComponent).width;
    this._ui.setXY(getTooltipX(x, this._ui.width, screenWidth), Math.max(0, y - TOOLTIP_OFFSET_Y));
  }
}
export class M_PreviewAwardComp extends withCntlr(PreviewAwardComp, RewardTooltipCntlr) {}

/** Tooltip over a locked chest that shows its rewards. */
export class PreviewAwardCntlr extends TooltipScreenCntlr<PreviewAwardMain, RewardTooltipData> {
  constructor() {
    super(PreviewAwardMain);
  }
  protected override onBindGCompents(): void {
    PreviewAwardBinder.bindAll();
    registerComponents(M_PreviewAwardComp, M_PreviewAwardItem);
  }
  protected override onBuildComplete(): void {
    this.ui.img_cusp.visible = this.ui.comp_award.visible = false;
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    LayerManager.instance.stage[method]('resize', this.updateLayout, this);
  }
  protected override onShow(): void {
    // The screen gets its size after this call.
    EnterFrameDispatcher.instance.callNextFrame(() => this.updateLayout());
  }
  protected override onHide(): void {
    this._data = null;
  }
  /** Called when another chest was tapped while the tooltip is open. */
  updateVo({ data }: AppEvent<RewardTooltipData>): void {
    this._data = data;
    this.updateLayout();
  }

  private updateLayout(): void {
    const { ui, _data: data } = this;
    if (!data || !ui || data.target.isDisposed) return;
    const { target, awards } = data;
    const topCenter = target.displayObject.localToGlobalEx(target.width / 2, 0);
    const { x, y } = ui.displayObject.globalToLocalEx(topCenter.x, topCenter.y);
    ui.img_cusp.visible = ui.comp_award.visible = true;
    M_PreviewAwardComp.of(ui.comp_award).refresh({ x, y, awards });
    ui.img_cusp.setXY(x, ui.comp_award.y + ARROW_OFFSET_Y);
  }
}

export class PreviewAwardModule extends GameModule<PreviewAwardCntlr> {
  constructor() {
    super(PreviewAwardCntlr);
  }
  protected override onModuleListeners(method: ListenerMethod): void {
    serviceOf('PreviewAwardService')[method]('INFO_CHANGE', this._cntlr!.updateVo, this._cntlr);
  }
}
