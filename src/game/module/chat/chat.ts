// The chat: with the own world, with all worlds, with a friend; and what the kingdom has to say.

import { getTimer } from '../../../base/getTimer';
import { ChatData } from '../../../data/featureData';
import { ModuleId } from '../../../data/features';
import { MaterialType } from '../../../data/materialType';
import type { ChatEmotionsSettingRow } from '../../../data/rows';
import { ChatChannel } from '../../../data/social';
import { PanelManager } from '../../../framework/panels/panelManager';
import { RandomNameUtils } from '../../../projectCore/config/randomNames';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import type { ChatInfoItem } from '../../../protocol/records/chatInfoItem';
import { friendService } from '../../comp/playerCells';
import { PopupCntlr } from '../../comp/popup';
import { recordList } from '../../comp/recordList';
import { screenModule } from '../../framework/screenModule';
import { ServiceMgr, serviceOf } from '../../framework/serviceMgr';
import { isModuleOpen } from '../../services/moduleOpenService';
import { ChatBinder, type ChatChannelButton, ChatMain } from '../../ui/Chat';
import { CL_ListComp } from '../../utils/clListComp';
import { showPlainTip } from '../../utils/tips';
import { ConversationList, PrivateChatItem, partnerOf } from './conversations';
import { ChatTimeItem, chatService, EmotionItem, MessageList, PlayerChatItem, SysChatItem } from './lines';

const TEXT_CHECK = 4;
const FIRST_GROUP = 1;
const DELETE_COOLDOWN_MS = 800;

/** The channels of the chat. `silence` is shown where nobody has said anything. */
const TABS = [
  { name: '世界', channel: ChatChannel.WORLD, silence: '还没有人说话，打个招呼吧' },
  { name: '跨服', channel: ChatChannel.CROSS, silence: '还没有人说话，打个招呼吧' },
  { name: '私聊', channel: ChatChannel.PRIVATE, silence: '还没有悄悄话，去好友里找人聊聊吧' },
  { name: '系统', channel: ChatChannel.SYSTEM, silence: '还没有王国的消息' },
];
const Tab = { private: 2, system: 3 } as const;

interface ChatOpening {
  defaultChatType?: number;
  /** The friend with whom the chat opens. */
  uid?: number;
  /** What the friend's row shows. The chat looks it up by itself, since it may have changed. */
  headPh?: string;
  headFrame?: string;
  level?: number;
}
export const isEmojiOwned = ({ isUnlock }: ChatEmotionsSettingRow): boolean =>
  isUnlock <= 0 || ServiceMgr.me.getMaterialCount(MaterialType.ITEM, isUnlock) > 0;

export class ChatCntlr extends PopupCntlr<ChatMain, ChatOpening | undefined> {
  private _tabs!: CL_ListComp<(typeof TABS)[number], ChatChannelButton>;
  private _faces!: CL_ListComp<ChatEmotionsSettingRow, EmotionItem>;
  private _talks!: ConversationList;
  private _public!: MessageList;
  private _private!: MessageList;
  private _tab = 0;
  /** The friend whose talk the private tab shows; 0 for none. */
  private _friend = 0;
  /** The player himself has chosen that friend. */
  private _chosen = false;
  private _locks: number[] = [];
  private _deletedAt = Number.NEGATIVE_INFINITY;

  constructor() {
    const logic = [PlayerChatItem, SysChatItem, ChatTimeItem, PrivateChatItem, EmotionItem];
    super(ChatMain, { binder: ChatBinder, logic });
  }

  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._public = new MessageList(ui.gp_show);
    this._private = new MessageList(ui.gp_friendCon);
    this._talks = new ConversationList(ui.gp_friendList, (uid) => this.choose(uid));
    this._tabs = new CL_ListComp(ui.gp_channel, TABS, this, ({ name }: (typeof TABS)[number], cell) => {
      cell.txt_name.text = name;
    });
    this._tabs.onClick((_tab, _cell, index) => {
      if (index !== this._tab) this.switchTo(index);
    });
    this._faces = recordList(ui.sp_emjoy.gp_list, EmotionItem);
    this._faces.onClick((row) => {
      if (!isEmojiOwned(row)) {
        showPlainTip('暂未拥有该表情包');
        return;
      }
      this.ui.txt_content.text = chatService().getEmojiText(row.id);
      this.showFaces(false);
    });
    ui.sp_expression.onClick(() => this.showFaces(ui.showEmojiPanel.selectedIndex === 0));
    PanelManager.instance.addOverlay(ui.emojiTouchPanel.node, () => this.showFaces(false));
    ui.btn_send.onClick(this.onSend, this);
    ui.btn_delMsg.onClick(this.onDelete, this);
  }
  protected override setListeners(_flag: boolean, method: ListenerMethod): void {
    serviceOf('ChatService')[method]('GCE_addChatMsg', this.onMessage, this);
    friendService()[method]('FRIEND_UPDATA_INFO', this.onFriends, this);
  }
  protected override onShow(): void {
    this._locks = ChatData.getBtnCheckCondition();
    this._faces.refresh(ChatData.id2EmojiTypeCfgMap(FIRST_GROUP) ?? []);
    this.showFaces(false);
    const { defaultChatType = this._tab, uid = 0 } = this._data ?? {};
    if (uid > 0) this.openTalk(uid);
    // The chat with the world is locked for beginners, who can talk only to friends.
    else this.showTab(this.isLocked(defaultChatType) ? Tab.private : defaultChatType);
    friendService().getFriendsInfoFromServer(() => {
      if (this.isShow) this.onFriends();
    });
  }

  // What is shown

  private isLocked(tab: number): boolean {
    return this._locks[tab] > 1;
  }
  private switchTo(tab: number): void {
    if (this.isLocked(tab)) {
      showPlainTip(`通关${this._locks[tab]}关解锁`);
      this.ui.gp_channel.selectedIndex = this._tab;
    } else this.showTab(tab);
  }
  private showTab(tab: number): void {
    this._chosen = false;
    this._friend = 0;
    this.setTab(tab);
    if (tab === Tab.private) this.showTalks();
    else this._public.show(chatService().getPublicChatInfoFromLocal().get(TABS[tab].channel) ?? []);
    this.refreshMarks();
  }
  private setTab(tab: number): void {
    const { ui } = this;
    this._tab = ui.gp_channel.selectedIndex = tab;
    const isPrivate = tab === Tab.private;
    ui.gp_show.visible = !isPrivate;
    ui.gp_private.visible = ui.gp_friendList.visible = ui.gp_friendCon.visible = isPrivate;
    ui.sp_sendInfo.visible = tab !== Tab.system;
    ui.gp_notalk.visible = tab === Tab.system;
    ui.img_noMsg.txt_word.text = TABS[tab].silence;
    this.showFaces(false);
  }
  private showTalks(): void {
    this._talks.refresh();
    this.pickTalk();
    this.showTalk();
  }
  /** Shows the oldest talk if the player has chosen none. It stays, even if another one becomes the oldest. */
  private pickTalk(): void {
    const { uids } = this._talks;
    if (!this._chosen && !uids.includes(this._friend)) this._friend = uids.at(-1) ?? 0;
  }
  private openTalk(uid: number): void {
    this.setTab(Tab.private);
    this._talks.refresh();
    this.choose(uid);
  }
  private choose(uid: number): void {
    if (!friendService().myFriendList.includes(uid)) {
      showPlainTip('对方已不是好友');
      return;
    }
    this._friend = uid;
    this._chosen = true;
    this.showTalk();
    this.refreshMarks();
  }
  private showTalk(): void {
    const messages = chatService().getPrivateChatInfoFromLocal().get(this._friend) ?? [];
    const last = messages.at(-1);
    if (last) chatService().changeRedTip(last);
    this._private.show(this._friend ? messages : []);
    this._talks.select(this._friend);
    this.showName();
  }
  private showName(): void {
    const isFriend = friendService().myFriendList.includes(this._friend);
    const name = friendService().getUserById(this._friend)?.nickName;
    this.ui.lbl_chatname.text = isFriend ? `与[${name}]聊天中` : this._friend ? '对方已不是好友' : '';
  }
  /** Called when friends have changed: new names, new friends, and friends who have left. */
  private onFriends(): void {
    if (this._tab === Tab.private) this.renewTalks();
    this.refreshMarks();
  }
  private renewTalks(): void {
    this._talks.refreshRows();
    // A friend who has left stays chosen: what the player is writing to him must not go to somebody else.
    if (this._friend) this._chosen ||= !friendService().myFriendList.includes(this._friend);
    else {
      this.pickTalk();
      if (this._friend) this.showTalk();
    }
    this.showName();
    this._talks.select(this._friend);
  }
  private refreshMarks(): void {
    const { ui } = this;
    const isPrivate = this._tab === Tab.private;
    const anyTalk = this._talks.uids.length > 0;
    ui.img_noMsg.visible = isPrivate ? !anyTalk && !this._friend : this._public.isEmpty;
    ui.p_line.visible = ui.p_di.visible = ui.lbl_chatname.visible = isPrivate && this._friend > 0;
    ui.btn_delMsg.visible = isPrivate && this._talks.uids.includes(this._friend);
    chatService().fire('CHAT_REDTIP');
    const button = ui.gp_channel.getChildAt(Tab.private) as ChatChannelButton | null;
    if (button) button.comp_redPoint.visible = chatService().isShowRed();
  }
  private showFaces(flag: boolean): void {
    this.ui.showEmojiPanel.selectedIndex = flag ? 1 : 0;
  }

  private onMessage(): void {
    const message = chatService().getLastChatInfo();
    if (!message) return;
    if (message.channel === ChatChannel.PRIVATE) {
      if (this._tab === Tab.private) this.addPrivate(message);
    } else if (message.channel === TABS[this._tab].channel) this._public.add(message);
    this.refreshMarks();
  }
  private addPrivate(message: ChatInfoItem): void {
    const before = this._friend;
    const { userUID: uid = 0, nickName = '' } = partnerOf(message) ?? {};
    // The friend may have a new name since the list of friends was loaded.
    const friend = friendService().getUserById(uid);
    if (friend) friend.nickName = nickName;
    this._talks.update(uid);
    this.pickTalk();
    if (this._friend !== before) this.showTalk();
    else {
      if (uid === before) {
        chatService().changeRedTip(message);
        this._private.add(message);
        this.showName();
      }
      this._talks.select(before);
    }
  }
  private onDelete(): void {
    // A second press soon after the first was meant for the same talk, not for the next one.
    if (getTimer() - this._deletedAt < DELETE_COOLDOWN_MS) return;
    this._deletedAt = getTimer();
    chatService().deletePrivateMsg(this._friend);
    this.showTab(Tab.private);
    const next = Math.max(0, ...this._talks.uids);
    if (next > 0) this.openTalk(next);
  }

  // Speaking

  private onSend(): void {
    if (!isModuleOpen(ModuleId.ChatSpeak, true)) return;
    const text = this.ui.txt_content.text.slice(0, this.ui.txt_content.maxLength);
    const tab = this._tab;
    if (!text) showPlainTip('请输入内容');
    else if (/^ +$/.test(text)) showPlainTip('请输入正确的文本');
    else if (chatService().checkChatCd(tab)) {
      chatService().addChatCd(tab);
      this.check(text, tab, this._friend);
    }
  }
  /** Checks a text and sends it to `friend`, even if the player looks at another talk by then. */
  private check(text: string, tab: number, friend: number): void {
    const emoji = chatService().checkIsEmoji(text);
    const row = emoji ? ChatData.emojiMap(emoji) : undefined;
    if (row && !isEmojiOwned(row)) {
      showPlainTip('暂未拥有该表情包');
      return;
    }
    this.ui.txt_content.text = '';
    if (emoji && text === chatService().getEmojiText(emoji)) {
      this.send(text, tab, friend);
      return;
    }
    RandomNameUtils.checkMsgValid(text, TEXT_CHECK, (code) => {
      if (code === 0) this.send(text, tab, friend);
      else this.refuse('您输入的内容包含敏感信息', text, tab, friend);
    });
  }
  private send(text: string, tab: number, friend: number): void {
    const answered = (result: number): void => {
      if (result !== 0) this.restoreText(text, tab, friend);
    };
    const refuse = (why: string): void => this.refuse(why, text, tab, friend);
    if (tab !== Tab.private) chatService().sendPublicChat(TABS[tab].channel, text, 0, '', answered);
    else if (friend <= 0) refuse('先选择一个好友吧');
    else if (friendService().blackFriendList.includes(friend)) refuse('您已被拉黑');
    else if (!friendService().myFriendList.includes(friend)) refuse('对方已不是您的好友');
    else chatService().sendPrivateChat(friend, text, 0, '', answered);
  }
  private refuse(why: string, text: string, tab: number, friend: number): void {
    showPlainTip(why);
    this.restoreText(text, tab, friend);
  }
  /** Puts a refused text back into its field, where the player can change it and send it again. */
  private restoreText(text: string, tab: number, friend: number): void {
    if (this.isShow && tab === this._tab && friend === this._friend) this.ui.txt_content.text ||= text;
  }
}
export const ChatModule = screenModule(ChatCntlr);
