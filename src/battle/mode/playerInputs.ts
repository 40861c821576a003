// Inputs of the player are queued until the next tick, executed there, and recorded with their frame. So a replay
// repeats them at the same time.

import type { AppEvent } from '../../base/events';
import type { PlayerInput } from '../core/record/recordModelBase';
import type { BattleDispatcher } from '../core/scene/battleDispatcher';
import type { BattleModel } from '../core/scene/battleModel';
import { PLAYER_CAMP } from '../define/camps';
import type { RecordModel } from '../model/recordModel';

/** Types of player inputs. */
export const InputType = {
  pickCard: 1,
  refreshCards: 2,
  leaderSkill: 4,
  leave: 5,
  swapHeroes: 7,
  diceRolled: 8,
} as const;

/** Queue for the player's inputs of one type. */
export class InputQueue {
  private readonly _dispatcher: BattleDispatcher;
  private readonly _record: RecordModel;
  private _pendingInputs: PlayerInput[] = [];

  constructor(
    model: BattleModel,
    private readonly _type: number,
    private readonly _isValid: (input: PlayerInput) => boolean = () => true,
  ) {
    this._dispatcher = model.dispatcher;
    this._record = model.getModel('recordModel');
  }

  listen(method: 'on' | 'off'): void {
    this._dispatcher[method]('BUCE_tryTriggerBtn', this.onInput, this);
  }
  /** Removes and returns all inputs since the last tick, in their order. */
  takeAll(): PlayerInput[] {
    const pendingInputs = this._pendingInputs;
    if (pendingInputs.length > 0) this._pendingInputs = [];
    return pendingInputs;
  }
  /** Reports that an input was executed, so that it is recorded. */
  confirm(input: PlayerInput): void {
    this._dispatcher.fire('BUCE_triggerBtnSucc', input);
  }

  private onInput({ data: input }: AppEvent<PlayerInput>): void {
    if (input.btnType !== this._type || input.campId !== PLAYER_CAMP || this._record.hasBattleEnd) return;
    if (this._isValid(input)) this._pendingInputs.push({ ...input });
  }
}
