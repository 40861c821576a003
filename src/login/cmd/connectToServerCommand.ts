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
import { httpSite } from './setupCommands';

const CHECK_MS = 1000;
/** Between the beginnings of two tries. */
const RETRY_MS = 5000;
/**
 * On a slow line a socket takes its time to open, on others the answer may be lost: a try that hangs has this long, and
 * each further one twice as long as the one before, up to `MAX_TIMEOUT_MS`.
 */
const FIRST_TIMEOUT_MS = 10_000;
const MAX_TIMEOUT_MS = 40_000;

function gatewayUrl(): string {
  const protocol = HostEnvironment.getVar('websocketProtocol') || 'ws';
  const host = UserInfo.serverIp
    ? `${UserInfo.serverIp}:${UserInfo.serverPort}`
    : HostEnvironment.getVar('gatewayHost');
  return `${protocol}://${host}/${HostEnvironment.getVar('websocketPath') || 'websocket'}`;
}

/** Whether the server answers a web request. False after some seconds in which nothing at all has come. */
const isServerReachable = (): Promise<boolean> =>
  fetchWithStallTimeout(`${httpSite()}client/log/behavior.do`, { method: 'POST', body: '{}' }).then(
    () => true,
    () => false,
  );

/** Opens the connection and opens it again whenever it is down and that is allowed, as long as the client runs. */
export class ConnectToServerCommand extends AppSimpleCommand implements IFrameListener {
  _lastConnectTime = -1;
  private _timeoutMs = FIRST_TIMEOUT_MS;

  override execute(): void {
    const net = NetManager.instance;
    this.success();
    net.enableReconnect = true;
    net.on(NetEvent.CONNECTED, this.onConnected, this);
    EnterFrameDispatcher.instance.addTimeListener(this, CHECK_MS);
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
    NetManager.instance.connectToServer(gatewayUrl());
    void this.watchTry(this._lastConnectTime);
  }
  onConnected(): void {
    this._timeoutMs = FIRST_TIMEOUT_MS;
    NetManager.instance.resetSeqNumber(null);
    NetManager.instance.send(OutMessage.fromPool().formatForCheckBinarySupportMessage());
    ZoneUtils.checkClientVersion();
  }
  onEnterFrame(): void {
    const net = NetManager.instance;
    const hangs = net.isConnecting;
    const pause = hangs ? this._timeoutMs : RETRY_MS;
    if (net.connected || !net.enableReconnect || getTimer() - this._lastConnectTime <= pause) return;
    if (hangs) this._timeoutMs = Math.min(2 * pause, MAX_TIMEOUT_MS);
    this.doConnect();
  }

  /**
   * A try from when the server was away may hang for long after it is back, and browsers open one socket after another.
   * So the server is asked in another way, too: when it answers after a silence, the try begins anew.
   */
  private async watchTry(begun: number): Promise<void> {
    const hangs = (): boolean => NetManager.instance.isConnecting && begun === this._lastConnectTime;
    let wasAway = false;
    for (;;) {
      await new Promise((next) => setTimeout(next, wasAway ? CHECK_MS : RETRY_MS));
      if (!hangs()) return;
      const isAway = !(await isServerReachable());
      if (wasAway && !isAway && hangs()) {
        this._timeoutMs = FIRST_TIMEOUT_MS;
        this.doConnect();
      }
      wasAway = isAway;
    }
  }
}
