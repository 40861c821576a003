// Unused so far: for screens with menus that open at a press and close with the next one.

import type { AppEvent } from '../../base/events';
import { Point } from '../../base/point';
import type { Node } from '../../engine/display/node';
import { PointerType } from '../../engine/display/pointer';
import { LayerManager } from '../../framework/panels/layerManager';

/** A node that is shown as a menu. It may want to know when it comes and goes, and which click ends it. */
export interface UIMenu extends Node {
  onAdd?(): void;
  onRemove?(): void;
  checkClose?(click: AppEvent): boolean;
}

/** Shows one menu at a time, inside of the screen, until the next click. */
export class UIMenuManager {
  private static _instance: UIMenuManager | null = null;
  private _layer = 'popup';
  private _menu: UIMenu | null = null;
  private _clearEnabled = true;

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

  /** At a point of the stage; without one, where the pointer is. */
  showMenu(menu: UIMenu, x?: number, y?: number): void {
    this.clearMenu();
    const { stage, logicWidth, logicHeight } = LayerManager.instance;
    const layer = LayerManager.instance.get2dLayerByType(this._layer);
    const at = layer.globalToLocalEx(x ?? stage.mouseX, y ?? stage.mouseY, new Point());
    menu.touchEnabled = menu.touchChildren = false;
    menu.x = Math.max(0, Math.min(at.x, logicWidth - menu.width));
    menu.y = Math.max(0, Math.min(at.y, logicHeight - menu.height));
    layer.addChild(menu);
    this._menu = menu;
    // The click that opens the menu is still on its way.
    this._clearEnabled = false;
    setTimeout(() => {
      this._clearEnabled = true;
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

  private onClickStage(click: AppEvent): void {
    if (this._clearEnabled && this._menu && this._menu.checkClose?.(click) !== false) this.clearMenu();
  }
}
