import type { AppEvent } from '../../base/events';
import { getTimer } from '../../base/getTimer';
import type { CampId } from '../../base/ids';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../battle/define/camps';
import type { ClockModel } from '../../battle/model/clockModel';
import type { RoleModel } from '../../battle/model/roleModel';
import { HOUSE } from '../../data/careers';
import { FeatureId } from '../../data/features';
import { ModeType } from '../../data/modeType';
import type { TutorialStepRow } from '../../data/rows';
import { TaskProgress } from '../../data/storedValues';
import { TaskType } from '../../data/taskTypes';
import type { Node } from '../../engine/display/node';
import { PointerType } from '../../engine/display/pointer';
import { areFontsLoading } from '../../engine/text/fonts';
import { UIButton } from '../../engine/ui/uiButton';
import { UIComponent } from '../../engine/ui/uiComponent';
import type { UIObject } from '../../engine/ui/uiObject';
import { AssetManager } from '../../framework/assets/assetManager';
import { NetManager } from '../../framework/net/netManager';
import { LayerManager } from '../../framework/panels/layerManager';
import { PanelManager } from '../../framework/panels/panelManager';
import { MusicConst } from '../../framework/sounds/musicConst';
import type { SoundChannel } from '../../framework/sounds/soundManager';
import { SystemCommonPanel } from '../../login/panels/systemPanels';
import type { RoleAvatar } from '../avatar/roleAvatar';
import { B_BattleUIMain } from '../battle/hud/mainScreen';
import { INFO_PANEL, PAUSE_PANEL } from '../battle/pauseReasons';
import { PopupModuleMgr } from '../popup/popupModuleMgr';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import { getUserGenData, serviceOf } from '../registry/serviceMgr';
import { RewardState } from '../services/battle/levelService';
import { darkensScreen } from '../services/player/guideService';
import type { BattleUIMain } from '../ui/BattleUI';
import { GEVT_CLICK_ITEM } from '../utils/clListComp';
import { type FoundTarget, type PathStep, resolvePath } from '../utils/uiUtils';
import type { TutorialOverlay } from './overlay';
import { centerOf, type Point, type Rect, withMargin } from './rects';
import { logWaiting } from './tutorialLog';

const FIRST_LEVEL = 1;
/** Timeout for the images and fonts of the first battle. It is then shown without them. */
const LOAD_TIMEOUT_MS = 3000;
/** Files that the first battle doesn't wait for, because roles and effects appear only after the first card. */
const NON_BLOCKING_FILES = /^res\/(ani|battle\/(avatar|font))\//;
/** Distance between a house and the frame around it. */
const FRAME_MARGIN_PX = 8;
/** Number of enemies close to each other that makes a tactic worthwhile. */
const MIN_ENEMIES = 3;
/** Radius in which the first tactic hits enemies. */
const TACTIC_RADIUS_PX = 65;
/** Interval between two calls of a step's `tick`. */
export const TICK_MS = 250;
/** Delay before a step starts, so that automatic dialogs of the lobby can open first. */
const POPUP_DELAY_MS = 500;
/** A step fails if its dialog hasn't opened after this time. */
const OPEN_TIMEOUT_MS = 1500;
/** Layers with panels that can cover the lobby. */
const POPUP_LAYERS = ['popup', 'popupcustom'];
/** Panels that can cover a battle. */
const PAUSING_PANELS = [INFO_PANEL, PAUSE_PANEL];

const parsePath = (text: string): PathStep[] => (text ? JSON.parse(text) : []);
const guideService = () => serviceOf('GuideService');
function isOnScreen(object: UIObject | null | undefined): boolean {
  if (!object || object.isDisposed || !object.displayObject.stage) return false;
  for (let node: Node | null = object.displayObject; node; node = node.parent)
    if (!node.visible) return false;
  return true;
}
const findBattle = () => serviceOf('BattleEventService').getBattleScene(ModeType.chapter);

/**
 * How a step ends: the player has done what it asks, has closed its screen, or its battle was left, lost, or refused by
 * the server.
 */
export type StepResult = 'done' | 'closed' | 'battleEnded';

/**
 * A step of the tutorial waits until its screen and its target are visible, points at the target, and ends with a tap
 * on it.
 */
export abstract class TutorialStep {
  protected foundTarget: FoundTarget = { target: null, list: null, index: -1 };
  /** Where the player must drag the target. */
  protected dragTarget: UIObject | Rect | null = null;
  private _isShown = false;
  /** True once the row's start event was fired, or if it has none. */
  private _isTriggered: boolean;
  private _voice: SoundChannel | null = null;

  constructor(
    protected readonly row: TutorialStepRow,
    protected readonly overlay: TutorialOverlay,
    private readonly _onEnd: (result: StepResult) => void,
  ) {
    this._isTriggered = !row.startEvent;
    this.toggleListeners('on');
  }
  get isShown(): boolean {
    return this._isShown;
  }
  private toggleListeners(method: 'on' | 'off'): void {
    const { startEvent, endEvent } = this.row;
    if (startEvent) guideService()[method](startEvent, this.onEventFired, this);
    if (endEvent) guideService()[method](endEvent, this.success, this);
  }
  private onEventFired(): void {
    this._isTriggered = true;
  }
  /** Screen or battle of the step. Null while the step can't start. */
  protected abstract get root(): UIComponent | null;
  /** Path from `root` to the target. */
  protected get path(): PathStep[] {
    return parsePath(this.row.param);
  }
  /** Path from `root` to the position where the player must drag the target. */
  protected get dragPath(): PathStep[] {
    return parsePath(this.row.paramtarget);
  }
  /** Object whose functions the step's paths can call by name, such as the controller of a screen. */
  protected get controller(): object | null | undefined {
    return null;
  }
  /** Area to highlight outside of screens, such as a house on the battlefield. */
  protected get area(): Rect | null {
    return null;
  }
  protected abstract onPress(point: Point): void;
  protected onShow(): void {}
  protected onHide(): void {}

  /** Called every `TICK_MS`. */
  tick(): void {
    if (!this._isTriggered) this.logWaiting('特殊事件未完成，引导不能开启', this.row.startEvent);
    // The step waits while the connection is lost, because a dialog covers the screen.
    const canShow = this._isTriggered && NetManager.instance.hasLogin && this.checkReady();
    if (!canShow) {
      if (this._isShown) this.hide();
      return;
    }
    if (this._isShown) this.overlay.layout();
    else this.show();
  }
  private show(): void {
    this._isShown = true;
    this.overlay.show({
      row: this.row,
      target: this.foundTarget.target,
      dragTarget: this.dragTarget,
      area: this.area,
      onPress: (point) => this.onPress(point),
    });
    const { dialogueSound } = this.row;
    if (dialogueSound) this._voice = MusicConst.playSound(MusicConst.getMusicPath(dialogueSound));
    LayerManager.instance.stage.on(PointerType.DOWN, this.onAnyPress, this);
    this.onShow();
  }
  /** Updates the targets. Returns whether the step can be shown. */
  protected checkReady(): boolean {
    const { root, path } = this;
    if (!root) {
      const reason = this.controller ? '当前引导对象层级被遮挡 ' : '模块尚未打开或者已被销毁 ';
      this.logWaiting(reason, this.row.funcId);
      return false;
    }
    if (path.length === 0) return true;
    const foundTarget = resolvePath(root, path, this.controller);
    // Hides the step for one tick if its target was replaced, for example by a reloaded list.
    if (this._isShown && foundTarget.target !== this.foundTarget.target) return false;
    this.foundTarget = foundTarget;
    const { dragPath } = this;
    this.dragTarget = dragPath.length > 0 ? resolvePath(root, dragPath).target : null;
    const hasTarget = isOnScreen(foundTarget.target);
    if (!hasTarget) this.logWaiting('未找到引导对象 ');
    return hasTarget;
  }
  private logWaiting(reason: string, ...details: unknown[]): void {
    logWaiting(reason, this.row.group, this.row.step, ...details);
  }
  /** Steps that don't darken the screen, and have no end event, end with a tap anywhere. */
  private onAnyPress({ data }: AppEvent<{ stageX: number; stageY: number }>): void {
    if (darkensScreen(this.row) || this.row.endEvent) return;
    if (this.overlay.handleTap({ x: data.stageX, y: data.stageY })) this.success();
  }
  private hide(): void {
    this._isShown = false;
    this.overlay.hide();
    this._voice?.dispose();
    this._voice = null;
    LayerManager.instance.stage.off(PointerType.DOWN, this.onAnyPress, this);
    this.onHide();
  }
  dispose(): void {
    this.toggleListeners('off');
    if (this._isShown) this.hide();
  }
  protected end(result: StepResult): void {
    this.dispose();
    this._onEnd(result);
  }
  protected success(): void {
    this.end('done');
  }
  /** Taps the target on behalf of the player. */
  protected tapTarget(): void {
    const { target, list, index } = this.foundTarget;
    if (list) list.displayObject.fire(GEVT_CLICK_ITEM, index);
    else if (target instanceof UIComponent) target.fireClick();
  }
}

/** Returns whether another panel covers this screen. */
function isCovered(screen: Node): boolean {
  const panels = POPUP_LAYERS.flatMap((name) => LayerManager.instance.get2dLayerByType(name).children);
  let screenPanel: Node | null = screen;
  while (screenPanel && !panels.includes(screenPanel)) screenPanel = screenPanel.parent;
  // A screen that is in none of the panels is below all of them.
  const higherPanels = screenPanel ? panels.slice(panels.indexOf(screenPanel) + 1) : panels;
  return higherPanels.some((panel) => panel.visible);
}

/** Tutorial step on a screen, completed by a tap on its target. */
export class ScreenStep extends TutorialStep {
  /** Time for which nothing has prevented the step from starting. */
  private _readyMs = 0;

  /** Lets dialogs that open automatically in the lobby go first. */
  protected override checkReady(): boolean {
    const { isShowingOffer, isShowingAnnouncement } = PopupModuleMgr.me;
    const isUncovered = !isShowingOffer && !isShowingAnnouncement && super.checkReady() && !this.coversPage;
    this._readyMs = isUncovered ? this._readyMs + TICK_MS : 0;
    return this._readyMs >= POPUP_DELAY_MS;
  }
  /** True if the text would cover buttons. Only the lobby's first page has space for it between them. */
  private get coversPage(): boolean {
    return (
      !darkensScreen(this.row) &&
      this.row.funcId === FeatureId.Lobby &&
      !GameModuleMgr.me.isOpen(FeatureId.Challenge)
    );
  }
  protected override get controller() {
    return GameModuleMgr.me.$cntlr.openModuleMap.get(this.row.funcId as FeatureId)?.cntlr;
  }
  protected get root(): UIComponent | null {
    const ui = this.controller?.ui;
    return ui && !findBattle() && isOnScreen(ui) && !isCovered(ui.displayObject) ? ui : null;
  }
  protected onPress(): void {
    this.tapTarget();
    this.success();
  }
  /** A step that leads to a tab is completed if the tab is already open. */
  override tick(): void {
    const { target } = this.foundTarget;
    if (target instanceof UIButton && target.selected) this.success();
    else super.tick();
  }
}

/**
 * Leads the player to a feature for the first time. Skipped if he has already used it, or can't use it. If he closes
 * the screen, he is led there again.
 */
abstract class FeatureIntroStep extends ScreenStep {
  /** Time for which the dialog of the step has been closed. */
  private _dialogClosedMs = 0;
  /** True if the player can use the feature, but hasn't done so yet. */
  protected abstract get isDue(): boolean;

  override tick(): void {
    const { step, funcId } = this.row;
    // Step 0 is in the lobby, and leads to the dialog of the others.
    const isDialogMissing = step !== 0 && !GameModuleMgr.me.isOpen(funcId as FeatureId);
    this._dialogClosedMs = isDialogMissing ? this._dialogClosedMs + TICK_MS : 0;
    if (!this.isDue) this.success();
    else if (this._dialogClosedMs > OPEN_TIMEOUT_MS) this.end('closed');
    else super.tick();
  }
}
/** Leads to the screen with the camps, if one of them can be upgraded. */
export class UpgradeCampStep extends FeatureIntroStep {
  protected override get isDue(): boolean {
    return getUserGenData().get(TaskProgress.byId(TaskType.upgradeBuildings)) === 0 && this.campIndex >= 0;
  }
  /** Index of the first camp that can be upgraded, or -1. */
  protected get campIndex(): number {
    return serviceOf('CastleService').castleInfo.findIndex(({ id, canUp }) => canUp && id !== HOUSE);
  }
}
/** Points at the camp that can be upgraded. */
export class SelectCampStep extends UpgradeCampStep {
  protected override get path(): PathStep[] {
    return [...super.path, { childindex: this.campIndex }];
  }
}
/** Leads to the first draw of a hero. */
export class RecruitStep extends FeatureIntroStep {
  protected override get isDue(): boolean {
    return getUserGenData().get(TaskProgress.byId(TaskType.recruit)) === 0;
  }
}
/** Leads to the first tactic once its task is completed. */
export class FirstTacticStep extends FeatureIntroStep {
  protected override get isDue(): boolean {
    const { tacticsInfoList } = serviceOf('HeroTacticsService');
    return !tacticsInfoList.some(({ unlock }) => unlock) && tacticsInfoList.some(({ canTask }) => canTask);
  }
}

/** Returns the index of the first claimable chest of the current level, or -1. */
function nextChestIndex(): number {
  const levels = serviceOf('LevelService');
  return levels.getLevelRewardStatus(levels.getCurrLevel()).indexOf(RewardState.claimable);
}
/** Leads back to the first level while it has claimable chests, unless it is already shown. */
export class PreviousLevelStep extends FeatureIntroStep {
  protected override get isDue(): boolean {
    // The target is the button of the previous level, which is hidden while the first level is shown.
    return nextChestIndex() >= 0 && (!this.root || isOnScreen(resolvePath(this.root, this.path).target));
  }
}
/** Leads from one chest to the next. */
export class ChestStep extends FeatureIntroStep {
  protected override get isDue(): boolean {
    return nextChestIndex() >= 0;
  }
  protected override get path(): PathStep[] {
    return [...super.path, { childindex: nextChestIndex() }];
  }
  /** Switches to the level with the claimable chests, because the player may have selected another one. */
  protected override onShow(): void {
    const levels = serviceOf('LevelService');
    levels.setChallengeLevelId(levels.getCurrLevel());
  }
  protected override onPress(): void {
    this.tapTarget();
  }
}

/** Leads to the next level, unless it is already shown, which hides the target. */
export class NextLevelStep extends FeatureIntroStep {
  protected override get isDue(): boolean {
    return isOnScreen(resolvePath(this.controller?.ui ?? null, this.path).target);
  }
}

/** Points at the confirm button of an open dialog. */
export class ConfirmStep extends ScreenStep {
  protected override get root(): UIComponent | null {
    const panel = PanelManager.instance.getPanel(SystemCommonPanel);
    return panel && !isCovered(panel.getContent()) ? (panel.btn_confirm?.parent ?? null) : null;
  }
  protected override get path(): PathStep[] {
    return [{ childname: 'btn_confirm' }];
  }
}

/** A step in a battle. With `isStop`, the battle is paused while the step is visible. */
export class BattleStep extends TutorialStep {
  private _battle = findBattle();

  override tick(): void {
    const currentBattle = findBattle();
    const hasLeftBattle = this._battle && this._battle !== currentBattle;
    this._battle = currentBattle;
    if (hasLeftBattle) this.end('battleEnded');
    else super.tick();
  }
  protected get root(): BattleUIMain | null {
    const ui = findBattle()?.battleModel.getModel('uiModel')?.getBattleUI();
    if (!ui || !isOnScreen(ui) || isCovered(ui.displayObject)) return null;
    const isPaused = PAUSING_PANELS.some((name) => this.clock?.isPausedBy(name));
    return isPaused ? null : ui;
  }
  protected get clock(): ClockModel | undefined {
    return findBattle()?.battleModel.getModel('clockModel');
  }
  protected get roles(): RoleModel | undefined {
    return findBattle()?.battleModel.getModel('roleModel');
  }
  protected override onShow(): void {
    if (this.row.isStop) this.clock?.guidePause();
  }
  protected override onHide(): void {
    this.clock?.guideResume();
  }
  protected onPress(_point: Point): void {
    // The step ends only when the pointer is released. Otherwise the release would count as a tap on the next target.
    LayerManager.instance.stage.once(PointerType.UP, () => {
      if (!this.isShown) return;
      this.dispose();
      this.tapTarget();
      this.success();
    });
  }
}

/** A step that highlights a camp's house on the battlefield. */
abstract class HouseStep extends BattleStep {
  protected abstract readonly camp: CampId;

  protected override get area(): Rect | null {
    const house = this.roles?.getHouse(this.camp);
    const box = (house?.getAvatarProxy() as RoleAvatar | null | undefined)?.stageBox;
    const title = this.root?.comp_titleCopy;
    if (!box || !title) return null;
    // The frame starts below the title of the battle, which can cover the top of the enemy's house.
    const top = Math.max(box.y - FRAME_MARGIN_PX, title.localToGlobal(0, title.height).y);
    const bottom = box.y + box.height + FRAME_MARGIN_PX;
    return {
      x: box.x - FRAME_MARGIN_PX,
      y: top,
      width: box.width + 2 * FRAME_MARGIN_PX,
      height: bottom - top,
    };
  }
}
export class EnemyHouseStep extends HouseStep {
  protected readonly camp = ENEMY_CAMP;
}
export class OwnHouseStep extends HouseStep {
  protected readonly camp = PLAYER_CAMP;
}

/** Starts the first battle, and ends when the first cards are offered. */
export class FirstBattleStep extends TutorialStep {
  private _hasRequested = false;
  private _openTime = 0;

  protected get root(): null {
    return null;
  }
  /** Does nothing, because the step highlights nothing that the player can tap. */
  protected onPress(): void {}
  override tick(): void {
    const ui = findBattle()?.battleModel.getModel('uiModel')?.getBattleUI();
    if (isOnScreen(ui?.comp_roguelike)) this.endWhenLoaded();
    else if (!this._hasRequested) this.requestBattle();
    // The server has refused the battle. The step ends, so that a player without stamina can get some.
    else if (serviceOf('BattleEventService').stage === 'none') this.end('battleEnded');
  }
  private requestBattle(): void {
    const { stage } = serviceOf('BattleEventService');
    // The server may cancel a resumed battle. Then another one starts.
    if (!NetManager.instance.hasLogin || stage === 'requested') return;
    this._hasRequested = true;
    // The player may have finished this battle before a reload.
    if (stage === 'none') serviceOf('ChallengeService').startBattle(FIRST_LEVEL);
  }
  private endWhenLoaded(): void {
    this._openTime ||= getTimer();
    const { loadingPaths } = AssetManager.instance;
    const isLoading = areFontsLoading() || loadingPaths.some((path) => !NON_BLOCKING_FILES.test(path));
    if (!isLoading || getTimer() - this._openTime > LOAD_TIMEOUT_MS) this.success();
  }
}

const findHeroes = () =>
  findBattle()?.battleModel.getModel('heroModel')?.getAwakeCampHeros(PLAYER_CAMP) ?? [];

/** Leads to the first card, unless the player has already taken one. */
export class PickCardStep extends BattleStep {
  override tick(): void {
    if (findHeroes().some(Boolean)) this.success();
    else super.tick();
  }
}

/** The player drags a hero to the slot next to it. Skipped if he has already done so. */
export class SwapHeroesStep extends BattleStep {
  private readonly _dispatcher = findBattle()?.dispatcher;

  constructor(...args: ConstructorParameters<typeof BattleStep>) {
    super(...args);
    this._dispatcher?.on('guide_SIMULATION_SWITCH_DONE', this.onDropped, this);
    this._dispatcher?.on('BattleHeroEvent_refresh_hero', this.success, this);
  }
  /** Slot of the first hero, or -1. */
  private get heroSlot(): number {
    return findHeroes().findIndex(Boolean);
  }
  protected override get path(): PathStep[] {
    return [...super.path, { childindex: this.heroSlot }];
  }
  /** Path to a neighbouring slot. */
  protected override get dragPath(): PathStep[] {
    return [...super.dragPath, { childindex: this.heroSlot > 0 ? this.heroSlot - 1 : 1 }];
  }
  protected override checkReady(): boolean {
    return this.heroSlot >= 0 && super.checkReady();
  }
  /** Resumes the battle, because the hero needs a moment to reach its new slot. */
  private onDropped(): void {
    this.clock?.guideResume();
  }
  override dispose(): void {
    this._dispatcher?.off('guide_SIMULATION_SWITCH_DONE', this.onDropped, this);
    this._dispatcher?.off('BattleHeroEvent_refresh_hero', this.success, this);
    super.dispose();
  }
  /** Starts dragging the hero at this point, as if the player had touched it without the mask. */
  protected override onPress(point: Point): void {
    this._dispatcher?.fire('guide_SIMULATION_DOWN', point);
  }
}

/** The player drags a tactic to the largest group of enemies, once it hits at least `MIN_ENEMIES`. */
export class TacticStep extends BattleStep {
  /**
   * Outside of battles, the step is skipped once the tower is unlocked, because the tutorial explains it next. The screen
   * `Campaign` leads to the tower.
   */
  override tick(): void {
    if (!findBattle() && serviceOf('ModuleOpenService').tryModuleOpen(FeatureId.Campaign)) this.success();
    else super.tick();
  }
  protected override get path(): PathStep[] {
    const screen = B_BattleUIMain.of(this.root!);
    return ['list_skill', { childindex: screen.aimedSkillIndex }];
  }
  protected override checkReady(): boolean {
    const ui = this.root;
    // In the other states, cards or dice cover the tactics.
    if (ui?.cntlr_showCard.selectedState !== 'heroes' || !super.checkReady()) return false;
    const enemyBoxes = this.findEnemyBoxes();
    const centers = enemyBoxes.map(centerOf);
    const countHits = (target: Point): number =>
      centers.filter(({ x, y }) => Math.hypot(x - target.x, y - target.y) < TACTIC_RADIUS_PX).length;
    const hitCounts = centers.map(countHits);
    const maxHits = Math.max(0, ...hitCounts);
    if (maxHits < MIN_ENEMIES) return false;
    // Highlights the whole area that the tactic hits.
    this.dragTarget = withMargin(enemyBoxes[hitCounts.indexOf(maxHits)], TACTIC_RADIUS_PX);
    return true;
  }
  /** Returns the bounding boxes of all enemies on the battlefield, without their house. */
  private findEnemyBoxes(): Rect[] {
    const boxes: Rect[] = [];
    for (const role of this.roles!.aliveRolesOfCamp(ENEMY_CAMP)) {
      if (role.getInfo().isHouse) continue;
      const box = (role.getAvatarProxy() as RoleAvatar | null)?.stageBox;
      if (box) boxes.push(box);
    }
    return boxes;
  }
}
