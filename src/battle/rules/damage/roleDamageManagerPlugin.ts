import type { AppEvent } from '../../../base/events';
import { reportError } from '../../../base/report';
import { Attr } from '../../../data/props';
import { BASIS_POINT } from '../../core/prop/propertyComplexInfo';
import type { BattleEvents } from '../../core/scene/battleDispatcher';
import {
  type DamageInfo,
  DamageReason,
  type DamageRequest,
  type HealRequest,
} from '../../define/damage/damageRecords';
import { SkillType } from '../../define/info/roleRecord';
import type { SceneRoleInfo } from '../../define/info/sceneRoleInfo';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattleRoleUtil } from '../../define/prop/battleRoleUtil';
import { BattlePluginModels } from '../battlePluginModels';

/** This fraction of attacks always hits, regardless of the target's dodge. */
const MIN_HIT_CHANCE = 0.05;

/** Returns 0 for invalid numbers, because amounts are computed by scripts. */
const finiteOrZero = (value: number | undefined): number => (Number.isFinite(value) ? value! : 0);
const ceilOrZero = (value: number): number => finiteOrZero(Math.ceil(value));

/** Returns the damage after armour and bonuses, at least 1. */
export function calcFinalDamage(
  source: SceneRoleInfo,
  target: SceneRoleInfo,
  damage: number,
  element: number,
): number {
  const roleUtil = BattleRoleUtil.me;
  const bonus =
    source.getPropValue(Attr.damageUp) +
    source.getRepression(target.roleJob, /* isAttack */ true) +
    roleUtil.getElementAddPer(source, element) -
    (target.getPropValue(Attr.damageDown) +
      target.getRepression(source.roleJob, /* isAttack */ false) +
      roleUtil.getElementReducePer(target, element));
  return Math.max(Math.round((damage - target.arm) * (1 + BASIS_POINT * bonus)), 1);
}

/** Events whose listeners can cancel the damage. */
type CancellableEvent =
  'RDE_onStartCalcRoleDamage' | 'RDE_beforeCalcRoleDamage' | 'RDE_beforeRoleDamage' | 'RDE_beforeDeathblow';

/**
 * Processes all damage, heals and deaths; `RoleModel` changes the hit points. Requests are completed before `fire`
 * returns, and listeners may send further requests meanwhile. The order of the random numbers must stay the same:
 * first the hit, then the critical hit.
 */
export class RoleDamageManagerPlugin extends BattlePluginModels {
  /** Handlers by the event that requests damage or a heal. */
  private readonly _handlers: { [K in keyof BattleEvents]?: (event: AppEvent<BattleEvents[K]>) => void } = {
    RDE_skillDirectDamage: ({ data }) => this.damageByAttack(data, DamageReason.skill),
    RDE_bulletDirectDamage: ({ data }) => this.damageByAttack(data, DamageReason.bullet),
    RDE_bulletDirectHeal: ({ data }) => this.heal(data, DamageReason.bullet),
    RDE_buffCauseDamage: ({ data }) => this.damageByEffect(data, DamageReason.buff),
    RDE_buffCauseHeal: ({ data }) => this.heal(data, DamageReason.buff),
    RDE_buffKill: ({ data }) => this.kill(data),
    RDE_snareDirectDamage: ({ data }) => this.damageByEffect(data, DamageReason.snare),
    RDE_snareDirectHeal: ({ data }) => this.heal(data, DamageReason.snare),
    RDE_skillDirectHeal: ({ data }) => this.heal(data, DamageReason.skill),
    RDE_geneCauseHeal: ({ data }) => this.heal(data, DamageReason.teamHeal),
  };

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    const toggleListener = <K extends keyof BattleEvents>(event: K): void =>
      this.dispatcher[method](event, this._handlers[event]!, this);
    for (const event in this._handlers) toggleListener(event as keyof BattleEvents);
  }

  /** Damage by skills and bullets. It can miss, and can be critical. */
  private damageByAttack(request: DamageRequest, reason: number): void {
    const sourceRole = this._roleModel.getRoleByIdIgnoreAlive(request.sourceRoleId);
    const targetRole = this._roleModel.getAliveRoleById(request.targetRoleId);
    if (!sourceRole || !targetRole) return;
    const info = this.buildInfo(request, request.damage, reason, sourceRole, targetRole);
    info.isAttack = request.skillInfo?.skillInfo.skillType === SkillType.basicAttack;
    if (!this.fireCancellable('RDE_onStartCalcRoleDamage', info)) return;
    const source = sourceRole.getInfo();
    const target = targetRole.getInfo();
    // Unlike `damageByEffect`, attacks on invincible roles also fire the event above, which ends the flash of the last hit.
    if (target.getBuffState().isInvincible()) return;
    if (!info.mustHit && !this.rollHit(source, target, info.addHit)) {
      info.retMis = true;
      request.retMiss = true;
      this.dispatcher.fire('RDE_damageMiss', info);
      return;
    }
    // Rolls even if the hit must be critical, because each random number changes all later ones.
    info.isCritical = this.rollCritical(source, target, info.addCrit) || info.mustCrit;
    if (!this.fireCancellable('RDE_beforeCalcRoleDamage', info)) return;
    request.retCritical = info.isCritical;
    this.applyDamage(request, info);
  }

  // Properties are in basis points (0.01 %), the parameters `addHit` and `addCrit` in percent. `addDodgeOff` is the chance
  // to hit a role that doesn't dodge.
  private rollHit(source: SceneRoleInfo, target: SceneRoleInfo, addHit: number): boolean {
    const hitChance = BASIS_POINT * source.getPropValue(Attr.addDodgeOff) + addHit / 100;
    const dodgeChance = BASIS_POINT * target.getPropValue(Attr.addDodge);
    return this.model.random() <= Math.max(hitChance - dodgeChance, MIN_HIT_CHANCE);
  }
  private rollCritical(source: SceneRoleInfo, target: SceneRoleInfo, addCrit: number): boolean {
    const critChance = BASIS_POINT * (source.getPropValue(Attr.addCrit) - target.getPropValue(Attr.addDcrit));
    return this.model.random() < critChance + addCrit / 100;
  }

  /** Damage by buffs and snares. It uses no random numbers, and doesn't hurt invincible roles. */
  private damageByEffect(request: DamageRequest, reason: number): void {
    const roles = this.findRoles(request);
    if (!roles) return;
    const { sourceRole, targetRole } = roles;
    if (targetRole.getInfo().getBuffState().isInvincible()) return;
    const info = this.buildInfo(request, request.damage, reason, sourceRole, targetRole);
    info.noShow = Boolean(request.noShow);
    if (this.fireCancellable('RDE_onStartCalcRoleDamage', info)) this.applyDamage(request, info);
  }

  /**
   * Kills a role, even if it is invincible. Ignores armour and shields. The requested damage is 0 or at least the role's
   * hit points.
   */
  private kill(request: DamageRequest): void {
    const roles = this.findRoles(request);
    if (!roles) return;
    const { sourceRole, targetRole } = roles;
    const info = this.buildInfo(request, request.damage, DamageReason.buffKill, sourceRole, targetRole);
    if (!this.fireCancellable('RDE_onStartCalcRoleDamage', info)) return;
    this.causeFinalDamage(request, info, info.damage || targetRole.getInfo().hp);
  }

  /** Returns null if a role is missing, which is reported, or if the target is dead. */
  private findRoles(request: DamageRequest) {
    const { sourceRoleId, targetRoleId, damage } = request;
    const targetRole = this._roleModel.getRoleByIdIgnoreAlive(targetRoleId);
    if (!targetRole) {
      reportError(`target role not exist!${sourceRoleId},${targetRoleId},${damage}`);
      return null;
    }
    if (!targetRole.getInfo().isAlive()) return null;
    const sourceRole = this._roleModel.getRoleByIdIgnoreAlive(sourceRoleId);
    if (!sourceRole || sourceRole.hasDisposed()) {
      reportError(`source role not exist!${sourceRoleId},${targetRoleId},${damage}`);
      return null;
    }
    return { sourceRole, targetRole };
  }

  private buildInfo(
    request: DamageRequest | HealRequest,
    damage: number,
    reason: number,
    sourceRole: BattleSceneRole,
    targetRole: BattleSceneRole,
  ): DamageInfo {
    const { addHit, addCrit, mustHit, isSpecAtk, buffType } = request as Partial<DamageRequest>;
    const isFromEffect =
      reason === DamageReason.buff || reason === DamageReason.buffKill || reason === DamageReason.snare;
    return {
      sourceRoleId: request.sourceRoleId,
      sourceRole,
      targetRoleId: request.targetRoleId,
      targetRole,
      damage: finiteOrZero(damage),
      causeDamage: 0,
      realDamageType: request.realDamageType ?? 0,
      isSpecAtk: Boolean(isSpecAtk),
      isAttack: false,
      isCritical: false,
      deltHp: 0,
      finalDeltHp: 0,
      isDeathblow: false,
      isDefense: false,
      noShow: false,
      skillInfo: request.skillInfo ?? null,
      extraInfo: isFromEffect ? { buffDefineId: request.buffDefineId, buffType } : {},
      mustHit: Boolean(mustHit),
      mustCrit: Boolean(request.mustCrit),
      addHit: finiteOrZero(addHit),
      addCrit: finiteOrZero(addCrit),
      reason,
      isInvalid: false,
      retMis: false,
      buffEffectType: request.buffEffectType,
      buffDieEffectType: request.buffDieEffectType,
    };
  }

  /** Fires an event. Returns false if a listener has cancelled the damage. */
  private fireCancellable(event: CancellableEvent, info: DamageInfo): boolean {
    this.dispatcher.fire(event, info);
    return !info.isInvalid;
  }

  private applyDamage(request: DamageRequest, info: DamageInfo): void {
    const source = info.sourceRole.getInfo();
    const target = info.targetRole.getInfo();
    let damage = calcFinalDamage(source, target, finiteOrZero(info.damage), info.realDamageType);
    // The property is in basis points (0.01 %).
    if (info.isCritical) damage *= BASIS_POINT * source.getPropValue(Attr.addCritDamage);
    damage = this.handleRoleShield(info.targetRole, ceilOrZero(damage));
    // The shield has absorbed the whole damage.
    if (damage <= 0) info.isDefense = true;
    this.causeFinalDamage(request, info, damage);
  }

  /** Returns the damage that remains. Shields consist of charges, and the oldest one absorbs a whole hit of any size. */
  private handleRoleShield(sceneRole: BattleSceneRole, damage: number): number {
    // Parameter B of the attribute has one modifier per shield: the number of hits that it still absorbs.
    const charges = sceneRole.getInfo().getPropInfo(Attr.shield).getParamB();
    if (!charges.hasEntries) return damage;
    const charge = charges.getValueList().find(({ value }) => value > 0);
    if (!charge) return damage;
    charges.setValue(charge.key, charge.value - 1);
    if (damage > 0) this.dispatcher.fire('RE_shieldAttacked', { sceneRole, atkValue: damage });
    return 0;
  }

  /** Applies the damage, unless a listener cancels it, and reports the death of the target. */
  private causeFinalDamage(request: DamageRequest, info: DamageInfo, damage: number): void {
    const { targetRole } = info;
    const target = targetRole.getInfo();
    const lostHp = Math.min(target.hp, damage);
    request.retLostHp = lostHp;
    info.causeDamage = damage;
    info.damage = ceilOrZero(lostHp);
    info.isDeathblow = target.hp <= info.damage;
    info.deltHp = -info.damage;
    if (!this.fireCancellable('RDE_beforeRoleDamage', info) || !target.isAlive()) return;
    if (info.isDeathblow && (!this.fireCancellable('RDE_beforeDeathblow', info) || !target.isAlive())) return;
    const isLastHit = target.hp + info.deltHp <= 0;
    this._roleModel.causeRoleDamage(info);
    this.dispatcher.fire('RDE_hpChange', info);
    // The damage can trigger another hit, which then reports the death itself.
    if (!isLastHit || targetRole.hasDisposed() || target.isAlive()) return;
    const skillInfo = info.skillInfo?.skillInfo;
    this._roleModel.notifyRoleDead({
      sceneRole: targetRole,
      deadRoleId: info.targetRoleId,
      killerRoleId: info.sourceRoleId,
      reason: info.reason,
      extraInfo: info.extraInfo,
      skillInfo,
      skillLevel: skillInfo?.skillLevel,
    });
  }

  private heal(request: HealRequest, reason: number): void {
    const sourceRole = this._roleModel.getRoleByIdIgnoreAlive(request.sourceRoleId);
    const targetRole = this._roleModel.getAliveRoleById(request.targetRoleId);
    if (!sourceRole || !targetRole) return;
    const source = sourceRole.getInfo();
    const target = targetRole.getInfo();
    // `info.damage` is the healed amount, because events for damage and heals have the same data.
    const info = this.buildInfo(request, request.heal, reason, sourceRole, targetRole);
    info.noShow = Boolean(request.noShow);
    info.isDefense = Boolean(request.isDefense);
    info.extraInfo = {};
    if (reason === DamageReason.buff) info.extraInfo.buffDefineId = request.buffDefineId;
    if (reason === DamageReason.snare) info.extraInfo.snareId = request.snareId;
    if (info.mustCrit) {
      info.isCritical = true;
      // The whole factor, not an addition: 15000 is 150 %.
      info.damage *= BASIS_POINT * source.getPropValue(Attr.addCritDamage);
    }
    // The factor is an integer by design: a bonus up to 100 % doubles heals, up to 200 % triples them.
    info.damage = Math.ceil(info.damage * Math.ceil(1 + BASIS_POINT * source.getPropValue(Attr.addHeal)));
    const applied = Math.min(info.damage, target.maxHp - target.hp);
    // `!(…)` is also true for NaN.
    if (!(applied > 0)) return;
    request.retHealHp = applied;
    info.deltHp = info.damage;
    this._roleModel.causeRoleHeal(info);
    this.dispatcher.fire('RDE_hpChange', info);
  }
}
