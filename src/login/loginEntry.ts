import { AppCommandGroup } from '../base/commands';
import { reportError } from '../base/report';
import { AsyncLoadPanel } from '../framework/panels/asyncPanels';
import { LayerManager } from '../framework/panels/layerManager';
import { DefaultPanelOpenEffectDecorator } from '../framework/panels/panelDecorators';
import { AppUILibrary } from '../framework/panels/uiUtils';
import {
  KeepAliveCommand,
  ReconnectState,
  WebConnectionLostHandlerCommand,
} from '../projectCore/boot/connectionCommands';
import { InitGlobalErrorCaughtCommand } from '../projectCore/boot/loadCommands';
import { installErrorLog } from '../projectCore/logs/loggers';
import { LogHelper } from '../projectCore/logs/logHelper';
import { AppEnvironment, HostEnvironment } from '../projectCore/starter/environment';
import { ConnectToServerCommand } from './cmd/connectToServerCommand';
import {
  type BootContext,
  CollectLoginUICommand,
  GetServerCfgCommand,
  GetServerInfoCommand,
  InitBadWordsCommand,
  InitLoginVersionCommand,
  InitRandNamesCommand,
  InitUserInfoCommand,
  LoginLoadingViewCommand,
  LoginSuperLoginCommand,
  LoginToChatCommand,
  WaitPlatformLoginCommand,
} from './cmd/dataCommands';
import { LoadMainCommand } from './cmd/loadMainCommand';
import {
  EuiSystemPanelsSetupCommand,
  InitFGuiCommand,
  InitNetCfgCommand,
  InitUtilsCommand,
  InitWorkerUtilCommand,
  updateHttpBaseUrl,
} from './cmd/setupCommands';
import { UserSelectServerCommand } from './cmd/userSelectServerCommand';
import { monitorStartup, watchContextLoss } from './startupMonitor';

/** Steps from the start to the loading of the main code. */
export class LoginBootCommand extends AppCommandGroup<BootContext> {
  override initCommand(): void {
    const commands = [
      InitGlobalErrorCaughtCommand,
      InitUtilsCommand,
      GetServerCfgCommand,
      InitNetCfgCommand,
      ConnectToServerCommand,
      InitWorkerUtilCommand,
      EuiSystemPanelsSetupCommand,
      InitLoginVersionCommand,
      InitFGuiCommand,
      LoginLoadingViewCommand,
      CollectLoginUICommand,
      InitRandNamesCommand,
      InitBadWordsCommand,
      InitUserInfoCommand,
      LoginSuperLoginCommand,
      LoginToChatCommand,
      KeepAliveCommand,
      WaitPlatformLoginCommand,
    ];
    for (const Command of commands) this.registerCommand(new Command());
    this.addBarrier();
    this.registerCommand(new GetServerInfoCommand());
    this.registerCommand(new UserSelectServerCommand());
    this.registerCommand(new WebConnectionLostHandlerCommand().setReconnectState(ReconnectState.MANUAL));
    this.registerCommand(new LoadMainCommand());
  }
}

/** Runs the login: from an empty stage to a player in a chosen zone. */
export class LoginEntry {
  private _cmd: LoginBootCommand | null = null;

  main(): void {
    installErrorLog();
    AppEnvironment.platformType = HostEnvironment.getVar('platform');
    // The first reports need a URL. The server configuration may change it later.
    updateHttpBaseUrl();
    LogHelper.logBoot('loginRunMain');
    AppUILibrary.USE_DEFAULT_FONT = true;
    AsyncLoadPanel.defaultDecoratorList = [DefaultPanelOpenEffectDecorator];
    HostEnvironment.callFunc('funcLoginBootInit');
    const { stage } = LayerManager.instance;
    stage.pointer.multiTouch = false;
    watchContextLoss(stage.canvas);
    this._cmd = new LoginBootCommand();
    this._cmd.on('ACE_SUCCEED', this.onBootSuccess, this);
    this._cmd.on('ACE_FAILED', this.onBootFailed, this);
    this._cmd.init({});
    monitorStartup(this._cmd, {
      isPaused: () => this._cmd?.content.loadingView?.isAwaitingInput === true,
    });
    this._cmd.execute();
  }

  onBootSuccess(): void {
    console.log('login boot success!');
    this.clearCommand();
  }
  onBootFailed(): void {
    const message = this._cmd?.getFailMsg();
    this.clearCommand();
    reportError(`login entry boot error!${message}`);
  }
  clearCommand(): void {
    this._cmd?.off('ACE_SUCCEED', this.onBootSuccess, this);
    this._cmd?.off('ACE_FAILED', this.onBootFailed, this);
    this._cmd = null;
  }
}
