// Components around the lobby pages: player info, passes and shortcuts. The features on both sides are in
// featureButtons.ts.

import { FeatureId } from '../../../data/features';
import type { UIObject } from '../../../engine/ui/uiObject';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { bindBadge } from '../../badges/badgeTree';
import { CC_PropertyNumComp, DIAMOND_SLOT, GOLD_SLOT, STAMINA_SLOT } from '../../comp/common/amounts';
import { CC_PowerNum } from '../../comp/common/stars';
import { ComponentCntlr, registerComponents, withCntlr } from '../../comp/componentCntlr';
import { CC_HeadFrameComp, getProfilePicture } from '../../comp/profilePicture';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf, toggleListeners } from '../../registry/serviceMgr';
import type { ServiceEventList } from '../../registry/serviceNames';
import { isFeatureUnlocked, openFeature } from '../../services/moduleOpenService';
import {
  LobbyMonthCardComp,
  LobbyPermitComp,
  LobbyTopComp,
  LobbyTopFunComp,
  LobbyTopFunWXComp,
} from '../../ui/Lobby';
import { PlatformUtils } from '../../utils/platformUtils';
import { M_LobbyDynamicEntry, M_LobbyFunComp, M_LobbyLeftFunComp } from './featureButtons';

// ---- Player info

const PLAYER_INFO_EVENTS: readonly ServiceEventList[] = [
  ['UserDataService', 'CHANGE_HEAD', 'CHANGE_HEAD_FRAME', 'GUDE_userInfoUpdate'],
  ['PrivilegeCardService', 'MONTHLY_CARD_INFO_INIT'], // The card increases the stamina limit.
];

/** The player's name, profile picture, power and currencies. */
class PlayerInfoCntlr extends ComponentCntlr<LobbyTopComp> {
  protected override onInited(): void {
    this._ui.comp_head.onClick(() => GameModuleMgr.me.openModule(FeatureId.Player));
    this.onRefresh();
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    toggleListeners(PLAYER_INFO_EVENTS, method, this.onRefresh, this);
  }
  protected override onRefresh(): void {
    const info = serviceOf('UserDataService').userInfoData;
    if (!info) return;
    const { comp_head, txt_name, comp_power, comp_money1, comp_money2, comp_money3 } = this._ui;
    CC_HeadFrameComp.of(comp_head).refresh(getProfilePicture(info));
    txt_name.text = info.nickName;
    CC_PowerNum.of(comp_power).refresh(info.battleNumber);
    CC_PropertyNumComp.of(comp_money1).refresh(GOLD_SLOT);
    CC_PropertyNumComp.of(comp_money2).refresh(DIAMOND_SLOT);
    const limit = serviceOf('BuyStaminaService').physicalMaxValue;
    CC_PropertyNumComp.of(comp_money3).refresh({ ...STAMINA_SLOT, limit });
  }
}
export class M_LobbyTopComp extends withCntlr(LobbyTopComp, PlayerInfoCntlr) {}

// ---- Passes and shortcuts

/** Shows or hides the lock over a feature whose button is always visible. */
function setLocked(
  { img_card, img_lock }: Record<'img_card' | 'img_lock', UIObject>,
  isLocked: boolean,
): void {
  img_card.grayed = isLocked;
  img_lock.visible = isLocked;
}

/** The button that opens the monthly cards. */
class MonthCardButtonCntlr extends ComponentCntlr<LobbyMonthCardComp> {
  protected override onInited(): void {
    bindBadge(this._ui.red, 'LOBBY_MONTHCARD');
    this._ui.onClick(() => openFeature(FeatureId.MonthCard));
  }
  protected override onRefresh(): void {
    setLocked(this._ui, !isFeatureUnlocked(FeatureId.MonthCard));
  }
}
export class M_LobbyMonthCardComp extends withCntlr(LobbyMonthCardComp, MonthCardButtonCntlr) {}

/** The progress of the monthly pass (`PhysicalPermits`). Players raise its level by spending stamina. */
class PassCntlr extends ComponentCntlr<LobbyPermitComp> {
  protected override onInited(): void {
    bindBadge(this._ui.red, 'PERMITS_BTN');
    this._ui.onClick(() => openFeature(FeatureId.PhysicalPermits));
    this.onRefresh();
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    serviceOf('PermitsService')[method]('PERMITS_UPDATA_INFO', this.onRefresh, this);
  }
  protected override onRefresh(): void {
    const { lb_level, comp_bar } = this._ui;
    const isUnlocked = isFeatureUnlocked(FeatureId.PhysicalPermits);
    setLocked(this._ui, !isUnlocked);
    lb_level.visible = isUnlocked;
    comp_bar.visible = isUnlocked;
    const passService = serviceOf('PermitsService');
    const group = passService.getGroup(FeatureId.PhysicalPermits);
    const info = group && passService.getGroupInfo(group);
    if (!info) return;
    lb_level.text = String(info.level);
    comp_bar.max = info.maxvalue;
    comp_bar.value = info.currvalue;
  }
}
export class M_LobbyPermitComp extends withCntlr(LobbyPermitComp, PassCntlr) {}

const SHORTCUT_WIDTH_PX = 70;

/** Buttons for features of the platform: support, sharing and shortcuts. */
class ShortcutsCntlr extends ComponentCntlr<LobbyTopFunComp> {
  protected override onInited(): void {
    const { btn_customer, btn_addDesktop, btn_dailyShare, comp_entryReward } = this._ui;
    // "Kefu" is the customer support.
    btn_customer.visible = PlatformUtils.needShowKefu();
    btn_customer.onClick(() => PlatformUtils.openKefu());
    btn_addDesktop.onClick(() => GameModuleMgr.me.openModule(FeatureId.DesktopShare));
    btn_dailyShare.onClick(() => GameModuleMgr.me.openModule(FeatureId.DailyShare));
    comp_entryReward.visible = false;
  }
  protected override onRefresh(): void {
    if (!isFeatureUnlocked(FeatureId.EntryReward)) return;
    const { btn_customer, btn_addDesktop, btn_dailyShare, comp_entryReward } = this._ui;
    comp_entryReward.visible = true;
    M_LobbyDynamicEntry.of(comp_entryReward).refresh({
      moduleId: FeatureId.EntryReward,
      redIdDefine: '',
    });
    // The entry reward is to the right of the other shortcuts.
    const visibleShortcuts = [btn_customer, btn_addDesktop, btn_dailyShare].filter(({ visible }) => visible);
    comp_entryReward.x = SHORTCUT_WIDTH_PX * visibleShortcuts.length;
  }
  checkEntryReward(): void {
    this._ui.comp_entryReward.visible = isFeatureUnlocked(FeatureId.EntryReward);
  }
}
export class M_LobbyTopFunComp extends withCntlr(LobbyTopFunComp, ShortcutsCntlr) {}

/** The bar on platforms where players can only share the game. */
class ShareCntlr extends ComponentCntlr<LobbyTopFunWXComp> {
  protected override onInited(): void {
    this._ui.btn_dailyShare.onClick(() => GameModuleMgr.me.openModule(FeatureId.DailyShare));
  }
}
export class M_LobbyTopFunWXComp extends withCntlr(LobbyTopFunWXComp, ShareCntlr) {}

export function bindLobby(): void {
  registerComponents(
    M_LobbyDynamicEntry,
    M_LobbyFunComp,
    M_LobbyLeftFunComp,
    M_LobbyTopComp,
    M_LobbyMonthCardComp,
    M_LobbyPermitComp,
    M_LobbyTopFunComp,
    M_LobbyTopFunWXComp,
  );
}
