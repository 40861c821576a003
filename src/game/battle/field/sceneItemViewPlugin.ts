import type { AppEvent } from '../../../base/events';
import { ENEMY_CAMP } from '../../../battle/define/camps';
import { SceneObjectType } from '../../../battle/define/info/sceneObjectInfo';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import type { BaseSceneObject, BattleSceneAvatarView } from '../../../battle/define/object/sceneObjects';
import type { Node } from '../../../engine/display/node';
import { destroyPendingAvatars } from '../../avatar/avatars';
import { RoleAvatar } from '../../avatar/roleAvatar';
import { BATTLE_AREA } from '../uiModel';
import { BattleViewPlugin, findNode } from '../viewPlugin';
import {
  CrowdLayout,
  type CrowdMember,
  createDepthOffset,
  type DrawOffset,
  type GroundBounds,
} from './crowdLayout';

/** The enemy's house is drawn below its position, clear of the title. This is the distance to its gate. */
const GATE_OFFSET_Y = 64;
/** Top edge of the ground, below the title and buttons. It is lower in front of the enemy's house, and for bosses. */
const GROUND_TOP = 122;
const HOUSE_GROUND = { centerX: 293, halfWidth: 170, depth: 46, bossOffset: 60 };
/** Bottom edge of the ground at the player's house, above its roofs. */
const HOUSE_ROOF = { halfWidth: 100, y: 785 };
const groundBoundsAt: GroundBounds = (x, isLarge) => {
  const distance = Math.abs(x - HOUSE_GROUND.centerX);
  const houseDepth =
    HOUSE_GROUND.depth * Math.sqrt(Math.max(0, 1 - (distance / HOUSE_GROUND.halfWidth) ** 2));
  return [
    GROUND_TOP + houseDepth + (isLarge ? HOUSE_GROUND.bossOffset : 0),
    distance < HOUSE_ROOF.halfWidth ? HOUSE_ROOF.y : Number.POSITIVE_INFINITY,
  ];
};
const EFFECT_LAYERS = ['layer_belowRole', 'layer_aboveRole', 'layer_roleEffect'];
/** Depth offset of snares, so that they are drawn below all roles. */
const SNARE_DEPTH_OFFSET = -10_000;
/** Opacity of snares in front of the enemy's house, which they would hide. */
const ENEMY_HOUSE_OPACITY = 0.5;

/** Moves a point by a fraction of its distance to the target. */
function moveTowards(point: DrawOffset, target: Readonly<DrawOffset>, fraction: number): void {
  point.x += (target.x - point.x) * fraction;
  point.y += (target.y - point.y) * fraction;
}

/** Moves all objects smoothly between the ticks of the simulation, and sorts them by depth. */
export class SceneItemViewPlugin extends BattleViewPlugin {
  private _avatarViews: BattleSceneAvatarView[] = [];
  private readonly _objects: BaseSceneObject[] = [];
  /** Battle time of the last sort. Sorts once per tick of the simulation, because reordering nodes is expensive. */
  private _lastLogicTime = -1;
  private readonly _crowdLayout = new CrowdLayout<BaseSceneObject>();
  /** Displayed offsets of the characters. They follow the offsets of `_crowdLayout` smoothly. */
  private readonly _offsets = new WeakMap<BaseSceneObject, DrawOffset>();
  /** Depth offsets that keep bosses and the smaller camp visible. */
  private _depthOffsets = new Map<BaseSceneObject, number>();

  override onActive(): void {
    this.collectObjects();
    for (const object of this._objects) this.addToField(object);
    super.onActive();
    this.onViewTick();
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('RE_roleAdded', this.onRoleAdded, this);
    this.dispatcher[method]('IE_itemAdded', this.onItemAdded, this);
    this.dispatcher[method]('UE_timelineSceneAvatarViewAdd', this.onAvatarView, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
    this.dispatcher[method]('UE_enterBackground', this.onBackground, this);
  }

  private onRoleAdded({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    const { sceneRole } = data;
    const { isHouse, campId } = sceneRole.getInfo();
    const avatar = sceneRole.getAvatarProxy();
    // Effects on the enemy's house appear at its gate.
    if (isHouse && campId === ENEMY_CAMP && avatar instanceof RoleAvatar)
      for (const name of EFFECT_LAYERS) avatar.getLayer(name)!.y = GATE_OFFSET_Y;
    this.addToField(sceneRole);
  }
  private onItemAdded({ data }: AppEvent<{ item: BaseSceneObject }>): void {
    this.addToField(data.item);
  }
  private onAvatarView({ data }: AppEvent<{ avatarView: BattleSceneAvatarView }>): void {
    this._avatarViews.push(data.avatarView);
    this.addToField(data.avatarView);
  }
  private onBackground({ data: { isBack: isInBackground } }: AppEvent<{ isBack: boolean }>): void {
    if (isInBackground) return;
    this.collectObjects();
    for (const object of this._objects) this.addToField(object);
  }

  /** Adds an object to the battlefield, if it has an avatar. */
  private addToField(object: BaseSceneObject): void {
    const container = findNode(object);
    if (!container) return;
    this.ui.addBattleSceneView(BATTLE_AREA, container);
    this.updatePosition(object, container);
  }
  /** Returns the y position on the compressed battlefield. */
  private getDisplayY(object: BaseSceneObject): number {
    const info = object.getInfo();
    const { x, y } = info.viewPos ?? { x: 0, y: 0 };
    // Snares and effects are drawn at the feet of the roles that they hit, and never on the enemy's house.
    if (info.type === SceneObjectType.snare || info.type === SceneObjectType.avatarView) {
      const [groundTop] = groundBoundsAt(x, /* isLarge */ false);
      return Math.max(groundTop, this.ui.toDisplayY(y));
    }
    if (info.type === SceneObjectType.role) {
      const { isHouse, isLeader } = (object as BattleSceneRole).getInfo();
      // Houses and leaders never move, and their positions are those of the background image.
      if (isHouse || isLeader) return y;
    }
    return this.ui.toDisplayY(y);
  }
  /**
   * Returns the depth of an object. Objects are drawn from low to high depth, so those further down on the field cover
   * the others, except for snares, bosses, the smaller camp, and objects with a `deepOffset`.
   */
  private depthOf(object: BaseSceneObject): number {
    const { type, deepOffset } = object.getInfo();
    const drawnY = this.getDisplayY(object) + (this._offsets.get(object)?.y ?? 0);
    const snareOffset = type === SceneObjectType.snare ? SNARE_DEPTH_OFFSET : 0;
    return drawnY + (this._depthOffsets.get(object) ?? 0) + deepOffset + snareOffset;
  }
  /** Places an object on the field. Also fades snares, and turns bullets into the direction of their flight. */
  private updatePosition(object: BaseSceneObject, container: Node): void {
    const info = object.getInfo();
    const offset = this._offsets.get(object);
    const x = info.viewPos!.x + (offset?.x ?? 0);
    this.ui.updateSceneItemPos(container, x, this.getDisplayY(object) + info.z + (offset?.y ?? 0));
    if (info.type === SceneObjectType.snare) {
      const [groundTop] = groundBoundsAt(x, /* isLarge */ false);
      const isOnEnemyHouse = this.ui.toDisplayY(info.viewPos!.y) < groundTop;
      container.alpha = isOnEnemyHouse ? ENEMY_HOUSE_OPACITY : 1;
    } else if (info.type === SceneObjectType.bullet) {
      const velocity = info.getVelocity();
      const vx = this.ui.isCampViewExchange ? -velocity.x : velocity.x;
      container.rotation = (Math.atan2(velocity.y, vx) * 180) / Math.PI;
    }
  }

  /** Updates the list of all displayed objects. */
  private collectObjects(): void {
    const objects = this._objects;
    objects.length = 0;
    this._itemModel.forEachItem((object) => objects.push(object));
    for (const role of this._roleModel.getRoles()) {
      // Dead roles keep their avatar until the death animation has ended.
      if (role.getInfo().isAlive() || role.getAvatarProxy()) objects.push(role);
    }
    if (this._avatarViews.length === 0) return;
    this._avatarViews = this._avatarViews.filter((view) => findNode(view));
    objects.push(...this._avatarViews);
  }

  /** Spreads roles at the same position, so that each is visible. */
  private spreadRoles(): void {
    const members = new Map<BaseSceneObject, CrowdMember>();
    for (const object of this._objects) {
      if (object.getInfo().type !== SceneObjectType.role) continue;
      const info = (object as BattleSceneRole).getInfo();
      if (info.isHouse || info.isLeader || !info.isAlive()) continue;
      const isBottomCamp = info.campId !== ENEMY_CAMP;
      members.set(object, {
        x: info.viewPos!.x,
        y: this.getDisplayY(object),
        isLarge: info.isBoss,
        isBottomCamp,
      });
    }
    this._crowdLayout.step(members, groundBoundsAt);
    const getDepthOffset = createDepthOffset([...members.values()]);
    this._depthOffsets = new Map([...members].map(([object, member]) => [object, getDepthOffset(member)]));
  }
  /** Moves the displayed offset of an object towards its offset in the crowd. */
  private moveToCrowdOffset(object: BaseSceneObject, fraction: number): void {
    const target = this._crowdLayout.offsetOf(object);
    const offset = this._offsets.get(object);
    if (offset) moveTowards(offset, target, fraction);
    else this._offsets.set(object, { ...target });
  }

  private onViewTick(): void {
    this.collectObjects();
    const clock = this._clockModel;
    // Move each object by a fraction of its distance, so that it arrives when the display reaches the simulation's time.
    const aheadMs = clock.getLogicTime() - clock.getViewLogicTime();
    const dt = clock.getViewDeltTime();
    const fraction = aheadMs <= 0 ? 1 : dt / (aheadMs + dt);
    for (const object of this._objects) {
      const info = object.getInfo();
      moveTowards(info.viewPos!, info.getPosition(), fraction);
    }
    // The simulation ticks less often than the view.
    const hasNewTick = clock.getLogicTime() !== this._lastLogicTime;
    this._lastLogicTime = clock.getLogicTime();
    if (hasNewTick) {
      destroyPendingAvatars();
      this.spreadRoles();
    }
    for (const object of this._objects) this.moveToCrowdOffset(object, fraction);
    if (hasNewTick) this._objects.sort((a, b) => this.depthOf(a) - this.depthOf(b));
    for (let i = 0; i < this._objects.length; i++) {
      const object = this._objects[i];
      const container = findNode(object);
      if (!container) continue;
      if (hasNewTick) container.zIndex = i;
      this.updatePosition(object, container);
    }
  }
}
