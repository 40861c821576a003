// For verifiers that step through a battle frame by frame.

import type { CampId } from '../../base/ids';
import type { ClockModelBase } from '../../battle/core/clock/clockModelBase';
import type { RecordModelBase, UserCtlData } from '../../battle/core/record/recordModelBase';
import { BattleModelBase, type BattleModelName } from '../../battle/core/scene/battleModel';

declare module '../../battle/core/scene/battleModel' {
  interface BattleModels {
    userCtlModel?: UserCtlModelBase;
  }
}

/** Steps a battle frame by frame, and returns the inputs that were accepted in each frame. */
export class UserCtlModelBase extends BattleModelBase {
  private _clock: ClockModelBase | null = null;
  private _record: RecordModelBase | null = null;

  constructor(name: BattleModelName = 'userCtlModel') {
    super(name);
  }
  override afterInit(): void {
    this._clock = this.battleModel.getModel('clockModel');
    this._record = this.battleModel.getModel('recordModel');
    this._record!.enableFrameCtl(true);
    this._record!.clearFrameCtl();
  }
  getFrameCtl(): UserCtlData | undefined {
    return this._record!.getFrameCtl();
  }
  getLogicTime(): number {
    return this._clock!.getLogicTime();
  }
  getFrameIndex(): number {
    return this._clock!.getFrameIndex();
  }
  hasBattleEnd(): boolean {
    return this._record!.hasBattleEnd;
  }

  /** Runs until `targetFrame`. Stops early if the battle ends or is paused. */
  driveToTime(input: string | null, targetFrame: number): void {
    if (input) this._record!._updateUserOperate(JSON.parse(input));
    const clock = this._clock!;
    while (!this.hasDisposed() && clock.getFrameIndex() < targetFrame && !this.hasBattleEnd()) {
      if (clock.isPaused() || clock.getTimeScale() === 0) return;
      clock.onEnterFrame();
    }
  }
  nextTick(): void {
    this._record!.clearFrameCtl();
    this._clock!.onEnterFrame();
  }
  checkIsDoingLogic(): boolean {
    return true;
  }
  tryTriggerBtn(userUID: number, campId: CampId, btnType: number, btnParam: number | string): void {
    if (this.checkIsDoingLogic())
      this.dispatcher.fire('BUCE_tryTriggerBtn', { campId, btnType, btnParam, userUID });
  }
  override dispose(): void {
    this._clock = null;
    this._record = null;
    super.dispose();
  }
}
export class UserCtlModel extends UserCtlModelBase {}
