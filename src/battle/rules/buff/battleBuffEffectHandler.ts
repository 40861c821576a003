import { reportError } from '../../../base/report';
import type { BattleModel } from '../../core/scene/battleModel';
import { BuffEnd, BuffStacking, BuffTrigger } from '../../define/actions';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import type { BattleBuff, BuffInfo } from '../../model/battleBuff';
import { type BuffEffectBase, buildBuffEffect } from './buffEffects';

/** Returns 0 for missing and invalid times, because scripts compute them. */
const toDuration = (time: number | undefined): number => (Number.isFinite(time) ? time! : 0);

/**
 * Runs one buff: its stacks, its duration and its triggers. Callbacks may end the buff, so every step checks whether
 * it still exists.
 */
export class BattleBuffEffectHandler {
  private _buff: BattleBuff | null;
  private readonly _info: BuffInfo;
  private readonly _effect: BuffEffectBase;
  private readonly _target: BattleSceneRole | undefined;
  /** Time between two effects in ms. 0 if there is only one. */
  private readonly _interval: number;
  // `BuffStacking.refresh` has a number of stacks with one timer, `BuffStacking.stack` has a timer for each stack.
  private _refreshCount = 0;
  /** Remaining times in ms. */
  private readonly _timers: number[] = [];
  private _timeUntilTrigger: number;
  private _isExpired = false;

  constructor(model: BattleModel, buff: BattleBuff) {
    const info = buff.getBuffInfo()!;
    const roles = model.getModel('roleModel');
    this._buff = buff;
    this._info = info;
    this._target = roles.getAliveRoleById(info.targetRoleId);
    this._interval =
      info.triggerType === BuffTrigger.immediately ? 0 : toDuration(info.triggerParam.deltTime);
    this._timeUntilTrigger = this._interval;
    this._effect = buildBuffEffect(model, buff);
  }

  /** Returns whether the handler still belongs to an existing buff. */
  isBound(): boolean {
    return this._buff !== null && !this._buff.hasDisposed();
  }
  isExpired(): boolean {
    return this._isExpired;
  }

  /** Starts the buff of this handler. */
  addBuff(): void {
    const info = this._info;
    const time = toDuration(info.endTriggerParam.fixedTime);
    const hasFixedTime = info.endTriggerType === BuffEnd.fixedTime;
    if (hasFixedTime && time > 0) this._timers.push(this.adjustDuration(time, info.isBad));
    if (info.composeType === BuffStacking.refresh) this._refreshCount = 1;
    this.updateEffect();
    const takesEffectNow = info.triggerType !== BuffTrigger.interval;
    if (this.isBound() && takesEffectNow) this._effect.takeEffect(this.getEffectTimes());
    // The effect may have removed the buff.
    if (!this.isBound()) return;
    const endsNow = info.endTriggerType === BuffEnd.once || (hasFixedTime && time <= 0);
    if (endsNow) this._isExpired = true;
  }

  /** Adds the same buff again. The duration of the first one applies, not that in `newInfo`. */
  compose(newInfo: BuffInfo): void {
    const oldEffectCount = this.getEffectTimes();
    const time = toDuration(this._info.endTriggerParam.fixedTime);
    switch (this._info.composeType) {
      case BuffStacking.refresh:
        this._effect.compose(newInfo);
        // The duration is above 0, because buffs without one end as soon as they are added.
        this._timers.length = 0;
        this._timers.push(this.adjustDuration(time, newInfo.isBad));
        this._refreshCount++;
        break;
      case BuffStacking.stack:
        this._effect.compose(newInfo);
        // Without `adjustDuration`, which makes no difference so far: no role changes the duration of harmful buffs.
        this._timers.push(time);
        break;
      case BuffStacking.single:
        break;
      default:
        reportError(`compose type not support!${this._info.composeType}`);
    }
    if (this.getEffectTimes() !== oldEffectCount) this.updateEffect();
  }

  tick(dt: number): void {
    let isDue = false;
    if (this._info.triggerType !== BuffTrigger.immediately) {
      this._timeUntilTrigger -= dt;
      if (this._timeUntilTrigger <= 0) {
        this._timeUntilTrigger += this._interval;
        isDue = true;
      }
    }
    // Each stack of the buff has its own duration.
    let endedStacks = 0;
    for (let i = this._timers.length - 1; i >= 0; i--) {
      this._timers[i] -= dt;
      if (this._timers[i] > 0) continue;
      this._timers.splice(i, 1);
      endedStacks++;
    }
    this._buff!.composeTimes = this.getEffectTimes();
    if (isDue) this._info.buffCallback?.onBuffBeforeTrigger?.(this._buff!);
    if (!this.isBound()) return;
    if (endedStacks > 0) this._effect.onComposeTimesChange(this.getEffectTimes());
    if (isDue && this.isBound()) this._effect.takeEffect(this.getEffectTimes());
    if (!this.isBound()) return;
    if (this._timers.length === 0 || this._effect.checkEffectEnd()) this._isExpired = true;
  }

  /** Returns how many stacks of the buff take effect, at most `maxComposeNum`. */
  getEffectTimes(): number {
    const { composeType, maxComposeNum } = this._info;
    const max = Number.isFinite(maxComposeNum) ? maxComposeNum : Number.POSITIVE_INFINITY;
    if (composeType === BuffStacking.refresh) return Math.min(this._refreshCount, max);
    if (composeType === BuffStacking.stack) return Math.min(this._timers.length, max);
    return composeType === BuffStacking.single ? 1 : 0;
  }
  /** Returns how many times the buff would still take effect. */
  getLeftCanTriggerTimes(): number {
    if (this._interval <= 0) return 0;
    return this._timers.reduce((sum, remaining) => sum + Math.floor(remaining / this._interval), 0);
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

  /** Some roles suffer longer or shorter from harmful buffs. */
  private adjustDuration(time: number, isBad: BuffInfo['isBad']): number {
    return isBad && this._target ? this._target.getInfo().getBadEffectTime(time) : time;
  }
  private updateEffect(): void {
    const times = this.getEffectTimes();
    this._buff!.composeTimes = times;
    this._effect.onComposeTimesChange(times);
  }

  // All below is unused so far, meant for callers that need the buff of a handler.
  getBattleBuff(): BattleBuff | null {
    return this._buff;
  }
}
