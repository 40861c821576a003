import { BonusItem } from '../../../base/bonus';
import { Item } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { CC_CalcInput } from '../../comp/common/amounts';
import { CC_ItemB } from '../../comp/common/items';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../registry/screenModule';
import { ServiceMgr } from '../../registry/serviceMgr';
import { FurnaceSpeedBinder, FurnaceSpeedMain } from '../../ui/FurnaceSpeed';
import { NO_BADGE, setButtonAvailable } from '../../utils/buttonState';
import { showPlainToast } from '../../utils/toasts';
import { formatResearchTime, researchService } from './researchCell';

/** Time that one hourglass saves. */
const MS_PER_ITEM = 300_000;

/**
 * The dialog in which hourglasses speed up a research. No button opens it yet, because the server only
 * accepts diamonds, without a quantity.
 */
export class FurnaceSpeedCntlr extends PopupCntlr<FurnaceSpeedMain, number> {
  constructor() {
    super(FurnaceSpeedMain, { binder: FurnaceSpeedBinder });
  }
  private get ownedCount(): number {
    return ServiceMgr.me.getMaterialCount(MaterialType.ITEM, Item.researchSpeedUp);
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this.ui.btn_use.onClick(() => {
      if (this.ownedCount > 0) researchService().speedUpResearch(this._data, this.closeCallback());
      else showPlainToast('道具不足');
    });
  }
  protected override onShow(): void {
    const { ui, ownedCount } = this;
    const speedUps = BonusItem.parseFromTypeIdCount(MaterialType.ITEM, Item.researchSpeedUp, ownedCount);
    CC_ItemB.of(ui.sp_item).setBonusItem(speedUps);
    ui.lbl_name.text = speedUps.material?.desc ?? '';
    const remainingMs = researchService().getCurrentResearch(this._data)?.remainingTime ?? 0;
    const neededCount = Math.ceil(remainingMs / MS_PER_ITEM);
    const input = CC_CalcInput.of(ui.sp_numInput);
    input.setChangeCallBack((count: number) => {
      ui.lbl_duration.text = `可加速时间：${formatResearchTime(count * MS_PER_ITEM)}`;
    });
    input.minValue = Math.min(1, ownedCount);
    input.maxValue = Math.min(ownedCount, neededCount);
    input.value = input.maxValue;
    setButtonAvailable(ui.btn_use, input.value > 0, NO_BADGE);
  }
}
export const FurnaceSpeedModule = screenModule(FurnaceSpeedCntlr);
