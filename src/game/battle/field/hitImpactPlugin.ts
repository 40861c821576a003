import type { AppEvent } from '../../../base/events';
import {
  type DamageInfo,
  interruptsTarget,
  type RoleDeathNotice,
} from '../../../battle/define/damage/damageRecords';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import type { Node } from '../../../engine/display/node';
import { RoleAvatar } from '../../avatar/roleAvatar';
import { BattleViewPlugin } from '../viewPlugin';

const CHARACTER_LAYER = 'layer_role';
const KNOCKBACK_MS = 150;
const KNOCKBACK_PX = { normal: 5, critical: 11, house: 3 } as const;
/** Time for which both animations pause at a critical hit. */
const HIT_STOP_MS = 70;
/** Duration of the death animation, including the pause before it. */
const DEATH_CLIP_MS = 700;

function getKnockbackPx(isHouse: boolean, isCritical: boolean): number {
  if (isHouse) return KNOCKBACK_PX.house;
  return isCritical ? KNOCKBACK_PX.critical : KNOCKBACK_PX.normal;
}

interface Point {
  x: number;
  y: number;
}
/** Returns a vector of length 1 from the attacker to the target, or upwards if there is no attacker. */
function getDirection(attacker: Point | undefined, target: Point): Point {
  if (!attacker) return { x: 0, y: -1 };
  const dx = target.x - attacker.x;
  const dy = target.y - attacker.y;
  const distance = Math.hypot(dx, dy) || 1;
  return { x: dx / distance, y: dy / distance };
}

/** Movement of a character away from its attacker. `x` and `y` are the offset in px at the time of the hit. */
interface Knockback {
  character: Node;
  x: number;
  y: number;
  remainingMs: number;
}

/**
 * Adds impact to hits: the target is knocked back, critical hits briefly pause both animations, and dead roles stay
 * visible while they fall.
 */
export class BattleHitImpactPlugin extends BattleViewPlugin {
  private readonly _knockbacks = new Map<number, Knockback>();
  /** Dead roles whose death animation is playing, with its remaining time in ms. */
  private readonly _dyingRoles = new Map<BattleSceneRole, number>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('RE_roleDamage', this.onDamage, this);
    this.dispatcher[method]('RE_roleDead', this.onDead, this);
    this.dispatcher[method]('RE_rolePrevDispose', this.onRoleDispose, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
  }
  private avatarOf(role: BattleSceneRole | undefined): RoleAvatar | null {
    const avatar = role?.getAvatarProxy();
    return avatar instanceof RoleAvatar && !avatar.hasDisposed() ? avatar : null;
  }

  private onDamage({ data }: AppEvent<DamageInfo>): void {
    const { reason, targetRole, sourceRoleId, isCritical } = data;
    if (!interruptsTarget(reason)) return;
    const avatar = this.avatarOf(targetRole);
    const character = avatar?.getLayer(CHARACTER_LAYER);
    if (!avatar || !character) return;
    const info = targetRole.getInfo();
    const source = this._roleModel.getRoleByIdIgnoreAlive(sourceRoleId);
    const { x, y } = getDirection(source?.getInfo().getPosition(), info.getPosition());
    const knockbackPx = getKnockbackPx(info.isHouse, isCritical);
    // The knockback is applied inside the avatar, which is mirrored if the role looks to the other side.
    const mirrorSign = avatar.getContainer().scaleX < 0 ? -1 : 1;
    this._knockbacks.set(info.id, {
      character,
      x: mirrorSign * knockbackPx * x,
      y: knockbackPx * y,
      remainingMs: KNOCKBACK_MS,
    });
    if (!isCritical || info.isHouse) return;
    avatar.startHitStop(HIT_STOP_MS);
    this.avatarOf(source)?.startHitStop(HIT_STOP_MS);
  }

  private onDead({ data }: AppEvent<RoleDeathNotice>): void {
    this._dyingRoles.set(data.sceneRole, DEATH_CLIP_MS);
  }
  private onRoleDispose({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this._knockbacks.delete(data.sceneRole.getInfo().id);
    this._dyingRoles.delete(data.sceneRole);
  }

  private onViewTick(): void {
    const dt = this._clockModel.getViewDeltTime();
    this.updateKnockbacks(dt);
    this.hideDeadRoles(dt);
  }
  private updateKnockbacks(dt: number): void {
    for (const [id, knockback] of this._knockbacks) {
      knockback.remainingMs = Math.max(0, knockback.remainingMs - dt);
      // Squared, so that the character returns fast at first and then slows down.
      const knockbackFraction = (knockback.remainingMs / KNOCKBACK_MS) ** 2;
      if (!knockback.character.destroyed) {
        knockback.character.x = knockback.x * knockbackFraction;
        knockback.character.y = knockback.y * knockbackFraction;
      }
      if (knockbackFraction === 0) this._knockbacks.delete(id);
    }
  }
  /** Hides characters whose death animation has ended. */
  private hideDeadRoles(dt: number): void {
    for (const [role, remainingMs] of this._dyingRoles) {
      if (remainingMs > dt) this._dyingRoles.set(role, remainingMs - dt);
      else {
        this._dyingRoles.delete(role);
        // Revived roles stay visible.
        if (!role.getInfo().isAlive()) this.avatarOf(role)?.setLayerVis([CHARACTER_LAYER], false);
      }
    }
  }
  override dispose(): void {
    this._knockbacks.clear();
    this._dyingRoles.clear();
    super.dispose();
  }
}
