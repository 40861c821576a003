import { reportError } from '../../base/report';
import { NetManager } from '../net/netManager';
import { ServiceBase } from './serviceBase';

/** Registry of all services. Makes them recover after a lost connection. */
export class ServiceManager {
  static readonly instance = new ServiceManager();
  private readonly _services: ServiceBase[] = [];

  constructor() {
    NetManager.instance.setRecoveryCallback(() => this.recover());
  }

  registerService(service: ServiceBase): void {
    if (!this._services.includes(service)) this._services.push(service);
  }

  initService(_unused1?: unknown, _unused2?: unknown): void {
    for (const service of this._services) service.init();
  }

  getService<T extends ServiceBase>(cls: new (...args: never[]) => T): T | null {
    return (this._services.find((service) => service instanceof cls) as T) ?? null;
  }

  private recover(): void {
    if (!ServiceBase.FORCE_HANDLE_RECONNECT) return;
    for (const service of this._services) {
      try {
        service.handleReconnect();
      } catch (error) {
        reportError(`${service.constructor.name} can't recover`, error);
      }
    }
  }
}
