// Optional commands of the start, such as a frame rate display and server commands for developers.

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

const frameDispatcher = EnterFrameDispatcher.instance;

/** Shows the frame rate in a corner of the page. */
export class ShowStatCommand extends AppSimpleCommand implements IFrameListener {
  private _label: HTMLElement | null = null;
  private _startTime = 0;
  private _count = 0;

  override execute(): void {
    this._label = document.createElement('output');
    this._label.style.cssText = 'position:fixed;left:4px;top:4px;z-index:9;color:#fff;background:#0008';
    document.body.append(this._label);
    this._startTime = getTimer();
    frameDispatcher.on(this);
    this.success();
  }
  onEnterFrame(): void {
    this._count++;
    const elapsedMs = getTimer() - this._startTime;
    if (elapsedMs < 1000) return;
    this._label!.textContent = `${Math.round((this._count * 1000) / elapsedMs)} fps`;
    this._startTime += elapsedMs;
    this._count = 0;
  }
}

/** Shift+C opens a prompt for a server command, such as "1 1:2:500": its type, then its arguments. */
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

// All below is unused so far, meant for starts that report the time played, send keep-alive messages, wait for the chat
// login, or show their progress.
const net = NetManager.instance;
const PLAY_TIME_MESSAGE = '0_8';
const PING_MESSAGE = '0_1';
const REPORT_INTERVAL_MS = 5000;
const ACTIVITY_CHECK_MS = 100;
const TIP_WIDTH = 400;
const TIP_HEIGHT = 30;

/** Reports the time that the client was active, after each `REPORT_INTERVAL_MS` of it. */
export class ClientHeartBeatCommand extends AppSimpleCommand implements IFrameListener {
  private _totalMs = 0;
  private _lastSentMs = 0;

  override execute(): void {
    this._totalMs = 0;
    this._lastSentMs = 0;
    frameDispatcher.addTimeListener(this, ACTIVITY_CHECK_MS);
    this.success();
  }
  onEnterFrame(elapsed: number): void {
    if (!net.hasLogin) return;
    // Longer intervals mean that the page was in the background, which isn't play time.
    this._totalMs += Math.min(ACTIVITY_CHECK_MS, elapsed);
    if (this._totalMs < this._lastSentMs + REPORT_INTERVAL_MS) return;
    this._lastSentMs = this._totalMs;
    const message = OutMessage.fromPool().formatForLogicMessage(PLAY_TIME_MESSAGE);
    message.writeDouble(this._totalMs);
    net.send(message);
  }
}

export class KeepAliveService extends ServiceBase implements IFrameListener {
  private _lastSentAt = -1;

  override childInit(): void {
    frameDispatcher.addTimeListener(this, 1000);
    this._lastSentAt = getTimer();
    this.notifyInited();
  }
  onEnterFrame(): void {
    const now = getTimer();
    if (this._lastSentAt < 0) this._lastSentAt = now;
    else if (now - this._lastSentAt >= REPORT_INTERVAL_MS) {
      this._lastSentAt = now;
      this.keepAlive(net);
    }
  }
  keepAlive(manager: NetManager): void {
    if (!manager.hasLogin) return;
    manager.send(OutMessage.fromPool().formatForLogicMessage(PING_MESSAGE));
    manager.send(OutMessage.fromPool().formatForChatMessage(PING_MESSAGE));
  }
}

export class InitConnectLostHandlerCommand extends AppSimpleCommand {
  static readonly KICK_OUT_HANDLE = '0_4';

  constructor(
    private readonly _onKick: (() => void) | null = null,
    private readonly _onDisconnected: (() => void) | null = null,
    private readonly _thisArg: unknown = null,
    private readonly _kickText = 'user login on other place!',
    private readonly _lostText = 'connection lost!',
  ) {
    super();
  }
  override execute(): void {
    net.on(InitConnectLostHandlerCommand.KICK_OUT_HANDLE, () =>
      this.handleDisconnect(this._onKick, this._kickText),
    );
    net.on(NetEvent.DISCONNECTED, () => this.handleDisconnect(this._onDisconnected, this._lostText));
    this.success();
  }
  private handleDisconnect(callback: (() => void) | null, text: string): void {
    if (callback) callback.call(this._thisArg);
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

/** Shows a line of text in the centre of the stage while the client starts. */
export class GameBootTips {
  static readonly instance = new GameBootTips();
  private _label: TextNode | null = null;

  init(): void {
    if (this._label) return;
    this._label = new TextNode({ fontSize: 24, color: '#ffffff', align: 'center', autoSize: 'none' });
    this._label.setSize(TIP_WIDTH, TIP_HEIGHT);
    this.centerLabel();
    LayerManager.instance.stage.on('resize', this.centerLabel, this);
  }
  logTips(text: string): void {
    if (!this._label) return;
    LayerManager.instance.stage.addChild(this._label);
    this._label.text = text;
  }
  clear(): void {
    LayerManager.instance.stage.off('resize', this.centerLabel, this);
    this._label?.destroy();
    this._label = null;
  }
  private centerLabel(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    if (!this._label) return;
    this._label.x = (logicWidth - TIP_WIDTH) / 2;
    this._label.y = (logicHeight - TIP_HEIGHT) / 2;
  }
}

export class InitBootTipsCommand extends AppSimpleCommand {
  override execute(): void {
    GameBootTips.instance.init();
    this.success();
  }
}
