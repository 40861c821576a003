import type { FeatureId } from '../../base/ids';
import { Node } from '../../engine/display/node';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { LayerManager } from '../../framework/panels/layerManager';
import type { IPanel } from '../../framework/panels/panelManager';
import { PanelManager } from '../../framework/panels/panelManager';

/** Node that contains a screen. */
export class Container extends Node {}

/** View of one screen: contains its UI and adapts it to the size of the stage. */
export class BaseView implements IPanel {
  readonly container = new Container();
  ui: UIComponent | null = null;
  layerType = 'popup';
  isAnnouncement = false;
  openOrder?: number;
  onBackButton?: () => void;
  private _hasMask = false;
  private _isFullScreen = false;
  private _closesOnOutsideClick = true;
  /** Whether the image "img_bg" is scaled to cover the stage. */
  private _scalesBackground = false;
  private _onExternClose: (() => void) | null = null;

  init(
    layerType: string,
    hasMask: boolean,
    isFullScreen: boolean,
    closesOnOutsideClick: boolean,
    scalesBackground: boolean,
  ): void {
    this.layerType = layerType;
    this._hasMask = hasMask;
    this._isFullScreen = isFullScreen;
    this._closesOnOutsideClick = closesOnOutsideClick;
    this._scalesBackground = scalesBackground;
  }

  get hasMask(): boolean {
    return this._hasMask;
  }
  setMask(hasMask: boolean): void {
    this._hasMask = hasMask;
  }
  /** Called by the panel manager after a click outside the view. Returns true to close it. */
  _externCheckNeedClose(_event: unknown): boolean {
    return this._closesOnOutsideClick;
  }
  getContent(): Container {
    return this.container;
  }
  // Hooks of the panel manager. Views don't need them, because their screens add and remove the listeners.
  active(): void {}
  deactive(): void {}
  /** Sets the callback that closes the module when its view is disposed. */
  set externClose(handler: (() => void) | null) {
    this._onExternClose = handler;
  }
  dispose(): void {
    this._onExternClose?.();
  }

  addUI(ui: UIComponent): void {
    this.ui = ui;
    this.container.addChild(ui.displayObject);
  }
  removeUI(ui: UIComponent): void {
    ui.displayObject.removeFromParent();
    if (this.ui === ui) this.ui = null;
  }

  onResize(): void {
    const { ui } = this;
    if (!ui) return;
    const {
      logicWidth: width,
      logicHeight: fullHeight,
      originWidth,
      originHeight,
      topInset,
    } = LayerManager.instance;
    const height = fullHeight - topInset;
    this.container.width = width;
    this.container.height = height;
    // Screens of at least the design size fill the stage. Smaller panels are centred.
    if (ui.designWidth >= originWidth && ui.designHeight >= originHeight) ui.setSize(width, height);
    else ui.setXY(Math.round((width - ui.width) / 2), Math.round((height - ui.height) / 2));
    if (this._scalesBackground) this.scaleBackground(ui, width, fullHeight);
  }
  /** Scales the background so that it covers the stage, and centres it. */
  private scaleBackground(ui: UIComponent, width: number, height: number): void {
    const background = ui.getChild('img_bg');
    if (!background || background.isDisposed) return;
    const scale = Math.max(width / background.width, height / background.height);
    background.setScale(scale, scale);
    // `>> 1` halves the difference and rounds it down.
    background.setXY(
      Math.trunc(width - background.width * scale) >> 1,
      Math.trunc(height - background.height * scale) >> 1,
    );
  }

  /** Returns true if the screen covers all others. */
  fullScreenPanel(): boolean {
    return this._isFullScreen;
  }
}

/** Resizes all open screens when the stage changes its size. */
export class ViewMgr {
  private static _me: ViewMgr | null = null;
  private _views: { moduleID: FeatureId; view: BaseView }[] = [];

  static get me(): ViewMgr {
    ViewMgr._me ??= new ViewMgr();
    return ViewMgr._me;
  }
  constructor() {
    LayerManager.instance.stage.on('resize', this.onResize, this);
  }

  getViewIndex(moduleID: FeatureId): number {
    return this._views.findIndex((entry) => entry.moduleID === moduleID);
  }
  hasView(moduleID: FeatureId): boolean {
    return this.getViewIndex(moduleID) >= 0;
  }
  addView(moduleID: FeatureId, view: BaseView): void {
    if (!this.registerView(moduleID, view)) return;
    PanelManager.instance.addPanel(
      view,
      LayerManager.instance.get2dLayerByType(view.layerType),
      view.hasMask,
    );
  }
  /** Adds a view that is part of another module's panel. */
  addSubView(moduleID: FeatureId, view: BaseView): void {
    this.registerView(moduleID, view);
  }
  removeView(moduleID: FeatureId): void {
    const view = this.removeSubView(moduleID);
    if (!view) return;
    PanelManager.instance.removePanel(view);
    view.container.removeFromParent();
  }
  removeSubView(moduleID: FeatureId): BaseView | null {
    const index = this.getViewIndex(moduleID);
    return index < 0 ? null : this._views.splice(index, 1)[0].view;
  }
  onResize(): void {
    for (const { view } of [...this._views]) view.onResize();
  }

  private registerView(moduleID: FeatureId, view: BaseView): boolean {
    if (this.hasView(moduleID)) return false;
    this._views.push({ moduleID, view });
    view.onResize();
    return true;
  }
}
