import type { AppCommandGroup } from '../../base/commands';
import type { FeatureId } from '../../base/ids';
import { reportError } from '../../base/report';
import { NetManager } from '../../framework/net/netManager';
import { AsyncLoadPanel } from '../../framework/panels/asyncPanels';
import { DefaultPanelOpenEffectDecorator } from '../../framework/panels/panelDecorators';
import { ServiceBase } from '../../framework/services/serviceBase';
import type { BootContext } from '../../login/cmd/dataCommands';
import { resumeScreens } from '../../login/environment/liveReload';
import { monitorStartup } from '../../login/startupMonitor';
import { UserUniqueMaterial } from '../../projectCore/services/materials';
import { AppEnvironment, HostEnvironment } from '../../projectCore/starter/environment';
import { DecoratorMgr } from '../../projectCore/ui/decoratorMgr';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import { ServiceMgr } from '../registry/serviceMgr';
import { getMaterialService } from '../utils/materials';
import { MainBootCommandGeneral } from './mainBoot';

type BootCommand = AppCommandGroup<BootContext>;

/** Selects the boot sequence. None of the host platforms has a separate one so far. */
export class BootCommandFactory {
  private static _table: Map<string, new () => BootCommand> | null = null;

  static initCommand(): void {
    BootCommandFactory._table = new Map();
  }
  static getBootCommand(platformType: string | null): BootCommand {
    if (!BootCommandFactory._table) BootCommandFactory.initCommand();
    const Command = BootCommandFactory._table!.get(platformType ?? '') ?? MainBootCommandGeneral;
    return new Command();
  }
}

/**
 * Returns the open screens with their data, to restore them after a hot reload in development. Items of the player are
 * stored by ID. Screens with any other object as data are skipped, because it is lost with the page.
 */
const getOpenScreens = () =>
  [...GameModuleMgr.me.$cntlr.openModuleMap].flatMap(([id, { openData: data }]): [number, unknown][] => {
    if (data instanceof UserUniqueMaterial && data.gId > 0) return [[id, [data.materialType, data.gId]]];
    return data !== null && typeof data === 'object' ? [] : [[id, data]];
  });
/** Returns the opening data of a screen. An array is the type and ID of an item of the player. */
const restoreData = (data: unknown): unknown =>
  Array.isArray(data) ? getMaterialService(data[0])?.getMyMaterialById(data[1]) : data;

/** Starts the main part of the game, from the login to the open lobby. */
export class MainEntry {
  private _cmd: BootCommand | null = null;

  main(content: BootContext | null): void {
    // Services reload their data after each new login, because pushes were missed while the connection was lost.
    ServiceBase.FORCE_HANDLE_RECONNECT = true;
    AsyncLoadPanel.defaultDecoratorList = [DefaultPanelOpenEffectDecorator];
    DecoratorMgr.register(DefaultPanelOpenEffectDecorator);
    HostEnvironment.callFunc('funcMainBootInit');
    this._cmd = BootCommandFactory.getBootCommand(AppEnvironment.platformType);
    this._cmd.on('ACE_SUCCEED', this.onBootSuccess, this);
    this._cmd.on('ACE_FAILED', this.onBootFailed, this);
    this._cmd.init(content ?? {});
    monitorStartup(
      this._cmd,
      () => ServiceMgr.me.startingServiceName,
      () => !NetManager.instance.connected,
    );
    this._cmd.execute();
  }
  onBootSuccess(): void {
    // After a hot reload in development, opens the same screens again.
    if (import.meta.hot)
      resumeScreens(getOpenScreens, (id, data) =>
        GameModuleMgr.me.openUntyped(id as FeatureId, restoreData(data)),
      );
    this.clearCommand();
  }
  onBootFailed(): void {
    const message = this._cmd?.getFailMsg();
    this.clearCommand();
    reportError(`main entry boot error!${message}`);
  }
  clearCommand(): void {
    this._cmd?.off('ACE_SUCCEED', this.onBootSuccess, this);
    this._cmd?.off('ACE_FAILED', this.onBootFailed, this);
    this._cmd = null;
  }
}
