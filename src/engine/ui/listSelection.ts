import type { UIListData } from './format';
import { UIButton } from './uiButton';
import type { UIList } from './uiList';
import type { UIObject } from './uiObject';

/** Selected items of a list. Cells that are buttons show whether they are selected. */
export class ListSelection {
  mode: NonNullable<UIListData['selection']> = 'single';
  private readonly _selectedIndexes = new Set<number>();

  constructor(private readonly _list: UIList) {}

  get firstIndex(): number {
    return this._selectedIndexes.size > 0 ? Math.min(...this._selectedIndexes) : -1;
  }
  get allIndexes(): number[] {
    return [...this._selectedIndexes].sort((a, b) => a - b);
  }
  has(index: number): boolean {
    return this._selectedIndexes.has(index);
  }

  selectByClick(index: number): void {
    if (this.mode === 'none') return;
    if (this.mode === 'single') this.selectOnly(index);
    else this.setSelected(index, !this._selectedIndexes.has(index));
  }

  /** Selects only this item. An invalid index clears the selection. */
  selectOnly(index: number): void {
    for (const selectedIndex of [...this._selectedIndexes])
      if (selectedIndex !== index) this.setSelected(selectedIndex, false);
    if (index >= 0 && index < this._list.numItems) this.setSelected(index, true);
  }

  setSelected(index: number, isSelected: boolean): void {
    if (isSelected) this._selectedIndexes.add(index);
    else this._selectedIndexes.delete(index);
    this.showSelected(index, this._list.getCell(index));
  }

  clear(): void {
    this.selectOnly(-1);
  }

  showSelected(index: number, cell: UIObject | null): void {
    if (this.mode !== 'none' && cell instanceof UIButton) cell.selected = this._selectedIndexes.has(index);
  }

  /** Deselects items that don't exist any more. Needn't update their cells, because these are removed, too. */
  deselectFrom(count: number): void {
    for (const selectedIndex of [...this._selectedIndexes])
      if (selectedIndex >= count) this._selectedIndexes.delete(selectedIndex);
  }
}
