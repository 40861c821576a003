// A list of cells. A virtual list only has cells for visible items, and reuses them while scrolling.

import type { AppEvent } from '../../base/events';
import { reportError } from '../../base/report';
import { EDGE_FRACTION } from '../display/edges';
import { type PointerData, PointerType } from '../display/pointer';
import { CellPool } from './cellPool';
import type { UIListData, Vec2 } from './format';
import { type CellSize, ListLayout, type ListLayoutOptions } from './listLayout';
import { ListSelection } from './listSelection';
import { ScrollEvent, type ScrollPane } from './scrollPane';
import { UIButton } from './uiButton';
import { UIComponent } from './uiComponent';
import type { UIObject } from './uiObject';
import { UIPackage } from './uiPackage';

const ITEM_EVENTS = {
  [PointerType.CLICK]: 'clickItem',
  [PointerType.DOWN]: 'pressItem',
  [PointerType.UP]: 'releaseItem',
} as const;
type CellEvent = keyof typeof ITEM_EVENTS;
const CELL_EVENTS = Object.keys(ITEM_EVENTS) as CellEvent[];

/** Data of the events `clickItem`, `pressItem` and `releaseItem`. `event` is the pointer event of the cell. */
export interface ItemEvent {
  index: number;
  item: UIObject;
  event: AppEvent<PointerData>;
}
declare module '../display/nodeEvents' {
  interface NodeEvents extends Record<(typeof ITEM_EVENTS)[CellEvent], ItemEvent> {}
}

type LineOptions = Pick<UIListData, 'layout' | 'gap' | 'perLine'>;
/** Limits for repeated layouts and scrolls, because cells may change their size each time. */
const MAX_LAYOUT_ATTEMPTS = 8;
const MAX_SCROLL_ATTEMPTS = 4;

/** `C` is the class of the cells. */
export class UIList<C extends UIObject = UIObject> extends UIComponent {
  /** URL of the cell component. */
  defaultCellUrl = '';
  /** Fills a cell with the data of item `index`. */
  itemRenderer?(index: number, cell: C): void;
  /** Returns the URL of the cell component for an item. Null: `defaultCellUrl`. */
  cellUrlProvider: ((index: number) => string) | null = null;
  readonly selection = new ListSelection(this);
  private _data: UIListData | null = null;
  private _lineOptions: LineOptions = { layout: 'column' };
  private _virtual = false;
  private _itemCount = 0;
  /** Index of the item in the first cell. The others follow in order. Always 0 unless the list is virtual. */
  private _firstIndex = 0;
  private readonly _layout = new ListLayout();
  private readonly _pool = new CellPool();
  /** Assumed size of items that were never visible. */
  private _defaultSize: CellSize = { width: 0, height: 0 };
  /** Sizes of the items that differ from `_defaultSize`. */
  private readonly _sizes = new Map<number, CellSize>();
  /** True while the list itself changes its cells, so that their notifications are ignored. */
  private _isUpdating = false;

  override setup(data: UIListData): void {
    this._data = data;
    this._lineOptions = { layout: data.layout, gap: data.gap, perLine: data.perLine };
    this.defaultCellUrl = data.cellUrl;
    this.selection.mode = data.selection ?? 'single';
    super.setup(data);
    const overflow = data.overflow ?? (data.scroll ? 'scroll' : 'visible');
    if (overflow === 'scroll') {
      this.setupScroll({
        direction: this.vertical ? 'vertical' : 'horizontal',
        padding: data.padding,
        ...(data.layout === 'page' ? { snap: 'page' } : {}),
        ...data.scroll,
      });
      this.on(ScrollEvent.SCROLL, this.onScroll, this);
    } else if (overflow === 'hidden') this.clip();
    this._isUpdating = true;
    for (const cell of data.cells ?? []) this.addCell(cell);
    this._isUpdating = false;
    this.positionCells();
  }

  /** True if the list scrolls vertically, false if horizontally. */
  get vertical(): boolean {
    return this._lineOptions.layout === 'column' || this._lineOptions.layout === 'flowRow';
  }

  get numItems(): number {
    return this._virtual ? this._itemCount : this.numChildren;
  }
  /** Sets the number of items, and renders all of them again. */
  set numItems(count: number) {
    if (this.isDisposing) return;
    const newCount = Math.max(0, Math.floor(count) || 0);
    this._itemCount = newCount;
    this.selection.deselectFrom(newCount);
    if (this._virtual) {
      for (const index of this._sizes.keys()) if (index >= newCount) this._sizes.delete(index);
      this.refreshVirtualList();
    } else this.setCellCount(newCount);
  }

  /** Adds or removes cells of a list that isn't virtual, and renders all of them. */
  private setCellCount(newCount: number): void {
    this._isUpdating = true;
    while (this.numChildren > newCount) this.recycleCell(this.numChildren - 1);
    while (this.numChildren < newCount) {
      const cell = this.addItemFromPool(this.cellUrlProvider?.(this.numChildren));
      // The component doesn't exist.
      if (!cell) break;
    }
    for (const [i, cell] of [...this.children].entries()) this.renderCell(i, cell);
    this._isUpdating = false;
    this.positionCells();
  }

  /** Makes the list virtual. Does nothing if it can't scroll. */
  setVirtual(): void {
    if (this._virtual || !this.scrollPane) return;
    this._itemCount = this.numChildren;
    this._isUpdating = true;
    while (this.numChildren > 0) this.recycleCell(this.numChildren - 1);
    this._isUpdating = false;
    this._virtual = true;
    this.refreshVirtualList();
  }

  /** Renders the visible items again, and updates the layout. */
  refreshVirtualList(): void {
    if (!this._virtual) return;
    const item = UIPackage.findItem(this.defaultCellUrl);
    if (item?.type === 'component')
      this._defaultSize = this.fitCellSize({ width: item.size[0], height: item.size[1] });
    this.updateLayout(this._itemCount);
    this.showVisibleItems(/* renderAll */ true);
  }

  addItemFromPool(url?: string): UIComponent | null {
    const cell = this._pool.acquire(url || this.defaultCellUrl);
    return cell && this.addChild(cell);
  }

  override addChildAt<T extends UIObject>(child: T, index: number): T {
    for (const type of CELL_EVENTS) child.on(type, this.onCellEvent, this);
    // The list manages the selection.
    if (child instanceof UIButton && this.selection.mode !== 'none') child.changeStateOnClick = false;
    return super.addChildAt(child, index);
  }

  childIndexToItemIndex(childIndex: number): number {
    if (childIndex < 0 || childIndex >= this.numChildren) return -1;
    return this._virtual ? this._firstIndex + childIndex : childIndex;
  }
  itemIndexToChildIndex(itemIndex: number): number {
    const index = this._virtual ? itemIndex - this._firstIndex : itemIndex;
    return index >= 0 && index < this.numChildren ? index : -1;
  }
  /** Returns the cell that shows an item, or null if it isn't visible. */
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
    // Repeats until the offset is stable, because the real sizes of items are only known when they are visible.
    for (let attempt = 0; attempt < MAX_SCROLL_ATTEMPTS; attempt++) {
      const lastOffset = pane.posX + pane.posY;
      pane.scrollToView(getRect, /* animated */ false, alignToStart);
      if (pane.posX + pane.posY === lastOffset) return;
    }
  }

  override onChildBoundsChanged(child: UIObject): void {
    if (this._isUpdating || this.isDisposing) return;
    if (!this._virtual) {
      this.positionCells();
      return;
    }
    const isRemoved = child.parent !== this;
    if (isRemoved || !this.updateCellSize(this.getChildIndex(child))) return;
    this.updateLayout(this._itemCount);
    this.showVisibleItems(/* renderAll */ false);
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
    for (const [name, state] of Object.entries(data.states ?? {})) {
      const controller = cell.getController(name);
      if (controller) controller.selectedIndex = state;
    }
  }

  private updateLayout(count: number): void {
    const { layout, gap = [0, 0], perLine: cellsPerLine = 0 } = this._lineOptions;
    const { align = 'left', valign = 'top' } = this._data ?? {};
    const pane = this.scrollPane;
    const layoutOptions: ListLayoutOptions = {
      layout,
      gap,
      cellsPerLine,
      view: { width: pane?.viewWidth ?? this.width, height: pane?.viewHeight ?? this.height },
      align: [EDGE_FRACTION[align], EDGE_FRACTION[valign]],
    };
    this._layout.update(count, layoutOptions, this._defaultSize, this._sizes);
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
    if (this._virtual) this.showVisibleItems(/* renderAll */ false);
  }

  /** Updates the cells of a virtual list to the items that are visible now. */
  private showVisibleItems(renderAll: boolean): void {
    const pane = this.scrollPane;
    if (!pane || this._isUpdating) return;
    this._isUpdating = true;
    // If a rendered cell has an unexpected size, the layout is updated and the visible items are determined again.
    for (let attempt = 0; attempt < MAX_LAYOUT_ATTEMPTS; attempt++) {
      const from = this.vertical ? pane.posY : pane.posX;
      const viewLength = this.vertical ? pane.viewHeight : pane.viewWidth;
      const [first, end] = this._layout.cellsInRange(from, from + viewLength);
      this.recycleCellsOutside(first, end);
      /** The first item that was visible before, and still is. */
      const anchorIndex = this.numChildren > 0 ? this._firstIndex : null;
      const hasResizedCells = this.addMissingCells(first, end, renderAll && attempt === 0);
      if (!hasResizedCells) break;
      this.updateLayoutAround(anchorIndex, pane);
    }
    for (const [i, cell] of this.children.entries())
      cell.setTopLeft(...this._layout.positionOf(this._firstIndex + i));
    this._isUpdating = false;
  }

  /** Recycles the cells of items before `first`, and from `end` on. */
  private recycleCellsOutside(first: number, end: number): void {
    while (this.numChildren > 0 && this._firstIndex < first) {
      this.recycleCell(0);
      this._firstIndex++;
    }
    while (this.numChildren > 0 && this._firstIndex + this.numChildren > end)
      this.recycleCell(this.numChildren - 1);
  }

  /** Updates the layout. Keeps the item `anchorIndex` in place on the screen if others above it have grown. */
  private updateLayoutAround(anchorIndex: number | null, pane: ScrollPane): void {
    if (anchorIndex === null) {
      this.updateLayout(this._itemCount);
      return;
    }
    const [oldX, oldY] = this._layout.positionOf(anchorIndex);
    this.updateLayout(this._itemCount);
    const [x, y] = this._layout.positionOf(anchorIndex);
    pane.followContentShift(x - oldX, y - oldY);
  }

  /** Adds the missing cells from `first` to before `end`. Returns true if a cell has an unexpected size. */
  private addMissingCells(first: number, end: number, renderAll: boolean): boolean {
    let hasResizedCells = false;
    const renderChild = (childIndex: number): void => {
      this.renderCell(this._firstIndex + childIndex, this.getChildAt(childIndex)!);
      if (this.updateCellSize(childIndex)) hasResizedCells = true;
    };
    if (renderAll) for (let i = 0; i < this.numChildren; i++) renderChild(i);
    if (this.numChildren === 0) this._firstIndex = first;
    // Items above the existing cells, then those below.
    while (this._firstIndex > first) {
      if (!this.addItemCell(this._firstIndex - 1, 0)) return hasResizedCells;
      this._firstIndex--;
      renderChild(0);
    }
    for (let itemIndex = this._firstIndex + this.numChildren; itemIndex < end; itemIndex++) {
      if (!this.addItemCell(itemIndex, this.numChildren)) return hasResizedCells;
      renderChild(this.numChildren - 1);
    }
    return hasResizedCells;
  }

  /** Returns false if the cell component doesn't exist. */
  private addItemCell(itemIndex: number, childIndex: number): boolean {
    const cell = this._pool.acquire(this.cellUrlProvider?.(itemIndex) || this.defaultCellUrl);
    if (!cell) return false;
    // A reused cell may have the size of another item.
    const { width, height } = this._sizes.get(itemIndex) ?? this._defaultSize;
    cell.setSize(width, height);
    this.addChildAt(cell, childIndex);
    return true;
  }

  /** Stores the size of a cell. Returns true if the layout assumed another one. */
  private updateCellSize(childIndex: number): boolean {
    const { width, height } = this.getChildAt(childIndex)!;
    const itemIndex = this._firstIndex + childIndex;
    const expectedSize = this._sizes.get(itemIndex) ?? this._defaultSize;
    if (Math.abs(expectedSize.width - width) < 0.5 && Math.abs(expectedSize.height - height) < 0.5)
      return false;
    this._sizes.set(itemIndex, { width, height });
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
      reportError(`item ${index} of the list "${this.name}" in ${this.parent?.resourceURL}`, error);
    }
  }

  private recycleCell(childIndex: number): void {
    this._pool.release(this.removeChildAt(childIndex)!);
  }

  private onCellEvent(event: AppEvent<PointerData>): void {
    const item = (event.currentTarget as { owner: UIObject }).owner;
    const index = item.parent === this ? this.childIndexToItemIndex(this.getChildIndex(item)) : -1;
    if (index < 0) return;
    if (event.type === PointerType.CLICK) this.selection.selectByClick(index);
    this.fire(ITEM_EVENTS[event.type as CellEvent], { index, item, event });
  }
}
