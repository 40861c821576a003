// The page with the equipment in the bag, and windows: one recycles pieces, one tells what all worn pieces give.

import { BonusWrapper } from '../../../base/bonus';
import { ModuleId } from '../../../data/features';
import { MAX_RECYCLED_EQUIPS } from '../../../protocol/messages';
import { CC_EquipBox } from '../../comp/common/equips';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import { type EquipItem, equipService } from '../../comp/equipItems';
import { PopupCntlr } from '../../comp/popup';
import { recordList } from '../../comp/recordList';
import { rewardList } from '../../comp/rewardList';
import { GameCntlr } from '../../framework/gameCntlr';
import { screenModule } from '../../framework/screenModule';
import type { EquipPropertyInfo } from '../../services/equip/equipService';
import { EquipPropertyBinder, EquipPropertyCmp, EquipPropertyMain } from '../../ui/EquipProperty';
import { EquipRecycleBinder, EquipRecycleMain, type RecycleEquipCell } from '../../ui/EquipRecycle';
import { RoleEquipBinder, RoleEquipMain } from '../../ui/RoleEquip';
import { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { setPayable } from '../../utils/matNotEnough';
import { showPlainTip } from '../../utils/tips';

const UPDATED = 'ME_MATERIAL_UPDATE';
/** The slot to name when all pieces are raised at once: any will do. */
const ALL = 3;

const bestFirst = (pieces: EquipItem[]): EquipItem[] =>
  [...pieces].sort((a, b) => b.quality - a.quality || a.type - b.type);

export class RoleEquipCntlr extends GameCntlr<RoleEquipMain> {
  private _list!: CL_ListComp<EquipItem | null>;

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
    this._list = recordList(ui.list_equip, CC_EquipBox);
    ui.btn_use.onClick(() => equipService().reqWearEquip(true, -1, () => showPlainTip('装备成功')));
    ui.btn_intensify.onClick(() => equipService().reqUpgradeEquip(true, ALL, () => showPlainTip('强化成功')));
    ui.btn_resolve.onClick(() => this.openModule(ModuleId.EquipRecycle));
  }
  protected override onShow(): void {
    this.refreshEquip();
  }
  refreshEquip(): void {
    const { ui } = this;
    const pieces = bestFirst(equipService().packageEquips);
    this._list.refresh(pieces);
    ui.img_null.visible = pieces.length === 0;
    setPayable(ui.btn_use, equipService().haveBetterEquip, ui.btn_use.comp_red);
    setPayable(ui.btn_intensify, equipService().haveUpgradeEquip);
  }
}
export const RoleEquipModule = screenModule(RoleEquipCntlr, [
  ['EquipService', 'EQUIP_UPDATA_INFO', 'refreshEquip'],
  ['MoneyService', UPDATED, 'refreshEquip'],
  ['BasicItemService', UPDATED, 'refreshEquip'],
]);

export class EquipRecycleCntlr extends PopupCntlr<EquipRecycleMain> {
  private readonly _chosen = new Set<number>();
  /** Pieces that the player has taken out of the choice. */
  private readonly _spared = new Set<number>();
  private _list!: CL_ListComp<EquipItem, RecycleEquipCell>;
  private _result!: ReturnType<typeof rewardList>;

  constructor() {
    super(EquipRecycleMain, { binder: EquipRecycleBinder });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._list = new CL_ListComp<EquipItem, RecycleEquipCell>(ui.list_equip, [], this, (piece, cell) => {
      CC_EquipBox.of(cell.com_equip).refresh(piece);
      cell.selected = this._chosen.has(piece.gId);
    }).onClick(({ gId }, cell) => {
      const isFull = this._chosen.size === MAX_RECYCLED_EQUIPS;
      if (this._chosen.delete(gId)) this._spared.add(gId);
      else if (isFull) showPlainTip(`一次最多回收${MAX_RECYCLED_EQUIPS}件`);
      else {
        this._chosen.add(gId);
        this._spared.delete(gId);
      }
      // The press has changed the tick by itself already; it must show what is chosen.
      cell.selected = this._chosen.has(gId);
      this.showResult();
    });
    this._result = rewardList(ui.list_result);
    ui.btn_recycle.onClick(() => {
      if (this._chosen.size === 0) showPlainTip('请选择需要回收的装备');
      else equipService().reqRecycleEquip([...this._chosen], () => showPlainTip('回收成功'));
    });
  }
  protected override onShow(): void {
    this._chosen.clear();
    this._spared.clear();
    this.offer();
    this.refresh();
  }
  /** Chooses pieces that aren't better than the worn one of their kind, as many as can go at once. */
  private offer(): void {
    const worn = equipService().wornQualities;
    for (const { gId, type, quality } of [...equipService().packageEquips].sort((a, b) => a.gId - b.gId)) {
      if (this._spared.has(gId) || this._chosen.size >= MAX_RECYCLED_EQUIPS) continue;
      if ((worn.get(type) ?? 0) >= quality) this._chosen.add(gId);
    }
  }
  /** Shows the bag anew. What was chosen stays chosen as long as it is there. */
  refresh(): void {
    const pieces = equipService().packageEquips;
    const left = new Set(pieces.map(({ gId }) => gId));
    const gone = [...this._chosen].filter((gId) => !left.has(gId));
    for (const gId of gone) this._chosen.delete(gId);
    if (gone.length > 0) this.offer();
    this._list.refresh(bestFirst(pieces));
    this.showResult();
  }
  private showResult(): void {
    const sum = new BonusWrapper();
    for (const gId of this._chosen) {
      const exchange = equipService().getMyMaterialById(gId)?.material.basicCfg?.exchange;
      sum.addBonus(BonusWrapper.parseFromString(exchange, true));
    }
    this._result.refresh(sum.getAllBonuses());
  }
}
export const EquipRecycleModule = screenModule(EquipRecycleCntlr, [
  ['EquipService', 'EQUIP_UPDATA_INFO', 'refresh'],
]);

class PropertyRowCntlr extends CompCntlr<EquipPropertyCmp, EquipPropertyInfo> {
  protected override onRefresh(): void {
    const { txt_con19, txt_con21, txt_con11, loader_title } = this._ui;
    const { castleType, atts } = this._data;
    loader_title.url = ImagePathUtils.getEquipPropertyImg(`icon${castleType}`);
    [txt_con19, txt_con21, txt_con11].forEach((label, i) => {
      label.text = atts[i];
    });
  }
}
export class M_EquipPropertyCmp extends withCntlr(EquipPropertyCmp, PropertyRowCntlr) {}

export class EquipPropertyCntlr extends PopupCntlr<EquipPropertyMain> {
  constructor() {
    super(EquipPropertyMain, { binder: EquipPropertyBinder, logic: [M_EquipPropertyCmp] });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    new CL_ListComp(
      this.ui.list_property,
      equipService().getAllCastleAttr(),
      this,
      (row: EquipPropertyInfo, cell) => M_EquipPropertyCmp.of(cell).refresh(row),
    );
  }
}
export const EquipPropertyModule = screenModule(EquipPropertyCntlr);
