import type { AppEvent } from '../../../base/events';
import { PlatformTypeEnum } from '../../../base/platforms';
import { FeatureId } from '../../../data/features';
import type { UIComponent } from '../../../engine/ui/uiComponent';
import type { UIObject } from '../../../engine/ui/uiObject';
import { DefaultPanelOpenEffectDecorator } from '../../../framework/panels/panelDecorators';
import { PlatformEventUtills } from '../../../projectCore/platform/platformEvents';
import { AppEnvironment } from '../../../projectCore/starter/environment';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import type { BadgeName } from '../../badges/badges';
import { bindBadge } from '../../badges/badgeTree';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { createNonVirtualList } from '../../comp/virtualList';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { GameCntlr } from '../../registry/gameCntlr';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import { isFeatureUnlocked, isUnlockedOrShowToast } from '../../services/moduleOpenService';
import { LobbyBinder, type LobbyBottomButton, LobbyMain } from '../../ui/Lobby';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { itemUrl } from '../../utils/itemUrl';
import { PlatformUtils } from '../../utils/platformUtils';
import { M_LobbyFunComp, M_LobbyLeftFunComp } from './featureButtons';
import {
  bindLobby,
  M_LobbyMonthCardComp,
  M_LobbyPermitComp,
  M_LobbyTopComp,
  M_LobbyTopFunComp,
} from './widgets';

const HOME_PAGE = FeatureId.Challenge;
/** The tabs at the bottom of the lobby. Each opens a page. */
const LOBBY_TABS: { page: FeatureId; badge?: BadgeName }[] = [
  { page: FeatureId.Shop, badge: 'SHOP' },
  { page: FeatureId.HeroRoot, badge: 'LOBBY_BTN_HERO' },
  { page: FeatureId.RoleRoot, badge: 'ROLE' },
  { page: HOME_PAGE },
  { page: FeatureId.Castle, badge: 'LOBBY_BTN_CASTLE' },
  { page: FeatureId.Adventure, badge: 'VENTURE' },
];
/** Delay before dialogs open automatically, so that the player sees the lobby first. */
const POPUP_DELAY_MS = 200;

/** Distance between the centre of the monthly cards' button and the centre of the highlight animation over it. */
const HIGHLIGHT_OFFSET_X = -9;

/** Shows one page at a time, with the tabs below and the feature buttons on both sides. */
export class LobbyCntlr extends GameCntlr<LobbyMain> {
  readonly bottomModuleIdList = LOBBY_TABS.map(({ page }) => page);
  /** Badges of the tabs. */
  readonly bottomyRedPointTypeList = LOBBY_TABS.map(({ badge }) => badge);
  /** ID of the page that was selected last. It may still be loading. */
  private _currModule: FeatureId = HOME_PAGE;
  /** Animated reflection on the button for monthly cards. Hidden while the feature is locked. */
  private _monthCardHighlight!: AnimAvatarWrapper;
  private _tabList: CL_ListComp<FeatureId, LobbyBottomButton> | null = null;

  constructor() {
    super(LobbyMain);
  }
  protected override getLayerType(): string {
    return 'lobby';
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override externNeedClose(): boolean {
    return false; // Ignores clicks outside the screen.
  }
  protected override onAddDecorators(): void {
    this.removeDecorator(DefaultPanelOpenEffectDecorator);
  }
  protected override onBindGCompents(): void {
    LobbyBinder.bindAll();
    bindLobby();
  }

  protected override onBuildComplete(): void {
    const { ui } = this;
    const platform = AppEnvironment.platformType;
    ui.btn_gm.visible = GameModuleMgr.me.hasModule(FeatureId.Gm);
    ui.btn_gm.onClick(() => this.openModule(FeatureId.Gm));
    // Each platform has its own bar for sharing the game.
    ui.comp_top_fun.visible = platform === PlatformTypeEnum.douyin;
    ui.comp_top_funWX.visible = platform === PlatformTypeEnum.wx || platform === PlatformTypeEnum.pemuwx;
    this._tabList = createNonVirtualList(ui.comp_bottom.group_menu, (id: FeatureId, button, i) =>
      this.renderTab(id, button, i),
    ).refresh(this.bottomModuleIdList);
    this._tabList.onClick((id) => this.onTabClick(id));
    const path = ImagePathUtils.getAniSpinePath('yuekaanniu');
    this._monthCardHighlight = new AnimAvatarWrapper().setAnimAvatar('spn', path, 'saoguang_yuekaanniu');
    this._monthCardHighlight.x = ui.comp_monthcard.width / 2 + HIGHLIGHT_OFFSET_X;
    this._monthCardHighlight.y = ui.comp_monthcard.height / 2;
    ui.comp_monthcard.displayObject.addChild(this._monthCardHighlight);
    PlatformEventUtills.postDouyinEventRetention(); // Reports that the player has returned.
  }
  protected override onShow(): void {
    this.refreshModule();
    M_LobbyTopComp.of(this.ui.comp_top).refresh();
    this.openModule(HOME_PAGE);
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    serviceOf('GiftActivityService')[method]('BS_GET_FREE_GOODS_SUCCESS', this.onFreePackClaimed, this);
    serviceOf('GiftActivityService')[method]('BS_BUY_FREE_GOODS_SUCCESS', this.onPackBought, this);
  }
  private onFreePackClaimed({ data: packId }: AppEvent<number>): void {
    if (packId === serviceOf('EntryRewardService').activityId)
      M_LobbyTopFunComp.of(this.ui.comp_top_fun).checkEntryReward();
  }
  private onPackBought({ data: packId }: AppEvent<number>): void {
    if (packId === serviceOf('FashionBuyService').activityId)
      M_LobbyLeftFunComp.of(this.ui.comp_left_fun).checkActList();
  }

  refreshModule(): void {
    this._tabList?.refresh();
    this.ui.pay_ctrl.selectedState = PlatformUtils.curCanPay() ? 'available' : 'unavailable';
    this._monthCardHighlight.visible = isFeatureUnlocked(FeatureId.MonthCard);
    M_LobbyMonthCardComp.of(this.ui.comp_monthcard).refresh();
    M_LobbyPermitComp.of(this.ui.comp_permit).refresh();
    M_LobbyFunComp.of(this.ui.comp_right_fun).refresh();
    M_LobbyLeftFunComp.of(this.ui.comp_left_fun).refresh();
    M_LobbyTopFunComp.of(this.ui.comp_top_fun).refresh();
  }

  /**
   * Returns the button to which the icon of a new feature moves. The feature table refers to this function by
   * name.
   */
  findFeatureButton(id: FeatureId): UIObject | null {
    const { comp_left_fun: leftBar, comp_right_fun: rightBar } = this.ui;
    return M_LobbyLeftFunComp.of(leftBar).prepareButton(id) ?? M_LobbyFunComp.of(rightBar).prepareButton(id);
  }

  // ---- Tabs

  private renderTab(moduleId: FeatureId, button: LobbyBottomButton, index: number): void {
    const isUnlocked = moduleId === HOME_PAGE || isFeatureUnlocked(moduleId);
    const unlockedState = button.selected ? 'S' : 'B'; // Selected, or in the background.
    const iconState = isUnlocked ? unlockedState : 'G'; // Grey.
    button.icon = itemUrl(`Lobby/${moduleId}_${iconState}`);
    bindBadge(button.comp_redPoint, this.bottomyRedPointTypeList[index]);
  }
  private onTabClick(moduleId: FeatureId): void {
    if (moduleId === HOME_PAGE || isUnlockedOrShowToast(moduleId)) GameModuleMgr.me.openUntyped(moduleId);
    // The click has already highlighted the locked tab, so this restores the current one.
    else this.currModule = this._currModule;
  }
  get currModule(): FeatureId {
    return this._currModule;
  }
  set currModule(moduleId: FeatureId) {
    this._currModule = moduleId;
    this.ui.lobby_ctrl.selectedState = moduleId === HOME_PAGE ? 'home' : 'other';
    this._tabList?.select(this.bottomModuleIdList.indexOf(moduleId));
    this._tabList?.refresh();
  }
  override onPageSelected(moduleId: FeatureId): void {
    this.currModule = moduleId;
  }

  /** Replaces the current page. Called when the new one has loaded, so that the lobby is never empty. */
  override addChildUI(moduleId: FeatureId, ui: UIComponent): void {
    for (const id of this.bottomModuleIdList) if (id !== moduleId) GameModuleMgr.me.closeModule(id);
    const container = this.ui.panel_container;
    if (!ui.isDisposed && !container.isDisposed) container.displayObject.addChild(ui.displayObject);
  }
  override removeChildUI(_id: FeatureId, ui: UIComponent): void {
    if (!ui.isDisposed) ui.displayObject.removeFromParent();
  }

  // ---- Visibility

  setVisible(visible: boolean): void {
    if (!this._ui) return;
    this._ui.visible = visible;
    if (visible) this.tryPupupModules();
  }
  /** Opens the dialogs that are due, such as offers. */
  tryPupupModules(): void {
    const page = this._currModule;
    setTimeout(() => PopupModuleMgr.me.startPopup(page), POPUP_DELAY_MS);
  }
}
