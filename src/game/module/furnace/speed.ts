// The window in which hourglasses make a research faster.

import { BonusItem } from '../../../base/bonus';
import { Item } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { CC_ItemB } from '../../comp/common/items';
import { CC_CalcInput } from '../../comp/common/money';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../framework/screenModule';
import { ServiceMgr } from '../../framework/serviceMgr';
import { FurnaceSpeedBinder, FurnaceSpeedMain } from '../../ui/FurnaceSpeed';
import { setPayable } from '../../utils/matNotEnough';
import { showPlainTip } from '../../utils/tips';
import { formatResearchTime, furnaceService } from './field';

const MS_PER_ITEM = 300_000;

export class FurnaceSpeedCntlr extends PopupCntlr<FurnaceSpeedMain, number> {
  constructor() {
    super(FurnaceSpeedMain, { binder: FurnaceSpeedBinder });
  }
  private get owned(): number {
    return ServiceMgr.me.getMaterialCount(MaterialType.ITEM, Item.researchSpeedUp);
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this.ui.btn_use.onClick(() => {
      if (this.owned > 0) furnaceService().speedUpResearch(this._data, this.closeCallback());
      else showPlainTip('道具不足');
    });
  }
  protected override onShow(): void {
    const { ui, owned } = this;
    const item = BonusItem.parseFromTypeIdCount(MaterialType.ITEM, Item.researchSpeedUp, owned);
    CC_ItemB.of(ui.sp_item).setBonusItem(item);
    ui.lbl_name.text = item.material?.desc ?? '';
    const needed = Math.ceil(
      (furnaceService().getCurrentResearch(this._data)?.remainingTime ?? 0) / MS_PER_ITEM,
    );
    const input = CC_CalcInput.of(ui.sp_numInput);
    input.setChangeCallBack((count: number) => {
      ui.lbl_duration.text = `可加速时间：${formatResearchTime(count * MS_PER_ITEM)}`;
    });
    input.minValue = Math.min(1, owned);
    input.maxValue = Math.min(owned, needed);
    input.value = input.maxValue;
    setPayable(ui.btn_use, input.value > 0, null);
  }
}
export const FurnaceSpeedModule = screenModule(FurnaceSpeedCntlr);
