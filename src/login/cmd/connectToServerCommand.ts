import { AppSimpleCommand } from '../../base/commands';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { getTimer } from '../../base/getTimer';
import { NetEvent, NetManager } from '../../framework/net/netManager';
import { OutMessage } from '../../framework/net/outMessage';
import { fetchWithStallTimeout } from '../../page/fetchFile';
import { ZoneUtils } from '../../projectCore/net/zoneUtils';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { UserInfo } from '../../protocol/records/userInfo';
import { getHttpBaseUrl } from './setupCommands';

const CHECK_INTERVAL_MS = 1000;
/** Delay between the starts of two attempts. */
const RETRY_MS = 5000;
/**
 * Timeout of the first attempt to open the socket. It doubles with each further one, up to `MAX_TIMEOUT_MS`, for slow
 * connections.
 */
const FIRST_TIMEOUT_MS = 10_000;
const MAX_TIMEOUT_MS = 40_000;

function getGatewayUrl(): string {
  const protocol = HostEnvironment.getVar('websocketProtocol') || 'ws';
  const host = UserInfo.serverIp
    ? `${UserInfo.serverIp}:${UserInfo.serverPort}`
    : HostEnvironment.getVar('gatewayHost');
  return `${protocol}://${host}/${HostEnvironment.getVar('websocketPath') || 'websocket'}`;
}

/** Returns whether the server responds to HTTP requests. Uses the log endpoint, because it needs no login. */
const checkServerReachable = (): Promise<boolean> =>
  fetchWithStallTimeout(`${getHttpBaseUrl()}client/log/behavior.do`, { method: 'POST', body: '{}' }).then(
    () => true,
    () => false,
  );

/**
 * Opens the connection, and reopens it whenever it is lost and `enableReconnect` allows it. An attempt that hangs is
 * restarted after a timeout (`onEnterFrame`), or earlier if the server responds again (`watchAttempt`).
 */
export class ConnectToServerCommand extends AppSimpleCommand implements IFrameListener {
  _lastConnectTime = -1;
  private _timeoutMs = FIRST_TIMEOUT_MS;

  override execute(): void {
    const net = NetManager.instance;
    // Lets the startup continue. Its next barrier waits for the connection, see `hasSuccess`.
    this.success();
    net.enableReconnect = true;
    net.on(NetEvent.CONNECTED, this.onConnected, this);
    EnterFrameDispatcher.instance.addTimeListener(this, CHECK_INTERVAL_MS);
    if (net.connected) ZoneUtils.checkClientVersion();
    else this.doConnect();
  }
  override hasSuccess(): boolean {
    return NetManager.instance.connected;
  }
  override getName(): string {
    return 'loginWsConnected';
  }

  doConnect(): void {
    this._lastConnectTime = getTimer();
    NetManager.instance.connectToServer(getGatewayUrl());
    void this.watchAttempt(this._lastConnectTime);
  }
  onConnected(): void {
    this._timeoutMs = FIRST_TIMEOUT_MS;
    NetManager.instance.resetSeqNumber(null);
    NetManager.instance.send(OutMessage.fromPool().formatForCheckBinarySupportMessage());
    ZoneUtils.checkClientVersion();
  }
  onEnterFrame(): void {
    const net = NetManager.instance;
    if (net.connected || !net.enableReconnect) return;
    const isPending = net.isConnecting;
    const delayMs = isPending ? this._timeoutMs : RETRY_MS;
    if (getTimer() - this._lastConnectTime <= delayMs) return;
    if (isPending) this._timeoutMs = Math.min(2 * delayMs, MAX_TIMEOUT_MS);
    this.doConnect();
  }

  /**
   * As soon as the server responds to HTTP requests again, restarts an attempt that hangs. Otherwise it could block
   * further ones for long, because browsers open sockets sequentially. `startedAt` identifies the attempt.
   */
  private async watchAttempt(startedAt: number): Promise<void> {
    const isPending = (): boolean => NetManager.instance.isConnecting && startedAt === this._lastConnectTime;
    let wasUnreachable = false;
    for (;;) {
      // Checks an unreachable server more often, to notice soon when it responds again.
      const pauseMs = wasUnreachable ? CHECK_INTERVAL_MS : RETRY_MS;
      await new Promise((resolve) => setTimeout(resolve, pauseMs));
      if (!isPending()) return;
      const isUnreachable = !(await checkServerReachable());
      const hasReturned = wasUnreachable && !isUnreachable;
      if (hasReturned && isPending()) {
        this._timeoutMs = FIRST_TIMEOUT_MS;
        this.doConnect();
      }
      wasUnreachable = isUnreachable;
    }
  }
}
