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
import { FEN_PER_YUAN, formatPrice, showPayButton } from '../../utils/price';
import { unescapeLineBreaks } from '../../utils/tableText';
import { setOneSecondTimer, splitDuration } from '../../utils/timers';
import { showToast } from '../../utils/toasts';

/** Ad types that the platform counts separately. The others are counted as `ACT_DAY`. */
const AD_TYPES: Record<number, number> = {
  [PackKind.weekly]: AdTypeEnum.ACT_WEEK,
  [PackKind.monthly]: AdTypeEnum.ACT_MONTH,
};
export const giftActivityService = () => serviceOf('GiftActivityService');

function getPaidPackState(packId: number) {
  const product = PayData.getOneProductCfg(ProductKind.pack, packId);
  return {
    product,
    boughtCount: giftActivityService().getBillBuyLimit(product?.id ?? packId),
    limit: parseBuyLimit(product?.buyLimit).maxCount,
    needsAd: false,
  };
}
function getFreePackState(packId: number) {
  const freeItem = ConventionShopData.getConventionShopItem(packId);
  const boughtCount = giftActivityService().getActBuyLimit(packId);
  // Each purchase in the period is free or costs an ad. The last entry also applies to further purchases.
  const prices = splitList(freeItem?.buyType);
  const price = prices[boughtCount] ?? prices.at(-1);
  return {
    product: undefined,
    boughtCount,
    limit: parseBuyLimit(freeItem?.buyLimit).maxCount,
    needsAd: price?.split(':')[0] === SpecialPrice.ad,
  };
}
/** Returns how often a pack was bought in its period, how often it can be bought, and what the next purchase needs. */
function getPackState({ id, typeParameter: priceInYuan }: PackRow) {
  const isPaid = priceInYuan > 0;
  const state = isPaid ? getPaidPackState(id) : getFreePackState(id);
  return { ...state, isPaid, isSoldOut: state.boughtCount >= state.limit };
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
    ui.lb_name.text = name;
    ui.lb_limit.visible = Number.isFinite(limit);
    ui.lb_limit.text = `限购：${boughtCount}/${limit}`;
    const soldOutState = isPaid ? 'bought' : 'claimed';
    ui.ctrl.selectedState = isSoldOut ? soldOutState : 'available';
    ui.btn_ad.visible = !isPaid && !isSoldOut;
    ui.btn_ad.price.selectedState = needsAd ? 'ad' : 'free';
    ui.btn_ad.comp_redPoint.visible = !isSoldOut;
    showPayButton({ money: ui.btn_buy, coins: ui.btn_buyDouyin }, isPaid);
    ui.btn_buy.grayed = ui.btn_buyDouyin.grayed = isSoldOut;
    ui.btn_buy.text = ui.btn_buyDouyin.text = formatPrice(FEN_PER_YUAN * priceInYuan);
    CC_SaleComp.of(ui.btn_buy.comp_sale).saleVo = { sale: discount };
    this._rewards.refresh(BonusWrapper.parseOrEmpty(reward).getAllBonuses());
  }
  private onButtonClick(): void {
    const { id, activityID } = this._data;
    const { isPaid, product, isSoldOut, needsAd } = getPackState(this._data);
    if (isSoldOut) {
      showToast('限购次数已达上限');
      return;
    }
    if (isPaid) {
      if (product) serviceOf('BillService').pay(product.id);
      return;
    }
    const claim = (): void =>
      giftActivityService().buyFreeGift(id, (result, reward) => {
        if (result === 0 && reward) showAward(reward);
      });
    const adType = AD_TYPES[activityID] ?? AdTypeEnum.ACT_DAY;
    if (needsAd) PlatformUtils.playOrSkipAd(claim, /* onFailure */ null, adType);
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
    if (this.moduleID === FeatureId.GiftWeekly) this._endTime = DateUtil.getNextWeekZeroTime();
    else if (this.moduleID === FeatureId.GiftMonthly) this._endTime = DateUtil.getNextMonthZeroTime();
    else this._endTime = DateUtil.getLocalDayStartTime() + DAY_MS;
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
    const { days, hours, minutes } = splitDuration(this._endTime - DateUtil.getServerTimeInMs());
    this.ui.lb_time.text = `活动时间：${days ? `${days}天` : ''}${hours}小时${minutes}分钟`;
  }
}
export const GiftModule = screenModule(GiftCntlr, [
  ['BillService', 'BE_USER_PAY_SUCCESS', 'refreshView'],
  ['GiftActivityService', 'BS_BUY_FREE_GOODS_SUCCESS', 'refreshView'],
]);
