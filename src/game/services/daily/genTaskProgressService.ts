import { ClockTimeDispatcher } from '../../../base/clockTimeDispatcher';
import type { CellType } from '../../../base/ids';
import { GenProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { UserGenericData } from '../../../protocol/records/userGenericData';

const THROTTLE_MS = 500;

/** Counts what the player has done, by the type of the task. */
export abstract class GenTaskProgressService extends ServiceBaseWithReconnect {
  declare readonly fires: ServiceBaseWithReconnect['fires'] & {
    TPE_taskRefreshByDay: null;
    // No listeners so far: for screens that follow one task.
    TPE_taskProgressUpdate: { taskType: number[] };
  };
  private _waiting: number[] | null = null;

  protected abstract getGenDataType(): CellType;

  getTaskProgress(taskType: number): number {
    return UserGenericData.instance.getData<number>(this.getGenDataType(), taskType) ?? 0;
  }

  protected override initOKEnd(): void {
    UserGenericData.instance.onGenDataChange(this.getGenDataType(), (_type, id) => this.onProgress(id), this);
    // A random delay, so that not all clients ask the server at once.
    ClockTimeDispatcher.instance.on(
      'nextDayGMT8',
      () => setTimeout(() => this.onNextDay(), 1000 + 9000 * Math.random()),
      this,
    );
  }

  /** Tells of changed counters: of the first at once, of those that follow shortly after it together. */
  private onProgress(taskType: number): void {
    if (this._waiting) {
      if (!this._waiting.includes(taskType)) this._waiting.push(taskType);
      return;
    }
    this._waiting = [];
    setTimeout(() => {
      const waiting = this._waiting!;
      this._waiting = null;
      if (waiting.length > 0) this.fire('TPE_taskProgressUpdate', { taskType: waiting });
    }, THROTTLE_MS);
    this.fire('TPE_taskProgressUpdate', { taskType: [taskType] });
  }
  private onNextDay(): void {
    GenProtoSendHelper.instance.GenClientDayChange(({ result }) => {
      if (result === 0) this.fire('TPE_taskRefreshByDay');
    });
  }
}
