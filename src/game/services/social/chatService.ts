import type { FeatureId } from '../../../base/ids';
import { reportError } from '../../../base/report';
import { ChatData, ModuleOpenData } from '../../../data/featureData';
import { ModuleId } from '../../../data/features';
import { ChatChannel } from '../../../data/social';
import { rowsOf } from '../../../data/tables';
import type { ChatInfoItem } from '../../../protocol/records/chatInfoItem';
import { NoticeInfoUtil } from '../../../protocol/records/noticeInfo';
import { UserInfo } from '../../../protocol/records/userInfo';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { serviceOf } from '../../framework/serviceMgr';
import { isModuleOpen } from '../moduleOpenService';
import { type ChatNotice, GenChatService } from './genChatService';

const MAX_QUEUED_NOTICES = 3;
/** Places of `redTips`. */
const RedTip = { world: 0, cross: 1, private: 2 } as const;
const RED_TIP_BY_CHANNEL: Record<number, number> = {
  [ChatChannel.WORLD]: RedTip.world,
  [ChatChannel.CROSS]: RedTip.cross,
  [ChatChannel.PRIVATE]: RedTip.private,
};

export class ChatService extends GenChatService {
  declare readonly fires: GenChatService['fires'] & { CHAT_REDTIP: null; CHAT_NOTICE: null };
  /** 1 where something new was said. The chat sets it to 0 when it shows that. */
  readonly redTips = [0, 0, 0];
  private _noticeQueue: string[] = [];

  override getModuleId(): FeatureId {
    return ModuleId.Chat;
  }
  protected override onAddChatInfo({ channel }: ChatInfoItem): void {
    const tip = RED_TIP_BY_CHANNEL[channel];
    if (tip !== undefined) this.redTips[tip] = 1;
    this.fire('CHAT_REDTIP');
  }
  protected override checkEmojiId(id: number): number {
    return ChatData.getEmojiResIdMap().has(String(id)) ? id : 0;
  }
  override getChatCD(channel: number | string): number {
    const row = rowsOf('chatSetting')[Number(channel)];
    return row ? row.cd * 1000 : super.getChatCD(channel);
  }

  /** Notices with an id take their text from the tables and roll over the lobby. */
  override addNoticeInfo(notice: ChatNotice): void {
    const row = notice.id > 0 ? ChatData.getBoardcastById(notice.id) : undefined;
    if (notice.id > 0 && !row) {
      reportError(`找不到公告配置!${notice.id}`);
      return;
    }
    const msg = row
      ? NoticeInfoUtil.formatString(row.text, notice.params ? JSON.parse(notice.params) : [])
      : notice.msg;
    if (row) {
      this._noticeQueue.push(msg);
      // The first news are just rolling over the screen. Of those behind them the oldest go: nobody should come home to
      // a row of old news.
      if (this._noticeQueue.length > MAX_QUEUED_NOTICES) this._noticeQueue.splice(1, 1);
      this.fire('CHAT_NOTICE');
    }
    super.addNoticeInfo({ ...notice, msg });
  }
  /** Does nothing: notices only roll over the lobby and don't stand in the chat. */
  override addNoticeToSysChat(): void {}
  getNoticesList(): string[] {
    return this._noticeQueue;
  }
  /** Called when the first notice has been shown. */
  changeNoticesList(callback: (() => void) | null = null): void {
    this._noticeQueue.shift();
    callback?.();
  }

  /** Marks the whole talk of a message as read. */
  changeRedTip({ isRedTip, senderInfo, recverInfo }: ChatInfoItem): void {
    if (!isRedTip) return;
    const sender = senderInfo?.userUID ?? 0;
    const peer = sender === UserInfo.userUID ? (recverInfo?.userUID ?? 0) : sender;
    for (const each of this.getPrivateChatInfoFromLocal().get(peer) ?? []) each.isRedTip = false;
    this.fire('CHAT_REDTIP');
  }
  isShowRed(): boolean {
    // Only talks with friends count, since only they have a row in which they can be read.
    const friends = new Set(serviceOf('FriendService').myFriendList);
    return [...this.getPrivateChatInfoFromLocal()].some(([uid, talk]) => {
      const last = talk.at(-1);
      return friends.has(uid) && last?.isRedTip && last.senderInfo?.userUID !== UserInfo.userUID;
    });
  }
  checkHaveThisChat(uid: number): boolean {
    return this.getPrivateChatInfoFromLocal().has(uid);
  }

  // Unused so far: for lines of a talk that can be pressed.
  /** Deletes all lines of a talk. The talk itself stays in the list. */
  delChatHello(uid: number): void {
    const talk = this.getPrivateChatInfoFromLocal().get(uid);
    if (talk) talk.length = 0;
  }
  /** The text that asks for an item (kind 1) or gives one (any other kind). Its link is the item's number. */
  getInteractiveChatTxtByProp(item: number, kind: number, count: number): string {
    const [what, press] = kind === 1 ? ['请求赠送', '点击赠送'] : ['赠送', '点击领取'];
    const name = serviceOf('BasicItemService').getMaterialById(item)?.name ?? '';
    return `<font color="#2eadff">${what}</font>【${name}】*${count}<font color="#ff8c2e"><a href="${item}">${press}</a></font>`;
  }
  /** Follows a link "feature:what to open it with". Anybody may have written it, so it opens only unlocked features. */
  msgJumpCheck(link: string, _message?: ChatInfoItem): void {
    const [id, data] = link.split(':').map(Number);
    const feature = id as FeatureId;
    if (ModuleOpenData.getInfoById(feature) && isModuleOpen(feature, true))
      GameModuleMgr.me.openUntyped(feature, data);
  }
  getNoLinkStr(text: string): string {
    return text.replace(/<a\b[^>]*>.*?<\/a>/gs, '');
  }
}
