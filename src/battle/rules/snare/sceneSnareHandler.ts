import { Point } from '../../../base/point';
import { PointUtils } from '../../../base/pointUtils';
import type { BattleModel } from '../../core/scene/battleModel';
import { ItemEffect, SnareMove, SnareTrigger } from '../../define/actions';
import type { DamageRequest, HealRequest } from '../../define/damage/damageRecords';
import type { SceneRoleSkillInfo } from '../../define/info/sceneRoleSkillInfo';
import type { SceneSnareInfo, SnareRecord } from '../../define/info/sceneSnareInfo';
import type { BattleSceneSnare } from '../../define/object/sceneObjects';
import { BattleRoleUtil } from '../../define/prop/battleRoleUtil';
import type { RoleModel } from '../../model/roleModel';

/** What is wrong with a snare, or nothing. A snare without all its times would lie there for ever. */
export function validateSnare({ baseInfo }: SnareRecord): string | null {
  const { moveType, moveParam, moveTarget, triggerType, triggerParam, effectType, x, y } = baseInfo;
  if (!Number.isFinite(x + y)) return `lies at ${x},${y}`;
  if (Number(moveType) !== SnareMove.stay && Number(moveType) !== SnareMove.follow)
    return `moves by ${moveType}`;
  if (Number(moveType) === SnareMove.follow && moveTarget && !Number.isFinite(moveParam?.[0]))
    return 'has no speed';
  if (Number(triggerType) !== SnareTrigger.times) return `is triggered by ${triggerType}`;
  if (![0, 1, 2].every((i) => Number.isFinite(triggerParam?.[i]))) return `has the times ${triggerParam}`;
  return (Object.values(ItemEffect) as number[]).includes(Number(effectType))
    ? null
    : `has the effect ${effectType}`;
}

/** Moves a snare, and hurts or heals those whom its script picks, each time that it is due. */
export class SceneSnareHandler {
  private readonly _info: SceneSnareInfo;
  private readonly _roles: RoleModel;
  private readonly _toTarget = new Point();
  private _elapsed = 0;
  private _sinceTrigger = 0;
  private _started = false;
  private _triggered = false;
  private _expired = false;
  private _disposed = false;

  constructor(
    private readonly _model: BattleModel,
    private readonly _snare: BattleSceneSnare,
    private readonly _skill: SceneRoleSkillInfo | null,
  ) {
    this._info = _snare.getInfo();
    this._roles = _model.getModel('roleModel');
  }
  /** Whether it has acted in this tick. */
  hasTakeEffect(): boolean {
    return this._triggered;
  }
  isExpired(): boolean {
    return this._expired;
  }
  hasDisposed(): boolean {
    return this._disposed;
  }
  dispose(): void {
    this._disposed = true;
  }

  tick(dt: number): void {
    this.move(dt);
    this._triggered = this.isDue(dt);
    if (this._triggered) this.takeEffect();
  }

  private move(dt: number): void {
    const { moveTarget, moveType, moveParam } = this._info;
    if (Number(moveType) !== SnareMove.follow || !moveTarget) return;
    const position = this._info.getPosition();
    const way = PointUtils.substract(moveTarget, position, this._toTarget);
    const distance2 = way.dot(way);
    const step = (moveParam[0] * dt) / 1000;
    if (distance2 <= step * step) position.copyFrom(moveTarget);
    else position.add(way.normalize().mul(step));
  }

  /** After the first delay, then at every interval, once a tick at most, until the whole time is over. */
  private isDue(dt: number): boolean {
    const [delay, interval, total] = this._info.triggerParam;
    this._elapsed += dt;
    if (this._elapsed < delay) return false;
    if (this._elapsed >= total) this._expired = true;
    if (!this._started) {
      this._started = true;
      this._sinceTrigger = this._elapsed - delay;
      return true;
    }
    this._sinceTrigger += dt;
    if (this._sinceTrigger < interval) return false;
    this._sinceTrigger -= interval;
    return true;
  }

  private takeEffect(): void {
    const info = this._info;
    const owner = this._roles.getRoleByIdIgnoreAlive(info.ownerId)?.getInfo();
    const effect = Number(info.effectType);
    if (!owner || effect === ItemEffect.none) return;
    const element = info.realDamageType;
    const value = info.effectParam[0];
    const { atk } = owner;
    let amount = value;
    if (effect === ItemEffect.damage)
      amount = Math.floor((BattleRoleUtil.me.countElementAtkValue(owner, element, atk) * value) / 100);
    if (effect === ItemEffect.heal) amount = Math.floor((atk * value) / 100);
    const hurts = effect === ItemEffect.damage || effect === ItemEffect.fixedDamage;
    for (const role of info.getSelectTarget()) {
      if (role.hasDisposed()) continue;
      const base = {
        sourceRoleId: info.ownerId,
        targetRoleId: role.getInfo().id,
        snareId: info.id,
        skillInfo: this._skill,
      };
      if (hurts) {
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

  // Unused so far: for whoever has a handler and looks for its snare.
  getSceneSnare(): BattleSceneSnare {
    return this._snare;
  }
}
