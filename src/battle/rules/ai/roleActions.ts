// What a role does in each state. Actions serve one role after another: they set everything anew when they start.

import { type AvatarProxy, tryUpdateView } from '../../define/avatar/avatarProxy';
import { PLAYER } from '../../define/camps';
import { causesFlinch, type DamageInfo } from '../../define/damage/damageRecords';
import { MathUtil } from '../../define/geometry/mathUtil';
import { RoleJob } from '../../define/info/roleRecord';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { AnimState } from '../../define/object/roleStateHelper';
import type { RoleModel } from '../../model/roleModel';
import { RoleEvents } from './roleEvents';
import { AIRoleStateActionBase, RoleAIState } from './roleStates';

const COMMON_EFFECTS = 'res/battle/role/effect/tongyong/tongyong';
/** Bars, marks and plate go at once; the figure is still seen to fall. */
export const OVERLAY_LAYERS = ['layer_belowRole', 'layer_roleTopUI', 'layer_aboveRole'];
const BODY_LAYERS = [...OVERLAY_LAYERS, 'layer_role'];
const BORN_KEY = '_AI_STATE_BORN_LOCK_KEY_';
const MANUAL_KEY = 'manualCtrlLockKey';

abstract class RoleAction extends AIRoleStateActionBase {
  /** To be asked only while the mind has a role. */
  protected get _role(): BattleSceneRole {
    return this.roleState.sceneRole!;
  }
  protected get _roles(): RoleModel {
    return this.roleState.model.getModel('roleModel');
  }
  protected lockTarget(): BattleSceneRole | undefined {
    const id = this._role.getInfo().lockTargetId;
    return id === 0 ? undefined : this._roles.getAliveRoleById(id);
  }
  /** An effect on the role that plays once. */
  protected showEffect(avatarType: string, avatarPath: string, aniName: string, scale?: number): void {
    this.roleState.dispatcher.fire('EE_afterBuffAdded', {
      entityId: this._roles.buildEffectEntityId(),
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

/** Arrives: can neither be aimed at nor hurt, and starts no skill. */
export class AIBornAction extends RoleAction {
  private _elapsed = 0;

  override startAction(): void {
    const role = this._role;
    const info = role.getInfo();
    this._elapsed = 0;
    role.animState = AnimState.in;
    info.setSpeed(0);
    info.getVelocity().y = info.campId === PLAYER ? 1 : -1;
    const job = info.roleJob;
    if (job === RoleJob.leader) this.show(role, false);
    else if (job !== RoleJob.house && info.campId === PLAYER)
      this.showEffect('spn', `${COMMON_EFFECTS}.json`, 'qizi_shangzhen');
    this.protect(role, true);
  }
  override tick(dt: number): void {
    this._elapsed += dt;
    if (this._elapsed >= (this._role.getInfo().getDefineInfo()?.bornTime ?? 0))
      this.state.stateMachine.changeToState(RoleAIState.idle);
  }
  override stopAction(): void {
    const role = this.roleState.sceneRole;
    if (!role || role.hasDisposed()) return;
    this.protect(role, false);
    this.show(role, true);
  }

  private protect(role: BattleSceneRole, on: boolean): void {
    const info = role.getInfo();
    info.getBuffState().cannotBeTarget.setLock(BORN_KEY, on);
    info.getBuffState().invincible.setLock(BORN_KEY, on);
    info.canUseSkill = !on;
  }
  private show(role: BattleSceneRole, visible: boolean): void {
    tryUpdateView(() => {
      const container = role.getAvatarProxy()?.getContainer();
      if (container) container.visible = visible;
    });
  }
}

/** Stands and looks at its target, or to where it will march. */
export class AIIdleAction extends RoleAction {
  override startAction(): void {
    this._role.animState = AnimState.idle;
    this._role.getInfo().setSpeed(0);
  }
  override tick(): void {
    const info = this._role.getInfo();
    const aim = this.lockTarget()?.getInfo().getPosition() ?? info.getInitMovePos();
    info.getVelocity().x = aim.x < info.getPosition().x ? -1 : 1;
  }
}

const STOP_DISTANCE = 10;
/** ms from standstill to full speed. */
const ACCELERATION_MS = 300;
/** Roles of one camp keep this far from each other on their way. */
const SEPARATION_DISTANCE = 56;
const KEEP_LANE_DISTANCE = 66;

export class AIMoveAction extends RoleAction {
  override startAction(): void {
    this._role.animState = AnimState.run;
  }
  override tick(dt: number): void {
    const target = this.lockTarget();
    const info = this._role.getInfo();
    if (target) {
      const { x, y } = target.getInfo().getPosition();
      this.move2point(x + this.sideStep(x, y), y, dt);
    } else {
      // Straight ahead, wherever the last fight has left it.
      this.move2point(info.getPosition().x, info.getInitMovePos().y, dt);
    }
  }

  /** How far beside the target to aim, so that the own people are not in the way. */
  private sideStep(targetX: number, targetY: number): number {
    const info = this._role.getInfo();
    const { x, y } = info.getPosition();
    if (Math.abs(y - targetY) < SEPARATION_DISTANCE) return 0;
    let offset = 0;
    for (const other of this._roles.aliveOfCamp(info.campId)) {
      const otherInfo = other.getInfo();
      if (otherInfo === info) continue;
      const place = otherInfo.getPosition();
      const dx = place.x - x;
      const dy = place.y - y;
      const d2 = dx * dx + dy * dy;
      if (d2 < SEPARATION_DISTANCE * SEPARATION_DISTANCE)
        offset += place.x < x ? SEPARATION_DISTANCE / 2 : -SEPARATION_DISTANCE / 2;
      else if (d2 < KEEP_LANE_DISTANCE * KEEP_LANE_DISTANCE) return x - targetX;
    }
    return offset;
  }

  protected move2point(aimX: number, aimY: number, dt: number): void {
    const info = this._role.getInfo();
    if (!info.getBuffState().canMove()) return;
    const position = info.getPosition();
    const dx = aimX - position.x;
    const dy = aimY - position.y;
    const d2 = dx * dx + dy * dy;
    if (!(d2 >= STOP_DISTANCE * STOP_DISTANCE)) return;
    const distance = Math.sqrt(d2);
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

/** Walks on while it flinches. */
export class AISimpleEnemyMoveAction extends AIMoveAction {
  private _hitTime = 0;
  private _listening = 0;

  override startAction(): void {
    this._hitTime = 0;
    super.startAction();
    this._listening = this._role.getInfo().id;
    RoleEvents.of(this.roleState.dispatcher).on('RE_roleDamage', this._listening, this.onDamage, this);
  }
  override tick(dt: number): void {
    super.tick(dt);
    if (this._hitTime <= 0) return;
    this._hitTime -= dt;
    if (this._hitTime <= 0) this._role.animState = AnimState.run;
  }
  override stopAction(): void {
    if (this._listening !== 0)
      RoleEvents.of(this.roleState.dispatcher).off('RE_roleDamage', this._listening, this.onDamage, this);
    this._listening = 0;
    super.stopAction();
  }
  private onDamage({ targetRole, reason }: DamageInfo): void {
    if (this._hitTime > 0 || targetRole !== this._role || !causesFlinch(reason)) return;
    this._hitTime = this._role.getInfo().hitLastTime;
    this._role.animState = AnimState.hit;
  }
}

/** Turns to its target; the skill's script does the rest. */
export class AIUseSkillAction extends RoleAction {
  override startAction(): void {
    const target = this.lockTarget();
    if (target) this._role.getInfo().dirLookPos(target.getInfo().getPosition());
  }
}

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

/** Whatever script took control moves the role and chooses its clips. */
export class AIManualCtrlAction extends RoleAction {
  override startAction(): void {
    this.control(this._role, true);
  }
  override stopAction(): void {
    const role = this.roleState.sceneRole;
    if (role) this.control(role, false);
  }
  private control(role: BattleSceneRole, on: boolean): void {
    role.getInfo().manualCtrl = on;
    role.setAnimLock(MANUAL_KEY, on);
  }
}

export class AIWinLoseAction extends RoleAction {
  override startAction(): void {
    this._role.animState = AnimState.idle;
  }
}

/** Bars and marks vanish, and an effect plays. When the state ends, the whole figure is seen again. */
export class AIDeadAction extends RoleAction {
  override startAction(): void {
    const role = this._role;
    const info = role.getInfo();
    role.animState = AnimState.die;
    info.onDie();
    const avatar = role.getAvatarProxy();
    if (!avatar) return;
    tryUpdateView(() => avatar.setLayerVis(OVERLAY_LAYERS, false));
    const clip = info.campId === PLAYER ? 'die_green' : 'die_red';
    if (!role.hasDisposed()) this.showEffect('mc', `${COMMON_EFFECTS}_mc.json`, clip, info.isBoss ? 1 : 0.5);
  }
  override stopAction(): void {
    const role = this.roleState.sceneRole;
    const avatar = role?.hasDisposed() ? null : role?.getAvatarProxy();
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
