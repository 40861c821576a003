// The player's conversations with friends, latest first.

import type { UIComponent } from '../../../engine/ui/uiComponent';
import type { ChatInfoItem } from '../../../protocol/records/chatInfoItem';
import type { UserInfoData } from '../../../protocol/records/userInfoData';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { CC_HeadFrameComp, getProfilePicture } from '../../comp/profilePicture';
import { friendService } from '../../services/social/friendService';
import { PrivateChatItemSkin } from '../../ui/Chat';
import { chatService, isOwnMessage } from './messageRows';

const ROW_GAP_PX = 4;

/** Returns the other player in a private conversation. */
export function friendOf(message: ChatInfoItem): UserInfoData | null {
  const { recverInfo: receiver, senderInfo: sender } = message;
  return isOwnMessage(message) ? receiver : sender;
}

/** Row with the friend of a conversation, and a badge for unread messages. `_data` is the latest message. */
class ConversationCntlr extends ComponentCntlr<PrivateChatItemSkin, ChatInfoItem> {
  protected override onRefresh(): void {
    const friend = friendOf(this._data);
    this._ui.lbl_name.text =
      friendService().getUserById(friend?.userUID ?? 0)?.nickName ?? friend?.nickName ?? '';
    if (friend) CC_HeadFrameComp.of(this._ui.sp_roleHead).refresh(getProfilePicture(friend));
    this._ui.img_red.visible = !isOwnMessage(this._data) && this._data.isRedTip;
  }
}
export class PrivateChatItem extends withCntlr(PrivateChatItemSkin, ConversationCntlr) {}

/** Lists the conversations with friends. */
export class ConversationList {
  /** Rows by the ID of the friend. */
  private _rows = new Map<number, PrivateChatItem>();

  constructor(
    private readonly _panel: UIComponent,
    private readonly _openCallback: (uid: number) => void,
  ) {}
  /** Friend IDs in the order of the rows. */
  get uids(): number[] {
    return [...this._rows.keys()];
  }
  rebuild(): void {
    this._panel.removeChildren(0, -1, /* dispose */ true);
    const friendIds = new Set(friendService().myFriendList);
    const latestMessages = [...chatService().getPrivateChatInfoFromLocal()]
      .flatMap(([uid, messages]) => {
        const message = messages.at(-1);
        return message && friendIds.has(uid) ? { uid, message } : [];
      })
      .sort((a, b) => b.message.sendTime - a.message.sendTime);
    this._rows = new Map(latestMessages.map(({ uid, message }, i) => [uid, this.createRow(uid, message, i)]));
  }
  /** Shows the latest message of a conversation. Rows don't move under the pointer: new conversations come last. */
  addOrUpdate(uid: number): void {
    const message = chatService().getPrivateChatInfoFromLocal().get(uid)?.at(-1);
    const row = this._rows.get(uid);
    if (!message) return;
    if (row) row.cntlr.refresh(message);
    else if (friendService().myFriendList.includes(uid))
      this._rows.set(uid, this.createRow(uid, message, this._rows.size));
  }
  /** Adds rows of new friends, and removes those of former ones. The remaining rows keep their order. */
  updateFriends(): void {
    const { myFriendList } = friendService();
    for (const [uid, row] of this._rows)
      if (myFriendList.includes(uid)) row.cntlr.refresh(row.cntlr.data);
      else {
        this._rows.delete(uid);
        row.dispose();
      }
    for (const uid of myFriendList) if (!this._rows.has(uid)) this.addOrUpdate(uid);
    for (const [i, row] of [...this._rows.values()].entries()) row.setXY(0, i * (row.height + ROW_GAP_PX));
  }
  private createRow(uid: number, message: ChatInfoItem, index: number): PrivateChatItem {
    const row = PrivateChatItem.createInstance()!;
    row.cntlr.refresh(message);
    row.setXY(0, index * (row.height + ROW_GAP_PX));
    row.onClick(() => this._openCallback(uid));
    this._panel.addChild(row);
    return row;
  }
  /** Highlights a conversation and hides its badge, because its messages are read. */
  select(selectedUid: number): void {
    for (const [uid, row] of this._rows)
      row.ctrl.selectedState = uid === selectedUid ? 'selected' : 'unselected';
    const row = this._rows.get(selectedUid);
    if (row) row.img_red.visible = false;
  }
}
