// Replays recorded inputs in their frames, and reports the progress of long battles to a server.

import type { ClockModelBase } from '../clock/clockModelBase';
import { BattlePluginBase } from '../scene/plugins';
import type { RecordModelBase, UserCtlData } from './recordModelBase';

const NO_INPUTS: readonly never[] = [];
/**
 * Returns the inputs of a frame. Returns an empty list for invalid data, because records may come from the network.
 */
function inputsOf<T>(frames: Record<number, T[]> | undefined, frame: number): readonly T[] {
  const inputs = frames?.[frame];
  return Array.isArray(inputs) ? inputs.filter((input) => input instanceof Object) : NO_INPUTS;
}

/** Repeats the recorded inputs of a replay. */
export class UserCtlReplayPlugin extends BattlePluginBase {
  private _clock: ClockModelBase | undefined;
  private _data: UserCtlData | null = null;

  override onActive(): void {
    this._clock = this.model.getModel('clockModel');
    this._data = this.getUserCtlData();
    this.dispatcher.on('CE_tickEvent', this.onTick, this);
    // Fired instead of `CE_tickEvent` while the rules are stopped.
    this.dispatcher.on('CE_extTickEvent', this.onTick, this);
  }
  getUserCtlData(): UserCtlData | null {
    return this.model.battleScene.enterBattleParam?.replayParam?.userCtlData ?? null;
  }
  onTick(): void {
    const frame = this._clock!.getFrameIndex();
    this.tryReplayTriggerBtn(frame);
    this.tryReplayUserUseUltiSkill(frame);
  }
  tryReplayTriggerBtn(frame: number): void {
    for (const { campId, btnType, btnParam } of inputsOf(this._data?.userTriggerBtnInfo, frame))
      this.dispatcher.fire('BUCE_tryTriggerBtn', { campId, btnType, btnParam });
  }
  tryReplayUserUseUltiSkill(frame: number): void {
    for (const { roleId } of inputsOf(this._data?.ultiSkillUseInfo, frame))
      this.dispatcher.fire('BUCE_tryUseUltiSkill', { roleId });
  }
  override dispose(): void {
    this.dispatcher.off('CE_tickEvent', this.onTick, this);
    this.dispatcher.off('CE_extTickEvent', this.onTick, this);
    super.dispose();
  }
}

const REPORT_INTERVAL_MS = 60_000;

/** Regularly reports the state of a running battle to the server. */
export abstract class BattlePartVerifyPluginBase extends BattlePluginBase {
  private _elapsedMs = 0;

  protected abstract sendPartResultToServer(param: object): void;
  getSyncInterval(): number {
    return REPORT_INTERVAL_MS;
  }
  getClockModel(): ClockModelBase {
    return this.model.getModel('clockModel');
  }
  getRecordModel(): RecordModelBase & { getBattleEndParam(): object } {
    return this.model.getModel('recordModel');
  }

  override onActive(): void {
    super.onActive();
    this.dispatcher.on('CE_tickEvent', this.onTick, this);
  }
  onTick(): void {
    this._elapsedMs += this.getClockModel().getDeltTime();
    if (this._elapsedMs < this.getSyncInterval()) return;
    this._elapsedMs = 0;
    // Deferred until all plugins have handled the tick.
    setTimeout(() => {
      if (!this.hasDisposed() && !this.getRecordModel().hasBattleEnd) this.sendBattleEndParam();
    }, 0);
  }
  /** Sends an intermediate result, in the format of the final one. */
  sendBattleEndParam(): void {
    const clock = this.getClockModel();
    this.sendPartResultToServer({
      ...this.getRecordModel().getBattleEndParam(),
      endFrame: clock.getFrameIndex(),
      endTime: clock.getLogicTime(),
      partOfParam: true, // Marks an intermediate result.
      // Statistics and the result are only sent at the end of the battle.
      record: {},
      battleExtraInfo: {},
    });
  }
  override dispose(): void {
    this.dispatcher.off('CE_tickEvent', this.onTick, this);
    super.dispose();
  }
}

/** Does nothing, because the caller advances the clock of a verified battle. */
export class BattleVerifyDrivePlugin extends BattlePluginBase {}

// All below is unused so far, meant for live battles on a server. Starts the clock without the engine's frames.
export class RtBattleServerDrivePlugin extends BattlePluginBase {
  override onActive(): void {
    this.model.getModel('clockModel').startWithoutFrames();
  }
}
