// Rules that end a battle and store its result.

import type { AppEvent } from '../../base/events';
import { BattleLog } from '../define/battleLog';
import { ENEMY_CAMP, PLAYER_CAMP } from '../define/camps';
import type { RoleDeathNotice } from '../define/damage/damageRecords';
import { BattlePluginModels } from '../rules/battlePluginModels';
import { buildBattleResult } from './battleResult';
import { InputQueue, InputType } from './playerInputs';

export const WON_RESULT = 1;
const LOST_RESULT = 2;
const ABORTED_RESULT = -1;

/** Request to end the battle. `result`: 1 victory, 2 defeat, -1 aborted, which counts as defeat. */
export interface BattleEndRequest {
  endNow: boolean;
  result: number;
}

abstract class BattleEndTrigger extends BattlePluginModels {
  protected endBattle(result: number): void {
    this.dispatcher.fire('BRE_notifyBattleEnd', { endNow: true, result } satisfies BattleEndRequest);
  }
}

/** Ends the battle when a house is destroyed, or when all monsters are dead and no more will come. */
export class PveGamePlayOverPlugin extends BattleEndTrigger {
  /** `WON_RESULT` or `LOST_RESULT`. Null while the battle is undecided. */
  private _result: number | null = null;
  private _hasEnded = false;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('RE_roleDead', this.onDead, this);
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
  }
  private onDead({ data }: AppEvent<RoleDeathNotice>): void {
    const info = data.sceneRole.getInfo();
    // The first destroyed house decides the battle.
    if (info.isHouse && this._result === null)
      this._result = info.campId === ENEMY_CAMP ? WON_RESULT : LOST_RESULT;
  }
  private onTick(): void {
    if (this._hasEnded || this._recordModel.hasBattleEnd) return;
    if (this._result === null && this.isCleared()) {
      this._recordModel.setBattleOverInfo(PLAYER_CAMP);
      this._result = WON_RESULT;
    }
    if (this._result === null) return;
    this._hasEnded = true;
    this.endBattle(this._result);
  }
  private isCleared(): boolean {
    // Until this time, more monsters will come.
    if (this._recordModel.battleRecordTime <= this._roleModel.roleRefreshTime) return false;
    return this._roleModel.aliveRolesOfCamp(ENEMY_CAMP).every((role) => role.getInfo().isHouse);
  }
}

/** Ends the battle one tick after the player's exit, so that the exit itself is still part of the record. */
export class PveModeUserExitBattleLogicPlugin extends BattleEndTrigger {
  private _exitFrame: number | null = null;
  private readonly _exitInputs = new InputQueue(this.model, InputType.leave);

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this._exitInputs.listen(method);
  }
  private onTick(): void {
    if (this._recordModel.hasBattleEnd) return;
    const frame = this._clockModel.getFrameIndex();
    const [exit] = this._exitInputs.takeAll();
    if (exit && this._exitFrame === null) {
      this._exitFrame = frame;
      this._exitInputs.confirm(exit);
    } else if (this._exitFrame !== null && frame !== this._exitFrame) {
      this.endBattle(ABORTED_RESULT);
    }
  }
}

/** Aborts battles that exceed the time limit. */
export class BattleLimitTimeLogicPlugin extends BattleEndTrigger {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
  }
  private onTick(): void {
    const time = this._clockModel.getLogicTime();
    if (this._recordModel.hasBattleEnd || time < this._clockModel.getLimitTime()) return;
    BattleLog.w(`战斗异常跳出:${time}`);
    this.endBattle(ABORTED_RESULT);
  }
}

/** Handles the first request to end the battle: stops the clock and stores the result. */
export abstract class PveBattleEndBase extends BattlePluginModels {
  private _hasEnded = false;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('BRE_notifyBattleEnd', this.onBattleEnd, this);
  }
  private onBattleEnd({ data }: AppEvent<BattleEndRequest>): void {
    if (this._hasEnded) return;
    this._hasEnded = true;
    const winCampId = data.result === WON_RESULT ? PLAYER_CAMP : ENEMY_CAMP;
    const clock = this._clockModel;
    clock.pause('end');
    this._recordModel.setBattleEndInfo(clock.getFrameIndex(), clock.getLogicTime(), winCampId);
    const models = {
      param: this.getEnterParam(),
      record: this._recordModel,
      rogue: this._rogueModel,
      roles: this._roleModel,
    };
    this._recordModel.setBattleEndExtraInfo(buildBattleResult(winCampId, models));
    this.storeResult();
    this.dispatcher.fire('BRE_battleEnd', { winCampId });
    // Deferred until the current tick has ended.
    setTimeout(() => {
      if (!this.hasDisposed()) this.onEnded();
    }, 0);
  }
  protected storeResult(): void {
    const { battleScene: scene } = this.model;
    scene.setBattleEndParam(this._recordModel.getBattleEndParam());
    // Recorded frames and events, which a replay can be compared with.
    scene.setBattleTestParam(this._recordModel.getBattleTestParam());
  }
  protected abstract onEnded(): void;
}

/** Leaves a verified battle immediately, because it has no view. */
export class PveModeVerifyBattleEnd extends PveBattleEndBase {
  protected onEnded(): void {
    this.model.battleScene.leaveBattle();
  }
}
