import { EconomyEffect } from '../../../data/economyEffects';
import { getMaxSweeps, getSettingNumbers } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { Item } from '../../../data/items';
import { ChapterData, LevelData } from '../../../data/levelData';
import { MaterialType } from '../../../data/materialType';
import { PaidCardType } from '../../../data/products';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { LevelService } from '../../services/battle/levelService';
import { showAward } from '../../services/featureService';
import { LevelSweepBinder, LevelSweepMain } from '../../ui/LevelSweep';
import { AdTypeEnum, PlatformUtils } from '../../utils/platformUtils';
import { showToast } from '../../utils/toasts';

/** Entry of the setting `wipeoutCost` for sweeps that require an ad. All others are free. */
const AD_PRICE = 1;

/** The dialog that grants the rewards of the highest passed level again, without a battle. */
export class LevelSweepCntlr extends PopupCntlr<LevelSweepMain> {
  private _rewardList!: RewardList;
  private _staminaCost = 0;
  /** True while a request to the server is pending. */
  private _isPending = false;

  constructor() {
    super(LevelSweepMain, { binder: LevelSweepBinder });
  }
  private get levelService(): LevelService {
    return serviceOf('LevelService');
  }
  private get cardService() {
    return serviceOf('PrivilegeCardService');
  }

  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    ui.gp_desc.visible = PlatformUtils.curCanPay();
    this._rewardList = createRewardList(ui.list_reward);
    ui.btn_sweep.onClick(this.onSweep, this);
    ui.btn_add.onClick(() => {
      this.closeMe();
      GameModuleMgr.me.openModule(FeatureId.MonthCard);
    });
  }
  protected override onShow(): void {
    const { ui } = this;
    this._isPending = false; // Needn't wait for the last reply, because the server checks each sweep.
    const level = LevelData.getInfoById(this.levelService.getCurrLevel());
    this._staminaCost = Number(level?.cost ?? 0);
    ui.txt_lv.text = `关卡${level?.name ?? ''}`;
    ui.btn_sweep.lb_num.text = `x${this._staminaCost}`;
    const rewardLevel = this.levelService.getReachedLevel();
    this._rewardList.refresh(level ? ChapterData.getChapterReward(rewardLevel).getAllBonuses() : []);
    this.refreshView();
  }

  private get hasPrivilegeCard(): boolean {
    return this.cardService.checkCardActived(PaidCardType.privilege);
  }
  /** True if the player has no sweeps left today. */
  private get isUsedUp(): boolean {
    return !this.hasPrivilegeCard && this.levelService.getTodaySweepNum() >= getMaxSweeps();
  }
  private get needsAd(): boolean {
    const prices = getSettingNumbers('wipeoutCost'); // One for each sweep of the day.
    return !this.hasPrivilegeCard && prices[this.levelService.getTodaySweepNum()] === AD_PRICE;
  }
  refreshView(): void {
    const { ui, hasPrivilegeCard } = this;
    const hasMonthCard = this.cardService.checkCardActived(PaidCardType.month);
    if (hasPrivilegeCard) ui.c1.selectedState = hasMonthCard ? 'both' : 'privilege';
    else ui.c1.selectedState = hasMonthCard ? 'month' : 'none';
    // Basis points (0.01 %).
    const bonus = this.cardService.getCardBuffValue(PaidCardType.month, EconomyEffect.sweepReward);
    ui.txt_up.text = `${hasMonthCard ? '月卡已开通，' : '开通月卡'}扫荡收益+${bonus / 100}%`;
    ui.txt_desc.text = hasPrivilegeCard ? '特权月卡已开通，扫荡不限次数' : '特权月卡：不看视频，不限次数';
    const limit = hasPrivilegeCard ? '' : `/${getMaxSweeps()}`;
    ui.txt_num.text = `今日扫荡次数:${this.levelService.getTodaySweepNum()}${limit}`;
    ui.btn_sweep.price.selectedState = this.needsAd ? 'ad' : 'free';
    ui.btn_sweep.grayed = this.isUsedUp;
  }

  private onSweep(): void {
    if (this._isPending) return;
    if (this.serviceMgr.getMaterialCount(MaterialType.ITEM, Item.stamina) < this._staminaCost) {
      this.closeAndOpen(FeatureId.BuyStamina, '体力不足');
      return;
    }
    if (this.isUsedUp) {
      if (PlatformUtils.curCanPay())
        this.closeAndOpen(FeatureId.MonthCard, '今日扫荡次数已用完，解锁特权月卡扫荡不限次数');
      else showToast('今日扫荡次数已用完');
      return;
    }
    if (this.needsAd)
      PlatformUtils.playOrSkipAd(() => this.sweep(), /* onFailure */ null, AdTypeEnum.LOBBY_SD);
    else this.sweep();
  }
  private closeAndOpen(moduleId: FeatureId, reason: string): void {
    this.closeMe();
    showToast(reason);
    GameModuleMgr.me.openUntyped(moduleId);
  }
  private sweep(): void {
    this._isPending = true;
    this.levelService.reqMainLevelSweep(
      (reward) => {
        if (this.isShow) this.refreshView();
        showAward(reward);
      },
      () => {
        this._isPending = false;
      },
    );
  }
}
export const LevelSweepModule = screenModule(LevelSweepCntlr, [
  ['LevelService', 'TODAY_SWEEP_NUM_CHANGE', 'refreshView'],
  ['PrivilegeCardService', 'MONTHLY_CARD_INFO_INIT', 'refreshView'],
]);
