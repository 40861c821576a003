// Where the cells of a list lie. Cells stand in lines of one or more; the lines follow one another in the direction in
// which the list scrolls. On pages, a page takes the place of a line.

import type { ListChild, XY } from './format';

export interface CellSize {
  width: number;
  height: number;
}

export interface ListShape {
  layout: ListChild['layout'];
  /** Between cells, across and down. */
  gap: XY;
  /** Cells in a line; 0: as many as fit. */
  perLine: number;
  view: CellSize;
  /** Where content stands that is smaller than the view, as shares of the free room. */
  align: XY;
}

/** Starts of cells or lines one behind another; the last number is the end. */
type Offsets = Float64Array;

export class ListLayout {
  /** Lines run down the list, else to the right. */
  vertical = true;
  contentWidth = 0;
  contentHeight = 0;
  private _count = 0;
  /** First cell of each line. */
  private _first = new Uint32Array(1);
  private _lines: Offsets = new Float64Array(1);
  private _lineCount = 0;
  private _xs: Offsets = new Float64Array(0);
  private _ys: Offsets = new Float64Array(0);
  private _spare: XY = [0, 0];

  /** `sizes` holds cells that differ from `usual`, the size of all others. */
  update(count: number, shape: ListShape, usual: CellSize, sizes: ReadonlyMap<number, CellSize>): void {
    this._count = count;
    this.vertical = shape.layout === 'column' || shape.layout === 'flowRow';
    if (this._xs.length < count) {
      const room = Math.ceil(count * 1.5);
      this._xs = new Float64Array(room);
      this._ys = new Float64Array(room);
      this._first = new Uint32Array(room + 1);
      this._lines = new Float64Array(room + 1);
    }
    if (shape.layout === 'page') this.pages(shape, usual);
    else this.lines(shape, usual, sizes);
    const { view, align } = shape;
    this._spare = [
      Math.max(0, view.width - this.contentWidth) * align[0],
      Math.max(0, view.height - this.contentHeight) * align[1],
    ];
  }

  positionOf(index: number): XY {
    return [this._xs[index] + this._spare[0], this._ys[index] + this._spare[1]];
  }

  /** First and last cell (exclusive) between two places in the direction of the lines. */
  cellsInRange(from: number, to: number): [number, number] {
    const begin = this.lineAt(from);
    let end = begin;
    while (end < this._lineCount && this._lines[end] < to) end++;
    return [this._first[begin], this._first[end]];
  }

  /** The beginning of the line that lies nearest. */
  nearestLine(at: number): number {
    const line = Math.min(this.lineAt(at), Math.max(0, this._lineCount - 1));
    const [start, end] = [this._lines[line], this._lines[line + 1]];
    return line + 1 < this._lineCount && end - at < at - start ? end : start;
  }

  private lineAt(place: number): number {
    let low = 0;
    let high = this._lineCount;
    while (low < high) {
      const mid = (low + high) >> 1;
      if (this._lines[mid + 1] <= place) low = mid + 1;
      else high = mid;
    }
    return low;
  }

  private lines(shape: ListShape, usual: CellSize, sizes: ReadonlyMap<number, CellSize>): void {
    const { vertical, _xs, _ys, _first, _lines } = this;
    const single = shape.layout === 'column' || shape.layout === 'row';
    const max = single ? 1 : shape.perLine || Number.POSITIVE_INFINITY;
    const room = (vertical ? shape.view.width : shape.view.height) + 0.5;
    const [gapAcross, gapAlong] = vertical ? shape.gap : [shape.gap[1], shape.gap[0]];
    let line = 0;
    let inLine = 0;
    let across = 0;
    let along = 0;
    let thick = 0;
    let widest = 0;
    _first[0] = 0;
    _lines[0] = 0;
    for (let i = 0; i < this._count; i++) {
      const size = (sizes.size > 0 && sizes.get(i)) || usual;
      const length = vertical ? size.width : size.height;
      if (inLine >= max || (inLine > 0 && max === Number.POSITIVE_INFINITY && across + length > room)) {
        along += thick + gapAlong;
        _first[++line] = i;
        _lines[line] = along;
        inLine = across = thick = 0;
      }
      if (vertical) {
        _xs[i] = across;
        _ys[i] = along;
      } else {
        _xs[i] = along;
        _ys[i] = across;
      }
      widest = Math.max(widest, across + length);
      thick = Math.max(thick, vertical ? size.height : size.width);
      across += length + gapAcross;
      inLine++;
    }
    this._lineCount = this._count > 0 ? line + 1 : 0;
    _first[this._lineCount] = this._count;
    _lines[this._lineCount] = along + thick + gapAlong;
    this.contentWidth = vertical ? widest : along + thick;
    this.contentHeight = vertical ? along + thick : widest;
  }

  /** Each page is as wide as the view and holds as many cells as fit. */
  private pages({ gap, perLine, view }: ListShape, { width, height }: CellSize): void {
    const mostIn = (room: number, length: number, between: number): number =>
      Math.max(1, Math.floor((room + between + 0.5) / Math.max(1, length + between)));
    const columns = perLine || mostIn(view.width, width, gap[0]);
    const perPage = columns * mostIn(view.height, height, gap[1]);
    for (let i = 0; i < this._count; i++) {
      const onPage = i % perPage;
      this._xs[i] = Math.floor(i / perPage) * view.width + (onPage % columns) * (width + gap[0]);
      this._ys[i] = Math.floor(onPage / columns) * (height + gap[1]);
    }
    this._lineCount = Math.ceil(this._count / perPage);
    for (let page = 0; page <= this._lineCount; page++) {
      this._first[page] = Math.min(this._count, page * perPage);
      this._lines[page] = page * view.width;
    }
    this.contentWidth = this._lineCount * view.width;
    this.contentHeight = view.height;
  }
}
