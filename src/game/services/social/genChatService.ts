// Chat with public channels, private conversations and notices. Loads offline messages after each login.

import { DateUtil, MINUTE_MS } from '../../../base/dateUtil';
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
import type { ResultCallback } from '../featureService';
import { GenUserDataService } from '../player/genUserDataService';

export interface ChatNotice {
  id: number;
  time: number;
  msg: string;
  /** Values for the placeholders of the text, as a JSON array. */
  params: string;
  chatExt: string;
}
/** Messages are stored as plain objects. */
type StoredMessage = Partial<Omit<ChatInfoItem, 'senderInfo' | 'recverInfo'>> & {
  senderInfo?: Partial<UserInfoData> | null;
  recverInfo?: Partial<UserInfoData> | null;
};
/** Messages by channel, or by the user ID of the friend. */
type ChatMap = Map<number, ChatInfoItem[]>;

const MAX_MESSAGES = 50;
const SAVE_DELAY_MS = 500;
const COOLDOWN_MS = 3000;
const EMOJI_PATTERN = /\[#emoji(\d+)\]/;

export const isOwnMessage = ({ senderInfo }: ChatInfoItem): boolean =>
  senderInfo?.userUID === UserInfo.userUID;
/** Returns the other player in a private conversation. */
export const friendOf = (message: ChatInfoItem): UserInfoData | null =>
  isOwnMessage(message) ? message.recverInfo : message.senderInfo;
export const getFriendUid = (message: ChatInfoItem): number => friendOf(message)?.userUID ?? 0;

/** Keeps the last messages of each channel and conversation, and stores them in the browser. */
export abstract class GenChatService extends ServiceBaseWithReconnect {
  declare readonly eventTypes: ServiceBaseWithReconnect['eventTypes'] & {
    GCE_addChatMsg: { msg: ChatInfoItem };
    // No listeners so far: for notices that the client creates.
    GCE_addNotice: { notice: ChatNotice };
  };
  private readonly _publicMessages: ChatMap = new Map();
  private readonly _privateMessages: ChatMap = new Map();
  private _lastMessage: ChatInfoItem | null = null;
  private _lastPublicMessage: ChatInfoItem | null = null;
  private readonly _notices: ChatNotice[] = [];
  /** Time at which the player can send again, by tab of the chat screen. */
  private readonly _cooldowns = new Map<number | string, number>();
  /** Values of `isPrivate` for which `save` is scheduled. */
  private readonly _scheduledSaves = new Set<boolean>();

  get genNetHelper(): typeof GenProtoSendHelper.instance {
    return GenProtoSendHelper.instance;
  }
  protected onAddChatInfo(_info: ChatInfoItem): void {}
  /** Subclasses that know all emojis return 0 for unknown ones. */
  protected checkEmojiId(id: number): number {
    return id;
  }
  getChatCD(_key: number | string): number {
    return COOLDOWN_MS;
  }
  getLocalCacheChatCount(): number {
    return MAX_MESSAGES;
  }
  getLocalCacheKey(isPrivate: boolean): string {
    return `${isPrivate ? 'genChatPrivateCache_' : 'genChatCache_'}${UserInfo.storageKey}`;
  }

  protected override initOKEnd(): void {
    this.genNetHelper.on_GenChatPushChat(({ chatInfo }) => this.addChatInfo(chatInfo), this);
    this.genNetHelper.on_GenChatPushNotice(({ noticeData }) => {
      this.addNoticeInfo(noticeData);
      this.addNoticeToSysChat(noticeData);
    }, this);
    this.load(/* isPrivate */ true);
    this.load(/* isPrivate */ false);
  }
  /** Also called on reconnect, to load the messages that were missed. */
  protected override onGetAllData(): void {
    this.dropFutureMessages();
    for (const channel of [ChatChannel.WORLD, ChatChannel.CROSS_SERVER, ChatChannel.PUBLIC])
      this.fetchOffline(channel);
    this.fetchOfflinePrivate();
  }

  // Sending

  sendPublicChat(
    channel: number,
    text: string,
    chatType = 0,
    chatExt = '',
    callback: ResultCallback = null,
  ): void {
    if (this.checkChatForbid()) return;
    this.genNetHelper.GenChatSendPublic(channel, text, chatType, chatExt, ({ result }) => callback?.(result));
  }
  sendPrivateChat(
    friendUID: number,
    text: string,
    chatType = 0,
    chatExt = '',
    callback: ResultCallback = null,
  ): void {
    if (this.checkChatForbid()) return;
    this.genNetHelper.GenChatSendPrivate(friendUID, text, chatType, chatExt, ({ result }) =>
      callback?.(result),
    );
  }
  /** Returns whether the player is banned from the chat. */
  checkChatForbid(): boolean {
    const user = ServiceManager.instance.getService(GenUserDataService);
    return Boolean(user?.userInfoData?.getUserAuthInfo().userChatForbidden);
  }

  addChatCd(key: number | string): void {
    const cooldownMs = this.getChatCD(key);
    if (cooldownMs > 0) this._cooldowns.set(key, getTimer() + cooldownMs);
  }
  /** Returns whether the player can send in this tab. If not, shows the remaining cooldown. */
  checkChatCd(key: number | string): boolean {
    const remainingMs = (this._cooldowns.get(key) ?? 0) - getTimer();
    if (remainingMs <= 0) return true;
    this.showChatCDTips(remainingMs);
    return false;
  }
  showChatCDTips(remainingMs: number): void {
    FloatTipsManager.instance.addFloatTips(`${Math.ceil(remainingMs / 1000)}秒后可再次发言`);
  }

  // Reading

  getPublicChatInfoFromLocal(): ChatMap {
    return this._publicMessages;
  }
  getPrivateChatInfoFromLocal(): ChatMap {
    return this._privateMessages;
  }
  getLastChatInfo(): ChatInfoItem | null {
    return this._lastMessage;
  }
  getChatData(key: number, messagesByKey: ChatMap): ChatInfoItem[] {
    const messages = messagesByKey.get(key) ?? [];
    messagesByKey.set(key, messages);
    return messages;
  }
  deletePrivateMsg(uid: number): void {
    const lastMessage = this._privateMessages.get(uid)?.at(-1);
    if (!this._privateMessages.delete(uid)) return;
    this.save(/* isPrivate */ true);
    // The server still has the messages, and sends them again at the next login.
    const deletedUntil = { ...this.deletedUntil, [uid]: lastMessage?.sendTime };
    if (lastMessage) LocalStorage.setLocalObject(`genChatDeleted_${UserInfo.storageKey}`, deletedUntil);
  }
  /** Send time of the last deleted message of each deleted conversation. */
  private get deletedUntil(): Record<string, number> {
    return LocalStorage.getLocalObject(`genChatDeleted_${UserInfo.storageKey}`) ?? {};
  }
  /** Returns the ID of the emoji in a message, or 0. */
  checkIsEmoji(text: string): number {
    const match = EMOJI_PATTERN.exec(text);
    return match ? this.checkEmojiId(Number(match[1])) : 0;
  }
  getEmojiText(id: number): string {
    return `[#emoji${id}]`;
  }

  // Messages

  protected addChatInfo(message: ChatInfoItem): void {
    const isPrivate = message.channel === ChatChannel.PRIVATE;
    this._lastMessage = message;
    if (isPrivate) message.isRedTip = true;
    else this._lastPublicMessage = message;
    const messages = isPrivate
      ? this.getChatData(getFriendUid(message), this._privateMessages)
      : this.getChatData(message.channel, this._publicMessages);
    // Offline messages can be older than messages that have arrived since.
    const previousIndex = messages.findLastIndex(({ sendTime }) => sendTime <= message.sendTime);
    messages.splice(previousIndex + 1, 0, message);
    this.limitChatMsg(messages, this.getLocalCacheChatCount());
    this.save(isPrivate);
    this.onAddChatInfo(message);
    this.fire('GCE_addChatMsg', { msg: message });
  }
  limitChatMsg(list: ChatInfoItem[], limit: number): void {
    if (list.length > limit) list.splice(0, list.length - limit);
  }

  /**
   * Returns whether a message from the server is new. The server gives each message of a list a different time. A full
   * list has dropped its oldest messages, and must not add them again.
   */
  private isNewMessage({ sendTime }: ChatInfoItem, messages: readonly ChatInfoItem[]): boolean {
    // Loaded lists have one message less than the limit: see `load`.
    const isFull = messages.length >= this.getLocalCacheChatCount() - 1;
    return (
      !messages.some((message) => message.sendTime === sendTime) &&
      !(isFull && sendTime < messages[0].sendTime)
    );
  }
  /**
   * Drops messages that were sent while the server's clock was ahead. New ones would be inserted before them. The server
   * sends them again with corrected times.
   */
  private dropFutureMessages(): void {
    const maxTime = DateUtil.getServerTimeInMs() + MINUTE_MS;
    for (const messagesByKey of [this._publicMessages, this._privateMessages]) {
      for (const [key, messages] of messagesByKey)
        messagesByKey.set(
          key,
          messages.filter(({ sendTime }) => sendTime <= maxTime),
        );
    }
  }
  /** Loads messages that were sent while the player was offline. */
  private fetchOffline(channel: number): void {
    this.genNetHelper.GenChatGetPublicOfflineMsg(channel, ({ result, msgList }) => {
      if (result !== 0) {
        reportError(`get offline msg fail!channel:${channel},res:${result}`);
        return;
      }
      const messages = this.getChatData(channel, this._publicMessages);
      for (const message of msgList) {
        if (message.channel === channel && this.isNewMessage(message, messages)) this.addChatInfo(message);
      }
    });
  }
  /** Like `fetchOffline`, for private messages. Those in deleted conversations stay deleted. */
  private fetchOfflinePrivate(): void {
    this.genNetHelper.GenChatGetPrivateOfflineMsg(({ result, msgList }) => {
      if (result !== 0) {
        reportError(`get offline private msg fail!res:${result}`);
        return;
      }
      const { deletedUntil } = this;
      for (const message of msgList) {
        const friendUid = getFriendUid(message);
        const messages = this._privateMessages.get(friendUid) ?? [];
        if (message.sendTime > (deletedUntil[friendUid] ?? 0) && this.isNewMessage(message, messages))
          this.addChatInfo(message);
      }
    });
  }

  // Local storage

  /** Loads the stored messages. Leaves space for one new message in each list. */
  private load(isPrivate: boolean): void {
    const messagesByKey = isPrivate ? this._privateMessages : this._publicMessages;
    const storedMessages = LocalStorage.getLocalObject<Record<string, StoredMessage[]>>(
      this.getLocalCacheKey(isPrivate),
    );
    const maxCount = this.getLocalCacheChatCount() - 1;
    for (const [key, list] of Object.entries(storedMessages ?? {})) {
      if (!Array.isArray(list)) continue;
      const items = list
        .slice(-maxCount)
        .map((storedMessage) => this.parseFromLocalCache(storedMessage))
        .filter((message) => message !== null);
      const lastMessage = items.at(-1);
      // Earlier versions stored an empty list for each friend whose greeting the server had refused.
      if (!lastMessage) continue;
      messagesByKey.set(Number(key), items);
      this.updateLastMessages(lastMessage, isPrivate);
    }
  }
  private updateLastMessages(message: ChatInfoItem, isPrivate: boolean): void {
    const { sendTime } = message;
    if (sendTime > (this._lastMessage?.sendTime ?? 0)) this._lastMessage = message;
    if (!isPrivate && sendTime > (this._lastPublicMessage?.sendTime ?? 0)) this._lastPublicMessage = message;
  }
  parseFromLocalCache(storedMessage: StoredMessage | null): ChatInfoItem | null {
    if (typeof storedMessage?.msg !== 'string') return null;
    const parseUser = (user: Partial<UserInfoData> | null | undefined) =>
      user ? UserInfoData.fromObject(user) : null;
    return ChatInfoItem.fromChatInfo({
      ...storedMessage,
      senderInfo: parseUser(storedMessage.senderInfo),
      recverInfo: parseUser(storedMessage.recverInfo),
      // Stored messages were received before, so they aren't marked as new.
      isRedTip: false,
    });
  }
  /** Stores all messages after `SAVE_DELAY_MS`, so that a series of messages is stored once. */
  private save(isPrivate: boolean): void {
    if (this._scheduledSaves.has(isPrivate)) return;
    this._scheduledSaves.add(isPrivate);
    setTimeout(() => {
      this._scheduledSaves.delete(isPrivate);
      const messagesByKey = isPrivate ? this._privateMessages : this._publicMessages;
      LocalStorage.setLocalObject(this.getLocalCacheKey(isPrivate), Object.fromEntries(messagesByKey));
    }, SAVE_DELAY_MS);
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

  // All below is unused so far, meant for team chats, and for messages and notices that the client creates.
  sendTeamChat(
    teamId: string,
    text: string,
    chatType = 0,
    chatExt = '',
    callback: ResultCallback = null,
  ): void {
    if (this.checkChatForbid()) return;
    this.genNetHelper.GenChatSendTeam(teamId, text, chatType, chatExt, ({ result }) => callback?.(result));
  }
  getLastPublicChatInfo(): ChatInfoItem | null {
    return this._lastPublicMessage;
  }
  deletePublicMsg(channel: number): void {
    if (this._publicMessages.delete(channel)) this.save(/* isPrivate */ false);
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
  /** Adds a notice that the client creates. With `onceKey`, it is added only once per device. */
  addLocalNoticeInfo(
    id: number,
    params: unknown[] | null,
    msg: string,
    chatExt = '',
    onceKey?: string,
  ): void {
    if (onceKey) {
      const key = `chatNoticeTipsMarkList_${UserInfo.storageKey}`;
      const addedKeys = LocalStorage.getLocalObject<Record<string, boolean>>(key) ?? {};
      if (addedKeys[onceKey]) return;
      LocalStorage.setLocalObject(key, { ...addedKeys, [onceKey]: true });
    }
    const time = DateUtil.getServerTimeInMs();
    this.addNoticeInfo({ id, time, msg, params: params ? JSON.stringify(params) : '', chatExt });
  }
}
