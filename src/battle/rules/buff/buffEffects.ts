// What buffs do. Most of them only hold the flag that their effect names.

import { reportError } from '../../../base/report';
import { Attr } from '../../../data/props';
import type { BattleModel } from '../../core/scene/battleModel';
import { Measure } from '../../define/actions';
import type { DamageRequest, HealRequest } from '../../define/damage/damageRecords';
import { type BuffFlag, type EffectName, effectOf, effects } from '../../define/effects';
import type { SceneRoleInfo } from '../../define/info/sceneRoleInfo';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattleRoleUtil } from '../../define/prop/battleRoleUtil';
import type { BattleBuff, BuffInfo } from '../../model/battleBuff';
import type { RoleModel } from '../../model/roleModel';

export class BuffEffectBase {
  /** Of the newest application: all copies of a hero share a buff, and the last one to strike owns it. */
  protected _info: BuffInfo;
  /** None when the target was dead already. */
  protected readonly _target: BattleSceneRole | undefined;

  constructor(
    protected readonly _model: BattleModel,
    protected readonly _buff: BattleBuff,
    protected readonly _flag: BuffFlag | null,
  ) {
    this._info = _buff.getBuffInfo()!;
    this._target = this.roles.getAliveRoleById(this._info.targetRoleId);
  }
  protected get roles(): RoleModel {
    return this._model.getModel('roleModel');
  }
  /** None once the owner has left the field: what needs its strength stops, all else runs on. */
  protected get owner(): SceneRoleInfo | undefined {
    return this.roles.getRoleByIdIgnoreAlive(this._info.ownerRoleId)?.getInfo();
  }

  onComposeTimesChange(_times: number): void {}
  /** `times` is how much the buff counts: its stacks, or what is left of it when it bursts. */
  takeEffect(_times: number): void {
    this.hold(true);
  }
  checkEffectEnd(): boolean {
    return false;
  }
  compose(info: BuffInfo): void {
    this._info = info;
  }
  effectEnd(): void {
    this.hold(false);
  }

  protected hold(on: boolean): void {
    if (this._flag) this._target?.getInfo().getBuffState()[this._flag].setLock(this._buff.buffKey, on);
  }
  protected requestBase() {
    const { ownerRoleId, targetRoleId, defineId, skillInfo, effectType } = this._info;
    return {
      sourceRoleId: this.owner ? ownerRoleId : targetRoleId,
      targetRoleId,
      buffDefineId: defineId,
      skillInfo,
      buffEffectType: effectType,
    };
  }
  protected causeDamage(damage: number, realDamageType: number, more?: Partial<DamageRequest>): void {
    const buffType = this._info.buffTagType;
    const request: DamageRequest = {
      ...this.requestBase(),
      damage,
      realDamageType,
      retLostHp: 0,
      buffType,
      ...more,
    };
    this._model.dispatcher.fire('RDE_buffCauseDamage', request);
  }
  protected causeHeal(heal: number, more?: Partial<HealRequest>): void {
    const request: HealRequest = { ...this.requestBase(), heal, retHealHp: 0, ...more };
    this._model.dispatcher.fire('RDE_buffCauseHeal', request);
  }
  /** Percent of the owner's attack, of the target's full or present hit points, or the amount itself. */
  protected amount(times: number, atk: number | undefined): number | null {
    const { causeDamageType, causeDamageValue } = this._info.effectParam;
    const value = causeDamageValue * times;
    const target = this._target?.getInfo();
    if (!target) return null;
    if (causeDamageType === Measure.attack) return atk === undefined ? null : (value * atk) / 100;
    if (causeDamageType === Measure.maxHp) return (value * target.maxHp) / 100;
    if (causeDamageType === Measure.hp) return (value * target.hp) / 100;
    return value;
  }
}

class BuffEffectChangeProp extends BuffEffectBase {
  override onComposeTimesChange(times: number): void {
    this.takeEffect(times);
  }

  override takeEffect(times: number): void {
    const info = this._target?.getInfo();
    if (!info) return;
    const { propParamType, propParamValue } = this._info.effectParam;
    const propType = Number(this._info.effectParam.propType);
    // Each blow sets the hit points anew. The change would be added once more each time, and kill without a death.
    if (propType === Attr.hp) {
      reportError(`buff ${this._info.defineId} can't hold hit points: use the full ones, a blow or a heal`);
      return;
    }
    const prop = info.getPropInfo(propType);
    const oldMaxHp = propType === Attr.maxHp ? prop.value : 0;
    const value = times * propParamValue;
    const key = this._buff.buffKey;
    switch (propParamType) {
      case 'a':
        prop.setParamA(key, value);
        break;
      case 'b':
        prop.setParamB(key, value);
        if (propType === Attr.shield && times > 0 && this._target) {
          const addShieldValue = Math.floor(value);
          this._model.dispatcher.fire('RE_addShield', { sceneRole: this._target, addShieldValue });
        }
        break;
      case 'c':
        prop.setParamC(key, value);
        break;
      case 'd':
        prop.setParamD(key, value);
        break;
      case 'e':
        prop.setParamE(key, value);
        break;
      case 'base':
        prop.setBaseValue(prop.getBaseValue() + value);
        break;
      default:
        reportError(`can't find prop param type:${propParamType}`);
    }
    if (oldMaxHp > 0) this.followMaxHp(prop.value - oldMaxHp);
  }

  private followMaxHp(change: number): void {
    const info = this._target!.getInfo();
    const excess = info.hp - info.maxHp;
    if (change > 0) this.causeHeal(change, { noShow: true });
    else if (change < 0 && excess > 0) this.causeDamage(excess, 0, { noShow: true });
  }

  /** A shield is over when its last charge is used up. */
  override checkEffectEnd(): boolean {
    const { propType, propParamType } = this._info.effectParam;
    if (Number(propType) !== Attr.shield || propParamType !== 'b' || !this._target) return false;
    return !this._target.getInfo().getPropInfo(Attr.shield).getParamB().getValueItem(this._buff.buffKey);
  }
  override effectEnd(): void {
    if (!this._info.effectParam.propParamKeep) this.takeEffect(0);
  }
}

class BuffEffectCauseDamage extends BuffEffectBase {
  override takeEffect(times: number): void {
    if (!(times > 0)) return;
    const element = this._info.effectParam.causeRealDamageType;
    const { owner } = this;
    const atk = owner && BattleRoleUtil.me.countElementAtkValue(owner, element, owner.atk);
    const damage = this.amount(times, atk);
    if (damage !== null) this.causeDamage(damage, element);
  }
}

class BuffEffectCauseHeal extends BuffEffectBase {
  override takeEffect(times: number): void {
    const heal = times > 0 ? this.amount(times, this.owner?.atk) : null;
    if (heal !== null) this.causeHeal(heal);
  }
}

class BuffEffectKill extends BuffEffectBase {
  override takeEffect(times: number): void {
    if (!(times > 0)) return;
    const { kill_DieType: dieType, killType, realKillType } = this._info.effectParam;
    const target = this._target?.getInfo();
    if (dieType === 0 && target) {
      const luck = (this.owner?.getPropValue(Attr.addKill) ?? 0) - target.getPropValue(Attr.killResistance);
      if (this._model.random() >= 0.0001 * luck) return;
    }
    let damage = 0;
    if (killType === 1) damage = target?.hp ?? 0;
    if (killType === 2) damage = target?.maxHp ?? 0;
    const request: DamageRequest = {
      ...this.requestBase(),
      damage,
      realDamageType: realKillType,
      retLostHp: 0,
      buffType: this._info.buffTagType,
      buffDieEffectType: dieType,
    };
    this._model.dispatcher.fire('RDE_buffKill', request);
  }
}

class BuffEffectSneer extends BuffEffectBase {
  override takeEffect(times: number): void {
    super.takeEffect(times);
    const id = this._info.effectParam.sneerTargetRoleId;
    this._target?.getInfo().lockCntlr.setTauntTarget(this.roles.getAliveRoleById(id) ? id : 0);
  }
  override compose(info: BuffInfo): void {
    super.compose(info);
    this.takeEffect(1);
  }
  override effectEnd(): void {
    super.effectEnd();
    this._target?.getInfo().lockCntlr?.setTauntTarget(0);
  }
}

class BuffEffectBewitch extends BuffEffectBase {
  protected override hold(on: boolean): void {
    // Who was an enemy is a friend now, and the other way round.
    this._target?.getInfo().lockCntlr?.clear();
    super.hold(on);
  }
}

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
  hurt: BuffEffectCauseDamage,
  mend: BuffEffectCauseHeal,
  invincible: BuffEffectBase,
  stun: BuffEffectBase,
  steady: BuffEffectBase,
  taunt: BuffEffectSneer,
  hidden: BuffEffectBase,
  dispel: BuffEffectDispel,
  noStun: BuffEffectBase,
  frost: BuffEffectBase,
  noFrost: BuffEffectBase,
  vulnerable: BuffEffectBase,
  changedSkill: BuffEffectBase,
  kill: BuffEffectKill,
  silence: BuffEffectBase,
  bleed: BuffEffectCauseDamage,
  burn: BuffEffectCauseDamage,
  solid: BuffEffectBase,
  noBleed: BuffEffectBase,
  noBurn: BuffEffectBase,
  rooted: BuffEffectBase,
  bewitch: BuffEffectBewitch,
  noBewitch: BuffEffectBase,
  stall: BuffEffectBase,
  noStall: BuffEffectBase,
} satisfies Record<EffectName, typeof BuffEffectBase>;

export function buildBuffEffect(model: BattleModel, buff: BattleBuff): BuffEffectBase {
  const name = effectOf(buff.getBuffInfo()!.effectType) ?? 'none';
  return new HANDLERS[name](model, buff, effects[name].flag ?? null);
}

/** Whether a buff of that effect keeps the other one away. When it comes second, it ends the other one. */
export function refusesBuff(effectType: number, other: BuffInfo): boolean {
  const { refuses, refusesSlows } = effects[effectOf(effectType) ?? 'none'];
  const name = effectOf(other.effectType);
  if (name && refuses?.includes(name)) return true;
  return (
    Boolean(refusesSlows) &&
    name === 'prop' &&
    other.isBad &&
    Number(other.effectParam.propType) === Attr.moveSpeed
  );
}
