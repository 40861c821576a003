import type { BonusItem } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { type RewardResultCallback, showAward } from '../../services/featureService';
import { MailStatus } from '../../services/social/genMailService';
import type { UserMailInfo } from '../../services/social/mailService';
import { MailBinder } from '../../ui/Mail';
import { MailDetailBinder, MailDetailMain } from '../../ui/MailDetail';
import type { CL_ListComp } from '../../utils/clListComp';
import { AdTypeEnum, PlatformUtils } from '../../utils/platformUtils';
import { unescapeLineBreaks } from '../../utils/tableText';
import { showToast } from '../../utils/toasts';
import { hasItems, hasUnclaimedItems, MailRewardItemView, mailService } from './mailCells';

/** The dialog with one mail. */
export class MailDetailCntlr extends PopupCntlr<MailDetailMain, UserMailInfo> {
  private _rewardList!: CL_ListComp<BonusItem>;

  constructor() {
    super(MailDetailMain, { binder: MailDetailBinder });
  }
  protected override onBindGCompents(): void {
    MailBinder.bindAll();
    super.onBindGCompents();
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    this._rewardList = createVirtualList(ui.gp_reward_list, (item: BonusItem, cell) =>
      MailRewardItemView.of(cell).showBonus(item, this._data.hasGotAward),
    );
    ui.btn_close.onClick(this.closeMe, this);
    // Deletes the mail, because the button only appears when there is nothing left to claim.
    ui.btn_ok.onClick(this.onDelete, this);
    ui.btn_gain.onClick(() =>
      mailService().gainMailRewards([this._data.id], this.createClaimCallback(this._data)),
    );
    ui.btn_gain_ad.onClick(() => {
      const mail = this._data;
      PlatformUtils.playOrSkipAd(
        () => mailService().gainAdMailRewards(mail.id, this.createClaimCallback(mail)),
        /* onFailure */ null,
        AdTypeEnum.SHOP, // The platform has no ad type for mails.
      );
    });
  }
  protected override onShow(): void {
    this.ui.ctrl.selectedState = hasItems(this._data) ? 'rewards' : 'text';
    if (!this._data.hasRead) mailService().readMails([this._data.id]);
    this.refreshView();
  }
  refreshView(): void {
    const { ui, _data: mail } = this;
    if (mail.isExpired(DateUtil.getServerTimeInMs())) {
      showToast('很遗憾，邮件已失效!');
      this.closeMe();
      return;
    }
    this._rewardList.refresh(mail.rewardList.getAllBonuses());
    ui.lbl_title.text = mail.title;
    ui.scroll_msg.lbl_msg.text = unescapeLineBreaks(mail.getFormatContent());
    this.fitHeight(ui.scroll_msg);
    ui.btn_gain.visible = hasUnclaimedItems(mail) && !mail.isAd;
    ui.btn_gain_ad.visible = hasUnclaimedItems(mail) && mail.isAd;
    ui.btn_ok.visible = !hasUnclaimedItems(mail);
  }
  /** Creates a callback that marks the mail as claimed, even if the dialog shows another one by then. */
  private createClaimCallback(mail: UserMailInfo): RewardResultCallback {
    return (result, reward) => {
      if (result !== 0) return;
      mail.status |= MailStatus.READ | MailStatus.CLAIMED;
      if (this.isShow) this.refreshView();
      if (reward) showAward(reward);
    };
  }
  private onDelete(): void {
    const { id } = this._data;
    this.closeMe();
    mailService().deleteMails([id]);
  }
}
export const MailDetailModule = screenModule(MailDetailCntlr, [
  ['MailService', 'GME_mailAdded', 'refreshView'],
  ['MailService', 'GME_mailUpdated', 'refreshView'],
  // Also fired when a mail expires, which closes the dialog.
  ['MailService', 'GME_mailDeleted', 'refreshView'],
]);
