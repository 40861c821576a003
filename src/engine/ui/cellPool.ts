import type { UIComponent } from './uiComponent';
import { UIFactory } from './uiFactory';
import type { UIObject } from './uiObject';
import { UIPackage } from './uiPackage';

/** Unused cells of a list, kept for reuse. */
export class CellPool {
  private readonly _cellsByUrl = new Map<string, UIComponent[]>();

  /** Returns an unused or new cell, or null if the URL leads to no component. */
  acquire(url: string): UIComponent | null {
    return this._cellsByUrl.get(UIPackage.normalize(url))?.pop() ?? UIFactory.createObjectFromURL(url);
  }

  release(cell: UIObject): void {
    const unusedCells = this._cellsByUrl.get(cell.resourceURL);
    if (unusedCells) unusedCells.push(cell as UIComponent);
    else this._cellsByUrl.set(cell.resourceURL, [cell as UIComponent]);
  }

  dispose(): void {
    for (const cells of this._cellsByUrl.values()) for (const cell of cells) cell.dispose();
    this._cellsByUrl.clear();
  }
}
