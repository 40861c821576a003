// A list of cells. A virtual list has cells only for the rows that are seen and reuses them while it scrolls.

import { reportError } from '../../base/report';
import { PointerType } from '../display/pointer';
import { CellPool } from './cellPool';
import type { ChildData, ListChild, XY } from './format';
import { type CellSize, ListLayout, type ListShape } from './listLayout';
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

interface ItemEvent {
  index: number;
  item: UIObject;
}

type Lines = Pick<ListChild, 'layout' | 'gap' | 'perLine'>;
const ALIGN_FACTOR = { left: 0, top: 0, center: 0.5, middle: 0.5, right: 1, bottom: 1 };

/** `C` is the class of its cells. */
export class UIList<C extends UIObject = any> extends UIComponent {
  defaultItem = '';
  /** Draws row `index` into a cell. */
  itemRenderer?(index: number, cell: C): void;
  /** Address of the cell for a row, where rows differ. */
  itemProvider: ((index: number) => string) | null = null;
  readonly selection = new ListSelection(this);
  private _data: ListChild | null = null;
  private _lines: Lines = { layout: 'column' };
  private _virtual = false;
  private _count = 0;
  /** Row of the first cell of a virtual list; the others follow in order. */
  private _firstRow = 0;
  private readonly _layout = new ListLayout();
  private readonly _pool = new CellPool();
  /** Size of cells that nobody has seen yet, and the sizes that differ from it. */
  private _usual: CellSize = { width: 0, height: 0 };
  private readonly _sizes = new Map<number, CellSize>();
  /** The list itself is moving its cells. */
  private _busy = false;

  override setup(data: ChildData): void {
    const list = data as ListChild;
    this._data = list;
    this._lines = { layout: list.layout, gap: list.gap, perLine: list.perLine };
    this.defaultItem = list.item;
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
    this._busy = true;
    for (const cell of list.cells ?? []) this.addCell(cell);
    this._busy = false;
    this.arrange();
  }

  /** It scrolls up and down, if at all. */
  get vertical(): boolean {
    return this._lines.layout === 'column' || this._lines.layout === 'flowRow';
  }

  get numItems(): number {
    return this._virtual ? this._count : this.numChildren;
  }
  /** Setting it draws every row anew. */
  set numItems(count: number) {
    if (this.closing) return;
    const next = Math.max(0, Math.floor(count) || 0);
    this._count = next;
    this.selection.limit(next);
    if (this._virtual) {
      for (const index of this._sizes.keys()) if (index >= next) this._sizes.delete(index);
      this.refreshVirtualList();
      return;
    }
    this._busy = true;
    while (this.numChildren > next) this.recycleCell(this.numChildren - 1);
    while (this.numChildren < next) if (!this.addItemFromPool(this.itemProvider?.(this.numChildren))) break;
    for (const [i, cell] of [...this.children].entries()) this.render(i, cell);
    this._busy = false;
    this.arrange();
  }

  /** Rows without cells of their own; the list must scroll for it. */
  setVirtual(): void {
    if (this._virtual || !this.scrollPane) return;
    this._count = this.numChildren;
    this._busy = true;
    while (this.numChildren > 0) this.recycleCell(this.numChildren - 1);
    this._busy = false;
    this._virtual = true;
    this.refreshVirtualList();
  }

  /** Draws the visible rows anew and lays all out again. */
  refreshVirtualList(): void {
    if (!this._virtual) return;
    const item = UIPackage.isPackageUrl(this.defaultItem) ? UIPackage.find(this.defaultItem)?.item : null;
    if (item?.type === 'component')
      this._usual = this.fitCellSize({ width: item.size[0], height: item.size[1] });
    this.layOut(this._count);
    this.showRows(true);
  }

  addItemFromPool(url?: string): UIComponent | null {
    const cell = this._pool.acquire(url || this.defaultItem);
    return cell && this.addChild(cell);
  }

  override addChildAt<T extends UIObject>(child: T, index: number): T {
    for (const type of Object.keys(ITEM_EVENTS)) child.on(type, this.onCell, this);
    // The list chooses among its cells.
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
  /** The cell that shows a row now, or null. */
  getCell(itemIndex: number): UIComponent | null {
    return this.getChildAt(this.itemIndexToChildIndex(itemIndex)) as UIComponent | null;
  }

  get selectedIndex(): number {
    return this.selection.first;
  }
  set selectedIndex(index: number) {
    this.selection.selectOnly(index);
  }

  scrollToView(index: number, animated = false, first = false): void {
    const pane = this.scrollPane;
    if (!pane || !(index >= 0 && index < this.numItems)) return;
    const place = (): [number, number, number, number] => {
      const cell = this.getCell(index);
      const { width, height } = cell ?? this._sizes.get(index) ?? this._usual;
      const [x, y] = this._virtual || !cell ? this._layout.positionOf(index) : [cell.xMin, cell.yMin];
      return [x, y, width, height];
    };
    // Rows that come into sight may turn out to have other sizes than thought.
    for (let round = 0, at = Number.NaN; round < 4 && at !== pane.posX + pane.posY; round++) {
      at = pane.posX + pane.posY;
      pane.scrollToView(place, animated, first);
      if (animated) return;
    }
  }

  override childMoved(child: UIObject): void {
    if (this._busy || this.closing) return;
    if (!this._virtual) this.arrange();
    else if (child.parent === this && this.updateCellSize(this.getChildIndex(child))) {
      this.layOut(this._count);
      this.showRows(false);
    }
  }

  override contentSize(): XY {
    return [this._layout.contentWidth, this._layout.contentHeight];
  }

  override snapPlace(x: number, y: number): XY {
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
    else this.arrange();
  }

  private addCell(data: NonNullable<ListChild['cells']>[number]): void {
    const cell = this.addItemFromPool(data.item);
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

  private layOut(count: number): void {
    const { layout, gap = [0, 0], perLine = 0 } = this._lines;
    const { align = 'left', valign = 'top' } = this._data ?? {};
    const pane = this.scrollPane;
    const shape: ListShape = {
      layout,
      gap,
      perLine,
      view: { width: pane?.viewWidth ?? this.width, height: pane?.viewHeight ?? this.height },
      align: [ALIGN_FACTOR[align], ALIGN_FACTOR[valign]],
    };
    this._layout.update(count, shape, this._usual, this._sizes);
    pane?.setContentSize(this._layout.contentWidth, this._layout.contentHeight);
  }

  /** Places all cells of a list that has one for each row; hidden ones take no room. */
  private arrange(): void {
    if (this._virtual || this._busy || !this._data) return;
    this._busy = true;
    this._sizes.clear();
    const shown = this.children.filter((child) => child.finalVisible);
    for (const [i, child] of shown.entries()) {
      const { width, height } = this.fitCellSize(child);
      child.setSize(width, height);
      this._sizes.set(i, { width: child.width, height: child.height });
    }
    this._usual = this._sizes.get(0) ?? this._usual;
    this.layOut(shown.length);
    for (const [i, child] of shown.entries()) child.setEdges(...this._layout.positionOf(i));
    this._busy = false;
  }

  private onScroll(): void {
    if (this._virtual) this.showRows(false);
  }

  private showRows(renderAll: boolean): void {
    const pane = this.scrollPane;
    if (!pane || this._busy) return;
    this._busy = true;
    // A rendered cell may turn out higher than thought: then there is another round with the true sizes.
    for (let round = 0; round < 8; round++) {
      const from = this.vertical ? pane.posY : pane.posX;
      const view = this.vertical ? pane.viewHeight : pane.viewWidth;
      const [first, last] = this._layout.cellsInRange(from, from + view);
      while (this.numChildren > 0 && this._firstRow < first) {
        this.recycleCell(0);
        this._firstRow++;
      }
      while (this.numChildren > 0 && this._firstRow + this.numChildren > last)
        this.recycleCell(this.numChildren - 1);
      const held = this.numChildren > 0 ? this._firstRow : -1;
      const resized = this.fillRows(first, last, renderAll && round === 0);
      if (!resized) break;
      // What was in sight stays where it is, also when something above it has grown.
      const before = held < 0 ? null : this._layout.positionOf(held);
      this.layOut(this._count);
      const after = held < 0 ? null : this._layout.positionOf(held);
      if (before && after) pane.contentShifted(after[0] - before[0], after[1] - before[1]);
    }
    for (const [i, cell] of this.children.entries())
      cell.setEdges(...this._layout.positionOf(this._firstRow + i));
    this._busy = false;
  }

  /** Gives cells to the rows that have none; true when a size is not as expected. */
  private fillRows(first: number, last: number, renderAll: boolean): boolean {
    let resized = false;
    const draw = (row: number): void => {
      const index = row - this._firstRow;
      this.render(row, this.getChildAt(index)!);
      resized = this.updateCellSize(index) || resized;
    };
    if (renderAll) for (let i = 0; i < this.numChildren; i++) draw(this._firstRow + i);
    if (this.numChildren === 0) this._firstRow = first;
    while (this._firstRow > first) {
      if (!this.addRow(this._firstRow - 1, 0)) return resized;
      this._firstRow--;
      draw(this._firstRow);
    }
    for (let row = this._firstRow + this.numChildren; row < last; row++) {
      if (!this.addRow(row, this.numChildren)) return resized;
      draw(row);
    }
    return resized;
  }

  private addRow(row: number, childIndex: number): boolean {
    const cell = this._pool.acquire(this.itemProvider?.(row) || this.defaultItem);
    if (!cell) return false;
    // It may have been higher for another row.
    const { width, height } = this._sizes.get(row) ?? this._usual;
    cell.setSize(width, height);
    this.addChildAt(cell, childIndex);
    return true;
  }

  /** True when the cell has another size than the layout thinks. */
  private updateCellSize(childIndex: number): boolean {
    const { width, height } = this.getChildAt(childIndex)!;
    const row = this._firstRow + childIndex;
    const known = this._sizes.get(row) ?? this._usual;
    if (Math.abs(known.width - width) < 0.5 && Math.abs(known.height - height) < 0.5) return false;
    this._sizes.set(row, { width, height });
    return true;
  }

  /** Cells that fill the width of a column or the height of a row. */
  private fitCellSize({ width, height }: CellSize): CellSize {
    const { layout } = this._lines;
    if (!this._data?.autoFit) return { width, height };
    return {
      width: layout === 'column' ? (this.scrollPane?.viewWidth ?? this.width) : width,
      height: layout === 'row' ? (this.scrollPane?.viewHeight ?? this.height) : height,
    };
  }

  private render(index: number, cell: UIObject): void {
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

  private onCell(event: { type: string; currentTarget: unknown }): void {
    const item = (event.currentTarget as { owner: UIObject }).owner;
    const index = item.parent === this ? this.childIndexToItemIndex(this.getChildIndex(item)) : -1;
    if (index < 0) return;
    if (event.type === PointerType.CLICK) this.selection.selectByClick(index);
    this.fire(ITEM_EVENTS[event.type], { index, item } satisfies ItemEvent);
  }
}
