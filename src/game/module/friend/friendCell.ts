import { HOUR_MS } from '../../../base/dateUtil';
import { FeatureId } from '../../../data/features';
import { FriendOp, GiftOp } from '../../../data/social';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { showPlayerCell, showProfile } from '../../comp/playerCells';
import { serviceOf } from '../../registry/serviceMgr';
import { openOutsideBattle } from '../../services/featureService';
import { isUnlockedOrShowToast } from '../../services/moduleOpenService';
import { RequestScope } from '../../services/requestScope';
import { canSendGift, type FriendInfoItem, friendService } from '../../services/social/friendService';
import { FriendInfoCell } from '../../ui/Friend';
import { showPlainToast } from '../../utils/toasts';

/** What a row shows. */
export type FriendCellKind = FriendInfoCell['typeCtrl']['selectedState'];
/** Index of the private tab in the chat. */
const PRIVATE_TAB = 2;
/** Delay before the chat opens, so that the greeting has arrived from the server. */
const CHAT_DELAY_MS = 200;
const DAY_MS = 24 * HOUR_MS;

function formatLastSeen(ms: number): string {
  if (ms >= DAY_MS) return `${Math.floor(ms / DAY_MS)}天前`;
  return ms >= HOUR_MS ? `${Math.floor(ms / HOUR_MS)}小时前` : '刚刚';
}

/** A row with a friend, a suggested player, or a blocked player. */
class FriendCellCntlr extends ComponentCntlr<FriendInfoCell, FriendInfoItem> {
  protected override onInited(): void {
    const ui = this._ui;
    ui.comp_head.onClick(() => {
      // Blocked players have no profile to open.
      if (ui.typeCtrl.selectedState !== 'blocked') showProfile(this._data.uid);
    });
    ui.btn_add.onClick(this.onAdd, this);
    ui.btn_chat.onClick(this.onChat, this);
    ui.btn_give.onClick(this.giveStamina, this);
    ui.btn_remove.onClick(() => friendService().changeFriendRelation(this._data.uid, FriendOp.remove));
  }
  refreshCell(kind: FriendCellKind, player: FriendInfoItem): void {
    this._ui.typeCtrl.selectedState = kind;
    this.refresh(player);
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { uid, offlineTime } = this._data;
    showPlayerCell(ui, this._data);
    const canGive = canSendGift(this._data) && !friendService().hasReachedGivingLimit;
    ui.giveCtrl.selectedState = canGive ? 'available' : 'unavailable';
    ui.onlineCtrl.selectedState = offlineTime <= 0 ? 'online' : 'offline';
    ui.txt_offline.text = formatLastSeen(offlineTime);
    ui.addCtrl.selectedState = friendService().isApplyedUser(uid) ? 'requested' : 'addable';
    ui.btn_add.grayed = friendService().isFull;
  }

  private onAdd(): void {
    const player = this._data;
    const { uid } = player;
    const { blackFriendList, myFriendList, isFull } = friendService();
    if (blackFriendList.includes(uid)) showPlainToast('该玩家在黑名单中,请将其先移出黑名单');
    else if (myFriendList.includes(uid)) showPlainToast('该玩家已经是你的好友');
    else if (isFull) showPlainToast('好友数量已达上限');
    else
      friendService().changeFriendRelation(uid, FriendOp.apply, () => {
        if (this.isAwake && this._data === player) this._ui.addCtrl.selectedState = 'requested';
      });
  }
  private onChat(): void {
    if (!isUnlockedOrShowToast(FeatureId.Chat)) return;
    const { uid, headPhoto: headPh, headFrame, level } = this._data;
    serviceOf('ChatService').greet(uid);
    const chatData = { defaultChatType: PRIVATE_TAB, uid, headPh, headFrame, level };
    setTimeout(() => openOutsideBattle(FeatureId.Chat, chatData), CHAT_DELAY_MS);
  }
  private giveStamina(): void {
    const player = this._data;
    if (!canSendGift(player)) return;
    if (friendService().hasReachedGivingLimit) showPlainToast('今天赠送体力次数已用完');
    else
      friendService().manageFriendReward(RequestScope.single, GiftOp.give, player.uid, () => {
        if (this.isAwake && this._data === player) this._ui.giveCtrl.selectedState = 'unavailable';
      });
  }
}
export class M_FriendInfoCell extends withCntlr(FriendInfoCell, FriendCellCntlr) {}
