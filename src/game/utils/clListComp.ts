import type { AppEvent } from '../../base/events';
import { type PointerData, PointerType } from '../../engine/display/pointer';
import { ScrollEvent } from '../../engine/ui/scrollPane';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { ItemEvent, UIList } from '../../engine/ui/uiList';
import { LayerManager } from '../../framework/panels/layerManager';
import { Tween } from '../../framework/utils/tween';

export type RenderCell<Data, Cell> = (data: Data, cell: Cell, index: number, count: number) => void;
type CellCallback<Data, Cell> = (
  data: Data,
  cell: Cell,
  index: number,
  event?: AppEvent<PointerData>,
) => void;

/** Event that the tutorial fires on the list's display object to click a row. */
export const GEVT_CLICK_ITEM = 'GEVT_CLICK_ITEM';

declare module '../../engine/display/nodeEvents' {
  interface NodeEvents {
    /** Index of the row. */
    GEVT_CLICK_ITEM: number;
  }
}

/** Shows records in a list component, and reports taps on its rows. Scrolling doesn't count as a tap. */
export class CL_ListComp<Data = unknown, Cell extends UIComponent = UIComponent> {
  protected _data: readonly Data[];
  /** False after the list was scrolled, until the next touch. */
  private _enableClick = true;
  // Declared as methods, so that a list can be stored without the type of its cells: `CL_ListComp<BonusItem>`.
  private _renderCb?(...args: Parameters<RenderCell<Data, Cell>>): void;
  private _clickCb?(...args: Parameters<CellCallback<Data, Cell>>): void;
  private _downCb?(...args: Parameters<CellCallback<Data, Cell>>): void;
  private _upCb?(...args: Parameters<CellCallback<Data, Cell>>): void;
  private readonly _isVirtual: boolean;
  /** Keys of the records that the cells show. */
  private readonly _keysByCell = new WeakMap<UIComponent, unknown>();
  /** By default, the key is the record's ID, or the record itself if it isn't an object. */
  private _keyOf = (record: Data): unknown => {
    if (typeof record !== 'object') return record;
    const { uid, id } = (record ?? {}) as { uid?: unknown; id?: unknown };
    return uid ?? id;
  };

  constructor(
    protected _owner: UIList<Cell>,
    data: readonly Data[] | null,
    private readonly _caller: unknown,
    renderCb: RenderCell<Data, Cell> | null = null,
    virtual = true,
  ) {
    this._data = data ?? [];
    if (renderCb) this._renderCb = renderCb;
    this._isVirtual = virtual && Boolean(_owner.scrollPane);
    if (this._isVirtual) _owner.setVirtual();
    _owner.itemRenderer = (index, cell) => this.renderItem(index, cell);
    _owner.on(PointerType.DOWN, () => {
      this._enableClick = true;
    });
    _owner.on(ScrollEvent.SCROLL, () => {
      this._enableClick = false;
    });
    const notify = (callback: typeof this._clickCb, { index, item, event }: ItemEvent): void =>
      callback?.call(_caller, this._data[index], item as Cell, index, event);
    _owner.on('clickItem', ({ data }) => {
      if (this._enableClick) notify(this._clickCb, data);
    });
    _owner.on('pressItem', ({ data }) => notify(this._downCb, data));
    _owner.on('releaseItem', ({ data }) => notify(this._upCb, data));
    // Sent by the tutorial. Taps of the player arrive as `clickItem`.
    _owner.displayObject.on(GEVT_CLICK_ITEM, ({ data }) => this.selected(data));
    _owner.numItems = this._data.length;
  }

  get owner(): UIList<Cell> {
    return this._owner;
  }
  get data(): readonly Data[] {
    return this._data;
  }
  get selectedIndex(): number {
    return this._owner.selectedIndex;
  }
  /** Record of the selected row. */
  get curData(): Data | undefined {
    return this._data[this.selectedIndex];
  }

  /**
   * Sets a key for records without an ID, whose rows move after a tap. The second half of a double tap is then ignored if
   * another record has taken the place of the first.
   */
  keyedBy(keyOf: (record: Data) => unknown): this {
    this._keyOf = keyOf;
    return this;
  }
  onClick(callback: CellCallback<Data, Cell>): this {
    this._clickCb = callback;
    return this;
  }
  onDown(callback: CellCallback<Data, Cell>): this {
    this._downCb = callback;
    return this;
  }
  onUp(callback: CellCallback<Data, Cell>): this {
    this._upCb = callback;
    return this;
  }

  refresh(data: readonly Data[] | null = this._data): this {
    this._data = data ?? [];
    this._owner.numItems = this._data.length;
    return this;
  }

  /** Selects a row and calls the click callback, unlike `select`. */
  selected(index: number, scroll = false, cell = this._owner.getCell(index) as Cell | null): void {
    if (!this.select(index, scroll)) return;
    this._clickCb?.call(this._caller, this._data[index], cell!, index);
  }
  /** Selects a row without calling back. Returns false if it doesn't exist. */
  select(index: number, scroll = false): boolean {
    // `!(…)` is also true for NaN.
    if (!(index < this._owner.numItems)) {
      console.error('所选索引超出列表限制');
      return false;
    }
    this._owner.selectedIndex = index;
    if (scroll) this._owner.scrollToView(index, true);
    return true;
  }
  scrollTo(index: number, animated = false, alignToStart = false): void {
    if (index < this._owner.numItems) this._owner.scrollToView(index, animated, alignToStart);
    else console.error('滚动索引超出列表限制');
  }

  getItemCells(): Cell[] {
    return [...this._owner.children] as Cell[];
  }

  dispose(): void {
    this._data = [];
    this._owner.dispose();
  }
  hasDisposed(): boolean {
    return this._owner.isDisposed;
  }

  protected renderItem(index: number, cell: Cell): void {
    const record = this._data[index];
    const key = this._keyOf(record);
    // The cell shows another record now, so ignore a tap that began on the previous one.
    if (key !== this._keysByCell.get(cell)) LayerManager.instance.stage.pointer.invalidateTarget(cell.node);
    this._keysByCell.set(cell, key);
    this._renderCb?.call(this._caller, record, cell, index, this._data.length);
  }
  /** Returns true if less than half of the records stay the same. */
  protected isReplaced(data: readonly Data[]): boolean {
    const oldKeys = new Set(this._data.map(this._keyOf));
    const sharedRecords = data.filter((record) => oldKeys.has(this._keyOf(record)));
    return 2 * sharedRecords.length < Math.max(this._data.length, data.length);
  }

  // All below is unused so far, meant for lists that update single cells, or access one.
  get enableClick(): boolean {
    return this._enableClick;
  }
  forceRefresh(count: number, data: readonly Data[]): void {
    this._data = data;
    this._owner.numItems = count;
  }
  /** Updates the cells in place. Does nothing if the number of records has changed. */
  refreshItems(data: readonly Data[], updateCell: (data: Data, cell: Cell) => void): void {
    if (this._data.length === 0 || data.length !== this._data.length) return;
    this._data = data;
    for (const [childIndex, cell] of this.getItemCells().entries()) {
      const index = this._owner.childIndexToItemIndex(childIndex);
      if (index >= 0 && index < data.length) updateCell(data[index], cell);
    }
  }
  scrollOffset(y: number, x = 0, animated = true): void {
    const pane = this._owner.scrollPane;
    pane?.setPos(x || pane.posX, y, animated);
  }
  /** Returns the cell of a row. Virtual lists return undefined, because they reuse cells for other rows. */
  getItemCell(index: number): Cell | undefined {
    return this._isVirtual ? undefined : this.getItemCells()[index];
  }
  /** Returns the record of a row. Only for virtual lists, where `getItemCell` returns nothing. */
  getItemData(index: number): Data | undefined {
    return this._isVirtual ? this._data[index] : undefined;
  }
}

export const ListAniType = { PopUp: 0, RightFly: 1 } as const;
/** Delay before the first cell appears. */
const FIRST_DELAY_MS = 80;

/**
 * List whose cells appear one by one when it opens, and when most of its records change. Smaller changes are shown
 * without animation.
 */
export class CL_AListComp<Data = unknown, Cell extends UIComponent = UIComponent> extends CL_ListComp<
  Data,
  Cell
> {
  /** Duration of a cell's animation, in ms. */
  private _aniTime = 180;
  /** Delay until the next cell starts. */
  private _nextCellDelayMs = 15;
  private _pivot: [number, number] = [0.5, 0.5];
  /** Position and scale of a cell after the animation. */
  private _finalState: { x: number; scaleX: number; scaleY: number } | null = null;
  /** Next row to appear. Rows from here on are hidden. Infinity while no animation runs. */
  private _nextIndex = Number.POSITIVE_INFINITY;
  /** Target of the tween that waits between cells. It has no properties to animate. */
  private readonly _timer = {};

  constructor(
    owner: UIList<Cell>,
    data: readonly Data[] | null,
    caller: unknown,
    renderCb: RenderCell<Data, Cell> | null = null,
    virtual = true,
    private _aniType: number | null = ListAniType.PopUp,
  ) {
    super(owner, data, caller, renderCb, virtual);
  }

  override refresh(data: readonly Data[] | null = this._data): this {
    const isReplaced = this.isReplaced(data ?? []);
    super.refresh(data);
    if (isReplaced && this._aniType !== null) this.playListAni(this._aniType);
    return this;
  }

  playListAni(kind: number, duration = 180, delay = 15, pivotX = 0.5, pivotY = 0.5): void {
    if (this.getItemCells().length === 0) return;
    const firstCell = this.getItemCells()[0];
    this._finalState ??= { x: firstCell.x, scaleX: firstCell.scaleX, scaleY: firstCell.scaleY };
    this._nextIndex = 0;
    this._aniType = kind;
    this._aniTime = duration;
    this._nextCellDelayMs = delay;
    this._pivot = [pivotX, pivotY];
    Tween.removeTweens(this._timer);
    for (const cell of this.getItemCells()) this.hide(cell);
    Tween.get(this._timer).wait(FIRST_DELAY_MS).call(this.showNextCell, this);
  }

  override dispose(): void {
    Tween.removeTweens(this._timer);
    for (const cell of this.getItemCells()) Tween.removeTweens(cell);
    super.dispose();
  }

  protected override renderItem(index: number, cell: Cell): void {
    super.renderItem(index, cell);
    if (index >= this._nextIndex) this.hide(cell);
    else if (this._finalState && this._aniType === ListAniType.PopUp)
      cell.setScale(this._finalState.scaleX, this._finalState.scaleY);
    else if (this._finalState) cell.x = this._finalState.x;
  }

  private showNextCell(): void {
    const cell = this.owner.getCell(this._nextIndex++) as Cell | null;
    if (cell) this.animateCell(cell);
    if (this._nextIndex < this.owner.numItems)
      Tween.get(this._timer).wait(this._nextCellDelayMs).call(this.showNextCell, this);
    else this._nextIndex = Number.POSITIVE_INFINITY;
  }
  /** Hides a cell by its scale or position, which `animateCell` then changes. So it must be `visible`. */
  private hide(cell: Cell): void {
    Tween.removeTweens(cell);
    cell.visible = true;
    cell.setPivot(...this._pivot);
    if (this._aniType === ListAniType.PopUp) cell.setScale(0, 0);
    else cell.x = this.owner.width + cell.width * this._pivot[0];
  }
  private animateCell(cell: Cell): void {
    const { x, scaleX, scaleY } = this._finalState!;
    const tween = Tween.get<UIComponent>(cell);
    if (this._aniType === ListAniType.PopUp) {
      cell.setScale(0.6 * scaleX, 0.6 * scaleY);
      tween
        .to({ scaleX: scaleX + 0.1, scaleY: scaleY + 0.1 }, 0.4 * this._aniTime)
        .to({ scaleX, scaleY }, 0.6 * this._aniTime);
    } else {
      tween.to({ x: x - 20 }, 0.8 * this._aniTime).to({ x }, 0.2 * this._aniTime);
    }
  }
}
