import { PaidCardType } from '../../../data/products';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import { PrivilegeCardBinder, PrivilegeCardMain } from '../../ui/PrivilegeCard';
import { showPayButton } from '../../utils/price';
import { showToast } from '../../utils/toasts';
import { buyCard, formatCardPrice } from './monthCard';

/** Offers the card that speeds up battles. The battle is paused until this dialog closes. */
export class PrivilegeCardCntlr extends PopupCntlr<PrivilegeCardMain> {
  wasBought = false;

  constructor() {
    super(PrivilegeCardMain, { binder: PrivilegeCardBinder });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    for (const button of [ui.btn_buy, ui.btn_buyDouyin]) {
      button.text = formatCardPrice(PaidCardType.privilege);
      button.onClick(() => buyCard(PaidCardType.privilege));
    }
    showPayButton({ money: ui.btn_buy, coins: ui.btn_buyDouyin });
  }
  onBuyCardSucc(): void {
    this.wasBought = true;
    showToast('成功开通特权月卡');
    this.closeMe();
  }
}

export class PrivilegeCardModule extends screenModule(PrivilegeCardCntlr, [
  ['PrivilegeCardService', 'MONTHLY_CARD_BUY_SUCCESS', 'onBuyCardSucc'],
]) {
  /** Resumes the battle, even if the dialog was closed before it became visible. */
  protected override onClose(): void {
    const buySucc = this.cntlr!.wasBought;
    this.cntlr!.wasBought = false;
    serviceOf('BattleEventService').fire('BE_CLOSE_BUY_PRIVILEGE_CARD_MODULE', { buySucc });
  }
}
