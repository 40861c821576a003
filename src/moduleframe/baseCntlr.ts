// The logic of one screen: builds its UI, shows and hides it, and tells its module when the view must come or go.

import { AppEventDispatcher } from '../base/events';
import type { FeatureId } from '../base/ids';
import type { UIComponent } from '../engine/ui/uiComponent';
import { type UIComponentClass, UIFactory } from '../engine/ui/uiFactory';
import { DecoratorEvent } from '../framework/panels/panelDecorators';
import type { ListenerMethod } from '../projectCore/ui/gComponentCntlr';
import { BaseView } from './baseView';

export const CntlrEvent = {
  ADD_VIEW: 'CntlrEvent_add_view_to_layer',
  REMOVE_VIEW: 'CntlrEvent_remove_view_from_layer',
  CLOSE_ME: 'CntlrEvent_close_view_for_me',
} as const;

/** Channel between a controller and its module. */
export class MTDispatcher extends AppEventDispatcher {
  dispatch(type: string, data?: unknown): void {
    this.fire(type, data);
  }
}

/** A generated screen class. */
export interface ScreenClass<U extends UIComponent = UIComponent> {
  pkgName: string;
  resName: string;
  createInstance(): U | null;
}

export class BaseCntlr<U extends UIComponent = any, D = any> {
  readonly event = new MTDispatcher();
  protected _view!: BaseView;
  protected _ui: U | null = null;
  protected _data!: D;
  protected _tweenEffect = false;
  private _moduleID = 0 as FeatureId;
  private _started = false;
  private _shown = false;
  private _disposed = false;
  private _onBuilt: (() => void) | null = null;

  constructor(
    private readonly _uiClass: ScreenClass<U> | null = null,
    viewClass: (new () => BaseView) | null = null,
    private readonly _hideDelUI = true,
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

  // What kind of panel this is. Asked once, while the object is constructed: constants of the class.
  protected getLayerType(): string {
    return 'popup';
  }
  protected hasMask(): boolean {
    return true;
  }
  protected fullScreenPanel(): boolean {
    return false;
  }
  protected externNeedClose(): boolean {
    return true;
  }
  protected needLayout(): boolean {
    return false;
  }

  protected onStartup(): void {}
  /** Classes of components that only this screen needs. */
  protected onBindGCompents(): void {}
  protected onBuildComplete(): void {}
  /** Applies the method to every listener of the screen. */
  protected setListeners(_flag: boolean, _method: ListenerMethod): void {}
  protected onShow(): void {}
  protected onHide(): void {}

  setModuleID(id: FeatureId): void {
    this._moduleID = id;
  }
  get moduleID(): FeatureId {
    return this._moduleID;
  }
  get isDisposed(): boolean {
    return this._disposed;
  }
  get isShow(): boolean {
    return this._shown;
  }
  get isHideDelUI(): boolean {
    return this._hideDelUI;
  }
  get view(): BaseView {
    return this._view;
  }
  /** "Package.Component", or empty for a controller without a screen. */
  get uiName(): string {
    return this._uiClass ? `${this._uiClass.pkgName}.${this._uiClass.resName}` : '';
  }
  setCallback(caller: unknown, callback: () => void): void {
    this._onBuilt = () => callback.call(caller);
  }

  startup(): void {
    if (this._started) return;
    this._started = true;
    this.onStartup();
  }

  /** True when there is a view to put on a layer. */
  buildUI(): void {
    if (!this._uiClass) {
      this._onBuilt?.();
      return;
    }
    this.delUI();
    this.onBindGCompents();
    const ui = this._uiClass.createInstance();
    if (!ui) return;
    this._ui = ui;
    this._view.addUI(ui);
    this.onBuildComplete();
    this._onBuilt?.();
    this.afterBuilt();
    this.addToLayer();
  }
  protected afterBuilt(): void {}

  show(data: D): void {
    this._data = data;
    this._shown = true;
    this.switchListeners(true);
    this.onShow();
  }

  hide(): void {
    if (this._shown) this.switchListeners(false);
    this._shown = false;
    this._tweenEffect = false;
    this.onHide();
    this.removeFromLayer();
    if (this._hideDelUI) this.delUI();
  }

  addToLayer(): void {
    this.event.dispatch(CntlrEvent.ADD_VIEW, this._view);
  }
  removeFromLayer(): void {
    this.event.dispatch(CntlrEvent.REMOVE_VIEW, this._view);
  }
  bindGCompent(url: string, cls: UIComponentClass): void {
    UIFactory.setExtension(url, cls);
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
    this._onBuilt = null;
    this._disposed = true;
  }

  private switchListeners(flag: boolean): void {
    const method = flag ? 'on' : 'off';
    this._view.container[method](DecoratorEvent.OPEN_START, this.onEffectStart, this);
    this._view.container[method](DecoratorEvent.OPEN_COMPLETE, this.onEffectComplete, this);
    this.setListeners(flag, method);
  }
  private onEffectStart(): void {
    this._tweenEffect = true;
  }
  private onEffectComplete(): void {
    this._tweenEffect = false;
  }
}
