import { FeatureId } from '../../../data/features';
import { CC_EquipBox, CellSource } from '../../comp/common/equips';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import {
  type EquipItem,
  equipService,
  formatCampScope,
  formatQuality,
  showAttrBlocks,
  showUpgradeCost,
  upgradeEquipItem,
} from '../../comp/equipItems';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { RequestScope } from '../../services/requestScope';
import { EquipTipBinder, EquipTipCell, EquipTipMain } from '../../ui/EquipTip';
import { setButtonAvailable } from '../../utils/buttonState';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showPlainToast } from '../../utils/toasts';

const UPDATE_EVENT = 'ME_MATERIAL_UPDATE';
const CELL_WIDTH_PX = 290;
const CELL_GAP_PX = 15;

/** One of the compared items. */
class TipCellCntlr extends ComponentCntlr<EquipTipCell, EquipItem> {
  protected override onInited(): void {
    const { _ui: ui } = this;
    CC_EquipBox.of(ui.comp_equip).source = CellSource.dialog;
    ui.btn_use.onClick(() =>
      equipService().reqWearEquip(
        RequestScope.single,
        this._data.gId,
        GameModuleMgr.me.closeCallback(FeatureId.EquipTip),
      ),
    );
    ui.btn_recycle.onClick(() =>
      equipService().reqRecycleEquip([this._data.gId], () => showPlainToast('回收成功')),
    );
    ui.btn_strengthen.onClick(() => upgradeEquipItem(this._data));
  }
  protected override onRefresh(): void {
    const { _ui: ui, _data: equip } = this;
    const { quality, material } = equip;
    ui.txt_name.text = material.name;
    CC_EquipBox.of(ui.comp_equip).refresh(equip);
    ui.loader_bg.url = ImagePathUtils.getTipsQualityBg(quality);
    ui.txt_quality.text = formatQuality(quality);
    ui.txt_effect.text = formatCampScope(material.basicCfg?.effectUnit);
    ui.ctrl.selectedState = equip.isEquipped ? 'equipped' : 'inventory';
    showAttrBlocks(ui.list_attr, equip);
    const upgradeState = showUpgradeCost(ui, equip);
    setButtonAvailable(ui.btn_strengthen, upgradeState === 'affordable', ui.btn_strengthen.comp_red);
    const isMaxLevel = upgradeState === 'maxLevel';
    ui.btn_strengthen.visible = ui.cost_1.visible = ui.cost_2.visible = !isMaxLevel;
  }
}
export class M_EquipTipCell extends withCntlr(EquipTipCell, TipCellCntlr) {}

/** The dialog about an item of equipment, next to the one that the player has equipped in that slot. */
export class EquipTipCntlr extends PopupCntlr<EquipTipMain, EquipItem> {
  private _equipList!: CL_ListComp<EquipItem>;

  constructor() {
    super(EquipTipMain, { binder: EquipTipBinder, logic: [M_EquipTipCell] });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._equipList = createVirtualList(this.ui.list_tip, M_EquipTipCell);
  }
  protected override onShow(): void {
    this.refresh();
  }
  refresh(): void {
    const { _data: equip } = this;
    const wasRecycled = equip.gId > 0 && !equipService().getMyMaterialById(equip.gId);
    if (wasRecycled) {
      this.closeMe();
      return;
    }
    const equippedItem = equip.isEquipped ? undefined : equipService().getBodyEquip(equip.type, equip.gId);
    const comparedEquips = equippedItem ? [equippedItem, equip] : [equip];
    const list = this.ui.list_tip;
    const cellCount = comparedEquips.length;
    list.width = CELL_WIDTH_PX * cellCount + CELL_GAP_PX * (cellCount - 1);
    list.x = (this.ui.width - list.width) / 2;
    this._equipList.refresh(comparedEquips);
  }
}
export const EquipTipModule = screenModule(EquipTipCntlr, [
  ['EquipService', 'EQUIP_UPDATA_INFO', 'refresh'],
  ['MoneyService', UPDATE_EVENT, 'refresh'],
  ['BasicItemService', UPDATE_EVENT, 'refresh'],
]);
