// Unused so far: for a chat with more than one group of faces. Each `type` of their table gets a
// tab over them, with its first face.

import { ChatData } from '../../../data/featureData';
import type { ChatEmotionsSettingRow } from '../../../data/rows';
import { CompCntlr, registerComponents, withCntlr } from '../../comp/compCntlr';
import { recordList } from '../../comp/recordList';
import { type EmojiChatItemSkin, EmojiChatTypeItemSkin } from '../../ui/Chat';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { isEmojiOwned } from './chat';

class GroupCntlr extends CompCntlr<EmojiChatTypeItemSkin, number> {
  protected override onRefresh(): void {
    const [first] = ChatData.id2EmojiTypeCfgMap(this._data) ?? [];
    this._ui.img_icon.url = first ? ImagePathUtils.getEmojiImg(first.emotionsRes) : '';
    this._ui.img_locked.visible = Boolean(first) && !isEmojiOwned(first);
  }
}
/** The height that the tabs take of the room for faces. */
const TABS = 70;
export class EmojiChatTypeItem extends withCntlr(EmojiChatTypeItemSkin, GroupCntlr) {}

/** Called before the chat is built. */
export const bindFaceGroups = (): void => registerComponents(EmojiChatTypeItem);

/** Called once for each chat. Calls back with the faces of the group that is pressed. */
export function listFaceGroups(
  { gp_type, gp_list }: EmojiChatItemSkin,
  show: (faces: readonly ChatEmotionsSettingRow[]) => void,
): void {
  gp_type.height = TABS;
  gp_list.y += TABS;
  gp_list.height -= TABS;
  let current = 1;
  recordList(gp_type, EmojiChatTypeItem, false)
    .onClick((group) => {
      if (group === current) return;
      current = group;
      show(ChatData.id2EmojiTypeCfgMap(group) ?? []);
    })
    .refresh(ChatData.getEmojiTypeList());
}
