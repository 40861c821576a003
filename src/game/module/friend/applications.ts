import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { EMPTY_LIST_HEIGHT, findPlayersByIds, showPlayerCell, showProfile } from '../../comp/playerCells';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { RequestScope } from '../../services/requestScope';
import { type FriendInfoItem, friendService } from '../../services/social/friendService';
import { FriendApplyBinder, FriendApplyCell, FriendApplyMain } from '../../ui/FriendApply';
import type { CL_ListComp } from '../../utils/clListComp';
import { showPlainToast } from '../../utils/toasts';
import { formatFriendCount, friendEvents } from './friend';

const respondToRequest = (uid: number, isAccepted: boolean, callback?: () => void): void =>
  friendService().manageFriendApply(RequestScope.single, isAccepted, uid, callback);
const respondToAllRequests = (isAccepted: boolean): void =>
  friendService().manageFriendApply(RequestScope.all, isAccepted);

/** A player with buttons to accept or reject the request. */
class RequestCellCntlr extends ComponentCntlr<FriendApplyCell, FriendInfoItem> {
  protected override onInited(): void {
    const ui = this._ui;
    ui.comp_head.onClick(() => showProfile(this._data.uid));
    ui.btn_add.onClick(() =>
      respondToRequest(this._data.uid, /* isAccepted */ true, () => showPlainToast('添加成功')),
    );
    ui.btn_remove.onClick(() => respondToRequest(this._data.uid, /* isAccepted */ false));
  }
  protected override onRefresh(): void {
    showPlayerCell(this._ui, this._data);
    this._ui.btn_add.grayed = friendService().isFull;
  }
}
class M_FriendApplyCell extends withCntlr(FriendApplyCell, RequestCellCntlr) {}

/** The dialog with players who have sent a friend request. */
export class FriendApplyCntlr extends PopupCntlr<FriendApplyMain> {
  private _playerList!: CL_ListComp<FriendInfoItem, M_FriendApplyCell>;

  constructor() {
    super(FriendApplyMain, { binder: FriendApplyBinder, logic: [M_FriendApplyCell] });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._playerList = createVirtualList(ui.list_apply, M_FriendApplyCell);
    const tryAnswerAll = (isAccepted: boolean): void => {
      if (friendService().applyFriendList.length === 0) showPlainToast('没有好友申请');
      else respondToAllRequests(isAccepted);
    };
    ui.btn_allOK.onClick(() => {
      if (friendService().isFull) showPlainToast('好友数量已达上限');
      else tryAnswerAll(/* isAccepted */ true);
    });
    ui.btn_allNO.onClick(() => tryAnswerAll(/* isAccepted */ false));
  }
  protected override onShow(): void {
    this.refreshView();
  }
  refreshView(): void {
    const players = findPlayersByIds(friendService().applyFriendList).sort(
      (a, b) => b.applyTime - a.applyTime,
    );
    this._playerList.refresh(players);
    this.ui.c1.selectedState = players.length > 0 ? 'filled' : 'empty';
    this.ui.btn_allNO.grayed = players.length === 0;
    this.ui.btn_allOK.grayed = players.length === 0 || friendService().isFull;
    this.fitHeight(this.ui.list_apply, EMPTY_LIST_HEIGHT);
    this.ui.txt_count.text = formatFriendCount();
  }
}
export const FriendApplyModule = screenModule(FriendApplyCntlr, friendEvents);
