// The feature buttons on both sides of the lobby.

import { DateUtil } from '../../../base/dateUtil';
import { ModuleOpenData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { STATE_CHANGED } from '../../../engine/ui/stateController';
import type { UIList } from '../../../engine/ui/uiList';
import type { UIObject } from '../../../engine/ui/uiObject';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import type { BadgeName } from '../../badges/badges';
import { bindBadge, isBadgeActive } from '../../badges/badgeTree';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { createNonVirtualList } from '../../comp/virtualList';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import { openOutsideBattle } from '../../services/featureService';
import { isFeatureUnlocked } from '../../services/moduleOpenService';
import { LobbyDynamicEntry, LobbyFunComp, LobbyLeftFunComp } from '../../ui/Lobby';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { type SecondListener, setOneSecondTimer } from '../../utils/timers';

/** A feature with its badge, if it has one. */
interface LobbyFeature {
  moduleId: FeatureId;
  /** Name of the badge. */
  redIdDefine: BadgeName | '';
}

/** Button that opens a feature, with its badge and countdown. */
class FeatureButtonCntlr extends ComponentCntlr<LobbyDynamicEntry, LobbyFeature> implements SecondListener {
  /** End of the feature's offers, 0 without a countdown. */
  private _endTime = 0;
  private _boundBadge: BadgeName | '' = '';
  private _iconAnimation: AnimAvatarWrapper | null = null;

  protected override onInited(): void {
    this._ui.txt_time.visible = false;
    this._ui.comp_red.visible = false;
    this._ui.onClick(this.onClick, this);
  }
  private onClick(): void {
    const id = this._data?.moduleId;
    if (!id) return;
    if (id === FeatureId.Rank) serviceOf('RankService').openRankModule();
    else if (id === FeatureId.Friend)
      serviceOf('FriendService').getFriendsInfoFromServer(() => openOutsideBattle(FeatureId.Friend));
    else GameModuleMgr.me.openUntyped(id);
  }
  protected override onRefresh(): void {
    if (!this._data) return;
    const { moduleId, redIdDefine } = this._data;
    this._ui.btn_entry.icon = ImagePathUtils.getFunIcon(moduleId);
    this.setAnimated(moduleId === FeatureId.Summon && Boolean(serviceOf('LotteryService').isShowRed));
    this._endTime = moduleId === FeatureId.PushGift ? serviceOf('PushGiftService').minEndTime : 0;
    this.showCountdown(this._endTime > 0);
    if (redIdDefine === this._boundBadge) return;
    this._boundBadge = redIdDefine;
    bindBadge(this._ui.comp_red, redIdDefine);
  }

  private setAnimated(isAnimated: boolean): void {
    this._iconAnimation?.destroy();
    this._iconAnimation = null;
    this._ui.c1.selectedState = isAnimated ? 'animated' : 'plain';
    if (!isAnimated) return;
    const path = ImagePathUtils.getAniSpinePath('zhaomu');
    this._iconAnimation = new AnimAvatarWrapper().setAnimAvatar('spn', path, 'zhaomuICON');
    this._ui.gp_ani.displayObject.addChild(this._iconAnimation);
  }

  private showCountdown(isVisible: boolean): void {
    setOneSecondTimer(this, 'off'); // Restarting the timer begins a full second now.
    this._ui.txt_time.visible = isVisible;
    if (!isVisible) return;
    setOneSecondTimer(this, 'on');
    this.onSecond();
  }
  onSecond(): void {
    const remainingMs = this._endTime - DateUtil.getServerTimeInMs();
    if (remainingMs < 0 || this._ui.isDisposed) {
      this.showCountdown(false);
      return;
    }
    this._ui.txt_time.text = DateUtil.formatDeltTime('HH:mm:ss', remainingMs);
  }
  protected override onDispose(): void {
    setOneSecondTimer(this, 'off');
    this._iconAnimation?.destroy();
  }
}
export class M_LobbyDynamicEntry extends withCntlr(LobbyDynamicEntry, FeatureButtonCntlr) {}

const BUTTON_HEIGHT_PX = 76;
const MAX_VISIBLE_BUTTONS = 4;
/** Sides of the lobby, as in the table of features. */
const LobbySide = { left: 1, right: 2 } as const;

/** A bar with the buttons of all unlocked features on one side. */
abstract class BarCntlr<U extends LobbyFunComp | LobbyLeftFunComp> extends ComponentCntlr<U> {
  protected _features: LobbyFeature[] = [];
  private _featureList!: CL_ListComp<LobbyFeature>;

  /** Creates the buttons for the features that the table assigns to this side. */
  protected build(side: number, list: UIList<LobbyDynamicEntry>): void {
    this._features = ModuleOpenData.getEntrysByPos(side) as LobbyFeature[];
    this._featureList = createNonVirtualList(list, M_LobbyDynamicEntry).keyedBy(({ moduleId }) => moduleId);
  }
  protected get unlockedFeatures(): LobbyFeature[] {
    return this._features.filter(({ moduleId }) => isFeatureUnlocked(moduleId));
  }
  protected showFeatures(features: LobbyFeature[]): void {
    this._featureList.refresh(features);
    for (const cell of this._featureList.getItemCells()) cell.alpha = 1;
    // Half of another button shows that the bar scrolls.
    const visibleButtons =
      features.length > MAX_VISIBLE_BUTTONS ? MAX_VISIBLE_BUTTONS + 0.5 : features.length;
    this._featureList.owner.height = BUTTON_HEIGHT_PX * visibleButtons;
  }
  /** Returns the button of a newly unlocked feature. It is invisible until the lobby refreshes its buttons. */
  prepareButton(id: FeatureId): UIObject | null {
    const index = this.unlockedFeatures.findIndex(({ moduleId }) => moduleId === id);
    if (index < 0) return null;
    this._ui.cntlr_close.selectedState = 'open';
    this.onRefresh();
    this._featureList.scrollTo(index);
    const cell = this._featureList.owner.getCell(index);
    if (cell) cell.alpha = 0;
    return cell;
  }
}

/** The feature buttons on the right side of the lobby. */
class RightBarCntlr extends BarCntlr<LobbyFunComp> {
  protected override onInited(): void {
    this.build(LobbySide.right, this._ui.list_entry);
    this.refreshRecruit();
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    serviceOf('BasicItemService')[method]('ME_MATERIAL_UPDATE', this.refreshRecruit, this);
    serviceOf('LotteryService')[method]('LOTTERY_INFO_UPGRADE', this.refreshRecruit, this);
  }
  /** The button for drawing heroes ("zhaomu"), and its copy for a collapsed bar. */
  private get recruitButtons(): LobbyDynamicEntry[] {
    return [this._ui.comp_zhaomu, this._ui.comp_zhaomu1];
  }
  private refreshRecruit(): void {
    for (const button of this.recruitButtons)
      M_LobbyDynamicEntry.of(button).refresh({
        moduleId: FeatureId.Summon,
        redIdDefine: 'LOBBY_BTN_LOTTERY',
      });
  }
  protected override onRefresh(): void {
    const features = this.unlockedFeatures;
    this.showFeatures(features);
    for (const button of this.recruitButtons) button.visible = isFeatureUnlocked(FeatureId.Summon);
    this._ui.comp_first.visible = features.length > 0;
    if (features.length > 0) M_LobbyDynamicEntry.of(this._ui.comp_first).refresh(features[0]);
  }
}
export class M_LobbyFunComp extends withCntlr(LobbyFunComp, RightBarCntlr) {}

/** The player can collapse this bar, so that only its first button remains. */
class LeftBarCntlr extends BarCntlr<LobbyLeftFunComp> implements SecondListener {
  protected override onInited(): void {
    this.build(LobbySide.left, this._ui.list_entry);
    this._ui.comp_medal.visible = false;
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    setOneSecondTimer(this, method);
    this._ui.cntlr_close[method](STATE_CHANGED, this.onRefresh, this);
  }
  protected override onRefresh(): void {
    const { comp_medal, list_entry } = this._ui;
    comp_medal.visible = isFeatureUnlocked(FeatureId.MedalRoot);
    list_entry.y = comp_medal.visible ? BUTTON_HEIGHT_PX : 0;
    if (comp_medal.visible)
      M_LobbyDynamicEntry.of(comp_medal).refresh({
        moduleId: FeatureId.MedalRoot,
        redIdDefine: 'LOBBY_BTN_MEDAL',
      });
    this.checkActList();
  }
  /** The button that expands the bar has a badge if one of the hidden buttons has one. */
  onSecond(): void {
    this._ui.btn_expand.comp_redPoint.visible = this.unlockedFeatures
      .slice(1)
      .some(({ redIdDefine }) => redIdDefine && isBadgeActive(redIdDefine));
  }
  /** Shows all buttons, or only the first one while the bar is collapsed. */
  checkActList(): void {
    const isCollapsed = this._ui.cntlr_close.selectedState !== 'open';
    const features = isCollapsed ? this.unlockedFeatures.slice(0, 1) : this.unlockedFeatures;
    this._ui.visible = features.length > 0;
    this._ui.gp_toggle.visible = this.unlockedFeatures.length > 1;
    this.showFeatures(features);
    this.onSecond();
  }
}
export class M_LobbyLeftFunComp extends withCntlr(LobbyLeftFunComp, LeftBarCntlr) {}
