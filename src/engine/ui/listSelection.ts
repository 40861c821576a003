import type { UIListData } from './format';
import { UIButton } from './uiButton';
import type { UIList } from './uiList';
import type { UIObject } from './uiObject';

/** Selected rows of a list. Cells that are buttons show whether they are selected. */
export class ListSelection {
  mode: NonNullable<UIListData['selection']> = 'single';
  private readonly _selectedRows = new Set<number>();

  constructor(private readonly _list: UIList) {}

  get firstIndex(): number {
    return this._selectedRows.size > 0 ? Math.min(...this._selectedRows) : -1;
  }
  get allIndexes(): number[] {
    return [...this._selectedRows].sort((a, b) => a - b);
  }
  has(index: number): boolean {
    return this._selectedRows.has(index);
  }

  selectByClick(index: number): void {
    if (this.mode === 'none') return;
    if (this.mode === 'single') this.selectOnly(index);
    else this.setSelected(index, !this._selectedRows.has(index));
  }

  /** Selects only this row. An invalid index clears the selection. */
  selectOnly(index: number): void {
    for (const row of [...this._selectedRows]) if (row !== index) this.setSelected(row, false);
    if (index >= 0 && index < this._list.numItems) this.setSelected(index, true);
  }

  setSelected(index: number, isSelected: boolean): void {
    if (isSelected) this._selectedRows.add(index);
    else this._selectedRows.delete(index);
    this.showSelected(index, this._list.getCell(index));
  }

  clear(): void {
    this.selectOnly(-1);
  }

  showSelected(index: number, cell: UIObject | null): void {
    if (this.mode !== 'none' && cell instanceof UIButton) cell.selected = this._selectedRows.has(index);
  }

  /** Deselects rows that don't exist any more. */
  deselectFrom(count: number): void {
    for (const row of [...this._selectedRows]) if (row >= count) this._selectedRows.delete(row);
  }
}
