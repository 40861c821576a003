import { Point } from '../../../base/point';
import { PointUtils } from '../../../base/pointUtils';
import type { BattleModel } from '../../core/scene/battleModel';
import { SkillItemEffect, SnareMove, SnareTrigger } from '../../define/actions';
import type { DamageRequest, HealRequest } from '../../define/damage/damageRecords';
import type { SceneRoleSkillInfo } from '../../define/info/sceneRoleSkillInfo';
import type { SceneSnareInfo, SnareRecord } from '../../define/info/sceneSnareInfo';
import type { BattleSceneSnare } from '../../define/object/sceneObjects';
import { BattleRoleUtil } from '../../define/prop/battleRoleUtil';
import type { RoleModel } from '../../model/roleModel';

/** Returns the first error of a snare, or null. Without its times, a snare would never end. */
export function validateSnare({ baseInfo }: SnareRecord): string | null {
  const { moveType, moveParam, moveTarget, triggerType, triggerParam, effectType, x, y } = baseInfo;
  if (!Number.isFinite(x + y)) return `has the position ${x},${y}`;
  if (Number(moveType) !== SnareMove.stay && Number(moveType) !== SnareMove.follow)
    return `has the move type ${moveType}`;
  if (Number(moveType) === SnareMove.follow && moveTarget && !Number.isFinite(moveParam?.[0]))
    return 'has no speed';
  if (Number(triggerType) !== SnareTrigger.interval) return `has the trigger type ${triggerType}`;
  if (![0, 1, 2].every((i) => Number.isFinite(triggerParam?.[i]))) return `has the times ${triggerParam}`;
  return (Object.values(SkillItemEffect) as number[]).includes(Number(effectType))
    ? null
    : `has the effect ${effectType}`;
}

/** Moves a snare, and regularly applies it to the roles that its script selects. */
export class SceneSnareHandler {
  private readonly _info: SceneSnareInfo;
  private readonly _roleModel: RoleModel;
  private readonly _offsetToTarget = new Point();
  private _elapsed = 0;
  private _timeSinceTrigger = 0;
  private _hasStarted = false;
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
    if (this._elapsed < delay) return false;
    if (this._elapsed >= lifetime) this._isExpired = true;
    if (!this._hasStarted) {
      this._hasStarted = true;
      this._timeSinceTrigger = this._elapsed - delay;
      return true;
    }
    this._timeSinceTrigger += dt;
    if (this._timeSinceTrigger < interval) return false;
    this._timeSinceTrigger -= interval;
    return true;
  }

  private takeEffect(): void {
    const info = this._info;
    const owner = this._roleModel.getRoleByIdIgnoreAlive(info.ownerId)?.getInfo();
    const effect = Number(info.effectType);
    if (!owner || effect === SkillItemEffect.none) return;
    const element = info.realDamageType;
    const effectAmount = info.effectParam[0];
    const { atk } = owner;
    let amount = effectAmount;
    if (effect === SkillItemEffect.damage)
      amount = Math.floor((BattleRoleUtil.me.countElementAtkValue(owner, element, atk) * effectAmount) / 100);
    if (effect === SkillItemEffect.heal) amount = Math.floor((atk * effectAmount) / 100);
    const isDamage = effect === SkillItemEffect.damage || effect === SkillItemEffect.fixedDamage;
    for (const role of info.getSelectTarget()) {
      if (role.hasDisposed()) continue;
      const base = {
        sourceRoleId: info.ownerId,
        targetRoleId: role.getInfo().id,
        snareId: info.id,
        skillInfo: this._skill,
      };
      if (isDamage) {
        const request: DamageRequest = {
          ...base,
          realDamageType: element,
          damage: amount,
          retMiss: false,
          retCritical: false,
          retLostHp: 0,
        };
        this._model.dispatcher.fire('RDE_snareDirectDamage', request);
      } else {
        const request: HealRequest = { ...base, heal: amount, retHealHp: 0 };
        this._model.dispatcher.fire('RDE_snareDirectHeal', request);
      }
    }
  }

  // All below is unused so far, meant for callers that need the snare of a handler.
  getSceneSnare(): BattleSceneSnare {
    return this._snare;
  }
}
