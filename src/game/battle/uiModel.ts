import { BattleModelBase, type BattleModelName } from '../../battle/core/scene/battleModel';
import type { Avatar, AvatarContainer } from '../../battle/define/avatar/avatarProxy';
import type { BattleUIModel } from '../../battle/define/avatar/battleUIModel';
import type { BattleConfig } from '../../battle/define/battleConfig';
import type { XY } from '../../battle/define/geometry/mathUtil';
import { BattleGeneralUtils, type SceneSizeInfo } from '../../battle/model/battleGeneralUtils';
import { AnimatorBase } from '../../engine/anim/animator';
import { Node } from '../../engine/display/node';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { LayerManager } from '../../framework/panels/layerManager';
import { type ScreenAnchor, UIGridManager } from '../../framework/panels/uiGridManager';
import { destroyPendingAvatars } from '../avatar/avatars';
import type { BattleUIMain } from '../ui/BattleUI';

const UI_LAYERS = ['belowScene', 'scene', 'aboveScene', 'sceneUI'];
const ROLE_LAYERS = ['role_belowBattleArea', 'role_battleArea', 'role_aboveBattleArea'];
export const BATTLE_AREA = 'role_battleArea';
/** Distance of the battlefield above the centre of the screen, which leaves space for the cards. */
const FIELD_OFFSET_Y = 60;
/** The battlefield is compressed vertically outside of this range, because title and buttons would hide the roles. */
const UNDISTORTED_RANGE = { from: 150, to: 720 };
const FLATTEN_FACTOR = 0.45;

/** Scales the part of `y` outside of `UNDISTORTED_RANGE`. The inverse factor reverts it. */
function scaleOutsideRange(y: number, factor: number): number {
  const clampedY = Math.min(UNDISTORTED_RANGE.to, Math.max(UNDISTORTED_RANGE.from, y));
  return clampedY + (y - clampedY) * factor;
}

/** Battlefield, in the units of the battle rules. */
export class BattleSceneUI extends Node {
  private readonly _layers = new Map<string, Node>();

  constructor(
    readonly viewWidth: number,
    readonly viewHeight: number,
    layers: readonly string[],
  ) {
    super();
    for (const name of layers) this._layers.set(name, this.addChild(new Node()));
  }
  getLayer(name: string): Node | undefined {
    return this._layers.get(name);
  }
}

declare module '../../battle/core/scene/battleModel' {
  interface BattleModels {
    /** View plugins can access the whole class. Rules can't, because they are compiled without this file. */
    uiModel?: UIModel;
  }
}

/**
 * Display tree of a battle. Converts between positions in the simulation and on the screen.
 *
 * `_root` contains `UI_LAYERS`. The layer "scene" contains the battlefield, `_scene`, with `ROLE_LAYERS`.
 */
export class UIModel extends BattleModelBase implements BattleUIModel {
  // Unused so far: see `BattleUIModel`.
  readonly mcHelper = null;
  readonly dbHelper = null;
  readonly spineHelper = null;
  readonly fguiHelper = null;
  /** Whether the battle is in the background: see `BattleUIModel`. */
  isBack = false;
  private _parent!: Node;
  private _root!: Node;
  private _scene!: BattleSceneUI;
  private _size!: SceneSizeInfo;
  private readonly _layers = new Map<string, Node>();
  private _battleUI: BattleUIMain | null = null;
  private _battleMap: UIComponent | null = null;
  private _isMirrored = false;
  private readonly _effects = new Set<Avatar>();
  /** Distance of an aimed skill's effects from the position that it hits, by skill ID. */
  private readonly _aimOffsets = new Map<number, Readonly<XY>>();

  constructor(name: BattleModelName = 'uiModel') {
    super(name);
  }

  /** Creates the layers of the battle. In the background, they aren't added to the stage. */
  override init(param: BattleConfig): void {
    const layers = LayerManager.instance;
    this._parent = (param.uiParent as Node) ?? layers.get2dLayerByType(param.uiParentLayer || 'battle');
    this.isBack = Boolean(param.isBack);
    this._size = BattleGeneralUtils.buildBattleSceneSize(param);
    this._root = new Node();
    for (const name of param.battleSceneUILayers ?? UI_LAYERS)
      this._layers.set(name, this._root.addChild(new Node()));
    const { sceneLogicWidth, sceneLogicHeight } = this._size;
    this._scene = new BattleSceneUI(
      sceneLogicWidth,
      sceneLogicHeight,
      param.battleSceneLayers ?? ROLE_LAYERS,
    );
    this._layers.get('scene')!.addChild(this._scene);
    this._scene.isolateRendering();
    if (!this.isBack) this._parent.addChild(this._root);
    this.setSizeChangeListeners(true);
    this.onResize();
  }
  protected setSizeChangeListeners(isOn: boolean): void {
    LayerManager.instance.stage[isOn ? 'on' : 'off']('resize', this.onResize, this);
  }
  protected onResize(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    this._scene.x = Math.floor((logicWidth - this._scene.viewWidth) / 2);
    this._scene.y = Math.floor((logicHeight - this._scene.viewHeight) / 2) - FIELD_OFFSET_Y;
    this._battleUI?.setSize(logicWidth, logicHeight);
    this._battleMap?.setSize(logicWidth, logicHeight);
  }

  /** True if effects and overlays are shown, which are pointless in the background. */
  get isHelperEnabled(): boolean {
    return !this.isBack;
  }
  getRootUI(): Node {
    return this._root;
  }
  getLayer(name: string): Node | undefined {
    return this._layers.get(name);
  }
  getSceneUI(): BattleSceneUI {
    return this._scene;
  }
  setBattleUI(ui: BattleUIMain): void {
    this._battleUI = ui;
    this.onResize();
  }
  getBattleUI(): BattleUIMain | null {
    return this._battleUI;
  }
  setBattleMap(map: UIComponent): void {
    this._battleMap = map;
    this.onResize();
  }
  getBattleMap(): UIComponent | null {
    return this._battleMap;
  }

  addUIView(layer: string, view: AvatarContainer): void {
    this._layers.get(layer)?.addChild(view as Node);
  }
  addBattleSceneView(layer: string, view: AvatarContainer): void {
    this._scene.getLayer(layer)?.addChild(view as Node);
  }
  centerOnScreen(view: AvatarContainer): void {
    // Uses the design size, because `addGridObject` then converts the position to the current size.
    const { originWidth, originHeight } = LayerManager.instance;
    (view as Node).x = originWidth / 2;
    (view as Node).y = originHeight / 2;
  }
  addGridObject(view: AvatarContainer, gridType: number): void {
    UIGridManager.instance.addGridObject(view as Node, gridType as ScreenAnchor);
  }

  get isCampViewExchange(): boolean {
    return this._isMirrored;
  }
  /** Mirrors `x` if the player's camp is on the other side. Converts in both directions. */
  getViewLogicX(x: number): number {
    return this._isMirrored ? this._scene.viewWidth - x : x;
  }
  /** Converts a position of the simulation to a displayed one, which may be compressed. */
  toDisplayY(y: number): number {
    return scaleOutsideRange(y, FLATTEN_FACTOR);
  }
  /**
   * Lets the effects of a skill appear where the player releases it. In a crowd, `target` is elsewhere, because characters
   * are drawn beside their positions.
   */
  setAim(skillId: number, target: XY, stageX: number, stageY: number): void {
    const releasedAt = this._scene.globalToLocalEx(stageX, stageY);
    this._aimOffsets.set(skillId, {
      x: this.getViewLogicX(releasedAt.x) - target.x,
      y: releasedAt.y - this.toDisplayY(target.y),
    });
  }
  /** Returns undefined for skills that the player hasn't aimed. */
  findAimOffset(skillId: number): Readonly<XY> | undefined {
    return this._aimOffsets.get(skillId);
  }
  toDisplayPosition({ x, y }: XY, skillId: number): XY {
    const offset = this.findAimOffset(skillId) ?? { x: 0, y: 0 };
    return { x: x + offset.x, y: this.toDisplayY(y) + offset.y };
  }
  /**
   * Places a node on the battlefield. `x` is a position of the simulation. `y` is a displayed one, because callers don't
   * compress the positions of houses.
   */
  updateSceneItemPos(view: AvatarContainer, x: number, y: number): void {
    const node = view as Node;
    node.x = Math.floor(this.getViewLogicX(x));
    node.y = Math.floor(y);
  }
  /**
   * Places a node of a layer above the battlefield. `x` is a position of the simulation, and `y` a displayed one from
   * `toDisplayY`.
   */
  updateSceneEffectPos(view: Node, x: number, y: number): void {
    this.placeAboveField(view, this.getViewLogicX(x), y);
  }
  /** Places a node of a layer above the battlefield at a displayed position, such as that of a character. */
  placeAboveField(view: Node, x: number, y: number): void {
    view.x = this._scene.x + Math.floor(x * this._scene.scaleX);
    view.y = this._scene.y + Math.floor(y * this._scene.scaleY);
  }
  /** Converts a position on the stage to one of the simulation. */
  globalToLogicPos(stageX: number, stageY: number): { x: number; y: number } {
    const { x, y } = this._scene.globalToLocalEx(stageX, stageY);
    const logicY = scaleOutsideRange(y, 1 / FLATTEN_FACTOR);
    return { x: this.getViewLogicX(x), y: Math.min(this._scene.viewHeight, Math.max(0, logicY)) };
  }

  override dispose(): void {
    if (this.hasDisposed()) return;
    this.setSizeChangeListeners(false);
    // Resume animations that the battle has paused, for the lobby.
    AnimatorBase.pauseAnim = false;
    for (const effect of this._effects) effect.dispose();
    this._effects.clear();
    this._battleMap?.dispose();
    this._battleUI?.dispose();
    this._battleMap = this._battleUI = null;
    destroyPendingAvatars();
    this._root?.destroy();
    this._layers.clear();
    super.dispose();
  }

  // All below is unused so far, meant for battles in the background or between players, and for effects on the
  // battlefield.
  /** Hides or shows the battle. In the background, it continues headless. */
  switchBackground(isBack: boolean): void {
    if (isBack === this.isBack) return;
    this.isBack = isBack;
    if (!isBack) this._parent.addChild(this._root);
    this.dispatcher.fire('UE_enterBackground', { isBack });
    if (isBack) this._root.removeFromParent();
  }
  getSceneSizeInfo(): SceneSizeInfo {
    return this._size;
  }
  setLayerGridType(name: string, gridType: number): void {
    const layer = this._layers.get(name);
    if (!layer) return;
    layer.x = layer.y = 0;
    this.addGridObject(layer, gridType);
  }
  /** Adds an effect, which stays until `removeEffectFromScene`. */
  addEffectToScene(avatar: Avatar, sceneLayer: string, x: number, y: number): void {
    if (this._effects.has(avatar)) return;
    this._effects.add(avatar);
    this.dispatcher.fire('UE_addSceneEffect', { avatar, sceneLayer, x, y });
  }
  removeEffectFromScene(avatar: Avatar): void {
    if (this._effects.delete(avatar)) this.dispatcher.fire('UE_removeSceneEffect', { avatar });
  }
  /** Mirrors the battlefield, for a player whose camp is on the other side. */
  markCampViewExchange(): void {
    this._isMirrored = true;
  }
}
