import type { CampId } from '../../../base/ids';
import { BattleModelBase, type BattleModelName } from '../scene/battleModel';

export interface PlayerInput {
  campId: CampId;
  btnType: number;
  btnParam: number | string;
}
/**
 * Accepted inputs by frame, such as `{ userTriggerBtnInfo: { 30: [{ campId: 1, btnType: 2, btnParam: 5 }] } }`. "Ctl" means
 * control.
 */
export interface UserCtlData {
  userTriggerBtnInfo?: Record<number, PlayerInput[]>;
  ultiSkillUseInfo?: Record<number, { roleId: number }[]>;
}

/** Adds an input to its frame. */
function addToFrame(data: UserCtlData, kind: keyof UserCtlData, frame: number, item: object): void {
  data[kind] ??= {};
  const frames: Record<number, object[]> = data[kind];
  frames[frame] ??= [];
  frames[frame].push(item);
}

/** Statistics, outcome and accepted inputs of a battle. Replays need the inputs. */
export class RecordModelBase extends BattleModelBase {
  protected _endFrame: number | undefined;
  protected _endTime: number | undefined;
  private _winCampId: number | undefined;
  private _hasBattleEnd = false;
  /** Result of the game mode, such as stars and rewards. */
  private _extraInfo: unknown;
  /** Statistics: values by hero ID and kind. */
  private readonly _valuesByHero = new Map<number, Map<number, number>>();
  /** Accepted inputs since the start of the battle. */
  private _recordedInputs: UserCtlData | undefined;
  /** Inputs since the last `clearFrameCtl`. */
  private _recentInputs: UserCtlData | undefined;
  private _recordsRecentInputs = false;

  constructor(name: BattleModelName = 'recordModel') {
    super(name);
  }

  addRecord(heroId: number, kind: number, value: number): void {
    let valuesByKind = this._valuesByHero.get(heroId);
    if (!valuesByKind) {
      valuesByKind = new Map();
      this._valuesByHero.set(heroId, valuesByKind);
    }
    valuesByKind.set(kind, (valuesByKind.get(kind) ?? 0) + value);
  }
  getRecord(): Map<number, Map<number, number>> {
    return this._valuesByHero;
  }
  setBattleEndInfo(endFrame: number, endTime: number, winCampId: number): void {
    this._endFrame = endFrame;
    this._endTime = endTime;
    this._winCampId = winCampId;
    this._hasBattleEnd = true;
  }
  get hasBattleEnd(): boolean {
    return this._hasBattleEnd;
  }
  get winCampId(): number | undefined {
    return this._winCampId;
  }
  setBattleEndExtraInfo(info: unknown): void {
    this._extraInfo = info;
  }
  /** Returns the value of `setBattleEndExtraInfo`. */
  getBattleEncExtraInfo(): unknown {
    return this._extraInfo;
  }

  getUserCtlRecord(): UserCtlData | undefined {
    return this._recordedInputs;
  }
  addTriggerBtnInfo(frame: number, campId: CampId, btnType: number, btnParam: number | string): void {
    this.addInput('userTriggerBtnInfo', frame, { campId, btnType, btnParam });
  }
  private addInput(kind: keyof UserCtlData, frame: number, item: object): void {
    this._recordedInputs ??= {};
    addToFrame(this._recordedInputs, kind, frame, item);
    if (!this._recordsRecentInputs) return;
    this._recentInputs ??= {};
    addToFrame(this._recentInputs, kind, frame, item);
  }

  /** Requests a button input. The rules may reject it. */
  tryTriggerBtn(campId: CampId, btnType: number, btnParam: number | string): void {
    this.dispatcher.fire('BUCE_tryTriggerBtn', { campId, btnType, btnParam });
  }

  // All below is unused so far, meant for verifiers that step through a battle frame by frame (`userCtlModel.ts`), and
  // for a second kind of input.
  _updateUserOperate(data: UserCtlData): void {
    this._recordedInputs = data;
  }
  enableFrameCtl(isEnabled: boolean): void {
    this._recordsRecentInputs = isEnabled;
  }
  clearFrameCtl(): void {
    this._recentInputs = undefined;
  }
  getFrameCtl(): UserCtlData | undefined {
    return this._recentInputs;
  }
  addUseUltiSkillInfo(frame: number, roleId: number): void {
    this.addInput('ultiSkillUseInfo', frame, { roleId });
  }
}
