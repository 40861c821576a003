// The goods of the shop: for in-game currency, ads or free, and diamonds for money.

import { BonusItem } from '../../../base/bonus';
import type { DiamondProductRow, ShopItemRow } from '../../../data/rows';
import { RepeatPeriod, ShopData } from '../../../data/shopData';
import { splitList } from '../../../data/tables';
import { CC_ItemB } from '../../comp/common/items';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import { SHOP_SELL_TYPE } from '../../services/shop/shopService';
import { ShopCellComp, ShopGoodsComp, ShopRechargeComp } from '../../ui/Shop';
import { showIconPrice } from '../../utils/costs';
import { formatCount } from '../../utils/counts';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { type ItemName, itemUrl } from '../../utils/itemUrl';
import { AdTypeEnum, PlatformUtils } from '../../utils/platformUtils';
import { FEN_PER_YUAN, formatPrice } from '../../utils/price';
import { formatDuration } from '../../utils/timers';
import { showToast } from '../../utils/toasts';

const PERIOD_NAMES: Record<number, string> = {
  [RepeatPeriod.DAY]: '本日限购',
  [RepeatPeriod.WEEK]: '本周限购',
  [RepeatPeriod.MONTH]: '本月限购',
};
/** Maximum quantity of a purchase if the goods have no limit. */
const MAX_PURCHASE = 99;
const DIAMONDS_PER_YUAN = 10;
export const shopService = () => serviceOf('ShopService');

/** Goods for in-game currency, rewarded ads, or free. */
class GoodsCntlr extends ComponentCntlr<ShopGoodsComp, ShopItemRow> {
  protected override onInited(): void {
    this._ui.btn_buy.onClick(this.onBuy, this);
  }
  private get state(): ShopGoodsComp['c1']['selectedState'] {
    const { id } = this._data;
    if (shopService().hasReachedLimit(id)) return 'soldOut';
    if (shopService().getGoodsCoolingTime(id) > 0) return 'restocking';
    if (shopService().checkGoodsIsFree(id)) return 'free';
    return shopService().checkGoodsIsNeedAd(id) ? 'ad' : 'price';
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const {
      id,
      itemsId: goods,
      needItems: prices,
      buyLimit: limit,
      buyType: period,
      discount,
      discountIcon,
    } = this._data;
    const item = BonusItem.parseFromString(goods);
    if (item) CC_ItemB.of(ui.comp_item).setBonusItem(item);
    ui.txt_name.text = `${item?.material?.name ?? ''}X${formatCount(item?.count ?? 0)}`;
    ui.group_discount.visible = Boolean(discount);
    ui.txt_discount.text = `${discount}折`; // Remaining price in tenths: 8折 is 20 % off.
    if (discountIcon) ui.img_quality.url = itemUrl(`Shop/${discountIcon}` as ItemName);
    ui.txt_limitNum.visible = limit > 0;
    ui.txt_limitNum.text = `${PERIOD_NAMES[period] ?? '限购'}:${shopService().getPurchaseCount(id)}/${limit}`;

    const { state } = this;
    ui.c1.selectedState = state;
    ui.img_red.visible = state === 'free' || state === 'ad';
    // Entries without a colon are marks for free goods and ads, not prices.
    const price = BonusItem.parseFromString(splitList(prices).findLast((entry) => entry.includes(':')));
    if (state === 'price' && price) showIconPrice(ui.img_priceType, ui.txt_price, price);
    if (state === 'restocking') this.onEnterFrame();
  }
  /** Called every second, to update the time until the goods are restocked. */
  onEnterFrame(): void {
    if (this._ui.c1.selectedState !== 'restocking') return;
    const remainingMs = shopService().getGoodsCoolingTime(this._data.id);
    if (remainingMs > 0) this._ui.txt_time.text = formatDuration(remainingMs);
    else this.onRefresh();
  }

  private onBuy(): void {
    const { id, itemsId: goods, needItems: prices, buyLimit: limit } = this._data;
    const { state } = this;
    // Keeps the current `id`, because the cell may show other goods before the player has paid.
    const buy = (count: number): void =>
      shopService().buyShopItem(id, count, (_result, reward) => showAward(reward));
    if (state === 'soldOut') showToast('该商品已售罄');
    else if (state === 'restocking') showToast('商品正在补货中');
    else if (state === 'free') buy(1);
    else if (state === 'ad') PlatformUtils.playOrSkipAd(() => buy(1), /* onFailure */ null, AdTypeEnum.SHOP);
    else {
      const max = limit < 0 ? MAX_PURCHASE : limit - shopService().getPurchaseCount(id);
      serviceOf('BuyGoodsService').buy(goods, prices, buy, max);
    }
  }
}
class M_ShopGoodsComp extends withCntlr(ShopGoodsComp, GoodsCntlr) {}

/** A pack of diamonds. */
class DiamondPackCntlr extends ComponentCntlr<ShopRechargeComp, DiamondProductRow> {
  protected override onInited(): void {
    this._ui.btn_buy.onClick(() => {
      const { multipleProductID, productID } = this._data;
      serviceOf('BillService').pay(this.isDoubled ? multipleProductID : productID);
    });
  }
  /** Whether the next purchase is the first one of this pack, which grants twice the diamonds. */
  private get isDoubled(): boolean {
    // Each pack has a bit, which is set by its first purchase.
    return (shopService().goldShopFlag & ShopData.getDoubledBit(this._data.multipleProductID)) === 0;
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { name, price: priceInYuan } = this._data;
    const showsDouyinPrice = PlatformUtils.isIOSDouyin();
    ui.txt_num.text = name;
    ui.txt_price.text = ui.txt_priceDouyin.text = formatPrice(FEN_PER_YUAN * priceInYuan);
    ui.txt_price.visible = !showsDouyinPrice;
    ui.txt_priceDouyin.visible = ui.img_douyinDia.visible = showsDouyinPrice;
    ui.txt_first.text = `首充送${priceInYuan * DIAMONDS_PER_YUAN}`;
    ui.img_icon.url = ImagePathUtils.getFGuiBg('shop', `price_${priceInYuan}`);
    ui.img_double.visible = ui.group_first.visible = this.isDoubled;
  }
}
class M_ShopRechargeComp extends withCntlr(ShopRechargeComp, DiamondPackCntlr) {}

/** Contains goods or a pack of diamonds. */
class CellCntlr extends ComponentCntlr<ShopCellComp> {
  setSellCfg(sellType: number, row: ShopItemRow | DiamondProductRow): void {
    const { c1, comp_goods, comp_recharge } = this._ui;
    c1.selectedIndex = sellType; // The states are in the order of `SHOP_SELL_TYPE`.
    if ('productID' in row) M_ShopRechargeComp.of(comp_recharge).refresh(row);
    else M_ShopGoodsComp.of(comp_goods).refresh(row);
  }
  onEnterFrame(): void {
    if (this._ui.c1.selectedIndex !== SHOP_SELL_TYPE.PAY)
      M_ShopGoodsComp.of(this._ui.comp_goods).onEnterFrame();
  }
}
export class M_ShopCellComp extends withCntlr(ShopCellComp, CellCntlr) {}
export const goodsComponents = [M_ShopGoodsComp, M_ShopRechargeComp, M_ShopCellComp];
