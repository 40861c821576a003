// The pages of the friends dialog.

import { getTimer } from '../../../base/getTimer';
import { FriendData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { GiftOp } from '../../../data/social';
import type { UIList } from '../../../engine/ui/uiList';
import { bindBadge } from '../../badges/badgeTree';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { findPlayersByIds } from '../../comp/playerCells';
import { createVirtualList } from '../../comp/virtualList';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { RequestScope } from '../../services/requestScope';
import { canSendGift, type FriendInfoItem, friendService } from '../../services/social/friendService';
import { FriendAddPage, FriendBlacklistPage, FriendListPage } from '../../ui/Friend';
import type { CL_ListComp } from '../../utils/clListComp';
import { showPlainToast } from '../../utils/toasts';
import type { FriendCellKind, M_FriendInfoCell } from './friendCell';

const REFRESH_COOLDOWN_MS = 5000;

type PlayerList = CL_ListComp<FriendInfoItem, M_FriendInfoCell>;
const createPlayerList = (list: UIList, kind: FriendCellKind): PlayerList =>
  createVirtualList(list, (player: FriendInfoItem, cell: M_FriendInfoCell) =>
    cell.cntlr.refreshCell(kind, player),
  );

/** The player's friends. */
class ListPageCntlr extends ComponentCntlr<FriendListPage> {
  private _playerList!: PlayerList;

  protected override onInited(): void {
    const ui = this._ui;
    this._playerList = createPlayerList(ui.list_friend, 'friend');
    bindBadge(ui.btn_get.comp_redPoint, 'FRIENDPHYSICAL');
    ui.btn_get.onClick(() => GameModuleMgr.me.openModule(FeatureId.FriendPhysical));
    ui.btn_give.onClick(this.giveStaminaToAll, this);
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { receiveTimes, giveMax } = FriendData.basicCfg;
    const players = findPlayersByIds(friendService().myFriendList).sort(
      (a, b) => a.offlineTime - b.offlineTime,
    );
    this._playerList.refresh(players);
    ui.ctrl.selectedState = players.length > 0 ? 'filled' : 'empty';
    ui.btn_give.grayed = friendService().hasReachedGivingLimit || !players.some(canSendGift);
    const { recivedCount: claimedCount, giveCount: sentCount } = friendService();
    ui.txt_get.text = `今日可领取:${claimedCount}/${receiveTimes}`;
    ui.txt_give.text = `今日可赠送:${sentCount}/${giveMax}`;
  }
  private giveStaminaToAll(): void {
    if (friendService().hasReachedGivingLimit) showPlainToast('今日赠送体力次数已达上限');
    else if (this._playerList.data.some(canSendGift))
      friendService().manageFriendReward(RequestScope.all, GiftOp.give, /* uid */ undefined, () =>
        showPlainToast('成功赠送体力'),
      );
  }
}
export class M_FriendListPage extends withCntlr(FriendListPage, ListPageCntlr) {}

/** Suggested players, and a search. */
class AddPageCntlr extends ComponentCntlr<FriendAddPage> {
  private _playerList!: PlayerList;
  private _lastRequestTime = Number.NEGATIVE_INFINITY;

  protected override onInited(): void {
    const ui = this._ui;
    this._playerList = createPlayerList(ui.list_player, 'suggested');
    bindBadge(ui.btn_addMe.comp_redPoint, 'FRIENDAPPLY');
    ui.btn_addMe.onClick(() => GameModuleMgr.me.openModule(FeatureId.FriendApply));
    ui.btn_refresh.onClick(() => this.reqSuggestPlayers(/* isManual */ true));
    ui.btn_find.onClick(this.onSearch, this);
  }
  protected override onRefresh(): void {
    this._playerList.refresh(friendService().adviseFriendInfo);
  }
  /**
   * Ends a search, and requests new suggestions, at most once per `REFRESH_COOLDOWN_MS`. Shows a message if the player
   * clicks earlier.
   */
  reqSuggestPlayers(isManual: boolean): void {
    this._ui.txt_input.text = '';
    const now = getTimer();
    if (now - this._lastRequestTime < REFRESH_COOLDOWN_MS) {
      if (isManual) showPlainToast('请求过于频繁,请稍后再试');
      return;
    }
    this._lastRequestTime = now;
    friendService().getSuggestFriendsFromServer(() => this.onRefresh());
  }
  private onSearch(): void {
    const text = this._ui.txt_input.text.trim();
    if (!text) showPlainToast('请输入查询信息');
    else
      friendService().findFriend(text, (players) => {
        if (players.length > 0) this._playerList.refresh(players);
        else showPlainToast('未查询到符合条件的玩家');
      });
  }
}
export class M_FriendAddPage extends withCntlr(FriendAddPage, AddPageCntlr) {}

/** Blocked players. */
class BlacklistCntlr extends ComponentCntlr<FriendBlacklistPage> {
  private _playerList!: PlayerList;

  protected override onInited(): void {
    this._playerList = createPlayerList(this._ui.list_black, 'blocked');
  }
  protected override onRefresh(): void {
    const players = findPlayersByIds(friendService().blackFriendList);
    this._playerList.refresh(players);
    this._ui.ctrl.selectedState = players.length > 0 ? 'filled' : 'empty';
  }
}
export class M_FriendBlacklistPage extends withCntlr(FriendBlacklistPage, BlacklistCntlr) {}
