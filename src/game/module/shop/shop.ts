import { Currency } from '../../../data/items';
import type { DiamondProductRow, ShopItemRow } from '../../../data/rows';
import { rowsOf } from '../../../data/tables';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { createNonVirtualList, createVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { screenModule } from '../../registry/screenModule';
import { SHOP_SELL_TYPE } from '../../services/shop/shopService';
import { ShopBinder, ShopGoodsComp2, ShopMain } from '../../ui/Shop';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { itemUrl } from '../../utils/itemUrl';
import { PlatformUtils } from '../../utils/platformUtils';
import { setOneSecondTimer } from '../../utils/timers';
import { goodsComponents, type M_ShopCellComp, shopService } from './goods';

const { DAILY, RES, PAY } = SHOP_SELL_TYPE;
const CELLS_PER_ROW = 3;
const ROW_HEIGHT_PX = 230;
const ROW_GAP_PX = 8;

/** A section with the goods of one kind. `_data` is the `SHOP_SELL_TYPE`. */
class SectionCntlr extends ComponentCntlr<ShopGoodsComp2, number> {
  private _goodsList!: CL_ListComp<ShopItemRow | DiamondProductRow, M_ShopCellComp>;
  /** Height of the section without its list. */
  private _frameHeight = 0;

  protected override onInited(): void {
    const { list_goods } = this._ui;
    this._frameHeight = this._ui.height - list_goods.height;
    this._goodsList = createVirtualList(
      list_goods,
      (row: ShopItemRow | DiamondProductRow, cell: M_ShopCellComp) => cell.cntlr.setSellCfg(this._data, row),
    );
  }
  protected override onRefresh(): void {
    const type = this._data;
    // In the table, store types start at 1.
    const goods =
      type === PAY ? rowsOf('sellIngotsSetting') : shopService().getGoodsListByStoreType(type + 1);
    const rowCount = Math.ceil(goods.length / CELLS_PER_ROW);
    const height = Math.max(0, rowCount * (ROW_HEIGHT_PX + ROW_GAP_PX) - ROW_GAP_PX);
    this._ui.img_title.url = itemUrl(`Shop/WenZi-${type}`);
    this._ui.height = height + this._frameHeight;
    this._ui.list_goods.height = height;
    this._goodsList.refresh([...goods]);
  }
  /** Called every second, to update the time until goods are restocked. */
  onEnterFrame(): void {
    for (const cell of this._goodsList.getItemCells()) cell.cntlr.onEnterFrame();
  }
}
class M_ShopGoodsComp2 extends withCntlr(ShopGoodsComp2, SectionCntlr) {}

/** The shop page: daily goods, supplies, and diamonds. */
export class ShopCntlr extends GameCntlr<ShopMain, number | undefined> {
  private _sectionList!: CL_ListComp<number, M_ShopGoodsComp2>;

  constructor() {
    super(ShopMain);
  }
  protected override getLayerType(): string {
    return 'lobby';
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    ShopBinder.bindAll();
    registerComponents(...goodsComponents, M_ShopGoodsComp2);
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.img_bg.url = ImagePathUtils.getFGuiBg('shop', 'banner');
    // The sections differ in height, so the list can't reuse its cells.
    this._sectionList = createNonVirtualList(ui.list_goods, M_ShopGoodsComp2);
  }
  protected override onShow(): void {
    this.refreshView();
    this.scrollToCurrency(this._data);
    setOneSecondTimer(this, 'on');
  }
  protected override onHide(): void {
    setOneSecondTimer(this, 'off');
  }
  refreshView(): void {
    this._sectionList.refresh(PlatformUtils.curCanPay() ? [DAILY, RES, PAY] : [DAILY, RES]);
  }
  onChangePage({ data }: { data: unknown }): void {
    this.scrollToCurrency(data);
  }
  /** Scrolls to the diamonds if `currency` is their ID, otherwise to the daily goods. */
  private scrollToCurrency(currency: unknown): void {
    const section = Number(currency) === Currency.diamonds ? PAY : DAILY;
    const index = this._sectionList.data.indexOf(section); // -1 for diamonds if the platform has no payments.
    if (index >= 0) this._sectionList.scrollTo(index, /* animated */ true);
  }
  onSecond(): void {
    for (const section of this._sectionList.getItemCells()) section.cntlr.onEnterFrame();
  }
}
export const ShopModule = screenModule(ShopCntlr, [
  ['ShopService', 'OPEN_SHOP_PAGE', 'onChangePage'],
  ['ShopService', 'SE_shopGoldBuySucc', 'refreshView'],
  ['ShopService', 'SE_shopBuyDailySucc', 'refreshView'],
  ['ShopService', 'GOODS_INFO_INIT_OK', 'refreshView'],
  ['MoneyService', 'ME_MATERIAL_UPDATE', 'refreshView'],
]);
