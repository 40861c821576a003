import type { FeatureId } from '../../base/ids';
import { battleDebug } from '../../battle/define/battleDebug';
import type { ServiceBase } from '../../framework/services/serviceBase';
import { RedPointInitNavigator } from '../badges/badgeTree';
import { ChallengeModule } from '../module/challenge/challengeModule';
import { LobbyModule } from '../module/lobby/lobbyModule';
import type { GameModule } from '../registry/gameModule';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import { MDispatchMgr } from '../registry/mDispatchMgr';
import { PlaceholderModule } from '../registry/placeholderModule';
import { coreServices, debugScreens, screenTable } from '../registry/screenTable';
import { ServiceMgr } from '../registry/serviceMgr';
import type { ServiceName } from '../registry/serviceNames';
import { createStatelessService } from '../registry/statelessService';
import { serviceClasses } from '../services/serviceClasses';

type ModuleClass = new () => GameModule;
type ModuleClasses = Partial<Record<string, ModuleClass>>;

/** Screens that the lobby needs immediately. The others load later. */
const lobbyClasses: ModuleClasses = { LobbyModule, ChallengeModule };

type ServiceClass = new () => ServiceBase;
function getServiceClass({ id, service }: (typeof screenTable)[number]): ServiceClass | null {
  if (!service) return null;
  return service === 'StatelessService' ? createStatelessService(id) : serviceClasses[service];
}

/** Creates all services and modules from their tables. */
export class RegisterModule {
  static readonly me = new RegisterModule();

  startup(): void {
    this.registerService();
    this.registerAll(this);
  }
  registerService(): void {
    for (const name of Object.keys(coreServices) as ServiceName[])
      ServiceMgr.me.register(new serviceClasses[name]());
  }
  /** Passes all screens of the table to `registrar`. Tests pass one that creates no services. */
  registerAll(registrar: Pick<RegisterModule, 'registerModule'>): void {
    for (const screen of screenTable) {
      const Module = lobbyClasses[`${screen.name}Module`] ?? PlaceholderModule;
      registrar.registerModule(screen.id, Module, getServiceClass(screen), screen.parent);
    }
  }
  /** Registers the developer screens. */
  registerDebug(): void {
    battleDebug.keepBattles = true;
    for (const { id } of debugScreens) this.registerModule(id, PlaceholderModule);
  }
  registerModule(
    id: FeatureId,
    Module: ModuleClass,
    Service: ServiceClass | null = null,
    parentId: FeatureId | null = null,
  ): void {
    if (Service) ServiceMgr.me.register(new Service());
    const module = new Module();
    module.$setParentModuleID(parentId);
    GameModuleMgr.me.$cntlr.register(id, module);
  }

  /** Replaces each `PlaceholderModule` by the loaded screen. Called when the deferred code has loaded. */
  addScreens(classes: ModuleClasses): void {
    const { $cntlr } = GameModuleMgr.me;
    for (const { id, name } of [...screenTable, ...debugScreens]) {
      const placeholder = $cntlr.moduleMap.get(id);
      if (placeholder instanceof PlaceholderModule)
        $cntlr.replace(placeholder, new classes[`${name}Module`]!());
    }
    // Opens the screens that the player requested while the code was loading, in the same order.
    for (const placeholder of [...$cntlr.openModuleMap.values()])
      if (placeholder instanceof PlaceholderModule) placeholder.openReplacement();
  }

  /** Called after all services have started. */
  complete(): void {
    MDispatchMgr.me.startUp();
    GameModuleMgr.me.$cntlr.startup();
    RedPointInitNavigator.init();
  }
}
