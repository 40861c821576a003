import type { ListChild } from './format';
import { UIButton } from './uiButton';
import type { UIList } from './uiList';
import type { UIObject } from './uiObject';

/** Which rows of a list are chosen; cells that are buttons show it. */
export class ListSelection {
  mode: NonNullable<ListChild['selection']> = 'single';
  private readonly _rows = new Set<number>();

  constructor(private readonly _list: UIList) {}

  get first(): number {
    return this._rows.size > 0 ? Math.min(...this._rows) : -1;
  }
  get all(): number[] {
    return [...this._rows].sort((a, b) => a - b);
  }
  has(index: number): boolean {
    return this._rows.has(index);
  }

  selectByClick(index: number): void {
    if (this.mode === 'none') return;
    if (this.mode === 'single') this.selectOnly(index);
    else this.set(index, !this._rows.has(index));
  }

  /** Chooses one row and nothing else; an index without a row chooses nothing. */
  selectOnly(index: number): void {
    for (const row of [...this._rows]) if (row !== index) this.set(row, false);
    if (index >= 0 && index < this._list.numItems) this.set(index, true);
  }

  set(index: number, on: boolean): void {
    if (on) this._rows.add(index);
    else this._rows.delete(index);
    this.showSelected(index, this._list.getCell(index));
  }

  clear(): void {
    this.selectOnly(-1);
  }

  showSelected(index: number, cell: UIObject | null): void {
    if (this.mode !== 'none' && cell instanceof UIButton) cell.selected = this._rows.has(index);
  }

  /** The list has become shorter. */
  limit(count: number): void {
    for (const row of [...this._rows]) if (row >= count) this._rows.delete(row);
  }
}
