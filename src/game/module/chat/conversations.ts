// The player's conversations with friends, latest first.

import type { UIComponent } from '../../../engine/ui/uiComponent';
import type { ChatInfoItem } from '../../../protocol/records/chatInfoItem';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { CC_HeadFrameComp, getProfilePicture } from '../../comp/profilePicture';
import { friendService } from '../../services/social/friendService';
import { friendOf, isOwnMessage } from '../../services/social/genChatService';
import { PrivateChatItemSkin } from '../../ui/Chat';
import { chatService } from './messageRows';

const ROW_GAP_PX = 4;

/** Row with the friend of a conversation, and a badge for unread messages. `_data` is the latest message. */
class ConversationCntlr extends ComponentCntlr<PrivateChatItemSkin, ChatInfoItem> {
  protected override onRefresh(): void {
    const friend = friendOf(this._data);
    const listedFriend = friendService().getUserById(friend?.userUID ?? 0); // Has the current name.
    this._ui.lbl_name.text = listedFriend?.nickName ?? friend?.nickName ?? '';
    if (friend) CC_HeadFrameComp.of(this._ui.sp_roleHead).refresh(getProfilePicture(friend));
    this._ui.img_red.visible = !isOwnMessage(this._data) && this._data.isRedTip;
  }
}
export class PrivateChatItem extends withCntlr(PrivateChatItemSkin, ConversationCntlr) {}

/** Lists the conversations with friends. */
export class ConversationList {
  /** Rows by the ID of the friend. */
  private readonly _rows = new Map<number, PrivateChatItem>();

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
    this._rows.clear();
    const { myFriendList } = friendService();
    const latestMessages: { uid: number; message: ChatInfoItem }[] = [];
    for (const [uid, messages] of chatService().getPrivateChatInfoFromLocal()) {
      const message = messages.at(-1);
      if (message && myFriendList.includes(uid)) latestMessages.push({ uid, message });
    }
    latestMessages.sort((a, b) => b.message.sendTime - a.message.sendTime);
    for (const { uid, message } of latestMessages) this.addRow(uid, message);
  }
  /** Shows the latest message of a conversation. Rows don't move under the pointer: new conversations come last. */
  addOrUpdate(uid: number): void {
    const message = chatService().getPrivateChatInfoFromLocal().get(uid)?.at(-1);
    const row = this._rows.get(uid);
    if (!message) return;
    if (row) row.cntlr.refresh(message);
    else if (friendService().myFriendList.includes(uid)) this.addRow(uid, message);
  }
  /** Adds rows of new friends, and removes those of former ones. The remaining rows keep their order. */
  updateFriends(): void {
    const { myFriendList } = friendService();
    for (const [uid, row] of this._rows) {
      if (myFriendList.includes(uid)) {
        row.cntlr.refresh(row.cntlr.data); // The friend's name may have changed.
        continue;
      }
      this._rows.delete(uid);
      row.dispose();
    }
    // Closes the gaps that removed rows have left.
    for (const [index, row] of [...this._rows.values()].entries()) this.placeRow(row, index);
    for (const uid of myFriendList) if (!this._rows.has(uid)) this.addOrUpdate(uid);
  }
  private addRow(uid: number, message: ChatInfoItem): void {
    const row = PrivateChatItem.createInstance()!;
    row.cntlr.refresh(message);
    this.placeRow(row, this._rows.size);
    row.onClick(() => this._openCallback(uid));
    this._panel.addChild(row);
    this._rows.set(uid, row);
  }
  private placeRow(row: PrivateChatItem, index: number): void {
    row.setXY(0, index * (row.height + ROW_GAP_PX));
  }
  /** Highlights a conversation and hides its badge, because its messages are read. */
  select(selectedUid: number): void {
    for (const [uid, row] of this._rows)
      row.ctrl.selectedState = uid === selectedUid ? 'selected' : 'unselected';
    const row = this._rows.get(selectedUid);
    if (row) row.img_red.visible = false;
  }
}
