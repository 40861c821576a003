import type { AnyDispatcher, AppEvent, EventHandler } from '../../base/events';
import type { DeepReadonly, FeatureId, StoredValue } from '../../base/ids';
import { countedMaterials } from '../../data/storedValues';
import type { ServiceBase } from '../../framework/services/serviceBase';
import { BaseServiceMgr } from '../../projectCore/modules/baseServiceMgr';
import type { ListenerMethod } from '../../projectCore/ui/gComponentCntlr';
import { UserGenericData } from '../../protocol/records/userGenericData';
import { serviceIds } from './screenTable';
import type { ServiceEventList, ServiceName, ServiceNamed } from './serviceNames';

/** Registry of all services. Doesn't extend `BaseServiceMgr`, because its `getService` has other parameters. */
export class ServiceMgr {
  static readonly me = new ServiceMgr();
  private readonly _mgr = new BaseServiceMgr();

  register(service: ServiceBase | null): void {
    this._mgr.register(service);
  }
  startup(caller: unknown, callback: () => void): void {
    this._mgr.startup(caller, callback);
  }
  /** Name of the service that is starting, or null. */
  get startingServiceName(): string | null {
    return this._mgr.startingServiceName;
  }

  getService<T extends ServiceBase>(id: FeatureId): T | null {
    return this._mgr.getBaseService<T>(id);
  }
  getMaterialService<T extends ServiceBase>(materialType: number): T | null {
    return this._mgr.getMaterialService<T>(materialType);
  }

  /** Returns how much the player owns of a countable material, such as gold, and 0 for other materials. */
  getMaterialCount(materialType: number, id: number): number {
    const storedValues = countedMaterials[materialType];
    return storedValues ? getUserGenData().get(storedValues.byId(id)) : 0;
  }

  // All below is unused so far, meant for screens that know a service by its ID or its activity.
  getActivityService<T extends ServiceBase>(activityType: number): T | null {
    return this._mgr.getActivityService<T>(activityType);
  }
  setListener(
    id: FeatureId,
    method: ListenerMethod,
    event: string,
    handler: EventHandler,
    thisArg: unknown,
  ): void {
    const service: AnyDispatcher | null = this.getService(id);
    service?.[method](event, handler as (event: AppEvent) => void, thisArg);
  }
}

/** Returns a service by its name: `serviceOf('HeroService').allHeroList`. Throws if it hasn't started. */
export function serviceOf<Name extends ServiceName>(name: Name): ServiceNamed<Name> {
  const service = ServiceMgr.me.getService<ServiceNamed<Name>>(serviceIds[name]);
  if (!service) throw new Error(`${name} has not started yet`);
  return service;
}

/** Adds a listener for all of these events if `method` is `on`, and removes it if it is `off`. */
export function toggleListeners(
  eventLists: readonly ServiceEventList[],
  method: ListenerMethod,
  handler: () => void,
  thisArg: unknown,
): void {
  for (const [service, ...events] of eventLists) {
    const source: AnyDispatcher = serviceOf(service);
    for (const event of events) source[method](event, handler, thisArg);
  }
}

export function getUserGenData(): UserGenericData {
  return UserGenericData.instance;
}
/** Returns a value of the player's save data that belongs to no feature. */
export function getGlobalGenData<T>(storedValue: StoredValue<T>): DeepReadonly<T> {
  return getUserGenData().get(storedValue);
}
