// Effects of buffs. Most of them only set the flag that `effects` defines.

import { reportError } from '../../../base/report';
import { Attr } from '../../../data/props';
import { BASIS_POINT, type PropertyComplexInfo } from '../../core/prop/propertyComplexInfo';
import type { BattleModel } from '../../core/scene/battleModel';
import { AmountType, Element } from '../../define/actions';
import type { DamageRequest, HealRequest } from '../../define/damage/damageRecords';
import { type BuffFlag, type EffectName, type EffectValues, effectOf, effects } from '../../define/effects';
import type { SceneRoleInfo } from '../../define/info/sceneRoleInfo';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattleRoleUtil } from '../../define/prop/battleRoleUtil';
import type { BattleBuff, BuffInfo } from '../../model/battleBuff';
import type { RoleModel } from '../../model/roleModel';

/** Effect of a buff. By default, it sets a flag of the role while the buff is active. */
export class BuffEffectBase {
  /** Info of the latest application. All soldiers of a hero share a buff, which belongs to the last attacker. */
  protected _info: BuffInfo;
  /** Undefined if the target was already dead. */
  protected readonly _target: BattleSceneRole | undefined;

  constructor(
    protected readonly _model: BattleModel,
    protected readonly _buff: BattleBuff,
    protected readonly _flag: BuffFlag | null,
  ) {
    this._info = _buff.getBuffInfo()!;
    this._target = this.roles.getAliveRoleById(this._info.targetRoleId);
  }
  /** Parameters of the effect. Those of other effects are undefined. */
  protected get params(): EffectValues {
    return this._info.effectParam as EffectValues;
  }
  protected get roles(): RoleModel {
    return this._model.getModel('roleModel');
  }
  /** Undefined after the owner has left the field. Effects that need its attack stop, all others continue. */
  protected get owner(): SceneRoleInfo | undefined {
    return this.roles.getRoleByIdIgnoreAlive(this._info.ownerRoleId)?.getInfo();
  }

  /** Called when the number of stacks changes. */
  onComposeTimesChange(_times: number): void {}
  /** `times` is the number of stacks. If a script ends the buff early, it is the number of remaining triggers. */
  takeEffect(_times: number): void {
    this.setFlag(true);
  }
  /** Returns true if the buff must end before its time. */
  checkEffectEnd(): boolean {
    return false;
  }
  /** Called when another buff of this kind is added to the existing one. */
  compose(info: BuffInfo): void {
    this._info = info;
  }
  effectEnd(): void {
    this.setFlag(false);
  }

  protected setFlag(isOn: boolean): void {
    if (this._flag) this._target?.getInfo().getBuffState()[this._flag].setLock(this._buff.buffKey, isOn);
  }
  protected createRequestBase() {
    const { ownerRoleId, targetRoleId, defineId, skillInfo, effectType } = this._info;
    return {
      // Damage and heals need a source on the field. If the owner has left, the target is its own source.
      sourceRoleId: this.owner ? ownerRoleId : targetRoleId,
      targetRoleId,
      buffDefineId: defineId,
      skillInfo,
      buffEffectType: effectType,
    };
  }
  protected createDamageRequest(damage: number, realDamageType: number): DamageRequest {
    const buffType = this._info.buffTagType;
    return { ...this.createRequestBase(), damage, realDamageType, retLostHp: 0, buffType };
  }
  protected causeDamage(damage: number, realDamageType: number, options?: { noShow: boolean }): void {
    const request = Object.assign(this.createDamageRequest(damage, realDamageType), options);
    this._model.dispatcher.fire('RDE_buffCauseDamage', request);
  }
  protected causeHeal(heal: number, options?: { noShow: boolean }): void {
    const request: HealRequest = { ...this.createRequestBase(), heal, retHealHp: 0, ...options };
    this._model.dispatcher.fire('RDE_buffCauseHeal', request);
  }
  /**
   * Returns a percentage of the owner's attack or the target's hit points, or a fixed amount. Returns null if the role
   * that it depends on is missing.
   */
  protected computeAmount(times: number, atk: number | undefined): number | null {
    const { causeDamageType, causeDamageValue } = this.params;
    const amount = causeDamageValue * times;
    const target = this._target?.getInfo();
    if (!target) return null;
    if (causeDamageType === AmountType.attack) return atk === undefined ? null : (amount * atk) / 100;
    if (causeDamageType === AmountType.maxHp) return (amount * target.maxHp) / 100;
    if (causeDamageType === AmountType.hp) return (amount * target.hp) / 100;
    return amount;
  }
}

/** Changes a property of the target. */
class BuffEffectChangeProp extends BuffEffectBase {
  override onComposeTimesChange(times: number): void {
    this.takeEffect(times);
  }

  override takeEffect(times: number): void {
    const info = this._target?.getInfo();
    if (!info) return;
    const propType = Number(this.params.propType);
    // Every hit sets the base value of the hit points. The change would be added again each time, and could kill the
    // role without a death event.
    if (propType === Attr.hp) {
      reportError(
        `buff ${this._info.defineId} can't change hit points: change their maximum, or cause damage or a heal`,
      );
      return;
    }
    const prop = info.getPropInfo(propType);
    const oldValue = prop.value;
    const change = times * this.params.propParamValue;
    this.changeProp(prop, change);
    if (this.isShield() && times > 0)
      this._model.dispatcher.fire('RE_addShield', {
        sceneRole: this._target!,
        addShieldValue: Math.floor(change),
      });
    if (propType === Attr.maxHp && oldValue > 0) this.adjustHp(prop.value - oldValue);
  }

  /** The value is ((base * A) + B) * C * D + E. The same key replaces the previous change, but `base` adds up. */
  private changeProp(prop: PropertyComplexInfo, change: number): void {
    const { propParamType } = this.params;
    const key = this._buff.buffKey;
    switch (propParamType) {
      case 'a':
        prop.setParamA(key, change);
        break;
      case 'b':
        prop.setParamB(key, change);
        break;
      case 'c':
        prop.setParamC(key, change);
        break;
      case 'd':
        prop.setParamD(key, change);
        break;
      case 'e':
        prop.setParamE(key, change);
        break;
      case 'base':
        prop.setBaseValue(prop.getBaseValue() + change);
        break;
      default:
        reportError(`can't find prop param type:${propParamType}`);
    }
  }

  /** Heals by an increase of the maximum, or removes hit points above a lower maximum. */
  private adjustHp(maxHpChange: number): void {
    const info = this._target!.getInfo();
    const excessHp = info.hp - info.maxHp;
    if (maxHpChange > 0) this.causeHeal(maxHpChange, { noShow: true });
    else if (maxHpChange < 0 && excessHp > 0) this.causeDamage(excessHp, Element.none, { noShow: true });
  }

  /** Parameter B of `Attr.shield` is the number of hits that the shield absorbs. */
  private isShield(): boolean {
    const { propType, propParamType } = this.params;
    return Number(propType) === Attr.shield && propParamType === 'b';
  }
  /** A shield ends when its last charge is used up. */
  override checkEffectEnd(): boolean {
    if (!this._target || !this.isShield()) return false;
    return !this._target.getInfo().getPropInfo(Attr.shield).getParamB().getValueItem(this._buff.buffKey);
  }
  override effectEnd(): void {
    // A change of 0 removes the modifier.
    if (!this.params.propParamKeep) this.takeEffect(/* times */ 0);
  }
}

/** Causes damage whenever the buff is triggered. */
class BuffEffectCauseDamage extends BuffEffectBase {
  override takeEffect(times: number): void {
    if (times <= 0) return;
    const element = this.params.causeRealDamageType;
    const { owner } = this;
    const atk = owner && BattleRoleUtil.me.countElementAtkValue(owner, element, owner.atk);
    const damage = this.computeAmount(times, atk);
    if (damage !== null) this.causeDamage(damage, element);
  }
}

class BuffEffectCauseHeal extends BuffEffectBase {
  override takeEffect(times: number): void {
    const heal = times > 0 ? this.computeAmount(times, this.owner?.atk) : null;
    if (heal !== null) this.causeHeal(heal);
  }
}

/** Values of `killType`, which determines the reported damage. */
const KillDamage = { hp: 1, maxHp: 2 } as const;
/** Damage of kills that takes all hit points, however many there are. */
const ALL_HIT_POINTS = 0;
/** Value of `kill_DieType` for kills that the target can survive. */
const DIES_BY_CHANCE = 0;

/** Kills the target, always or by chance. */
class BuffEffectKill extends BuffEffectBase {
  override takeEffect(times: number): void {
    if (times <= 0) return;
    const { kill_DieType: dieType, realKillType } = this.params;
    const target = this._target?.getInfo();
    if (dieType === DIES_BY_CHANCE && target && !this.rollKill(target)) return;
    const request = this.createDamageRequest(this.computeDamage(target), realKillType);
    request.buffDieEffectType = dieType;
    this._model.dispatcher.fire('RDE_buffKill', request);
  }
  private computeDamage(target: SceneRoleInfo | undefined): number {
    const { killType } = this.params;
    if (target && killType === KillDamage.hp) return target.hp;
    if (target && killType === KillDamage.maxHp) return target.maxHp;
    return ALL_HIT_POINTS;
  }

  private rollKill(target: SceneRoleInfo): boolean {
    const ownerBonus = this.owner?.getPropValue(Attr.addKill) ?? 0;
    const killChance = BASIS_POINT * (ownerBonus - target.getPropValue(Attr.killResistance));
    return this._model.random() < killChance;
  }
}

/** Taunts the target. */
class BuffEffectSneer extends BuffEffectBase {
  override takeEffect(times: number): void {
    super.takeEffect(times);
    const tauntingRole = this.roles.getAliveRoleById(this.params.sneerTargetRoleId);
    this._target?.getInfo().lockCntlr.setTauntTarget(tauntingRole?.getInfo().id ?? 0);
  }
  override compose(info: BuffInfo): void {
    super.compose(info);
    this.takeEffect(/* times */ 1);
  }
  override effectEnd(): void {
    super.effectEnd();
    this._target?.getInfo().lockCntlr.setTauntTarget(0);
  }
}

class BuffEffectBewitch extends BuffEffectBase {
  protected override setFlag(isOn: boolean): void {
    // Allies and enemies are swapped, so all targets are outdated.
    this._target?.getInfo().lockCntlr.clear();
    super.setFlag(isOn);
  }
}

/** No longer supported: use the action `battle_dispelRoleBuff`. */
class BuffEffectDispel extends BuffEffectBase {
  override takeEffect(): void {
    reportError('驱散buff(已经失效)');
  }
  override effectEnd(): void {
    reportError('驱散buff(已经失效)');
  }
}

const HANDLERS = {
  none: BuffEffectBase,
  prop: BuffEffectChangeProp,
  damage: BuffEffectCauseDamage,
  heal: BuffEffectCauseHeal,
  invincible: BuffEffectBase,
  stun: BuffEffectBase,
  controlImmunity: BuffEffectBase,
  taunt: BuffEffectSneer,
  untargetable: BuffEffectBase,
  dispel: BuffEffectDispel,
  stunImmunity: BuffEffectBase,
  frost: BuffEffectBase,
  frostImmunity: BuffEffectBase,
  vulnerable: BuffEffectBase,
  changedSkill: BuffEffectBase,
  kill: BuffEffectKill,
  silence: BuffEffectBase,
  bleed: BuffEffectCauseDamage,
  burn: BuffEffectCauseDamage,
  blocksPiercing: BuffEffectBase,
  bleedImmunity: BuffEffectBase,
  burnImmunity: BuffEffectBase,
  immovable: BuffEffectBase,
  bewitch: BuffEffectBewitch,
  bewitchImmunity: BuffEffectBase,
  stall: BuffEffectBase,
  stallImmunity: BuffEffectBase,
} satisfies Record<EffectName, typeof BuffEffectBase>;

export function buildBuffEffect(model: BattleModel, buff: BattleBuff): BuffEffectBase {
  const name = effectOf(buff.getBuffInfo()!.effectType) ?? 'none';
  return new HANDLERS[name](model, buff, effects[name].flag ?? null);
}

/** Checks whether a buff with this effect blocks another one. If it is added later, it removes the other one. */
export function blocksBuff(effectType: number, other: BuffInfo): boolean {
  const { blockedEffects, blocksSlows } = effects[effectOf(effectType) ?? 'none'];
  const otherEffect = effectOf(other.effectType);
  if (otherEffect && blockedEffects?.includes(otherEffect)) return true;
  if (!blocksSlows) return false;
  return otherEffect === 'prop' && other.isBad && Number(other.effectParam.propType) === Attr.moveSpeed;
}
