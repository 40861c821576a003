// A battle that somebody plays, repeated from what that player does, as far as it is known.

import type { AppEvent } from '../../../src/base/events';
import type { TriggerBtnInfo, UserCtlData } from '../../../src/battle/core/record/recordModelBase';
import type { BattleEnterParam } from '../../../src/battle/define/enterParam';
import { Control } from '../../../src/battle/mode/controls';
import { type BattleRun, startRun } from '../../../src/battle/mode/runBattle';
import type { BattleResult } from '../../../src/battle/model/recordModel';
import { MAX_VERIFY_MS } from './verifyPool';

/** Players make an input every few seconds, hardly ever two at one tick. */
const MAX_INPUTS = 5000;
const MAX_INPUTS_PER_TICK = 20;
/** Inputs that answer an offer of cards, or dice that roll. */
const REPLY_INPUTS: readonly number[] = [
  Control.pickCard,
  Control.refreshCards,
  Control.diceRolled,
  Control.leave,
];

export interface EndParam {
  winCampId: number;
  endFrame: number;
  /** ms that were fought, without pauses. */
  endTime: number;
  houseHpPer: number;
  userCtlData?: UserCtlData;
  battleExtraInfo: BattleResult;
}
/** The end as the server has found it, with what the player's side isn't asked for. */
export interface VerifiedEnd extends EndParam {
  pickedCards: number[];
}

type Frames = Record<number, unknown[]>;
const inputsByFrame = ({ userTriggerBtnInfo = {}, ultiSkillUseInfo = {} }: UserCtlData): Frames[] => [
  userTriggerBtnInfo,
  ultiSkillUseInfo,
];

export function checkInputs(inputs: UserCtlData): void {
  const counts = inputsByFrame(inputs).flatMap((frames) => Object.values(frames).map((list) => list.length));
  if (counts.some((count) => !(count <= MAX_INPUTS_PER_TICK))) throw new Error('too many inputs at one tick');
  if (counts.reduce((sum, count) => sum + count, 0) > MAX_INPUTS) throw new Error('too many inputs');
}

/** Computing time of the whole process, with what other threads have used: Node 20 doesn't tell that of one thread. */
function cpuMs(): number {
  const { user, system } = process.cpuUsage();
  return (user + system) / 1000;
}

const serializeInputs = (inputs: UserCtlData, last: number): string =>
  JSON.stringify(
    inputsByFrame(inputs).map((frames) => Object.entries(frames).filter(([frame]) => Number(frame) <= last)),
  );

export class BattleReplay {
  /** The rules read it anew at every tick. */
  private readonly _inputs: UserCtlData = {};
  private readonly _run: BattleRun;
  /** Cards in the order in which they were picked. */
  private readonly _picked: number[] = [];
  private _goal = 0;
  private _isAnswered = false;
  /** ms of computing that the battle has taken so far. */
  private _spent = 0;

  constructor(readonly param: BattleEnterParam) {
    this._run = startRun(param, this._inputs);
    const { dispatcher } = this._run.scene;
    dispatcher.on('BG_rogue', ({ data }: AppEvent<{ id: number }>) => this._picked.push(data!.id));
    dispatcher.on('BUCE_triggerBtnSucc', ({ data }: AppEvent<TriggerBtnInfo>) => {
      this._isAnswered ||= REPLY_INPUTS.includes(data!.btnType);
    });
  }

  /** How many ticks have been repeated. */
  get ticks(): number {
    return this._run.clock.getFrameIndex();
  }
  /** False when these inputs would have changed what has been repeated already. */
  extendTo(inputs: UserCtlData, goal: number): boolean {
    if (serializeInputs(inputs, this.ticks) !== serializeInputs(this._inputs, this.ticks)) return false;
    this._inputs.userTriggerBtnInfo = inputs.userTriggerBtnInfo;
    this._inputs.ultiSkillUseInfo = inputs.ultiSkillUseInfo;
    this._goal = goal;
    return true;
  }

  /** True also when the goal is no number. */
  private get isDone(): boolean {
    return this._run.record.hasBattleEnd || !(this.ticks < this._goal);
  }
  /** Goes on for about so long; true when there is nothing left to repeat. */
  play(ms: number): boolean {
    const [started, computed] = [performance.now(), cpuMs()];
    while (!this.isDone && performance.now() - started < ms) this.nextTick();
    this._spent += Math.min(cpuMs() - computed, performance.now() - started);
    if (this._spent > MAX_VERIFY_MS) throw new Error('it takes too long');
    return this.isDone;
  }
  /**
   * Every screen stands still until the player has answered, and no wave comes meanwhile: whoever lets time go on would
   * win without a fight.
   */
  private nextTick(): void {
    const { clock, record, scene } = this._run;
    const { isRogueLock: isAsked } = scene.battleModel.getModel('cardModel').eventRefreshMgr;
    this._isAnswered = false;
    clock.nextLogicTick();
    if (isAsked && !this._isAnswered && !record.hasBattleEnd)
      throw new Error(`nothing is answered at tick ${this.ticks}`);
  }
  /** Null until the battle has ended. */
  get end(): VerifiedEnd | null {
    const end = this._run.scene.battleEndParam;
    return end && { ...end, pickedCards: this._picked };
  }
  dispose(): void {
    this._run.scene.dispose();
  }
}
