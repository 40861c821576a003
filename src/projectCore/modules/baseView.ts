// Holds the UI object of one screen and fits it to the stage.

import type { FeatureId } from '../../base/ids';
import { Node } from '../../engine/display/node';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { LayerManager } from '../../framework/panels/layerManager';
import type { IPanel } from '../../framework/panels/panelManager';
import { PanelManager } from '../../framework/panels/panelManager';

/** A plain sprite that holds a screen. */
export class Container extends Node {}

export class BaseView implements IPanel {
  readonly container = new Container();
  ui: UIComponent | null = null;
  layerType = 'popup';
  isAnnouncement = false;
  openOrder?: number;
  back?: () => void;
  private _mask = false;
  private _fullScreen = false;
  private _closeOutside = true;
  private _layout = false;
  private _onExternClose: (() => void) | null = null;

  init(layerType: string, mask: boolean, fullScreen: boolean, closeOutside: boolean, layout: boolean): void {
    this.layerType = layerType;
    this._mask = mask;
    this._fullScreen = fullScreen;
    this._closeOutside = closeOutside;
    this._layout = layout;
  }

  get hasMask(): boolean {
    return this._mask;
  }
  setMask(flag: boolean): void {
    this._mask = flag;
  }
  _externCheckNeedClose(_event: unknown): boolean {
    return this._closeOutside;
  }
  getContent(): Container {
    return this.container;
  }
  active(): void {}
  deactive(): void {}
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
      logicHeight: full,
      originWidth,
      originHeight,
      topSpace,
    } = LayerManager.instance;
    const height = full - topSpace;
    this.container.width = width;
    this.container.height = height;
    // A screen drawn as large as the stage fills it; a smaller panel stands in its middle.
    if (ui.sourceWidth >= originWidth && ui.sourceHeight >= originHeight) ui.setSize(width, height);
    else ui.setXY(Math.round((width - ui.width) / 2), Math.round((height - ui.height) / 2));
    const background = this._layout ? ui.getChild('img_bg') : null;
    if (!background || background.isDisposed) return;
    const scale = Math.max(width / background.width, full / background.height);
    background.setScale(scale, scale);
    background.setXY(
      Math.trunc(width - background.width * scale) >> 1,
      Math.trunc(full - background.height * scale) >> 1,
    );
  }

  // Unused so far: for whoever asks whether a screen covers all others.
  fullScreenPanel(): boolean {
    return this._fullScreen;
  }
}

/** All screens that are shown, so that they follow the stage's size. */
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
    return this._views.findIndex((each) => each.moduleID === moduleID);
  }
  hasView(moduleID: FeatureId): boolean {
    return this.getViewIndex(moduleID) >= 0;
  }
  addView(moduleID: FeatureId, view: BaseView): void {
    if (!this.record(moduleID, view)) return;
    PanelManager.instance.addPanel(
      view,
      LayerManager.instance.get2dLayerByType(view.layerType),
      view.hasMask,
    );
  }
  /** A view inside another one's panel. */
  addSubView(moduleID: FeatureId, view: BaseView): void {
    this.record(moduleID, view);
  }
  removeView(moduleID: FeatureId): void {
    const view = this.removeSubView(moduleID);
    if (!view) return;
    PanelManager.instance.removePanel(view);
    view.container.removeFromParent();
  }
  removeSubView(moduleID: FeatureId): BaseView | null {
    const at = this.getViewIndex(moduleID);
    return at < 0 ? null : this._views.splice(at, 1)[0].view;
  }
  onResize(): void {
    for (const { view } of [...this._views]) view.onResize();
  }

  private record(moduleID: FeatureId, view: BaseView): boolean {
    if (this.hasView(moduleID)) return false;
    this._views.push({ moduleID, view });
    view.onResize();
    return true;
  }
}
