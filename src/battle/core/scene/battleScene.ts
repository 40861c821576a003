import type { AppCommandGroup } from '../../../base/commands';
import { AppEventDispatcher } from '../../../base/events';
import { reportError } from '../../../base/report';
import { BattleDispatcher } from './battleDispatcher';
import { type BattleConfig, BattleModel, type EnterBattleParam } from './battleModel';
import { BattlePluginMediator } from './plugins';

// The game adds its own members to these interfaces by declaration merging.

/** Outcome, statistics and inputs of a battle, as sent to the server. */
export interface BattleReport {
  winCampId: number;
}
/** Recording of a battle that is compared with a second run, to find where they differ. */
export interface BattleTrace {
  /** Events by kind, such as `dieRoles`, in the order in which they happened. */
  recordInfos: Record<string, string[]>;
}

interface Outcome {
  succ: boolean;
  reason?: string;
}

/** One battle, from entering to leaving. */
export class BattleScene extends AppEventDispatcher {
  /** Fired when entering or leaving has ended. Despite the names, also after a failure: then `succ` is false. */
  declare readonly eventTypes: { enterSceneSucc: Outcome; leaveSceneSucc: Outcome };
  /** Dispatcher for all events within the battle. The scene itself only fires enter and leave events. */
  readonly dispatcher = new BattleDispatcher();
  readonly battleModel = new BattleModel(this);
  battleId = 0;
  enterBattleParam: EnterBattleParam | null = null;
  /** Report for the server. Null until the battle has ended. */
  battleEndParam: BattleReport | null = null;
  battleTestParam: BattleTrace | null = null;
  private readonly _pluginMediator = new BattlePluginMediator();
  /** Null after entering or leaving, because each scene can be entered once. */
  private _enterCommand: AppCommandGroup | null = null;
  /** Null after leaving. */
  private _leaveCommand: AppCommandGroup | null = null;
  private _isEntering = false;
  private _isLeaving = false;

  constructor(readonly modeType: number) {
    super();
  }

  setupBattleScene(enterCommand: AppCommandGroup, leaveCommand: AppCommandGroup): void {
    this._enterCommand = enterCommand;
    this._leaveCommand = leaveCommand;
  }
  getPluginMediator(): BattlePluginMediator {
    return this._pluginMediator;
  }
  setBattleEndParam(param: BattleReport): void {
    this.battleEndParam = param;
  }
  setBattleTestParam(param: BattleTrace): void {
    this.battleTestParam = param;
  }

  enterBattle(enterParam: BattleConfig, replayParam: EnterBattleParam['replayParam'] = null): void {
    if (this._isEntering) {
      reportError(`already entering battle... ${this.modeType}`);
      return;
    }
    const command = this._enterCommand;
    if (!command) return;
    this._isEntering = true;
    this.battleId = enterParam.battleId;
    this.enterBattleParam = { battleScene: this, enterParam, replayParam };
    this.runCommand(command, (failure) => {
      this._isEntering = false;
      this._enterCommand = null;
      command.dispose();
      this.onEntered(failure);
    });
  }
  private onEntered(failure: string | null): void {
    if (failure === null) {
      this.fire('enterSceneSucc', { succ: true });
      return;
    }
    reportError(`enter battle fail!${this.modeType},${failure}`);
    this.fire('enterSceneSucc', { succ: false, reason: failure });
    this.leaveBattle();
  }

  leaveBattle(): void {
    if (this._isLeaving) {
      reportError(`already leaving battle... ${this.modeType}`);
      return;
    }
    const command = this._leaveCommand;
    if (!command) return;
    this._isLeaving = true;
    // Entering may still be in progress. Objects that its commands create later would never be disposed.
    if (this._isEntering) this._enterCommand?.dispose();
    this._isEntering = false;
    this._enterCommand = null;
    this.runCommand(command, (failure) => {
      this._isLeaving = false;
      if (failure !== null) {
        // The command is kept, so that the caller can try again.
        reportError(`leave battle fail!${this.modeType},${failure}`);
        this.fire('leaveSceneSucc', { succ: false, reason: failure });
        return;
      }
      this._leaveCommand = null;
      command.dispose();
      this.fire('leaveSceneSucc', { succ: true });
    });
  }

  /** Runs a command, and reports its first result: null for success, or the reason of the failure. */
  private runCommand(command: AppCommandGroup, onDone: (failure: string | null) => void): void {
    let hasEnded = false;
    const finish = (failure: string | null): void => {
      if (hasEnded) return;
      hasEnded = true;
      onDone(failure);
    };
    command.once('ACE_SUCCEED', () => finish(null));
    command.once('ACE_FAILED', () => finish(command.getFailMsg() ?? ''));
    command.init(this.enterBattleParam);
    command.execute();
  }

  override dispose(): void {
    if (this.hasDisposed()) return;
    this._enterCommand?.dispose();
    this._leaveCommand?.dispose();
    this._enterCommand = null;
    this._leaveCommand = null;
    this._pluginMediator.disposePlugins();
    this.battleModel.dispose();
    this.dispatcher.dispose();
    super.dispose();
  }

  // All below is unused so far, meant for test battles.
  isTest = false;
  setTest(isOn: boolean): void {
    this.isTest = isOn;
  }
}
