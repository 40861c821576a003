// Unused so far: for panels that are built in code, not in `content/screens`. They derive from
// these.

import { Node } from '../../engine/display/node';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { IPanel } from './panelManager';

/** A plain panel that stands in the place of another node. */
export class AppPanel extends Node {
  constructor(
    readonly takesPointer = false,
    readonly clipped = false,
    readonly visibleAtOnce = true,
  ) {
    super();
    this.touchEnabled = takesPointer;
    this.visible = visibleAtOnce;
  }

  setSize(width: number, height: number): void {
    this.width = width;
    this.height = height;
    if (this.clipped) this.scrollRect = { x: 0, y: 0, width, height };
  }
}

/** Base of views that hold one component and know their layer. */
export class BaseGuiPanel implements IPanel {
  layerType = 'popup';
  /** The dark mask below the panel. */
  needGray = true;
  private _disposed = false;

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
    return this._disposed;
  }
  dispose(): void {
    if (this._disposed) return;
    this._disposed = true;
    this.ui.dispose();
  }
}

export class BaseFGuiComponent extends BaseGuiPanel {}
