// The page with the gems in the inventory, and the dialog that merges them.

import { EquipData } from '../../../data/equipData';
import { FeatureId } from '../../../data/features';
import { PanelManager } from '../../../framework/panels/panelManager';
import { CC_GemBox, CellSource } from '../../comp/common/equips';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createNonVirtualList, createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import type { GemCost } from '../../services/equip/gemService';
import type { UserGemMaterial } from '../../services/equip/userGemMaterial';
import { GemMergeBinder, GemMergeMain, MergeGemCell } from '../../ui/GemMerge';
import { GemFilterComp, type GemTypeButton, RoleGemBinder, RoleGemComp, RoleGemMain } from '../../ui/RoleGem';
import { setButtonAvailable } from '../../utils/buttonState';
import type { CL_ListComp } from '../../utils/clListComp';
import { itemUrl } from '../../utils/itemUrl';
import { showPlainToast } from '../../utils/toasts';
import { gemService } from './gems';

/** The filter for gems of all types. */
const ALL_TYPES = 0;
const FILTER_TYPES = [ALL_TYPES, 1, 2, 3, 4, 5, 6];
const formatTypeName = (type: number): string => EquipData.getBasicCfg(type)?.name ?? '全部';

/** Gem in the inventory. An arrow marks gems that would improve the equipped item. */
class InventoryGemCntlr extends ComponentCntlr<RoleGemComp, UserGemMaterial> {
  protected override onInited(): void {
    CC_GemBox.of(this._ui.comp_gem).source = CellSource.inventory;
  }
  protected override onRefresh(): void {
    CC_GemBox.of(this._ui.comp_gem).refresh(this._data);
    this._ui.img_up.visible = this._data.isBest;
  }
}
export class M_RoleGemComp extends withCntlr(RoleGemComp, InventoryGemCntlr) {}

/** The menu that filters the gems by type. */
class FilterCntlr extends ComponentCntlr<GemFilterComp> {
  /** Called when a type is selected. */
  changeHandler: ((type: number) => void) | null = null;
  /** Called when the menu opens or closes. */
  toggleHandler: ((isOpen: boolean) => void) | null = null;
  private _typeList!: CL_ListComp<number, GemTypeButton>;

  protected override onInited(): void {
    const { _ui: ui } = this;
    this._typeList = createNonVirtualList<number, GemTypeButton>(ui.list_type, (type, cell) => {
      cell.txt_title.text = formatTypeName(type);
      cell.img_iconN.url = cell.img_iconS.url = type ? itemUrl(`Common/SmallEquipType_${type}`) : '';
    })
      .refresh(FILTER_TYPES)
      .onClick((type) => {
        ui.btn_expand.title = formatTypeName(type);
        this.setOpen(false);
        this.changeHandler?.(type);
      });
    ui.btn_expand.onClick(() => {
      this.setOpen(ui.ctrl.selectedState === 'closed');
    });
  }
  setOpen(isOpen: boolean): void {
    this._ui.ctrl.selectedState = isOpen ? 'open' : 'closed';
    this.toggleHandler?.(isOpen);
  }
  selectType(type: number): void {
    this._typeList.selected(type);
  }
}
export class M_GemFilterComp extends withCntlr(GemFilterComp, FilterCntlr) {}

/** The page with the gems in the inventory. */
export class RoleGemCntlr extends GameCntlr<RoleGemMain> {
  private _selectedType = ALL_TYPES;
  private _gemList!: CL_ListComp<UserGemMaterial>;

  constructor() {
    super(RoleGemMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    RoleGemBinder.bindAll();
    registerComponents(M_RoleGemComp, M_GemFilterComp);
  }
  private get filter(): FilterCntlr {
    return M_GemFilterComp.of(this.ui.com_filter);
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    this._gemList = createVirtualList(ui.list_gem, M_RoleGemComp);
    this.filter.changeHandler = (type) => {
      this._selectedType = type;
      this.refreshGem();
    };
    this.filter.toggleHandler = (isOpen) => {
      ui.gp_mask.visible = isOpen;
    };
    PanelManager.instance.addOverlay(ui.gp_mask.node, () => this.filter.setOpen(false));
    ui.btn_merge.onClick(() => {
      const costs = gemService().getQuickCombineCosts();
      if (costs.length > 0) this.openModule(FeatureId.GemMerge, costs);
      else showPlainToast('没有宝石可供合成');
    });
  }
  protected override onShow(): void {
    this.filter.selectType(ALL_TYPES); // Also fills the list of gems, through `changeHandler`.
  }
  refreshGem(): void {
    const gems = gemService()
      .packageGems.filter(({ type }) => this._selectedType === ALL_TYPES || type === this._selectedType)
      .sort((a, b) => b.quality - a.quality || a.type - b.type);
    this._gemList.refresh(gems);
    this.ui.img_null.visible = gems.length === 0;
    const { btn_merge } = this.ui;
    setButtonAvailable(btn_merge, gemService().getQuickCombineCosts().length > 0, btn_merge.comp_red);
  }
}
export const RoleGemModule = screenModule(RoleGemCntlr, [['GemService', 'Gem_UPDATA_INFO', 'refreshGem']]);

/** Shows how many gems of a stack the merge consumes. */
class MergeCellCntlr extends ComponentCntlr<MergeGemCell, GemCost> {
  protected override onInited(): void {
    const box = CC_GemBox.of(this._ui.comp_gem);
    box.source = CellSource.merge;
    box.hasClick = false;
  }
  protected override onRefresh(): void {
    const { gId, count } = this._data;
    const ownGem = gemService().getMyMaterialById(gId);
    if (!ownGem) return;
    // A copy of the stack, with the consumed count instead of the owned one.
    const displayedGem = gemService().buildUserGemMaterial(ownGem.materialId, ownGem.entryId, gId, count);
    if (displayedGem) displayedGem.newFlag = ownGem.newFlag;
    CC_GemBox.of(this._ui.comp_gem).refresh(displayedGem);
  }
}
export class M_MergeGemCell extends withCntlr(MergeGemCell, MergeCellCntlr) {}

/** The dialog that lists the gems to merge, and asks for confirmation. */
export class GemMergeCntlr extends PopupCntlr<GemMergeMain, GemCost[]> {
  private _costList!: CL_ListComp<GemCost>;

  constructor() {
    super(GemMergeMain, { binder: GemMergeBinder, logic: [M_MergeGemCell] });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._costList = createVirtualList(ui.list_gem, M_MergeGemCell);
    ui.btn_NO.onClick(() => this.closeMe());
    ui.btn_OK.onClick(() => gemService().reqMergeGem(this.closeCallback()));
  }
  protected override onShow(): void {
    this._costList.refresh(this._data);
  }
}
export const GemMergeModule = screenModule(GemMergeCntlr);
