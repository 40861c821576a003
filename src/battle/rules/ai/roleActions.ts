// Actions of a role in each state. They are reused for other roles, so they reset their state when they start.

import { type AvatarProxy, tryUpdateView } from '../../define/avatar/avatarProxy';
import { PLAYER_CAMP } from '../../define/camps';
import { type DamageInfo, interruptsTarget } from '../../define/damage/damageRecords';
import { MathUtil } from '../../define/geometry/mathUtil';
import { SpecialJob } from '../../define/info/roleRecord';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { AnimState } from '../../define/object/roleStateHelper';
import type { RoleEffect } from '../../define/viewRequests';
import type { RoleModel } from '../../model/roleModel';
import { type RoleEventListener, RoleEvents } from './roleEvents';
import { AIRoleStateActionBase, RoleAIState } from './roleStates';

/** Effects of all roles ("tongyong": common), as skeletons and as frame animations. */
const COMMON_EFFECTS_PATH = 'res/battle/role/effect/tongyong/tongyong';
/** Hidden immediately when a role dies, while its avatar is still falling. */
export const OVERLAY_LAYERS = ['layer_belowRole', 'layer_roleTopUI', 'layer_aboveRole'];
const BODY_LAYERS = [...OVERLAY_LAYERS, 'layer_role'];
const BORN_LOCK_KEY = '_AI_STATE_BORN_LOCK_KEY_';
const MANUAL_LOCK_KEY = 'manualCtrlLockKey';

type EffectAppearance = Pick<RoleEffect, 'avatarType' | 'avatarPath' | 'aniName' | 'scale'>;

/** Base class for what a role does while it is in a state. */
abstract class RoleAction extends AIRoleStateActionBase {
  /** Only valid while the AI has a role. */
  protected get _role(): BattleSceneRole {
    return this.roleState.sceneRole!;
  }
  protected get _roleModel(): RoleModel {
    return this.roleState.model.getModel('roleModel');
  }
  /** Returns the role's current target. */
  protected lockTarget(): BattleSceneRole | undefined {
    const id = this._role.getInfo().lockTargetId;
    return id === 0 ? undefined : this._roleModel.getAliveRoleById(id);
  }
  /** Plays an effect on the role once. The event shows any effect, not only those of buffs. */
  protected showEffect({ avatarType, avatarPath, aniName, scale }: EffectAppearance): void {
    this.roleState.dispatcher.fire('EE_afterBuffAdded', {
      entityId: this._roleModel.buildEffectEntityId(),
      avatarType,
      avatarPath,
      targetRoleId: this._role.getInfo().id,
      targetRoleLayer: 'layer_roleEffect',
      fixedDir: true,
      aniName,
      scale,
      isLoop: false,
      autoDel: true,
    });
  }
}

/** The role appears. It can't be targeted or hurt, and uses no skills. */
export class AIBornAction extends RoleAction {
  private _elapsed = 0;

  override startAction(): void {
    const role = this._role;
    const info = role.getInfo();
    this._elapsed = 0;
    role.animState = AnimState.born;
    info.setSpeed(0);
    // Only visible to skill scripts: the first move overwrites it.
    info.getVelocity().y = info.campId === PLAYER_CAMP ? 1 : -1;
    const isLeader = info.roleJob === SpecialJob.leader;
    const isHouse = info.roleJob === SpecialJob.house;
    if (isLeader) this.setVisible(role, false);
    // A light shows where soldiers of the player enter the field ("shangzhen").
    if (info.campId === PLAYER_CAMP && !isLeader && !isHouse)
      this.showEffect({
        avatarType: 'spn',
        avatarPath: `${COMMON_EFFECTS_PATH}.json`,
        aniName: 'qizi_shangzhen',
      });
    this.setProtected(role, true);
  }
  override tick(dt: number): void {
    this._elapsed += dt;
    if (this._elapsed >= (this._role.getInfo().getDefineInfo()?.bornTime ?? 0))
      this.state.stateMachine.changeToState(RoleAIState.idle);
  }
  override stopAction(): void {
    const role = this.roleState.sceneRole;
    if (!role || role.hasDisposed()) return;
    this.setProtected(role, false);
    this.setVisible(role, true);
  }

  private setProtected(role: BattleSceneRole, isProtected: boolean): void {
    const info = role.getInfo();
    info.getBuffState().cannotBeTarget.setLock(BORN_LOCK_KEY, isProtected);
    info.getBuffState().invincible.setLock(BORN_LOCK_KEY, isProtected);
    info.canUseSkill = !isProtected;
  }
  private setVisible(role: BattleSceneRole, visible: boolean): void {
    tryUpdateView(() => {
      const container = role.getAvatarProxy()?.getContainer();
      if (container) container.visible = visible;
    });
  }
}

/** Stands still, and faces its target or the direction of its march. */
export class AIIdleAction extends RoleAction {
  override startAction(): void {
    this._role.animState = AnimState.idle;
    this._role.getInfo().setSpeed(0);
  }
  override tick(): void {
    const info = this._role.getInfo();
    const facedPosition = this.lockTarget()?.getInfo().getPosition() ?? info.getInitMovePos();
    // Only mirrors the character: it doesn't move, because its speed is 0.
    info.getVelocity().x = facedPosition.x < info.getPosition().x ? -1 : 1;
  }
}

const STOP_DISTANCE = 10;
/** Time from standstill to full speed. */
const ACCELERATION_MS = 300;
/** Roles of a camp keep this distance from each other while they move. */
const SEPARATION_DISTANCE = 56;
/**
 * If an ally is closer than this, but not too close, a role moves straight ahead. Turning to its target would bring them
 * too close again.
 */
const KEEP_LANE_DISTANCE = 66;

/** Moves a role towards its target, around other roles. */
export class AIMoveAction extends RoleAction {
  override startAction(): void {
    this._role.animState = AnimState.run;
  }
  override tick(dt: number): void {
    const target = this.lockTarget();
    const info = this._role.getInfo();
    if (target) {
      const { x, y } = target.getInfo().getPosition();
      this.move2point(x + this.computeSideStep(x, y), y, dt);
    } else {
      // Moves straight ahead from its current x position.
      this.move2point(info.getPosition().x, info.getInitMovePos().y, dt);
    }
  }

  /** Returns the horizontal offset from the target that avoids roles of the own camp. */
  private computeSideStep(targetX: number, targetY: number): number {
    const info = this._role.getInfo();
    const { x, y } = info.getPosition();
    if (Math.abs(y - targetY) < SEPARATION_DISTANCE) return 0;
    let offset = 0;
    for (const other of this._roleModel.aliveRolesOfCamp(info.campId)) {
      const otherInfo = other.getInfo();
      if (otherInfo === info) continue;
      const otherPosition = otherInfo.getPosition();
      const dx = otherPosition.x - x;
      const dy = otherPosition.y - y;
      const distanceSquared = dx * dx + dy * dy;
      if (distanceSquared < SEPARATION_DISTANCE * SEPARATION_DISTANCE)
        // Away from the other role.
        offset += otherPosition.x < x ? SEPARATION_DISTANCE / 2 : -SEPARATION_DISTANCE / 2;
      // Replaces the target's x by the role's own.
      else if (distanceSquared < KEEP_LANE_DISTANCE * KEEP_LANE_DISTANCE) return x - targetX;
    }
    return offset;
  }

  protected move2point(targetX: number, targetY: number, dt: number): void {
    const info = this._role.getInfo();
    if (!info.getBuffState().canMove()) return;
    const position = info.getPosition();
    const dx = targetX - position.x;
    const dy = targetY - position.y;
    const distanceSquared = dx * dx + dy * dy;
    // `!(…)` is also true for NaN.
    if (!(distanceSquared >= STOP_DISTANCE * STOP_DISTANCE)) return;
    const distance = Math.sqrt(distanceSquared);
    const velocity = info.getVelocity().setTo(dx / distance, dy / distance);
    const { maxSpeed } = info;
    const speed = Math.min(info.speed + (dt / ACCELERATION_MS) * maxSpeed, maxSpeed);
    info.setSpeed(speed);
    const step = 0.001 * dt * speed;
    const x = position.x + velocity.x * step;
    const y = position.y + velocity.y * step;
    info.updateDir(MathUtil.getDisAngle(position.x, position.y, x, y));
    position.setTo(x, y);
  }
}

/** Keeps walking while it plays the hit animation. */
export class AISimpleEnemyMoveAction extends AIMoveAction implements RoleEventListener {
  private _remainingHitTime = 0;
  private _listenedRoleId = 0;

  override startAction(): void {
    this._remainingHitTime = 0;
    super.startAction();
    this._listenedRoleId = this._role.getInfo().id;
    RoleEvents.of(this.roleState.dispatcher).on('RE_roleDamage', this._listenedRoleId, this);
  }
  override tick(dt: number): void {
    super.tick(dt);
    if (this._remainingHitTime <= 0) return;
    this._remainingHitTime -= dt;
    if (this._remainingHitTime <= 0) this._role.animState = AnimState.run;
  }
  override stopAction(): void {
    if (this._listenedRoleId !== 0)
      RoleEvents.of(this.roleState.dispatcher).off('RE_roleDamage', this._listenedRoleId);
    this._listenedRoleId = 0;
    super.stopAction();
  }
  onRoleEvent({ targetRole, reason }: DamageInfo): void {
    if (this._remainingHitTime > 0 || targetRole !== this._role || !interruptsTarget(reason)) return;
    this._remainingHitTime = this._role.getInfo().hitLastTime;
    this._role.animState = AnimState.hit;
  }
}

/** Turns to its target. The skill's script does everything else. */
export class AIUseSkillAction extends RoleAction {
  override startAction(): void {
    const target = this.lockTarget();
    if (target) this._role.getInfo().dirLookPos(target.getInfo().getPosition());
  }
}

/** Plays the hit animation, then returns to the idle state. */
export class AIHitAction extends RoleAction {
  private _elapsed = 0;

  override startAction(): void {
    this._elapsed = 0;
    this._role.animState = AnimState.hit;
  }
  override tick(dt: number): void {
    this._elapsed += dt;
    if (this._elapsed >= this._role.getInfo().hitLastTime)
      this.state.stateMachine.changeToState(RoleAIState.idle);
  }
}

/** The controlling script moves the role and selects its animations. */
export class AIManualCtrlAction extends RoleAction {
  override startAction(): void {
    this.setControlled(this._role, true);
  }
  override stopAction(): void {
    const role = this.roleState.sceneRole;
    if (role) this.setControlled(role, false);
  }
  private setControlled(role: BattleSceneRole, isControlled: boolean): void {
    role.getInfo().manualCtrl = isControlled;
    role.setAnimLock(MANUAL_LOCK_KEY, isControlled);
  }
}

/** Stands still after the end of the battle. */
export class AIWinLoseAction extends RoleAction {
  override startAction(): void {
    this._role.animState = AnimState.idle;
  }
}

/** Hides bars and marks, and plays an effect. When the state ends, the whole avatar is visible again. */
export class AIDeadAction extends RoleAction {
  override startAction(): void {
    const role = this._role;
    const info = role.getInfo();
    role.animState = AnimState.die;
    info.onDie();
    const avatar = role.getAvatarProxy();
    if (!avatar) return;
    tryUpdateView(() => avatar.setLayerVis(OVERLAY_LAYERS, false));
    if (role.hasDisposed()) return;
    this.showEffect({
      avatarType: 'mc',
      avatarPath: `${COMMON_EFFECTS_PATH}_mc.json`,
      aniName: info.campId === PLAYER_CAMP ? 'die_green' : 'die_red',
      scale: info.isBoss ? 1 : 0.5,
    });
  }
  override stopAction(): void {
    const role = this.roleState.sceneRole;
    if (!role || role.hasDisposed()) return;
    const avatar = role.getAvatarProxy();
    if (avatar) tryUpdateView(() => this.restore(avatar));
  }
  private restore(avatar: AvatarProxy): void {
    const container = avatar.getContainer();
    if (!container || container.destroyed) return;
    avatar.setLayerVis(BODY_LAYERS, true);
    container.alpha = 1;
    container.scaleX = container.scaleY = 1;
  }
}
