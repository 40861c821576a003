// The window about a piece of equipment, beside the one that is worn in its place.

import { ModuleId } from '../../../data/features';
import { CC_EquipBox } from '../../comp/common/equips';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import {
  equips,
  type Piece,
  qualityText,
  scopeText,
  showBlocks,
  showCost,
  strengthen,
} from '../../comp/equipPieces';
import { PopupCntlr } from '../../comp/popup';
import { recordList } from '../../comp/recordList';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { screenModule } from '../../framework/screenModule';
import { EquipTipBinder, EquipTipCell, EquipTipMain } from '../../ui/EquipTip';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showPayable } from '../../utils/matNotEnough';
import { plainTip } from '../../utils/tips';

const UPDATED = 'ME_MATERIAL_UPDATE';
/** The `source` of a box that shows the level of its piece. */
const IN_TIP = 3;
const [WIDTH, GAP] = [290, 15];

class TipCellCntlr extends CompCntlr<EquipTipCell, Piece> {
  protected override onInited(): void {
    const { _ui: ui } = this;
    CC_EquipBox.of(ui.comp_equip).source = IN_TIP;
    ui.btn_use.onClick(() =>
      equips().reqWearEquip(false, this._data.gId, GameModuleMgr.me.closer(ModuleId.EquipTip)),
    );
    ui.btn_recycle.onClick(() => equips().reqRecycleEquip([this._data.gId], () => plainTip('回收成功')));
    ui.btn_strengthen.onClick(() => strengthen(this._data));
  }
  protected override onRefresh(): void {
    const { _ui: ui, _data: piece } = this;
    const { quality, material, wearState } = piece;
    ui.txt_name.text = material.name;
    CC_EquipBox.of(ui.comp_equip).refresh(piece);
    ui.loader_bg.url = ImagePathUtils.getTipsQualityBg(quality);
    ui.txt_quality.text = qualityText(quality);
    ui.txt_effect.text = scopeText(material.basicCfg?.effectUnit);
    ui.ctrl.selectedIndex = wearState;
    showBlocks(ui.list_attr, piece);
    const affordable = showCost(ui, piece);
    showPayable(ui.btn_strengthen, affordable === true, ui.btn_strengthen.comp_red);
    // At the top level there is nothing left to pay for.
    const atTop = piece.isWorn && affordable === null;
    ui.btn_strengthen.visible = ui.cost_1.visible = ui.cost_2.visible = !atTop;
  }
}
export class M_EquipTipCell extends withCntlr(EquipTipCell, TipCellCntlr) {}

export class EquipTipCntlr extends PopupCntlr<EquipTipMain, Piece> {
  private _list!: CL_ListComp<Piece>;

  constructor() {
    super(EquipTipMain, { binder: EquipTipBinder, logic: [M_EquipTipCell] });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._list = recordList(this.ui.list_tip, M_EquipTipCell);
  }
  protected override onShow(): void {
    this.refresh();
  }
  refresh(): void {
    const { _data: piece } = this;
    if (piece.gId > 0 && !equips().getMyMaterialById(piece.gId)) {
      // The piece is gone: it was recycled.
      this.closeMe();
      return;
    }
    const worn = piece.isWorn ? undefined : equips().getBodyEquip(piece.type, piece.gId);
    const shown = worn ? [worn, piece] : [piece];
    const list = this.ui.list_tip;
    list.width = WIDTH * shown.length + GAP * (shown.length - 1);
    list.x = (this.ui.width - list.width) / 2;
    this._list.refresh(shown);
  }
}
export const EquipTipModule = screenModule(EquipTipCntlr, [
  ['EquipService', 'EQUIP_UPDATA_INFO', 'refresh'],
  ['MoneyService', UPDATED, 'refresh'],
  ['BasicItemService', UPDATED, 'refresh'],
]);
