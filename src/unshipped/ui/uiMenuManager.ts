// For screens with menus that open and close by a click.

import type { AppEvent } from '../../base/events';
import { Point } from '../../base/point';
import type { Node } from '../../engine/display/node';
import { PointerType } from '../../engine/display/pointer';
import { LayerManager } from '../../framework/panels/layerManager';

/** Node that can be shown as a menu. `checkClose` returns false for clicks that don't close it. */
export interface UIMenu extends Node {
  onAdd?(): void;
  onRemove?(): void;
  checkClose?(click: AppEvent): boolean;
}

/** Shows one menu at a time, and closes it at the next click. */
export class UIMenuManager {
  private static _instance: UIMenuManager | null = null;
  private _layer = 'popup';
  private _menu: UIMenu | null = null;
  private _canClose = true;

  static get instance(): UIMenuManager {
    UIMenuManager._instance ??= new UIMenuManager();
    return UIMenuManager._instance;
  }
  private constructor() {
    LayerManager.instance.stage.on(PointerType.CLICK, this.onClickStage, this);
  }

  init(layerType: string): void {
    this._layer = layerType;
  }

  /** Shows a menu at a stage position, by default at the pointer. */
  showMenu(menu: UIMenu, x?: number, y?: number): void {
    this.clearMenu();
    const { stage, logicWidth, logicHeight } = LayerManager.instance;
    const layer = LayerManager.instance.get2dLayerByType(this._layer);
    const position = layer.globalToLocalEx(x ?? stage.mouseX, y ?? stage.mouseY, new Point());
    // Clicks reach the stage, which closes the menu. `checkClose` can handle clicks on entries.
    menu.touchEnabled = menu.touchChildren = false;
    menu.x = Math.max(0, Math.min(position.x, logicWidth - menu.width));
    menu.y = Math.max(0, Math.min(position.y, logicHeight - menu.height));
    layer.addChild(menu);
    this._menu = menu;
    // The click that opened the menu hasn't reached the stage yet.
    this._canClose = false;
    setTimeout(() => {
      this._canClose = true;
    });
    menu.onAdd?.();
  }
  clearMenu(): void {
    const menu = this._menu;
    this._menu = null;
    menu?.removeFromParent();
    menu?.onRemove?.();
  }
  checkIsShowing(): boolean {
    return this._menu !== null;
  }

  private onClickStage(event: AppEvent): void {
    if (this._canClose && this._menu && this._menu.checkClose?.(event) !== false) this.clearMenu();
  }
}
