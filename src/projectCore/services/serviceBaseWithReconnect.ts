import { ServiceBase } from '../../framework/services/serviceBase';

/** Fetches one part of the data, then calls `done`. */
export type InitStep = (done: () => void) => void;

/** Service that fetches its data at the start, and again after every new login. */
export abstract class ServiceBaseWithReconnect extends ServiceBase {
  /** True if later services can start before this one has its data. */
  protected _isOptimizeInit = true;
  private _hasGotData = false;
  private _hasInitOk = false;
  private _fetchId = 0;

  override childInit(): void {
    this.tryInitService();
    if (this._isOptimizeInit) this.notifyInited();
  }
  override handleReconnect(_unused1?: unknown, _unused2?: unknown): void {
    this._hasGotData = false;
    this.tryInitService();
  }

  /** Calls `register` for each step. */
  protected startInit(_register: (step: InitStep) => void): void {}
  /** Called once, when the data has arrived for the first time. */
  protected initOKEnd(): void {}
  /** Called when all data has arrived, after every fetch. */
  protected onGetAllData(): void {}

  private tryInitService(): void {
    if (this._hasGotData) return;
    // Identifies late responses to a fetch that a lost connection interrupted.
    const fetchId = ++this._fetchId;
    // Starts at 1, because the first step may finish before the next one is registered.
    let pendingSteps = 1;
    const onStepDone = (): void => {
      pendingSteps--;
      const isOutdated = fetchId !== this._fetchId;
      if (pendingSteps > 0 || isOutdated) return;
      this._hasGotData = true;
      if (!this._hasInitOk) {
        this._hasInitOk = true;
        this.initOKEnd();
      }
      this.onGetAllData();
      if (!this._isOptimizeInit) this.notifyInited();
    };
    this.startInit((step) => {
      pendingSteps++;
      step.call(this, onStepDone);
    });
    onStepDone();
  }

  // All below is unused so far, meant for checks whether a service has its data.
  hasInitSuccess(): boolean {
    return this._hasGotData;
  }
}
