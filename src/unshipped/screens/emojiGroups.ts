// For a chat with several groups of emojis. Each group gets a tab with its first emoji.

import { ChatData } from '../../data/featureData';
import type { EmojiRow } from '../../data/rows';
import { ComponentCntlr, registerComponents, withCntlr } from '../../game/comp/componentCntlr';
import { createNonVirtualList } from '../../game/comp/virtualList';
import { isEmojiOwned } from '../../game/module/chat/chat';
import { type EmojiChatItemSkin, EmojiChatTypeItemSkin } from '../../game/ui/Chat';
import { ImagePathUtils } from '../../game/utils/imagePathUtils';

/** Height of the tabs above the emojis. */
const TABS_HEIGHT = 70;

/** Tab of a group of emojis. The first one is its icon. */
class EmojiGroupCntlr extends ComponentCntlr<EmojiChatTypeItemSkin, number> {
  protected override onRefresh(): void {
    const [firstEmoji] = ChatData.id2EmojiTypeCfgMap(this._data) ?? [];
    this._ui.img_icon.url = firstEmoji ? ImagePathUtils.getEmojiImg(firstEmoji.emotionsRes) : '';
    this._ui.img_locked.visible = Boolean(firstEmoji) && !isEmojiOwned(firstEmoji);
  }
}
export class EmojiChatTypeItem extends withCntlr(EmojiChatTypeItemSkin, EmojiGroupCntlr) {}

/** Must be called before the chat is created. */
export const bindEmojiGroups = (): void => registerComponents(EmojiChatTypeItem);

/** Fills the tabs. `show` receives the emojis of the selected group. */
export function listEmojiGroups(
  { gp_type, gp_list }: EmojiChatItemSkin,
  show: (emojis: readonly EmojiRow[]) => void,
): void {
  gp_type.height = TABS_HEIGHT;
  gp_list.y += TABS_HEIGHT;
  gp_list.height -= TABS_HEIGHT;
  let currentGroup = 1;
  createNonVirtualList(gp_type, EmojiChatTypeItem)
    .onClick((group) => {
      if (group === currentGroup) return;
      currentGroup = group;
      show(ChatData.id2EmojiTypeCfgMap(group) ?? []);
    })
    .refresh(ChatData.getEmojiTypeList());
}
