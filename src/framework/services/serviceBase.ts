import { AppEventDispatcher } from '../../base/events';
import type { FeatureId } from '../../base/ids';

/** Values of `getModuleType`. */
export const ServiceType = { BASE: 0, MATERIAL: 1, ACTIVITY: 2 } as const;

/** Client-side state of one feature. */
export class ServiceBase extends AppEventDispatcher {
  declare readonly eventTypes: { SE_ON_INIT_SUCC: null; SE_ON_INIT_ERROR: { errorMsg: string } };
  /** Whether services recover after every new login. */
  static FORCE_HANDLE_RECONNECT = false;
  serviceName = '';

  /** Returns the ID of the service's feature, which is above 0. */
  getModuleId(): FeatureId {
    return 0 as FeatureId;
  }
  getModuleType(): number {
    return ServiceType.BASE;
  }
  /** Returns the key of the service within its module type. */
  getModuleChildType(): number {
    return 0;
  }

  init(): void {
    this.childInit();
  }
  /** Called when the service starts. Overrides call `super.childInit()` last. */
  childInit(): void {
    this.notifyInited();
  }
  notifyInited(): void {
    this.fire('SE_ON_INIT_SUCC');
  }
  /** Called when all services have started. */
  afterInit(): void {}
  /** Called after a new login on a new connection. */
  handleReconnect(_unused1?: unknown, _unused2?: unknown): void {}

  // All below is unused so far, meant for services that fail to start. Later services don't start then.
  notifyError(errorMsg: string): void {
    this.fire('SE_ON_INIT_ERROR', { errorMsg });
  }
}
