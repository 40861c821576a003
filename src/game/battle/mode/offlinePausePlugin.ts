import { NetEvent, NetManager } from '../../../framework/net/netManager';
import { BattleViewPlugin } from '../viewPlugin';

const CONNECTION_LOST = 'lost connection';

/** Pauses the battle while the client is offline, because the reconnect dialog covers it. */
export class BattleOfflinePausePlugin extends BattleViewPlugin {
  protected override setListeners(isOn: boolean, method: 'on' | 'off'): void {
    NetManager.instance[method](NetEvent.DISCONNECTED, this.onDisconnected, this);
    NetManager.instance[method](NetEvent.LOGIN, this.onLogin, this);
    // The connection may have been lost while the battle was loading.
    if (isOn && !NetManager.instance.hasLogin) this.onDisconnected();
  }
  private onDisconnected(): void {
    this._clockModel.pause(CONNECTION_LOST);
  }
  private onLogin(): void {
    this._clockModel.resume(CONNECTION_LOST);
  }
}
