// Boot commands of the main part of the game. `MainBootCommandGeneral`, the last class, lists them in order.

import { AppCommandGroup, AppSimpleCommand } from '../../base/commands';
import { getTimer } from '../../base/getTimer';
import { waitForAll } from '../../base/waitForAll';
import type { SkillScript } from '../../battle/core/timeline/timelinePlayer';
import { TimelineLibrary } from '../../battle/define/timelineLibrary';
import { ConfigParser } from '../../data/configParser';
import { FeatureId } from '../../data/features';
import { DataService } from '../../data/tables';
import { areFontsLoading } from '../../engine/text/fonts';
import { UIPackage } from '../../engine/ui/uiPackage';
import { AssetManager } from '../../framework/assets/assetManager';
import { ResBackgroundLoader } from '../../framework/assets/backgroundLoader';
import { importCode } from '../../framework/assets/importCode';
import { FloatTipsManager } from '../../framework/panels/floatTips';
import { MusicConst } from '../../framework/sounds/musicConst';
import { LocalStorage } from '../../framework/utils/localStorage';
import { UrlUtils } from '../../framework/utils/urlUtils';
import type { BootContext } from '../../login/cmd/dataCommands';
import { showStartupFailure } from '../../login/startupMonitor';
import { releasePreloadedFiles } from '../../page/fetchFile';
import { LoginToLogicCommand } from '../../projectCore/boot/connectionCommands';
import { LoadFguiPkgCommand, LoadProtoCfgCommand } from '../../projectCore/boot/loadCommands';
import { BootTaskUtils } from '../../projectCore/config/bootTaskUtils';
import { BootTask, SingletonTaskUtils } from '../../projectCore/config/singletonTasks';
import { setBackHandler } from '../../projectCore/platform/browserHistory';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { UserInfo } from '../../protocol/records/userInfo';
import { bindCommonComponents } from '../comp/common/binder';
import { FloatTipsPanel } from '../comp/widgets/floatTipsPanel';
import { runAfterDeferredCode, setDeferredCode } from '../registry/deferredCode';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import { ServiceMgr, serviceOf } from '../registry/serviceMgr';
import { GuideMgr } from '../tutorial/guideMgr';
import { showPlainToast } from '../utils/toasts';
import { closeTopmost } from './backKey';
import { initGameState, registerHostFunctions } from './gameStateProviders';
import { RegisterModule } from './registerModule';

/**
 * Runs a task that the page may have started earlier. Reports success immediately, so that other commands run in
 * parallel. The next barrier waits until `hasSuccess` returns true.
 */
class TaskCommand extends AppSimpleCommand {
  private _isDone = false;
  constructor(
    private readonly _options: { task: number; name: string; logText: string; onDone: () => void },
  ) {
    super();
  }
  override execute(): void {
    const { task, logText, onDone } = this._options;
    this.log(logText);
    SingletonTaskUtils.doSingleTask(task, () => {
      onDone();
      this._isDone = true;
    });
    this.success();
  }
  /** True once the task has finished. The next commands start earlier, when `execute` reports success. */
  override hasSuccess(): boolean {
    return this._isDone;
  }
  override getName(): string {
    return this._options.name;
  }
}

function initTables(): void {
  const parser = ConfigParser.mainConfigParser!;
  ConfigParser.mainConfigParser = null; // Frees its memory after this function.
  DataService.instance.setupData(parser);
  initGameState();
}

/** Registers the scripts of skills. The other battle files are avatars, which `AssetManager` loads from the cache. */
function registerScripts(): void {
  // Empties the list, so that the other files can be garbage collected.
  const battleFiles = BootTaskUtils.battleFiles.splice(0) as [string, SkillScript][];
  const scripts = battleFiles.filter(([, file]) => file.fileType === 'timelineConfig');
  TimelineLibrary.add(Object.fromEntries(scripts));
}

let resolveLobbyOpen: () => void;
/** The remaining code loads after this promise, so that it doesn't delay the lobby. */
const lobbyOpen = new Promise<void>((resolve) => {
  resolveLobbyOpen = resolve;
});
/** Loads the code and layouts of battles and most screens. */
async function loadDeferredModules(): Promise<void> {
  const screens = new Promise<void>((done) => BootTaskUtils.loadFGuiPkg(done, 'res/ui/screens.bin'));
  try {
    const code = importCode(() => import('./deferredModules'));
    const [{ addDeferredModules }] = await Promise.all([code, screens]);
    addDeferredModules();
  } catch (error) {
    showStartupFailure('deferredModules', error);
    // Never resolves, because only a page reload can load the code.
    await new Promise(() => {});
  }
}

/** Registers all screens. */
class InitModuleCommand extends AppSimpleCommand {
  override execute(): void {
    this.log('正在初始化模块...');
    // From here on, `runAfterDeferredCode` waits until the lobby is open and the remaining code has loaded.
    setDeferredCode(lobbyOpen.then(loadDeferredModules));
    RegisterModule.me.startup();
    if (UrlUtils.getUrlParam('debug')) RegisterModule.me.registerDebug();
    this.success();
  }
  override getName(): string {
    return 'initModule';
  }
}

/** Starts the services, which request their data. */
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

/** Packages whose textures must load before the lobby opens. */
const LOBBY_PACKAGES = ['Lobby', 'Challenge'];
const BATTLE_PACKAGES = ['BattleCore', 'BattleUI'];
/** Files of the first battle, and the music of the lobby, which starts with the first tap. */
const PRELOADED_FILES = [
  'res/battle/avatar/characters0.webp',
  'res/battle/avatar/bosses0.webp',
  'res/battle/font/battlefont.png',
  'res/ani/mc/jindutoubu/jindutoubu_tex.png',
  'res/font/NotoSansSC-battle-700.woff2',
  'res/font/MaokenAssortedSans-battle-400.woff2',
  'res/sound/bglobby.mp3',
];
const MAX_TOASTS = 10;
const TOAST_PACKAGE = 'Item';

/** Browser tests skip the tutorial, unless the URL has the parameter `guide`. */
const isTutorialEnabled = (): boolean =>
  !('gameTest' in globalThis) || new URLSearchParams(location.search).has('guide');

/** New players start in a battle instead of the lobby. */
const startsInBattle = (): boolean => isTutorialEnabled() && GuideMgr.me.startsInBattle;

/** Opens the lobby when its images have loaded. New players start in a battle instead. */
class InitLobbyServiceCommand extends AppSimpleCommand {
  override execute(): void {
    this.log('正在初始化大厅...');
    const opensBattle = startsInBattle();
    const packageNames = opensBattle ? [] : LOBBY_PACKAGES;
    const packages = packageNames.map((name) => UIPackage.getByName(name)).filter((pkg) => pkg !== null);
    const onLoaded = waitForAll(packages.length, () => {
      FloatTipsManager.instance.setTipsCount(MAX_TOASTS);
      // Toasts keep the style of the title screen until this texture has loaded.
      UIPackage.getByName(TOAST_PACKAGE)?.loadAtlases(() =>
        FloatTipsManager.instance.setCustomTipsCfg(() => new FloatTipsPanel()),
      );
      bindCommonComponents();
      if (!opensBattle) GameModuleMgr.me.openModule(FeatureId.Lobby);
      if (isTutorialEnabled()) UIPackage.getByName('Guide')?.loadAtlases(() => GuideMgr.me.startup());
      this.success();
    });
    for (const pkg of packages) pkg.loadAtlases(onLoaded);
  }
  override getName(): string {
    return 'initLobby';
  }
}

const LOADING_CHECK_INTERVAL_MS = 16;
const LOAD_TIMEOUT_MS = 5000;
/** Files that don't delay the lobby: characters, effects, and textures of battles and of the tutorial. */
const NON_BLOCKING_FILES = /^res\/(battle|ani)\/|\/(Guide|Battle|Common_battle)\w*\.webp$/;

function isLobbyLoading(): boolean {
  return (
    AssetManager.instance.loadingPaths.some((path) => !NON_BLOCKING_FILES.test(path)) || areFontsLoading()
  );
}

/** Downloads files that players will need soon. Called after the code has loaded, because downloads would delay it. */
function startBackgroundDownloads(): void {
  const getFiles = (packageNames: string[]): string[] =>
    packageNames.flatMap((name) => UIPackage.getByName(name)?.atlasFiles ?? []);
  ResBackgroundLoader.addFirst(getFiles(BATTLE_PACKAGES), [
    ...PRELOADED_FILES,
    // In the order in which new players need them. `Common` has textures of most other screens.
    ...getFiles(['BattleResult', ...LOBBY_PACKAGES, 'Common']),
  ]);
  ResBackgroundLoader.enable = true;
}

/** Closes the loading screen once the fonts and images of the lobby have loaded, or after `LOAD_TIMEOUT_MS`. */
class CloseLoadingCommand extends AppSimpleCommand<BootContext> {
  private _startTime = 0;
  private _isPlayable = false;

  override execute(): void {
    this._startTime ||= getTimer();
    const hasTimedOut = getTimer() - this._startTime >= LOAD_TIMEOUT_MS;
    const opensBattle = startsInBattle();
    if (!opensBattle && !hasTimedOut && isLobbyLoading()) {
      setTimeout(() => this.execute(), LOADING_CHECK_INTERVAL_MS);
      return;
    }
    const { loadingView } = this.content;
    // From now on, commands no longer update the progress bar.
    delete this.content.loadingView;
    const closeLoadingView = (): void => {
      loadingView?.destroy();
      this._isPlayable = true;
    };
    if (opensBattle)
      GuideMgr.me.onFirstBattleShown(() => {
        // The lobby opens after the battle, or now if the server refused the battle.
        if (!serviceOf('BattleEventService').hasBattleForeground()) {
          GameModuleMgr.me.openModule(FeatureId.Lobby);
          MusicConst.playMusic('bglobby');
        }
        closeLoadingView();
      });
    else closeLoadingView();
    resolveLobbyOpen();
    runAfterDeferredCode(startBackgroundDownloads);
    this.success();
  }
  /** True once the player sees the lobby or the first battle. The startup isn't complete before. */
  override hasSuccess(): boolean {
    return this._isPlayable;
  }
  /** Half of the progress bar for new players, who also wait for their first battle. */
  override getTotalWeight(): number {
    return UserInfo.isFirstLogin ? 10 : 1;
  }
  override getName(): string {
    return 'closeLoading';
  }
}

/** Last step of the start: connects the host page, and plays the music. */
class AfterGameInitCommand extends AppSimpleCommand {
  override execute(): void {
    registerHostFunctions();
    setBackHandler(closeTopmost, () => showPlainToast('再按一次离开游戏'));
    HostEnvironment.callFunc('funcMainBootEnd');
    releasePreloadedFiles();
    MusicConst.updateBgPath('bglobby');
    // These 650 kB would delay the first battle, which has other music.
    if (!startsInBattle()) MusicConst.playMusic('bglobby');
    LocalStorage.onDenied(() => showPlainToast('浏览器不允许保存，关闭后设置会丢失'));
    this.success();
  }
  override getName(): string {
    return 'afterGameInited';
  }
}

/** Shows the progress of the start on the title screen. */
export abstract class GameBootCommandBase extends AppCommandGroup<BootContext> {
  protected override _needBootLog = true;

  override commandLog(_command: unknown, line: string): void {
    console.log(line);
  }
  override onSubCommandWeightChange(command: AppSimpleCommand, weight: number): void {
    const view = this.content.loadingView;
    if (!view || view.destroyed) return;
    const total = this.getTotalWeight();
    const completedWeight = total - this.getLeftCommandWeight() - command.getTotalWeight() + weight;
    view.showLoading(true);
    view.progress = Math.floor((completedWeight / total) * 100);
  }
}

/** All steps from the title screen to the lobby. */
export class MainBootCommandGeneral extends GameBootCommandBase {
  override initCommand(): void {
    this.registerCommand(
      new TaskCommand({
        task: BootTask.CONFIG_DATA,
        name: 'loadMainCfg',
        logText: '正在加载配置文件...',
        onDone: initTables,
      }),
    );
    this.registerCommand(new LoadFguiPkgCommand());
    this.registerCommand(
      new TaskCommand({
        task: BootTask.BATTLE_CFG,
        name: 'loadBattleCfg',
        logText: '正在加载战斗配置文件...',
        onDone: registerScripts,
      }),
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
