import { DateUtil } from '../../../base/dateUtil';
import type { AppEvent } from '../../../base/events';
import { FeatureId } from '../../../data/features';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { bindBadge } from '../../badges/badgeTree';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { showAward } from '../../services/featureService';
import type { UserMailInfo } from '../../services/social/mailService';
import { MailBinder, MailMain } from '../../ui/Mail';
import { isClickInside } from '../../utils/clickTarget';
import type { CL_ListComp } from '../../utils/clListComp';
import { showToast } from '../../utils/toasts';
import { hasItems, hasUnclaimedItems, MailItemView, mailService } from './mailCells';

const idsOf = (list: UserMailInfo[]): number[] => list.map(({ id }) => id);

/** The dialog with all mails. */
export class MailCntlr extends PopupCntlr<MailMain> {
  private _mailList!: CL_ListComp<UserMailInfo, MailItemView>;

  constructor() {
    super(MailMain, { binder: MailBinder });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._mailList = createVirtualList(ui.gp_list, MailItemView);
    this._mailList.onClick((mail, cell, _index, event) => {
      if (isClickInside(event, cell.btn_get) || isClickInside(event, cell.sp_item)) return;
      if (mail.isExpired(DateUtil.getServerTimeInMs())) showToast('很遗憾，邮件已失效!');
      else this.openModule(FeatureId.MailDetail, mail);
    });
    bindBadge(ui.btn_gain_all.comp_redPoint, 'MAIL_BTN');
    ui.btn_delete_all.onClick(this.onDeleteAll, this);
    ui.btn_gain_all.onClick(this.onGainAll, this);
  }
  protected override onShow(): void {
    this.refreshView();
  }
  refreshView(): void {
    const mails = mailService().getMailList();
    this._mailList.refresh(mails);
    this.ui.gp_empty.visible = mails.length === 0;
    this.refreshButtons();
  }
  /**
   * Called when a mail is deleted, also by the service after it has expired. Expired mails stay in the list until it
   * changes for another reason, so that rows don't move under the pointer.
   */
  onDeleted({ data }: AppEvent<{ mailInfo: UserMailInfo }>): void {
    if (data.mailInfo.isExpired(DateUtil.getServerTimeInMs())) this.refreshButtons();
    else this.refreshView();
  }
  private refreshButtons(): void {
    this.ui.btn_gain_all.grayed = this.claimableMails.length === 0;
    this.ui.btn_delete_all.grayed = this.deletableMails.length === 0;
  }

  /** Read mails. Those with items also have to be claimed. */
  private get deletableMails(): UserMailInfo[] {
    return mailService()
      .getMailList()
      .filter((mail) => (hasItems(mail) ? mail.hasGotAward : mail.hasRead));
  }
  private onDeleteAll(): void {
    const { deletableMails } = this;
    if (deletableMails.length === 0) showToast('没有可以删除的已读邮件');
    else
      SystemPanels.showConfirmPanel('是否删除当前所有的已读邮件', () =>
        mailService().deleteMails(idsOf(deletableMails), (result) => {
          if (result === 0 && this.isShow) this.refreshView();
        }),
      );
  }
  /** Mails to claim together. Those that require an ad are claimed one by one. */
  private get claimableMails(): UserMailInfo[] {
    return mailService()
      .getMailList()
      .filter((mail) => hasUnclaimedItems(mail) && !mail.isAd);
  }
  private onGainAll(): void {
    const { claimableMails } = this;
    if (claimableMails.length === 0) showToast('当前没有可收取的邮件');
    else
      mailService().gainMailRewards(idsOf(claimableMails), (result, reward) => {
        if (result === 0 && reward) showAward(reward);
      });
  }
}
export const MailModule = screenModule(MailCntlr, [
  ['MailService', 'GME_mailAdded', 'refreshView'],
  ['MailService', 'GME_mailUpdated', 'refreshView'],
  ['MailService', 'GME_mailDeleted', 'onDeleted'],
]);
