import { PointUtils } from '../../../base/pointUtils';
import { Attr } from '../../../data/props';
import { exposeToScripts } from '../../core/expression/scriptAccess';
import type { BattleModel } from '../../core/scene/battleModel';
import { SkillItemEffect } from '../../define/actions';
import type { DamageRequest, HealRequest } from '../../define/damage/damageRecords';
import type { BulletRecord, SceneBulletInfo } from '../../define/info/sceneBulletInfo';
import type { SceneRoleSkillInfo } from '../../define/info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import type { BattleSceneBullet } from '../../define/object/sceneObjects';
import { BattleRoleUtil } from '../../define/prop/battleRoleUtil';
import type { SceneSizeInfo } from '../../model/battleGeneralUtils';
import type { RoleModel } from '../../model/roleModel';
import type { BulletMovement, FlightState } from './bulletMoves';

/** Moves a bullet, and applies its effect to the roles that it hits. */
export class SceneBulletHandler {
  readonly info: SceneBulletInfo;
  readonly flight: FlightState;
  /** Result of the last hit, for the callback of the script. */
  lastMiss = false;
  lastCrit = false;
  lastDeltHp = 0;
  /** Time since the shot in ms. */
  time = 0;
  private _isExpired = false;
  private readonly _roleModel: RoleModel;

  constructor(
    private readonly _model: BattleModel,
    readonly bullet: BattleSceneBullet,
    private readonly _skill: SceneRoleSkillInfo | null,
    private readonly _movement: BulletMovement,
    private readonly _size: SceneSizeInfo,
  ) {
    this.info = bullet.getInfo();
    this._roleModel = _model.getModel('roleModel');
    this.flight = { start: this.info.getPosClone(), isReturning: false, isFalling: false };
    _movement.start?.(this);
  }

  isExpired(): boolean {
    return this._isExpired;
  }
  markExpired(): void {
    this._isExpired = true;
  }
  /** True if the bullet can hit roles ("collusion" means collision). */
  needCheckCollusion(): boolean {
    return this._movement.collides && !this._isExpired;
  }

  tick(dt: number): void {
    this.time += dt;
    if (this.time >= this.info.maxLifeTime) this._isExpired = true;
    this._movement.move(this, dt);
    const { x, y } = this.info.getPosition();
    // A bullet with an invalid position would never leave the field.
    if (!Number.isFinite(x + y)) this._isExpired = true;
    if (this._movement.endsOutsideField) this.clipCheck();
  }
  /** Ends the bullet if it is outside of the field. */
  clipCheck(): void {
    const { x, y } = this.info.getPosition();
    if (this.isOutsideX(x) || this.isOutsideY(y)) this._isExpired = true;
  }
  isOutsideX(x: number): boolean {
    return x < 0 || x > this._size.battleLogicWidth;
  }
  isOutsideY(y: number): boolean {
    return y < 0 || y > this._size.battleLogicHeight;
  }
  /** Called at the edge of the field. The bullet can then hit all roles again. */
  onEdgeReached(): void {
    this.info.triggeredMap = {};
    this.info.bulletCb?.reflectOnWall?.(this.bullet);
  }
  findRole(id: number): BattleSceneRole | undefined {
    return this._roleModel.getAliveRoleById(id);
  }

  canTrigger(role: BattleSceneRole): boolean {
    return !this.info.triggeredMap[role.getInfo().id];
  }
  trigger(role: BattleSceneRole): void {
    const target = role.getInfo();
    const { filterHouse } = this.info.getInfoData()!.baseInfo;
    // Scripts may return the value as text.
    const canHitHouses = filterHouse !== 0 && filterHouse !== '0';
    if (target.isHouse && !canHitHouses) return;
    if (!this.canTrigger(role)) return;
    this.info.triggeredMap[target.id] = true;
    this.takeEffect(role);
    this.info.bulletCb?.afterEffect?.(this.bullet, role, this);
    this.checkThrowReflect(role);
  }

  private takeEffect(role: BattleSceneRole): void {
    const { info } = this;
    const target = role.getInfo();
    const owner = this._roleModel.getAliveRoleById(info.ownerId)?.getInfo();
    // Bullets keep flying when their owner dies, and use its last properties.
    const attacker = owner ?? this._roleModel.getRoleDieInfo(info.ownerId);
    if (!attacker) return;
    const { realDamageType } = info;
    const baseAtk = attacker.getPropValue(Attr.atk);
    const atk = BattleRoleUtil.me.countElementAtkValue(attacker, realDamageType, baseAtk);
    this.lastMiss = this.lastCrit = false;
    this.lastDeltHp = 0;
    // The bullet ends at roles that stop piercing bullets.
    if (!target.getBuffState().canUpierce() && !info.irresistible) info.throughTimes = 0;
    if (target.isAlive() && this._skill && !this._skill.canAtkJob(target.roleJob)) return;
    // A percentage of the attack, or a fixed amount.
    const effectAmount = info.effectParam[0];
    switch (info.effectType) {
      case SkillItemEffect.damage:
        this.causeDamage(target.id, Math.ceil((atk * effectAmount) / 100));
        break;
      case SkillItemEffect.heal:
        this.causeHeal(target.id, Math.floor((atk * effectAmount) / 100));
        break;
      case SkillItemEffect.fixedDamage:
        this.causeDamage(target.id, Math.ceil(effectAmount));
        break;
      case SkillItemEffect.fixedHeal:
        this.causeHeal(target.id, Math.ceil(effectAmount));
        break;
    }
  }
  private causeDamage(targetRoleId: number, damage: number): void {
    const request: DamageRequest = {
      sourceRoleId: this.info.ownerId,
      targetRoleId,
      realDamageType: this.info.realDamageType,
      damage,
      skillInfo: this._skill,
      retMiss: false,
      retCritical: false,
      retLostHp: 0,
      isSpecAtk: this.info.getDefineInfo()?.isSpecAtk,
    };
    this._model.dispatcher.fire('RDE_bulletDirectDamage', request);
    this.lastMiss = Boolean(request.retMiss);
    this.lastCrit = Boolean(request.retCritical);
    this.lastDeltHp = request.retLostHp;
  }
  private causeHeal(targetRoleId: number, heal: number): void {
    const request: HealRequest = {
      sourceRoleId: this.info.ownerId,
      targetRoleId,
      heal,
      retHealHp: 0,
      skillInfo: this.info.skillInfo,
    };
    this._model.dispatcher.fire('RDE_bulletDirectHeal', request);
    this.lastDeltHp = request.retHealHp;
  }

  /** Passes through the role, or ends the bullet, which is then reflected to the nearest enemies if it can be. */
  private checkThrowReflect(hitRole: BattleSceneRole): void {
    const { info } = this;
    // Negative: passes through any number of roles.
    if (info.throughTimes < 0) return;
    if (info.throughTimes > 0) {
      info.throughTimes--;
      return;
    }
    this._isExpired = true;
    if (info.reflectTimes > 0 && info.reflectCount > 0) this.reflectToEnemies(hitRole);
  }

  /** Shoots new bullets from the hit role at the nearest other enemies. */
  private reflectToEnemies(hitRole: BattleSceneRole): void {
    const { info } = this;
    const { defineData } = info.getInfoData()!;
    let lifeTime = defineData.maxLifeTime;
    if (defineData.lifeTimeNotReset) {
      const now = this._model.getModel('clockModel').getLogicTime();
      lifeTime = info.maxLifeTime - (now - info.createTime);
      if (lifeTime <= 0) return;
    }
    for (const target of this.findNearestEnemies(hitRole)) {
      const nextBullet = this.createReflection(hitRole, target, lifeTime);
      info.bulletCb?.beforeReflect?.(this.bullet, nextBullet);
      if (nextBullet.baseInfo.isInvalid) continue;
      this._model.dispatcher.fire('BBE_addBulletByInfo', {
        bulletInfo: nextBullet,
        callback: info.bulletCb,
        skillInfo: this._skill,
      });
    }
  }
  /** Returns up to `reflectCount` enemies without the hit role. */
  private findNearestEnemies(hitRole: BattleSceneRole): BattleSceneRole[] {
    const { info } = this;
    const enemies = this._roleModel.aliveRolesOfOtherTeams(info.teamId).filter((role) => role !== hitRole);
    // Computes each distance only once, not in each comparison.
    for (const role of enemies) {
      const enemy = role.getInfo();
      enemy.tmpSortData = PointUtils.distance2(enemy.getPosition(), info.getPosition());
    }
    enemies.sort((a, b) => a.getInfo().tmpSortData - b.getInfo().tmpSortData);
    return enemies.slice(0, info.reflectCount);
  }
  private createReflection(
    hitRole: BattleSceneRole,
    target: BattleSceneRole,
    maxLifeTime: number | undefined,
  ): BulletRecord {
    const { info } = this;
    const { baseInfo, defineData } = info.getInfoData()!;
    const { x, y } = info.getPosition();
    const targetPosition = target.getInfo().getPosition();
    return {
      baseInfo: {
        ...baseInfo,
        moveParam: [...info.moveParam],
        effectParam: [...info.effectParam],
        reflectTimes: (baseInfo.reflectTimes ?? 0) + 1, // Previous reflections.
        atkTargetId: target.getInfo().id,
        // Prevents another hit of the same role.
        triggeredMap: { [hitRole.getInfo().id]: true },
        x,
        y,
        vx: targetPosition.x - x,
        vy: targetPosition.y - y,
      },
      // Here, `reflectTimes` is the number of remaining reflections.
      defineData: { ...defineData, reflectTimes: info.reflectTimes - 1, maxLifeTime },
    };
  }
}
exposeToScripts(SceneBulletHandler, ['lastMiss', 'lastCrit', 'lastDeltHp', 'isExpired', 'markExpired']);
