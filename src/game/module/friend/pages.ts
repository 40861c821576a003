// The pages of the friends' screen.

import { getTimer } from '../../../base/getTimer';
import { FriendData } from '../../../data/featureData';
import { ModuleId } from '../../../data/features';
import { GiftOp } from '../../../data/social';
import type { UIList } from '../../../engine/ui/uiList';
import { bindBadge } from '../../badges/badgeTree';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import { friendService, playersOf } from '../../comp/playerCells';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import type { FriendInfoItem } from '../../services/social/friendService';
import { FriendAddPage, FriendBlacklistPage, FriendListPage } from '../../ui/Friend';
import { CL_ListComp } from '../../utils/clListComp';
import { showPlainTip } from '../../utils/tips';
import { FriendCellKind, type M_FriendInfoCell } from './friendCell';

const REFRESH_COOLDOWN_MS = 5000;

type PlayerList = CL_ListComp<FriendInfoItem, M_FriendInfoCell>;
const createPlayerList = (list: UIList, kind: number): PlayerList =>
  new CL_ListComp(list, [], null, (person: FriendInfoItem, cell: M_FriendInfoCell) =>
    cell.cntlr.refreshCell(kind, person),
  );

class ListPageCntlr extends CompCntlr<FriendListPage> {
  private _people!: PlayerList;

  protected override onInited(): void {
    const ui = this._ui;
    this._people = createPlayerList(ui.list_friend, FriendCellKind.friend);
    bindBadge(ui.btn_get.comp_redPoint, 'FRIENDPHYSICAL');
    ui.btn_get.onClick(() => GameModuleMgr.me.openModule(ModuleId.FriendPhysical));
    ui.btn_give.onClick(this.onGive, this);
  }
  protected override onRefresh(): void {
    const ui = this._ui;
    const { receiveTimes, giveMax } = FriendData.basicCfg;
    const people = playersOf(friendService().myFriendList).sort((a, b) => a.offlineTime - b.offlineTime);
    this._people.refresh(people);
    ui.ctrl.selectedIndex = people.length > 0 ? 0 : 1;
    ui.btn_give.grayed = friendService().hasGivenAll || !people.some(({ sendState }) => sendState === 0);
    ui.txt_get.text = `今日可领取:${friendService().recivedCount}/${receiveTimes}`;
    ui.txt_give.text = `今日可赠送:${friendService().giveCount}/${giveMax}`;
  }
  private onGive(): void {
    if (friendService().hasGivenAll) showPlainTip('今日赠送体力次数已达上限');
    else if (this._people.data.some(({ sendState }) => sendState === 0))
      friendService().manageFriendReward(true, GiftOp.give, undefined, () => showPlainTip('成功赠送体力'));
  }
}
export class M_FriendListPage extends withCntlr(FriendListPage, ListPageCntlr) {}

class AddPageCntlr extends CompCntlr<FriendAddPage> {
  private _people!: PlayerList;
  private _askedAt = Number.NEGATIVE_INFINITY;

  protected override onInited(): void {
    const ui = this._ui;
    this._people = createPlayerList(ui.list_player, FriendCellKind.candidate);
    bindBadge(ui.btn_addMe.comp_redPoint, 'FRIENDAPPLY');
    ui.btn_addMe.onClick(() => GameModuleMgr.me.openModule(ModuleId.FriendApply));
    ui.btn_refresh.onClick(() => this.reqSuggestPlayers(true));
    ui.btn_find.onClick(this.onFind, this);
  }
  protected override onRefresh(): void {
    this._people.refresh(friendService().adviseFriendInfo);
  }
  /** Asks for other players to suggest, but not too often. Only a player who has pressed the button is told so. */
  reqSuggestPlayers(pressed: boolean): void {
    this._ui.txt_input.text = '';
    const now = getTimer();
    if (now - this._askedAt < REFRESH_COOLDOWN_MS) {
      if (pressed) showPlainTip('请求过于频繁,请稍后再试');
      return;
    }
    this._askedAt = now;
    friendService().getSuggestFriendsFromServer(() => this.onRefresh());
  }
  private onFind(): void {
    const text = this._ui.txt_input.text?.trim();
    if (!text) showPlainTip('请输入查询信息');
    else
      friendService().findFriend(text, (found) => {
        if (found.length > 0) this._people.refresh(found);
        else showPlainTip('未查询到符合条件的玩家');
      });
  }
}
export class M_FriendAddPage extends withCntlr(FriendAddPage, AddPageCntlr) {}

class BlacklistCntlr extends CompCntlr<FriendBlacklistPage> {
  private _people!: PlayerList;

  protected override onInited(): void {
    this._people = createPlayerList(this._ui.list_black, FriendCellKind.blocked);
  }
  protected override onRefresh(): void {
    const people = playersOf(friendService().blackFriendList);
    this._people.refresh(people);
    this._ui.ctrl.selectedIndex = people.length > 0 ? 0 : 1;
  }
}
export class M_FriendBlacklistPage extends withCntlr(FriendBlacklistPage, BlacklistCntlr) {}
