import type { AppEvent } from '../../../base/events';
import { PointUtils } from '../../../base/pointUtils';
import { ENEMY_CAMP } from '../../../battle/define/camps';
import type { XY } from '../../../battle/define/geometry/mathUtil';
import { SceneBulletInfo } from '../../../battle/define/info/sceneBulletInfo';
import { SceneObjectType } from '../../../battle/define/info/sceneObjectInfo';
import { SkillItemInfo } from '../../../battle/define/info/skillItemInfo';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import type {
  BaseSceneObject,
  BattleSceneAvatarView,
  BattleSceneBullet,
} from '../../../battle/define/object/sceneObjects';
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
  return {
    top: GROUND_TOP + houseDepth + (isLarge ? HOUSE_GROUND.bossOffset : 0),
    bottom: distance < HOUSE_ROOF.halfWidth ? HOUSE_ROOF.y : Number.POSITIVE_INFINITY,
  };
};
const EFFECT_LAYERS = ['layer_belowRole', 'layer_aboveRole', 'layer_roleEffect'];
/** Depth offset of snares, so that they are drawn below all roles. */
const SNARE_DEPTH_OFFSET = -10_000;
/** Opacity of snares in front of the enemy's house, which they would hide. */
const ENEMY_HOUSE_OPACITY = 0.5;

const groundTopAt = (x: number): number => groundBoundsAt(x, /* isLarge */ false).top;
/** Bullets take the offset of their target within at least this distance, so that close shots don't jump. */
const MIN_FLIGHT_DISTANCE = 40;
const NO_OFFSET: Readonly<DrawOffset> = { x: 0, y: 0 };

/** Moves a point by a fraction of its distance to the target. */
function moveTowards(point: DrawOffset, target: Readonly<DrawOffset>, fraction: number): void {
  point.x += (target.x - point.x) * fraction;
  point.y += (target.y - point.y) * fraction;
}

/**
 * Moves all objects smoothly between the ticks of the simulation, and sorts them by depth. An object is drawn at the sum
 * of three positions:
 * - its place on the ground: `viewPos`, which follows the simulation, with the `y` of the compressed battlefield
 * - its offset in the crowd, so that roles at the same position are visible. Snares have the offset of the roles that
 *   they hit. The offset of bullets changes from that of their owner to that of their target
 * - its height `z`, which is negative in the air
 */
export class SceneItemViewPlugin extends BattleViewPlugin {
  private _avatarViews: BattleSceneAvatarView[] = [];
  private readonly _objects: BaseSceneObject[] = [];
  /** Battle time of the last sort. Sorts once per tick of the simulation, because reordering nodes is expensive. */
  private _lastLogicTime = -1;
  private readonly _crowdLayout = new CrowdLayout<BaseSceneObject>();
  /** Displayed offsets. They follow the offsets of `_crowdLayout` smoothly. */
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
    const node = findNode(object);
    if (!node) return;
    this.ui.addBattleSceneView(BATTLE_AREA, node);
    this.updateNode(object, node);
  }

  /** Returns the y position of an object's place on the ground. */
  private getGroundY(object: BaseSceneObject): number {
    const { type, viewPos } = object.getInfo();
    const { y } = viewPos!;
    if (type === SceneObjectType.role) {
      const { isHouse, isLeader } = (object as BattleSceneRole).getInfo();
      // Houses and leaders never move, and their positions are those of the background image.
      if (isHouse || isLeader) return y;
    }
    return this.ui.toDisplayY(y);
  }
  /** Returns the position at which an object is drawn, without its height. */
  private getDrawnPosition(object: BaseSceneObject): XY {
    const { type, viewPos } = object.getInfo();
    const offset = this.offsetOf(object);
    const x = viewPos!.x + offset.x;
    const y = this.getGroundY(object) + offset.y;
    // Snares and effects are drawn at the feet of the roles that they hit, and never on the enemy's house.
    const staysBelowHouse = type === SceneObjectType.snare || type === SceneObjectType.avatarView;
    return { x, y: staysBelowHouse ? Math.max(y, groundTopAt(x)) : y };
  }
  /**
   * Returns the depth of an object. Objects are drawn from low to high depth, so those further down on the field cover
   * the others, except for snares, bosses, the smaller camp, and objects with a `deepOffset`.
   */
  private depthOf(object: BaseSceneObject): number {
    const { type, deepOffset } = object.getInfo();
    const snareOffset = type === SceneObjectType.snare ? SNARE_DEPTH_OFFSET : 0;
    return this.getDrawnPosition(object).y + (this._depthOffsets.get(object) ?? 0) + deepOffset + snareOffset;
  }
  private offsetOf(object: BaseSceneObject): Readonly<DrawOffset> {
    return this._offsets.get(object) ?? NO_OFFSET;
  }

  private updateNode(object: BaseSceneObject, node: Node): void {
    const { type, z } = object.getInfo();
    const { x, y } = this.getDrawnPosition(object);
    this.ui.updateSceneItemPos(node, x, y + z);
    if (type === SceneObjectType.snare) node.alpha = y > groundTopAt(x) ? 1 : ENEMY_HOUSE_OPACITY;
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
        y: this.getGroundY(object),
        isLarge: info.isLarge,
        isBottomCamp,
      });
    }
    this._crowdLayout.step(members, groundBoundsAt);
    const getDepthOffset = createDepthOffset([...members.values()]);
    this._depthOffsets = new Map([...members].map(([object, member]) => [object, getDepthOffset(member)]));
  }
  /** Returns the offset with which an object appears. */
  private getFirstOffset(object: BaseSceneObject): Readonly<DrawOffset> {
    const info = object.getInfo();
    if (!(info instanceof SkillItemInfo)) return this._crowdLayout.offsetOf(object);
    if (info instanceof SceneBulletInfo) {
      const owner = this._roleModel.getRoleByIdIgnoreAlive(info.ownerId);
      // Reflected bullets start at the role that they have hit, and not at their owner.
      const isReflected = Boolean(info.getInfoData()?.baseInfo.reflectTimes);
      if (owner && !isReflected) return this.offsetOf(owner);
    }
    const aimOffset = info.skillInfo && this.ui.findAimOffset(info.skillInfo.skillId);
    if (aimOffset) return aimOffset;
    const { x, y } = info.getPosition();
    const hitsBottomCamp = info.campId === ENEMY_CAMP;
    return this._crowdLayout.getOffsetAt({ x, y: this.ui.toDisplayY(y) }, hitsBottomCamp);
  }
  /** Moves an object and its offset. Snares keep the offset with which they appeared. */
  private moveObject(object: BaseSceneObject, fraction: number): void {
    const { type, viewPos } = object.getInfo();
    const offset = this._offsets.get(object) ?? { ...this.getFirstOffset(object) };
    this._offsets.set(object, offset);
    if (type === SceneObjectType.role) moveTowards(offset, this._crowdLayout.offsetOf(object), fraction);
    if (type === SceneObjectType.bullet) this.steerBullet(object as BattleSceneBullet, offset, fraction);
    moveTowards(viewPos!, object.getInfo().getPosition(), fraction);
  }
  /** Lets a bullet fly straight to the character of its target, and turns it in this direction. */
  private steerBullet(bullet: BattleSceneBullet, offset: DrawOffset, fraction: number): void {
    const info = bullet.getInfo();
    const viewPos = info.viewPos!;
    const target = this._roleModel.getAliveRoleById(info.atkTargetId);
    const targetDistance = target ? PointUtils.distance(viewPos, target.getInfo().viewPos!) : 0;
    const distance = Math.max(MIN_FLIGHT_DISTANCE, targetDistance);
    const targetOffset = target ? this.offsetOf(target) : offset;

    // Crowds and the compressed field change the direction of the flight.
    const velocity = info.getVelocity();
    const scale = distance / (velocity.length || 1);
    const endY = this.ui.toDisplayY(viewPos.y + velocity.y * scale);
    const x = velocity.x * scale + targetOffset.x - offset.x;
    const y = endY - this.ui.toDisplayY(viewPos.y) + targetOffset.y - offset.y;
    const node = findNode(bullet);
    if (node) node.rotation = (Math.atan2(y, this.ui.isCampViewExchange ? -x : x) * 180) / Math.PI;

    const step = PointUtils.distance(viewPos, info.getPosition()) * fraction;
    moveTowards(offset, targetOffset, Math.min(1, step / distance));
  }

  private onViewTick(): void {
    this.collectObjects();
    // The simulation ticks less often than the view.
    const logicTime = this._clockModel.getLogicTime();
    const hasNewTick = logicTime !== this._lastLogicTime;
    this._lastLogicTime = logicTime;
    if (hasNewTick) {
      destroyPendingAvatars();
      this.spreadRoles();
    }
    const fraction = this.getMoveFraction();
    for (const object of this._objects) this.moveObject(object, fraction);
    if (hasNewTick) this.sortByDepth();
    for (const object of this._objects) {
      const node = findNode(object);
      if (node) this.updateNode(object, node);
    }
  }
  /** Returns the fraction by which objects move, so that they arrive when the display reaches the simulation's time. */
  private getMoveFraction(): number {
    const clock = this._clockModel;
    const aheadMs = clock.getLogicTime() - clock.getViewLogicTime();
    const elapsedMs = clock.getViewDeltTime();
    return aheadMs <= 0 ? 1 : elapsedMs / (aheadMs + elapsedMs);
  }
  private sortByDepth(): void {
    this._objects.sort((a, b) => this.depthOf(a) - this.depthOf(b));
    this._objects.forEach((object, i) => {
      const node = findNode(object);
      if (node) node.zIndex = i;
    });
  }
}
