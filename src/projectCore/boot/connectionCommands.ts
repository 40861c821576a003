// Keeps the client logged in: login, server time, keep-alive pings, and reconnects.

import { AppCommandGroup, AppSimpleCommand } from '../../base/commands';
import { DateUtil } from '../../base/dateUtil';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { getTimer } from '../../base/getTimer';
import { SystemType } from '../../base/socketFrames';
import { NetEvent, NetManager, SERVER_TIME_REQUEST } from '../../framework/net/netManager';
import { OutMessage } from '../../framework/net/outMessage';
import { LayerManager } from '../../framework/panels/layerManager';
import { PanelManager } from '../../framework/panels/panelManager';
import { type MessageDialog, SystemPanels } from '../../framework/panels/systemPanels';
import { ZoneUtils } from '../net/zoneUtils';

const net = NetManager.instance;
const frameDispatcher = EnterFrameDispatcher.instance;

export class WaitConnectedCommand extends AppSimpleCommand {
  override execute(): void {
    if (net.connected) this.success();
    else net.once(NetEvent.CONNECTED, this.success, this);
  }
}

export class HttpLoginCommand extends AppSimpleCommand {
  override execute(): void {
    if (net.hasLogin) return this.success();
    ZoneUtils.loginToServer(
      () => this.success(),
      (code, message) => this.fail(`login fail!${code},${message}`),
    );
  }
}

/** Requests the server's time. `hasSuccess` returns true after the response or a failure, so that barriers don't wait. */
export class InitServerDateCommand extends AppSimpleCommand {
  private _finished = false;

  constructor(private readonly _text = 'initializing system time...') {
    super();
  }
  override execute(): void {
    this.log(this._text);
    if (!net.hasLogin) {
      this.end('net not connected!');
      return;
    }
    const onDisconnected = (): void => this.end('get system time failed, connection closed!');
    net.once(NetEvent.DISCONNECTED, onDisconnected);
    net.send(OutMessage.fromPool().formatForLogicMessage(SERVER_TIME_REQUEST), (reply) => {
      net.off(NetEvent.DISCONNECTED, onDisconnected);
      if (this.hasDisposed()) return;
      // After a server error, the reply has a code of 4 bytes instead of the time.
      if (reply.length < 8) return this.end('get system time failed, server error!');
      DateUtil.init(reply.readDouble());
      this._finished = true;
    });
    this.success();
  }
  override hasSuccess(): boolean {
    return this._finished;
  }
  private end(error: string): void {
    this._finished = true;
    this.fail(error);
  }
}

export class LoginToLogicGroupCommand extends AppCommandGroup {
  override initCommand(): void {
    this.registerCommand(new WaitConnectedCommand());
    this.registerCommand(new HttpLoginCommand());
    this.registerCommand(new InitServerDateCommand());
  }
}

/** Steps of a login after the first one. */
export class ReLoginGroupCommand extends LoginToLogicGroupCommand {}

const CHECK_INTERVAL_MS = 1000;
/** Pause after a renewed login, so that a server that keeps ending logins isn't flooded. */
const LOGIN_COOLDOWN_MS = 5000;

/**
 * Logs in, and logs in again whenever the login is lost. Checks its state once a second:
 *
 * | state                                            | next check                                         |
 * | logged in, and the services have recovered       | nothing                                            |
 * | no login running                                 | starts one, which reuses a login that still exists |
 * | login running: `_reconnectCommand`               | nothing                                            |
 * | login running, but the server requires a new one | restarts it: `_needClearCommand`                   |
 * | logged in again less than 5 s ago                | nothing, even if the login is lost in the meantime |
 *
 * After every login, the services recover: see `NetManager.notifyReconnect`.
 */
export class LoginToLogicCommand extends AppSimpleCommand implements IFrameListener {
  /** True until a login has started. */
  private _isFirstLogin = true;
  /** True after the first complete login, for which the startup waits. */
  private _hasSuccessBefore = false;
  /** True if the server required a new login. */
  private _needClearCommand = false;
  /** Remaining pause after a renewed login, in ms. */
  private _waitTime = -1;
  private _reconnectCommand: AppCommandGroup | null = null;

  override execute(): void {
    frameDispatcher.addTimeListener(this, CHECK_INTERVAL_MS);
    net.on(NetEvent.SYSTEM, (event) => {
      if (event.data.sysCmdType === SystemType.LOGIN_REQUIRED) this._needClearCommand = true;
    });
    this.onEnterFrame(0);
    this.success();
  }
  override hasSuccess(): boolean {
    return this._hasSuccessBefore;
  }

  onEnterFrame(elapsed: number): void {
    if (this._waitTime > 0) {
      this._waitTime -= elapsed;
      return;
    }
    const isReady = this._hasSuccessBefore && net.hasLogin && !net.needsRecovery;
    if (isReady) return;
    if (this._needClearCommand) this.disposeCommand();
    if (!this._reconnectCommand) this.startLogin();
  }

  private startLogin(): void {
    const group = this._isFirstLogin ? new LoginToLogicGroupCommand() : new ReLoginGroupCommand();
    this._isFirstLogin = false;
    this._reconnectCommand = group;
    group.on('ACE_SUCCEED', this.onSucceed, this);
    group.on('ACE_FAILED', this.disposeCommand, this);
    group.execute();
  }
  private disposeCommand(): void {
    this._needClearCommand = false;
    this._reconnectCommand?.dispose();
    this._reconnectCommand = null;
  }

  private onSucceed(): void {
    this.disposeCommand();
    // The login was lost again in the meantime. The next check starts another one.
    if (!net.hasLogin) return;
    // Needed after the first success, too, because an earlier attempt may have logged in and lost the connection.
    net.notifyReconnect(() => {
      if (this._hasSuccessBefore) {
        this._waitTime = LOGIN_COOLDOWN_MS;
        return;
      }
      this._hasSuccessBefore = true;
      this.success();
    });
  }
}

/** Push that the server sends before it closes the connection. */
const LOGGED_IN_ELSEWHERE = '0_4';
const ELSEWHERE_TEXT = '账号已在别处登录，点击确认重新连接';

export const ReconnectState = { AUTO: 0, MANUAL: 1 } as const;

/** Reports a lost connection to the player. In manual mode, reconnects after a confirmation. */
export class WebConnectionLostHandlerCommand extends AppSimpleCommand {
  private _isManual = false;
  private _isLoggedInElsewhere = false;
  private _panel: MessageDialog | null = null;

  constructor(
    private readonly _autoText = '网络连接断开,正在重新连接...',
    private readonly _manualText = '网络连接已断开,点击确认立即重新连接',
  ) {
    super();
  }
  setReconnectState(state: number): this {
    this._isManual = state === ReconnectState.MANUAL;
    return this;
  }

  override execute(): void {
    net.on(LOGGED_IN_ELSEWHERE, () => {
      this._isLoggedInElsewhere = true;
    });
    net.on(NetEvent.DISCONNECTED, this.onDisconnected, this);
    net.on(NetEvent.RECONNECTED, this.onReconnected, this);
    this.success();
  }

  private onDisconnected(): void {
    if (this._panel) return;
    // The message of the automatic mode promises a new connection.
    if (!this._isManual && !net.enableReconnect) return;
    if (this._isManual) net.enableReconnect = false;
    SystemPanels._clearLoadings();
    PanelManager.instance.removeAll();
    const onConfirm = (): void => {
      if (!this._isManual) return;
      net.enableReconnect = true;
      // The panel stays open until the player is logged in again.
      if (!net.hasLogin) this._panel?.show(this._autoText);
    };
    // In front of dialogs, loading indicators and the tutorial, which may open while it is visible.
    const layer = LayerManager.instance.get2dLayerByType('newbie');
    this._panel = SystemPanels.getCommonPanel(
      SystemPanels.SUCCESS_PANEL,
      onConfirm,
      /* cancel */ null,
      /* thisArg */ null,
      layer,
    );
    this._panel?.setCloseFilter(() => net.hasLogin);
    const manualText = this._isLoggedInElsewhere ? ELSEWHERE_TEXT : this._manualText;
    this._panel?.show(this._isManual ? manualText : this._autoText);
    this._isLoggedInElsewhere = false;
  }
  private onReconnected(): void {
    const panel = this._panel;
    this._panel = null;
    panel?.close();
  }
}

const PING_INTERVAL_MS = 3000;
/** The server's clock may be corrected during a game. */
const TIME_SYNC_INTERVAL_MS = 300_000;
/** Larger changes of the clock offset mean that the device was asleep, or that its clock was changed. */
const SLEEP_THRESHOLD_MS = 2000;
/** Difference between clock and timer. It grows while the device sleeps, because the timer stops then. */
// biome-ignore lint/plugin: it is about the device's date.
const getClockOffset = (): number => Date.now() - getTimer();

export class KeepAliveCommand extends AppSimpleCommand implements IFrameListener {
  private _clockOffset = getClockOffset();
  private _lastSyncAt = getTimer();

  override execute(): void {
    frameDispatcher.addTimeListener(this, PING_INTERVAL_MS);
    this.success();
  }
  onEnterFrame(): void {
    if (net.hasLogin) net.send(OutMessage.fromPool().formatForServerKeepAliveMessage());
    else if (net.connected) net.send(OutMessage.fromPool().formatForSocketKeepAliveMessage());
    const offset = getClockOffset();
    const hasClockJumped = Math.abs(offset - this._clockOffset) >= SLEEP_THRESHOLD_MS;
    const isSyncDue = getTimer() - this._lastSyncAt >= TIME_SYNC_INTERVAL_MS;
    if (!hasClockJumped && !isSyncDue) return;
    this._clockOffset = offset;
    this._lastSyncAt = getTimer();
    // A new login requests the time itself.
    if (net.hasLogin) new InitServerDateCommand().execute();
  }
}
