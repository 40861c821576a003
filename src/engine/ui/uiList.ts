// A list of equal cells. A virtual list creates only the cells that are seen and reuses them while it scrolls.

import { PointerType } from '../display/pointer';
import type { ChildData, ListChild } from './format';
import { type CellSize, ListLayout } from './listLayout';
import { ListSelection } from './listSelection';
import { ScrollEvent } from './scrollPane';
import { UIButton } from './uiButton';
import { UIComponent } from './uiComponent';
import { UIFactory } from './uiFactory';
import type { UIObject } from './uiObject';

export const CLICK_ITEM = 'clickItem';
export const PRESS_ITEM = 'pressItem';
export const RELEASE_ITEM = 'releaseItem';

export interface ItemEvent {
  index: number;
  item: UIObject;
}

export class UIList extends UIComponent {
  defaultItem = '';
  /** Draws row `index` into a cell. */
  itemRenderer: ((index: number, cell: any) => void) | null = null;
  /** Address of the cell for a row, where rows differ. */
  itemProvider: ((index: number) => string) | null = null;
  readonly selection = new ListSelection(this);
  private _data: ListChild | null = null;
  private _virtual = false;
  private _count = 0;
  private readonly _layout = new ListLayout();
  private readonly _cells = new Map<number, UIComponent>();
  private readonly _pool = new Map<string, UIComponent[]>();
  private readonly _sizes = new Map<number, CellSize>();
  private _cellSize: CellSize = { width: 0, height: 0 };
  private _lines: Partial<Pick<ListChild, 'layout' | 'gap' | 'perLine'>> = {};
  private _arranging = false;

  override setup(data: ChildData): void {
    const list = data as ListChild;
    this._data = list;
    this.defaultItem = list.item;
    this.selection.mode = list.selection ?? 'single';
    super.setup(data);
    if (list.overflow === 'scroll' || (list.scroll && !list.overflow)) {
      this.setupScroll({
        direction: this.vertical ? 'vertical' : 'horizontal',
        margin: list.margin,
        ...list.scroll,
      });
      this.on(ScrollEvent.SCROLL, this.onScroll, this);
    } else if (list.overflow === 'hidden') this.clip();
    for (const cell of list.cells ?? []) {
      const made = this.addItemFromPool(cell.item);
      if (!made) continue;
      made.name = cell.name ?? '';
      if (cell.title !== undefined) made.text = cell.title;
      if (cell.icon !== undefined) made.icon = cell.icon;
      if (made instanceof UIButton && cell.selectedIcon) made.selectedIcon = cell.selectedIcon;
      for (const [name, page] of Object.entries(cell.pages ?? {})) {
        const controller = made.getController(name);
        if (controller) controller.selectedIndex = page;
      }
    }
  }

  get vertical(): boolean {
    const layout = this._lines.layout ?? this._data?.layout ?? 'column';
    return layout !== 'row' && layout !== 'flowColumn';
  }

  /** Changes the arrangement that the package gave. */
  setLines(lines: Partial<Pick<ListChild, 'layout' | 'gap' | 'perLine'>>): void {
    Object.assign(this._lines, lines);
    this.arrange();
  }

  get numItems(): number {
    return this._virtual ? this._count : this.numChildren;
  }
  /** Setting it draws every row anew. */
  set numItems(count: number) {
    const next = Math.max(0, Math.floor(count) || 0);
    this._count = next;
    this.selection.limit(next);
    if (this._virtual) {
      for (const index of this._sizes.keys()) if (index >= next) this._sizes.delete(index);
      this.refreshVirtualList();
      return;
    }
    while (this.numChildren > next) this.toPool(this.numChildren - 1);
    while (this.numChildren < next) if (!this.addItemFromPool(this.itemProvider?.(this.numChildren))) break;
    for (let i = 0; i < this.numChildren; i++) this.render(i, this.getChildAt(i) as UIComponent);
    this.arrange();
  }

  /** Rows without cells of their own; the list must scroll for it. */
  setVirtual(): void {
    if (this._virtual || !this.scrollPane) return;
    this._virtual = true;
    this._count = this.numChildren;
    while (this.numChildren > 0) this.toPool(this.numChildren - 1);
    this.refreshVirtualList();
  }
  get isVirtual(): boolean {
    return this._virtual;
  }

  /** Draws the visible rows anew and lays all out again. */
  refreshVirtualList(): void {
    if (!this._virtual) return;
    this.measureCell();
    this.layOut();
    this.showVisible(true);
  }

  addItemFromPool(url?: string): UIComponent | null {
    const cell = this.fromPool(url || this.defaultItem);
    if (cell) this.addChild(cell);
    return cell;
  }

  removeChildrenToPool(): void {
    while (this.numChildren > 0) this.toPool(this.numChildren - 1);
    this._cells.clear();
    this._count = 0;
  }

  childIndexToItemIndex(childIndex: number): number {
    if (!this._virtual) return childIndex;
    const child = this.getChildAt(childIndex);
    for (const [index, cell] of this._cells) if (cell === child) return index;
    return -1;
  }
  itemIndexToChildIndex(itemIndex: number): number {
    if (!this._virtual) return itemIndex;
    const cell = this._cells.get(itemIndex);
    return cell ? this.getChildIndex(cell) : -1;
  }
  /** The cell that shows a row now, or null. */
  getCell(itemIndex: number): UIComponent | null {
    return this._virtual
      ? (this._cells.get(itemIndex) ?? null)
      : (this.getChildAt(itemIndex) as UIComponent | null);
  }

  get selectedIndex(): number {
    return this.selection.first;
  }
  set selectedIndex(index: number) {
    this.selection.only(index);
  }

  scrollToView(index: number, animated = false, first = false): void {
    if (!this.scrollPane || index < 0 || index >= this.numItems) return;
    const [x, y] = this._layout.place(index);
    const size = this._sizes.get(index) ?? this._cellSize;
    this.scrollPane.scrollToView(x, y, size.width, size.height, animated, first);
  }

  /** As high (or wide) as so many rows need, at least `least`. */
  resizeToFit(count = Number.POSITIVE_INFINITY, least = 0): void {
    if (count < this.numItems) {
      const [x, y] = this._layout.place(count);
      if (this.vertical) this.height = Math.max(least, y - this.shape().gapY);
      else this.width = Math.max(least, x - this.shape().gapX);
    } else if (this.vertical) this.height = Math.max(least, this._layout.contentHeight);
    else this.width = Math.max(least, this._layout.contentWidth);
  }

  override childMoved(child: UIObject): void {
    if (this._arranging || this.underConstruct) return;
    if (!this._virtual) this.arrange();
    else if (this._cells.size > 0 && !child.isDisposed) this.cellResized(child);
  }

  override contentSize(): [number, number] {
    return [this._layout.contentWidth, this._layout.contentHeight];
  }

  override dispose(): void {
    for (const cells of this._pool.values()) for (const cell of cells) cell.dispose();
    this._pool.clear();
    super.dispose();
  }

  protected override handleSizeChanged(): void {
    super.handleSizeChanged();
    if (!this._data || this._arranging) return;
    if (this._virtual) this.refreshVirtualList();
    else this.arrange();
  }

  private shape() {
    const [gapX, gapY] = this._lines.gap ?? this._data?.gap ?? [0, 0];
    return {
      layout: this._lines.layout ?? this._data?.layout ?? 'column',
      gapX,
      gapY,
      perLine: this._lines.perLine ?? this._data?.perLine ?? 0,
      viewWidth: this.scrollPane?.viewWidth ?? this.width,
      viewHeight: this.scrollPane?.viewHeight ?? this.height,
    };
  }

  private layOut(): void {
    this._layout.update(this.numItems, this.shape(), this._cellSize, this._sizes);
    this.scrollPane?.setContentSize(this._layout.contentWidth, this._layout.contentHeight);
  }

  /** Places all cells of a list that has one for each row. */
  private arrange(): void {
    if (this._virtual || this._arranging || !this._data) return;
    this._arranging = true;
    this._sizes.clear();
    const shown = this.children.filter((child) => child.finalVisible);
    this._cellSize = { width: 0, height: 0 };
    for (const child of shown) {
      this._cellSize.width = Math.max(this._cellSize.width, child.width);
      this._cellSize.height = Math.max(this._cellSize.height, child.height);
    }
    for (const [i, child] of shown.entries())
      this._sizes.set(i, { width: child.width, height: child.height });
    this._layout.update(shown.length, this.shape(), this._cellSize, this._sizes);
    const [left, top] = this.margins(shown.length);
    shown.forEach((child, i) => {
      const [x, y] = this._layout.place(i);
      child.setXY(left + x, top + y);
    });
    this.scrollPane?.setContentSize(this._layout.contentWidth, this._layout.contentHeight);
    this._arranging = false;
  }

  /** Room before the cells of a list that is larger than its content. */
  private margins(count: number): [number, number] {
    const share = { left: 0, top: 0, center: 0.5, middle: 0.5, right: 1, bottom: 1 };
    const data = this._data!;
    if (count === 0) return [0, 0];
    const { viewWidth, viewHeight } = this.shape();
    return [
      Math.max(0, viewWidth - this._layout.contentWidth) * share[data.align ?? 'left'],
      Math.max(0, viewHeight - this._layout.contentHeight) * share[data.valign ?? 'top'],
    ];
  }

  private onScroll(): void {
    if (this._virtual) this.showVisible(false);
  }

  private showVisible(renderAll: boolean): void {
    const pane = this.scrollPane;
    if (!pane || this._arranging) return;
    this._arranging = true;
    const from = this.vertical ? pane.posY : pane.posX;
    const view = this.vertical ? pane.viewHeight : pane.viewWidth;
    // A rendered cell may turn out higher than thought: then there is another round with the true sizes.
    for (let round = 0; round < 8; round++) {
      const [first, last] = this._layout.between(from, from + view, this._count);
      for (const [index, cell] of [...this._cells]) {
        if (index >= first && index < last) continue;
        this._cells.delete(index);
        this.park(cell);
      }
      let resized = false;
      for (let index = first; index < last; index++) {
        let cell = this._cells.get(index) ?? null;
        const fresh = !cell;
        if (!cell) {
          cell = this.fromPool(this.itemProvider?.(index) || this.defaultItem);
          if (!cell) break;
          this._cells.set(index, cell);
          this.addChild(cell);
        }
        if (fresh || (renderAll && round === 0)) this.render(index, cell);
        resized = this.noteSize(index, cell) || resized;
      }
      if (!resized) break;
      this.layOut();
    }
    for (const [index, cell] of this._cells) cell.setXY(...this._layout.place(index));
    this._arranging = false;
  }

  private cellResized(child: UIObject): void {
    for (const [index, cell] of this._cells) {
      if (cell !== child || !this.noteSize(index, cell)) continue;
      this.layOut();
      this.showVisible(false);
      return;
    }
  }

  private noteSize(index: number, cell: UIComponent): boolean {
    const known = this._sizes.get(index) ?? this._cellSize;
    if (Math.abs(known.width - cell.width) < 0.5 && Math.abs(known.height - cell.height) < 0.5) return false;
    this._sizes.set(index, { width: cell.width, height: cell.height });
    return true;
  }

  private measureCell(): void {
    if (this._cellSize.width > 0) return;
    const cell = this.fromPool(this.defaultItem);
    if (!cell) return;
    this._cellSize = { width: cell.sourceWidth, height: cell.sourceHeight };
    this.park(cell);
  }

  private render(index: number, cell: UIComponent): void {
    this.selection.mark(index, cell);
    this.itemRenderer?.(index, cell);
  }

  private fromPool(url: string): UIComponent | null {
    const parked = this._pool.get(url)?.pop();
    const cell = parked ?? UIFactory.createObjectFromURL(url);
    if (!cell || parked) return cell;
    cell.data = null;
    if (cell instanceof UIButton && this.selection.mode !== 'none') cell.changeStateOnClick = false;
    this._addresses.set(cell, url);
    cell.on(PointerType.CLICK, () => this.cellEvent(CLICK_ITEM, cell));
    cell.on(PointerType.DOWN, () => this.cellEvent(PRESS_ITEM, cell));
    cell.on(PointerType.UP, () => this.cellEvent(RELEASE_ITEM, cell));
    return cell;
  }
  private readonly _addresses = new WeakMap<UIComponent, string>();

  private toPool(childIndex: number): void {
    this.park(this.getChildAt(childIndex) as UIComponent);
  }

  private park(cell: UIComponent): void {
    const url = this._addresses.get(cell);
    this.removeChild(cell);
    if (!url) return;
    const parked = this._pool.get(url);
    if (parked) parked.push(cell);
    else this._pool.set(url, [cell]);
  }

  private cellEvent(type: string, item: UIComponent): void {
    const index = this.childIndexToItemIndex(this.getChildIndex(item));
    if (index < 0) return;
    if (type === CLICK_ITEM) this.selection.clicked(index);
    this.fire(type, { index, item } satisfies ItemEvent);
  }
}
