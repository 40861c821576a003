// Cells for equipment and gems, both equipped and in the inventory.

import { EQUIPPED } from '../../../data/equipData';
import { FeatureId } from '../../../data/features';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf, toggleListeners } from '../../registry/serviceMgr';
import type { ServiceEventList } from '../../registry/serviceNames';
import type { UserEquipMaterial } from '../../services/equip/userEquipMaterial';
import type { UserGemMaterial } from '../../services/equip/userGemMaterial';
import { C_BodyEquip, C_EquipBox, C_Gem, C_GemBox } from '../../ui/Common';
import { formatCount } from '../../utils/counts';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { itemUrl } from '../../utils/itemUrl';
import { ComponentCntlr, withCntlr } from '../componentCntlr';

/** Events after which the upgrade icons may change. */
const UPGRADE_EVENTS: readonly ServiceEventList[] = [
  ['EquipService', 'EQUIP_UPDATA_INFO'],
  ['MoneyService', 'ME_MATERIAL_UPDATE'],
  ['BasicItemService', 'ME_MATERIAL_UPDATE'],
];
/** Screens that contain a cell: equipped items, the inventory, an info dialog, merging of gems, or results of a draw. */
export const CellSource = { body: 1, inventory: 2, dialog: 3, merge: 4, lottery: 5 } as const;
type CellSource = (typeof CellSource)[keyof typeof CellSource];
/** Instance ID (`gId`) of equipment and gems of other players. Own items have positive IDs, previews -1. */
const OTHER_PLAYERS_ITEM_ID = -2;

/** Cell with an equipment item. */
class EquipCellCntlr extends ComponentCntlr<C_EquipBox, UserEquipMaterial | null> {
  /** Whether the cell reacts to clicks. */
  hasClick = true;
  /** Replaces the dialog that opens at a click. */
  onClickHandler: ((equip: UserEquipMaterial) => void) | null = null;
  source: CellSource = CellSource.inventory;

  /** True if the cell shows an equipped item. */
  get onBody(): boolean {
    return this.source === CellSource.body;
  }
  /** True if the cell is in an info dialog. */
  get onTip(): boolean {
    return this.source === CellSource.dialog;
  }
  protected override onInited(): void {
    this._ui.onClick(() => {
      const equip = this._data;
      if (!this.hasClick || !equip) return;
      if (this.onClickHandler) this.onClickHandler(equip);
      // Equipped items of other players have no such dialog.
      else if (!this.onBody || equip.gId > 0) GameModuleMgr.me.openModule(FeatureId.EquipTip, equip);
    });
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    toggleListeners(UPGRADE_EVENTS, method, this.updateIcons, this);
  }
  protected override onRefresh(): void {
    const equip = this._data;
    if (!equip) return;
    const ui = this._ui;
    ui.ctrl.selectedState = 'filled';
    ui.txt_lv.text = `Lv.${equip.intensifyLv}`;
    ui.gp_level.visible = equip.intensifyLv > 0 && (this.onBody || this.onTip);
    ui.img_quality.url = ImagePathUtils.getItemBoxQualityImg(equip.material.defineData.quality);
    ui.img_icon.url = serviceOf('EquipService').getMiddleViewPath(equip.materialId);
    ui.ownCtrl.selectedState = equip.otherPlayerOwn ? 'other' : 'own';
    this.updateIcons();
  }
  /** Shows a badge on equipped items that can be upgraded, and an arrow on others that are better than those. */
  private updateIcons(): void {
    const equip = this._data;
    this._ui.img_up.visible = this._ui.comp_red.visible = false;
    if (!equip) return;
    if (this.onBody) {
      this._ui.comp_red.visible = equip.canUpgrade;
      return;
    }
    const { type, quality } = equip.material.defineData;
    const equippedItem = serviceOf('EquipService').getBodyEquip(type);
    this._ui.img_up.visible = !equippedItem || equippedItem.material.defineData.quality < quality;
  }
  protected override onDispose(): void {
    this.onClickHandler = null;
  }
}
export class CC_EquipBox extends withCntlr(C_EquipBox, EquipCellCntlr) {}

/** Small dot that shows the quality of a gem in an item. */
class GemDotCntlr extends ComponentCntlr<C_Gem> {
  set gemInfo(gem: UserGemMaterial | null) {
    this._ui.gem.url = gem ? itemUrl(`Common/small_gem_quality_${gem.material.defineData.quality}`) : '';
  }
}
export class CC_Gem extends withCntlr(C_Gem, GemDotCntlr) {}

/** Equipment slot with an item and dots for its gems. */
class BodyEquipCntlr extends ComponentCntlr<C_BodyEquip, UserEquipMaterial | null> {
  protected override onInited(): void {
    const cell = CC_EquipBox.of(this._ui.comp_equip);
    cell.source = CellSource.body;
    cell.onClickHandler = () => {
      const equip = this._data;
      // Previews have no such dialog.
      if (equip && (equip.gId > 0 || equip.otherPlayerOwn))
        GameModuleMgr.me.openModule(FeatureId.BodyEquipTips, equip);
    };
  }
  protected override onRefresh(): void {
    const equip = this._data;
    this._ui.infoCtrl.selectedState = equip ? 'equipped' : 'empty';
    if (!equip) return;
    CC_EquipBox.of(this._ui.comp_equip).refresh(equip);
    const { gem_1, gem_2, gem_3, gem_4, gem_5 } = this._ui;
    [gem_1, gem_2, gem_3, gem_4, gem_5].forEach((dot, i) => {
      CC_Gem.of(dot).gemInfo = equip.gems[i] ?? null;
    });
  }
  /** Shows equipment in another player's profile. */
  setSeePlayerEquip(
    info: { equipId: number; equipLevel?: number; gemList: { gemId: number; entryId: number }[] } | null,
  ): void {
    const equip =
      info && serviceOf('EquipService').previewEquip(info.equipId, EQUIPPED, OTHER_PLAYERS_ITEM_ID);
    if (!equip) {
      this.refresh(null);
      return;
    }
    const gems = (info.gemList ?? []).map(({ gemId, entryId }) =>
      serviceOf('GemService').buildUserGemMaterial(gemId, entryId, OTHER_PLAYERS_ITEM_ID),
    );
    equip.gems = gems.filter((gem) => gem !== null);
    equip.otherPlayersLevel = info.equipLevel;
    this.refresh(equip);
  }
}
export class CC_BodyEquip extends withCntlr(C_BodyEquip, BodyEquipCntlr) {}

/** Where the dialog about a gem is opened from. Gems can only be rerolled in the inventory. */
export const GemTipSource = { inventory: 0, elsewhere: 1 } as const;

/** Cell with a gem. */
class GemCellCntlr extends ComponentCntlr<C_GemBox, UserGemMaterial | null> {
  /** Whether the cell reacts to clicks. */
  hasClick = true;
  /** Replaces the dialog that opens at a click. */
  clickHandler: ((gem: UserGemMaterial) => void) | null = null;
  source: CellSource = CellSource.inventory;

  /** Number of gems. In the inventory, those in items don't count. */
  get gemCount(): number {
    const gem = this._data;
    return (this.source === CellSource.inventory ? gem?.pkgCount : gem?.count) ?? 0;
  }
  get showNew(): boolean {
    const newSources: CellSource[] = [CellSource.inventory, CellSource.merge, CellSource.lottery];
    return newSources.includes(this.source) && Boolean(this._data?.newFlag);
  }
  showCount(isVisible: boolean): void {
    this._ui.gp_count.visible = isVisible;
  }
  protected override onInited(): void {
    this._ui.onClick(() => {
      if (this.hasClick && this._data) this.onClick(this._data);
    });
  }
  private onClick(gem: UserGemMaterial): void {
    if (this._ui.img_new.visible) {
      this._ui.img_new.visible = false;
      serviceOf('GemService').removeNewFlag(gem.gId);
    }
    if (this.clickHandler) {
      this.clickHandler(gem);
      return;
    }
    const type = this.source === CellSource.inventory ? GemTipSource.inventory : GemTipSource.elsewhere;
    GameModuleMgr.me.openModule(FeatureId.GemTips, { gem, type });
  }
  protected override onRefresh(): void {
    const gem = this._data;
    this._ui.txt_count.text = formatCount(this.gemCount);
    this._ui.img_new.visible = this.showNew;
    if (!gem) return;
    this._ui.img_type.url = itemUrl(`Common/SmallEquipType_${gem.type}`);
    this._ui.img_quality.url = ImagePathUtils.getItemBoxQualityImg(gem.material.defineData.quality);
    this._ui.img_icon.url = serviceOf('GemService').getMiddleViewPath(gem.materialId);
  }
}
export class CC_GemBox extends withCntlr(C_GemBox, GemCellCntlr) {}
