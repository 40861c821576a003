// Replays a player's battle from the reported inputs, also while it is still being played.

import type { AppEvent } from '../../../src/base/events';
import type { PlayerInput, UserCtlData } from '../../../src/battle/core/record/recordModelBase';
import type { BattleConfig } from '../../../src/battle/define/battleConfig';
import { InputType } from '../../../src/battle/mode/playerInputs';
import { type BattleRun, startBattleRun } from '../../../src/battle/mode/runBattle';
import type { BattleResult } from '../../../src/battle/model/recordModel';
import { MAX_VERIFY_MS } from './verifyPool';

/** Limits for reported inputs. Players make one every few seconds, and rarely two at the same tick. */
const MAX_INPUTS = 5000;
const MAX_INPUTS_PER_TICK = 20;
/** Inputs that respond to offered cards or a dice roll. */
const RESPONSE_INPUTS: readonly number[] = [
  InputType.pickCard,
  InputType.refreshCards,
  InputType.diceRolled,
  InputType.leave,
];

export interface ReportedResult {
  winCampId: number;
  endFrame: number;
  /** Battle time in ms, without pauses. */
  endTime: number;
  /** Remaining health of the house, in percent. */
  houseHpPer: number;
  userCtlData?: UserCtlData;
  battleExtraInfo: BattleResult;
}
/** The result as computed by the server, with data that clients don't report. */
export interface VerifiedResult extends ReportedResult {
  pickedCards: number[];
}

type InputsByTick = Record<number, unknown[]>;
/** Returns both kinds of inputs: buttons and cards, and skills that the player has triggered. */
const getInputMaps = ({ userTriggerBtnInfo = {}, ultiSkillUseInfo = {} }: UserCtlData): InputsByTick[] => [
  userTriggerBtnInfo,
  ultiSkillUseInfo,
];

/** Throws if there are more inputs than a player can make. */
export function checkInputs(inputs: UserCtlData): void {
  const inputLists = getInputMaps(inputs).flatMap((inputsByTick) => Object.values(inputsByTick));
  // Clients could also send objects with any `length`.
  if (!inputLists.every(Array.isArray)) throw new Error('inputs are not a list');
  if (inputLists.some(({ length }) => length > MAX_INPUTS_PER_TICK))
    throw new Error('too many inputs at one tick');
  if (inputLists.flat().length > MAX_INPUTS) throw new Error('too many inputs');
}

/** Returns the CPU time of the whole process in ms, because Node 20 can't measure a single thread. */
function getCpuMs(): number {
  const { user, system } = process.cpuUsage();
  return (user + system) / 1000;
}

/** Serializes the inputs up to a tick, to compare them. */
const serializeInputs = (inputs: UserCtlData, lastTick: number): string =>
  JSON.stringify(
    getInputMaps(inputs).map((inputsByTick) =>
      Object.entries(inputsByTick).filter(([tick]) => Number(tick) <= lastTick),
    ),
  );

export class BattleReplay {
  /** The battle reads this object at every tick. */
  private readonly _inputs: UserCtlData = {};
  private readonly _run: BattleRun;
  /** Cards in the order in which they were picked. */
  private readonly _pickedCards: number[] = [];
  private _targetTick = 0;
  /** Whether the current tick contains one of the `RESPONSE_INPUTS`. */
  private _hasResponded = false;
  /** CPU time of this replay in ms. */
  private _cpuMs = 0;

  constructor(readonly startParam: BattleConfig) {
    this._run = startBattleRun(startParam, this._inputs);
    const { dispatcher } = this._run.scene;
    dispatcher.on('BG_rogue', ({ data }: AppEvent<{ id: number }>) => this._pickedCards.push(data!.id));
    dispatcher.on('BUCE_triggerBtnSucc', ({ data }: AppEvent<PlayerInput>) => {
      this._hasResponded ||= RESPONSE_INPUTS.includes(data!.btnType);
    });
  }

  /** Number of replayed ticks. */
  get ticks(): number {
    return this._run.clock.getFrameIndex();
  }
  /**
   * Replaces the inputs and sets the tick to replay to. Returns false if inputs of already replayed ticks
   * have changed.
   */
  extendTo(inputs: UserCtlData, targetTick: number): boolean {
    if (serializeInputs(inputs, this.ticks) !== serializeInputs(this._inputs, this.ticks)) return false;
    this._inputs.userTriggerBtnInfo = inputs.userTriggerBtnInfo;
    this._inputs.ultiSkillUseInfo = inputs.ultiSkillUseInfo;
    this._targetTick = targetTick;
    return true;
  }

  /** Also true if `_targetTick` is NaN. */
  private get isDone(): boolean {
    return this._run.record.hasBattleEnd || !(this.ticks < this._targetTick);
  }
  /** Continues the replay for about `ms`. Returns true if it is finished. */
  play(ms: number): boolean {
    const [startedAt, startCpuMs] = [performance.now(), getCpuMs()];
    while (!this.isDone && performance.now() - startedAt < ms) this.replayTick();
    // The CPU time includes other threads, and the elapsed time includes waiting for a core: the lower one is closer.
    this._cpuMs += Math.min(getCpuMs() - startCpuMs, performance.now() - startedAt);
    if (this._cpuMs > MAX_VERIFY_MS) throw new Error('verification takes too long');
    return this.isDone;
  }
  /**
   * The game pauses until the player has picked a card, so the next tick must contain that input. Otherwise
   * cheaters could let time pass without new waves, and win without a fight.
   */
  private replayTick(): void {
    const { clock, record, scene } = this._run;
    const { isRogueLock: isWaitingForResponse } = scene.battleModel.getModel('cardModel').eventRefreshMgr;
    this._hasResponded = false;
    clock.nextLogicTick();
    if (isWaitingForResponse && !this._hasResponded && !record.hasBattleEnd)
      throw new Error(`no response at tick ${this.ticks}`);
  }
  /** The result, or null while the battle is running. */
  get result(): VerifiedResult | null {
    const result = this._run.scene.battleEndParam;
    return result && { ...result, pickedCards: this._pickedCards };
  }
  dispose(): void {
    this._run.scene.dispose();
  }
}
