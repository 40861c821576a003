import type { UIListData, Vec2 } from './format';

export interface CellSize {
  width: number;
  height: number;
}

export interface ListLayoutOptions {
  layout: UIListData['layout'];
  /** Horizontal and vertical space between cells. */
  gap: Vec2;
  /** Cells per line. 0: as many as fit. */
  cellsPerLine: number;
  /** Size of the visible area. */
  view: CellSize;
  /** Position of content that is smaller than the view, as fractions of the free space. */
  align: Vec2;
}

type Offsets = Float64Array;

/**
 * Computes the positions of list cells. Cells are arranged in lines, and the list scrolls from line to line. In the
 * layout "page", every page counts as a line.
 */
export class ListLayout {
  /** True if the list scrolls vertically. */
  vertical = true;
  contentWidth = 0;
  contentHeight = 0;
  private _cellCount = 0;
  /** Index of the first cell of each line, then the number of cells. */
  private _firstCells = new Uint32Array(1);
  /** Start of each line, then the end of the last one. */
  private _lineStarts: Offsets = new Float64Array(1);
  private _lineCount = 0;
  private _xs: Offsets = new Float64Array(0);
  private _ys: Offsets = new Float64Array(0);
  private _alignOffset: Vec2 = [0, 0];

  /** Computes the layout. `sizes` contains the cells whose size isn't `defaultSize`. */
  update(
    count: number,
    options: ListLayoutOptions,
    defaultSize: CellSize,
    sizes: ReadonlyMap<number, CellSize>,
  ): void {
    this._cellCount = count;
    this.vertical = options.layout === 'column' || options.layout === 'flowRow';
    // The arrays are reused and have spare capacity, because every resized cell updates the layout.
    if (this._xs.length < count) {
      const capacity = Math.ceil(count * 1.5);
      this._xs = new Float64Array(capacity);
      this._ys = new Float64Array(capacity);
      this._firstCells = new Uint32Array(capacity + 1);
      this._lineStarts = new Float64Array(capacity + 1);
    }
    if (options.layout === 'page') this.layOutPages(options, defaultSize);
    else this.layOutLines(options, defaultSize, sizes);
    const { view, align } = options;
    this._alignOffset = [
      Math.max(0, view.width - this.contentWidth) * align[0],
      Math.max(0, view.height - this.contentHeight) * align[1],
    ];
  }

  positionOf(index: number): Vec2 {
    return [this._xs[index] + this._alignOffset[0], this._ys[index] + this._alignOffset[1]];
  }

  /** Returns the range of cells between two scroll offsets. `end` is the index after the last one. */
  cellsInRange(from: number, to: number): [first: number, end: number] {
    const firstLine = this.lineAt(from);
    let endLine = firstLine;
    while (endLine < this._lineCount && this._lineStarts[endLine] < to) endLine++;
    return [this._firstCells[firstLine], this._firstCells[endLine]];
  }

  /** Returns the start of the line closest to a scroll offset. */
  nearestLine(offset: number): number {
    const lastLine = Math.max(0, this._lineCount - 1);
    const line = Math.min(this.lineAt(offset), lastLine);
    const start = this._lineStarts[line];
    if (line === lastLine) return start;
    const nextStart = this._lineStarts[line + 1];
    return nextStart - offset < offset - start ? nextStart : start;
  }

  /** Finds the line at a scroll offset by binary search. After the last line, returns the number of lines. */
  private lineAt(offset: number): number {
    let low = 0;
    let high = this._lineCount;
    while (low < high) {
      const mid = (low + high) >> 1;
      if (this._lineStarts[mid + 1] <= offset) low = mid + 1;
      else high = mid;
    }
    return low;
  }

  private layOutLines(
    options: ListLayoutOptions,
    defaultSize: CellSize,
    sizes: ReadonlyMap<number, CellSize>,
  ): void {
    const { vertical, _firstCells, _lineStarts } = this;
    const hasSingleCellLines = options.layout === 'column' || options.layout === 'row';
    /** 0: as many as fit. */
    const maxPerLine = hasSingleCellLines ? 1 : options.cellsPerLine;
    // The main axis is the scroll direction, the cross axis runs along a line.
    const [crossGap, mainGap] = vertical ? options.gap : [options.gap[1], options.gap[0]];
    const [crossPositions, mainPositions] = vertical ? [this._xs, this._ys] : [this._ys, this._xs];
    // 0.5 px more, so that rounding errors don't wrap a line.
    const availableLength = (vertical ? options.view.width : options.view.height) + 0.5;
    let line = 0;
    let cellsInLine = 0;
    /** Position of the next cell within the line. */
    let crossOffset = 0;
    /** Start of the line. */
    let mainOffset = 0;
    /** Length of the line's largest cell in the scroll direction. */
    let thickness = 0;
    /** Length of the longest line. */
    let maxLength = 0;
    _firstCells[0] = 0;
    _lineStarts[0] = 0;
    for (let i = 0; i < this._cellCount; i++) {
      const size = (sizes.size > 0 && sizes.get(i)) || defaultSize;
      const length = vertical ? size.width : size.height;
      const isLineFull =
        maxPerLine > 0
          ? cellsInLine >= maxPerLine
          : cellsInLine > 0 && crossOffset + length > availableLength;
      if (isLineFull) {
        mainOffset += thickness + mainGap;
        _firstCells[++line] = i;
        _lineStarts[line] = mainOffset;
        cellsInLine = 0;
        crossOffset = 0;
        thickness = 0;
      }
      crossPositions[i] = crossOffset;
      mainPositions[i] = mainOffset;
      maxLength = Math.max(maxLength, crossOffset + length);
      thickness = Math.max(thickness, vertical ? size.height : size.width);
      crossOffset += length + crossGap;
      cellsInLine++;
    }
    this._lineCount = this._cellCount > 0 ? line + 1 : 0;
    _firstCells[this._lineCount] = this._cellCount;
    _lineStarts[this._lineCount] = mainOffset + thickness + mainGap;
    const mainLength = mainOffset + thickness;
    [this.contentWidth, this.contentHeight] = vertical ? [maxLength, mainLength] : [mainLength, maxLength];
  }

  /** Pages are as wide as the view, and contain as many cells as fit. */
  private layOutPages({ gap, cellsPerLine, view }: ListLayoutOptions, { width, height }: CellSize): void {
    const countFitting = (space: number, length: number, gapLength: number): number =>
      Math.max(1, Math.floor((space + gapLength + 0.5) / Math.max(1, length + gapLength)));
    const columns = cellsPerLine || countFitting(view.width, width, gap[0]);
    const perPage = columns * countFitting(view.height, height, gap[1]);
    for (let i = 0; i < this._cellCount; i++) {
      const indexOnPage = i % perPage;
      this._xs[i] = Math.floor(i / perPage) * view.width + (indexOnPage % columns) * (width + gap[0]);
      this._ys[i] = Math.floor(indexOnPage / columns) * (height + gap[1]);
    }
    this._lineCount = Math.ceil(this._cellCount / perPage);
    for (let page = 0; page <= this._lineCount; page++) {
      this._firstCells[page] = Math.min(this._cellCount, page * perPage);
      this._lineStarts[page] = page * view.width;
    }
    this.contentWidth = this._lineCount * view.width;
    this.contentHeight = view.height;
  }
}
