// Chat rows: messages of players, system messages, and timestamps.

import { BadWordChecker } from '../../../base/badWords';
import { DateUtil } from '../../../base/dateUtil';
import { ChatData } from '../../../data/featureData';
import type { EmojiRow } from '../../../data/rows';
import { ChatChannel, SYSTEM_MESSAGE_TYPE } from '../../../data/social';
import { ScrollEvent } from '../../../engine/ui/scrollPane';
import type { UIComponent } from '../../../engine/ui/uiComponent';
import { ZoneUtils } from '../../../projectCore/net/zoneUtils';
import type { ChatInfoItem } from '../../../protocol/records/chatInfoItem';
import { UserInfo } from '../../../protocol/records/userInfo';
import type { UserInfoData } from '../../../protocol/records/userInfoData';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { showProfile } from '../../comp/playerCells';
import { CC_HeadFrameComp, getProfilePicture } from '../../comp/profilePicture';
import { serviceOf } from '../../registry/serviceMgr';
import { isOwnMessage } from '../../services/social/genChatService';
import { ChatTimeItemSkin, EmotionItemSkin, PlayerChatItemSkin, SysChatItemSkin } from '../../ui/Chat';
import { ImagePathUtils } from '../../utils/imagePathUtils';

export const chatService = () => serviceOf('ChatService');

/** Horizontal space for the profile picture, on the sender's side of a message. */
const PROFILE_PICTURE_SPACE = 130;
/** Minimum space on the other side of a message. */
const MESSAGE_MARGIN_PX = 56;
const PROFILE_PICTURE_SIZE = 82;
const PROFILE_PICTURE_MARGIN = 12;
const NAME_X = 112;
const BUBBLE_PADDING = { x: 18, y: 13 } as const;
/** Space below the profile picture, if it is higher than the text. */
const PROFILE_PICTURE_GAP_PX = 8;
/** Space below the text, if it is higher than the profile picture. */
const BUBBLE_GAP_PX = 4;
const EMOJI_HEIGHT = 122;
/** `frameRate` of emojis without animation. */
const NO_ANIMATION = -1;
/** Opacity of messages that are being sent. */
const SENDING_OPACITY = 0.5;
/** Width of animated emojis at scale 1. */
const EMOJI_WIDTH = 100;

/** True for the player's messages until the server, which sets the time, confirms them. */
const isSending = ({ sendTime }: ChatInfoItem): boolean => sendTime === 0;

const getServerName = ({ subZoneId }: UserInfoData): string =>
  ZoneUtils.zoneList?.find(({ zoneId }) => zoneId === subZoneId)?.zoneName ?? '';

/** Returns the name above a message. In the cross-server channel it includes the server. */
function formatSenderName({ channel, senderInfo }: ChatInfoItem, isOwn: boolean): string {
  const name = senderInfo?.nickName ?? '';
  // The protocol also allows negative channel numbers, with the same meaning. This server sends none.
  const serverName =
    Math.abs(channel) === ChatChannel.CROSS_SERVER && senderInfo ? getServerName(senderInfo) : '';
  if (!serverName) return name;
  return isOwn ? `(${serverName})${name}` : `${name}(${serverName})`;
}

/** Scales an emoji to the size of its component, in the panel and in messages. */
class EmojiCntlr extends ComponentCntlr<EmotionItemSkin, EmojiRow> {
  private _animation: AnimAvatarWrapper | null = null;

  protected override onRefresh(): void {
    const { emoji, displayObject, width, height } = this._ui;
    const { emotionsRes, frameRate } = this._data;
    this.removeAnimation();
    if (frameRate === NO_ANIMATION) {
      emoji.url = ImagePathUtils.getEmojiImg(emotionsRes);
      return;
    }
    emoji.url = '';
    const path = ImagePathUtils.getAniMcPath('emoji', `${emotionsRes}_mc`);
    this._animation = new AnimAvatarWrapper().setAnimAvatar('mc', path, 'emoji');
    this._animation.x = width / 2;
    this._animation.y = height / 2;
    this._animation.scaleX = this._animation.scaleY = width / EMOJI_WIDTH;
    displayObject.addChild(this._animation);
  }
  private removeAnimation(): void {
    this._animation?.destroy();
    this._animation = null;
  }
  protected override onDispose(): void {
    this.removeAnimation();
  }
}
export class EmotionItem extends withCntlr(EmotionItemSkin, EmojiCntlr) {}

/** Message of a player, with the profile picture and name of the sender. The player's own messages are mirrored. */
class PlayerMessageCntlr extends ComponentCntlr<PlayerChatItemSkin, ChatInfoItem> {
  protected override onInited(): void {
    this._ui.sp_roleHead.onClick(() => {
      const uid = this._data.senderInfo?.userUID;
      if (uid && uid !== UserInfo.userUID) showProfile(uid);
    });
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { senderInfo, msg } = this._data;
    const isOwn = isOwnMessage(this._data);
    ui.gp_cont.alpha = ui.img_emoji.alpha = isSending(this._data) ? SENDING_OPACITY : 1;
    ui.ctrl.selectedState = isOwn ? 'own' : 'other';
    ui.lbl_name.text = isSending(this._data) ? '发送中…' : formatSenderName(this._data, isOwn);
    ui.lbl_name.align = isOwn ? 'right' : 'left';
    if (senderInfo) CC_HeadFrameComp.of(ui.sp_roleHead).refresh(getProfilePicture(senderInfo));
    ui.sp_roleHead.x = this.getX(PROFILE_PICTURE_MARGIN, PROFILE_PICTURE_SIZE);
    ui.lbl_name.x = this.getX(NAME_X, ui.lbl_name.width);

    const emoji = chatService().checkIsEmoji(msg);
    ui.img_emoji.visible = emoji > 0;
    ui.gp_cont.visible = emoji === 0;
    if (emoji > 0) this.showEmoji(ChatData.emojiMap(emoji)!);
    else this.showText(BadWordChecker.replace(msg));
  }
  /** Returns the position of an element at this distance from the sender's side: right for the player, else left. */
  private getX(distance: number, width: number): number {
    return isOwnMessage(this._data) ? this._ui.width - distance - width : distance;
  }
  private showEmoji(emoji: EmojiRow): void {
    const { img_emoji } = this._ui;
    EmotionItem.of(img_emoji).refresh(emoji);
    img_emoji.x = this.getX(NAME_X, img_emoji.width);
    this._ui.height = EMOJI_HEIGHT;
  }
  /** Fits the bubble to the text, up to the maximum width. */
  private showText(text: string): void {
    const { txt_content: label, img_bg, width } = this._ui;
    const maxWidth = width - PROFILE_PICTURE_SPACE - MESSAGE_MARGIN_PX;
    label.autoSize = 'both';
    label.text = text;
    if (label.width > maxWidth) {
      label.autoSize = 'height';
      label.width = maxWidth;
      label.text = text; // Measures the text again, now with line breaks.
    }
    label.x = this.getX(PROFILE_PICTURE_SPACE, label.width);
    img_bg.x = label.x - BUBBLE_PADDING.x;
    img_bg.setSize(label.width + 2 * BUBBLE_PADDING.x, label.height + 2 * BUBBLE_PADDING.y);
    this._ui.height = Math.max(
      PROFILE_PICTURE_SIZE + PROFILE_PICTURE_GAP_PX,
      img_bg.y + img_bg.height + BUBBLE_GAP_PX,
    );
  }
}
export class PlayerChatItem extends withCntlr(PlayerChatItemSkin, PlayerMessageCntlr) {}

/** Type of the system messages of a union, which is a guild. */
const UNION_CHAT_TYPE = 2;
/** Space above and below a system message, together. */
const SYSTEM_PADDING_PX = 30;

/** A message of the system or of a union, without a sender. */
class SystemMessageCntlr extends ComponentCntlr<SysChatItemSkin, ChatInfoItem> {
  protected override onRefresh(): void {
    const ui = this._ui;
    ui.txt_content.text = this._data.msg;
    ui.img_union.visible = this._data.chatType === UNION_CHAT_TYPE;
    ui.img_sys.visible = !ui.img_union.visible;
    ui.img_bg.height = ui.txt_content.height + SYSTEM_PADDING_PX;
    ui.height = ui.img_bg.height;
  }
}
export class SysChatItem extends withCntlr(SysChatItemSkin, SystemMessageCntlr) {}

/** Timestamp between two messages, with the date unless it is today. */
class TimestampCntlr extends ComponentCntlr<ChatTimeItemSkin, number> {
  protected override onRefresh(): void {
    const today = new Date(DateUtil.getServerTimeInMs()).toDateString();
    const time = new Date(this._data);
    const padNumbers = (...values: number[]): string[] =>
      values.map((value) => String(value).padStart(2, '0'));
    const timeText = padNumbers(time.getHours(), time.getMinutes(), time.getSeconds()).join(':');
    const dateText = padNumbers(time.getMonth() + 1, time.getDate()).join('/');
    this._ui.txt_time.text = time.toDateString() === today ? timeText : `${dateText}  ${timeText}`;
  }
}
export class ChatTimeItem extends withCntlr(ChatTimeItemSkin, TimestampCntlr) {}

const FIRST_Y = 10;
const ROW_GAP_PX = 15;
/** Pause between two messages after which a timestamp is added. */
const TIMESTAMP_GAP_MS = 120_000;

/** Above `MAX_ROWS` rows, the oldest are removed until `ROWS_AFTER_CLEANUP` remain. */
const MAX_ROWS = 100;
const ROWS_AFTER_CLEANUP = 50;

/** A scrollable list of messages that initially shows its end. */
export class MessageList {
  private _nextY = FIRST_Y;
  private _lastTime = 0;
  /** Messages that are added once the player scrolls to the end, because the list is full. */
  private _pendingMessages: ChatInfoItem[] = [];

  constructor(private readonly _panel: UIComponent) {
    _panel.on(ScrollEvent.SCROLL, this.onScroll, this);
  }
  get isEmpty(): boolean {
    return this._panel.numChildren === 0;
  }
  show(messages: readonly ChatInfoItem[]): void {
    // Discard the pending messages first: emptying the panel scrolls it, which would add them.
    this._pendingMessages = [];
    this._panel.removeChildren(0, -1, /* dispose */ true);
    this._nextY = FIRST_Y;
    this._lastTime = 0;
    for (const message of messages) this.appendMessage(message);
    this.scrollToEnd();
  }
  /** Adds a message. Scrolls to it if the end was visible or if the player has just written it. */
  add(message: ChatInfoItem): void {
    const scrollsToEnd = this.isAtEnd || isSending(message);
    this._pendingMessages.push(message);
    if (scrollsToEnd || this._panel.numChildren < MAX_ROWS) this.appendPending();
    if (scrollsToEnd) this.scrollToEnd();
    this.dropOldest();
  }
  /** Removes a message, and closes the gap. The visible rows don't move if it was above them. */
  remove(message: ChatInfoItem): void {
    const { children, scrollPane: pane } = this._panel;
    const index = children.findIndex((row) => (row as PlayerChatItem).cntlr.data === message);
    if (index < 0) return;
    const removedHeight = children[index].height + ROW_GAP_PX;
    const rowsBelow = children.slice(index + 1);
    if (pane && children[index].y < pane.posY) pane.followContentShift(0, -removedHeight);
    // Moved last, because a shorter list can scroll to its end, which adds the pending messages and drops the oldest.
    this._nextY -= removedHeight;
    this._panel.removeChildren(index, index, /* dispose */ true);
    for (const row of rowsBelow) row.y -= removedHeight;
  }
  private get isAtEnd(): boolean {
    const pane = this._panel.scrollPane;
    return !pane || pane.posY >= pane.maxY - ROW_GAP_PX;
  }
  private onScroll(): void {
    if (this._pendingMessages.length === 0 || !this.isAtEnd) return;
    this.appendPending();
    this.dropOldest();
  }
  private appendPending(): void {
    const newestMessages = this._pendingMessages.slice(-ROWS_AFTER_CLEANUP);
    this._pendingMessages = [];
    for (const message of newestMessages) this.appendMessage(message);
  }
  /** Removes the oldest rows above the visible ones, which don't move. */
  private dropOldest(): void {
    const { children, scrollPane: pane } = this._panel;
    if (!pane || children.length <= MAX_ROWS) return;
    const firstVisibleIndex = children.findIndex((row) => row.y + row.height > pane.posY);
    const count = Math.min(firstVisibleIndex, children.length - ROWS_AFTER_CLEANUP);
    if (count <= 0) return;
    const removedHeight = children[count].y - FIRST_Y;
    pane.followContentShift(0, -removedHeight);
    this._panel.removeChildren(0, count - 1, /* dispose */ true);
    for (const row of this._panel.children) row.y -= removedHeight;
    this._nextY -= removedHeight;
  }
  private scrollToEnd(): void {
    this._panel.scrollPane?.scrollToBottom();
  }

  private appendMessage(message: ChatInfoItem): void {
    if (message.sendTime - this._lastTime > TIMESTAMP_GAP_MS) {
      this._lastTime = message.sendTime;
      this.appendRow(ChatTimeItem.createInstance()!, message.sendTime);
    }
    const isSystemMessage = message.msgType === SYSTEM_MESSAGE_TYPE;
    const row = isSystemMessage ? SysChatItem.createInstance()! : PlayerChatItem.createInstance()!;
    this.appendRow(row, message);
  }
  private appendRow<D>(row: UIComponent & { cntlr: { refresh(data: D): void } }, data: D): void {
    row.width = this._panel.width;
    row.cntlr.refresh(data);
    row.setXY(0, this._nextY);
    this._panel.addChild(row);
    this._nextY += row.height + ROW_GAP_PX;
  }
}
