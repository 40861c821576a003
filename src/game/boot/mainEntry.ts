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
    monitorStartup(this._cmd, {
      getDetail: () => ServiceMgr.me.startingServiceName,
      isPaused: () => !NetManager.instance.connected,
    });
    this._cmd.execute();
  }
  onBootSuccess(): void {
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

// Hot reload in development: the same screens open again.

/** Replaces an item of the player in the data of a screen, because objects are lost with the page. */
interface ItemReference {
  materialType: number;
  gId: number;
}
const isObject = (data: unknown): data is object => typeof data === 'object' && data !== null;

/** Returns the open screens with their data. Skips screens with objects as data, except for items of the player. */
function getOpenScreens(): [id: number, data: unknown][] {
  const screens: [id: number, data: unknown][] = [];
  for (const [id, { openData: data }] of GameModuleMgr.me.$cntlr.openModuleMap) {
    if (data instanceof UserUniqueMaterial && data.gId > 0) {
      const reference: ItemReference = { materialType: data.materialType, gId: data.gId };
      screens.push([id, reference]);
    } else if (!isObject(data)) screens.push([id, data]);
  }
  return screens;
}
function restoreData(data: unknown): unknown {
  if (!isObject(data)) return data;
  const { materialType, gId } = data as ItemReference;
  return getMaterialService(materialType)?.getMyMaterialById(gId);
}
