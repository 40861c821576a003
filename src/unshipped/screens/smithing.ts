// For a smith, registered in `unshippedScreens.ts`. The page compares the current and next level of equipped items, and
// shows the upgrade cost.

import { BonusWrapper } from '../../base/bonus';
import { type AttrText, formatAttributeShort } from '../../game/comp/attrText';
import { CC_EquipBox } from '../../game/comp/common/equips';
import { CC_ItemB } from '../../game/comp/common/items';
import { ComponentCntlr, registerComponents, withCntlr } from '../../game/comp/componentCntlr';
import { type EquipItem, equipService, upgradeEquipItem } from '../../game/comp/equipItems';
import { createVirtualList } from '../../game/comp/virtualList';
import { GameCntlr } from '../../game/registry/gameCntlr';
import { screenModule } from '../../game/registry/screenModule';
import { ServiceMgr } from '../../game/registry/serviceMgr';
import { RequestScope } from '../../game/services/requestScope';
import {
  EquipSmithingBinder,
  EquipSmithingMain,
  SmithingAttrItem,
  SmithingEquipInfo,
  SmithingEquipItem,
} from '../../game/ui/EquipSmithing';
import { NO_BADGE, setButtonAvailable } from '../../game/utils/buttonState';
import type { CL_ListComp } from '../../game/utils/clListComp';
import { MatNotEnoughUtil, PriceColors } from '../../game/utils/costs';
import { formatOwnedCount } from '../../game/utils/counts';
import { showPlainToast } from '../../game/utils/toasts';

const UPDATE_EVENT = 'ME_MATERIAL_UPDATE';
/** Slot for requests that upgrade all equipment, which accept any slot. */
const ANY_SLOT = 3;

class AttributeCntlr extends ComponentCntlr<SmithingAttrItem, AttrText> {
  protected override onRefresh(): void {
    this._ui.txt_name.text = this._data.name;
    this._ui.txt_value.text = this._data.value;
  }
}
export class M_SmithingAttrItem extends withCntlr(SmithingAttrItem, AttributeCntlr) {}

/** Row of an equipped item. Has no controller, because buttons can't have one. */
export class M_SmithingEquipItem extends SmithingEquipItem {
  show(equip: EquipItem): void {
    CC_EquipBox.of(this.comp_equip).refresh(equip);
    this.comp_red.visible = equip.canUpgrade;
  }
}

const attributesOf = (equip: EquipItem, level: number): AttrText[] =>
  equip.getEquipProps(level).map(({ propType, propValue }) => formatAttributeShort(propType, propValue));

/** Details of the selected item. */
class EquipInfoCntlr extends ComponentCntlr<SmithingEquipInfo, EquipItem> {
  private _currentList!: CL_ListComp<AttrText>;
  private _nextList!: CL_ListComp<AttrText>;

  protected override onInited(): void {
    const { _ui: ui } = this;
    this._currentList = createVirtualList(ui.list_curr, M_SmithingAttrItem);
    this._nextList = createVirtualList(ui.list_next, M_SmithingAttrItem);
    ui.btn_smithing.onClick(() => upgradeEquipItem(this._data));
    ui.btn_onekey.onClick(() =>
      equipService().reqUpgradeEquip(RequestScope.all, ANY_SLOT, () => showPlainToast('强化成功')),
    );
  }
  protected override onRefresh(): void {
    const { _ui: ui, _data: equip } = this;
    const { level } = equip;
    const { isMax = true, cost = '' } = equipService().getEquipPosInfo(equip.type).basicCfg ?? {};
    ui.ctrl.selectedState = isMax ? 'maxLevel' : 'upgradable';
    ui.txt_name.text = equip.material.name;
    CC_EquipBox.of(ui.com_equip).refresh(equip);
    ui.txt_curr.text = `Lv.${level}`;
    ui.txt_next.text = `Lv.${level + 1}`;
    this._currentList.refresh(attributesOf(equip, level));
    this._nextList.refresh(attributesOf(equip, level + 1));
    // Each level costs two materials.
    const costComps = [
      [ui.comp_cost1, ui.txt_cost1],
      [ui.comp_cost2, ui.txt_cost2],
    ] as const;
    for (const [i, item] of BonusWrapper.parseOrEmpty(cost).getAllBonuses().entries()) {
      const [cell, count] = costComps[i];
      CC_ItemB.of(cell).setBonusItem(item);
      CC_ItemB.of(cell).setCountVisible(false);
      const ownedCount = ServiceMgr.me.getMaterialCount(item.materialType, item.materialId);
      count.text = formatOwnedCount(ownedCount, item.count, PriceColors.onLight);
    }
    setButtonAvailable(ui.btn_smithing, !isMax && MatNotEnoughUtil.checkMatEnough(cost));
    setButtonAvailable(ui.btn_onekey, equipService().haveUpgradeEquip, NO_BADGE);
  }
}
export class M_SmithingEquipInfo extends withCntlr(SmithingEquipInfo, EquipInfoCntlr) {}

/** The smith's page, which upgrades the equipped items. */
export class EquipSmithingCntlr extends GameCntlr<EquipSmithingMain> {
  private _equipList!: CL_ListComp<EquipItem, M_SmithingEquipItem>;

  constructor() {
    super(EquipSmithingMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    EquipSmithingBinder.bindAll();
    registerComponents(M_SmithingAttrItem, M_SmithingEquipItem, M_SmithingEquipInfo);
  }
  protected override onBuildComplete(): void {
    this._equipList = createVirtualList<EquipItem, M_SmithingEquipItem>(this.ui.list_equip, (equip, cell) =>
      cell.show(equip),
    ).onClick((equip) => this.showEquip(equip));
  }
  protected override onShow(): void {
    this.refresh();
  }
  refresh(): void {
    const selectedType = this._equipList.curData?.type;
    const equips = equipService().getBodyEquips();
    this._equipList.refresh(equips);
    this.ui.comp_info.visible = equips.length > 0;
    if (equips.length === 0) return;
    const index = Math.max(
      0,
      equips.findIndex(({ type }) => type === selectedType),
    );
    this._equipList.select(index);
    this.showEquip(equips[index]);
  }
  private showEquip(equip: EquipItem): void {
    M_SmithingEquipInfo.of(this.ui.comp_info).refresh(equip);
  }
}
export const EquipSmithingModule = screenModule(EquipSmithingCntlr, [
  ['EquipService', 'EQUIP_UPDATA_INFO', 'refresh'],
  ['MoneyService', UPDATE_EVENT, 'refresh'],
  ['BasicItemService', UPDATE_EVENT, 'refresh'],
]);
