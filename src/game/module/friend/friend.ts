import { FriendData } from '../../../data/featureData';
import { STATE_CHANGED } from '../../../engine/ui/stateController';
import { bindBadge } from '../../badges/badgeTree';
import { PopupCntlr } from '../../comp/popup';
import { screenModule } from '../../registry/screenModule';
import { friendService } from '../../services/social/friendService';
import { FriendBinder, FriendMain } from '../../ui/Friend';
import { M_FriendInfoCell } from './friendCell';
import { M_FriendAddPage, M_FriendBlacklistPage, M_FriendListPage } from './pages';

export const friendEvents = [['FriendService', 'FRIEND_UPDATA_INFO', 'refreshView']] as const;
export const formatFriendCount = (): string =>
  `好友人数:${friendService().myFriendList.length}/${FriendData.basicCfg.friendsMax}`;

/** The friends dialog: friends, suggested players, and blocked players. */
export class FriendCntlr extends PopupCntlr<FriendMain> {
  constructor() {
    const logic = [M_FriendInfoCell, M_FriendListPage, M_FriendAddPage, M_FriendBlacklistPage];
    super(FriendMain, { binder: FriendBinder, logic });
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    bindBadge(ui.redApply, 'FRIENDAPPLY');
    bindBadge(ui.redPhysical, 'FRIENDPHYSICAL');
    ui.pageCtrl.on(STATE_CHANGED, () => {
      if (ui.pageCtrl.selectedState === 'add')
        M_FriendAddPage.of(ui.comp_addFriend).reqSuggestPlayers(/* isManual */ false);
    });
  }
  protected override onShow(): void {
    this.refreshView();
  }
  refreshView(): void {
    const { comp_friends, comp_addFriend, comp_blacklist, txt_count } = this.ui;
    M_FriendListPage.of(comp_friends).refresh();
    M_FriendAddPage.of(comp_addFriend).refresh();
    M_FriendBlacklistPage.of(comp_blacklist).refresh();
    txt_count.text = formatFriendCount();
  }
}
export const FriendModule = screenModule(FriendCntlr, friendEvents);
