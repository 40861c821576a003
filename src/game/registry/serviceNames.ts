// Types of all services and their events, by service name.

import type { EventsOf } from '../../base/events';

/** Extended by `services/serviceClasses.ts`. */
// biome-ignore lint/suspicious/noEmptyInterface: filled where the services are.
export interface Services {}

export type ServiceName = keyof Services;
export type ServiceNamed<Name extends ServiceName> = Services[Name];
export type ServiceEvents<Name extends ServiceName> = EventsOf<ServiceNamed<Name>>;
/** A service, and some of its events. */
export type ServiceEventList = {
  [S in ServiceName]: readonly [service: S, ...events: (keyof ServiceEvents<S>)[]];
}[ServiceName];
