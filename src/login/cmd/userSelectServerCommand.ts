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
import { NicknameView } from '../panels/nicknameView';
import { showTips } from '../panels/tips';
import { ZoneSelectView } from '../panels/zoneSelectView';
import type { BootContent } from './dataCommands';

const NAME_TAKEN = -10008;
/** The zone has closed after the list was fetched. */
const ZONE_CLOSED = -10003;
const RETRY_MS = 1000;
/** After so many failures in a row the player is told again, and the client asks whether it is too old. */
const TRIES_PER_REPORT = 10;
const NAME_KEY = 'setNameKey';
/** Random names that may be taken before the player is asked for one. */
const MAX_NAME_TRIES = 5;

/** The player chooses a zone and is logged in to it. */
export class UserSelectServerCommand extends AppSimpleCommand<BootContent> {
  private _zones: ZoneSelectView | null = null;
  private _names: NicknameView | null = null;
  private _retry: ReturnType<typeof setTimeout> | undefined;
  private _retries = 0;
  private _takenNames = 0;

  override execute(): void {
    this.showLoading(false);
    const screen = this.content.loadingView!;
    this._zones = new ZoneSelectView(this.getLayer(), screen, (zoneId) => this.onZone(zoneId));
    // A new player chooses nothing: the view has already sent him on.
    if (ZoneUtils.getMyZoneList().length > 0) this._zones.show(true);
    NetManager.instance.enableReconnect = false;
  }
  override getName(): string {
    return 'selectZoneAndLogin';
  }

  showLoading(flag: boolean): void {
    this.content.loadingView?.showLoading(flag);
  }
  getLayer() {
    return LayerManager.instance.get2dLayerByType('popupcustom');
  }
  disposeView(): void {
    this._zones?.dispose();
    this._names?.dispose();
  }
  override dispose(): void {
    clearTimeout(this._retry);
    this.disposeView();
    super.dispose();
  }

  private onZone(zoneId: number): void {
    this._zones!.show(false);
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
    SystemPanels.closeLoading(NAME_KEY);
    clearTimeout(this._retry);
    // Notices and documents that the player opened on the title would stand over the lobby.
    PanelManager.instance.removeAll(0);
    this._names?.show(false);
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
    if (code === NAME_TAKEN && !this._names && ++this._takenNames < MAX_NAME_TRIES) {
      UserInfo.nickName = RandomNameUtils.getRandomName();
      this.login();
      return;
    }
    SystemPanels.closeLoading(NAME_KEY);
    this._names?.showInvalid();
    Loggers.error(`登录失败!${code},${message}`);
    if (code === NAME_TAKEN) {
      showTips('昵称重复!');
      this.askName();
      return;
    }
    if (this._retries % TRIES_PER_REPORT === 0) showTips(message || '登录失败');
    if (code === ZONE_CLOSED) {
      this._names?.show(false);
      this._zones?.show(true);
      return;
    }
    this._retry = setTimeout(() => {
      this.login();
      if (++this._retries % TRIES_PER_REPORT === 0) ZoneUtils.checkClientVersion();
    }, RETRY_MS);
  }

  /** All random names were taken: the player writes one. */
  private askName(): void {
    this._names ??= new NicknameView(this.getLayer(), this.content.loadingView!, (name) => {
      UserInfo.nickName = name;
      SystemPanels.showLoading(NAME_KEY);
      this.login();
    });
    this._zones?.show(true);
    this._names.show(true);
  }
}
