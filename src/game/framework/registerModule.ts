// Makes all services and modules from their tables. A feature that needs no service of its own gets an empty one.

import type { ServiceBase } from '../../framework/services/serviceBase';
import { battleDebug } from '../battle/define/battleDebug';
import { moduleClasses } from '../module/moduleClasses';
import { RedPointInitNavigator } from '../redPoint/redPointTree';
import { serviceClasses } from '../services/serviceClasses';
import { EmptyService } from './emptyService';
import type { GameModule } from './gameModule';
import { GameModuleMgr } from './gameModuleMgr';
import { MDispatchMgr } from './mDispatchMgr';
import { CORE_SERVICES, debugModules, moduleTable, serviceTable } from './moduleTable';
import { ServiceMgr } from './serviceMgr';

type ModuleClass = new () => GameModule;
type ServiceClass = new () => ServiceBase;
const classes: Record<string, ServiceClass | undefined> = serviceClasses;
const nameOf = new Map<number, string>(serviceTable);

function createService(id: number): ServiceBase {
  const Service = classes[nameOf.get(id)!];
  return Service ? new Service() : new EmptyService(id);
}

export class RegisterModule {
  static readonly me = new RegisterModule();

  startup(): void {
    this.registerService();
    this.registerAll(this);
  }
  registerService(): void {
    for (const [id] of serviceTable.slice(0, CORE_SERVICES)) ServiceMgr.me.register(createService(id));
  }
  registerAll(registrar: Pick<RegisterModule, 'registerModule'>): void {
    for (const { id, name, parent, service } of moduleTable) {
      const Service = (service && classes[nameOf.get(id)!]) || null;
      const own = service && !Service ? (EmptyService.bind(null, id) as unknown as ServiceClass) : Service;
      const Module = moduleClasses[name];
      if (!Module) throw new Error(`module ${id}: moduleClasses.ts has no "${name}"`);
      registrar.registerModule(id, Module, own, parent);
    }
  }
  registerDebug(): void {
    battleDebug.keepBattles = true;
    for (const { id, name } of debugModules) this.registerModule(id, moduleClasses[name]!);
  }
  registerModule(id: number, Module: ModuleClass, Service: ServiceClass | null = null, parentId = 0): void {
    if (Service) ServiceMgr.me.register(new Service());
    const module = new Module();
    module.$setParentModuleID(parentId);
    GameModuleMgr.me.$cntlr.register(id, module);
  }

  /** All services have started. */
  complete(): void {
    MDispatchMgr.me.startUp();
    GameModuleMgr.me.$cntlr.startup();
    RedPointInitNavigator.init();
  }
}
