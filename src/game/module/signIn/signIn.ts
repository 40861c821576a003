import { BonusItem, BonusWrapper } from '../../../base/bonus';
import type { SignInRewardRow, TotalSignInRewardRow } from '../../../data/rows';
import { bindBadge } from '../../badges/badgeTree';
import { CC_ItemB } from '../../comp/common/items';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import { SignInBinder, SignInBoxComp, SignInDayComp, SignInMain } from '../../ui/SignIn';
import { AnimationMgr } from '../../utils/animationMgr';
import type { CL_ListComp } from '../../utils/clListComp';
import { showToast } from '../../utils/toasts';

/** Highest total of days that the screen shows. */
const MAX_DAYS = 30;
const signInService = () => serviceOf('SignInService');
/** Returns whether the player can sign in for this day now. */
const canSignIn = (day: number): boolean =>
  signInService().dailySignDay + 1 === day && !signInService().todayIsSign;

/** The reward for one day. */
class DayCntlr extends ComponentCntlr<SignInDayComp, SignInRewardRow> {
  protected override onRefresh(): void {
    const { signUpDays, reward } = this._data;
    const ui = this._ui;
    ui.txt_day.text = `第${signUpDays}天`;
    const rewardItem = BonusItem.parseFromString(reward);
    if (rewardItem) CC_ItemB.of(ui.comp_itemB).setBonusItem(rewardItem);
    ui.c1.selectedState = signInService().checkDayIsSign(signUpDays) ? 'signedIn' : 'pending';
    ui.img_red.visible = canSignIn(signUpDays);
  }
}
class M_SignInDayComp extends withCntlr(SignInDayComp, DayCntlr) {}

/** A chest for a total number of days, with a bar from the previous chest. */
class ChestCntlr extends ComponentCntlr<SignInBoxComp, TotalSignInRewardRow> {
  /** Days that the previous chest requires. */
  preNeedDay = 0;

  protected override onInited(): void {
    this._ui.btn_box.onClick(this.onOpen, this);
  }
  private get isClaimed(): boolean {
    return signInService().totalSignRewardIds.includes(this._data.id);
  }
  private get isClaimable(): boolean {
    return signInService().totalSignDay >= this._data.addSignUpDays && !this.isClaimed;
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const requiredDays = this._data.addSignUpDays;
    const totalDays = signInService().totalSignDay;
    ui.txt_num.text = `${requiredDays}天`;
    ui.c1.selectedState = this.isClaimed ? 'claimed' : 'closed';
    ui.btn_box.grayed = totalDays < requiredDays;
    if (this.isClaimable) AnimationMgr.me.addShakeAni(ui.btn_box);
    else AnimationMgr.me.removeAni(ui.btn_box);
    const fraction = (totalDays - this.preNeedDay) / (requiredDays - this.preNeedDay);
    ui.bar_day.value = 100 * Math.min(1, Math.max(0, fraction));
  }
  private onOpen(): void {
    const { id, reward } = this._data;
    if (this.isClaimable) signInService().getReward(id, (_result, bonus) => showAward(bonus));
    else
      serviceOf('PreviewAwardService').showAward({
        target: this._ui.btn_box,
        awards: BonusWrapper.parseOrEmpty(reward),
      });
  }
  protected override onDispose(): void {
    AnimationMgr.me.removeAni(this._ui.btn_box);
  }
}
class M_SignInBoxComp extends withCntlr(SignInBoxComp, ChestCntlr) {}

/** The dialog with the rewards for signing in every day. */
export class SignInCntlr extends PopupCntlr<SignInMain> {
  private _chestList!: CL_ListComp<TotalSignInRewardRow, M_SignInBoxComp>;
  private _dayList!: CL_ListComp<SignInRewardRow, M_SignInDayComp>;
  private _lastDayRewardList!: RewardList;

  constructor() {
    super(SignInMain, { binder: SignInBinder, logic: [M_SignInDayComp, M_SignInBoxComp] });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    bindBadge(ui.btn_SignIn.comp_redPoint, 'TODAY_SIGN_IN');
    this._lastDayRewardList = createRewardList(ui.list_day7);
    this._dayList = createVirtualList(ui.list_daily, M_SignInDayComp);
    this._chestList = createVirtualList(
      ui.list_total,
      (row: TotalSignInRewardRow, cell: M_SignInBoxComp, index) => {
        cell.cntlr.preNeedDay = this._chestList.data[index - 1]?.addSignUpDays ?? 0;
        cell.cntlr.refresh(row);
      },
    );
    ui.btn_SignIn.onClick(this.onSign, this);
  }
  protected override onShow(): void {
    this.refreshView();
  }
  refreshView(): void {
    const { ui } = this;
    const { totalSignDay, todayIsSign, dailySignConfigs, totalSignConfigs } = signInService();
    ui.txt_dayNum.text = String(Math.min(totalSignDay, MAX_DAYS));
    ui.btn_SignIn.grayed = todayIsSign;
    // The last day has its own, larger cell.
    const days = [...dailySignConfigs];
    const lastDay = days.pop();
    if (lastDay) {
      // `img_ylq` is the label "claimed".
      ui.img_ylq.visible = ui.img_mask.visible = signInService().checkDayIsSign(lastDay.signUpDays);
      ui.img_red.visible = canSignIn(lastDay.signUpDays);
    }
    this._lastDayRewardList.refresh(BonusWrapper.parseOrEmpty(lastDay?.reward).getAllBonuses());
    this._dayList.refresh(days);
    this._chestList.refresh(totalSignConfigs);
  }
  private onSign(): void {
    if (signInService().todayIsSign) showToast('今天已经签到过了');
    else signInService().reqSign((_result, reward) => showAward(reward));
  }
}
export const SignInModule = screenModule(SignInCntlr, [['SignInService', 'SIGN_INFO_CHANGE', 'refreshView']]);
