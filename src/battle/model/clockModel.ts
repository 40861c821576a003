import { ClockModelBase, type ClockParam } from '../core/clock/clockModelBase';

interface BattleClockParam extends ClockParam {
  timeScale?: number;
  timeLimit?: number;
}
const DEFAULT_LIMIT_MS = 90000;

/** The battle's clock stands while the guide or the game holds it. */
export class ClockModel extends ClockModelBase<BattleClockParam> {
  private _limitTime = 1000;
  private _guidePaused = false;
  /** Who holds it: it goes on when the last one lets go. */
  private readonly _holders = new Set<string>();

  override init(param: BattleClockParam): void {
    super.init(param);
    this.setTimeScale(param.timeScale || 1);
    this._limitTime = param.timeLimit || DEFAULT_LIMIT_MS;
  }
  /** ms of logic time. */
  getLimitTime(): number {
    return this._limitTime;
  }
  updateLimitTime(time: number): void {
    this._limitTime = time;
  }

  override pause(holder = 'game'): void {
    this._holders.add(holder);
    this.updatePaused();
  }
  override resume(holder = 'game'): void {
    this._holders.delete(holder);
    this.updatePaused();
  }
  isPausedBy(holder: string): boolean {
    return this._holders.has(holder);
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
    this._paused = this._holders.size > 0 || this._guidePaused;
  }
}
