import type { AnyDispatcher, AppEvent } from '../../base/events';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { ListenerMethod } from '../../projectCore/ui/gComponentCntlr';
import type { GameCntlr } from './gameCntlr';
import { GameModule } from './gameModule';
import { serviceOf } from './serviceMgr';
import type { ServiceEvents, ServiceName } from './serviceNames';

/**
 * Binds an event of a service to a method of the screen's controller, while the screen is open. For example,
 * `['MailService', 'GME_mailAdded', 'refreshList']` calls `refreshList` for each new mail.
 */
type ServiceEventBinding<C> = {
  [S in ServiceName]: {
    [K in keyof ServiceEvents<S>]: readonly [
      service: S,
      event: K,
      method: EventHandlerName<C, ServiceEvents<S>[K]>,
    ];
  }[keyof ServiceEvents<S>];
}[ServiceName];
/**
 * Names of the controller methods that accept the event. `openModule` is excluded, because its types would be circular.
 */
type EventHandlerName<C, D> = {
  [M in Exclude<keyof C, 'openModule'>]: C[M] extends (event: AppEvent<D>) => void ? M : never;
}[Exclude<keyof C, 'openModule'>];

/** Creates the module class of a screen that needs only a controller. */
export function screenModule<C extends GameCntlr<UIComponent, unknown>>(
  Cntlr: new () => C,
  bindings: readonly ServiceEventBinding<C>[] = [],
): new () => GameModule<C> {
  return class extends GameModule<C> {
    constructor() {
      super(Cntlr);
    }
    protected override onModuleListeners(method: ListenerMethod): void {
      for (const [service, event, methodName] of bindings) {
        const source: AnyDispatcher = serviceOf(service);
        source[method](event, this.cntlr![methodName] as (event: AppEvent) => void, this.cntlr);
      }
    }
  };
}
