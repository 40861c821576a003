import { BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import type { StoredValueType } from '../../../base/ids';
import { FeatureId } from '../../../data/features';
import { Mails } from '../../../data/storedValues';
import { NoticeInfoUtil } from '../../../protocol/records/noticeInfo';
import { onTimePassed } from '../../utils/timers';
import { GenMailService, GenUserMailInfo } from './genMailService';

export class UserMailInfo extends GenUserMailInfo {
  /** Not cached, because the server adds further rewards to an unclaimed mail. */
  get rewardList(): BonusWrapper {
    return BonusWrapper.parseOrEmpty(this.attachment);
  }
  /** Returns the text with its placeholders filled in. */
  getFormatContent(): string {
    return this.params && this.content.includes('{')
      ? NoticeInfoUtil.formatString(this.content, JSON.parse(this.params))
      : this.content;
  }
}

/** The player's mails. */
export class MailService extends GenMailService<UserMailInfo> {
  override getModuleId(): FeatureId {
    return FeatureId.Mail;
  }
  protected override getGenDataType(): StoredValueType {
    return Mails.type;
  }
  protected override buildUserMailInfo(): UserMailInfo {
    return new UserMailInfo();
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    // Reports expired mails as deleted, because the server deletes them later.
    const getAllMails = (): UserMailInfo[] => [...this.getMailMap().values()];
    onTimePassed(
      () => getAllMails().map(({ expireTime }) => expireTime),
      () => {
        const now = DateUtil.getServerTimeInMs();
        for (const mailInfo of getAllMails())
          if (mailInfo.isExpired(now)) this.fire('GME_mailDeleted', { mailInfo });
      },
    );
  }
  /** Returns the mails in another order than the base class: unread ones first, then those with unclaimed rewards. */
  override getMailList(): UserMailInfo[] {
    const getSortKey = (mail: UserMailInfo): number =>
      Number(mail.hasRead) * 4 + Number(mail.hasGotAward) * 2 + Number(!mail.attachment);
    return super.getMailList().sort((a, b) => getSortKey(a) - getSortKey(b) || a.id - b.id);
  }
}
