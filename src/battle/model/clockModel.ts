import { ClockModelBase } from '../core/clock/clockModelBase';
import type { BattleConfig } from '../core/scene/battleModel';

const DEFAULT_LIMIT_MS = 90000;

/** Clock of a battle. The tutorial and the game pause it independently. */
export class ClockModel extends ClockModelBase {
  private _limitTime = DEFAULT_LIMIT_MS;
  private _isPausedByTutorial = false;
  /** Current reasons for a pause. The clock resumes when the last one is removed. */
  private readonly _pauseReasons = new Set<string>();

  override init(param: BattleConfig): void {
    super.init(param);
    this.setTimeScale(param.timeScale || 1);
    this._limitTime = param.timeLimit || DEFAULT_LIMIT_MS;
  }
  /** Time limit in ms of logic time. */
  getLimitTime(): number {
    return this._limitTime;
  }
  updateLimitTime(time: number): void {
    this._limitTime = time;
  }

  override pause(reason = 'game'): void {
    this._pauseReasons.add(reason);
    this.updatePaused();
  }
  override resume(reason = 'game'): void {
    this._pauseReasons.delete(reason);
    this.updatePaused();
  }
  isPausedBy(reason: string): boolean {
    return this._pauseReasons.has(reason);
  }
  guidePause(): void {
    this._isPausedByTutorial = true;
    this.updatePaused();
  }
  guideResume(): void {
    this._isPausedByTutorial = false;
    this.updatePaused();
  }
  private updatePaused(): void {
    this._isPaused = this._pauseReasons.size > 0 || this._isPausedByTutorial;
  }
}
