// The screen with the target of the week, and with packs that help to reach it.

import { BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import { ModuleId } from '../../../data/features';
import { PackKind } from '../../../data/products';
import type { ActivitySettingRow, CirculateWeekRewardSettingRow } from '../../../data/rows';
import { bindBadge } from '../../badges/badgeTree';
import { CC_SaleComp } from '../../comp/common/items';
import { CC_TopMoneyComp, DIAMONDS, GOLD, STAMINA } from '../../comp/common/money';
import { CompCntlr, registerComponents, withCntlr } from '../../comp/compCntlr';
import { recordList } from '../../comp/recordList';
import { rewardList } from '../../comp/rewardList';
import { GameCntlr } from '../../framework/gameCntlr';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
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
import { formatPrice } from '../../utils/price';
import { formatClock, listenEverySecond } from '../../utils/timers';

const giftActivityService = () => serviceOf('GiftActivityService');
const CLOSE_MS = 200;
const weeklyTargetService = () => serviceOf('WeeklyTargetService');

const timeLeft = (): string =>
  DateUtil.formatDeltTime(
    '',
    weeklyTargetService().endTime - DateUtil.getServerTimeInMs(),
    (days, hours, minutes, seconds) =>
      `活动时间剩余：${days ? `${days}天${hours}小时` : formatClock(hours, minutes, seconds)}`,
  );

class TargetCntlr extends CompCntlr<WeeklyTargetItem, CirculateWeekRewardSettingRow> {
  private _rewards!: ReturnType<typeof rewardList>;

  protected override onInited(): void {
    this._rewards = rewardList(this._ui.list_reward);
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { des, demand, reward } = this._data;
    const { score } = weeklyTargetService();
    ui.txt_target.text = des;
    ui.txt_progress.text = `(${score}/${demand})`;
    ui.gp_finish.visible = score >= demand;
    ui.bar_progress.value = Math.min(100, (100 * score) / demand);
    this._rewards.refresh(BonusWrapper.parseFromString(reward, true).getAllBonuses());
  }
}
class M_WeeklyTargetItem extends withCntlr(WeeklyTargetItem, TargetCntlr) {}

class PackCntlr extends CompCntlr<WeeklyGiftItem, ActivitySettingRow> {
  private _rewards!: ReturnType<typeof rewardList>;

  protected override onInited(): void {
    const ui = this._ui;
    this._rewards = rewardList(ui.list_reward);
    ui.btn_ad.comp_redPoint.visible = true;
    ui.btn_ad.onClick(this.onVideo, this);
    for (const button of [ui.btn_buy, ui.btn_buyDouyin])
      button.onClick(() => {
        const product = weeklyTargetService().getPayConfig(this._data.id);
        if (product) serviceOf('BillService').pay(product.id);
      });
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { id, name, reward, typeParameter, discount } = this._data;
    const left = weeklyTargetService().getGiftSurplusBuyCount(id);
    const paid = typeParameter > 0;
    const inCoins = PlatformUtils.isIOSDouyin();
    ui.txt_title.text = name;
    this._rewards.refresh(BonusWrapper.parseFromString(reward, true).getAllBonuses());
    ui.gp_ygm.visible = left <= 0;
    ui.txt_count.text = left > 0 ? `剩余:${left}次` : '';
    ui.btn_ad.visible = !paid && left > 0;
    ui.btn_buy.visible = paid && left > 0 && !inCoins;
    ui.btn_buyDouyin.visible = paid && left > 0 && inCoins;
    ui.btn_buy.text = ui.btn_buyDouyin.text = formatPrice(weeklyTargetService().getPayConfig(id)?.price);
    CC_SaleComp.of(ui.btn_buy.comp_sale).saleVo = { sale: discount };
  }
  private onVideo(): void {
    const { id, activityID } = this._data;
    const take = (): void =>
      giftActivityService().buyFreeGift(id, (result, reward) => {
        if (result === 0 && reward) showAward(reward);
      });
    // The publishing platform knows these two places the other way round.
    const place = activityID === PackKind.mineWeek ? AdTypeEnum.ACT_WEEKLY_GIFT : AdTypeEnum.ACT_WEEKLY_CAVE;
    PlatformUtils.playOrSkipAd(take, null, place);
  }
}
class M_WeeklyGiftItem extends withCntlr(WeeklyGiftItem, PackCntlr) {}

abstract class PageCntlr<U extends WeeklyTargetPage | WeeklyGiftPage, D> extends CompCntlr<U> {
  protected _list!: CL_ListComp<D>;
  protected abstract readonly kind: 'task' | 'gift';
  protected abstract get rows(): D[];

  protected override setListeners(flag: boolean): void {
    listenEverySecond(this, flag);
  }
  protected override onRefresh(): void {
    this._ui.img_title.icon = itemUrl(
      `WeeklyTarget/act_type_${weeklyTargetService().activityId}_${this.kind}`,
    );
    this._list.refresh(this.rows);
    this.onEnterFrame();
  }
  onEnterFrame(): void {
    this._ui.txt_time.text = timeLeft();
  }
}
class TargetPageCntlr extends PageCntlr<WeeklyTargetPage, CirculateWeekRewardSettingRow> {
  protected readonly kind = 'task';
  protected get rows(): CirculateWeekRewardSettingRow[] {
    return weeklyTargetService().currTargetTaskCfgs;
  }
  protected override onInited(): void {
    this._list = recordList(this._ui.list_task, M_WeeklyTargetItem);
    this._ui.btn_go.onClick(() => {
      const jump = this.rows[0]?.jumpId ?? -1;
      if (jump === -1) return;
      GameModuleMgr.me.openUntyped(jump);
      setTimeout(GameModuleMgr.me.closeCallback(ModuleId.WeeklyTarget), CLOSE_MS);
    });
  }
  protected override onRefresh(): void {
    super.onRefresh();
    const { round, roundLimit } = weeklyTargetService();
    this._ui.txt_num.text = `当前奖励轮数：${Math.min(round + 1, roundLimit)}/${roundLimit}`;
  }
}
class GiftPageCntlr extends PageCntlr<WeeklyGiftPage, ActivitySettingRow> {
  protected readonly kind = 'gift';
  protected get rows(): ActivitySettingRow[] {
    return weeklyTargetService().currTargetGiftCfgs;
  }
  protected override onInited(): void {
    this._list = recordList(this._ui.list_task, M_WeeklyGiftItem);
  }
}
class M_WeeklyTargetPage extends withCntlr(WeeklyTargetPage, TargetPageCntlr) {}
class M_WeeklyGiftPage extends withCntlr(WeeklyGiftPage, GiftPageCntlr) {}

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
    const bar = CC_TopMoneyComp.of(ui.money_comp);
    bar.moduleId = ModuleId.WeeklyTarget;
    bar.topInfo = [GOLD, DIAMONDS, STAMINA];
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
