import { Point } from '../../../base/point';
import { PointUtils } from '../../../base/pointUtils';
import type { BattleModel } from '../../core/scene/battleModel';
import { SkillItemEffect, SnareMove, SnareTrigger } from '../../define/actions';
import type { DamageRequest, HealRequest } from '../../define/damage/damageRecords';
import type { SceneRoleInfo } from '../../define/info/sceneRoleInfo';
import type { SceneRoleSkillInfo } from '../../define/info/sceneRoleSkillInfo';
import type { SceneSnareInfo, SnareRecord } from '../../define/info/sceneSnareInfo';
import type { BattleSceneSnare } from '../../define/object/sceneObjects';
import { BattleRoleUtil } from '../../define/prop/battleRoleUtil';
import type { RoleModel } from '../../model/roleModel';

/** Returns the first error of a snare, or null. Without its times, a snare would never end. */
export function validateSnare({ baseInfo }: SnareRecord): string | null {
  const { moveParam, moveTarget, triggerParam, x, y } = baseInfo;
  // Scripts may contain these numbers as text.
  const moveType = Number(baseInfo.moveType);
  const triggerType = Number(baseInfo.triggerType);
  const effectType = Number(baseInfo.effectType);
  const [delay, interval, lifetime] = triggerParam ?? [];
  if (!Number.isFinite(x + y)) return `has the position ${x},${y}`;
  if (moveType !== SnareMove.stay && moveType !== SnareMove.follow)
    return `has the move type ${baseInfo.moveType}`;
  if (moveType === SnareMove.follow && moveTarget && !Number.isFinite(moveParam?.[0])) return 'has no speed';
  if (triggerType !== SnareTrigger.interval) return `has the trigger type ${baseInfo.triggerType}`;
  if (![delay, interval, lifetime].every(Number.isFinite)) return `has the times ${triggerParam}`;
  const effectTypes: number[] = Object.values(SkillItemEffect);
  if (!effectTypes.includes(effectType)) return `has the effect ${baseInfo.effectType}`;
  return null;
}

/** Moves a snare, and regularly applies it to the roles that its script selects. */
export class SceneSnareHandler {
  private readonly _info: SceneSnareInfo;
  private readonly _roleModel: RoleModel;
  private readonly _offsetToTarget = new Point();
  private _elapsed = 0;
  private _nextTriggerTime: number;
  private _hasTriggered = false;
  private _isExpired = false;
  private _isDisposed = false;

  constructor(
    private readonly _model: BattleModel,
    private readonly _snare: BattleSceneSnare,
    private readonly _skill: SceneRoleSkillInfo | null,
  ) {
    this._info = _snare.getInfo();
    this._roleModel = _model.getModel('roleModel');
    const [delay] = this._info.triggerParam;
    this._nextTriggerTime = delay;
  }
  /** True if the snare took effect in this tick. */
  hasTakeEffect(): boolean {
    return this._hasTriggered;
  }
  isExpired(): boolean {
    return this._isExpired;
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }
  dispose(): void {
    this._isDisposed = true;
  }

  tick(dt: number): void {
    this.move(dt);
    this._hasTriggered = this.updateTimer(dt);
    if (this._hasTriggered) this.takeEffect();
  }

  private move(dt: number): void {
    const { moveTarget, moveType, moveParam } = this._info;
    if (Number(moveType) !== SnareMove.follow || !moveTarget) return;
    const position = this._info.getPosition();
    const direction = PointUtils.substract(moveTarget, position, this._offsetToTarget);
    const distanceSquared = direction.dot(direction);
    const step = (moveParam[0] * dt) / 1000;
    if (distanceSquared <= step * step) position.copyFrom(moveTarget);
    else position.add(direction.normalize().mul(step));
  }

  /** Advances the timer. Returns true after the first delay and then at each interval, at most once per tick. */
  private updateTimer(dt: number): boolean {
    const [delay, interval, lifetime] = this._info.triggerParam;
    this._elapsed += dt;
    // Snares take effect at least once, even if their lifetime is shorter than the delay.
    if (this._elapsed < delay) return false;
    if (this._elapsed >= lifetime) this._isExpired = true;
    if (this._elapsed < this._nextTriggerTime) return false;
    this._nextTriggerTime += interval;
    return true;
  }

  private takeEffect(): void {
    const info = this._info;
    const owner = this._roleModel.getRoleByIdIgnoreAlive(info.ownerId)?.getInfo();
    const effect = Number(info.effectType);
    if (!owner || effect === SkillItemEffect.none) return;
    const amount = this.computeAmount(effect, owner);
    const isDamage = effect === SkillItemEffect.damage || effect === SkillItemEffect.fixedDamage;
    for (const role of info.getSelectTarget()) {
      if (role.hasDisposed()) continue;
      if (isDamage) this.causeDamage(role.getInfo().id, amount);
      else this.causeHeal(role.getInfo().id, amount);
    }
  }
  /** Returns a percentage of the owner's attack, or a fixed amount. */
  private computeAmount(effect: number, owner: SceneRoleInfo): number {
    const [amount] = this._info.effectParam;
    if (effect === SkillItemEffect.heal) return Math.floor((owner.atk * amount) / 100);
    if (effect !== SkillItemEffect.damage) return amount;
    const atk = BattleRoleUtil.me.countElementAtkValue(owner, this._info.realDamageType, owner.atk);
    return Math.floor((atk * amount) / 100);
  }
  private causeDamage(targetRoleId: number, damage: number): void {
    const request: DamageRequest = {
      sourceRoleId: this._info.ownerId,
      targetRoleId,
      snareId: this._info.id,
      skillInfo: this._skill,
      realDamageType: this._info.realDamageType,
      damage,
      retMiss: false,
      retCritical: false,
      retLostHp: 0,
    };
    this._model.dispatcher.fire('RDE_snareDirectDamage', request);
  }
  private causeHeal(targetRoleId: number, heal: number): void {
    const request: HealRequest = {
      sourceRoleId: this._info.ownerId,
      targetRoleId,
      snareId: this._info.id,
      skillInfo: this._skill,
      heal,
      retHealHp: 0,
    };
    this._model.dispatcher.fire('RDE_snareDirectHeal', request);
  }

  // All below is unused so far, meant for callers that need the snare of a handler.
  getSceneSnare(): BattleSceneSnare {
    return this._snare;
  }
}
