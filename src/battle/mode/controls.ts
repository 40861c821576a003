// What the player does is not done at once: it waits for the next tick, is carried out there and recorded with its
// frame, so that a replay does the same at the same moment.

import type { AppEvent } from '../../base/events';
import type { TriggerBtnInfo } from '../core/record/recordModelBase';
import type { BattleDispatcher } from '../core/scene/battleDispatcher';
import { PLAYER } from '../define/camps';
import type { RecordModel } from '../model/recordModel';

export const Control = {
  pickCard: 1,
  refreshCards: 2,
  leaderSkill: 4,
  leave: 5,
  swapHeroes: 7,
  diceRolled: 8,
} as const;

export class ControlQueue {
  private _waiting: TriggerBtnInfo[] = [];

  constructor(
    private readonly _dispatcher: BattleDispatcher,
    private readonly _record: RecordModel,
    private readonly _type: number,
    private readonly _accepts: (control: TriggerBtnInfo) => boolean = () => true,
  ) {}

  listen(method: 'on' | 'off'): void {
    this._dispatcher[method]('BUCE_tryTriggerBtn', this.onControl, this);
  }
  /** All that have come since the last tick, in their order. */
  take(): TriggerBtnInfo[] {
    const waiting = this._waiting;
    if (waiting.length > 0) this._waiting = [];
    return waiting;
  }
  confirm(control: TriggerBtnInfo): void {
    this._dispatcher.fire('BUCE_triggerBtnSucc', control);
  }

  private onControl({ data }: AppEvent<TriggerBtnInfo>): void {
    const control = data;
    if (control.btnType !== this._type || control.campId !== PLAYER || this._record.hasBattleEnd) return;
    if (this._accepts(control)) this._waiting.push({ ...control });
  }
}
