import { BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import { FeatureId } from '../../../data/features';
import { PackKind } from '../../../data/products';
import type { PackRow, WeeklyTargetRewardRow } from '../../../data/rows';
import { bindBadge } from '../../badges/badgeTree';
import { CC_TopMoneyComp, DIAMOND_SLOT, GOLD_SLOT, STAMINA_SLOT } from '../../comp/common/amounts';
import { CC_SaleComp } from '../../comp/common/items';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import {
  WeeklyGiftItem,
  WeeklyGiftPage,
  WeeklyTargetBinder,
  WeeklyTargetItem,
  WeeklyTargetMain,
  WeeklyTargetPage,
} from '../../ui/WeeklyTarget';
import type { CL_ListComp } from '../../utils/clListComp';
import { itemUrl } from '../../utils/itemUrl';
import { AdTypeEnum, PlatformUtils } from '../../utils/platformUtils';
import { formatPrice, showPayButton } from '../../utils/price';
import { formatClock, setOneSecondTimer, splitDuration } from '../../utils/timers';

/** Time for the target's screen to open before this one closes. */
const CLOSE_DELAY_MS = 200;
const giftActivityService = () => serviceOf('GiftActivityService');
const weeklyTargetService = () => serviceOf('WeeklyTargetService');

function formatRemainingTime(): string {
  const remainingMs = weeklyTargetService().endTime - DateUtil.getServerTimeInMs();
  const { days, hours, minutes, seconds } = splitDuration(remainingMs);
  return `活动时间剩余：${days ? `${days}天${hours}小时` : formatClock(hours, minutes, seconds)}`;
}

/** A reward of the weekly target, with its required score. */
class TargetCntlr extends ComponentCntlr<WeeklyTargetItem, WeeklyTargetRewardRow> {
  private _rewards!: RewardList;

  protected override onInited(): void {
    this._rewards = createRewardList(this._ui.list_reward);
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { des, demand, reward } = this._data;
    const { score } = weeklyTargetService();
    ui.txt_target.text = des;
    ui.txt_progress.text = `(${score}/${demand})`;
    ui.gp_finish.visible = score >= demand;
    ui.bar_progress.value = Math.min(100, (100 * score) / demand);
    this._rewards.refresh(BonusWrapper.parseOrEmpty(reward).getAllBonuses());
  }
}
class M_WeeklyTargetItem extends withCntlr(WeeklyTargetItem, TargetCntlr) {}

/** A pack that helps to reach the weekly target. */
class WeeklyPackCntlr extends ComponentCntlr<WeeklyGiftItem, PackRow> {
  private _rewards!: RewardList;

  protected override onInited(): void {
    const ui = this._ui;
    this._rewards = createRewardList(ui.list_reward);
    ui.btn_ad.comp_redPoint.visible = true;
    ui.btn_ad.onClick(this.onAdClick, this);
    for (const button of [ui.btn_buy, ui.btn_buyDouyin])
      button.onClick(() => {
        const product = weeklyTargetService().getPayConfig(this._data.id);
        if (product) serviceOf('BillService').pay(product.id);
      });
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { id, name, reward, typeParameter: priceInYuan, discount } = this._data;
    const remainingCount = weeklyTargetService().getGiftSurplusBuyCount(id);
    const isPaid = priceInYuan > 0;
    ui.txt_title.text = name;
    this._rewards.refresh(BonusWrapper.parseOrEmpty(reward).getAllBonuses());
    ui.gp_ygm.visible = remainingCount <= 0; // "Bought".
    ui.txt_count.text = remainingCount > 0 ? `剩余:${remainingCount}次` : '';
    ui.btn_ad.visible = !isPaid && remainingCount > 0;
    showPayButton({ money: ui.btn_buy, coins: ui.btn_buyDouyin }, isPaid && remainingCount > 0);
    ui.btn_buy.text = ui.btn_buyDouyin.text = formatPrice(weeklyTargetService().getPayConfig(id)?.price);
    CC_SaleComp.of(ui.btn_buy.comp_sale).saleVo = { sale: discount };
  }
  private onAdClick(): void {
    const { id, activityID } = this._data;
    const claim = (): void =>
      giftActivityService().buyFreeGift(id, (result, reward) => {
        if (result === 0 && reward) showAward(reward);
      });
    // The platform has these two ad types swapped.
    const adType = activityID === PackKind.mineWeek ? AdTypeEnum.ACT_WEEKLY_GIFT : AdTypeEnum.ACT_WEEKLY_CAVE;
    PlatformUtils.playOrSkipAd(claim, /* onFailure */ null, adType);
  }
}
class M_WeeklyGiftItem extends withCntlr(WeeklyGiftItem, WeeklyPackCntlr) {}

/** Base of the two pages, which show a list and the remaining time. */
abstract class PageCntlr<U extends WeeklyTargetPage | WeeklyGiftPage, D> extends ComponentCntlr<U> {
  protected _list!: CL_ListComp<D>;
  /** End of the name of the title image. */
  protected abstract readonly titleSuffix: 'task' | 'gift';
  protected abstract get rows(): D[];

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    setOneSecondTimer(this, method);
  }
  protected override onRefresh(): void {
    this._ui.img_title.icon = itemUrl(
      `WeeklyTarget/act_type_${weeklyTargetService().activityId}_${this.titleSuffix}`,
    );
    this._list.refresh(this.rows);
    this.onSecond();
  }
  onSecond(): void {
    this._ui.txt_time.text = formatRemainingTime();
  }
}
/** The page with the targets, and a button that opens the screen where the player can reach them. */
class TargetPageCntlr extends PageCntlr<WeeklyTargetPage, WeeklyTargetRewardRow> {
  protected readonly titleSuffix = 'task';
  protected get rows(): WeeklyTargetRewardRow[] {
    return weeklyTargetService().currTargetTaskCfgs;
  }
  protected override onInited(): void {
    this._list = createVirtualList(this._ui.list_task, M_WeeklyTargetItem);
    this._ui.btn_go.onClick(() => {
      const [firstTarget] = this.rows; // All targets of a week have the same screen.
      // `jumpId` is -1 for targets without a screen.
      if (!firstTarget || firstTarget.jumpId === -1) return;
      GameModuleMgr.me.openUntyped(firstTarget.jumpId);
      setTimeout(GameModuleMgr.me.closeCallback(FeatureId.WeeklyTarget), CLOSE_DELAY_MS);
    });
  }
  protected override onRefresh(): void {
    super.onRefresh();
    const { round, roundLimit } = weeklyTargetService();
    this._ui.txt_num.text = `当前奖励轮数：${Math.min(round + 1, roundLimit)}/${roundLimit}`;
  }
}
class WeeklyPackPageCntlr extends PageCntlr<WeeklyGiftPage, PackRow> {
  protected readonly titleSuffix = 'gift';
  protected get rows(): PackRow[] {
    return weeklyTargetService().currTargetGiftCfgs;
  }
  protected override onInited(): void {
    this._list = createVirtualList(this._ui.list_task, M_WeeklyGiftItem);
  }
}
class M_WeeklyTargetPage extends withCntlr(WeeklyTargetPage, TargetPageCntlr) {}
class M_WeeklyGiftPage extends withCntlr(WeeklyGiftPage, WeeklyPackPageCntlr) {}

/** The screen with the weekly target, and with packs that help to reach it. */
export class WeeklyTargetCntlr extends GameCntlr<WeeklyTargetMain> {
  constructor() {
    super(WeeklyTargetMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onBindGCompents(): void {
    WeeklyTargetBinder.bindAll();
    registerComponents(M_WeeklyTargetItem, M_WeeklyGiftItem, M_WeeklyTargetPage, M_WeeklyGiftPage);
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    const moneyBar = CC_TopMoneyComp.of(ui.money_comp);
    moneyBar.moduleId = FeatureId.WeeklyTarget;
    moneyBar.topInfo = [GOLD_SLOT, DIAMOND_SLOT, STAMINA_SLOT];
    bindBadge(ui.img_red, 'WEEKLY_TARGET');
    ui.btn_close.onClick(this.closeMe, this);
  }
  protected override onShow(): void {
    this.refreshView();
  }
  refreshView(): void {
    M_WeeklyTargetPage.of(this.ui.comp_target).refresh();
    M_WeeklyGiftPage.of(this.ui.comp_gift).refresh();
  }
}
export const WeeklyTargetModule = screenModule(WeeklyTargetCntlr, [
  ['WeeklyTargetService', 'ACT_INFO_CHANGE', 'refreshView'],
  ['BillService', 'BE_USER_PAY_SUCCESS', 'refreshView'],
  ['GiftActivityService', 'BS_BUY_FREE_GOODS_SUCCESS', 'refreshView'],
]);
