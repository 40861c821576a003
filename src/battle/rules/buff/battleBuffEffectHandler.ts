import { reportError } from '../../../base/report';
import type { BattleModel } from '../../core/scene/battleModel';
import { BuffCompose, BuffEnd, BuffTrigger } from '../../define/actions';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import type { BattleBuff, BuffInfo } from '../../model/battleBuff';
import { type BuffEffectBase, buildBuffEffect } from './buffEffects';

const timeOf = (time: number | undefined): number => (Number.isFinite(time) ? time! : 0);

/**
 * Runs one buff: how much it counts, how long it lasts, when it acts. Whatever it calls may end the buff, so every
 * step asks whether it still goes on.
 */
export class BattleBuffEffectHandler {
  private _buff: BattleBuff | null;
  private readonly _info: BuffInfo;
  private readonly _effect: BuffEffectBase;
  private readonly _target: BattleSceneRole | undefined;
  private readonly _interval: number;
  private _count = 0;
  /** What is left of each running time, in ms. */
  private readonly _timers: number[] = [];
  private _untilTrigger: number;
  private _ready = false;
  private _expired = false;

  constructor(model: BattleModel, buff: BattleBuff) {
    const info = buff.getBuffInfo()!;
    const roles = model.getModel('roleModel');
    this._buff = buff;
    this._info = info;
    this._target = roles.getAliveRoleById(info.targetRoleId);
    this._interval = info.triggerType === BuffTrigger.immediately ? 0 : timeOf(info.triggerParam.deltTime);
    this._untilTrigger = this._interval;
    this._effect = buildBuffEffect(model, buff);
  }

  /** Still at work on its buff. */
  isBound(): boolean {
    return this._buff !== null && !this._buff.hasDisposed();
  }
  isExpired(): boolean {
    return this._expired;
  }

  addBuff(): void {
    const info = this._info;
    const time = timeOf(info.endTriggerParam.fixedTime);
    this._ready = info.triggerType !== BuffTrigger.interval;
    if (info.endTriggerType === BuffEnd.fixedTime && time > 0) this._timers.push(this.timeFor(info, time));
    if (info.composeType === BuffCompose.refresh) this._count = 1;
    this.effectChanged();
    if (this.isBound() && this._ready) {
      this._effect.takeEffect(this.getEffectTimes());
      this._ready = false;
    }
    if (!this.isBound()) return;
    if (info.endTriggerType === BuffEnd.once || (info.endTriggerType === BuffEnd.fixedTime && time <= 0))
      this._expired = true;
  }

  /** The same buff comes once more. It lasts as long as the first one did, whatever `next` says. */
  compose(next: BuffInfo): void {
    const before = this.getEffectTimes();
    const time = timeOf(this._info.endTriggerParam.fixedTime);
    switch (this._info.composeType) {
      case BuffCompose.refresh:
        this._effect.compose(next);
        this._timers.length = 0;
        this._timers.push(this.timeFor(next, time));
        this._count++;
        break;
      case BuffCompose.stack:
        this._effect.compose(next);
        this._timers.push(time);
        break;
      case BuffCompose.single:
        break;
      default:
        reportError(`compose type not support!${this._info.composeType}`);
    }
    if (this.getEffectTimes() !== before) this.effectChanged();
  }

  tick(dt: number): void {
    if (this._info.triggerType !== BuffTrigger.immediately) {
      this._untilTrigger -= dt;
      if (this._untilTrigger <= 0) {
        this._untilTrigger += this._interval;
        this._ready = true;
      }
    }
    let ended = 0;
    for (let i = this._timers.length - 1; i >= 0; i--) {
      this._timers[i] -= dt;
      if (this._timers[i] > 0) continue;
      this._timers.splice(i, 1);
      ended++;
    }
    this._buff!.composeTimes = this.getEffectTimes();
    if (this._ready) this._info.buffCallback?.onBuffBeforeTrigger?.(this._buff!);
    if (!this.isBound()) return;
    if (ended > 0) this._effect.onComposeTimesChange(this.getEffectTimes());
    if (this.isBound() && this._ready) {
      this._effect.takeEffect(this.getEffectTimes());
      this._ready = false;
    }
    if (this.isBound() && (this._timers.length === 0 || this._effect.checkEffectEnd())) this._expired = true;
  }

  getEffectTimes(): number {
    const { composeType, maxComposeNum } = this._info;
    const max = Number.isFinite(maxComposeNum) ? maxComposeNum : Number.POSITIVE_INFINITY;
    if (composeType === BuffCompose.refresh) return Math.min(this._count, max);
    if (composeType === BuffCompose.stack) return Math.min(this._timers.length, max);
    return composeType === BuffCompose.single ? 1 : 0;
  }
  /** How often it would still act. */
  getLeftCanTriggerTimes(): number {
    if (this._interval <= 0) return 0;
    return this._timers.reduce((sum, left) => sum + Math.floor(left / this._interval), 0);
  }
  forceTakeEffect(times: number): void {
    this._effect.takeEffect(times);
  }

  effectEnd(): void {
    this._effect.effectEnd();
  }
  dispose(): void {
    this._buff = null;
    this._timers.length = 0;
  }

  private timeFor(info: BuffInfo, time: number): number {
    return info.isBad && this._target ? this._target.getInfo().getBadEffectTime(time) : time;
  }
  private effectChanged(): void {
    const times = this.getEffectTimes();
    this._buff!.composeTimes = times;
    this._effect.onComposeTimesChange(times);
  }

  // Unused so far: for whoever has a handler and looks for its buff.
  getBattleBuff(): BattleBuff | null {
    return this._buff;
  }
}
