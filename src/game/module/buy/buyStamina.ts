import { BonusItem } from '../../../base/bonus';
import { DateUtil, MINUTE_MS } from '../../../base/dateUtil';
import { Item } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import { StaminaPayment } from '../../services/player/buyStaminaService';
import { BuyStaminaBinder, BuyStaminaComp, BuyStaminaMain } from '../../ui/BuyStamina';
import { showIconPrice } from '../../utils/costs';
import { formatCount } from '../../utils/counts';
import { itemUrl } from '../../utils/itemUrl';
import { AdTypeEnum, PlatformUtils } from '../../utils/platformUtils';
import { setOneSecondTimer } from '../../utils/timers';

const buyStaminaService = () => serviceOf('BuyStaminaService');

/** Offers stamina for an ad, or for a price. */
class OptionCntlr extends ComponentCntlr<BuyStaminaComp, StaminaPayment> {
  protected override onInited(): void {
    this._ui.onClick(this.onClick, this);
  }
  protected override onRefresh(): void {
    const payment = this._data;
    const ui = this._ui;
    const reward = BonusItem.parseFromString(buyStaminaService().getBuyReward(payment));
    ui.img_icon.url = itemUrl(`BuyStamina/TiLi-icon${payment}`);
    ui.txt_name.text = `${reward?.material?.name ?? ''}X${formatCount(reward?.count ?? 0)}`;
    const price = BonusItem.parseFromString(buyStaminaService().getPriceBuyCost());
    if (payment === StaminaPayment.price && price) showIconPrice(ui.img_priceType, ui.txt_price, price);
    const purchaseLimit = buyStaminaService().getMaxBuyCount(payment);
    const remainingPurchases = Math.max(0, purchaseLimit - buyStaminaService().getEnergBuyCount(payment));
    ui.txt_limit.text = `剩余${remainingPurchases}次`;
    if (remainingPurchases === 0) ui.c1.selectedState = 'usedUp';
    else ui.c1.selectedState = payment === StaminaPayment.ad ? 'ad' : 'price';
  }
  private onClick(): void {
    if (this._ui.c1.selectedState === 'usedUp') return;
    if (this._data === StaminaPayment.ad)
      PlatformUtils.playOrSkipAd(() => this.request(), /* onFailure */ null, AdTypeEnum.STAMINA_BUY);
    else
      serviceOf('BuyGoodsService').buy(
        buyStaminaService().getBuyReward(StaminaPayment.price),
        buyStaminaService().getPriceBuyCost(),
        () => this.request(),
        1, // Maximum quantity.
      );
  }
  private request(): void {
    buyStaminaService().reqEnergyBuyReward(this._data, (reward) => {
      if (this._ui) this.onRefresh();
      if (reward) showAward(reward);
    });
  }
}
class M_BuyStaminaComp extends withCntlr(BuyStaminaComp, OptionCntlr) {}

/** The dialog that sells stamina for an ad or a price, and shows when the next point recovers. */
export class BuyStaminaCntlr extends PopupCntlr<BuyStaminaMain> {
  private _isRequestPending = false;

  constructor() {
    super(BuyStaminaMain, { binder: BuyStaminaBinder, logic: [M_BuyStaminaComp] });
  }
  protected override onShow(): void {
    this.refreshView();
    this.onSecond();
    setOneSecondTimer(this, 'on');
  }
  protected override onHide(): void {
    setOneSecondTimer(this, 'off');
  }
  refreshView(): void {
    M_BuyStaminaComp.of(this.ui.comp_ad).refresh(StaminaPayment.ad);
    M_BuyStaminaComp.of(this.ui.comp_price).refresh(StaminaPayment.price);
  }
  /** Called when the server has added the recovered stamina. */
  onEnergyRecover(): void {
    this._isRequestPending = false;
  }
  onSecond(): void {
    const service = buyStaminaService();
    const stamina = this.serviceMgr.getMaterialCount(MaterialType.ITEM, Item.stamina);
    const remainingMs = service.nextRecoverTime - DateUtil.getServerTimeInMs();
    if (stamina >= service.physicalMaxValue) this.ui.txt_time.text = '已达上限';
    else if (remainingMs > 0) {
      // A point recovers within minutes, so hours aren't needed.
      const minutes = Math.floor(remainingMs / MINUTE_MS);
      const seconds = Math.floor(remainingMs / 1000) % 60;
      this.ui.txt_time.text = minutes > 0 ? `体力恢复：${minutes}分${seconds}秒` : `体力恢复：${seconds}秒`;
    } else if (!this._isRequestPending) {
      this._isRequestPending = true;
      service.energyCheckAndRecover();
    }
  }
}
export const BuyStaminaModule = screenModule(BuyStaminaCntlr, [
  ['BuyStaminaService', 'ON_ENERGY_RECOVER', 'onEnergyRecover'],
  // Ads are available again on a new day.
  ['UserDataService', 'UDE_pushUserGenDataChanged', 'refreshView'],
]);
