import { AppEventDispatcher } from '../../base/events';
import type { FeatureId } from '../../base/ids';

/** Client-side state of one feature. */
export class ServiceBase extends AppEventDispatcher {
  declare readonly fires: { SE_ON_INIT_SUCC: null; SE_ON_INIT_ERROR: { errorMsg: string } };
  /** Services recover after every renewed login, not only when their own data was touched. */
  static FORCE_HANDLE_RECONNECT = false;
  serviceName = '';

  /** Above 0; the id of the module that it serves. */
  getModuleId(): FeatureId {
    return 0 as FeatureId;
  }
  /** 0 plain, 1 material, 2 activity. */
  getModuleType(): number {
    return 0;
  }
  /** The service's key under its module type. */
  getModuleChildType(): number {
    return 0;
  }

  init(): void {
    this.childInit();
  }
  /** A subclass calls this at the end of its own start. */
  childInit(): void {
    this.notifyInited();
  }
  notifyInited(): void {
    this.fire('SE_ON_INIT_SUCC');
  }
  /** All services have started. */
  afterInit(): void {}
  /** The login has been renewed on a new connection. */
  handleReconnect(_first?: unknown, _second?: unknown): void {}

  // Unused so far: for services that can't start. Those after them don't begin.
  notifyError(errorMsg: string): void {
    this.fire('SE_ON_INIT_ERROR', { errorMsg });
  }
}
