import { reportError } from '../../base/report';
import { type ServiceBase, ServiceType } from '../../framework/services/serviceBase';
import { ServiceManager } from '../../framework/services/serviceManager';

/** Starts all services sequentially, and finds them by ID or type. */
export class BaseServiceMgr {
  private _hasStarted = false;
  /** Registered services, in the order in which they start. */
  private _registeredServices: ServiceBase[] = [];
  /** Index of the service that is starting, in `_registeredServices`. */
  private _currentIndex = 0;
  /** Number of services to start. Those that are registered during the start are ignored. */
  private _serviceCount = 0;
  /** Started services by module type, then by their key in it. */
  private readonly _servicesByType = new Map<number, Map<number, ServiceBase>>([
    [ServiceType.BASE, new Map()],
  ]);
  private _callback: (() => void) | null = null;

  register(service: ServiceBase | null | undefined): void {
    if (!service) return;
    const id = service.getModuleId();
    // `!(…)` is also true for NaN.
    if (!(id > 0)) {
      reportError(`注册service获取到无效的moduleID  moduleID:${id}!`);
      return;
    }
    if (this._registeredServices.includes(service)) {
      reportError(`重复注册service  moduleID:${id}!`);
      return;
    }
    this._registeredServices.push(service);
  }

  startup(thisArg: unknown, callback: () => void): void {
    if (this._hasStarted) {
      reportError('serviceManager 已经启动过了!');
      return;
    }
    this._hasStarted = true;
    this._callback = () => callback.call(thisArg);
    this._currentIndex = 0;
    this._serviceCount = this._registeredServices.length;
    this.startNext();
  }

  /** Name of the service that is starting, for reports about a stalled start. */
  get startingServiceName(): string | null {
    const isStarting = this._hasStarted && this._callback !== null;
    if (!isStarting) return null;
    return this._registeredServices[this._currentIndex]?.constructor.name ?? null;
  }

  getService<T extends ServiceBase = ServiceBase>(type: number, key: number): T | null {
    return (this._servicesByType.get(type)?.get(key) as T) ?? null;
  }
  getBaseService<T extends ServiceBase = ServiceBase>(id: number): T | null {
    return this.getService<T>(ServiceType.BASE, id);
  }
  getMaterialService<T extends ServiceBase = ServiceBase>(materialType: number): T | null {
    return this.getService<T>(ServiceType.MATERIAL, materialType);
  }

  /** Starts one service at a time, because services read the data of those before them. */
  private startNext(): void {
    if (this._currentIndex >= this._serviceCount) {
      this.complete();
      return;
    }
    const service = this._registeredServices[this._currentIndex];
    service.on('SE_ON_INIT_SUCC', this.onSucceeded, this);
    service.on('SE_ON_INIT_ERROR', this.onFailed, this);
    service.init();
  }

  /** Removes the listeners of `startNext`, and returns their service. */
  private removeListeners(): ServiceBase {
    const service = this._registeredServices[this._currentIndex];
    service.off('SE_ON_INIT_SUCC', this.onSucceeded, this);
    service.off('SE_ON_INIT_ERROR', this.onFailed, this);
    return service;
  }

  private onSucceeded(): void {
    const service = this.removeListeners();
    this._servicesByType.get(ServiceType.BASE)!.set(service.getModuleId(), service);
    const type = service.getModuleType();
    if (type !== ServiceType.BASE) {
      const servicesOfType = this._servicesByType.get(type) ?? new Map<number, ServiceBase>();
      this._servicesByType.set(type, servicesOfType);
      servicesOfType.set(service.getModuleChildType(), service);
    }
    ServiceManager.instance.registerService(service);
    this._currentIndex++;
    this.startNext();
  }

  /** Stops the start, because later services read the data of this one. */
  private onFailed(event: { data: { errorMsg: string } }): void {
    const service = this.removeListeners();
    reportError(`[${service.constructor.name}]${event.data.errorMsg}`);
  }

  private complete(): void {
    for (const service of this._servicesByType.get(ServiceType.BASE)!.values()) service.afterInit();
    const callback = this._callback;
    this._callback = null;
    this._registeredServices = [];
    callback?.();
  }

  // All below is unused so far, meant for activities with separate services.
  getActivityService<T extends ServiceBase = ServiceBase>(activityType: number): T | null {
    return this.getService<T>(ServiceType.ACTIVITY, activityType);
  }
}
