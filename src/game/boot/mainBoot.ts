// The steps by which the main part starts.

import { AppCommandGroup, AppSimpleCommand } from '../../base/commands';
import { getTimer } from '../../base/getTimer';
import type { TimelineConfig } from '../../battle/core/timeline/timelinePlayer';
import { TimelineLibrary } from '../../battle/define/timelineLibrary';
import { ConfigParser } from '../../data/configParser';
import { ModuleId } from '../../data/features';
import { DataService } from '../../data/tables';
import { areFontsLoading } from '../../engine/text/fonts';
import { UIPackage } from '../../engine/ui/uiPackage';
import { AssetManager } from '../../framework/assets/assetManager';
import { ResBackgroundLoader } from '../../framework/assets/backgroundLoader';
import { importCode } from '../../framework/assets/importCode';
import { NetManager } from '../../framework/net/netManager';
import { FloatTipsManager } from '../../framework/panels/floatTips';
import { MusicConst } from '../../framework/sounds/musicConst';
import { LocalStorage } from '../../framework/utils/localStorage';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { showBootFailure } from '../../login/bootWatch';
import type { BootContent } from '../../login/cmd/dataCommands';
import { LoginToLogicCommand } from '../../projectCore/boot/connectionCommands';
import { LoadFguiPkgCommand, LoadProtoCfgCommand } from '../../projectCore/boot/loadCommands';
import { BootTaskUtils } from '../../projectCore/config/bootTaskUtils';
import { BootTask, SingletonTaskUtils } from '../../projectCore/config/singletonTasks';
import { setBackHandler } from '../../projectCore/platform/browserHistory';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { UserInfo } from '../../protocol/records/userInfo';
import { bindCommon } from '../comp/common/binder';
import { FloatTipsPanel } from '../comp/widgets/floatTipsPanel';
import { afterCodeLoaded, setDeferredCode } from '../framework/deferredCode';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import { ServiceMgr, serviceOf } from '../framework/serviceMgr';
import { GuideMgr } from '../guide/guideMgr';
import { showPlainTip } from '../utils/tips';
import { closeTopmost } from './backKey';
import { connectGameState, connectHost } from './gameStateLinks';
import { RegisterModule } from './registerModule';

/** Asks for one of the shared tasks and counts as finished when it is done. */
class TaskCommand extends AppSimpleCommand {
  private _loaded = false;
  constructor(
    private readonly _task: number,
    private readonly _tip: string,
    private readonly _name: string,
    private readonly _done: () => void = () => {},
  ) {
    super();
  }
  override execute(): void {
    this.log(this._tip);
    SingletonTaskUtils.doSingleTask(this._task, () => {
      this._done();
      this._loaded = true;
    });
    this.success();
  }
  override hasSuccess(): boolean {
    return this._loaded;
  }
  override getName(): string {
    return this._name;
  }
}

function initTables(): void {
  const parser = ConfigParser.mainConfigParser!;
  ConfigParser.mainConfigParser = null;
  DataService.instance.setupData(parser);
  connectGameState();
}

/** Takes only the scripts out of the battle files: figures are served from memory by their paths. */
function registerScripts(): void {
  const scripts = BootTaskUtils.battleFiles.splice(0) as [string, TimelineConfig][];
  TimelineLibrary.add(Object.fromEntries(scripts.filter(([, file]) => file.fileType === 'timelineConfig')));
}

let resolveLobbyOpen: () => void;

class InitModuleCommand extends AppSimpleCommand {
  override execute(): void {
    this.log('正在初始化模块...');
    // From now on `afterCodeLoaded` waits until the lobby is open and the rest of the code is there.
    setDeferredCode(new Promise<void>((open) => (resolveLobbyOpen = open)).then(loadDeferredParts));
    RegisterModule.me.startup();
    if (UrlUtils.getUrlParam('debug')) RegisterModule.me.registerDebug();
    this.success();
  }
  override getName(): string {
    return 'initModule';
  }
}

class InitServiceCommand extends AppSimpleCommand {
  override execute(): void {
    this.log('正在初始化服务...');
    ServiceMgr.me.startup(this, () => {
      RegisterModule.me.complete();
      this.success();
    });
  }
  override getName(): string {
    return 'initService';
  }
}

/** Packages whose pictures the lobby can't do without. */
const LOBBY_PACKAGES = ['Lobby', 'Challenge'];
const BATTLE_PACKAGES = ['BattleCore', 'BattleUI'];
/** What the first battle shows, and the music of the lobby, which begins with the first press. */
const BATTLE_FILES = [
  'res/battle/avatar/figures0.webp',
  'res/battle/avatar/bosses0.webp',
  'res/battle/font/battlefont.png',
  'res/ani/mc/jindutoubu/jindutoubu_tex.png',
  'res/font/NotoSansSC-battle-700.woff2',
  'res/font/MaokenAssortedSans-battle-400.woff2',
  'res/sound/bglobby.mp3',
];
const MAX_TIPS = 10;
const TIPS_PACKAGE = 'Item';

/** Automatic play-throughs do without the guide unless the page's address asks for it. */
const isGuided = (): boolean =>
  !('gameTest' in globalThis) || new URLSearchParams(location.search).has('guide');

/** New players see a battle first, and the lobby behind it. */
const beginsInBattle = (): boolean => isGuided() && GuideMgr.me.beginsInBattle;

class InitLobbyServiceCommand extends AppSimpleCommand {
  override execute(): void {
    this.log('正在初始化大厅...');
    const isLed = beginsInBattle();
    const packages = (isLed ? [] : LOBBY_PACKAGES).flatMap((name) => UIPackage.getByName(name) ?? []);
    let left = packages.length;
    const open = (): void => {
      FloatTipsManager.instance.setTipsCount(MAX_TIPS);
      // Until the picture behind them has come, short tips look as on the title screen.
      UIPackage.getByName(TIPS_PACKAGE)?.loadAtlases(() =>
        FloatTipsManager.instance.setCustomTipsCfg(() => new FloatTipsPanel()),
      );
      bindCommon();
      if (!isLed) GameModuleMgr.me.openModule(ModuleId.Lobby);
      if (isGuided()) UIPackage.getByName('Guide')?.loadAtlases(() => GuideMgr.me.startup());
      this.success();
    };
    if (left === 0) open();
    for (const pkg of packages) {
      pkg.loadAtlases(() => {
        if (--left === 0) open();
      });
    }
  }
  override getName(): string {
    return 'initLobby';
  }
}

const CODE_RETRY_MS = 3000;
const CODE_TRIES = 10;

/**
 * Loads the code again when a file was lost on the way, which browsers tell by a TypeError. A fault in the code itself
 * doesn't go away: it throws the very same error once more.
 */
async function loadCode(tries = CODE_TRIES, last?: unknown): Promise<typeof import('./deferredParts')> {
  try {
    return await importCode(() => import('./deferredParts'));
  } catch (error) {
    // While the connection is lost, a failure says nothing about the file and isn't counted.
    const left = NetManager.instance.connected ? tries - 1 : tries;
    if (!(error instanceof TypeError) || error === last || left === 0) throw error;
    await new Promise((next) => setTimeout(next, CODE_RETRY_MS));
    return loadCode(left, error);
  }
}

async function loadDeferredParts(): Promise<void> {
  const screens = new Promise<void>((done) => BootTaskUtils.loadFGuiPkg(done, 'res/ui/screens.bin'));
  try {
    const [{ addDeferredParts }] = await Promise.all([loadCode(), screens]);
    addDeferredParts();
  } catch (error) {
    showBootFailure('deferredParts', error);
    // Never ends: only another page can bring the code.
    await new Promise(() => {});
  }
}

const CHECK_MS = 16;
const LOAD_TIMEOUT_MS = 5000;
/** Files that the lobby opens without: figures, effects, and the pictures of battles and of the guide. */
const NON_BLOCKING_FILES = /^res\/(battle|ani)\/|\/(Guide|Battle|Common_battle)\w*\.webp$/;

/** Takes the loading screen away once the lobby has its words, its buttons and its castle, or after `LOAD_TIMEOUT_MS`. */
class CloseLoadingCommand extends AppSimpleCommand<BootContent> {
  private _since = 0;
  private _isPlayable = false;

  override execute(): void {
    this._since ||= getTimer();
    const { loadingView } = this.content;
    const isLed = beginsInBattle();
    const { loadingPaths } = AssetManager.instance;
    const isArriving = loadingPaths.some((path) => !NON_BLOCKING_FILES.test(path)) || areFontsLoading();
    if (isArriving && !isLed && getTimer() - this._since < LOAD_TIMEOUT_MS) {
      setTimeout(() => this.execute(), CHECK_MS);
      return;
    }
    delete this.content.loadingView;
    const close = (): void => {
      // The end of the battle opens the lobby, unless the server has refused to begin it.
      if (isLed && !serviceOf('BattleEventService').hasBattleForeground())
        GameModuleMgr.me.openModule(ModuleId.Lobby);
      loadingView?.destroy();
      this._isPlayable = true;
    };
    if (isLed) GuideMgr.me.whenBegun(close);
    else close();
    resolveLobbyOpen();
    afterCodeLoaded(() => {
      const filesOf = (name: string): string[] => UIPackage.getByName(name)?.atlasFiles ?? [];
      // `Common` comes last: most other screens show something of it.
      const next = [...LOBBY_PACKAGES, 'Common'].flatMap(filesOf);
      ResBackgroundLoader.addFirst(BATTLE_PACKAGES.flatMap(filesOf), [...BATTLE_FILES, ...next]);
      // Until now its files would have taken the way from the code.
      ResBackgroundLoader.enable = true;
    });
    this.success();
  }
  override hasSuccess(): boolean {
    return this._isPlayable;
  }
  /** Half of all that a new player waits for: his first battle comes before the lobby. */
  override getTotalWeight(): number {
    return UserInfo.isFirstLogin ? 10 : 1;
  }
  override getName(): string {
    return 'closeLoading';
  }
}

class AfterGameInitCommand extends AppSimpleCommand {
  override execute(): void {
    connectHost();
    setBackHandler(closeTopmost, () => showPlainTip('再按一次离开游戏'));
    HostEnvironment.callFunc('funcMainBootEnd');
    MusicConst.updateBgPath('bglobby');
    MusicConst.playMusic('bglobby');
    LocalStorage.onDenied(() => showPlainTip('浏览器不允许保存，关闭后设置会丢失'));
    this.success();
  }
  override getName(): string {
    return 'afterGameInited';
  }
}

export abstract class GameBootCommandBase extends AppCommandGroup<BootContent> {
  protected override _needBootLog = true;

  override commandLog(_command: unknown, line: string): void {
    console.log(line);
  }
  override onSubCommandWeightChange(command: AppSimpleCommand, weight: number): void {
    const view = this.content.loadingView;
    if (!view || view.destroyed) return;
    const total = this.getTotalWeight();
    const done = total - this.getLeftCommandWeight() - command.getTotalWeight() + weight;
    view.showLoading(true);
    view.progress = Math.floor((done / total) * 100);
  }
}

export class MainBootCommandGeneral extends GameBootCommandBase {
  override initCommand(): void {
    this.registerCommand(
      new TaskCommand(BootTask.CONFIG_DATA, '正在加载配置文件...', 'loadMainCfg', initTables),
    );
    this.registerCommand(new LoadFguiPkgCommand());
    this.registerCommand(
      new TaskCommand(BootTask.BATTLE_CFG, '正在加载战斗配置文件...', 'loadBattleCfg', registerScripts),
    );
    this.registerCommand(new LoadProtoCfgCommand());
    this.registerCommand(new LoginToLogicCommand());
    this.addBarrier();
    this.registerCommand(new InitModuleCommand());
    this.registerCommand(new InitServiceCommand());
    this.registerCommand(new InitLobbyServiceCommand());
    this.addBarrier();
    this.registerCommand(new CloseLoadingCommand());
    this.registerCommand(new AfterGameInitCommand());
  }
}
