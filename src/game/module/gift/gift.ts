// The pages with the daily, weekly and monthly packs.

import { BonusWrapper } from '../../../base/bonus';
import { DAY_MS, DateUtil } from '../../../base/dateUtil';
import { parseBuyLimit } from '../../../data/buyLimits';
import { FeatureId } from '../../../data/features';
import { PackKind, ProductKind, SpecialPrice } from '../../../data/products';
import type { PackRow } from '../../../data/rows';
import { ActivityData, ConventionShopData, PayData } from '../../../data/shopData';
import { rowsOf, splitList } from '../../../data/tables';
import { fguiBinderReplace } from '../../../projectCore/ui/bindClass';
import { CC_SaleComp } from '../../comp/common/items';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import { GiftBinder, GiftItem, GiftMain } from '../../ui/Gift';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { AdTypeEnum, PlatformUtils } from '../../utils/platformUtils';
import { unescapeLineBreaks } from '../../utils/tableText';
import { setOneSecondTimer } from '../../utils/timers';
import { showToast } from '../../utils/toasts';

/** Ad types that the platform counts separately. The others are counted as `ACT_DAY`. */
const AD_TYPES: Record<number, number> = {
  [PackKind.weekly]: AdTypeEnum.ACT_WEEK,
  [PackKind.monthly]: AdTypeEnum.ACT_MONTH,
};
export const giftActivityService = () => serviceOf('GiftActivityService');

/** Returns how often a pack was bought in its period, and how often it can be bought. */
function getPackState({ id, typeParameter: priceInYuan }: PackRow) {
  const isPaid = priceInYuan > 0;
  const product = isPaid ? PayData.getOneProductCfg(ProductKind.pack, id) : undefined;
  const freeItem = isPaid ? undefined : ConventionShopData.getConventionShopItem(id);
  const boughtCount = isPaid
    ? giftActivityService().getBillBuyLimit(product?.id ?? id)
    : giftActivityService().getActBuyLimit(id);
  const { maxCount: limit } = parseBuyLimit(isPaid ? product?.buyLimit : freeItem?.buyLimit);
  // One price for each purchase in the period. The last one also applies to further purchases.
  const prices = splitList(freeItem?.buyType);
  const price = prices[boughtCount] ?? prices.at(-1);
  return {
    isPaid,
    product,
    boughtCount,
    limit,
    isSoldOut: boughtCount >= limit,
    needsAd: price?.split(':')[0] === SpecialPrice.ad,
  };
}

/** A pack with its rewards and its price. */
class PackCntlr extends ComponentCntlr<GiftItem, PackRow> {
  private _rewards!: RewardList;

  protected override onInited(): void {
    const ui = this._ui;
    this._rewards = createRewardList(ui.sp_reward);
    for (const button of [ui.btn_ad, ui.btn_buy, ui.btn_buyDouyin]) button.onClick(this.onButtonClick, this);
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { name, reward, typeParameter: priceInYuan, discount } = this._data;
    const { isPaid, boughtCount, limit, isSoldOut, needsAd } = getPackState(this._data);
    const showsDouyinButton = PlatformUtils.isIOSDouyin();
    ui.lb_name.text = name;
    ui.lb_limit.visible = Number.isFinite(limit);
    ui.lb_limit.text = `限购：${boughtCount}/${limit}`;
    const soldOutState = isPaid ? 'bought' : 'claimed';
    ui.ctrl.selectedState = isSoldOut ? soldOutState : 'available';
    ui.btn_ad.visible = !isPaid && !isSoldOut;
    ui.btn_ad.price.selectedState = needsAd ? 'ad' : 'free';
    ui.btn_ad.comp_redPoint.visible = !isSoldOut;
    ui.btn_buy.visible = isPaid && !showsDouyinButton;
    ui.btn_buyDouyin.visible = isPaid && showsDouyinButton;
    ui.btn_buy.grayed = ui.btn_buyDouyin.grayed = isSoldOut;
    ui.btn_buy.text = `￥${priceInYuan}`;
    // The platform sells 10 coins for 1 yuan.
    ui.btn_buyDouyin.text = String(10 * priceInYuan);
    CC_SaleComp.of(ui.btn_buy.comp_sale).saleVo = { sale: discount };
    this._rewards.refresh(BonusWrapper.parseOrEmpty(reward).getAllBonuses());
  }
  private onButtonClick(): void {
    const { id, activityID } = this._data;
    const { isPaid, product, isSoldOut, needsAd } = getPackState(this._data);
    const claim = (): void =>
      giftActivityService().buyFreeGift(id, (result, reward) => {
        if (result === 0 && reward) showAward(reward);
      });
    if (isSoldOut) showToast('限购次数已达上限');
    else if (isPaid) {
      if (product) serviceOf('BillService').pay(product.id);
    } else if (needsAd)
      PlatformUtils.playOrSkipAd(claim, /* onFailure */ null, AD_TYPES[activityID] ?? AdTypeEnum.ACT_DAY);
    else claim();
  }
}
class M_GiftItem extends withCntlr(GiftItem, PackCntlr) {}
// Lists create this class instead of `GiftItem`.
fguiBinderReplace(GiftBinder)(M_GiftItem);

/** Shows the banner and the description, which all gift pages have. */
export abstract class GiftPageCntlr extends GameCntlr<GiftMain> {
  constructor() {
    super(GiftMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    GiftBinder.bindAll();
  }
  protected override onShow(): void {
    const explanation = rowsOf('explain').find(({ id }) => id === this.moduleID)?.textContent;
    this.ui.img_banner.url = ImagePathUtils.getActBanner(this.moduleID);
    this.ui.lb_desc.text = `活动内容：${unescapeLineBreaks(explanation)}`;
    this.refreshView();
  }
  abstract refreshView(): void;
}

/** A page with the daily, weekly or monthly packs. */
export class GiftCntlr extends GiftPageCntlr {
  private _packList!: CL_ListComp<PackRow, M_GiftItem>;
  private _endTime = 0;

  protected override onBuildComplete(): void {
    this.ui.ctrl.selectedState = 'packs';
    this._packList = createVirtualList(this.ui.list, M_GiftItem);
  }
  protected override onShow(): void {
    this.updateEndTime();
    super.onShow();
    this.onSecond();
    setOneSecondTimer(this, 'on');
  }
  protected override onHide(): void {
    setOneSecondTimer(this, 'off');
  }
  /** Sets the time when the packs can be bought again: the next day, week or month. */
  private updateEndTime(): void {
    const endTimes: Record<number, () => number> = {
      [FeatureId.GiftWeekly]: () => DateUtil.getNextWeekZeroTime(),
      [FeatureId.GiftMonthly]: () => DateUtil.getNextMonthZeroTime(),
    };
    const nextMidnight = DateUtil.getLocalDayStartTime() + DAY_MS;
    this._endTime = endTimes[this.moduleID]?.() ?? nextMidnight;
  }
  refreshView(): void {
    const activityId =
      giftActivityService().unlockGiftModules.find(({ moduleId }) => moduleId === this.moduleID)?.type ?? 0;
    // Packs that are sold out come last.
    const getSortKey = (row: PackRow): number => Number(getPackState(row).isSoldOut);
    const rows = [...(ActivityData.getActCfgByActId(activityId) ?? [])];
    this._packList.refresh(rows.sort((a, b) => getSortKey(a) - getSortKey(b) || a.id - b.id));
  }
  onSecond(): void {
    if (this._endTime <= DateUtil.getServerTimeInMs()) {
      this.updateEndTime();
      this.refreshView();
    }
    this.ui.lb_time.text = DateUtil.formatDeltTime(
      'd:H:m:s',
      this._endTime - DateUtil.getServerTimeInMs(),
      (days, hours, minutes) => `活动时间：${days ? `${days}天` : ''}${hours}小时${minutes}分钟`,
    );
  }
}
export const GiftModule = screenModule(GiftCntlr, [
  ['BillService', 'BE_USER_PAY_SUCCESS', 'refreshView'],
  ['GiftActivityService', 'BS_BUY_FREE_GOODS_SUCCESS', 'refreshView'],
]);
