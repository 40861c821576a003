import { AppEventDispatcher } from '../../base/events';
import type { FeatureId } from '../../base/ids';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { type UIComponentClass, UIFactory } from '../../engine/ui/uiFactory';
import { OpenAnimationEvent } from '../../framework/panels/panelDecorators';
import { PanelManager } from '../../framework/panels/panelManager';
import type { ListenerMethod } from '../ui/gComponentCntlr';
import { BaseView } from './baseView';

export const CntlrEvent = {
  ADD_VIEW: 'CntlrEvent_add_view_to_layer',
  REMOVE_VIEW: 'CntlrEvent_remove_view_from_layer',
  CLOSE_ME: 'CntlrEvent_close_view_for_me',
} as const;

/** Channel between a controller and its module. */
export class MTDispatcher extends AppEventDispatcher {
  declare readonly eventTypes: {
    [CntlrEvent.ADD_VIEW]: BaseView;
    [CntlrEvent.REMOVE_VIEW]: BaseView;
    [CntlrEvent.CLOSE_ME]: null;
  };
  dispatch(type: string, data?: unknown): void {
    this.dispatchEventWith(type, data);
  }
}

/** Screen class that the content build generates. */
export interface ScreenClass<U extends UIComponent = UIComponent> {
  pkgName: string;
  resName: string;
  createInstance(): U | null;
}

/** 'loading' until the screen's images have loaded, then 'open'. `onHide` is only called for an open screen. */
type ScreenState = 'closed' | 'loading' | 'open';

/**
 * Controller of one screen: builds its UI, shows and hides it, and notifies its module when the view must be added or
 * removed.
 */
export class BaseCntlr<U extends UIComponent = UIComponent, D = unknown> {
  readonly event = new MTDispatcher();
  protected _view!: BaseView;
  protected _ui: U | null = null;
  /** Data that the screen was opened with. Subclasses set its type by the second type parameter. */
  protected _data!: D;
  /** True while the opening animation is running. */
  protected _tweenEffect = false;
  private _moduleID = 0 as FeatureId;
  private _hasStarted = false;
  private _screenState: ScreenState = 'closed';
  /** Number of the last `buildUI` call, because a screen can be closed and reopened while it is loading. */
  private _buildId = 0;
  private _isDisposed = false;
  private _onOpened: (() => void) | null = null;

  /** `_disposesUiOnHide`: whether the UI is disposed when the screen closes. */
  constructor(
    private readonly _uiClass: ScreenClass<U> | null = null,
    viewClass: (new () => BaseView) | null = null,
    private readonly _disposesUiOnHide = true,
  ) {
    this.init(viewClass);
  }

  protected createDefaultView(): BaseView {
    return new BaseView();
  }
  protected init(viewClass: (new () => BaseView) | null): void {
    this._view = viewClass ? new viewClass() : this.createDefaultView();
    this._view.init(
      this.getLayerType(),
      this.hasMask(),
      this.fullScreenPanel(),
      this.externNeedClose(),
      this.needLayout(),
    );
  }

  // Properties of the panel. They must be constant, because only the constructor reads them.
  protected getLayerType(): string {
    return 'popup';
  }
  protected hasMask(): boolean {
    return true;
  }
  protected fullScreenPanel(): boolean {
    return false;
  }
  /** Whether a click outside the screen closes it. */
  protected externNeedClose(): boolean {
    return true;
  }
  /** Whether the image "img_bg" is scaled to cover the stage. */
  protected needLayout(): boolean {
    return false;
  }

  /** Whether the screen hides everything behind it once it has opened. */
  protected isOpaque(): boolean {
    return this.fullScreenPanel() && !this.hasMask();
  }

  // Hooks for screens, in the order in which they are called.

  /** Called once, when the game starts. */
  protected onStartup(): void {}
  /** Registers component classes that only this screen uses. */
  protected onBindGCompents(): void {}
  /** Called each time the screen opens, when its components exist. Sets the handlers of buttons and lists. */
  protected onBuildComplete(): void {}
  /** Adds or removes all listeners of the screen. */
  protected setListeners(_isOn: boolean, _method: ListenerMethod): void {}
  /** Called when `_data` is set, to display it. */
  protected onShow(): void {}
  protected onHide(): void {}

  setModuleID(id: FeatureId): void {
    this._moduleID = id;
  }
  get moduleID(): FeatureId {
    return this._moduleID;
  }
  get isDisposed(): boolean {
    return this._isDisposed;
  }
  get isShow(): boolean {
    return this._screenState === 'open';
  }
  get isLoading(): boolean {
    return this._screenState === 'loading';
  }
  get view(): BaseView {
    return this._view;
  }
  /** "Package.Component", or empty for a controller without a screen. */
  get uiName(): string {
    return this._uiClass ? `${this._uiClass.pkgName}.${this._uiClass.resName}` : '';
  }
  setCallback(thisArg: unknown, callback: () => void): void {
    this._onOpened = () => callback.call(thisArg);
  }

  startup(): void {
    if (this._hasStarted) return;
    this._hasStarted = true;
    this.onStartup();
  }

  buildUI(): void {
    this._screenState = 'loading';
    const buildId = ++this._buildId;
    this._view.openOrder = PanelManager.instance.nextOpenOrder();
    this.load(() => {
      if (this.isLoading && buildId === this._buildId) this.build();
    });
  }
  /** Loads what the screen needs before it is built. */
  protected load(done: () => void): void {
    done();
  }
  private build(): void {
    if (!this._uiClass) {
      this.complete();
      return;
    }
    this.delUI();
    this.onBindGCompents();
    const ui = this._uiClass.createInstance();
    if (!ui) return;
    this._ui = ui;
    this._view.addUI(ui);
    this.onBuildComplete();
    this.complete();
    // The screen may have closed itself because there is nothing to show.
    if (this._ui !== ui) return;
    this.onBuilt();
    this.addToLayer();
  }
  private complete(): void {
    this._screenState = 'open';
    this._onOpened?.();
  }
  protected onBuilt(): void {}

  show(data: D): void {
    this._data = data;
    this.switchListeners(true);
    this.onShow();
  }

  hide(): void {
    const wasOpen = this.isShow;
    this._screenState = 'closed';
    this._tweenEffect = false;
    if (wasOpen) {
      this.switchListeners(false);
      this.onHide();
    }
    this.removeFromLayer();
    if (this._disposesUiOnHide) this.delUI();
  }

  addToLayer(): void {
    this.event.dispatch(CntlrEvent.ADD_VIEW, this._view);
  }
  removeFromLayer(): void {
    this.event.dispatch(CntlrEvent.REMOVE_VIEW, this._view);
  }

  delUI(): void {
    const ui = this._ui;
    if (!ui) return;
    this._ui = null;
    this._view.removeUI(ui);
    ui.dispose();
  }

  dispose(): void {
    this.delUI();
    this._onOpened = null;
    this._isDisposed = true;
  }

  private switchListeners(isOn: boolean): void {
    const method = isOn ? 'on' : 'off';
    this._view.container[method](OpenAnimationEvent.OPEN_START, this.onEffectStart, this);
    this._view.container[method](OpenAnimationEvent.OPEN_COMPLETE, this.onEffectComplete, this);
    this.setListeners(isOn, method);
  }
  private onEffectStart(): void {
    this._tweenEffect = true;
  }
  private onEffectComplete(): void {
    this._tweenEffect = false;
    if (this.isOpaque()) PanelManager.instance.coverOthers(this._view);
  }

  // All below is unused so far, meant for controllers that register component classes themselves.
  get isHideDelUI(): boolean {
    return this._disposesUiOnHide;
  }
  bindGCompent(url: string, cls: UIComponentClass): void {
    UIFactory.registerClass(url, cls);
  }
}
