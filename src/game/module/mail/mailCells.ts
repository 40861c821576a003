// Cells of mails, and of the rewards in them.

import type { BonusItem } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import { fguiBinderReplace } from '../../../projectCore/ui/bindClass';
import { CC_ItemB } from '../../comp/common/items';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { serviceOf } from '../../registry/serviceMgr';
import { showAward } from '../../services/featureService';
import type { UserMailInfo } from '../../services/social/mailService';
import { MailBinder, MailItem, MailRewardItem } from '../../ui/Mail';
import { setOneSecondTimer, splitDuration } from '../../utils/timers';

export const mailService = () => serviceOf('MailService');
export const hasItems = (mail: UserMailInfo): boolean => mail.rewardList.itemCount > 0;
export const hasUnclaimedItems = (mail: UserMailInfo): boolean => hasItems(mail) && !mail.hasGotAward;

/** Formats a duration in its largest unit. */
function formatRemainingTime(ms: number): string {
  const { days, hours, minutes } = splitDuration(ms);
  if (days) return `${days}天`;
  return hours ? `${hours}小时` : `${minutes}分钟`;
}

/** Row with one mail. */
class MailItemCntlr extends ComponentCntlr<MailItem, UserMailInfo> {
  protected override onInited(): void {
    this._ui.btn_get.onClick(this.onClaim, this);
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    setOneSecondTimer(this, method);
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const mail = this._data;
    const [firstReward] = mail.rewardList.getAllBonuses();
    ui.lbl_title.text = `【${mail.title}】`;
    ui.lbl_send_time.text = DateUtil.format('yyyy-M-d', mail.createTime);
    ui.img_is_read.visible = mail.hasRead;
    ui.img_un_read.visible = !mail.hasRead;
    ui.img_ad.visible = mail.isAd && !mail.hasGotAward;
    ui.img_red.visible = false; // `btn_get` has its own badge.
    ui.sp_item.visible = hasItems(mail);
    if (firstReward) CC_ItemB.of(ui.sp_item).setBonusItem(firstReward);
    this.onSecond();
  }
  onSecond(): void {
    if (!this._data) return;
    const { lbl_rest_time, btn_get } = this._ui;
    const remainingMs = this._data.expireTime - DateUtil.getServerTimeInMs();
    lbl_rest_time.text = remainingMs < 0 ? '已失效' : `剩余时间：${formatRemainingTime(remainingMs)}`;
    const canClaim = remainingMs >= 0 && hasUnclaimedItems(this._data);
    btn_get.visible = canClaim;
    btn_get.comp_redPoint.visible = canClaim;
  }
  private onClaim(): void {
    if (hasUnclaimedItems(this._data))
      mailService().gainMailRewards([this._data.id], (result, reward) => {
        if (result === 0 && reward) showAward(reward);
      });
  }
}
export class MailItemView extends withCntlr(MailItem, MailItemCntlr) {}

/** A reward in a mail. */
class MailRewardCntlr extends ComponentCntlr<MailRewardItem> {
  showBonus(item: BonusItem, isClaimed: boolean): void {
    this._ui.gp_is_get.visible = isClaimed;
    CC_ItemB.of(this._ui.sp_item).setBonusItem(item);
  }
}
export class MailRewardItemView extends withCntlr(MailRewardItem, MailRewardCntlr) {}

// Makes the binder create these classes. Two screens share the package, and can be open at the same time.
fguiBinderReplace(MailBinder)(MailItemView);
fguiBinderReplace(MailBinder)(MailRewardItemView);
