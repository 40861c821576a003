// A list of cells. A virtual list only has cells for visible rows, and reuses them while scrolling.

import type { AppEvent } from '../../base/events';
import { reportError } from '../../base/report';
import { PointerType } from '../display/pointer';
import { CellPool } from './cellPool';
import type { ChildData, UIListData, Vec2 } from './format';
import { type CellSize, ListLayout, type ListLayoutOptions } from './listLayout';
import { ListSelection } from './listSelection';
import { ScrollEvent } from './scrollPane';
import { UIButton } from './uiButton';
import { UIComponent } from './uiComponent';
import type { UIObject } from './uiObject';
import { UIPackage } from './uiPackage';

const CLICK_ITEM = 'clickItem';
const PRESS_ITEM = 'pressItem';
const RELEASE_ITEM = 'releaseItem';
const ITEM_EVENTS: Record<string, string> = {
  [PointerType.CLICK]: CLICK_ITEM,
  [PointerType.DOWN]: PRESS_ITEM,
  [PointerType.UP]: RELEASE_ITEM,
};

/** Data of the events `clickItem`, `pressItem` and `releaseItem`. `event` is the pointer event of the cell. */
export interface ItemEvent {
  index: number;
  item: UIObject;
  event: AppEvent;
}

type LineOptions = Pick<UIListData, 'layout' | 'gap' | 'perLine'>;
/** Free space before the cells, as a fraction of all free space. */
const ALIGN_FACTOR = { left: 0, top: 0, center: 0.5, middle: 0.5, right: 1, bottom: 1 };
/** Limits for repeated layouts and scrolls, because cells may change their size each time. */
const MAX_LAYOUT_ATTEMPTS = 8;
const MAX_SCROLL_ATTEMPTS = 4;

/** `C` is the class of the cells. */
export class UIList<C extends UIObject = any> extends UIComponent {
  /** URL of the cell component. */
  defaultCellUrl = '';
  /** Fills a cell with the data of row `index`. */
  itemRenderer?(index: number, cell: C): void;
  /** Returns the URL of the cell component for a row. Null: `defaultCellUrl`. */
  cellUrlProvider: ((index: number) => string) | null = null;
  readonly selection = new ListSelection(this);
  private _data: UIListData | null = null;
  private _lineOptions: LineOptions = { layout: 'column' };
  private _virtual = false;
  private _rowCount = 0;
  /** Row of the first cell. The other cells follow in order. Always 0 unless the list is virtual. */
  private _firstRow = 0;
  private readonly _layout = new ListLayout();
  private readonly _pool = new CellPool();
  /** Assumed size of rows that were never visible. */
  private _defaultSize: CellSize = { width: 0, height: 0 };
  /** Sizes of the rows that differ from `_defaultSize`. */
  private readonly _sizes = new Map<number, CellSize>();
  /** True while the list itself changes its cells, so that their notifications are ignored. */
  private _isUpdating = false;

  override setup(data: ChildData): void {
    const list = data as UIListData;
    this._data = list;
    this._lineOptions = { layout: list.layout, gap: list.gap, perLine: list.perLine };
    this.defaultCellUrl = list.cellUrl;
    this.selection.mode = list.selection ?? 'single';
    super.setup(data);
    if (list.overflow === 'scroll' || (list.scroll && !list.overflow)) {
      this.setupScroll({
        direction: this.vertical ? 'vertical' : 'horizontal',
        margin: list.margin,
        ...(list.layout === 'page' ? { snap: 'page' } : {}),
        ...list.scroll,
      });
      this.on(ScrollEvent.SCROLL, this.onScroll, this);
    } else if (list.overflow === 'hidden') this.clip();
    this._isUpdating = true;
    for (const cell of list.cells ?? []) this.addCell(cell);
    this._isUpdating = false;
    this.positionCells();
  }

  /** True if the list scrolls vertically, false if horizontally. */
  get vertical(): boolean {
    return this._lineOptions.layout === 'column' || this._lineOptions.layout === 'flowRow';
  }

  get numItems(): number {
    return this._virtual ? this._rowCount : this.numChildren;
  }
  /** Sets the number of rows, and renders all of them again. */
  set numItems(count: number) {
    if (this.isDisposing) return;
    const newCount = Math.max(0, Math.floor(count) || 0);
    this._rowCount = newCount;
    this.selection.deselectFrom(newCount);
    if (this._virtual) {
      for (const index of this._sizes.keys()) if (index >= newCount) this._sizes.delete(index);
      this.refreshVirtualList();
      return;
    }
    this._isUpdating = true;
    while (this.numChildren > newCount) this.recycleCell(this.numChildren - 1);
    while (this.numChildren < newCount)
      if (!this.addItemFromPool(this.cellUrlProvider?.(this.numChildren))) break;
    for (const [i, cell] of [...this.children].entries()) this.renderCell(i, cell);
    this._isUpdating = false;
    this.positionCells();
  }

  /** Makes the list virtual. Does nothing if it can't scroll. */
  setVirtual(): void {
    if (this._virtual || !this.scrollPane) return;
    this._rowCount = this.numChildren;
    this._isUpdating = true;
    while (this.numChildren > 0) this.recycleCell(this.numChildren - 1);
    this._isUpdating = false;
    this._virtual = true;
    this.refreshVirtualList();
  }

  /** Renders the visible rows again, and updates the layout. */
  refreshVirtualList(): void {
    if (!this._virtual) return;
    const item = UIPackage.isPackageUrl(this.defaultCellUrl)
      ? UIPackage.find(this.defaultCellUrl)?.item
      : null;
    if (item?.type === 'component')
      this._defaultSize = this.fitCellSize({ width: item.size[0], height: item.size[1] });
    this.updateLayout(this._rowCount);
    this.showRows(true);
  }

  addItemFromPool(url?: string): UIComponent | null {
    const cell = this._pool.acquire(url || this.defaultCellUrl);
    return cell && this.addChild(cell);
  }

  override addChildAt<T extends UIObject>(child: T, index: number): T {
    for (const type of Object.keys(ITEM_EVENTS)) child.on(type, this.onCellEvent, this);
    // The list manages the selection.
    if (child instanceof UIButton && this.selection.mode !== 'none') child.changeStateOnClick = false;
    return super.addChildAt(child, index);
  }

  childIndexToItemIndex(childIndex: number): number {
    if (childIndex < 0 || childIndex >= this.numChildren) return -1;
    return this._virtual ? this._firstRow + childIndex : childIndex;
  }
  itemIndexToChildIndex(itemIndex: number): number {
    const index = this._virtual ? itemIndex - this._firstRow : itemIndex;
    return index >= 0 && index < this.numChildren ? index : -1;
  }
  /** Returns the cell that shows a row, or null if the row isn't visible. */
  getCell(itemIndex: number): UIComponent | null {
    return this.getChildAt(this.itemIndexToChildIndex(itemIndex)) as UIComponent | null;
  }

  get selectedIndex(): number {
    return this.selection.firstIndex;
  }
  set selectedIndex(index: number) {
    this.selection.selectOnly(index);
  }

  scrollToView(index: number, animated = false, alignToStart = false): void {
    const pane = this.scrollPane;
    // `!(…)` is also true for NaN.
    if (!pane || !(index >= 0 && index < this.numItems)) return;
    const getRect = (): [number, number, number, number] => {
      const cell = this.getCell(index);
      const { width, height } = cell ?? this._sizes.get(index) ?? this._defaultSize;
      const [x, y] = this._virtual || !cell ? this._layout.positionOf(index) : [cell.xMin, cell.yMin];
      return [x, y, width, height];
    };
    if (animated) {
      pane.scrollToView(getRect, /* animated */ true, alignToStart);
      return;
    }
    // Repeats until the offset is stable, because the real sizes of rows are only known when they are visible.
    for (let attempt = 0; attempt < MAX_SCROLL_ATTEMPTS; attempt++) {
      const lastOffset = pane.posX + pane.posY;
      pane.scrollToView(getRect, /* animated */ false, alignToStart);
      if (pane.posX + pane.posY === lastOffset) return;
    }
  }

  override onChildBoundsChanged(child: UIObject): void {
    if (this._isUpdating || this.isDisposing) return;
    if (!this._virtual) this.positionCells();
    else if (child.parent === this && this.updateCellSize(this.getChildIndex(child))) {
      this.updateLayout(this._rowCount);
      this.showRows(false);
    }
  }

  override contentSize(): Vec2 {
    return [this._layout.contentWidth, this._layout.contentHeight];
  }

  override nearestSnapOffset(x: number, y: number): Vec2 {
    return this.vertical ? [x, this._layout.nearestLine(y)] : [this._layout.nearestLine(x), y];
  }

  override dispose(): void {
    if (this.isDisposed) return;
    super.dispose();
    this._pool.dispose();
  }

  protected override handleSizeChanged(): void {
    super.handleSizeChanged();
    if (this._virtual) this.refreshVirtualList();
    else this.positionCells();
  }

  private addCell(data: NonNullable<UIListData['cells']>[number]): void {
    const cell = this.addItemFromPool(data.cellUrl);
    if (!cell) return;
    cell.name = data.name ?? '';
    if (data.title !== undefined) cell.text = data.title;
    if (data.icon !== undefined) cell.icon = data.icon;
    if (cell instanceof UIButton && data.selectedIcon) cell.selectedIcon = data.selectedIcon;
    for (const [name, page] of Object.entries(data.pages ?? {})) {
      const controller = cell.getController(name);
      if (controller) controller.selectedIndex = page;
    }
  }

  private updateLayout(count: number): void {
    const { layout, gap = [0, 0], perLine = 0 } = this._lineOptions;
    const { align = 'left', valign = 'top' } = this._data ?? {};
    const pane = this.scrollPane;
    const shape: ListLayoutOptions = {
      layout,
      gap,
      perLine,
      view: { width: pane?.viewWidth ?? this.width, height: pane?.viewHeight ?? this.height },
      align: [ALIGN_FACTOR[align], ALIGN_FACTOR[valign]],
    };
    this._layout.update(count, shape, this._defaultSize, this._sizes);
    pane?.setContentSize(this._layout.contentWidth, this._layout.contentHeight);
  }

  /** Positions all cells of a list that isn't virtual. Hidden cells take no space. */
  private positionCells(): void {
    if (this._virtual || this._isUpdating || !this._data) return;
    this._isUpdating = true;
    this._sizes.clear();
    const visibleCells = this.children.filter((child) => child.isEffectivelyVisible);
    for (const [i, child] of visibleCells.entries()) {
      const { width, height } = this.fitCellSize(child);
      child.setSize(width, height);
      this._sizes.set(i, { width: child.width, height: child.height });
    }
    this._defaultSize = this._sizes.get(0) ?? this._defaultSize;
    this.updateLayout(visibleCells.length);
    for (const [i, child] of visibleCells.entries()) child.setTopLeft(...this._layout.positionOf(i));
    this._isUpdating = false;
  }

  private onScroll(): void {
    if (this._virtual) this.showRows(false);
  }

  /** Updates the cells of a virtual list to the rows that are visible now. */
  private showRows(renderAll: boolean): void {
    const pane = this.scrollPane;
    if (!pane || this._isUpdating) return;
    this._isUpdating = true;
    // If a rendered cell has an unexpected size, the layout is updated and the visible rows are determined again.
    for (let attempt = 0; attempt < MAX_LAYOUT_ATTEMPTS; attempt++) {
      const from = this.vertical ? pane.posY : pane.posX;
      const view = this.vertical ? pane.viewHeight : pane.viewWidth;
      const [first, last] = this._layout.cellsInRange(from, from + view);
      while (this.numChildren > 0 && this._firstRow < first) {
        this.recycleCell(0);
        this._firstRow++;
      }
      while (this.numChildren > 0 && this._firstRow + this.numChildren > last)
        this.recycleCell(this.numChildren - 1);
      const anchorRow = this.numChildren > 0 ? this._firstRow : -1;
      const hasResizedCells = this.fillRows(first, last, renderAll && attempt === 0);
      if (!hasResizedCells) break;
      // Keeps visible rows in place if a row above them has grown.
      const oldAnchorPosition = anchorRow < 0 ? null : this._layout.positionOf(anchorRow);
      this.updateLayout(this._rowCount);
      const newAnchorPosition = anchorRow < 0 ? null : this._layout.positionOf(anchorRow);
      if (oldAnchorPosition && newAnchorPosition)
        pane.onContentShifted(
          newAnchorPosition[0] - oldAnchorPosition[0],
          newAnchorPosition[1] - oldAnchorPosition[1],
        );
    }
    for (const [i, cell] of this.children.entries())
      cell.setTopLeft(...this._layout.positionOf(this._firstRow + i));
    this._isUpdating = false;
  }

  /** Adds cells for the rows that have none. Returns true if a cell has an unexpected size. */
  private fillRows(first: number, last: number, renderAll: boolean): boolean {
    let hasResizedCells = false;
    const renderRow = (row: number): void => {
      const index = row - this._firstRow;
      this.renderCell(row, this.getChildAt(index)!);
      hasResizedCells = this.updateCellSize(index) || hasResizedCells;
    };
    if (renderAll) for (let i = 0; i < this.numChildren; i++) renderRow(this._firstRow + i);
    if (this.numChildren === 0) this._firstRow = first;
    while (this._firstRow > first) {
      if (!this.addRow(this._firstRow - 1, 0)) return hasResizedCells;
      this._firstRow--;
      renderRow(this._firstRow);
    }
    for (let row = this._firstRow + this.numChildren; row < last; row++) {
      if (!this.addRow(row, this.numChildren)) return hasResizedCells;
      renderRow(row);
    }
    return hasResizedCells;
  }

  private addRow(row: number, childIndex: number): boolean {
    const cell = this._pool.acquire(this.cellUrlProvider?.(row) || this.defaultCellUrl);
    if (!cell) return false;
    // A reused cell may have the size of another row.
    const { width, height } = this._sizes.get(row) ?? this._defaultSize;
    cell.setSize(width, height);
    this.addChildAt(cell, childIndex);
    return true;
  }

  /** Stores the size of a cell. Returns true if the layout assumed another one. */
  private updateCellSize(childIndex: number): boolean {
    const { width, height } = this.getChildAt(childIndex)!;
    const row = this._firstRow + childIndex;
    const expectedSize = this._sizes.get(row) ?? this._defaultSize;
    if (Math.abs(expectedSize.width - width) < 0.5 && Math.abs(expectedSize.height - height) < 0.5)
      return false;
    this._sizes.set(row, { width, height });
    return true;
  }

  /** With `autoFit`, stretches a cell to the width of a column or the height of a row. */
  private fitCellSize({ width, height }: CellSize): CellSize {
    const { layout } = this._lineOptions;
    if (!this._data?.autoFit) return { width, height };
    return {
      width: layout === 'column' ? (this.scrollPane?.viewWidth ?? this.width) : width,
      height: layout === 'row' ? (this.scrollPane?.viewHeight ?? this.height) : height,
    };
  }

  private renderCell(index: number, cell: UIObject): void {
    const { width, height } = this.fitCellSize(cell);
    cell.setSize(width, height);
    this.selection.showSelected(index, cell);
    try {
      this.itemRenderer?.(index, cell as C);
    } catch (error) {
      reportError(`row ${index} of the list "${this.name}" in ${this.parent?.resourceURL}`, error);
    }
  }

  private recycleCell(childIndex: number): void {
    this._pool.release(this.removeChildAt(childIndex)!);
  }

  private onCellEvent(event: AppEvent): void {
    const item = (event.currentTarget as { owner: UIObject }).owner;
    const index = item.parent === this ? this.childIndexToItemIndex(this.getChildIndex(item)) : -1;
    if (index < 0) return;
    if (event.type === PointerType.CLICK) this.selection.selectByClick(index);
    this.fire(ITEM_EVENTS[event.type], { index, item, event } satisfies ItemEvent);
  }
}
