import type { StoredValueType } from '../../../base/ids';
import { GenProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { UserGenericData } from '../../../protocol/records/userGenericData';
import { onNextDay } from '../featureService';

const THROTTLE_MS = 500;

/** Provides the progress of the player's tasks, which the server counts by task type. */
export abstract class GenTaskProgressService extends ServiceBaseWithReconnect {
  declare readonly eventTypes: ServiceBaseWithReconnect['eventTypes'] & {
    TPE_taskRefreshByDay: null;
    // No listeners so far: for screens that show the progress of a single task.
    TPE_taskProgressUpdate: { taskType: number[] };
  };
  /** Changed task types to report at the end of the throttle interval. Null if none is running. */
  private _pendingTypes: number[] | null = null;

  protected abstract getGenDataType(): StoredValueType;

  getTaskProgress(taskType: number): number {
    return UserGenericData.instance.getData<number>(this.getGenDataType(), taskType) ?? 0;
  }

  protected override initOKEnd(): void {
    UserGenericData.instance.onGenDataChange(this.getGenDataType(), (_type, id) => this.onProgress(id), this);
    onNextDay(() => this.refreshTasks());
  }

  /** Fires the first change immediately, and batches further ones for `THROTTLE_MS`. */
  private onProgress(taskType: number): void {
    if (this._pendingTypes) {
      if (!this._pendingTypes.includes(taskType)) this._pendingTypes.push(taskType);
      return;
    }
    this._pendingTypes = [];
    setTimeout(() => {
      const pendingTypes = this._pendingTypes!;
      this._pendingTypes = null;
      if (pendingTypes.length > 0) this.fire('TPE_taskProgressUpdate', { taskType: pendingTypes });
    }, THROTTLE_MS);
    this.fire('TPE_taskProgressUpdate', { taskType: [taskType] });
  }
  private refreshTasks(): void {
    GenProtoSendHelper.instance.GenClientDayChange(({ result }) => {
      if (result === 0) this.fire('TPE_taskRefreshByDay');
    });
  }
}
