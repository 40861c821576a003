// The pages with the packs of the day, the week and the month.

import { BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import { ActivityData, ConventionShopData, PayData } from '../../../data/activityData';
import { ModuleId } from '../../../data/features';
import { PackKind, Product } from '../../../data/products';
import type { ActivitySettingRow } from '../../../data/rows';
import { rowsOf, splitList } from '../../../data/tables';
import { fguiBinderReplace } from '../../../projectCore/ui/bindClass';
import { CC_SaleComp } from '../../comp/common/items';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import { recordList } from '../../comp/recordList';
import { rewardList } from '../../comp/rewardList';
import { GameCntlr } from '../../framework/gameCntlr';
import { screenModule } from '../../framework/screenModule';
import { serviceOf } from '../../framework/serviceMgr';
import { showAward } from '../../services/featureService';
import { parseBuyLimit } from '../../services/shop/buyLimits';
import { GiftBinder, GiftItem, GiftMain } from '../../ui/Gift';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { AdTypeEnum, PlatformUtils } from '../../utils/platformUtils';
import { lines } from '../../utils/tableText';
import { listenEverySecond } from '../../utils/timers';
import { showTip } from '../../utils/tips';

const FOR_VIDEO = '-2';
const AD_PLACES: Record<number, number> = {
  [PackKind.weekly]: AdTypeEnum.ACT_WEEK,
  [PackKind.monthly]: AdTypeEnum.ACT_MONTH,
};
export const giftActivityService = () => serviceOf('GiftActivityService');

/** How often a pack was bought in its period, and how often it can be. */
function packState({ id, typeParameter }: ActivitySettingRow) {
  const paid = typeParameter > 0;
  const product = paid ? PayData.getOneProductCfg(Product.pack, id) : undefined;
  const free = paid ? undefined : ConventionShopData.getConventionShopItem(id);
  const bought = paid
    ? giftActivityService().getBillBuyLimit(product?.id ?? id)
    : giftActivityService().getActBuyLimit(id);
  const limit = parseBuyLimit(paid ? product?.buyLimit : free?.buyLimit);
  const prices = splitList(free?.buyType);
  const price = prices[bought] ?? prices.at(-1);
  return {
    paid,
    product,
    bought,
    limit,
    soldOut: bought >= limit,
    video: price?.split(':')[0] === FOR_VIDEO,
  };
}

class PackCntlr extends CompCntlr<GiftItem, ActivitySettingRow> {
  private _rewards!: ReturnType<typeof rewardList>;

  protected override onInited(): void {
    const ui = this._ui;
    this._rewards = rewardList(ui.sp_reward);
    for (const button of [ui.btn_ad, ui.btn_buy, ui.btn_buyDouyin]) button.onClick(this.onPress, this);
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { name, reward, typeParameter, discount } = this._data;
    const { paid, bought, limit, soldOut, video } = packState(this._data);
    const inCoins = PlatformUtils.isIOSDouyin();
    ui.lb_name.text = name;
    ui.lb_limit.visible = Number.isFinite(limit);
    ui.lb_limit.text = `限购：${bought}/${limit}`;
    ui.ctrl.selectedPage = soldOut ? (paid ? 'bought' : 'taken') : 'open';
    ui.btn_ad.visible = !paid && !soldOut;
    ui.btn_ad.price.selectedPage = video ? 'video' : 'free';
    ui.btn_ad.comp_redPoint.visible = !soldOut;
    ui.btn_buy.visible = paid && !inCoins;
    ui.btn_buyDouyin.visible = paid && inCoins;
    ui.btn_buy.grayed = ui.btn_buyDouyin.grayed = soldOut;
    ui.btn_buy.text = `￥${typeParameter}`;
    ui.btn_buyDouyin.text = String(10 * typeParameter);
    CC_SaleComp.of(ui.btn_buy.comp_sale).saleVo = { sale: discount };
    this._rewards.refresh(BonusWrapper.parseFromString(reward, true).getAllBonuses());
  }
  private onPress(): void {
    const { id, activityID } = this._data;
    const { paid, product, soldOut, video } = packState(this._data);
    const take = (): void =>
      giftActivityService().buyFreeGift(id, (result, reward) => {
        if (result === 0 && reward) showAward(reward);
      });
    if (soldOut) showTip('限购次数已达上限');
    else if (paid) {
      if (product) serviceOf('BillService').pay(product.id);
    } else if (video) PlatformUtils.playOrSkipAd(take, null, AD_PLACES[activityID] ?? AdTypeEnum.ACT_DAY);
    else take();
  }
}
class M_GiftItem extends withCntlr(GiftItem, PackCntlr) {}
fguiBinderReplace(GiftBinder)(M_GiftItem);

/** Shows what all pages of gifts have above their rows. */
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
    const words = rowsOf('explain').find(({ id }) => id === this.moduleID)?.textContent;
    this.ui.img_banner.url = ImagePathUtils.getActBanner(this.moduleID);
    this.ui.lb_desc.text = `活动内容：${lines(words)}`;
    this.refreshView();
  }
  abstract refreshView(): void;
}

export class GiftCntlr extends GiftPageCntlr {
  private _list!: CL_ListComp<ActivitySettingRow, M_GiftItem>;
  private _end = 0;

  protected override onBuildComplete(): void {
    this.ui.ctrl.selectedPage = 'packs';
    this._list = recordList(this.ui.list, M_GiftItem);
  }
  protected override onShow(): void {
    this.takeEnd();
    super.onShow();
    this.onEnterFrame();
    listenEverySecond(this, true);
  }
  protected override onHide(): void {
    listenEverySecond(this, false);
  }
  private takeEnd(): void {
    const ends: Record<number, () => number> = {
      [ModuleId.GiftWeekly]: () => DateUtil.getNextWeekZeroTime(),
      [ModuleId.GiftMonthly]: () => DateUtil.getNextMonthZeroTime(),
    };
    this._end = ends[this.moduleID]?.() ?? DateUtil.getLocalDayStartTime() + 86_400_000;
  }
  refreshView(): void {
    const type =
      giftActivityService().unlockGiftModules.find(({ moduleId }) => moduleId === this.moduleID)?.type ?? 0;
    const rank = (row: ActivitySettingRow): number => Number(packState(row).soldOut);
    const rows = [...(ActivityData.getActCfgByActId(type) ?? [])];
    this._list.refresh(rows.sort((a, b) => rank(a) - rank(b) || a.id - b.id));
  }
  onEnterFrame(): void {
    if (this._end <= DateUtil.getServerTimeInMs()) {
      this.takeEnd();
      this.refreshView();
    }
    this.ui.lb_time.text = DateUtil.formatDeltTime(
      '',
      this._end - DateUtil.getServerTimeInMs(),
      (days, hours, minutes) => `活动时间：${days ? `${days}天` : ''}${hours}小时${minutes}分钟`,
    );
  }
}
export const GiftModule = screenModule(GiftCntlr, [
  ['BillService', 'BE_USER_PAY_SUCCESS', 'refreshView'],
  ['GiftActivityService', 'BS_BUY_FREE_GOODS_SUCCESS', 'refreshView'],
]);
