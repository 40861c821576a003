import type { ServiceBase } from '../../framework/services/serviceBase';
import { ServiceManager } from '../../framework/services/serviceManager';

/** Services by name, for scripts of the host page. */
export class ServiceContainer {
  private static readonly _services = new Map<string, ServiceBase>();

  static registerService(name: string, service: ServiceBase): void {
    service.serviceName = name;
    ServiceManager.instance.registerService(service);
    ServiceContainer._services.set(name, service);
  }
  static initService(first?: unknown, second?: unknown): void {
    ServiceManager.instance.initService(first, second);
  }
  static getService<T extends ServiceBase = ServiceBase>(name: string): T | null {
    return (ServiceContainer._services.get(name) as T) ?? null;
  }
}
