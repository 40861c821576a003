// Chat: public channels, private talks, notices, and what was said while the player was away.

import { DateUtil } from '../../../base/dateUtil';
import { getTimer } from '../../../base/getTimer';
import { reportError } from '../../../base/report';
import { ChatChannel, SYSTEM_MESSAGE_TYPE } from '../../../data/social';
import { FloatTipsManager } from '../../../framework/panels/floatTips';
import { ServiceManager } from '../../../framework/services/serviceManager';
import { LocalStorage } from '../../../framework/utils/localStorage';
import { GenProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { ChatInfoItem } from '../../../protocol/records/chatInfoItem';
import { UserInfo } from '../../../protocol/records/userInfo';
import { UserInfoData } from '../../../protocol/records/userInfoData';
import { GenUserDataService } from '../player/genUserDataService';

export interface ChatNotice {
  id: number;
  time: number;
  msg: string;
  /** The values to put into the text, as a JSON list. */
  params: string;
  chatExt: string;
}
type Callback = ((result: number) => void) | null;
type ChatMap = Map<number, ChatInfoItem[]>;

const MAX_LINES = 50;
const SAVE_MS = 500;
const COOLDOWN_MS = 3000;
const EMOJI = /\[#emoji(\d+)\]/;

function partnerUid({ senderInfo, recverInfo }: ChatInfoItem): number {
  const sender = senderInfo?.userUID ?? 0;
  return sender === UserInfo.userUID ? (recverInfo?.userUID ?? 0) : sender;
}

/**
 * Whether a time isn't in the future. Messages that were stored under a clock that was ahead would hide newer ones. The
 * server still has them with their right times.
 */
const isPast = (time: number): boolean => time <= DateUtil.getServerTimeInMs();

export abstract class GenChatService extends ServiceBaseWithReconnect {
  declare readonly fires: ServiceBaseWithReconnect['fires'] & {
    GCE_addChatMsg: { msg: ChatInfoItem };
    // No listeners so far: for notices that the game itself writes.
    GCE_addNotice: { notice: ChatNotice };
  };
  private readonly _public: ChatMap = new Map();
  private readonly _private: ChatMap = new Map();
  private _last: ChatInfoItem | null = null;
  private _lastPublic: ChatInfoItem | null = null;
  private readonly _notices: ChatNotice[] = [];
  private readonly _cooldowns = new Map<number | string, number>();
  private readonly _saving = new Set<boolean>();

  get genNetHelper(): typeof GenProtoSendHelper.instance {
    return GenProtoSendHelper.instance;
  }
  protected onAddChatInfo(_info: ChatInfoItem): void {}
  protected checkEmojiId(id: number): number {
    return id;
  }
  getChatCD(_key: number | string): number {
    return COOLDOWN_MS;
  }
  getLocalCacheChatCount(): number {
    return MAX_LINES;
  }
  getLocalCacheKey(isPrivate: boolean, owner: string | number = UserInfo.ownKey): string {
    return `${isPrivate ? 'genChatPrivateCache_' : 'genChatCache_'}${owner}`;
  }

  protected override initOKEnd(): void {
    this.genNetHelper.on_GenChatPushChat(({ chatInfo }) => this.addChatInfo(chatInfo), this);
    this.genNetHelper.on_GenChatPushNotice(({ noticeData }) => {
      this.addNoticeInfo(noticeData);
      this.addNoticeToSysChat(noticeData);
    }, this);
    this.load(true);
    this.load(false);
  }
  /** Also called after a lost connection, during which others went on talking. */
  protected override onGetAllData(): void {
    for (const channel of [ChatChannel.WORLD, ChatChannel.CROSS, ChatChannel.PUBLIC])
      this.fetchOffline(channel);
    this.fetchOfflinePrivate();
  }

  // Sending

  sendPublicChat(channel: number, text: string, chatType = 0, chatExt = '', callback: Callback = null): void {
    if (this.checkChatForbid()) return;
    this.genNetHelper.GenChatSendPublic(channel, text, chatType, chatExt, ({ result }) => callback?.(result));
  }
  sendPrivateChat(
    friendUID: number,
    text: string,
    chatType = 0,
    chatExt = '',
    callback: Callback = null,
  ): void {
    if (this.checkChatForbid()) return;
    this.genNetHelper.GenChatSendPrivate(friendUID, text, chatType, chatExt, ({ result }) =>
      callback?.(result),
    );
  }
  checkChatForbid(): boolean {
    const user = ServiceManager.instance.getService(GenUserDataService as never) as GenUserDataService | null;
    return Boolean(user?.userInfoData?.getUserAuthInfo().userChatForbidden);
  }

  addChatCd(key: number | string): void {
    const pause = this.getChatCD(key);
    if (pause > 0) this._cooldowns.set(key, getTimer() + pause);
  }
  /** Whether the player may send again in this channel. If not, he is told how long he must wait. */
  checkChatCd(key: number | string): boolean {
    const left = (this._cooldowns.get(key) ?? 0) - getTimer();
    if (left <= 0) return true;
    this.showChatCDTips(left);
    return false;
  }
  showChatCDTips(left: number): void {
    FloatTipsManager.instance.addFloatTips(`${Math.ceil(left / 1000)}秒后可再次发言`);
  }

  // Reading

  getPublicChatInfoFromLocal(): ChatMap {
    return this._public;
  }
  getPrivateChatInfoFromLocal(): ChatMap {
    return this._private;
  }
  getLastChatInfo(): ChatInfoItem | null {
    return this._last;
  }
  getChatData(key: number, map: ChatMap): ChatInfoItem[] {
    let list = map.get(key);
    if (!list) map.set(key, (list = []));
    return list;
  }
  deletePrivateMsg(peer: number): void {
    const last = this._private.get(peer)?.at(-1);
    if (!this._private.delete(peer)) return;
    this.save(true);
    // The server still has the lines, and sends them at the next login.
    const deleted = { ...this.deleted, [peer]: last?.sendTime };
    if (last) LocalStorage.setLocalObject(`genChatDeleted_${UserInfo.ownKey}`, deleted);
  }
  /** For each talk that was deleted: the time of its last deleted line. */
  private get deleted(): Record<string, number> {
    const read = (owner: string | number) =>
      LocalStorage.getLocalObject<Record<string, number>>(`genChatDeleted_${owner}`);
    const stored = Object.entries({ ...read(UserInfo.userUID), ...read(UserInfo.ownKey) });
    return Object.fromEntries(stored.filter(([, time]) => isPast(time) && time >= UserInfo.createTime));
  }
  checkIsEmoji(text: string): number {
    const found = EMOJI.exec(text);
    return found ? this.checkEmojiId(Number(found[1])) : 0;
  }
  getEmojiText(id: number): string {
    return `[#emoji${id}]`;
  }

  // Messages

  protected addChatInfo(msg: ChatInfoItem): void {
    const isPrivate = msg.channel === ChatChannel.PRIVATE;
    this._last = msg;
    if (isPrivate) msg.isRedTip = true;
    else this._lastPublic = msg;
    const list = isPrivate
      ? this.getChatData(partnerUid(msg), this._private)
      : this.getChatData(msg.channel, this._public);
    // What was said while the player was away may be older than what has come since.
    const after = list.findLastIndex(({ sendTime }) => sendTime <= msg.sendTime);
    list.splice(after + 1, 0, msg);
    this.limitChatMsg(list, this.getLocalCacheChatCount());
    this.save(isPrivate);
    this.onAddChatInfo(msg);
    this.fire('GCE_addChatMsg', { msg });
  }
  limitChatMsg(list: ChatInfoItem[], limit: number): void {
    if (list.length > limit) list.splice(0, list.length - limit);
  }

  /** Whether a message from the server is new. A full list drops its oldest lines, and those don't come back. */
  private isNews({ sendTime }: ChatInfoItem, known: readonly ChatInfoItem[]): boolean {
    const isFull = known.length >= this.getLocalCacheChatCount() - 1;
    return !known.some((each) => each.sendTime === sendTime) && !(isFull && sendTime < known[0].sendTime);
  }
  private fetchOffline(channel: number): void {
    this.genNetHelper.GenChatGetPublicOfflineMsg(channel, ({ result, msgList }) => {
      if (result !== 0) {
        reportError(`get offline msg fail!channel:${channel},res:${result}`);
        return;
      }
      const known = this.getChatData(channel, this._public);
      for (const msg of msgList) {
        if (msg.channel === channel && this.isNews(msg, known)) this.addChatInfo(msg);
      }
    });
  }
  private fetchOfflinePrivate(): void {
    this.genNetHelper.GenChatGetPrivateOfflineMsg(({ result, msgList }) => {
      if (result !== 0) {
        reportError(`get offline private msg fail!res:${result}`);
        return;
      }
      const { deleted } = this;
      for (const msg of msgList) {
        const peer = partnerUid(msg);
        if (msg.sendTime > (deleted[peer] ?? 0) && this.isNews(msg, this._private.get(peer) ?? []))
          this.addChatInfo(msg);
      }
    });
  }

  // The device's own copy

  private load(isPrivate: boolean): void {
    const map = isPrivate ? this._private : this._public;
    const read = (key: string) => LocalStorage.getLocalObject<Record<string, unknown[]>>(key);
    const own = read(this.getLocalCacheKey(isPrivate));
    // Earlier versions stored the talks under the player's number alone. Lines that are older than the player belong to
    // another one who had that number before.
    const stored = own ?? read(this.getLocalCacheKey(isPrivate, UserInfo.userUID));
    const since = own ? 0 : UserInfo.createTime;
    for (const [key, list] of Object.entries(stored ?? {})) {
      if (!Array.isArray(list)) return;
      const items = list
        .slice(1 - this.getLocalCacheChatCount())
        .flatMap((copy) => this.parseFromLocalCache(copy) ?? [])
        .filter(({ sendTime }) => isPast(sendTime) && sendTime >= since);
      map.set(Number(key), items);
      const last = items.at(-1);
      if (!last) continue;
      if (last.sendTime > (this._last?.sendTime ?? 0)) this._last = last;
      if (!isPrivate && last.sendTime > (this._lastPublic?.sendTime ?? 0)) this._lastPublic = last;
    }
  }
  parseFromLocalCache(copy: any): ChatInfoItem | null {
    if (typeof copy?.msg !== 'string') return null;
    const user = (plain: any) => (plain ? UserInfoData.fromObject(plain) : null);
    return ChatInfoItem.fromChatInfo({
      ...copy,
      senderInfo: user(copy.senderInfo),
      recverInfo: user(copy.recverInfo),
      isRedTip: false,
    });
  }
  private save(isPrivate: boolean): void {
    if (this._saving.has(isPrivate)) return;
    this._saving.add(isPrivate);
    setTimeout(() => {
      this._saving.delete(isPrivate);
      const map = isPrivate ? this._private : this._public;
      LocalStorage.setLocalObject(this.getLocalCacheKey(isPrivate), Object.fromEntries(map));
    }, SAVE_MS);
  }

  // Notices

  addNoticeInfo(notice: ChatNotice): void {
    this._notices.push(notice);
    this.fire('GCE_addNotice', { notice });
  }
  addNoticeToSysChat({ msg, time }: ChatNotice): void {
    if (!msg) return;
    this.addChatInfo(
      ChatInfoItem.fromChatInfo({
        channel: ChatChannel.SYSTEM,
        msgType: SYSTEM_MESSAGE_TYPE,
        msg,
        sendTime: time,
      }),
    );
  }

  // Unused so far: for teams that talk, and for lines and notices that the game itself writes.
  sendTeamChat(teamId: string, text: string, chatType = 0, chatExt = '', callback: Callback = null): void {
    if (this.checkChatForbid()) return;
    this.genNetHelper.GenChatSendTeam(teamId, text, chatType, chatExt, ({ result }) => callback?.(result));
  }
  getLastPublicChatInfo(): ChatInfoItem | null {
    return this._lastPublic;
  }
  deletePublicMsg(channel: number): void {
    if (this._public.delete(channel)) this.save(false);
  }
  addLocalPrivateChat(info: ChatInfoItem): void {
    if (info.channel === ChatChannel.PRIVATE) this.addChatInfo(info);
  }
  addLocalPublicChat(info: ChatInfoItem): void {
    if (info.channel !== ChatChannel.PRIVATE) this.addChatInfo(info);
  }
  getCurNoticeData(): ChatNotice | null {
    return this._notices[0] ?? null;
  }
  rollToNextNotices(): void {
    this._notices.shift();
  }
  /** Adds a notice of the game itself. With a `mark` it comes only once on this device. */
  addLocalNoticeInfo(id: number, params: unknown[] | null, msg: string, chatExt = '', mark?: string): void {
    if (mark) {
      const key = `chatNoticeTipsMarkList_${UserInfo.ownKey}`;
      const marks = LocalStorage.getLocalObject<Record<string, boolean>>(key) ?? {};
      if (marks[mark]) return;
      LocalStorage.setLocalObject(key, { ...marks, [mark]: true });
    }
    const time = DateUtil.getServerTimeInMs();
    this.addNoticeInfo({ id, time, msg, params: params ? JSON.stringify(params) : '', chatExt });
  }
}
