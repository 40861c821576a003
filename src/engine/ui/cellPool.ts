import type { UIComponent } from './uiComponent';
import { UIFactory } from './uiFactory';
import type { UIObject } from './uiObject';
import { UIPackage } from './uiPackage';

/** Cells that a list does not need now, by the address of their component. */
export class CellPool {
  private readonly _parked = new Map<string, UIComponent[]>();

  /** Null when the address leads to no component. */
  acquire(url: string): UIComponent | null {
    return this._parked.get(UIPackage.normalize(url))?.pop() ?? UIFactory.createObjectFromURL(url);
  }

  release(cell: UIObject): void {
    const parked = this._parked.get(cell.resourceURL);
    if (parked) parked.push(cell as UIComponent);
    else this._parked.set(cell.resourceURL, [cell as UIComponent]);
  }

  dispose(): void {
    for (const cells of this._parked.values()) for (const cell of cells) cell.dispose();
    this._parked.clear();
  }
}
