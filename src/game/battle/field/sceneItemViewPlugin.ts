import type { AppEvent } from '../../../base/events';
import { PointUtils } from '../../../base/pointUtils';
import type { AvatarProxy } from '../../../battle/define/avatar/avatarProxy';
import { ENEMY_CAMP } from '../../../battle/define/camps';
import { MathUtil, type XY } from '../../../battle/define/geometry/mathUtil';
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
import { CrowdLayout, type CrowdMember, getDepthOffsets } from './crowdLayout';
import { getGroundTop } from './ground';

/** The enemy's house is drawn below its position, clear of the title. This is the distance to its gate. */
const GATE_OFFSET_Y = 64;
const EFFECT_LAYERS = ['layer_belowRole', 'layer_aboveRole', 'layer_roleEffect'];
/** Depth offset of snares, so that they are drawn below all roles. */
const SNARE_DEPTH_OFFSET = -10_000;
/** Opacity of snares in front of the enemy's house, which they would hide. */
const ENEMY_HOUSE_OPACITY = 0.5;
/** Bullets take the offset of their target within at least this distance, so that close shots don't jump. */
const MIN_FLIGHT_DISTANCE = 40;
/** Speed of bullets after their hit. Similar to their usual speed. */
const LANDING_PX_PER_MS = 0.6;

/** Moves a point by a fraction of its distance to the target. */
function moveTowards(point: XY, target: Readonly<XY>, fraction: number): void {
  point.x += (target.x - point.x) * fraction;
  point.y += (target.y - point.y) * fraction;
}

/**
 * Moves all objects smoothly between the ticks of the simulation, and sorts them by depth. An object is drawn at the sum
 * of three positions:
 * - its ground position: `viewPos`, which follows the simulation, with the `y` of the compressed battlefield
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
  /** Displayed offsets. Those of roles follow the offsets of `_crowdLayout` smoothly. */
  private readonly _offsets = new WeakMap<BaseSceneObject, XY>();
  /** Depth offsets that keep large roles and the smaller camp visible. */
  private _depthOffsets = new Map<BaseSceneObject, number>();
  /** Images of bullets that the rules have removed at their hit, and the positions to which they still have to fly. */
  private readonly _landingBullets = new Map<AvatarProxy, XY>();

  override onActive(): void {
    this.addAllToField();
    super.onActive();
    this.onViewTick();
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('RE_roleAdded', this.onRoleAdded, this);
    this.dispatcher[method]('IE_itemAdded', this.onItemAdded, this);
    this.dispatcher[method]('IE_itemPrevDispose', this.onItemDisposing, this);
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
  /** Keeps the image of a bullet, because it is still on its way to the target. */
  private onItemDisposing({ data: { item } }: AppEvent<{ item: BaseSceneObject }>): void {
    const info = item.getInfo();
    const avatar = item.getAvatarProxy();
    if (!(info instanceof SceneBulletInfo) || !avatar) return;
    // The hit may have killed the target.
    const target = this._roleModel.getRoleByIdIgnoreAlive(info.atkTargetId);
    const offset = this.offsetOf(target ?? item);
    const { x, y } = info.getPosition();
    const end = { x: this.ui.getViewLogicX(x + offset.x), y: this.ui.toDisplayY(y) + offset.y };
    const node = avatar.getContainer() as Node;
    const turn = MathUtil.getDisAngle(node.x, node.y, end.x, end.y) - node.rotation;
    // Fast bullets can pass their target, and hit it from behind. Their images would fly backwards.
    if (Math.cos((turn * Math.PI) / 180) < 0) return;
    item.setupAvatar(null);
    this._landingBullets.set(avatar, end);
  }
  private onAvatarView({ data }: AppEvent<{ avatarView: BattleSceneAvatarView }>): void {
    this._avatarViews.push(data.avatarView);
    this.addToField(data.avatarView);
  }
  private onBackground({ data: { isBack: isInBackground } }: AppEvent<{ isBack: boolean }>): void {
    if (!isInBackground) this.addAllToField();
  }

  private addAllToField(): void {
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
    return { x, y: staysBelowHouse ? Math.max(y, getGroundTop(x)) : y };
  }
  /**
   * Returns the depth of an object. Objects are drawn from low to high depth, so those further down on the field cover
   * the others, except for snares, large roles, the smaller camp, and objects with a `deepOffset`.
   */
  private depthOf(object: BaseSceneObject): number {
    const { type, deepOffset } = object.getInfo();
    const snareOffset = type === SceneObjectType.snare ? SNARE_DEPTH_OFFSET : 0;
    return this.getDrawnPosition(object).y + (this._depthOffsets.get(object) ?? 0) + deepOffset + snareOffset;
  }
  private offsetOf(object: BaseSceneObject): Readonly<XY> {
    return this._offsets.get(object) ?? { x: 0, y: 0 };
  }

  private updateNode(object: BaseSceneObject, node: Node): void {
    const { type, z } = object.getInfo();
    const { x, y } = this.getDrawnPosition(object);
    this.ui.updateSceneItemPos(node, x, y + z);
    if (type !== SceneObjectType.snare) return;
    // `getDrawnPosition` moves snares from the enemy's house to the edge of the ground.
    const isAtEnemyHouse = y <= getGroundTop(x);
    node.alpha = isAtEnemyHouse ? ENEMY_HOUSE_OPACITY : 1;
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
      members.set(object, {
        x: info.viewPos!.x,
        y: this.getGroundY(object),
        isLarge: info.isLarge,
        isBottomCamp: info.campId !== ENEMY_CAMP,
      });
    }
    this._crowdLayout.step(members);
    this._depthOffsets = getDepthOffsets(members);
  }
  /** Returns the offset with which an object appears. */
  private getFirstOffset(object: BaseSceneObject): Readonly<XY> {
    const info = object.getInfo();
    if (!(info instanceof SkillItemInfo)) return this._crowdLayout.offsetOf(object);
    // Reflected bullets start at the role that they have hit, and all others at their owner.
    const startsAtOwner = info instanceof SceneBulletInfo && !info.getInfoData()?.baseInfo.reflectTimes;
    const owner = startsAtOwner && this._roleModel.getRoleByIdIgnoreAlive(info.ownerId);
    if (owner) return this.offsetOf(owner);
    const aimOffset = info.skillInfo && this.ui.findAimOffset(info.skillInfo.skillId);
    if (aimOffset) return aimOffset;
    const { x, y } = info.getPosition();
    const hitsBottomCamp = info.campId === ENEMY_CAMP;
    return this._crowdLayout.getOffsetAt({ x, y: this.ui.toDisplayY(y) }, hitsBottomCamp);
  }
  /** Moves an object and its offset. Snares keep the offset with which they appeared. */
  private moveObject(object: BaseSceneObject, fraction: number): void {
    const info = object.getInfo();
    const offset = this._offsets.get(object) ?? { ...this.getFirstOffset(object) };
    this._offsets.set(object, offset);
    if (info.type === SceneObjectType.role) moveTowards(offset, this._crowdLayout.offsetOf(object), fraction);
    if (info.type === SceneObjectType.bullet) this.steerBullet(object as BattleSceneBullet, offset, fraction);
    moveTowards(info.viewPos!, info.getPosition(), fraction);
  }
  /** Lets a bullet fly straight to the character of its target, and turns it in this direction. */
  private steerBullet(bullet: BattleSceneBullet, offset: XY, fraction: number): void {
    const info = bullet.getInfo();
    const viewPos = info.viewPos!;
    const target = this._roleModel.getRoleByIdIgnoreAlive(info.atkTargetId);
    const targetOffset = target ? this.offsetOf(target) : offset;
    const targetDistance = target ? PointUtils.distance(viewPos, target.getInfo().viewPos!) : 0;
    const flightDistance = Math.max(MIN_FLIGHT_DISTANCE, targetDistance);

    // Crowds and the compressed battlefield change the direction of the flight.
    const end = info.getVelocity().clone().normalize().mul(flightDistance).add(viewPos);
    this.turnTowards(bullet, { x: end.x + targetOffset.x, y: this.ui.toDisplayY(end.y) + targetOffset.y });

    const step = PointUtils.distance(viewPos, info.getPosition()) * fraction;
    moveTowards(offset, targetOffset, Math.min(1, step / flightDistance));
  }
  /** Turns an object towards a drawn position. */
  private turnTowards(object: BaseSceneObject, target: XY): void {
    const node = findNode(object);
    if (!node) return;
    const { x, y } = this.getDrawnPosition(object);
    const viewX = this.ui.getViewLogicX(x);
    node.rotation = MathUtil.getDisAngle(viewX, y, this.ui.getViewLogicX(target.x), target.y);
  }

  private moveLandingBullets(): void {
    const elapsedMs = this._clockModel.getViewDeltTime();
    for (const [avatar, end] of this._landingBullets) {
      avatar.tick(elapsedMs);
      const node = avatar.getContainer() as Node;
      const hasLanded = PointUtils.moveToTarget(node, end, LANDING_PX_PER_MS * elapsedMs);
      if (!hasLanded) continue;
      this._landingBullets.delete(avatar);
      avatar.dispose();
    }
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
    this.moveLandingBullets();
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

  override dispose(): void {
    for (const avatar of this._landingBullets.keys()) avatar.dispose();
    this._landingBullets.clear();
    super.dispose();
  }
}
