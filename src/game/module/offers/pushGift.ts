// The dialog with limited-time offers (push gifts). Each offer is identified by its `packageId`.

import { BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import { FeatureId } from '../../../data/features';
import { PayData, PushGiftData } from '../../../data/shopData';
import type { PopupOffer } from '../../../data/storedValues';
import { CC_PanelBg3 } from '../../comp/common/panels';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { createNonVirtualList } from '../../comp/virtualList';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { PushGiftBinder, PushGiftComp, PushGiftMain } from '../../ui/PushGift';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { formatPrice, showPayButton } from '../../utils/price';
import { setOneSecondTimer, splitDuration } from '../../utils/timers';

/** Passed instead of an ID, to refresh the dialog without selecting another offer. */
const KEEP_SELECTION = -1;

/** `_data` is the ID of the offer to select, or `KEEP_SELECTION`. */
class OfferPanelCntlr extends ComponentCntlr<PushGiftComp, number> {
  private _tabs!: CL_ListComp<PopupOffer>;
  private _rewards!: RewardList;

  private get selectedOffer(): PopupOffer | undefined {
    return this._tabs.curData;
  }
  protected override onInited(): void {
    const ui = this._ui;
    CC_PanelBg3.of(ui.comp_panelbg).closeHandler = () => GameModuleMgr.me.closeModule(FeatureId.PushGift);
    this._rewards = createRewardList(ui.list_gift);
    this._tabs = createNonVirtualList<PopupOffer>(ui.list_tab);
    this._tabs.onClick(() => this.showOffer());
    ui.btn_left.onClick(() => this.navigate(-1));
    ui.btn_right.onClick(() => this.navigate(1));
    for (const button of [ui.btn_pay, ui.btn_payDouyin])
      button.onClick(() => {
        const row = this.selectedOffer && PushGiftData.getGiftCfg(this.selectedOffer.packageId);
        if (row) serviceOf('BillService').pay(row.productID);
      });
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    setOneSecondTimer(this, method);
  }
  protected override onRefresh(): void {
    const { gifts: offers } = serviceOf('PushGiftService');
    if (offers.length === 0) {
      GameModuleMgr.me.closeModule(FeatureId.PushGift);
      return;
    }
    const selectedId = this._data === KEEP_SELECTION ? this.selectedOffer?.packageId : this._data;
    this._tabs.refresh(offers);
    const index = offers.findIndex(({ packageId }) => packageId === selectedId);
    // Also calls `showOffer`, like a click on the tab.
    this._tabs.selected(Math.max(0, index));
  }
  private navigate(offset: number): void {
    const index = this._tabs.selectedIndex + offset;
    if (index >= 0 && index < this._tabs.data.length) this._tabs.selected(index);
  }
  private showOffer(): void {
    const ui = this._ui;
    const index = this._tabs.selectedIndex;
    ui.btn_left.visible = index > 0;
    ui.btn_right.visible = index < this._tabs.data.length - 1;
    ui.list_tab.visible = this._tabs.data.length > 1;
    const { selectedOffer } = this;
    const pack = selectedOffer && PushGiftData.getActivityCfg(selectedOffer.packageId);
    if (!selectedOffer || !pack) return;
    const { productID, pushBg, pushArtDes, pushRole } = PushGiftData.getGiftCfg(selectedOffer.packageId)!;
    ui.img_bg.url = ImagePathUtils.getPushGiftImgPath(pushBg);
    ui.img_desc.url = ImagePathUtils.getPushGiftImgPath(pushArtDes);
    ui.img_avatar.url = ImagePathUtils.getPushGiftImgPath(pushRole);
    ui.txt_sale.text = `${pack.discount}%`;
    this._rewards.refresh(BonusWrapper.parseOrEmpty(pack.reward).getAllBonuses());
    ui.btn_pay.text = ui.btn_payDouyin.text = formatPrice(PayData.getCfgById(productID)?.price);
    showPayButton({ money: ui.btn_pay, coins: ui.btn_payDouyin });
    this.onSecond();
  }
  onSecond(): void {
    const remainingMs = (this.selectedOffer?.packageEndTime ?? 0) - DateUtil.getServerTimeInMs();
    if (remainingMs <= 0) return;
    const { days, hours, minutes, seconds } = splitDuration(remainingMs);
    const totalHours = 24 * days + hours;
    const hoursText = totalHours ? `${totalHours}小时` : '';
    const minutesText = minutes ? `${minutes}分` : '';
    this._ui.txt_time.text = `${hoursText}${minutesText}${seconds}秒`;
  }
}
class M_PushGiftComp extends withCntlr(PushGiftComp, OfferPanelCntlr) {}

/** The dialog around the offers. Opened with the ID of the offer to select. */
export class PushGiftCntlr extends PopupCntlr<PushGiftMain, number> {
  constructor() {
    super(PushGiftMain, { binder: PushGiftBinder, logic: [M_PushGiftComp] });
  }
  /** Does nothing, because the screen has no frame with a close button. */
  protected override onBuildComplete(): void {}
  protected override onShow(): void {
    M_PushGiftComp.of(this.ui.comp_gift).refresh(this._data ?? KEEP_SELECTION);
  }
  refreshView(): void {
    M_PushGiftComp.of(this.ui.comp_gift).refresh(KEEP_SELECTION);
  }
}
export const PushGiftModule = screenModule(PushGiftCntlr, [
  ['PushGiftService', 'GIFT_INFO_CHANGE', 'refreshView'],
]);
