// Unused so far: for a smith, who waits in `unopened.ts`. His page shows what each worn piece of
// equipment gives now, what the next level brings, and what it costs.

import { BonusWrapper } from '../../../base/bonus';
import { type AttrText, formatAttributeShort } from '../../comp/attrText';
import { CC_EquipBox } from '../../comp/common/equips';
import { CC_ItemB } from '../../comp/common/items';
import { CompCntlr, registerComponents, withCntlr } from '../../comp/compCntlr';
import { type EquipItem, equipService, upgradeEquipItem } from '../../comp/equipItems';
import { recordList } from '../../comp/recordList';
import { GameCntlr } from '../../framework/gameCntlr';
import { screenModule } from '../../framework/screenModule';
import { ServiceMgr } from '../../framework/serviceMgr';
import {
  EquipSmithingBinder,
  EquipSmithingMain,
  SmithingAttrItem,
  SmithingEquipInfo,
  SmithingEquipItem,
} from '../../ui/EquipSmithing';
import { CL_ListComp } from '../../utils/clListComp';
import { formatOwnedCount } from '../../utils/counts';
import { MatNotEnoughUtil, PriceColors, setPayable } from '../../utils/matNotEnough';
import { showPlainTip } from '../../utils/tips';

const UPDATED = 'ME_MATERIAL_UPDATE';
/** The slot to name when all pieces are raised at once: any will do. */
const ALL = 3;

class AttributeCntlr extends CompCntlr<SmithingAttrItem, AttrText> {
  protected override onRefresh(): void {
    this._ui.txt_name.text = this._data.name;
    this._ui.txt_value.text = this._data.value;
  }
}
export class M_SmithingAttrItem extends withCntlr(SmithingAttrItem, AttributeCntlr) {}

/** A worn piece in the list. It is a button, and buttons can't have a controller. */
export class M_SmithingEquipItem extends SmithingEquipItem {
  show(piece: EquipItem): void {
    CC_EquipBox.of(this.comp_equip).refresh(piece);
    this.comp_red.visible = piece.canUpgrade;
  }
}

const attributesOf = (piece: EquipItem, level: number): AttrText[] =>
  piece.getEquipProps(level).map(({ propType, propValue }) => formatAttributeShort(propType, propValue));

class InfoCntlr extends CompCntlr<SmithingEquipInfo, EquipItem> {
  private _now!: CL_ListComp<AttrText>;
  private _next!: CL_ListComp<AttrText>;

  protected override onInited(): void {
    const { _ui: ui } = this;
    this._now = recordList(ui.list_curr, M_SmithingAttrItem);
    this._next = recordList(ui.list_next, M_SmithingAttrItem);
    ui.btn_smithing.onClick(() => upgradeEquipItem(this._data));
    ui.btn_onekey.onClick(() => equipService().reqUpgradeEquip(true, ALL, () => showPlainTip('强化成功')));
  }
  protected override onRefresh(): void {
    const { _ui: ui, _data: piece } = this;
    const { level } = piece;
    const { isMax = true, cost = '' } = equipService().getEquipPosInfo(piece.type).basicCfg ?? {};
    ui.ctrl.selectedIndex = isMax ? 1 : 0;
    ui.txt_name.text = piece.material.name;
    CC_EquipBox.of(ui.com_equip).refresh(piece);
    ui.txt_curr.text = `Lv.${level}`;
    ui.txt_next.text = `Lv.${level + 1}`;
    this._now.refresh(attributesOf(piece, level));
    this._next.refresh(attributesOf(piece, level + 1));
    const places = [
      [ui.comp_cost1, ui.txt_cost1],
      [ui.comp_cost2, ui.txt_cost2],
    ] as const;
    for (const [i, item] of BonusWrapper.parseFromString(cost, true).getAllBonuses().entries()) {
      const [cell, count] = places[i];
      CC_ItemB.of(cell).setBonusItem(item);
      CC_ItemB.of(cell).setCountVisible(false);
      const have = ServiceMgr.me.getMaterialCount(item.materialType, item.materialId);
      count.text = formatOwnedCount(have, item.count, PriceColors.paper);
    }
    setPayable(ui.btn_smithing, !isMax && MatNotEnoughUtil.checkMatEnough(cost));
    setPayable(ui.btn_onekey, equipService().haveUpgradeEquip, null);
  }
}
export class M_SmithingEquipInfo extends withCntlr(SmithingEquipInfo, InfoCntlr) {}

export class EquipSmithingCntlr extends GameCntlr<EquipSmithingMain> {
  private _pieces!: CL_ListComp<EquipItem, M_SmithingEquipItem>;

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
    this._pieces = new CL_ListComp<EquipItem, M_SmithingEquipItem>(
      this.ui.list_equip,
      [],
      this,
      (piece, cell) => cell.show(piece),
    ).onClick((piece) => this.showPiece(piece));
  }
  protected override onShow(): void {
    this.refresh();
  }
  refresh(): void {
    const chosen = this._pieces.curData?.type;
    const pieces = equipService().getBodyEquips();
    this._pieces.refresh(pieces);
    this.ui.comp_info.visible = pieces.length > 0;
    if (pieces.length === 0) return;
    const index = Math.max(
      0,
      pieces.findIndex(({ type }) => type === chosen),
    );
    this._pieces.select(index);
    this.showPiece(pieces[index]);
  }
  private showPiece(piece: EquipItem): void {
    M_SmithingEquipInfo.of(this.ui.comp_info).refresh(piece);
  }
}
export const EquipSmithingModule = screenModule(EquipSmithingCntlr, [
  ['EquipService', 'EQUIP_UPDATA_INFO', 'refresh'],
  ['MoneyService', UPDATED, 'refresh'],
  ['BasicItemService', UPDATED, 'refresh'],
]);
