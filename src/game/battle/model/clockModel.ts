import { ClockModelBase, type ClockParam } from '../../../btcore/clock/clockModelBase';

interface BattleClockParam extends ClockParam {
  timeScale?: number;
  timeLimit?: number;
}
const DEFAULT_LIMIT = 90000;

/** The battle's clock stands while the guide or the game holds it. */
export class ClockModel extends ClockModelBase<BattleClockParam> {
  private _limitTime = 1000;
  private _guidePaused = false;
  private _gamePaused = false;

  override init(param: BattleClockParam): void {
    super.init(param);
    this.setTimeScale(param.timeScale || 1);
    this._limitTime = param.timeLimit || DEFAULT_LIMIT;
  }
  /** ms of logic time. */
  getLimitTime(): number {
    return this._limitTime;
  }
  updateLimitTime(time: number): void {
    this._limitTime = time;
  }

  override pause(): void {
    this._gamePaused = true;
    this.updatePaused();
  }
  override resume(): void {
    this._gamePaused = false;
    this.updatePaused();
  }
  guidePause(): void {
    this._guidePaused = true;
    this.updatePaused();
  }
  guideResume(): void {
    this._guidePaused = false;
    this.updatePaused();
  }
  private updatePaused(): void {
    this._paused = this._gamePaused || this._guidePaused;
  }
}
