import { AppSimpleCommand } from '../../base/commands';
import { NetEvent, NetManager } from '../../framework/net/netManager';
import { LayerManager } from '../../framework/panels/layerManager';
import { PanelManager } from '../../framework/panels/panelManager';
import { SystemPanels } from '../../framework/panels/systemPanels';
import { RandomNameUtils } from '../../projectCore/config/randomNames';
import { Loggers } from '../../projectCore/logs/loggers';
import { ZoneUtils } from '../../projectCore/net/zoneUtils';
import { PlatformEventUtills } from '../../projectCore/platform/platformEvents';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { UserInfo } from '../../protocol/records/userInfo';
import { showReloadDialog } from '../environment/pageDialog';
import { NicknameView } from '../panels/nicknameView';
import { showTips } from '../panels/tips';
import { ZoneSelectView } from '../panels/zoneSelectView';
import type { BootContext } from './dataCommands';

const NAME_REJECTED = -10008;
/** The zone was closed after its list had been loaded. */
const ZONE_CLOSED = -10003;
const TOO_MANY_NEW_PLAYERS = -10009;
const RETRY_MS = 1000;
/** Number of failed logins until the player gets another message, and the client checks its version. */
const RETRIES_PER_REPORT = 10;
/** Key of the loading indicator after the player has entered a name. */
const NAME_LOADING_KEY = 'setNameKey';
/** Number of random names to try before the player must enter one. */
const MAX_NAME_TRIES = 5;

/** Lets the player choose a zone, and logs in to it. */
export class UserSelectServerCommand extends AppSimpleCommand<BootContext> {
  private _zoneView: ZoneSelectView | null = null;
  private _nicknameView: NicknameView | null = null;
  private _retryTimer: ReturnType<typeof setTimeout> | undefined;
  private _retryCount = 0;
  private _takenNameCount = 0;

  override execute(): void {
    this.showLoading(false);
    const screen = this.content.loadingView!;
    this._zoneView = new ZoneSelectView(this.getLayer(), screen, (zoneId) => this.onZoneSelected(zoneId));
    // New players don't choose a zone: the view has already started the login.
    if (ZoneUtils.getMyZoneList().length > 0) this._zoneView.setVisible(true);
    // A connection that is lost during the choice is only reopened by `login`.
    NetManager.instance.enableReconnect = false;
  }
  override getName(): string {
    return 'selectZoneAndLogin';
  }

  showLoading(isVisible: boolean): void {
    this.content.loadingView?.showLoading(isVisible);
  }
  getLayer() {
    return LayerManager.instance.get2dLayerByType('popupcustom');
  }
  disposeView(): void {
    this._zoneView?.dispose();
    this._nicknameView?.dispose();
  }
  override dispose(): void {
    clearTimeout(this._retryTimer);
    this.disposeView();
    super.dispose();
  }

  private onZoneSelected(zoneId: number): void {
    this._zoneView!.setVisible(false);
    UserInfo.subZoneId = zoneId;
    UserInfo.nickName = ZoneUtils.getMyZoneInfo(zoneId) ? null : RandomNameUtils.getRandomName();
    this.login();
  }

  private login(): void {
    const net = NetManager.instance;
    net.enableReconnect = true;
    if (net.connected) this.loginNow();
    else net.once(NetEvent.CONNECTED, this.loginNow, this);
  }
  private loginNow(): void {
    ZoneUtils.loginToServer(
      () => this.onSuccess(),
      (code, message) => this.onFailure(code, message),
    );
  }

  private onSuccess(): void {
    SystemPanels.closeLoading(NAME_LOADING_KEY);
    clearTimeout(this._retryTimer);
    // Close notices and documents of the title screen, because they would cover the lobby.
    PanelManager.instance.removeAll();
    this._nicknameView?.setVisible(false);
    this.showLoading(true);
    HostEnvironment.callFunc('funcFinishSelectZone');
    if (UserInfo.isFirstLogin) {
      HostEnvironment.callFunc('funcRoleFirstCreate');
      PlatformEventUtills.postDouyinEventActive();
      PlatformEventUtills.postDouyinEventActiveRegister();
    }
    this.success();
  }

  private onFailure(code: number, message: string): void {
    const isGeneratedName = this._nicknameView === null;
    if (code === NAME_REJECTED && isGeneratedName) {
      this._takenNameCount++;
      if (this._takenNameCount < MAX_NAME_TRIES) {
        UserInfo.nickName = RandomNameUtils.getRandomName();
        this.login();
        return;
      }
    }
    SystemPanels.closeLoading(NAME_LOADING_KEY);
    // Shows nothing so far, because the toasts below name the cause.
    this._nicknameView?.showInvalid();
    Loggers.error(`登录失败!${code},${message}`);
    if (code === NAME_REJECTED) {
      showTips('昵称重复!');
      this.showNameInput();
      return;
    }
    // Retries would fail for the rest of the hour.
    if (code === TOO_MANY_NEW_PLAYERS) {
      showReloadDialog('稍后再来', message);
      return;
    }
    if (this._retryCount % RETRIES_PER_REPORT === 0) showTips(message || '登录失败');
    if (code === ZONE_CLOSED) {
      this._nicknameView?.setVisible(false);
      this._zoneView?.setVisible(true);
      return;
    }
    this._retryTimer = setTimeout(() => {
      this.login();
      this._retryCount++;
      if (this._retryCount % RETRIES_PER_REPORT === 0) ZoneUtils.checkClientVersion();
    }, RETRY_MS);
  }

  /** Lets the player enter a name, because all random names were taken. */
  private showNameInput(): void {
    this._nicknameView ??= new NicknameView(this.getLayer(), this.content.loadingView!, (name) => {
      UserInfo.nickName = name;
      SystemPanels.showLoading(NAME_LOADING_KEY);
      this.login();
    });
    this._zoneView?.setVisible(true);
    this._nicknameView.setVisible(true);
  }
}
