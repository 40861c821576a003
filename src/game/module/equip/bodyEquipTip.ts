// The window about a worn piece of equipment and the gems in it.

import { EQUIP_GEM_LIMIT } from '../../../data/equipData';
import { ModuleId } from '../../../data/features';
import { CC_EquipBox } from '../../comp/common/equips';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import {
  type EquipItem,
  formatCampScope,
  formatQuality,
  layoutSockets,
  showAttrBlocks,
  showSocket,
  showUpgradeCost,
  upgradeEquipItem,
} from '../../comp/equipItems';
import { PopupCntlr } from '../../comp/popup';
import { recordList } from '../../comp/recordList';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
import type { UserGemMaterial } from '../../services/equip/userGemMaterial';
import { isModuleOpen } from '../../services/moduleOpenService';
import {
  BodyEquipPropPage,
  BodyEquipTipsBinder,
  BodyEquipTipsMain,
  BodyGemCell,
} from '../../ui/BodyEquipTips';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { setPayable } from '../../utils/matNotEnough';

const UPDATED = 'ME_MATERIAL_UPDATE';
const gemService = () => serviceOf('GemService');

class PropPageCntlr extends CompCntlr<BodyEquipPropPage, EquipItem> {
  protected override onInited(): void {
    this._ui.btn_strengthen.onClick(() => upgradeEquipItem(this._data));
  }
  protected override onRefresh(): void {
    const { _ui: ui, _data: piece } = this;
    ui.ownCtrl.selectedIndex = piece.otherPlayerOwn ? 1 : 0;
    showAttrBlocks(ui.list_prop, piece);
    const affordable = showUpgradeCost(ui, piece);
    ui.maxCtrl.selectedIndex = piece.isWorn && affordable === null ? 1 : 0;
    setPayable(ui.btn_strengthen, affordable === true && !piece.otherPlayerOwn, ui.comp_red);
  }
}
export class M_BodyEquipPropPage extends withCntlr(BodyEquipPropPage, PropPageCntlr) {}

class GemCellCntlr extends CompCntlr<BodyGemCell, UserGemMaterial | null> {
  protected override onInited(): void {
    const { _ui: ui } = this;
    const gId = (): number => this._data?.gId ?? -1;
    ui.btn_off.onClick(() => gemService().reqUnfixGem(gId()));
    ui.btn_lock.onClick(() => gemService().reqLockGem(gId()));
    ui.btn_unlock.onClick(() => gemService().reqUnlockGem(gId()));
  }
  protected override onRefresh(): void {
    const { _ui: ui, _data: gem } = this;
    showSocket(ui, gem);
    ui.lockCtrl.selectedIndex = gem?.lockFlag ? 1 : 0;
  }
}
export class M_BodyGemCell extends withCntlr(BodyGemCell, GemCellCntlr) {}

export class BodyEquipTipsCntlr extends PopupCntlr<BodyEquipTipsMain, EquipItem> {
  private _gems!: CL_ListComp<UserGemMaterial | null, M_BodyGemCell>;

  constructor() {
    super(BodyEquipTipsMain, { binder: BodyEquipTipsBinder, logic: [M_BodyEquipPropPage, M_BodyGemCell] });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._gems = recordList(this.ui.list_gem, M_BodyGemCell).onClick((gem) => {
      if (gem || this._data.otherPlayerOwn || !isModuleOpen(ModuleId.RoleGem, true)) return;
      this.closeMe();
      this.openModule(ModuleId.RoleGem);
    });
    this.ui.btn_close.onClick(this.closeMe, this);
  }
  protected override onShow(): void {
    this.ui.ownCtrl.selectedIndex = this._data.otherPlayerOwn ? 1 : 0;
    this.refreshEquip();
    this.refreshGems();
    this.fitHeight(this.ui.list_gem);
  }
  refreshEquip(): void {
    const { ui, _data: piece } = this;
    const { material, quality } = piece;
    ui.txt_name.text = material.name;
    CC_EquipBox.of(ui.comp_equip).refresh(piece);
    ui.loader_bg.url = ImagePathUtils.getTipsQualityBg(quality);
    ui.txt_quality.text = `${formatQuality(quality)}  Lv.${piece.intensifyLv}`;
    ui.txt_effect.text = formatCampScope(material.basicCfg?.effectUnit);
    ui.equip_red.visible = piece.canUpgrade;
    M_BodyEquipPropPage.of(ui.comp_prop).refresh(piece);
  }
  /** Shows the gems. One that is taken out leaves its place free: else another would come under the finger. */
  refreshGems(): void {
    const { gems: worn } = this._data;
    const places = Array.from(
      { length: EQUIP_GEM_LIMIT },
      (_, i) => worn.find((gem) => gem === this._gems.data[i]) ?? null,
    );
    for (const gem of worn) if (!places.includes(gem)) places[places.indexOf(null)] = gem;
    this._gems.refresh(places);
    const cells = this._gems.getItemCells();
    for (const cell of cells) cell.ownCtrl.selectedIndex = this.ui.ownCtrl.selectedIndex;
    layoutSockets(cells, places);
    // The window keeps its height too until it is opened anew.
    this.fitHeight(this.ui.list_gem, this.ui.list_gem.height);
  }
}
export const BodyEquipTipsModule = screenModule(BodyEquipTipsCntlr, [
  ['GemService', 'Gem_UPDATA_INFO', 'refreshGems'],
  ['EquipService', 'EQUIP_UPDATA_INFO', 'refreshEquip'],
  ['MoneyService', UPDATED, 'refreshEquip'],
  ['BasicItemService', UPDATED, 'refreshEquip'],
]);
