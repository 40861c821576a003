import type { EventHandler } from '../../base/events';
import type { ListenerMethod } from '../../projectCore/ui/gComponentCntlr';
import type { ServiceName } from '../services/serviceClasses';
import type { GameCntlr } from './gameCntlr';
import { GameModule } from './gameModule';
import { serviceOf } from './serviceMgr';

/** While the screen is open, the event of the service calls this method of its controller. */
export type Watched<C> = readonly [service: ServiceName, event: string, method: keyof C];

/** The module of a screen that needs no rules beyond its controller. */
export function screenModule<C extends GameCntlr>(
  Cntlr: new () => C,
  watched: readonly Watched<C>[] = [],
): new () => GameModule<C> {
  return class extends GameModule<C> {
    constructor() {
      super(Cntlr);
    }
    protected override onModuleListeners(method: ListenerMethod): void {
      for (const [service, event, name] of watched)
        serviceOf(service)[method](event, this.cntlr![name] as EventHandler, this.cntlr);
    }
  };
}
