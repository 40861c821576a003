// For panels that are built in code instead of `content/screens`.

import { Node } from '../../engine/display/node';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { IPanel } from '../../framework/panels/panelManager';

/** Container with a fixed size, which can clip its children. */
export class AppPanel extends Node {
  constructor(
    readonly isTouchEnabled = false,
    readonly isClipped = false,
    readonly isInitiallyVisible = true,
  ) {
    super();
    this.touchEnabled = isTouchEnabled;
    this.visible = isInitiallyVisible;
  }

  setSize(width: number, height: number): void {
    this.width = width;
    this.height = height;
    if (this.isClipped) this.scrollRect = { x: 0, y: 0, width, height };
  }
}

/** Base of panels that have one component and a layer. */
export class BaseGuiPanel implements IPanel {
  layerType = 'popup';
  /** Whether a dark mask covers what is behind the panel. */
  hasMask = true;
  private _isDisposed = false;

  constructor(
    readonly ui: UIComponent,
    readonly name = '',
  ) {
    this.initSetting();
  }

  initSetting(): void {}
  onAddPanel(): void {}
  onRemovePanel(): void {}

  getContent(): Node {
    return this.ui.node;
  }
  active(): void {
    this.onAddPanel();
  }
  deactive(): void {
    this.onRemovePanel();
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }
  dispose(): void {
    if (this._isDisposed) return;
    this._isDisposed = true;
    this.ui.dispose();
  }
}

/** Base of panels with a component from a package. Needs no additions so far. */
export class BaseFGuiComponent extends BaseGuiPanel {}
