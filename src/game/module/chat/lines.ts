// Lines of a talk: what players say, what the kingdom says, and now and then the time.

import { BadWordChecker } from '../../../base/badWords';
import { DateUtil } from '../../../base/dateUtil';
import { ChatData } from '../../../data/featureData';
import type { ChatEmotionsSettingRow } from '../../../data/rows';
import { ChatChannel, SYSTEM_MESSAGE_TYPE } from '../../../data/social';
import { ScrollEvent } from '../../../engine/ui/scrollPane';
import type { UIComponent } from '../../../engine/ui/uiComponent';
import { ZoneUtils } from '../../../projectCore/net/zoneUtils';
import type { ChatInfoItem } from '../../../protocol/records/chatInfoItem';
import { UserInfo } from '../../../protocol/records/userInfo';
import type { UserInfoData } from '../../../protocol/records/userInfoData';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { CC_HeadFrameComp } from '../../comp/common/stars';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import { showProfile } from '../../comp/playerCells';
import { headRecordOf } from '../../comp/playerHead';
import { serviceOf } from '../../framework/serviceMgr';
import { ChatTimeItemSkin, EmotionItemSkin, PlayerChatItemSkin, SysChatItemSkin } from '../../ui/Chat';
import { ImagePathUtils } from '../../utils/imagePathUtils';

export const chatService = () => serviceOf('ChatService');

/** Room that stays free beside a line: for the head on one side, and a margin on the other. */
const HEAD_ROOM = 130;
const MARGIN = 56;
const HEAD_SIZE = 82;
const NAME_X = 112;
const PAD = { x: 18, y: 13 } as const;
const EMOJI_HEIGHT = 122;
/** The `frameRate` by which the table marks a face that doesn't move. */
const NO_ANIMATION = -1;
/** Width for which moving faces are drawn. */
const EMOJI_WIDTH = 100;

export const isOwnMessage = ({ senderInfo }: ChatInfoItem): boolean =>
  senderInfo?.userUID === UserInfo.userUID;

const zoneOf = ({ subZoneId }: UserInfoData): string =>
  ZoneUtils.zoneList?.find(({ zoneId }) => zoneId === subZoneId)?.zoneName ?? '';

/** The name above a line. Players of other zones have their zone in it. */
function formatSenderName({ channel, senderInfo }: ChatInfoItem, own: boolean): string {
  const name = senderInfo?.nickName ?? '';
  const zone = Math.abs(channel) === ChatChannel.CROSS && senderInfo ? zoneOf(senderInfo) : '';
  if (!zone) return name;
  return own ? `(${zone})${name}` : `${name}(${zone})`;
}

/** Shows a face as large as its place, in the panel and in lines. */
class EmotionCntlr extends CompCntlr<EmotionItemSkin, ChatEmotionsSettingRow> {
  private _clip: AnimAvatarWrapper | null = null;

  protected override onRefresh(): void {
    const { emoji, displayObject, width, height } = this._ui;
    const { emotionsRes, frameRate } = this._data;
    this.onDispose();
    const moves = frameRate !== NO_ANIMATION;
    emoji.url = moves ? '' : ImagePathUtils.getEmojiImg(emotionsRes);
    if (!moves) return;
    const path = ImagePathUtils.getAniMcPath('emoji', `${emotionsRes}_mc`);
    this._clip = new AnimAvatarWrapper().setAnimAvatar('mc', path, 'emoji');
    this._clip.x = width / 2;
    this._clip.y = height / 2;
    this._clip.scaleX = this._clip.scaleY = width / EMOJI_WIDTH;
    displayObject.addChild(this._clip);
  }
  protected override onDispose(): void {
    this._clip?.destroy();
    this._clip = null;
  }
}
export class EmotionItem extends withCntlr(EmotionItemSkin, EmotionCntlr) {}

class PlayerLineCntlr extends CompCntlr<PlayerChatItemSkin, ChatInfoItem> {
  protected override onInited(): void {
    this._ui.sp_roleHead.onClick(() => {
      const uid = this._data.senderInfo?.userUID;
      if (uid && uid !== UserInfo.userUID) showProfile(uid);
    });
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { senderInfo, msg } = this._data;
    const own = isOwnMessage(this._data);
    ui.ctrl.selectedIndex = own ? 1 : 0;
    ui.lbl_name.text = formatSenderName(this._data, own);
    ui.lbl_name.align = own ? 'right' : 'left';
    if (senderInfo) CC_HeadFrameComp.of(ui.sp_roleHead).refresh(headRecordOf(senderInfo));
    ui.sp_roleHead.x = own ? ui.width - HEAD_SIZE - 12 : 12;
    ui.lbl_name.x = own ? ui.width - NAME_X - ui.lbl_name.width : NAME_X;

    const emoji = chatService().checkIsEmoji(msg);
    ui.img_emoji.visible = emoji > 0;
    ui.gp_cont.visible = emoji === 0;
    if (emoji > 0) this.showEmoji(ChatData.emojiMap(emoji)!, own);
    else this.showText(BadWordChecker.replace(msg), own);
  }
  private showEmoji(emoji: ChatEmotionsSettingRow, own: boolean): void {
    const { img_emoji, width } = this._ui;
    EmotionItem.of(img_emoji).refresh(emoji);
    img_emoji.x = own ? width - NAME_X - img_emoji.width : NAME_X;
    this._ui.height = EMOJI_HEIGHT;
  }
  /** The bubble is as wide as its words, up to the room there is. */
  private showText(text: string, own: boolean): void {
    const { txt_content: words, img_bg, width } = this._ui;
    const room = width - HEAD_ROOM - MARGIN;
    words.autoSize = 'both';
    words.text = text;
    if (words.width > room) {
      words.autoSize = 'height';
      words.width = room;
      words.text = text;
    }
    words.x = own ? width - HEAD_ROOM - words.width : HEAD_ROOM;
    img_bg.x = words.x - PAD.x;
    img_bg.setSize(words.width + 2 * PAD.x, words.height + 2 * PAD.y);
    this._ui.height = Math.max(HEAD_SIZE + 8, img_bg.y + img_bg.height + 4);
  }
}
export class PlayerChatItem extends withCntlr(PlayerChatItemSkin, PlayerLineCntlr) {}

const UNION = 2;
class SystemLineCntlr extends CompCntlr<SysChatItemSkin, ChatInfoItem> {
  protected override onRefresh(): void {
    const ui = this._ui;
    ui.txt_content.text = this._data.msg;
    ui.img_union.visible = this._data.chatType === UNION;
    ui.img_sys.visible = !ui.img_union.visible;
    ui.img_bg.height = ui.txt_content.height + 30;
    ui.height = ui.img_bg.height;
  }
}
export class SysChatItem extends withCntlr(SysChatItemSkin, SystemLineCntlr) {}

class TimeLineCntlr extends CompCntlr<ChatTimeItemSkin, number> {
  protected override onRefresh(): void {
    const today = new Date(DateUtil.getServerTimeInMs()).toDateString();
    const time = new Date(this._data);
    const two = (...parts: number[]): string[] => parts.map((part) => String(part).padStart(2, '0'));
    const clock = two(time.getHours(), time.getMinutes(), time.getSeconds()).join(':');
    const day = two(time.getMonth() + 1, time.getDate()).join('/');
    this._ui.txt_time.text = time.toDateString() === today ? clock : `${day}  ${clock}`;
  }
}
export class ChatTimeItem extends withCntlr(ChatTimeItemSkin, TimeLineCntlr) {}

const FIRST_Y = 10;
const GAP = 15;
/** After a pause of this length the time is told between two lines. */
const TIMESTAMP_GAP_MS = 120_000;

/** With more than `MAX_ROWS` rows the oldest are removed, until `KEPT_ROWS` are left. */
const MAX_ROWS = 100;
const KEPT_ROWS = 50;

/** A panel that is filled from top to bottom and shows its end. */
export class MessageList {
  private _y = FIRST_Y;
  private _time = 0;
  /** Lines that wait while the panel is full and the player reads older ones, until he has come to the end. */
  private _later: ChatInfoItem[] = [];

  constructor(private readonly _panel: UIComponent) {
    _panel.on(ScrollEvent.SCROLL, this.onScroll, this);
  }
  get isEmpty(): boolean {
    return this._panel.numChildren === 0;
  }
  show(messages: readonly ChatInfoItem[]): void {
    // Lines that still wait belong to the talk before. They go first: the emptied panel would take them in.
    this._later = [];
    this._panel.removeChildren(0, -1, true);
    this._y = FIRST_Y;
    this._time = 0;
    for (const message of messages) this.append(message);
    this.showEnd();
  }
  /** Adds a line. The panel scrolls down to it, unless the player reads older lines. His own line he sees at once. */
  add(message: ChatInfoItem): void {
    const follows = this.isAtEnd || isOwnMessage(message);
    this._later.push(message);
    if (follows || this._panel.numChildren < MAX_ROWS) this.appendPending();
    if (follows) this.showEnd();
    this.dropOldest();
  }
  private get isAtEnd(): boolean {
    const pane = this._panel.scrollPane;
    return !pane || pane.posY >= pane.maxY - GAP;
  }
  private onScroll(): void {
    if (this._later.length === 0 || !this.isAtEnd) return;
    this.appendPending();
    this.dropOldest();
  }
  private appendPending(): void {
    for (const message of this._later.splice(0).slice(-KEPT_ROWS)) this.append(message);
  }
  /** Removes the oldest rows. Those that the player sees stay where they are. */
  private dropOldest(): void {
    const { children, scrollPane: pane } = this._panel;
    if (!pane || children.length <= MAX_ROWS) return;
    const seen = children.findIndex((line) => line.y + line.height > pane.posY);
    const count = Math.min(seen, children.length - KEPT_ROWS);
    if (count <= 0) return;
    const by = children[count].y - FIRST_Y;
    pane.contentShifted(0, -by);
    this._panel.removeChildren(0, count - 1, true);
    for (const line of this._panel.children) line.y -= by;
    this._y -= by;
  }
  private showEnd(): void {
    this._panel.scrollPane?.scrollBottom();
  }

  private append(message: ChatInfoItem): void {
    if (message.sendTime - this._time > TIMESTAMP_GAP_MS) {
      this._time = message.sendTime;
      this.place(ChatTimeItem.createInstance() as ChatTimeItem, message.sendTime);
    }
    const line = message.msgType === SYSTEM_MESSAGE_TYPE ? SysChatItem : PlayerChatItem;
    this.place(line.createInstance() as PlayerChatItem, message);
  }
  private place<D>(line: UIComponent & { cntlr: { refresh(data: D): void } }, data: D): void {
    line.width = this._panel.width;
    line.cntlr.refresh(data);
    line.setXY(0, this._y);
    this._panel.addChild(line);
    this._y += line.height + GAP;
  }
}
