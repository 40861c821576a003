import { BonusItem } from '../../../base/bonus';
import { FriendData } from '../../../data/featureData';
import { GiftOp } from '../../../data/social';
import { bindBadge } from '../../badges/badgeTree';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { EMPTY_LIST_HEIGHT, findPlayersByIds, showPlayerCell, showProfile } from '../../comp/playerCells';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { RequestScope } from '../../services/requestScope';
import { canClaimGift, type FriendInfoItem, friendService } from '../../services/social/friendService';
import { FriendPhysicalBinder, FriendPhysicalCell, FriendPhysicalMain } from '../../ui/FriendPhysical';
import type { CL_ListComp } from '../../utils/clListComp';
import { showPlainToast } from '../../utils/toasts';
import { friendEvents } from './friend';

const LIMIT_REACHED_TEXT = '今日领取体力次数已用完';

/** A friend who has sent stamina, with a button to claim it. */
class GiftCellCntlr extends ComponentCntlr<FriendPhysicalCell, FriendInfoItem> {
  protected override onInited(): void {
    const ui = this._ui;
    ui.txt_count.text = `x${BonusItem.parseFromString(FriendData.basicCfg.rewards)?.count ?? 0}`;
    ui.comp_head.onClick(() => showProfile(this._data.uid));
    ui.btn_get.onClick(() => {
      if (friendService().hasReachedClaimLimit) showPlainToast(LIMIT_REACHED_TEXT);
      else
        friendService().manageFriendReward(RequestScope.single, GiftOp.receive, this._data.uid, () =>
          showPlainToast('领取成功'),
        );
    });
  }
  protected override onRefresh(): void {
    showPlayerCell(this._ui, this._data);
    this._ui.btnCtrl.selectedState = canClaimGift(this._data) ? 'claimable' : 'claimed';
    this._ui.btn_get.grayed = friendService().hasReachedClaimLimit;
  }
}
class M_FriendPhysicalCell extends withCntlr(FriendPhysicalCell, GiftCellCntlr) {}

/** The dialog with stamina that friends have sent. */
export class FriendPhysicalCntlr extends PopupCntlr<FriendPhysicalMain> {
  private _playerList!: CL_ListComp<FriendInfoItem, M_FriendPhysicalCell>;

  constructor() {
    super(FriendPhysicalMain, {
      binder: FriendPhysicalBinder,
      logic: [M_FriendPhysicalCell],
    });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this._playerList = createVirtualList(ui.list_friend, M_FriendPhysicalCell);
    bindBadge(ui.btn_get.comp_redPoint, 'FRIENDPHYSICAL');
    ui.btn_get.onClick(() => {
      // Checked first, because `havePhysical` (stamina to claim) is also false at the limit.
      if (friendService().hasReachedClaimLimit) showPlainToast(LIMIT_REACHED_TEXT);
      else if (!friendService().havePhysical) showPlainToast('没有可领取的体力');
      else friendService().manageFriendReward(RequestScope.all, GiftOp.receive);
    });
  }
  protected override onShow(): void {
    this.refreshView();
  }
  /** Lists the friends whose gift can still be claimed. */
  refreshView(): void {
    const players = findPlayersByIds(friendService().myFriendList).filter(canClaimGift);
    this._playerList.refresh(players);
    this.ui.c1.selectedState = players.length > 0 ? 'filled' : 'empty';
    this.fitHeight(this.ui.list_friend, EMPTY_LIST_HEIGHT);
    this.ui.btn_get.grayed = !friendService().havePhysical;
    const { recivedCount: claimedCount } = friendService();
    // Quota of the day, as "claimed/limit".
    this.ui.txt_give.text = `今日可领取:${claimedCount}/${FriendData.basicCfg.receiveTimes}`;
  }
}
export const FriendPhysicalModule = screenModule(FriendPhysicalCntlr, friendEvents);
