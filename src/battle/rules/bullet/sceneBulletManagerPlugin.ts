import type { AppEvent } from '../../../base/events';
import type { Point } from '../../../base/point';
import { PointUtils } from '../../../base/pointUtils';
import { reportError } from '../../../base/report';
import { MathUtil } from '../../define/geometry/mathUtil';
import type { BulletCallback, BulletRecord, SceneBulletInfo } from '../../define/info/sceneBulletInfo';
import { SceneObjectType } from '../../define/info/sceneObjectInfo';
import type { SceneRoleSkillInfo } from '../../define/info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { SceneItemDataFactory, SceneItemFactory } from '../../define/object/sceneItemFactory';
import type { BattleSceneBullet } from '../../define/object/sceneObjects';
import type { SkillItem } from '../../model/itemsModel';
import { SkillItemManagerBase } from '../skillItemManager';
import { BULLET_MOVES } from './bulletMoves';
import { SceneBulletHandler } from './sceneBulletHandler';

export interface BulletRequest {
  bulletInfo: BulletRecord;
  skillInfo?: SceneRoleSkillInfo | null;
  callback?: BulletCallback | null;
}

/** Checks the numbers that scripts compute for a bullet. */
function hasValidNumbers({ baseInfo, defineData }: BulletRecord): boolean {
  const { x, y, vx = 0, vy = 0, targetX = 0, targetY = 0 } = baseInfo;
  // The sum is only finite if all numbers are.
  return Number.isFinite(x + y + vx + vy + targetX + targetY + defineData.maxSpeed);
}

/** Checks whether a role, as a circle, touches a rectangular bullet, which is turned in the direction of flight. */
function touchesRectangle(bullet: SceneBulletInfo, position: Point, radius: number): boolean {
  const { width = 0, height } = bullet.getDefineInfo()!;
  const velocity = bullet.getVelocity();
  const angle = MathUtil.getPointRadian(velocity.x, velocity.y) - Math.PI / 2;
  return PointUtils.isRectCircleIntersect(bullet.getPosition(), width, height, angle, position, radius);
}

/** Creates and moves bullets, and detects which roles they hit. */
export class SceneBulletManagerPlugin extends SkillItemManagerBase<BattleSceneBullet> {
  protected readonly _itemType = SceneObjectType.bullet;
  private readonly _handlers: SceneBulletHandler[] = [];
  /** Reused list for `hitCollidingRoles`. */
  private readonly _collidingRoles: BattleSceneRole[] = [];
  // Cached data of the living roles, by index. Separate arrays are faster, and each bullet reads all roles in every tick.
  private _roles: readonly BattleSceneRole[] = [];
  private _positions: Point[] = [];
  private _diameters: number[] = [];
  private _camps: number[] = [];

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    const { dispatcher } = this;
    dispatcher[method]('BBE_addBulletByInfo', this.onAddBullet, this);
    dispatcher[method]('CE_tickEvent', this.onTick, this);
    dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
    dispatcher[method]('IE_itemAdded', this.onItemAdded, this);
    dispatcher[method]('UE_enterBackground', this.onBackground, this);
  }

  private onAddBullet({ data }: AppEvent<BulletRequest>): void {
    const { bulletInfo, skillInfo, callback } = data;
    const { baseInfo, defineData } = bulletInfo;
    const movement = BULLET_MOVES[baseInfo.moveType];
    if (!movement || !hasValidNumbers(bulletInfo)) {
      const skill = skillInfo?.skillInfo.skillId;
      const { moveType, x, y } = baseInfo;
      reportError(`invalid bullet: skill ${skill}, move type ${moveType}, from ${x},${y}`);
      return;
    }
    if (this.isFull()) return;
    baseInfo.id = this._itemModel.getNewItemId();
    const info = SceneItemDataFactory.buildBulletInfo(bulletInfo);
    info.createTime = this._clockModel.getLogicTime();
    info.bulletCb = callback ?? null;
    const view = this.buildView(defineData, baseInfo.scaleX, baseInfo.scaleY);
    const bullet = SceneItemFactory.buildSceneBullet(view, info);
    const size = this._infoModel.getSceneSizeInfo();
    this._handlers.push(new SceneBulletHandler(this.model, bullet, skillInfo ?? null, movement, size));
    this._itemModel.addItem(bullet);
  }
  private onItemAdded({ data }: AppEvent<{ item: SkillItem }>): void {
    if (data.item.getInfo().type !== SceneObjectType.bullet) return;
    const bullet = data.item as BattleSceneBullet;
    bullet.getInfo().bulletCb?.onBulletAdded?.(bullet);
  }
  protected override getAppearance(bullet: BattleSceneBullet) {
    const record = bullet.getInfo().getInfoData();
    if (!record) return null;
    const { scaleX, scaleY } = record.baseInfo;
    return { appearance: record.defineData, scaleX, scaleY };
  }

  private onTick(): void {
    const dt = this._clockModel.getDeltTime();
    // Backwards, because bullets are removed in the loop. Bullets that are fired in the loop start in the next tick.
    for (let i = this._handlers.length - 1; i >= 0; i--) {
      const handler = this._handlers[i];
      try {
        handler.tick(dt);
        if (handler.needCheckCollusion()) this.hitCollidingRoles(handler);
      } catch (error) {
        reportError(`bullet of role ${handler.info.ownerId}`, error);
        handler.markExpired();
      }
      if (this.hasDisposed()) return;
      if (!handler.isExpired()) continue;
      this._handlers.splice(i, 1);
      try {
        handler.info.bulletCb?.onDispose?.(handler.bullet);
      } catch (error) {
        reportError(`end of a bullet of role ${handler.info.ownerId}`, error);
      }
      this._itemModel.disposeItem(handler.bullet);
    }
  }

  private hitCollidingRoles(handler: SceneBulletHandler): void {
    const collidingRoles = this._collidingRoles;
    collidingRoles.length = 0;
    this.collectCollidingRoles(handler, collidingRoles);
    // The role that was added last is hit first.
    for (let i = collidingRoles.length - 1; i >= 0; i--) {
      // An earlier hit may have ended the bullet or the battle.
      if (handler.isExpired() || this.hasDisposed()) return;
      handler.trigger(collidingRoles[i]);
    }
  }

  /** Adds the roles at a bullet's position to `out`: enemies, or its own camp if its owner was bewitched. */
  private collectCollidingRoles(handler: SceneBulletHandler, out: BattleSceneRole[]): void {
    const { info } = handler;
    const { x, y } = info.getPosition();
    const { campId, differentCamp: hitsOwnCamp } = info;
    const { width = 0, height } = info.getDefineInfo()!;
    // Bullets without a width are circles with the height as diameter, all others are rectangles.
    const isRectangle = width > 0;
    const bulletRadius = isRectangle ? Math.sqrt(width * width + height * height) / 2 : height / 2;
    this.updateRoleCache();
    const { _positions: positions, _diameters: diameters, _camps: camps, _roles: roles } = this;
    for (let i = 0; i < positions.length; i++) {
      const position = positions[i];
      const dx = position.x - x;
      const dy = position.y - y;
      const hitDistance = diameters[i] / 2 + bulletRadius;
      if (dx * dx + dy * dy >= hitDistance * hitDistance) continue;
      const isOwnCamp = camps[i] === campId;
      if (isOwnCamp !== hitsOwnCamp) continue;
      const role = roles[i];
      if (!role.getInfo().isAlive() || !handler.canTrigger(role)) continue;
      if (isRectangle && !touchesRectangle(info, position, diameters[i] / 2)) continue;
      out.push(role);
    }
  }

  /** Updates the cached data after roles have appeared or died. */
  private updateRoleCache(): void {
    const roles = this._roleModel.aliveRoles();
    if (roles === this._roles) return;
    this._roles = roles;
    this._positions = roles.map((role) => role.getInfo().getPosition());
    // Despite its name, `radius` is the diameter.
    this._diameters = roles.map((role) => role.getInfo().radius);
    this._camps = roles.map((role) => role.getInfo().campId);
  }
}
