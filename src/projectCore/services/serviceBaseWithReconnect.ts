import { ServiceBase } from '../../framework/services/serviceBase';

/** One thing to fetch; it reports when its data has arrived. */
export type InitStep = (done: () => void) => void;

/** A service that fetches its data at the start and again after every renewed login. */
export abstract class ServiceBaseWithReconnect extends ServiceBase {
  /** Off: others wait until this service has its data. */
  protected _isOptimizeInit = true;
  private _hasGotData = false;
  private _hasInitOk = false;
  private _pass = 0;

  override childInit(): void {
    this.tryInitService();
    if (this._isOptimizeInit) this.notifyInited();
  }
  override handleReconnect(_first?: unknown, _second?: unknown): void {
    this._hasGotData = false;
    this.tryInitService();
  }

  /** Calls `register` once for each step. */
  protected startInit(_register: (step: InitStep) => void): void {}
  /** Once, after the first data. */
  protected initOKEnd(): void {}
  /** After every fetch. */
  protected onGetAllData(): void {}

  private tryInitService(): void {
    if (this._hasGotData) return;
    // Late answers of a pass that a lost connection cut short must not count for the new one.
    const pass = ++this._pass;
    // One more than there are steps: the first answer may come before the next step is registered.
    let open = 1;
    const finish = (): void => {
      if (--open > 0 || pass !== this._pass) return;
      this._hasGotData = true;
      if (!this._hasInitOk) {
        this._hasInitOk = true;
        this.initOKEnd();
      }
      this.onGetAllData();
      if (!this._isOptimizeInit) this.notifyInited();
    };
    this.startInit((step) => {
      open++;
      step.call(this, finish);
    });
    finish();
  }

  // Unused so far: for whoever waits for the data of a service.
  hasInitSuccess(): boolean {
    return this._hasGotData;
  }
}
