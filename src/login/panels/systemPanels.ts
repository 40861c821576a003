// System dialogs and the loading indicator, from the title screen on.

import { Node } from '../../engine/display/node';
import { REPEAT_FOREVER } from '../../engine/ui/transition';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIRichText } from '../../engine/ui/uiText';
import { LayerManager } from '../../framework/panels/layerManager';
import { ClickOutPanelInLayerCloseDecorator } from '../../framework/panels/panelDecorators';
import { PanelManager } from '../../framework/panels/panelManager';
import {
  type LoadingPanel,
  type MessageDialog,
  type SystemPanelProvider,
  SystemPanels,
} from '../../framework/panels/systemPanels';
import { UIUtils } from '../../framework/panels/uiUtils';
import { ConfirmBinder, ConfirmMain } from '../ui/Confirm';
import * as Login from '../ui/Login';

type Callback = (() => void) | null;

/** Centres a component on the screen. */
class CenteredNode extends Node {
  constructor(readonly ui: UIComponent) {
    super();
    this.addChild(ui.node);
  }
  override onAddToStage(): void {
    LayerManager.instance.stage.on('resize', this.updatePosition, this);
    this.updatePosition();
  }
  override onRemoveFromStage(): void {
    LayerManager.instance.stage.off('resize', this.updatePosition, this);
  }
  private updatePosition(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    this.width = this.ui.width;
    this.height = this.ui.height;
    this.x = (logicWidth - this.width) / 2;
    // On tall screens, layers start below the top of the screen.
    this.y = (logicHeight - this.height) / 2 - (this.parent?.y ?? 0);
  }
}

/** Dialog with a text, and buttons to confirm, cancel or close if its layout has them. */
export class SystemCommonPanel implements MessageDialog {
  readonly layerType = 'popup';
  /** Text of the dialog. */
  txt_pmt?: UIRichText;
  btn_confirm?: UIComponent;
  btn_cancel?: UIComponent;
  btn_close?: UIComponent;
  private readonly _view: CenteredNode;
  private readonly _decorator = new ClickOutPanelInLayerCloseDecorator();
  private _canClose: (() => boolean) | null = null;
  private _isDisposed = false;

  constructor(
    ui: UIComponent,
    private _confirm: Callback,
    private _cancel: Callback,
    private readonly _thisArg: unknown,
    private readonly _container: Node | null = null,
    private readonly _disposeOnClose = true,
  ) {
    this._view = new CenteredNode(ui);
    UIUtils.fillUIView(this, ui);
    this._decorator.bindPanel(this);
    this.btn_confirm?.onClick(() => this.closeWith(this._confirm));
    for (const button of [this.btn_close, this.btn_cancel])
      button?.onClick(() => this.closeWith(this._cancel));
  }

  show(text: string): void {
    if (this.txt_pmt) this.txt_pmt.htmlText = text;
    PanelManager.instance.addPanel(this, this._container, /* hasMask */ true);
    this._decorator.addPanelFinished();
  }
  /** Sets a function that can return false to keep the panel open. */
  setCloseFilter(filter: (() => boolean) | null): void {
    this._canClose = filter;
  }
  close(): void {
    if (this._canClose && !this._canClose()) return;
    PanelManager.instance.removePanel(this, this._disposeOnClose);
  }
  /** Returns false, because the decorator handles clicks outside the dialog. */
  _externCheckNeedClose(): boolean {
    return false;
  }
  /** Handles the back button like a click on "cancel". A panel without this button stays open. */
  onBackButton(): void {
    if (this.btn_cancel?.isEffectivelyVisible) this.closeWith(this._cancel);
  }
  getContent(): Node {
    return this._view;
  }
  // Hooks of the panel manager, which dialogs don't need.
  active(): void {}
  deactive(): void {}
  hasDisposed(): boolean {
    return this._isDisposed;
  }
  dispose(): void {
    if (this._isDisposed) return;
    this._isDisposed = true;
    this._confirm = null;
    this._cancel = null;
    this._decorator.dispose();
    this._view.ui.dispose();
    this._view.destroy();
  }

  /** Also calls back if the close filter keeps the panel open, because the callback may reconnect, which closes it. */
  private closeWith(callback: Callback): void {
    this.close();
    callback?.call(this._thisArg);
  }
}

/** Loading indicator, which can also block input. */
export class EuiSystemLoadingPanel implements LoadingPanel {
  readonly layerType = 'popupcustom';
  /** Invisible, because the screen would flicker at every load. */
  readonly backdropAlpha = 0;
  readonly isIndicator = true;
  private readonly _view: CenteredNode;
  private _isDisposed = false;

  constructor(
    private readonly _ui: UIComponent,
    private readonly _container: Node | null = null,
  ) {
    this._view = new CenteredNode(_ui);
  }
  show(blocksClicks: boolean): void {
    for (const transition of this._ui.transitions) transition.play(/* onEnd */ null, REPEAT_FOREVER);
    PanelManager.instance.addPanel(this, this._container ?? SystemPanels.layer, blocksClicks);
  }
  close(): void {
    for (const transition of this._ui.transitions) transition.stop();
    PanelManager.instance.removePanel(this);
  }
  getContent(): Node {
    return this._view;
  }
  active(): void {}
  deactive(): void {}
  hasDisposed(): boolean {
    return this._isDisposed;
  }
  dispose(): void {
    if (this._isDisposed) return;
    this._isDisposed = true;
    this._ui.dispose();
    this._view.destroy();
  }
}

/** Layout states of the dialog, by kind. "message" has no button to cancel. */
const STATES: Record<string, ConfirmMain['c1']['selectedState']> = {
  [SystemPanels.SUCCESS_PANEL]: 'message',
  [SystemPanels.FAIL_PANEL]: 'message',
  [SystemPanels.CONFIRM_PANEL]: 'confirm',
};

/** Creates the dialogs and the loading indicator for `SystemPanels`. */
export class EuiSystemPanels implements SystemPanelProvider {
  getCommonPanel(
    kind: string,
    confirm: Callback,
    cancel: Callback,
    thisArg: unknown,
    container: Node | null,
  ): MessageDialog {
    ConfirmBinder.bindAll();
    const ui = ConfirmMain.createInstance()!;
    const state = STATES[kind];
    if (state) ui.c1.selectedState = state;
    return new SystemCommonPanel(ui, confirm, cancel, thisArg, container);
  }
  getLoadingPanel(): LoadingPanel {
    Login.LoginBinder.bindAll();
    return new EuiSystemLoadingPanel(Login.LoadingPanelSkin.createInstance()!);
  }
}
