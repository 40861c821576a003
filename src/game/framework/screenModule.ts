import type { AppEvent, AppEventDispatcher, EventHandler } from '../../base/events';
import type { ListenerMethod } from '../../projectCore/ui/gComponentCntlr';
import type { GameCntlr } from './gameCntlr';
import { GameModule } from './gameModule';
import { serviceOf } from './serviceMgr';
import type { ServiceEvents, ServiceName } from './serviceNames';

/** While the screen is open, this event of this service calls this method of the screen's controller. */
type ServiceEventBinding<C> = {
  [S in ServiceName]: {
    [K in keyof ServiceEvents<S>]: readonly [
      service: S,
      event: K,
      method: EventHandlerName<C, ServiceEvents<S>[K]>,
    ];
  }[keyof ServiceEvents<S>];
}[ServiceName];
/** The types of `openModule` are made of those of all screens, and can't be asked for here. */
type EventHandlerName<C, D> = {
  [M in Exclude<keyof C, 'openModule'>]: C[M] extends (event: AppEvent<D>) => void ? M : never;
}[Exclude<keyof C, 'openModule'>];

/** The module of a screen that needs no rules beyond its controller. */
export function screenModule<C extends GameCntlr<any, any>>(
  Cntlr: new () => C,
  watched: readonly ServiceEventBinding<C>[] = [],
): new () => GameModule<C> {
  return class extends GameModule<C> {
    constructor() {
      super(Cntlr);
    }
    protected override onModuleListeners(method: ListenerMethod): void {
      for (const [service, event, name] of watched) {
        const source: AppEventDispatcher = serviceOf(service);
        source[method](event, this.cntlr![name] as EventHandler, this.cntlr);
      }
    }
  };
}
