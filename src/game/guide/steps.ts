// One step of the guide waits until its screen and its target are there, points at the target, and ends with the
// player's press.

import type { AppEvent } from '../../base/events';
import { getTimer } from '../../base/getTimer';
import type { CampId, FeatureId } from '../../base/ids';
import { ENEMY, PLAYER } from '../../battle/define/camps';
import type { ClockModel } from '../../battle/model/clockModel';
import type { RoleModel } from '../../battle/model/roleModel';
import { HOUSE } from '../../data/careers';
import { TaskProgress } from '../../data/cells';
import { ModuleId } from '../../data/features';
import { ModeType } from '../../data/modeType';
import type { GuideSettingRow } from '../../data/rows';
import { TaskType } from '../../data/taskTypes';
import type { Node } from '../../engine/display/node';
import { PointerType } from '../../engine/display/pointer';
import { areFontsLoading } from '../../engine/text/fonts';
import { UIButton } from '../../engine/ui/uiButton';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIObject } from '../../engine/ui/uiObject';
import { AssetManager } from '../../framework/assets/assetManager';
import { NetManager } from '../../framework/net/netManager';
import { LayerManager } from '../../framework/panels/layerManager';
import { PanelManager } from '../../framework/panels/panelManager';
import { MusicConst } from '../../framework/sounds/musicConst';
import type { SoundChannel } from '../../framework/sounds/soundManager';
import { SystemCommonPanel } from '../../login/panels/systemPanels';
import type { RoleAvatar } from '../battle/avatar/roleAvatar';
import { B_BattleUIMain } from '../battle/hud/mainScreen';
import { HELPER_PANEL, PAUSE_PANEL } from '../battle/pauseReasons';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import { getUserGenData, serviceOf } from '../framework/serviceMgr';
import { PopupModuleMgr } from '../popup/popupModuleMgr';
import { RewardState } from '../services/battle/levelService';
import type { BattleUIMain } from '../ui/BattleUI';
import { GEVT_CLICK_ITEM } from '../utils/clListComp';
import { type FoundTarget, type PathStep, resolvePath } from '../utils/uiUtils';
import { logOnce } from './guideLog';
import type { GuideOverlay, Point, Rect } from './overlay';

const FIRST_LEVEL = 1;
/** The first battle waits so long for its pictures and letters; then it is shown without them. */
const LOAD_TIMEOUT_MS = 3000;
/** The first battle doesn't wait for these: fighters and effects are seen only after the first card. */
const NON_BLOCKING_FILES = /^res\/(ani|battle\/(avatar|font))\//;
/** Distance between a house and the frame around it. */
const FRAME_MARGIN = 8;
/** So many enemies beside each other are worth a tactic. */
const MIN_ENEMIES = 3;
/** How far around its place the first tactic strikes. */
const TACTIC_RADIUS = 65;
/** ms between two calls of a step's `tick`. */
export const TICK_MS = 250;
/** Windows that open by themselves in the lobby need so long to begin. */
const POPUP_DELAY_MS = 500;
/** A step fails when its window hasn't opened after so long. */
const OPEN_TIMEOUT_MS = 1500;
/** Layers with panels that can lie over the lobby. */
const POPUP_LAYERS = ['popup', 'popupcustom'];
/** Panels that can lie over a battle. */
const PAUSING_PANELS = [HELPER_PANEL, PAUSE_PANEL];

const pathOf = (text: string): PathStep[] => (text ? JSON.parse(text) : []);
const guide = () => serviceOf('GuideService');
function isOnScreen(object: UIObject | null | undefined): boolean {
  if (!object || object.isDisposed || !object.displayObject.stage) return false;
  for (let node: any = object.displayObject; node; node = node.parent) if (!node.visible) return false;
  return true;
}
const battle = () => serviceOf('BattleEventService').getBattleScene(ModeType.chapter);

/** How a step ends: as it asks, or because its screen was closed or its battle left. */
export type StepEnd = 'done' | 'closed' | 'left';

export abstract class GuideStep {
  protected found: FoundTarget = { target: null, list: null, index: -1 };
  /** Where the player is to drag the target. */
  protected move: UIObject | Rect | null = null;
  private _shown = false;
  /** The event for which the row waits has come, or it waits for none. */
  private _called: boolean;
  private _voice: SoundChannel | null = null;

  constructor(
    protected readonly row: GuideSettingRow,
    protected readonly overlay: GuideOverlay,
    private readonly _onEnd: (end: StepEnd) => void,
  ) {
    this._called = !row.startEvent;
    this.listen('on');
  }
  get hasBegun(): boolean {
    return this._shown;
  }
  private listen(method: 'on' | 'off'): void {
    const { startEvent, endEvent } = this.row;
    if (startEvent) guide()[method](startEvent, this.onEventFired, this);
    if (endEvent) guide()[method](endEvent, this.success, this);
  }
  private onEventFired(): void {
    this._called = true;
  }
  /** The screen or the battle to which the step belongs; null while the step can't begin. */
  protected abstract get root(): object | null;
  /** From `root` to the target. */
  protected get path(): PathStep[] {
    return pathOf(this.row.param);
  }
  /** From `root` to where the target is to be dragged. */
  protected get way(): PathStep[] {
    return pathOf(this.row.paramtarget);
  }
  /** The object whose functions the step's paths may name. */
  protected get host(): unknown {
    return null;
  }
  /** A place to light up that is no part of a screen, such as a house on the field. */
  protected get area(): Rect | null {
    return null;
  }
  protected abstract onPress(at: Point): void;
  protected onShow(): void {}
  protected onHide(): void {}

  /** Called several times a second. */
  tick(): void {
    if (!this._called) this.wait('特殊事件未完成，引导不能开启', this.row.startEvent);
    // While the connection is lost, a question about that lies over the screen, and the step waits.
    const ready = this._called && NetManager.instance.hasLogin && this.isReady();
    if (ready && !this._shown) {
      this._shown = true;
      this.overlay.show({
        row: this.row,
        target: this.found.target,
        move: this.move,
        area: this.area,
        onPress: (at) => this.onPress(at),
      });
      const { dialogueSound } = this.row;
      if (dialogueSound) this._voice = MusicConst.playSound(MusicConst.getMusicPath(dialogueSound));
      LayerManager.instance.stage.on(PointerType.DOWN, this.onAnyPress, this);
      this.onShow();
    } else if (!ready && this._shown) this.hide();
    else if (ready) this.overlay.layout();
  }
  protected isReady(): boolean {
    const { root, path } = this;
    if (!root)
      return this.wait(this.host ? '当前引导对象层级被遮挡 ' : '模块尚未打开或者已被销毁 ', this.row.funcId);
    if (path.length === 0) return true;
    const found = resolvePath(root, path, this.host);
    if (this._shown && found.target !== this.found.target) return false;
    this.found = found;
    const { way } = this;
    this.move = way.length > 0 ? resolvePath(root, way).target : null;
    return isOnScreen(found.target) || this.wait('未找到引导对象 ');
  }
  private wait(reason: string, ...more: unknown[]): false {
    logOnce(reason, this.row.group, this.row.step, ...more);
    return false;
  }
  /** Steps that darken nothing and wait for no event end with a press anywhere. */
  private onAnyPress({ data }: AppEvent<{ stageX: number; stageY: number }>): void {
    if (this.row.type !== 0 || this.row.endEvent) return;
    if (this.overlay.isAnswer({ x: data.stageX, y: data.stageY })) this.success();
  }
  private hide(): void {
    this._shown = false;
    this.overlay.hide();
    this._voice?.dispose();
    this._voice = null;
    LayerManager.instance.stage.off(PointerType.DOWN, this.onAnyPress, this);
    this.onHide();
  }
  dispose(): void {
    this.listen('off');
    if (this._shown) this.hide();
  }
  protected end(how: StepEnd): void {
    this.dispose();
    this._onEnd(how);
  }
  protected success(): void {
    this.end('done');
  }
  /** Presses the target in the player's place. */
  protected press(): void {
    const { target, list, index } = this.found;
    if (list) list.displayObject.fire(GEVT_CLICK_ITEM, index);
    else (target as UIComponent | null)?.fireClick?.();
  }
}

/** Whether another panel lies over this screen. */
function isCovered(screen: Node): boolean {
  const panels = POPUP_LAYERS.flatMap((name) => LayerManager.instance.get2dLayerByType(name).children);
  let own: Node | null = screen;
  while (own && !panels.includes(own)) own = own.parent;
  return panels.slice(own ? panels.indexOf(own) + 1 : 0).some((panel) => panel.visible);
}

export class ScreenStep extends GuideStep {
  /** ms for which nothing has been in the way. */
  private _calm = 0;

  /** Lets dialogs that open automatically in the lobby go first. */
  protected override isReady(): boolean {
    const { isShowingOffer, isShowingAnnouncement } = PopupModuleMgr.me;
    const isFree = !isShowingOffer && !isShowingAnnouncement && super.isReady() && !this.coversPage;
    this._calm = isFree ? this._calm + TICK_MS : 0;
    return this._calm >= POPUP_DELAY_MS;
  }
  /** Only the lobby's first page has space for a text between its buttons. */
  private get coversPage(): boolean {
    const { funcId, type } = this.row;
    return type === 0 && funcId === ModuleId.Lobby && !GameModuleMgr.me.isOpen(ModuleId.Challenge);
  }
  protected override get host() {
    return GameModuleMgr.me.$cntlr.openModuleMap.get(this.row.funcId as FeatureId)?.cntlr;
  }
  protected get root(): object | null {
    const ui: UIComponent | null = this.host?.ui ?? null;
    return ui && !battle() && isOnScreen(ui) && !isCovered(ui.displayObject) ? ui : null;
  }
  protected onPress(): void {
    this.press();
    this.success();
  }
  /** A step that leads to a tab is done if that tab is open. */
  override tick(): void {
    const { target } = this.found;
    if (target instanceof UIButton && target.selected) this.success();
    else super.tick();
  }
}

/**
 * Leads to something for the first time. The step is left out for players who have done it already or can't do it. A
 * player who closes the screen to which he was led is led there again.
 */
abstract class FirstTimeStep extends ScreenStep {
  /** ms for which the window has been missing. */
  private _missing = 0;
  protected abstract get isDue(): boolean;

  override tick(): void {
    const { step, funcId } = this.row;
    this._missing = step === 0 || GameModuleMgr.me.isOpen(funcId as FeatureId) ? 0 : this._missing + TICK_MS;
    if (!this.isDue) this.success();
    else if (this._missing > OPEN_TIMEOUT_MS) this.end('closed');
    else super.tick();
  }
}
export class TrainStep extends FirstTimeStep {
  protected override get isDue(): boolean {
    return getUserGenData().get(TaskProgress.at(TaskType.trainCamps)) === 0 && this.camp >= 0;
  }
  /** The first camp that can be trained, by its place in the castle. */
  protected get camp(): number {
    return serviceOf('CastleService').castleInfo.findIndex(({ id, canUp }) => canUp && id !== HOUSE);
  }
}
export class CampStep extends TrainStep {
  protected override get path(): PathStep[] {
    return [...super.path, { childindex: this.camp }];
  }
}
export class RecruitStep extends FirstTimeStep {
  protected override get isDue(): boolean {
    return getUserGenData().get(TaskProgress.at(TaskType.recruit)) === 0;
  }
}
/** Leads to the first tactic, when its task is done. */
export class FirstTacticStep extends FirstTimeStep {
  protected override get isDue(): boolean {
    const { tacticsInfoList } = serviceOf('HeroTacticsService');
    return !tacticsInfoList.some(({ unlock }) => unlock) && tacticsInfoList.some(({ canTask }) => canTask);
  }
}

/** The first chest of the present level that can be opened; -1 when there is none. */
function nextChestIndex(): number {
  const levels = serviceOf('LevelService');
  return levels.getLevelRewardStatus(levels.getCurrLevel()).indexOf(RewardState.claimable);
}
/** Leads to the chests that the last victory has earned, unless the player has turned to them already. */
export class VictoryStep extends FirstTimeStep {
  protected override get isDue(): boolean {
    return nextChestIndex() >= 0 && (!this.root || isOnScreen(resolvePath(this.root, this.path).target));
  }
}
/** Leads from one chest to the next. */
export class ChestStep extends FirstTimeStep {
  protected override get isDue(): boolean {
    return nextChestIndex() >= 0;
  }
  protected override get path(): PathStep[] {
    return [...super.path, { childindex: nextChestIndex() }];
  }
  /** Turns to the level whose chests can be opened: the player may have gone to another one meanwhile. */
  protected override onShow(): void {
    const levels = serviceOf('LevelService');
    levels.setChallengeLevelId(levels.getCurrLevel());
  }
  protected override onPress(): void {
    this.press();
  }
}

/** Leads back to the level that comes next, unless the player is there already. */
export class NextLevelStep extends FirstTimeStep {
  protected override get isDue(): boolean {
    return isOnScreen(resolvePath(this.host?.ui, this.path).target);
  }
}

/** Points at the confirming button of whatever the game asks. */
export class QuestionStep extends ScreenStep {
  protected override get root(): SystemCommonPanel | null {
    const panel = PanelManager.instance.getPanel(SystemCommonPanel);
    return panel && !isCovered(panel.getContent()) ? panel : null;
  }
  protected override get path(): PathStep[] {
    return ['btn_confirm'];
  }
}

/** A step in a battle. With `isStop` the battle stands still while the player reads. */
export class BattleStep extends GuideStep {
  private _battle = battle();

  override tick(): void {
    const now = battle();
    const isLeft = this._battle && this._battle !== now;
    this._battle = now;
    if (isLeft) this.end('left');
    else super.tick();
  }
  protected get root(): UIComponent | null {
    const ui: UIComponent | null = battle()?.battleModel.getModel('uiModel')?.getBattleUI() ?? null;
    const isFree =
      ui && !isCovered(ui.displayObject) && !PAUSING_PANELS.some((name) => this.clock?.isPausedBy(name));
    return isFree && isOnScreen(ui) ? ui : null;
  }
  protected get clock(): ClockModel | undefined {
    return battle()?.battleModel.getModel('clockModel');
  }
  protected get roles(): RoleModel | undefined {
    return battle()?.battleModel.getModel('roleModel');
  }
  protected override onShow(): void {
    if (this.row.isStop) this.clock?.guidePause();
  }
  protected override onHide(): void {
    this.clock?.guideResume();
  }
  protected onPress(_at: Point): void {
    // The step ends only when the finger is lifted: else that would count as a press on what comes next.
    LayerManager.instance.stage.once(PointerType.UP, () => {
      if (!this.hasBegun) return;
      this.dispose();
      this.press();
      this.success();
    });
  }
}

/** A step about a camp's house on the field. */
abstract class HouseStep extends BattleStep {
  protected abstract readonly camp: CampId;

  protected override get area(): Rect | null {
    const house = this.roles?.getHouse(this.camp);
    const box = (house?.getAvatarProxy() as RoleAvatar | null | undefined)?.stageBox;
    const title = (this.root as BattleUIMain | null)?.comp_titleCopy;
    if (!box || !title) return null;
    // The frame's upper edge stays below the title of the battle, which hangs over the enemy's towers.
    const top = Math.max(box.y - FRAME_MARGIN, title.localToGlobal(0, title.height).y);
    const bottom = box.y + box.height + FRAME_MARGIN;
    return { x: box.x - FRAME_MARGIN, y: top, width: box.width + 2 * FRAME_MARGIN, height: bottom - top };
  }
}
export class EnemyHouseStep extends HouseStep {
  protected readonly camp = ENEMY;
}
export class OwnHouseStep extends HouseStep {
  protected readonly camp = PLAYER;
}

/** The first battle begins by itself; the step ends when the first cards are offered. */
export class FirstBattleStep extends GuideStep {
  private _asked = false;
  private _openSince = 0;

  protected get root(): null {
    return null;
  }
  protected onPress(): void {}
  override tick(): void {
    const battles = serviceOf('BattleEventService');
    const ui = battle()?.battleModel.getModel('uiModel')?.getBattleUI();
    if (isOnScreen(ui?.comp_roguelike)) {
      this._openSince ||= getTimer();
      const { loadingPaths } = AssetManager.instance;
      const isArriving = areFontsLoading() || loadingPaths.some((path) => !NON_BLOCKING_FILES.test(path));
      if (!isArriving || getTimer() - this._openSince > LOAD_TIMEOUT_MS) this.success();
    } else if (!this._asked) {
      if (!NetManager.instance.hasLogin) return;
      this._asked = true;
      // Before a reload, the player may have finished this battle.
      if (battles.stage === 'none') serviceOf('ChallengeService').startBattle(FIRST_LEVEL);
    }
    // The server has refused the battle. A player who has no stamina left may get some now.
    else if (battles.stage === 'none') this.end('left');
  }
}

const heroes = () => battle()?.battleModel.getModel('heroModel')?.getAwakeCampHeros(PLAYER) ?? [];

/** Leads to the first card, unless the player has taken one already. */
export class ChooseStep extends BattleStep {
  override tick(): void {
    if (heroes().some(Boolean)) this.success();
    else super.tick();
  }
}

/** The player drags a hero to the place beside him, if he hasn't done so unasked. */
export class SwapStep extends BattleStep {
  private readonly _dispatcher = battle()?.dispatcher;

  constructor(...how: ConstructorParameters<typeof BattleStep>) {
    super(...how);
    this._dispatcher?.on('guide_SIMULATION_SWITCH_DONE', this.onDropped, this);
    this._dispatcher?.on('BattleHeroEvent_refresh_hero', this.success, this);
  }
  private get place(): number {
    return heroes().findIndex(Boolean);
  }
  protected override get path(): PathStep[] {
    return [...super.path, { childindex: this.place }];
  }
  protected override get way(): PathStep[] {
    return [...super.way, { childindex: this.place > 0 ? this.place - 1 : 1 }];
  }
  protected override isReady(): boolean {
    return this.place >= 0 && super.isReady();
  }
  /** The battle goes on: it takes a moment until the hero stands in his new place. */
  private onDropped(): void {
    this.clock?.guideResume();
  }
  override dispose(): void {
    this._dispatcher?.off('guide_SIMULATION_SWITCH_DONE', this.onDropped, this);
    this._dispatcher?.off('BattleHeroEvent_refresh_hero', this.success, this);
    super.dispose();
  }
  protected override onPress(at: Point): void {
    this._dispatcher?.fire('guide_SIMULATION_DOWN', at);
  }
}

/** The player drags a tactic to where enemies stand the closest, once it strikes some of them together. */
export class TacticStep extends BattleStep {
  /** Outside of battles the step is left out once the tower is open, which the guide explains next. */
  override tick(): void {
    if (!battle() && serviceOf('ModuleOpenService').tryModuleOpen(ModuleId.Campaign)) this.success();
    else super.tick();
  }
  protected override get path(): PathStep[] {
    const screen = B_BattleUIMain.of(this.root as BattleUIMain);
    return ['list_skill', { childindex: screen.aimedSkill }];
  }
  protected override isReady(): boolean {
    const ui = this.root as BattleUIMain | null;
    if (ui?.cntlr_showCard.selectedIndex !== 0 || !super.isReady()) return false;
    const foes = this.roles!.aliveOfCamp(ENEMY).flatMap((role) => {
      const avatar = role.getInfo().isHouse ? null : (role.getAvatarProxy() as RoleAvatar | null);
      return avatar?.stageBox ?? [];
    });
    const places = foes.map(({ x, y, width, height }) => [x + width / 2, y + height / 2]);
    const struck = places.map(
      ([x, y]) => places.filter(([atX, atY]) => Math.hypot(atX - x, atY - y) < TACTIC_RADIUS).length,
    );
    const max = Math.max(0, ...struck);
    const aim = foes[struck.indexOf(max)];
    // Lights up the whole circle in which the tactic strikes.
    this.move = aim
      ? {
          x: aim.x - TACTIC_RADIUS,
          y: aim.y - TACTIC_RADIUS,
          width: aim.width + 2 * TACTIC_RADIUS,
          height: aim.height + 2 * TACTIC_RADIUS,
        }
      : null;
    return max >= MIN_ENEMIES;
  }
}
