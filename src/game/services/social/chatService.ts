import { reportError } from '../../../base/report';
import { ChatData, ModuleOpenData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { ChatChannel } from '../../../data/social';
import { rowsOf } from '../../../data/tables';
import type { ChatInfoItem } from '../../../protocol/records/chatInfoItem';
import { NoticeInfoUtil } from '../../../protocol/records/noticeInfo';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import { isUnlockedOrShowToast } from '../moduleOpenService';
import { type ChatNotice, GenChatService, getFriendUid, isOwnMessage } from './genChatService';

const MAX_QUEUED_NOTICES = 3;
/** Indexes in `redTips`. */
const BadgeIndex = { world: 0, crossServer: 1, private: 2 } as const;
const BADGE_INDEX_BY_CHANNEL: Record<number, number> = {
  [ChatChannel.WORLD]: BadgeIndex.world,
  [ChatChannel.CROSS_SERVER]: BadgeIndex.crossServer,
  [ChatChannel.PRIVATE]: BadgeIndex.private,
};

/** Chat of the game: badges for unread messages, and notices that scroll over the lobby. */
export class ChatService extends GenChatService {
  declare readonly eventTypes: GenChatService['eventTypes'] & {
    CHAT_REDTIP: null;
    CHAT_NOTICE: null;
  };
  /** 1 for channels with unread messages. The chat screen resets it to 0. */
  readonly redTips = [0, 0, 0];
  private _noticeQueue: string[] = [];
  /** IDs of friends whose greeting the server hasn't confirmed or refused yet. */
  private readonly _pendingGreetings = new Set<number>();

  override getModuleId(): FeatureId {
    return FeatureId.Chat;
  }
  protected override onAddChatInfo({ channel }: ChatInfoItem): void {
    const badgeIndex = BADGE_INDEX_BY_CHANNEL[channel];
    if (badgeIndex !== undefined) this.redTips[badgeIndex] = 1;
    this.fire('CHAT_REDTIP');
  }
  protected override checkEmojiId(id: number): number {
    return ChatData.getEmojiResIdMap().has(String(id)) ? id : 0;
  }
  /** Returns the cooldown in ms for a tab of the chat screen. The table has one row per tab. */
  override getChatCD(tabIndex: number | string): number {
    const row = rowsOf('chatSetting')[Number(tabIndex)];
    return row ? row.cd * 1000 : super.getChatCD(tabIndex);
  }

  /** Notices with an ID take their text from the tables, and scroll over the lobby. Others are stored, but not shown. */
  override addNoticeInfo(notice: ChatNotice): void {
    if (notice.id <= 0) {
      super.addNoticeInfo(notice);
      return;
    }
    const row = ChatData.getBoardcastById(notice.id);
    if (!row) {
      reportError(`找不到公告配置!${notice.id}`);
      return;
    }
    const params = notice.params ? JSON.parse(notice.params) : [];
    const msg = NoticeInfoUtil.formatString(row.text, params);
    this._noticeQueue.push(msg);
    // The first notice is being shown. The oldest of the others are dropped, so that returning players don't see a
    // long series.
    if (this._noticeQueue.length > MAX_QUEUED_NOTICES) this._noticeQueue.splice(1, 1);
    this.fire('CHAT_NOTICE');
    super.addNoticeInfo({ ...notice, msg });
  }
  /** Does nothing, because notices scroll over the lobby and don't appear in the chat. */
  override addNoticeToSysChat(): void {}
  getNoticesList(): string[] {
    return this._noticeQueue;
  }
  /** Removes the first notice after it was shown, and calls back immediately. */
  changeNoticesList(callback: (() => void) | null = null): void {
    this._noticeQueue.shift();
    callback?.();
  }

  /** Marks all messages of a conversation as read. */
  changeRedTip(lastMessage: ChatInfoItem): void {
    if (!lastMessage.isRedTip) return;
    const conversation = this.getPrivateChatInfoFromLocal().get(getFriendUid(lastMessage)) ?? [];
    for (const message of conversation) message.isRedTip = false;
    this.fire('CHAT_REDTIP');
  }
  /** Returns whether there is an unread private message. */
  isShowRed(): boolean {
    // Only conversations with friends count, because the player can't open others.
    const friends = new Set(serviceOf('FriendService').myFriendList);
    return [...this.getPrivateChatInfoFromLocal()].some(([uid, messages]) => {
      const lastMessage = messages.at(-1);
      return friends.has(uid) && lastMessage?.isRedTip && !isOwnMessage(lastMessage);
    });
  }
  checkHaveThisChat(uid: number): boolean {
    return this.getPrivateChatInfoFromLocal().has(uid);
  }
  /** Starts the conversation with a friend, unless there is one. */
  greet(uid: number): void {
    const isStarted = this.checkHaveThisChat(uid) || this._pendingGreetings.has(uid);
    // `sendPrivateChat` doesn't call back for banned players.
    if (isStarted || this.checkChatForbid()) return;
    this._pendingGreetings.add(uid);
    this.sendPrivateChat(uid, '你好！', /* chatType */ 0, /* chatExt */ '', () =>
      this._pendingGreetings.delete(uid),
    );
  }

  // All below is unused so far, meant for clickable messages.
  /** Deletes all messages of a conversation, but keeps it in the list. */
  delChatHello(uid: number): void {
    const messages = this.getPrivateChatInfoFromLocal().get(uid);
    if (messages) messages.length = 0;
  }
  /** Returns a text that requests an item (kind 1) or gives one (other kinds), with a link to the item's ID. */
  getInteractiveChatTxtByProp(itemId: number, kind: number, count: number): string {
    const [action, linkText] = kind === 1 ? ['请求赠送', '点击赠送'] : ['赠送', '点击领取'];
    const name = serviceOf('BasicItemService').getMaterialById(itemId)?.name ?? '';
    return `<font color="#2eadff">${action}</font>【${name}】*${count}<font color="#ff8c2e"><a href="${itemId}">${linkText}</a></font>`;
  }
  /** Follows a link of the form "feature:argument". Opens only unlocked features, because any player can send links. */
  msgJumpCheck(link: string, _message?: ChatInfoItem): void {
    const [id, data] = link.split(':').map(Number);
    const feature = id as FeatureId;
    if (ModuleOpenData.getInfoById(feature) && isUnlockedOrShowToast(feature))
      GameModuleMgr.me.openUntyped(feature, data);
  }
  /** Removes links from a text. */
  getNoLinkStr(text: string): string {
    return text.replace(/<a\b[^>]*>.*?<\/a>/gs, '');
  }
}
