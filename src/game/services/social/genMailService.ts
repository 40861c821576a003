import { BonusWrapper } from '../../../base/bonus';
import { DateUtil } from '../../../base/dateUtil';
import type { StoredCellType } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { GenProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import type { MailCell } from '../../../protocol/records/mailCell';
import { UserGenericData } from '../../../protocol/records/userGenericData';

/** Flags of `status`. */
export const MailStatus = { READ: 1, CLAIMED: 2, DELETED: 4 } as const;
const MAX_MAILS_PER_REQUEST = 30;

/** An in-game mail. */
export class GenUserMailInfo {
  /** ID of the cell that stores the mail. */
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
  parseInfo(cell: MailCell): this {
    this.id = cell.id;
    this.toUserId = cell.tId;
    this.fromUserId = cell.fId;
    this.systemMailId = cell.sId;
    this.title = cell.t;
    this.content = cell.c;
    this.attachment = cell.a;
    this.params = cell.p;
    this.status = cell.sts;
    // The server's clock may have been ahead when the mail was sent.
    this.createTime = Math.min(cell.ct, DateUtil.getServerTimeInMs());
    this.expireTime = cell.et;
    this.isAd = Boolean(cell.ad);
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

type Callback = ((result: number) => void) | null;
export type RewardCallback = ((result: number, reward?: BonusWrapper | null) => void) | null;
const userData = UserGenericData.instance;

/** Keeps the player's mails in sync with the cells that store them. */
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

  protected abstract getGenDataType(): StoredCellType;
  protected buildUserMailInfo(_cell: MailCell): Mail {
    return new GenUserMailInfo() as Mail;
  }
  get genNetHelper(): typeof GenProtoSendHelper.instance {
    return GenProtoSendHelper.instance;
  }

  protected override initOKEnd(): void {
    for (const id of userData.getDataIds(this.getGenDataType())) {
      const cell = userData.getData<MailCell>(this.getGenDataType(), id);
      if (cell) this.addMail(id, cell);
    }
    userData.onGenDataChange(this.getGenDataType(), (_type, id) => this.onCellChange(id), this);
  }

  private addMail(genDataId: number, cell: MailCell): Mail {
    const mail = this.buildUserMailInfo(cell);
    mail.parseInfo(cell);
    mail.genDataId = genDataId;
    this._mails.push(mail);
    this._mailsById.set(mail.id, mail);
    return mail;
  }

  private onCellChange(id: number): void {
    const cell = userData.getData<MailCell>(this.getGenDataType(), id);
    if (!cell) {
      const mailInfo = this._mails.find((mail) => mail.genDataId === id);
      if (!mailInfo) return;
      this._mails = this._mails.filter((mail) => mail !== mailInfo);
      this._mailsById.delete(mailInfo.id);
      this.fire('GME_mailDeleted', { mailInfo });
      return;
    }
    const existingMail = this._mailsById.get(cell.id);
    if (existingMail) this.fire('GME_mailUpdated', { mailInfo: existingMail.parseInfo(cell) });
    else this.fire('GME_mailAdded', { mailInfo: this.addMail(id, cell) });
  }

  getMailMap(): Map<number, Mail> {
    return this._mailsById;
  }
  /** Returns the visible mails: first those with unclaimed rewards, then unread ones. Newer mails precede older ones. */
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

  readMails(ids: number[], callback: Callback = null): void {
    this.genNetHelper.GenReadUserMail(ids.slice(0, MAX_MAILS_PER_REQUEST), ({ result }) => {
      if (result !== 0) reportError(`readMails fail!${result}`);
      callback?.(result);
    });
  }
  gainMailRewards(ids: number[], callback: RewardCallback = null): void {
    this.genNetHelper.GenGetMailReward(ids.slice(0, MAX_MAILS_PER_REQUEST), ({ result, bonus }) =>
      this.onReward('gainMailRewards', result, bonus, callback),
    );
  }
  gainAdMailRewards(id: number, callback: RewardCallback = null): void {
    this.genNetHelper.GenGetAdMailReward(id, ({ result, bonus }) =>
      this.onReward('gainAdMailRewards', result, bonus, callback),
    );
  }
  deleteMails(ids: number[], callback: Callback = null): void {
    this.genNetHelper.GenDeleteUserMail(ids.slice(0, MAX_MAILS_PER_REQUEST), ({ result }) => {
      if (result !== 0) reportError(`deleteMails fail!${result}`);
      callback?.(result);
    });
  }

  private onReward(request: string, result: number, bonus: string, callback: RewardCallback): void {
    if (result === 0) {
      callback?.(result, BonusWrapper.parseFromString(bonus));
      return;
    }
    reportError(`${request} fail!${result}`);
    callback?.(result);
  }
}
