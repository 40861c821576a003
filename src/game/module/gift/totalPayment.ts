// The page with rewards for the total of all payments, which tables and screens call recharge.

import { BonusWrapper } from '../../../base/bonus';
import type { TotalPaymentRewardRow } from '../../../data/rows';
import { ActivityData } from '../../../data/shopData';
import { fguiBinderReplace } from '../../../projectCore/ui/bindClass';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import { GiftBinder, GiftRItem } from '../../ui/Gift';
import type { CL_ListComp } from '../../utils/clListComp';
import { showToast } from '../../utils/toasts';
import { GiftPageCntlr, giftActivityService } from './gift';

const ACTIVITY_ID = 1;

const getTotalPaid = (): number =>
  serviceOf('TaskService').getTaskProgress(ActivityData.getRechargeCfg(ACTIVITY_ID)?.taskType ?? 0);
const stateOf = ({ activityID, id, need }: TotalPaymentRewardRow) => {
  const isClaimed = giftActivityService().getRechargeBuyLimit(activityID, id) > 0;
  const isComplete = getTotalPaid() >= need;
  return { isClaimed, isComplete, isClaimable: isComplete && !isClaimed };
};

/** A reward with the total that it requires. Rewards that require nothing are free. */
class TotalPaymentRewardCntlr extends ComponentCntlr<GiftRItem, TotalPaymentRewardRow> {
  private _rewards!: RewardList;

  protected override onInited(): void {
    this._rewards = createRewardList(this._ui.sp_reward);
    for (const button of [this._ui.btn_ad, this._ui.btn_get]) button.onClick(this.onButtonClick, this);
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { name, need, reward } = this._data;
    const { isClaimed, isComplete, isClaimable } = stateOf(this._data);
    const isFree = need <= 0;
    ui.lb_name.text = name;
    ui.lb_limit.visible = !isFree;
    ui.lb_limit.text = `${getTotalPaid()}/${need}元`;
    ui.ctrl.selectedState = isClaimed ? 'claimed' : 'available';
    ui.btn_ad.visible = isFree && isClaimable;
    ui.btn_ad.price.selectedState = 'free';
    ui.btn_get.visible = !isFree;
    ui.btn_get.grayed = !isComplete;
    ui.btn_get.touchable = isComplete;
    ui.btn_get.text = isComplete ? '领取' : '未完成';
    for (const button of [ui.btn_ad, ui.btn_get]) button.comp_redPoint.visible = isClaimable;
    this._rewards.refresh(BonusWrapper.parseOrEmpty(reward).getAllBonuses());
  }
  private onButtonClick(): void {
    if (stateOf(this._data).isClaimed) {
      showToast('已领取');
      return;
    }
    giftActivityService().getRechargeGift(this._data.id, (result, reward) => {
      if (result === 0 && reward) showAward(reward);
    });
  }
}
class M_GiftRItem extends withCntlr(GiftRItem, TotalPaymentRewardCntlr) {}
// Lists create this class instead of `GiftRItem`.
fguiBinderReplace(GiftBinder)(M_GiftRItem);

/** The page with all rewards, claimable ones first. */
export class GiftRechargeCntlr extends GiftPageCntlr {
  private _rewardList!: CL_ListComp<TotalPaymentRewardRow, M_GiftRItem>;

  protected override onBuildComplete(): void {
    this.ui.ctrl.selectedState = 'recharge';
    this.ui.lb_time.text = '活动时间：永久';
    this._rewardList = createVirtualList(this.ui.list_r, M_GiftRItem);
  }
  refreshView(): void {
    const getSortKey = (row: TotalPaymentRewardRow): number => {
      const { isClaimed, isClaimable } = stateOf(row);
      // Claimable rewards first, claimed ones last.
      if (isClaimed) return 2;
      return isClaimable ? 0 : 1;
    };
    const rows = [...(ActivityData.getRechargeActCfgByActId(ACTIVITY_ID) ?? [])];
    this._rewardList.refresh(rows.sort((a, b) => getSortKey(a) - getSortKey(b) || a.id - b.id));
  }
}
export const GiftRechargeModule = screenModule(GiftRechargeCntlr, [
  ['BillService', 'BE_USER_PAY_SUCCESS', 'refreshView'],
  ['GiftActivityService', 'BS_BUY_FREE_GOODS_SUCCESS', 'refreshView'],
  ['GiftActivityService', 'GET_RECHARGE_GOODS_SUCCESS', 'refreshView'],
]);
