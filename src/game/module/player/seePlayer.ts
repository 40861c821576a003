import { EQUIP_SLOTS } from '../../../data/equipData';
import { FriendOp } from '../../../data/social';
import { LayerManager } from '../../../framework/panels/layerManager';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import type { PlayerDetail } from '../../../protocol/messages';
import { CC_BodyEquip } from '../../comp/common/equips';
import { CC_PowerNum } from '../../comp/common/stars';
import { HeroCharacter, ORIGINAL_SIZE } from '../../comp/heroCharacter';
import { PopupCntlr } from '../../comp/popup';
import { CC_HeadFrameComp, getProfilePicture } from '../../comp/profilePicture';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { UserHeroMaterial } from '../../services/hero/userHeroMaterial';
import { SeePlayerBinder, SeePlayerMain } from '../../ui/SeePlayer';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showPlainToast } from '../../utils/toasts';
import { showTeam } from './player';

/** Creates the player's heroes for display, with the attributes that the server has sent. */
export const createHeroes = ({ heroInfoList = [] }: PlayerDetail): UserHeroMaterial[] =>
  heroInfoList
    .map(({ heroId, heroStar, campLevel, force, propValue }) =>
      serviceOf('HeroService').previewHero(heroId, { star: heroStar, level: campLevel, force, propValue }),
    )
    .filter((hero) => hero !== null);

/** Another player's profile. */
export class SeePlayerCntlr extends PopupCntlr<SeePlayerMain, PlayerDetail> {
  private _character!: HeroCharacter;

  constructor() {
    super(SeePlayerMain, { binder: SeePlayerBinder });
  }
  private get uid(): number {
    return this._data.userInfo.userUID;
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this.panel.bannerUrl = ImagePathUtils.getFGuiBg('playerinfo', 'grxxBg');
    this._character = new HeroCharacter(ui.gp_avatar, ORIGINAL_SIZE);
    ui.btn_friend.onClick(this.addOrRemoveFriend, this);
    ui.btn_addblack.onClick(this.onBlock, this);
  }
  protected override onShow(): void {
    const { ui } = this;
    const { userInfo: user, equipInfoList = [] } = this._data;
    showTeam(ui.list_hero, createHeroes(this._data));
    ui.txt_name.text = `${user.nickName}  (${user.subZoneId}服)`;
    CC_PowerNum.of(ui.comp_power).refresh(user.battleNumber);
    CC_HeadFrameComp.of(ui.comp_head).refresh(getProfilePicture(user));
    this.refreshFriend();
    const fashionId = Number(user.getGameExtObj?.()?.fashionId) || 0; // Missing if it was never changed.
    this._character.showFashion(fashionId);
    for (const slot of EQUIP_SLOTS) {
      const equip = equipInfoList.find(({ equipType, equipId }) => equipType === slot && equipId !== 0);
      CC_BodyEquip.of(ui[`equip_${slot}`]).setSeePlayerEquip(equip ?? null);
    }
  }
  protected override onHide(): void {
    this._character.clear();
  }
  refreshFriend(): void {
    const { c1, btn_friend } = this.ui;
    const state = serviceOf('FriendService').myFriendList.includes(this.uid) ? 'friend' : 'stranger';
    // Discards a click that has already started, because the button now has the opposite effect.
    if (state !== c1.selectedState) LayerManager.instance.stage.pointer.invalidateTarget(btn_friend.node);
    c1.selectedState = state;
    btn_friend.grayed = state === 'stranger' && serviceOf('FriendService').isFull;
  }

  private addOrRemoveFriend(): void {
    const { nickName } = this._data.userInfo;
    if (serviceOf('FriendService').blackFriendList.includes(this.uid))
      showPlainToast('该玩家在黑名单中,请将其先移出黑名单');
    else if (this.ui.c1.selectedState === 'stranger')
      this.changeRelation(FriendOp.apply, '添加好友请求已发送');
    else
      SystemPanels.showConfirmPanel('是否确定删除该好友', () =>
        this.changeRelation(FriendOp.remove, `已将${nickName}从好友列表中移除`),
      );
  }
  private changeRelation(operation: FriendOp, successText: string): void {
    const onSuccess = (): void => showPlainToast(successText);
    serviceOf('FriendService').changeFriendRelation(this.uid, operation, onSuccess, /* skipsRepeats */ true);
  }
  private onBlock(): void {
    const friendService = serviceOf('FriendService');
    if (friendService.blackFriendList.includes(this.uid)) showPlainToast('该玩家已在黑名单中');
    else
      friendService.changeFriendRelation(this.uid, FriendOp.block, () =>
        showPlainToast(`${this._data.userInfo.nickName}已被加入黑名单`),
      );
  }
}
export const SeePlayerModule = screenModule(SeePlayerCntlr, [
  ['FriendService', 'FRIEND_UPDATA_INFO', 'refreshFriend'],
]);
