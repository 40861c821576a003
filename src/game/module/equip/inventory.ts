// The page with the equipment in the inventory, and two dialogs: recycling, and the attributes of all equipped items.

import { BonusWrapper } from '../../../base/bonus';
import { FeatureId } from '../../../data/features';
import { MAX_RECYCLED_EQUIPS } from '../../../protocol/messages';
import { CC_EquipBox } from '../../comp/common/equips';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { type EquipItem, equipService } from '../../comp/equipItems';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import type { EquipPropertyInfo } from '../../services/equip/equipService';
import { RequestScope } from '../../services/requestScope';
import { EquipPropertyBinder, EquipPropertyCmp, EquipPropertyMain } from '../../ui/EquipProperty';
import { EquipRecycleBinder, EquipRecycleMain, type RecycleEquipCell } from '../../ui/EquipRecycle';
import { RoleEquipBinder, RoleEquipMain } from '../../ui/RoleEquip';
import { setButtonAvailable } from '../../utils/buttonState';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showPlainToast } from '../../utils/toasts';

const UPDATE_EVENT = 'ME_MATERIAL_UPDATE';
/** Slot for requests that upgrade all equipment, which accept any slot. */
const ANY_SLOT = 3;

const sortByQuality = (equips: EquipItem[]): EquipItem[] =>
  [...equips].sort((a, b) => b.quality - a.quality || a.type - b.type);

/** The page with the equipment in the inventory. */
export class RoleEquipCntlr extends GameCntlr<RoleEquipMain> {
  private _equipList!: CL_ListComp<EquipItem | null>;

  constructor() {
    super(RoleEquipMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    RoleEquipBinder.bindAll();
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    this._equipList = createVirtualList(ui.list_equip, CC_EquipBox);
    ui.btn_use.onClick(() =>
      equipService().reqWearEquip(RequestScope.all, /* gId */ -1, () => showPlainToast('装备成功')),
    );
    ui.btn_intensify.onClick(() =>
      equipService().reqUpgradeEquip(RequestScope.all, ANY_SLOT, () => showPlainToast('强化成功')),
    );
    ui.btn_resolve.onClick(() => this.openModule(FeatureId.EquipRecycle));
  }
  protected override onShow(): void {
    this.refreshEquip();
  }
  refreshEquip(): void {
    const { ui } = this;
    const equips = sortByQuality(equipService().packageEquips);
    this._equipList.refresh(equips);
    ui.img_null.visible = equips.length === 0;
    setButtonAvailable(ui.btn_use, equipService().haveBetterEquip, ui.btn_use.comp_red);
    setButtonAvailable(ui.btn_intensify, equipService().haveUpgradeEquip);
  }
}
export const RoleEquipModule = screenModule(RoleEquipCntlr, [
  ['EquipService', 'EQUIP_UPDATA_INFO', 'refreshEquip'],
  ['MoneyService', UPDATE_EVENT, 'refreshEquip'],
  ['BasicItemService', UPDATE_EVENT, 'refreshEquip'],
]);

/** The dialog that recycles equipment. Inferior items are selected in advance. */
export class EquipRecycleCntlr extends PopupCntlr<EquipRecycleMain> {
  private readonly _selectedIds = new Set<number>();
  /** Equipment that the player has deselected, and that isn't selected automatically again. */
  private readonly _deselectedIds = new Set<number>();
  private _equipList!: CL_ListComp<EquipItem, RecycleEquipCell>;
  private _resultList!: RewardList;

  constructor() {
    super(EquipRecycleMain, { binder: EquipRecycleBinder });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._equipList = createVirtualList<EquipItem, RecycleEquipCell>(ui.list_equip, (equip, cell) => {
      CC_EquipBox.of(cell.com_equip).refresh(equip);
      cell.selected = this._selectedIds.has(equip.gId);
    }).onClick(({ gId }, cell) => {
      this.toggleSelection(gId);
      // The click has already toggled the check mark, which must match the selection.
      cell.selected = this._selectedIds.has(gId);
      this.showResult();
    });
    this._resultList = createRewardList(ui.list_result);
    ui.btn_recycle.onClick(() => {
      if (this._selectedIds.size === 0) showPlainToast('请选择需要回收的装备');
      else equipService().reqRecycleEquip([...this._selectedIds], () => showPlainToast('回收成功'));
    });
  }
  protected override onShow(): void {
    this._selectedIds.clear();
    this._deselectedIds.clear();
    this.preselect();
    this.refresh();
  }
  private toggleSelection(gId: number): void {
    if (this._selectedIds.has(gId)) {
      this._selectedIds.delete(gId);
      this._deselectedIds.add(gId);
    } else if (this._selectedIds.size < MAX_RECYCLED_EQUIPS) {
      this._selectedIds.add(gId);
      this._deselectedIds.delete(gId);
    } else showPlainToast(`一次最多回收${MAX_RECYCLED_EQUIPS}件`);
  }
  /** Selects equipment that isn't better than the equipped item of that slot, up to the limit. */
  private preselect(): void {
    const { equippedQualities, packageEquips } = equipService();
    const oldestFirst = [...packageEquips].sort((a, b) => a.gId - b.gId);
    for (const { gId, type, quality } of oldestFirst) {
      if (this._deselectedIds.has(gId) || this._selectedIds.size >= MAX_RECYCLED_EQUIPS) continue;
      if ((equippedQualities.get(type) ?? 0) >= quality) this._selectedIds.add(gId);
    }
  }
  /** Refreshes the list. Equipment that still exists stays selected. */
  refresh(): void {
    const equips = equipService().packageEquips;
    const remainingIds = new Set(equips.map(({ gId }) => gId));
    const removedIds = [...this._selectedIds].filter((gId) => !remainingIds.has(gId));
    for (const gId of removedIds) this._selectedIds.delete(gId);
    if (removedIds.length > 0) this.preselect();
    this._equipList.refresh(sortByQuality(equips));
    this.showResult();
  }
  private showResult(): void {
    const total = new BonusWrapper();
    for (const gId of this._selectedIds) {
      const refund = equipService().getMyMaterialById(gId)?.material.basicCfg?.exchange;
      total.addBonus(BonusWrapper.parseOrEmpty(refund));
    }
    this._resultList.refresh(total.getAllBonuses());
  }
}
export const EquipRecycleModule = screenModule(EquipRecycleCntlr, [
  ['EquipService', 'EQUIP_UPDATA_INFO', 'refresh'],
]);

/** Shows the bonuses of all equipped items for a camp. */
class PropertyRowCntlr extends ComponentCntlr<EquipPropertyCmp, EquipPropertyInfo> {
  protected override onRefresh(): void {
    const { txt_con19, txt_con21, txt_con11, loader_title } = this._ui;
    // The numbers in the names of the labels are attribute IDs.
    const { castleType, atts } = this._data;
    loader_title.url = ImagePathUtils.getEquipPropertyImg(`icon${castleType}`);
    [txt_con19, txt_con21, txt_con11].forEach((label, i) => {
      label.text = atts[i];
    });
  }
}
export class M_EquipPropertyCmp extends withCntlr(EquipPropertyCmp, PropertyRowCntlr) {}

/** The dialog with the bonuses of all equipped items. */
export class EquipPropertyCntlr extends PopupCntlr<EquipPropertyMain> {
  constructor() {
    super(EquipPropertyMain, { binder: EquipPropertyBinder, logic: [M_EquipPropertyCmp] });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    createVirtualList(this.ui.list_property, M_EquipPropertyCmp).refresh(equipService().getAllCastleAttr());
  }
}
export const EquipPropertyModule = screenModule(EquipPropertyCntlr);
