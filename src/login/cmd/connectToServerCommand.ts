import { AppSimpleCommand } from '../../base/commands';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { getTimer } from '../../base/getTimer';
import { NetEvent, NetManager } from '../../framework/net/netManager';
import { OutMessage } from '../../framework/net/outMessage';
import { ZoneUtils } from '../../projectCore/net/zoneUtils';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { UserInfo } from '../../protocol/records/userInfo';

const CHECK_MS = 1000;
const RETRY_MS = 5000;

function gatewayUrl(): string {
  const protocol = HostEnvironment.getVar('websocketProtocol') || 'ws';
  const host = UserInfo.serverIp
    ? `${UserInfo.serverIp}:${UserInfo.serverPort}`
    : HostEnvironment.getVar('gatewayHost');
  return `${protocol}://${host}/${HostEnvironment.getVar('websocketPath') || 'websocket'}`;
}

/** Opens the connection and opens it again whenever it is down and that is allowed, as long as the client runs. */
export class ConnectToServerCommand extends AppSimpleCommand implements IFrameListener {
  _lastConnectTime = -1;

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
  }
  onConnected(): void {
    NetManager.instance.resetSeqNumber(null);
    NetManager.instance.send(OutMessage.fromPool().formatForCheckBinarySupportMessage());
    ZoneUtils.checkClientVersion();
  }
  onEnterFrame(): void {
    const net = NetManager.instance;
    if (!net.connected && net.enableReconnect && getTimer() - this._lastConnectTime > RETRY_MS)
      this.doConnect();
  }
}
