import type { AppEvent } from '../../../base/events';
import { GemGobletData, PayData } from '../../../data/shopData';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { GemGobletBinder, GemGobletMain } from '../../ui/GemGoblet';
import { formatPrice, showPayButton } from '../../utils/price';
import { showPlainToast } from '../../utils/toasts';

const gemGobletService = () => serviceOf('GemGobletService');

/** The piggy bank collects diamonds as the player wins levels. Once it is full, it can be bought. */
export class GemGobletCntlr extends PopupCntlr<GemGobletMain> {
  constructor() {
    super(GemGobletMain, { binder: GemGobletBinder });
  }
  private get billId(): number {
    return GemGobletData.basicCfg.shopProductID;
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.btn_close.onClick(() => this.closeMe());
    const pay = (): void => {
      if (gemGobletService().isFull) serviceOf('BillService').pay(this.billId);
      else showPlainToast('挑战关卡可累计更多钻石,钻石满后才可购买');
    };
    ui.btn_pay.onClick(pay);
    ui.btn_payDouyin.onClick(pay);
  }
  protected override onShow(): void {
    const { ui } = this;
    const { limitNum } = GemGobletData.basicCfg;
    ui.btn_pay.title = ui.btn_payDouyin.title = formatPrice(PayData.getCfgById(this.billId)?.price);
    ui.btn_pay.grayed = ui.btn_payDouyin.grayed = !gemGobletService().isFull;
    showPayButton({ money: ui.btn_pay, coins: ui.btn_payDouyin });
    ui.bar_progress.max = limitNum;
    ui.bar_progress.value = gemGobletService().storageNum;
    ui.txt_num.text = String(limitNum);
  }
  onPaySucc({ data }: AppEvent<{ billId: number }>): void {
    if (Number(data.billId) === this.billId) this.closeMe();
  }
}
export const GemGobletModule = screenModule(GemGobletCntlr, [
  ['BillService', 'BE_USER_PAY_SUCCESS', 'onPaySucc'],
]);
