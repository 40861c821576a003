import { BonusWrapper } from '../../../base/bonus';
import type { AppEvent } from '../../../base/events';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { PermitsInfo } from '../../services/offers/permitsService';
import { PhysicalPermitsBuyBinder, PhysicalPermitsBuyMain } from '../../ui/PhysicalPermitsBuy';
import { formatPrice, showPayButton } from '../../utils/price';
import { findTrackProduct, parseTrackRewards } from './pass';

/** The dialog that shows the rewards of a pass track before the purchase. */
export class PhysicalPermitsBuyCntlr extends PopupCntlr<
  PhysicalPermitsBuyMain,
  PermitsInfo & { selectTypeIndex: number }
> {
  private _rewardList!: RewardList;

  constructor() {
    super(PhysicalPermitsBuyMain, { binder: PhysicalPermitsBuyBinder, ignoresTapsInOtherLayers: true });
  }
  private get track() {
    return this._data.activityCfgs[this._data.selectTypeIndex];
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._rewardList = createRewardList(this.ui.list);
    for (const button of [this.ui.btn_buy, this.ui.btn_buyDouyin])
      button.onClick(() => {
        const product = findTrackProduct(this.track.id);
        if (product) serviceOf('BillService').pay(product.id);
      });
  }
  protected override onShow(): void {
    const { ui, track } = this;
    const { level, rewardCfgs, taskprogress, selectTypeIndex } = this._data;
    // Level after the purchase, which also adds points (`firstReward`).
    const reachedLevel = rewardCfgs.findLast(
      ({ needNum: requiredProgress }) => Number(requiredProgress) <= taskprogress + track.firstReward,
    );
    ui.lb_level.text = String(level);
    ui.lb_exp.text = `+${track.firstReward}`;
    ui.lb_level2.text = String(reachedLevel?.level ?? 0);
    const total = new BonusWrapper();
    for (const item of rewardCfgs.flatMap((row) => parseTrackRewards(row, selectTypeIndex)))
      total.addBonusItem(item);
    this._rewardList.refresh(total.getAllBonuses());
    this.fitHeight(ui.list);
    showPayButton({ money: ui.btn_buy, coins: ui.btn_buyDouyin });
    ui.btn_buy.text = ui.btn_buyDouyin.text = formatPrice(findTrackProduct(track.id)?.price);
  }
  onPaid({ data }: AppEvent<{ billId: number }>): void {
    if (data.billId === findTrackProduct(this.track.id)?.id) this.closeMe();
  }
}
export const PhysicalPermitsBuyModule = screenModule(PhysicalPermitsBuyCntlr, [
  ['BillService', 'BE_USER_PAY_SUCCESS', 'onPaid'],
]);
