// Login commands that load data from the host and the server.

import { BadWordChecker } from '../../base/badWords';
import { AppSimpleCommand } from '../../base/commands';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { SystemType } from '../../base/socketFrames';
import { StringUtils } from '../../base/stringUtils';
import { waitForAll } from '../../base/waitForAll';
import { loadTexture } from '../../engine/display/textures';
import { UIPackage } from '../../engine/ui/uiPackage';
import { NetEvent, NetManager } from '../../framework/net/netManager';
import { OutMessage } from '../../framework/net/outMessage';
import { LayerManager } from '../../framework/panels/layerManager';
import { BootTaskUtils, readVersionFile } from '../../projectCore/config/bootTaskUtils';
import { loadCompressedData } from '../../projectCore/config/compressedData';
import { loadText } from '../../projectCore/config/loadAssetData';
import { RandomNameUtils } from '../../projectCore/config/randomNames';
import { BootTask, SingletonTaskUtils } from '../../projectCore/config/singletonTasks';
import { loadPackageBundle } from '../../projectCore/config/uiPackages';
import { ZoneUtils } from '../../projectCore/net/zoneUtils';
import { PlatformUtils } from '../../projectCore/platform/platformUtils';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { ResVersionManager } from '../../projectCore/starter/resVersionManager';
import { loadFonts } from '../../projectCore/ui/gameFonts';
import { UserInfo } from '../../protocol/records/userInfo';
import { LoadingSpriteView, TITLE_IMAGE } from '../panels/loadingSpriteView';

/** Data that the startup commands share. */
export interface BootContext {
  loadingView?: LoadingSpriteView;
}

SingletonTaskUtils.registerTask(BootTask.SERVER_CFG, (done) => BootTaskUtils.getServerCfgData(done));
SingletonTaskUtils.registerTask(BootTask.LOGIN_VERSION, loadLoginVersion);
SingletonTaskUtils.registerTask(BootTask.CONFIG_DATA, (done) => BootTaskUtils.parseConfigData(done));
SingletonTaskUtils.registerTask(BootTask.BATTLE_CFG, (done) => BootTaskUtils.loadBattleCfgData(done));

/** Loads the versions of the files that the login needs. */
function loadLoginVersion(done: () => void): void {
  const file = HostEnvironment.getVar('loginVersion')?.verFile;
  if (!file) {
    done();
    return;
  }
  const versions = ResVersionManager.instance;
  const parse = (text: string): void => versions.addVersionConfig(readVersionFile(text));
  // Hashed file names are only known from the version file. Plain names work without it.
  loadText(file, parse, done, { isRequired: versions.useHashedUrl });
}

/** Loads the server configuration. With fast boot, the file versions are loaded in parallel. */
export class GetServerCfgCommand extends AppSimpleCommand {
  override execute(): void {
    SingletonTaskUtils.doSingleTask(BootTask.SERVER_CFG, () => this.success());
    if (PlatformUtils.useFastBoot()) SingletonTaskUtils.doSingleTask(BootTask.LOGIN_VERSION);
  }
  override getName(): string {
    return 'loginGetSrvCfg';
  }
}

/** Waits for the file versions. */
export class InitLoginVersionCommand extends AppSimpleCommand {
  override execute(): void {
    SingletonTaskUtils.doSingleTask(BootTask.LOGIN_VERSION, () => this.success());
  }
  override getName(): string {
    return 'loginParseLoginVerCfg';
  }
}

/** Loads the main code and then the tables, while the player is still on the title screen. */
function prefetchGame(): void {
  SingletonTaskUtils.doSingleTask(BootTask.MAIN_SCRIPT, () =>
    SingletonTaskUtils.doTask([BootTask.CONFIG_DATA, BootTask.BATTLE_CFG]),
  );
}

/** Loads the components and images of the title screen, and sends the images to the GPU. */
function loadTitleScreen(done: () => void): void {
  loadPackageBundle('res/login/uipkg.bin', () => {
    const images = [TITLE_IMAGE, ...(UIPackage.getByName('Login')?.atlasFiles ?? [])];
    const onImageLoaded = waitForAll(images.length, done);
    for (const image of images) {
      loadTexture(image, (texture) => {
        if (texture) LayerManager.instance.stage.upload(texture);
        onImageLoaded();
      });
    }
  });
}

/** Shows the title screen when its fonts and images have loaded. */
export class LoginLoadingViewCommand extends AppSimpleCommand<BootContext> {
  override execute(): void {
    const onPartLoaded = waitForAll(2, () => {
      this.content.loadingView = new LoadingSpriteView((view) => this.onLoaded(view));
    });
    loadFonts(onPartLoaded);
    loadTitleScreen(onPartLoaded);
  }
  private onLoaded(view: LoadingSpriteView): void {
    view.isLoaded = true;
    view.showLoading(true);
    view.progress = 0;
    LayerManager.instance.get2dLayerByType('popupcustom').addChildAt(view, 0);
    // Wait for the first frame of the title screen, because reading cached files would delay it.
    if (PlatformUtils.useFastBoot()) requestAnimationFrame(() => setTimeout(prefetchGame));
    this.success();
  }
}

/** For further UI packages of the login. There are none. */
export class CollectLoginUICommand extends AppSimpleCommand {}

/** Loads random names for new players. The startup continues, but its next barrier waits for them. */
export class InitRandNamesCommand extends AppSimpleCommand {
  private _isLoaded = false;
  override execute(): void {
    RandomNameUtils.initRandomName('res/login/randnames.bin', () => {
      this._isLoaded = true;
    });
    this.success();
  }
  override hasSuccess(): boolean {
    return this._isLoaded;
  }
}

/** Loads the list of forbidden words in the background. */
export class InitBadWordsCommand extends AppSimpleCommand {
  override execute(): void {
    loadCompressedData('res/login/badwords.bin', (bytes: Uint8Array) => {
      BadWordChecker.init(StringUtils.readUTFFromBin(bytes, bytes.length));
    });
    this.success();
  }
}

/** Requests the player's account from the host page. */
export class InitUserInfoCommand extends AppSimpleCommand {
  override execute(): void {
    let isDone = false;
    const finish = (): void => {
      if (isDone) return;
      isDone = true;
      this.success();
    };
    HostEnvironment.callFunc('funcInitUserInfo', finish);
    // If the account is already known, continue without waiting for the host.
    if (UserInfo.platformId) finish();
  }
  override getName(): string {
    return 'loginGetUserInfo';
  }
}

export class LoginSuperLoginCommand extends AppSimpleCommand {
  override execute(): void {
    HostEnvironment.callFunc('funcSuperLogin');
    this.success();
  }
}

/** Logs in to the chat, with a retry every second. Logs in again if this login is lost. */
export class LoginToChatCommand extends AppSimpleCommand implements IFrameListener {
  constructor() {
    super();
    NetManager.instance.on(NetEvent.SYSTEM, (event) => {
      const type = event.data.sysCmdType;
      if (type === SystemType.CHAT_LOGIN_REQUIRED) NetManager.instance.markChatNotLogin();
      else if (type === SystemType.CHAT_LOGGED_IN) NetManager.instance.markChatLogin();
    });
  }
  override execute(): void {
    EnterFrameDispatcher.instance.addTimeListener(this, 1000);
    this.onEnterFrame();
    this.success();
  }
  onEnterFrame(): void {
    const net = NetManager.instance;
    if (net.hasLogin && !net.hasChatLogin) net.send(OutMessage.fromPool().formatForChatLoginMessage());
  }
}

/** Waits for the platform's login, if the host page has one. */
export class WaitPlatformLoginCommand extends AppSimpleCommand {
  override execute(): void {
    const waitForLogin = HostEnvironment.getVar('funcWaitPlatformLogin');
    if (typeof waitForLogin === 'function') waitForLogin.call(this, () => this.success());
    else this.success();
  }
  override getName(): string {
    return 'loginPlatformLogin';
  }
}

export class GetServerInfoCommand extends AppSimpleCommand {
  override execute(): void {
    ZoneUtils.updateZoneInfo(HostEnvironment.callFunc('funcGetLoginInfo') ?? {}, () => this.success());
  }
  override getName(): string {
    return 'loginGetServerInfo';
  }
}
