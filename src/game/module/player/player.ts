import { TeamMaxHeroNum } from '../../../data/careers';
import { PlayerData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { settingsOf } from '../../../data/tables';
import type { UIList } from '../../../engine/ui/uiList';
import { LocalStorage } from '../../../framework/utils/localStorage';
import { CHOSEN_SERVER_KEY, SelectServerPanel } from '../../../login/panels/selectServerPanel';
import { ZoneUtils } from '../../../projectCore/net/zoneUtils';
import type { UserInfoData } from '../../../protocol/records/userInfoData';
import { CC_HeroBox2 } from '../../comp/common/heroes';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { serviceOf } from '../../registry/serviceMgr';
import type { UserHeroMaterial } from '../../services/hero/userHeroMaterial';
import type { C_HeroBox2 } from '../../ui/Common';
import { PlayerBinder, PlayerMain } from '../../ui/Player';
import { PlatformUtils } from '../../utils/platformUtils';

/** `type` with which the rename dialog renames the player. */
const RENAME_PLAYER = 0;
const playerChicService = () => serviceOf('PlayerChicService');

/** Creates a list with the eight slots of a team. Screens have a new `owner` each time they open. */
export function showTeam(owner: UIList<C_HeroBox2>, heroes: UserHeroMaterial[]): void {
  const team = Array.from({ length: TeamMaxHeroNum }, (_, i) => heroes[i] ?? null);
  createVirtualList(owner, (hero: UserHeroMaterial | null, cell) => {
    const box = CC_HeroBox2.of(cell);
    box.refresh(hero);
    box.curState = hero ? 'hero' : 'empty';
  }).refresh(team);
}

/** The player's own profile. */
export class PlayerCntlr extends PopupCntlr<PlayerMain> {
  constructor() {
    super(PlayerMain, { binder: PlayerBinder });
  }
  private get user(): UserInfoData {
    return serviceOf('UserDataService').userInfoData!;
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    ui.btn_rename.onClick(() =>
      this.openModule(FeatureId.RenameConfirm, {
        type: RENAME_PLAYER,
        changeNameCost: settingsOf('initializeSetting').renameCost,
        callBack: (name: string) => this.showName(name),
      }),
    );
    // "gxh" stands for gexinghua, personalization: the profile picture and its frame.
    ui.btn_gxh.onClick(() => this.openModule(FeatureId.PlayerChic));
    ui.btn_setting.onClick(() => this.openModule(FeatureId.Setting));
    ui.btn_Suggest.onClick(() => this.openModule(FeatureId.Suggest));
    ui.btn_quit.onClick(this.onChangeServer, this); // Quits the current server.
  }
  protected override onShow(): void {
    const { ui, user } = this;
    this.showName(user.nickName);
    ui.txt_id.text = `ID：${user.userUID}`;
    const exp = serviceOf('UserDataService').getUserExp();
    const requiredExp = PlayerData.getLvUpNeedExp(user.level);
    const isMaxLevel = user.level >= PlayerData.maxLevel;
    ui.bar_exp.value = isMaxLevel ? 100 : (exp / requiredExp) * 100;
    ui.txt_exp.text = isMaxLevel ? '已满级' : `${exp}/${requiredExp}`;
    this.refreshChic();
    showTeam(ui.list_hero, serviceOf('HeroService').currSelectTeamFormationHeroList);
  }
  /** Does nothing if the player has left before the server confirms a new name. */
  private showName(name: string): void {
    if (this._ui) this._ui.txt_name.text = `${name}  Lv.${this.user.level}`;
  }
  /** Shows the profile picture and its frame. */
  refreshChic(): void {
    const { headPath, headFramePath } = playerChicService();
    this.ui.img_head.url = headPath;
    this.ui.img_headF.url = headFramePath;
  }
  /** Lets the player select another server, and reloads the game there. */
  private onChangeServer(): void {
    const { subZoneId } = this.user;
    this.closeMe();
    new SelectServerPanel()
      .setInfo(
        ZoneUtils.getAvailableZoneList(),
        ZoneUtils.getMyZoneList(),
        ZoneUtils.getLastZoneId(),
        subZoneId,
      )
      .setSelectFunc(({ zoneId }) => {
        LocalStorage.setLocalString(CHOSEN_SERVER_KEY, String(zoneId));
        PlatformUtils.reloadGame();
      })
      .showWithLoadingSprite('popupcustom');
  }
}
export const PlayerModule = screenModule(PlayerCntlr, [
  ['UserDataService', 'CHANGE_HEAD', 'refreshChic'],
  ['UserDataService', 'CHANGE_HEAD_FRAME', 'refreshChic'],
]);
