import type { BonusItem } from '../../../base/bonus';
import { ClickOutPanelCloseDecorator } from '../../../framework/panels/panelDecorators';
import { CC_CalcInput } from '../../comp/common/amounts';
import { CC_ItemB } from '../../comp/common/items';
import { CC_PanelBg3 } from '../../comp/common/panels';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import type { BuyGoodsInfo } from '../../services/shop/buyGoodsService';
import { BuyGoodsBinder, BuyGoodsComp, BuyGoodsMain } from '../../ui/BuyGoods';
import { NO_BADGE, setButtonAvailable } from '../../utils/buttonState';
import { MatNotEnoughUtil, PriceColors, showPrice } from '../../utils/costs';
import { getSmallIcon } from '../../utils/materials';

/** Selects the quantity, and shows the total price. */
class BuyGoodsCompCntlr extends ComponentCntlr<BuyGoodsComp, BuyGoodsInfo> {
  closeHandler: (() => void) | null = null;

  protected override onInited(): void {
    const { comp_bg, comp_input, btn_buy } = this._ui;
    CC_PanelBg3.of(comp_bg).closeHandler = () => this.cancel();
    CC_CalcInput.of(comp_input).setChangeCallBack((count: number) => this.showTotal(count));
    btn_buy.onClick(this.onBuy, this);
  }
  cancel(): void {
    this._data?.cancelCb?.(/* count */ 0);
    this.closeHandler?.();
  }
  protected override onRefresh(): void {
    const { goods, cost, min, max } = this._data;
    const ui = this._ui;
    ui.txt_name.text = goods.material?.name ?? '';
    ui.c1.selectedState = max > 1 ? 'many' : 'one';
    CC_ItemB.of(ui.comp_item).setBonusItem(goods);
    ui.img_price.url = getSmallIcon(cost);
    const input = CC_CalcInput.of(ui.comp_input);
    input.minValue = min;
    input.maxValue = Math.max(min, max);
    input.value = min;
  }
  showTotal(count = CC_CalcInput.of(this._ui.comp_input).value): void {
    if (!this._data) return;
    const total = this.totalOf(count);
    showPrice(this._ui.txt_num, total, PriceColors.onLight);
    setButtonAvailable(this._ui.btn_buy, MatNotEnoughUtil.checkMatEnough(total), NO_BADGE);
  }
  private totalOf(count: number): BonusItem {
    const total = this._data.cost.clone();
    total.count *= count;
    return total;
  }
  private onBuy(): void {
    const { affirmCb } = this._data;
    const count = CC_CalcInput.of(this._ui.comp_input).value;
    // Also opens a dialog that shows how to get what is missing.
    const isTooExpensive = MatNotEnoughUtil.tryShowMatWayNotEnough(this.totalOf(count));
    this.closeHandler?.();
    // If the player can't pay, neither callback is called, because nothing was bought or cancelled.
    if (!isTooExpensive) affirmCb?.(count);
  }
}
class M_BuyGoodsComp extends withCntlr(BuyGoodsComp, BuyGoodsCompCntlr) {}

/** The dialog that asks for the quantity of a purchase, and shows the total price. */
export class BuyGoodsCntlr extends GameCntlr<BuyGoodsMain, BuyGoodsInfo> {
  constructor() {
    super(BuyGoodsMain);
  }
  protected override onAddDecorators(): void {
    this.addDecorator(new ClickOutPanelCloseDecorator(() => this._data?.cancelCb?.(/* count */ 0)));
  }
  protected override onBindGCompents(): void {
    BuyGoodsBinder.bindAll();
    registerComponents(M_BuyGoodsComp);
  }
  protected override onBuildComplete(): void {
    M_BuyGoodsComp.of(this.ui.comp_buy).closeHandler = () => this.closeMe();
  }
  protected override onShow(): void {
    M_BuyGoodsComp.of(this.ui.comp_buy).refresh(this._data);
  }
  refreshPrice(): void {
    M_BuyGoodsComp.of(this.ui.comp_buy).showTotal();
  }
}
export const BuyGoodsModule = screenModule(BuyGoodsCntlr, [
  ['MoneyService', 'ME_MATERIAL_UPDATE', 'refreshPrice'],
]);
