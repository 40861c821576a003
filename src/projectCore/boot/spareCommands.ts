// Steps of the start for developers: the frames of a second on the screen, and commands to the server by a key.

import { AppSimpleCommand } from '../../base/commands';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { getTimer } from '../../base/getTimer';
import { TextNode } from '../../engine/display/textNode';
import { NetEvent, NetManager } from '../../framework/net/netManager';
import { OutMessage } from '../../framework/net/outMessage';
import { LayerManager } from '../../framework/panels/layerManager';
import { SystemPanels } from '../../framework/panels/systemPanels';
import { ServiceBase } from '../../framework/services/serviceBase';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { ProtoSendHelper } from '../net/sendHelpers';

const frames = EnterFrameDispatcher.instance;

/** Frames a second, in a corner of the page. */
export class ShowStatCommand extends AppSimpleCommand implements IFrameListener {
  private _label: HTMLElement | null = null;
  private _since = 0;
  private _count = 0;

  override execute(): void {
    this._label = document.createElement('output');
    this._label.style.cssText = 'position:fixed;left:4px;top:4px;z-index:9;color:#fff;background:#0008';
    document.body.append(this._label);
    this._since = getTimer();
    frames.on(this);
    this.success();
  }
  onEnterFrame(): void {
    this._count++;
    const ms = getTimer() - this._since;
    if (ms < 1000) return;
    this._label!.textContent = `${Math.round((this._count * 1000) / ms)} fps`;
    this._since += ms;
    this._count = 0;
  }
}

/** Shift+C asks for a command to the server, such as "1 1:2:500": its kind, then its values. */
export class CheckServerCMDCommand extends AppSimpleCommand {
  override execute(): void {
    window.addEventListener('keydown', ({ shiftKey, code }) => {
      if (!shiftKey || code !== 'KeyC') return;
      const [kind, ...values] = (window.prompt('server command') ?? '').split(' ');
      if (!kind) return;
      ProtoSendHelper.instance.CheatOp(Number(kind), values, ({ result }) =>
        console.log(`server command ${kind}: ${result}`),
      );
    });
    this.success();
  }
}

// Unused so far: for starts that count the time played, keep the connection awake, wait for the
// chat, or tell what they are doing.
const net = NetManager.instance;

/** Counts the time that the client is really running and reports it every 5 s of it. */
export class ClientHeartBeatCommand extends AppSimpleCommand implements IFrameListener {
  private _total = 0;
  private _lastSent = 0;

  override execute(): void {
    this._total = 0;
    this._lastSent = 0;
    frames.addTimeListener(this, 100);
    this.success();
  }
  onEnterFrame(elapsed: number): void {
    if (!net.hasLogin) return;
    this._total += Math.min(100, elapsed);
    if (this._total < this._lastSent + 5000) return;
    this._lastSent = this._total;
    const message = OutMessage.fromPool().formatForLogicMessage('0_8');
    message.writeDouble(this._total);
    net.send(message);
  }
}

export class KeepAliveService extends ServiceBase implements IFrameListener {
  private _last = -1;

  override childInit(): void {
    frames.addTimeListener(this, 1000);
    this._last = getTimer();
    this.notifyInited();
  }
  onEnterFrame(): void {
    const now = getTimer();
    if (this._last < 0) this._last = now;
    else if (now - this._last >= 5000) {
      this._last = now;
      this.keepAlive(net);
    }
  }
  keepAlive(manager: NetManager): void {
    if (!manager.hasLogin) return;
    manager.send(OutMessage.fromPool().formatForLogicMessage('0_1'));
    manager.send(OutMessage.fromPool().formatForChatMessage('0_1'));
  }
}

export class InitConnectLostHandlerCommand extends AppSimpleCommand {
  static readonly KICK_OUT_HANDLE = '0_4';

  constructor(
    private readonly _onKick: (() => void) | null = null,
    private readonly _onLost: (() => void) | null = null,
    private readonly _receiver: unknown = null,
    private readonly _kickText = 'user login on other place!',
    private readonly _lostText = 'connection lost!',
  ) {
    super();
  }
  override execute(): void {
    net.on(InitConnectLostHandlerCommand.KICK_OUT_HANDLE, () => this.tell(this._onKick, this._kickText));
    net.on(NetEvent.DISCONNECTED, () => this.tell(this._onLost, this._lostText));
    this.success();
  }
  private tell(callback: (() => void) | null, text: string): void {
    if (callback) callback.call(this._receiver);
    else SystemPanels.showSuccessPanel(text, () => UrlUtils.refresh());
  }
}

export class WaitChatLoginCommand extends AppSimpleCommand {
  override execute(): void {
    if (net.hasChatLogin) this.success();
    else net.on(NetEvent.CHAT_LOGIN, this.onLogin, this);
  }
  override dispose(): void {
    net.off(NetEvent.CHAT_LOGIN, this.onLogin, this);
    super.dispose();
  }
  private onLogin(): void {
    net.off(NetEvent.CHAT_LOGIN, this.onLogin, this);
    this.success();
  }
}

/** One line of text in the middle of the stage while the client starts. */
export class GameBootTips {
  static readonly instance = new GameBootTips();
  private _line: TextNode | null = null;

  init(): void {
    if (this._line) return;
    this._line = new TextNode({ fontSize: 24, color: '#ffffff', align: 'center', autoSize: 'none' });
    this._line.setSize(400, 30);
    this.center();
    LayerManager.instance.stage.on('resize', this.center, this);
  }
  logTips(text: string): void {
    if (!this._line) return;
    LayerManager.instance.stage.addChild(this._line);
    this._line.text = text;
  }
  clear(): void {
    LayerManager.instance.stage.off('resize', this.center, this);
    this._line?.destroy();
    this._line = null;
  }
  private center(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    if (!this._line) return;
    this._line.x = (logicWidth - 400) / 2;
    this._line.y = (logicHeight - 30) / 2;
  }
}

export class InitBootTipsCommand extends AppSimpleCommand {
  override execute(): void {
    GameBootTips.instance.init();
    this.success();
  }
}
