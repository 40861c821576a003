import { BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import type { StoredValueType } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { GenProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import type { StoredMail } from '../../../protocol/records/storedMail';
import { UserGenericData } from '../../../protocol/records/userGenericData';
import type { ResultCallback, RewardResultCallback } from '../featureService';

/** Flags of `status`. */
export const MailStatus = { READ: 1, CLAIMED: 2, DELETED: 4 } as const;
/** Limit of the server. Players who have more mails tap again. */
const MAX_MAILS_PER_REQUEST = 30;

/** An in-game mail. */
export class GenUserMailInfo {
  /** ID of the stored value with the mail. */
  genDataId = 0;
  id = 0;
  toUserId = 0;
  fromUserId = 0;
  systemMailId = 0;
  title = '';
  content = '';
  attachment = '';
  params = '';
  status = 0;
  createTime = 0;
  expireTime = 0;
  /** True if the player must watch a rewarded ad to claim the attachment. */
  isAd = false;

  /** Copies the stored fields, which have short names to save space. */
  parseInfo(storedMail: StoredMail): this {
    this.id = storedMail.id;
    this.toUserId = storedMail.tId;
    this.fromUserId = storedMail.fId;
    this.systemMailId = storedMail.sId;
    this.title = storedMail.t;
    this.content = storedMail.c;
    this.attachment = storedMail.a;
    this.params = storedMail.p;
    this.status = storedMail.sts;
    // The server's clock may have been ahead when the mail was sent.
    this.createTime = Math.min(storedMail.ct, DateUtil.getServerTimeInMs());
    this.expireTime = storedMail.et;
    this.isAd = Boolean(storedMail.ad);
    return this;
  }
  get hasRead(): boolean {
    return (this.status & MailStatus.READ) !== 0;
  }
  get hasGotAward(): boolean {
    return (this.status & MailStatus.CLAIMED) !== 0;
  }
  get hasDeleted(): boolean {
    return (this.status & MailStatus.DELETED) !== 0;
  }
  isExpired(now: number): boolean {
    return this.expireTime < now;
  }
}

const userData = UserGenericData.instance;

/** Keeps the player's mails in sync with the stored ones. */
export abstract class GenMailService<
  Mail extends GenUserMailInfo = GenUserMailInfo,
> extends ServiceBaseWithReconnect {
  declare readonly eventTypes: ServiceBaseWithReconnect['eventTypes'] & {
    GME_mailDeleted: { mailInfo: Mail };
    GME_mailUpdated: { mailInfo: Mail };
    GME_mailAdded: { mailInfo: Mail };
  };
  private _mails: Mail[] = [];
  private readonly _mailsById = new Map<number, Mail>();

  protected abstract getGenDataType(): StoredValueType;
  protected buildUserMailInfo(): Mail {
    return new GenUserMailInfo() as Mail;
  }
  get genNetHelper(): typeof GenProtoSendHelper.instance {
    return GenProtoSendHelper.instance;
  }

  protected override initOKEnd(): void {
    for (const id of userData.getDataIds(this.getGenDataType())) {
      const storedMail = userData.getData<StoredMail>(this.getGenDataType(), id);
      if (storedMail) this.addMail(id, storedMail);
    }
    userData.onGenDataChange(this.getGenDataType(), (_type, id) => this.onStoredMailChange(id), this);
  }

  private addMail(genDataId: number, storedMail: StoredMail): Mail {
    const mail = this.buildUserMailInfo();
    mail.parseInfo(storedMail);
    mail.genDataId = genDataId;
    this._mails.push(mail);
    this._mailsById.set(mail.id, mail);
    return mail;
  }

  private onStoredMailChange(genDataId: number): void {
    const storedMail = userData.getData<StoredMail>(this.getGenDataType(), genDataId);
    if (!storedMail) {
      const mailInfo = this._mails.find((mail) => mail.genDataId === genDataId);
      if (!mailInfo) return;
      this._mails = this._mails.filter((mail) => mail !== mailInfo);
      this._mailsById.delete(mailInfo.id);
      this.fire('GME_mailDeleted', { mailInfo });
      return;
    }
    const existingMail = this._mailsById.get(storedMail.id);
    if (existingMail) this.fire('GME_mailUpdated', { mailInfo: existingMail.parseInfo(storedMail) });
    else this.fire('GME_mailAdded', { mailInfo: this.addMail(genDataId, storedMail) });
  }

  getMailMap(): Map<number, Mail> {
    return this._mailsById;
  }
  /**
   * Returns the visible mails: first those with unclaimed rewards, then unread ones, of which those with an attachment come
   * first. Newer mails precede older ones.
   */
  getMailList(): Mail[] {
    const now = DateUtil.getServerTimeInMs();
    const getPriority = (mail: Mail): number =>
      (mail.attachment && !mail.hasGotAward ? 4 : 0) +
      (mail.hasRead ? 0 : 2) +
      (!mail.hasRead && mail.attachment ? 1 : 0);
    return this._mails
      .filter((mail) => !mail.hasDeleted && !mail.isExpired(now))
      .sort((a, b) => getPriority(b) - getPriority(a) || b.createTime - a.createTime || b.id - a.id);
  }

  readMails(ids: number[], callback: ResultCallback = null): void {
    this.genNetHelper.GenReadUserMail(ids.slice(0, MAX_MAILS_PER_REQUEST), ({ result }) => {
      if (result !== 0) reportError(`readMails fail!${result}`);
      callback?.(result);
    });
  }
  gainMailRewards(ids: number[], callback: RewardResultCallback = null): void {
    this.genNetHelper.GenGetMailReward(ids.slice(0, MAX_MAILS_PER_REQUEST), ({ result, bonus }) =>
      this.onReward('gainMailRewards', result, bonus, callback),
    );
  }
  gainAdMailRewards(id: number, callback: RewardResultCallback = null): void {
    this.genNetHelper.GenGetAdMailReward(id, ({ result, bonus }) =>
      this.onReward('gainAdMailRewards', result, bonus, callback),
    );
  }
  deleteMails(ids: number[], callback: ResultCallback = null): void {
    this.genNetHelper.GenDeleteUserMail(ids.slice(0, MAX_MAILS_PER_REQUEST), ({ result }) => {
      if (result !== 0) reportError(`deleteMails fail!${result}`);
      callback?.(result);
    });
  }

  private onReward(request: string, result: number, bonus: string, callback: RewardResultCallback): void {
    if (result === 0) {
      callback?.(result, BonusWrapper.parseFromString(bonus));
      return;
    }
    reportError(`${request} fail!${result}`);
    callback?.(result);
  }
}
