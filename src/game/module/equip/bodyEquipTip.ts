import { EQUIP_GEM_LIMIT } from '../../../data/equipData';
import { FeatureId } from '../../../data/features';
import { CC_EquipBox } from '../../comp/common/equips';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import {
  type EquipItem,
  formatCampScope,
  formatQuality,
  layoutGemSlots,
  showAttrBlocks,
  showGemSlot,
  showUpgradeCost,
  upgradeEquipItem,
} from '../../comp/equipItems';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { UserGemMaterial } from '../../services/equip/userGemMaterial';
import { isUnlockedOrShowToast } from '../../services/moduleOpenService';
import {
  BodyEquipPropPage,
  BodyEquipTipsBinder,
  BodyEquipTipsMain,
  BodyGemCell,
} from '../../ui/BodyEquipTips';
import { setButtonAvailable } from '../../utils/buttonState';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';

const UPDATE_EVENT = 'ME_MATERIAL_UPDATE';
const gemService = () => serviceOf('GemService');

/** The attributes of the item, and the upgrade of its slot. */
class PropPageCntlr extends ComponentCntlr<BodyEquipPropPage, EquipItem> {
  protected override onInited(): void {
    this._ui.btn_strengthen.onClick(() => upgradeEquipItem(this._data));
  }
  protected override onRefresh(): void {
    const { _ui: ui, _data: equip } = this;
    ui.ownCtrl.selectedState = equip.otherPlayerOwn ? 'other' : 'own';
    showAttrBlocks(ui.list_prop, equip);
    const upgradeState = showUpgradeCost(ui, equip);
    ui.maxCtrl.selectedState = upgradeState === 'maxLevel' ? 'maxLevel' : 'upgradable';
    const canUpgrade = upgradeState === 'affordable' && !equip.otherPlayerOwn;
    setButtonAvailable(ui.btn_strengthen, canUpgrade, ui.comp_red);
  }
}
export class M_BodyEquipPropPage extends withCntlr(BodyEquipPropPage, PropPageCntlr) {}

/** A gem slot with buttons that remove or lock the gem. */
class GemCellCntlr extends ComponentCntlr<BodyGemCell, UserGemMaterial | null> {
  protected override onInited(): void {
    const { _ui: ui } = this;
    // The buttons are hidden while the slot is empty.
    const gId = (): number => this._data!.gId;
    ui.btn_off.onClick(() => gemService().reqUnfixGem(gId()));
    ui.btn_lock.onClick(() => gemService().reqLockGem(gId()));
    ui.btn_unlock.onClick(() => gemService().reqUnlockGem(gId()));
  }
  protected override onRefresh(): void {
    const { _ui: ui, _data: gem } = this;
    showGemSlot(ui, gem);
    ui.lockCtrl.selectedState = gem?.lockFlag ? 'locked' : 'unlocked';
  }
}
export class M_BodyGemCell extends withCntlr(BodyGemCell, GemCellCntlr) {}

/** The dialog about an equipped item and its gems. */
export class BodyEquipTipsCntlr extends PopupCntlr<BodyEquipTipsMain, EquipItem> {
  private _gems!: CL_ListComp<UserGemMaterial | null, M_BodyGemCell>;

  constructor() {
    super(BodyEquipTipsMain, { binder: BodyEquipTipsBinder, logic: [M_BodyEquipPropPage, M_BodyGemCell] });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._gems = createVirtualList(this.ui.list_gem, M_BodyGemCell).onClick((gem) => {
      // Only the player's own empty slots open the screen with the gems.
      if (gem || this._data.otherPlayerOwn) return;
      if (!isUnlockedOrShowToast(FeatureId.RoleGem)) return;
      this.closeMe();
      this.openModule(FeatureId.RoleGem);
    });
    this.ui.btn_close.onClick(this.closeMe, this);
  }
  protected override onShow(): void {
    this.ui.ownCtrl.selectedState = this._data.otherPlayerOwn ? 'other' : 'own';
    this.refreshEquip();
    this.refreshGems();
    this.fitHeight(this.ui.list_gem);
  }
  refreshEquip(): void {
    const { ui, _data: equip } = this;
    const { material, quality } = equip;
    ui.txt_name.text = material.name;
    CC_EquipBox.of(ui.comp_equip).refresh(equip);
    ui.loader_bg.url = ImagePathUtils.getTipsQualityBg(quality);
    ui.txt_quality.text = `${formatQuality(quality)}  Lv.${equip.intensifyLv}`;
    ui.txt_effect.text = formatCampScope(material.basicCfg?.effectUnit);
    ui.equip_red.visible = equip.canUpgrade;
    M_BodyEquipPropPage.of(ui.comp_prop).refresh(equip);
  }
  /** Refreshes the gems. A removed gem leaves an empty slot, so that no other gem moves under the pointer. */
  refreshGems(): void {
    const { gems: insertedGems } = this._data;
    const slots = Array.from({ length: EQUIP_GEM_LIMIT }, (_, i) => {
      const shownGem = this._gems.data[i] ?? null;
      return shownGem && insertedGems.includes(shownGem) ? shownGem : null;
    });
    // New gems fill the first empty slots. An item never has more than `EQUIP_GEM_LIMIT` gems.
    for (const gem of insertedGems) if (!slots.includes(gem)) slots[slots.indexOf(null)] = gem;
    this._gems.refresh(slots);
    const cells = this._gems.getItemCells();
    for (const cell of cells) cell.ownCtrl.selectedState = this.ui.ownCtrl.selectedState;
    layoutGemSlots(cells, slots);
    // Never shrinks the dialog while it is open, so that its buttons don't move under the pointer.
    this.fitHeight(this.ui.list_gem, this.ui.list_gem.height);
  }
}
export const BodyEquipTipsModule = screenModule(BodyEquipTipsCntlr, [
  ['GemService', 'Gem_UPDATA_INFO', 'refreshGems'],
  ['EquipService', 'EQUIP_UPDATA_INFO', 'refreshEquip'],
  ['MoneyService', UPDATE_EVENT, 'refreshEquip'],
  ['BasicItemService', UPDATE_EVENT, 'refreshEquip'],
]);
