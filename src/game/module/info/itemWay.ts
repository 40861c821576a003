// Where a missing material can be found.

import type { FeatureId } from '../../../base/ids';
import { ModuleOpenData } from '../../../data/featureData';
import { ModuleId } from '../../../data/features';
import { partsOf } from '../../../data/tables';
import { CC_ItemB } from '../../comp/common/items';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import { PopupCntlr } from '../../comp/popup';
import { recordList } from '../../comp/recordList';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { screenModule } from '../../framework/screenModule';
import { isModuleOpen } from '../../services/moduleOpenService';
import { ItemWay, ItemWayBinder, ItemWayMain } from '../../ui/ItemWay';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { lines } from '../../utils/lines';
import type { Missing } from '../../utils/matNotEnough';

interface Way {
  /** "screen:what to open it with" */
  target: string;
  onTaken(): void;
}
class WayCntlr extends CompCntlr<ItemWay, Way> {
  private get way(): [id: FeatureId, data: number | undefined] {
    const [id, data] = this._data.target.split(':');
    return [Number(id) as FeatureId, data === undefined ? undefined : Number(data)];
  }
  protected override onInited(): void {
    this._ui.btn.onClick(() => {
      if (this._data && GameModuleMgr.me.openModule(...this.way)) this._data.onTaken();
    });
  }
  protected override onRefresh(): void {
    const [id] = this.way;
    const row = ModuleOpenData.getInfoById(id);
    this._ui.img_banner.url = ImagePathUtils.getModuleIconPath(id);
    this._ui.txt_desc.text = row?.name ?? '';
    this._ui.txt_unlock.text = row?.show ?? '';
    this._ui.ctrl.selectedIndex = isModuleOpen(id) ? 1 : 0;
  }
}
export class M_ItemWay extends withCntlr(ItemWay, WayCntlr) {}

export class ItemWayCntlr extends PopupCntlr<ItemWayMain, Missing> {
  private _ways!: CL_ListComp<Way>;

  constructor() {
    super(ItemWayMain, { binder: ItemWayBinder, logic: [M_ItemWay] });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._ways = recordList(this.ui.list, M_ItemWay);
  }
  private leave(): void {
    const { closeBefore = [] } = this._data;
    for (const id of [...closeBefore, ModuleId.ItemWay, ModuleId.CastleUpgrade])
      GameModuleMgr.me.closeModule(id);
  }
  protected override onShow(): void {
    const { ui } = this;
    const { item } = this._data;
    const { material } = item;
    const one = item.clone();
    one.count = 1;
    CC_ItemB.of(ui.sp_item).setBonusItem(one);
    ui.txt_name.text = material?.name ?? '';
    ui.txt_desc.text = lines(material?.desc ?? '');
    // No way leads to where the player stands.
    const ways = partsOf(material?.defineData.access);
    const away = ways.filter((target) => !GameModuleMgr.me.isOpen(Number.parseInt(target, 10) as FeatureId));
    this._ways.refresh(away.map((target) => ({ target, onTaken: () => this.leave() })));
    this.fitHeight(ui.list);
  }
}
export const ItemWayModule = screenModule(ItemWayCntlr);
