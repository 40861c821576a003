// Where the cells of a list lie. Cells stand in lines of one or more; lines follow one another along the main axis.

import type { ListChild } from './format';

export interface CellSize {
  width: number;
  height: number;
}

export interface ListShape {
  layout: ListChild['layout'];
  /** Between cells of a line and between lines, across and down. */
  gapX: number;
  gapY: number;
  perLine: number;
  viewWidth: number;
  viewHeight: number;
}

export class ListLayout {
  /** Lines run down the list (column, flowRow) or to the right. */
  vertical = true;
  perLine = 1;
  lineCount = 0;
  contentWidth = 0;
  contentHeight = 0;
  /** Start of each line along the main axis, and of the end behind the last one. */
  private _starts = new Float64Array(1);
  private _shape!: ListShape;
  private _cell!: CellSize;

  /** `sizes` holds cells that differ from `cell`, the size of all others. */
  update(count: number, shape: ListShape, cell: CellSize, sizes: ReadonlyMap<number, CellSize>): void {
    this._shape = shape;
    this._cell = cell;
    const { layout, gapX, gapY } = shape;
    this.vertical = layout === 'column' || layout === 'flowRow' || layout === 'page';
    const most = (view: number, length: number, gap: number): number =>
      Math.max(1, Math.floor((view + gap + 0.5) / Math.max(1, length + gap)));
    this.perLine =
      layout === 'column' || layout === 'row'
        ? 1
        : shape.perLine ||
          (this.vertical
            ? most(shape.viewWidth, cell.width, gapX)
            : most(shape.viewHeight, cell.height, gapY));
    this.lineCount = Math.ceil(count / this.perLine);
    const gap = this.vertical ? gapY : gapX;
    const usual = this.vertical ? cell.height : cell.width;
    const starts = new Float64Array(this.lineCount + 1);
    const special = new Map<number, number>();
    for (const [index, size] of sizes) {
      if (index >= count) continue;
      const line = Math.floor(index / this.perLine);
      const length = this.vertical ? size.height : size.width;
      special.set(line, Math.max(special.get(line) ?? 0, length));
    }
    for (let line = 0; line < this.lineCount; line++)
      starts[line + 1] = starts[line] + (special.get(line) ?? usual) + gap;
    this._starts = starts;
    const main = Math.max(0, starts[this.lineCount] - (this.lineCount > 0 ? gap : 0));
    const inLine = Math.min(count, this.perLine);
    const across =
      inLine * (this.vertical ? cell.width + gapX : cell.height + gapY) - (this.vertical ? gapX : gapY);
    this.contentWidth = this.vertical ? Math.max(0, across) : main;
    this.contentHeight = this.vertical ? main : Math.max(0, across);
  }

  place(index: number): [number, number] {
    const line = Math.floor(index / this.perLine);
    const column = index % this.perLine;
    const start = this._starts[line] ?? 0;
    const { gapX, gapY } = this._shape;
    return this.vertical
      ? [column * (this._cell.width + gapX), start]
      : [start, column * (this._cell.height + gapY)];
  }

  /** First and last cell (exclusive) between two places of the main axis. */
  between(from: number, to: number, count: number): [number, number] {
    let first = this.lineAt(from);
    let last = first;
    while (last < this.lineCount && this._starts[last] < to) last++;
    first = Math.max(0, Math.min(first, this.lineCount));
    return [first * this.perLine, Math.min(count, last * this.perLine)];
  }

  private lineAt(place: number): number {
    let low = 0;
    let high = this.lineCount;
    while (low < high) {
      const mid = (low + high) >> 1;
      if (this._starts[mid + 1] <= place) low = mid + 1;
      else high = mid;
    }
    return low;
  }
}
