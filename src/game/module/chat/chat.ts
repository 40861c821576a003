import { getTimer } from '../../../base/getTimer';
import { ChatData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { MaterialType } from '../../../data/materialType';
import type { EmojiRow } from '../../../data/rows';
import { ChatChannel } from '../../../data/social';
import { LayerManager } from '../../../framework/panels/layerManager';
import { PanelManager } from '../../../framework/panels/panelManager';
import { RandomNameUtils } from '../../../projectCore/config/randomNames';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { ChatInfoItem } from '../../../protocol/records/chatInfoItem';
import { UserInfoData } from '../../../protocol/records/userInfoData';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { ServiceMgr, serviceOf } from '../../registry/serviceMgr';
import { isUnlockedOrShowToast } from '../../services/moduleOpenService';
import { friendService } from '../../services/social/friendService';
import { friendOf, getFriendUid } from '../../services/social/genChatService';
import { ChatBinder, type ChatChannelButton, ChatMain } from '../../ui/Chat';
import type { CL_ListComp } from '../../utils/clListComp';
import { showPlainToast } from '../../utils/toasts';
import { ConversationList, PrivateChatItem } from './conversations';
import {
  ChatTimeItem,
  chatService,
  EmotionItem,
  MessageList,
  PlayerChatItem,
  SysChatItem,
} from './messageRows';

/** Kind of text that the platform checks: chat messages. */
const CHAT_TEXT_CHECK = 4;
/** The platform doesn't answer all checks. */
const TEXT_CHECK_TIMEOUT_MS = 10_000;
const SENDING_ERROR = '发送失败，请稍后再试';
const NOT_FRIENDS_ERROR = '对方已不是好友';
/** Group of emojis that the chat offers. */
const EMOJI_GROUP = 1;
const DELETE_COOLDOWN_MS = 800;

/** The tabs of the chat. `emptyText` is shown if there are no messages. */
const CHAT_TABS = [
  { name: '世界', channel: ChatChannel.WORLD, emptyText: '还没有人说话，打个招呼吧' },
  { name: '跨服', channel: ChatChannel.CROSS_SERVER, emptyText: '还没有人说话，打个招呼吧' },
  { name: '私聊', channel: ChatChannel.PRIVATE, emptyText: '还没有悄悄话，去好友里找人聊聊吧' },
  { name: '系统', channel: ChatChannel.SYSTEM, emptyText: '还没有王国的消息' },
];
/** Indexes in `CHAT_TABS`. */
const ChatTab = { private: 2, system: 3 } as const;

interface ChatOpenData {
  defaultChatType?: number;
  /** Friend whose conversation opens. */
  uid?: number;
  /** Unused: the chat loads the friend's current values. */
  headPh?: string;
  headFrame?: string;
  level?: number;
}
export const isEmojiOwned = ({ isUnlock: requiredItem }: EmojiRow): boolean =>
  requiredItem <= 0 || ServiceMgr.me.getMaterialCount(MaterialType.ITEM, requiredItem) > 0;

/** Returns the title of a private conversation. `uid` is 0 if none is open. */
function getConversationTitle(uid: number): string {
  if (!uid) return '';
  if (!friendService().myFriendList.includes(uid)) return NOT_FRIENDS_ERROR;
  return `与[${friendService().getUserById(uid)?.nickName}]聊天中`;
}

/** Returns why the player can't write to this friend, or null. `uid` is 0 if none is selected. */
function findReceiverError(uid: number): string | null {
  const { blackFriendList, myFriendList } = friendService();
  if (!uid) return '先选择一个好友吧';
  // The established text, although it is the player who has blocked the friend.
  if (blackFriendList.includes(uid)) return '您已被拉黑';
  return myFriendList.includes(uid) ? null : '对方已不是您的好友';
}

/** The chat: the player's server, all servers, private conversations, and system messages. */
export class ChatCntlr extends PopupCntlr<ChatMain, ChatOpenData | undefined> {
  private _tabs!: CL_ListComp<(typeof CHAT_TABS)[number], ChatChannelButton>;
  private _emojiList!: CL_ListComp<EmojiRow, EmotionItem>;
  private _conversations!: ConversationList;
  private _publicMessages!: MessageList;
  private _privateMessages!: MessageList;
  /** Index of the current tab. */
  private _tabIndex = 0;
  /** ID of the selected friend in the private tab, else 0. */
  private _friendId = 0;
  /** Messages that the platform is checking, or to which the server hasn't replied yet, oldest first. */
  private _sendingMessages: ChatInfoItem[] = [];
  /** Rejected messages, and drafts of conversations that aren't open. See `restoreUnsentText`. */
  private _unsentMessages: ChatInfoItem[] = [];
  private _unlockLevels: number[] = [];
  private _lastDeleteTime = Number.NEGATIVE_INFINITY;

  constructor() {
    const logic = [PlayerChatItem, SysChatItem, ChatTimeItem, PrivateChatItem, EmotionItem];
    super(ChatMain, { binder: ChatBinder, logic });
  }

  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._publicMessages = new MessageList(ui.gp_show);
    this._privateMessages = new MessageList(ui.gp_friendCon);
    this._conversations = new ConversationList(ui.gp_friendList, (uid) => this.onConversationClick(uid));
    this._tabs = createVirtualList(ui.gp_channel, ({ name }: (typeof CHAT_TABS)[number], cell) => {
      cell.txt_name.text = name;
    }).refresh(CHAT_TABS);
    this._tabs.onClick((_tab, _cell, index) => {
      if (index !== this._tabIndex) this.switchToTab(index);
    });
    this.createEmojiPanel();
    ui.btn_send.onClick(this.onSend, this);
    ui.btn_delMsg.onClick(this.onDelete, this);
  }
  private createEmojiPanel(): void {
    const { ui } = this;
    this._emojiList = createVirtualList(ui.sp_emjoy.gp_list, EmotionItem);
    this._emojiList.onClick((row) => {
      if (!isEmojiOwned(row)) {
        showPlainToast('暂未拥有该表情包');
        return;
      }
      ui.txt_content.text = chatService().getEmojiText(row.id);
      this.showEmojiPanel(false);
    });
    ui.sp_expression.onClick(() => {
      const isOpen = ui.showEmojiPanel.selectedState !== 'hidden';
      this.showEmojiPanel(!isOpen);
    });
    PanelManager.instance.addOverlay(ui.emojiTouchPanel.node, () => this.showEmojiPanel(false));
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    serviceOf('ChatService')[method]('GCE_addChatMsg', this.onMessage, this);
    friendService()[method]('FRIEND_UPDATA_INFO', this.onFriendsChanged, this);
  }
  protected override onShow(): void {
    this._unlockLevels = ChatData.getBtnCheckCondition();
    this._emojiList.refresh(ChatData.id2EmojiTypeCfgMap(EMOJI_GROUP) ?? []);
    this.showEmojiPanel(false);
    const { defaultChatType = this._tabIndex, uid = 0 } = this._data ?? {};
    if (uid > 0) this.openConversation(uid);
    // Beginners can only write to friends, because the other tabs are locked.
    else this.showTab(this.isLocked(defaultChatType) ? ChatTab.private : defaultChatType);
    friendService().getFriendsInfoFromServer();
  }
  protected override onHide(): void {
    // A lost connection closes the chat while the player is typing.
    this.storeDraft();
  }

  // ---- Display

  private isLocked(tab: number): boolean {
    return this._unlockLevels[tab] > 1; // 1: open.
  }
  private switchToTab(tab: number): void {
    if (this.isLocked(tab)) {
      showPlainToast(`通关${this._unlockLevels[tab]}关解锁`);
      this.ui.gp_channel.selectedIndex = this._tabIndex;
    } else this.showTab(tab);
  }
  private showTab(tab: number): void {
    this.setTab(tab);
    if (tab === ChatTab.private) {
      this._conversations.rebuild();
      this.selectOldestConversation();
    } else {
      const messages = chatService().getPublicChatInfoFromLocal().get(CHAT_TABS[tab].channel) ?? [];
      this._publicMessages.show([...messages, ...this.getSendingMessages()]);
    }
    this.refreshControls();
  }
  private setTab(tab: number): void {
    const { ui } = this;
    this.storeDraft();
    this._friendId = 0;
    this._tabIndex = ui.gp_channel.selectedIndex = tab;
    const isPrivate = tab === ChatTab.private;
    ui.gp_show.visible = !isPrivate;
    ui.gp_private.visible = ui.gp_friendList.visible = ui.gp_friendCon.visible = isPrivate;
    ui.sp_sendInfo.visible = tab !== ChatTab.system;
    ui.gp_notalk.visible = tab === ChatTab.system;
    ui.img_noMsg.txt_empty.text = CHAT_TABS[tab].emptyText;
    this.showEmojiPanel(false);
  }
  /** Selects the oldest conversation. This marks it as read, and its messages are the least likely to be new. */
  private selectOldestConversation(): void {
    this._friendId = this._conversations.uids.at(-1) ?? 0;
    this.showConversation();
  }
  private openConversation(uid: number): void {
    this.setTab(ChatTab.private);
    this._conversations.rebuild();
    this.selectFriend(uid);
  }
  private onConversationClick(uid: number): void {
    if (friendService().myFriendList.includes(uid)) this.selectFriend(uid);
    else showPlainToast(NOT_FRIENDS_ERROR);
  }
  private selectFriend(uid: number): void {
    this.storeDraft();
    this._friendId = uid;
    this.showConversation();
    this.refreshControls();
  }
  private showConversation(): void {
    const messages = chatService().getPrivateChatInfoFromLocal().get(this._friendId) ?? [];
    const lastMessage = messages.at(-1);
    if (lastMessage) chatService().changeRedTip(lastMessage); // Marks the conversation as read.
    this._privateMessages.show(this._friendId ? [...messages, ...this.getSendingMessages()] : []);
    this._conversations.select(this._friendId);
    this.showName();
  }
  private showName(): void {
    this.ui.lbl_chatname.text = getConversationTitle(this._friendId);
  }
  /** Called when the friend list has changed: new names, new friends, removed friends. */
  private onFriendsChanged(): void {
    if (this._tabIndex === ChatTab.private) this.refreshConversations();
    this.refreshControls();
  }
  private refreshConversations(): void {
    this._conversations.updateFriends();
    // A removed friend stays selected, so that the player's draft isn't sent to someone else.
    if (!this._friendId) this.selectOldestConversation();
    this.showName();
    this._conversations.select(this._friendId);
  }
  private refreshControls(): void {
    const { ui } = this;
    const isPrivate = this._tabIndex === ChatTab.private;
    const hasNoConversations = this._conversations.uids.length === 0 && !this._friendId;
    ui.img_noMsg.visible = isPrivate ? hasNoConversations : this._publicMessages.isEmpty;
    // The friend's name, with its background and the line next to the conversations.
    ui.p_line.visible = ui.p_di.visible = ui.lbl_chatname.visible = isPrivate && this._friendId > 0;
    ui.btn_delMsg.visible = isPrivate && this._conversations.uids.includes(this._friendId);
    // The selected conversation is read now, which also affects the badges of other screens.
    chatService().fire('CHAT_REDTIP');
    const button = ui.gp_channel.getChildAt(ChatTab.private) as ChatChannelButton | null;
    if (button) button.comp_redPoint.visible = chatService().isShowRed();
    this.restoreUnsentText();
  }
  private showEmojiPanel(isShown: boolean): void {
    this.ui.showEmojiPanel.selectedState = isShown ? 'shown' : 'hidden';
  }

  private onMessage(): void {
    const message = chatService().getLastChatInfo();
    if (!message) return;
    if (message.channel === ChatChannel.PRIVATE) {
      if (this._tabIndex === ChatTab.private) this.addPrivate(message);
    } else if (message.channel === CHAT_TABS[this._tabIndex].channel) this._publicMessages.add(message);
    this.refreshControls();
  }
  private addPrivate(message: ChatInfoItem): void {
    const { userUID: uid = 0, nickName = '' } = friendOf(message) ?? {};
    // The friend may have changed the name since the friend list was loaded.
    const friend = friendService().getUserById(uid);
    if (friend) friend.nickName = nickName;
    this._conversations.addOrUpdate(uid);
    if (!this._friendId) {
      this.selectOldestConversation();
      return;
    }
    if (uid === this._friendId) {
      chatService().changeRedTip(message); // Marks the message as read.
      this._privateMessages.add(message);
      this.showName();
    }
    this._conversations.select(this._friendId);
  }
  private onDelete(): void {
    // Ignore double clicks, which would delete the next conversation, too.
    if (getTimer() - this._lastDeleteTime < DELETE_COOLDOWN_MS) return;
    this._lastDeleteTime = getTimer();
    chatService().deletePrivateMsg(this._friendId);
    // Continues with the friend with the highest ID, which doesn't depend on the latest messages.
    const nextFriendId = Math.max(0, ...this._conversations.uids.filter((uid) => uid !== this._friendId));
    // Shows only this conversation, because showing another one would mark it as read.
    if (nextFriendId > 0) this.openConversation(nextFriendId);
    else this.showTab(ChatTab.private);
  }

  // ---- Sending

  private onSend(): void {
    if (!isUnlockedOrShowToast(FeatureId.ChatInput)) return;
    const text = this.ui.txt_content.text.slice(0, this.ui.txt_content.maxLength);
    const tab = this._tabIndex;
    if (!text) showPlainToast('请输入内容');
    else if (/^ +$/.test(text)) showPlainToast('请输入正确的文本');
    else if (chatService().checkChatCd(tab)) {
      chatService().addChatCd(tab);
      // Ignores the second half of a double tap, which would show an error.
      LayerManager.instance.stage.pointer.invalidateTarget(this.ui.btn_send.node);
      this.checkAndSend(this.createMessage(text));
    }
  }
  /** Creates a message of the player for the open conversation. */
  private createMessage(text: string): ChatInfoItem {
    return ChatInfoItem.fromChatInfo({
      channel: CHAT_TABS[this._tabIndex].channel,
      msg: text,
      senderInfo: serviceOf('UserDataService').userInfoData,
      recverInfo: UserInfoData.fromObject({ userUID: this._friendId }),
    });
  }
  /** Checks a message and sends it, even if the player has opened another conversation by then. */
  private checkAndSend(message: ChatInfoItem): void {
    const { msg: text, channel } = message;
    const emoji = chatService().checkIsEmoji(text);
    const row = emoji ? ChatData.emojiMap(emoji) : undefined;
    if (row && !isEmojiOwned(row)) {
      showPlainToast('暂未拥有该表情包');
      return;
    }
    const receiverError = channel === ChatChannel.PRIVATE ? findReceiverError(getFriendUid(message)) : null;
    if (receiverError) {
      showPlainToast(receiverError);
      return;
    }
    this.ui.txt_content.text = '';
    // Banned players aren't told.
    if (chatService().checkChatForbid()) return;
    this._sendingMessages.push(message);
    this.getMessageList(message).add(message);
    this.refreshControls();
    if (emoji && text === chatService().getEmojiText(emoji)) this.send(message);
    else this.checkText(message);
  }
  /** Sends or rejects a message after the platform's first answer, or after `TEXT_CHECK_TIMEOUT_MS`. */
  private checkText(message: ChatInfoItem): void {
    let isChecked = false;
    const finishCheck = (error: string | null): void => {
      if (isChecked) return;
      isChecked = true;
      if (error) this.reject(message, error);
      else this.send(message);
    };
    setTimeout(() => finishCheck(SENDING_ERROR), TEXT_CHECK_TIMEOUT_MS);
    RandomNameUtils.checkMsgValid(message.msg, CHAT_TEXT_CHECK, (code) =>
      finishCheck(code === 0 ? null : '您输入的内容包含敏感信息'),
    );
  }
  private send(message: ChatInfoItem): void {
    const { msg: text, channel } = message;
    const onResponse = (result: number): void => {
      if (result !== 0) this.reject(message, SENDING_ERROR);
      // The server has sent the message before its reply, so the chat already contains it.
      else this.removeSending(message);
    };
    const content = [text, /* chatType */ 0, /* chatExt */ '', onResponse] as const;
    if (channel === ChatChannel.PRIVATE) chatService().sendPrivateChat(getFriendUid(message), ...content);
    else chatService().sendPublicChat(channel, ...content);
  }
  private reject(message: ChatInfoItem, reason: string): void {
    showPlainToast(reason);
    this._unsentMessages.push(message);
    this.removeSending(message);
  }
  private removeSending(message: ChatInfoItem): void {
    this._sendingMessages = this._sendingMessages.filter((other) => other !== message);
    if (!this.isShow) return;
    this.getMessageList(message).remove(message);
    this.refreshControls();
  }
  /** Empties the input field. `restoreUnsentText` returns the text when its conversation is open again. */
  private storeDraft(): void {
    const { txt_content: input } = this.ui;
    if (!input.text) return;
    this._unsentMessages.unshift(this.createMessage(input.text));
    input.text = '';
  }
  /** Returns an unsent text to the input field, once its conversation is open and the field is empty. */
  private restoreUnsentText(): void {
    const { txt_content: input } = this.ui;
    const message = this._unsentMessages.find((unsent) => this.isInConversation(unsent));
    if (!message || input.text || input.node.isComposing) return;
    input.text = message.msg;
    this._unsentMessages = this._unsentMessages.filter((other) => other !== message);
  }

  /** Returns whether a message of the player belongs to the open conversation. */
  private isInConversation(message: ChatInfoItem): boolean {
    return message.channel === CHAT_TABS[this._tabIndex].channel && getFriendUid(message) === this._friendId;
  }
  private getSendingMessages(): ChatInfoItem[] {
    return this._sendingMessages.filter((message) => this.isInConversation(message));
  }
  private getMessageList({ channel }: ChatInfoItem): MessageList {
    return channel === ChatChannel.PRIVATE ? this._privateMessages : this._publicMessages;
  }
}
export const ChatModule = screenModule(ChatCntlr);
