// For screens that are created in code. Arranges children in a grid, row or column, and scales objects to the screen.

import { LayerManager } from '../../framework/panels/layerManager';

interface LayoutItem {
  x: number;
  y: number;
  width: number;
  height: number;
  scaleX: number;
  scaleY: number;
}
interface Container {
  readonly children: readonly LayoutItem[];
  width: number;
  height: number;
}
const Align = { START: 1, CENTER: 2 } as const;
/**
 * FIXED_GAP: cells with a fixed gap. EVEN_CENTERS: equal distances between the centres and edges. JUSTIFY: from edge to
 * edge.
 */
export const Distribution = { FIXED_GAP: 1, EVEN_CENTERS: 2, JUSTIFY: 3 } as const;

export interface LayoutOptions {
  view: Container;
  /** Cell size. Defaults to the size of the first child. */
  itemWidth?: number;
  itemHeight?: number;
  /** 1: fills rows first; other values: columns first. */
  direction?: number;
  /** Number of cells per row and per column. */
  lineNumX?: number;
  lineNumY?: number;
  /** Horizontal and vertical gap between cells. */
  deltX?: number;
  deltY?: number;
  /** Alignment of all cells in the view, see `Align`. Grids ignore it unless they have a fixed gap. */
  horizontalAlign?: number;
  verticalAlign?: number;
  /**
   * Horizontal and vertical distribution of the cells in a grid, see `Distribution`. `EVEN_CENTERS` and `JUSTIFY` only
   * support a single row or column.
   */
  rowAlign?: number;
  colAlign?: number;
  startX?: number;
  startY?: number;
}
const MAX_CELLS = 100;

/** One dimension of a grid: its columns or its rows. */
interface GridAxis {
  childCount: number;
  availableSize: number;
  cellSize: number;
  cellsPerLine: number;
  gap?: number;
  distribution?: number;
  align?: number;
}
/** Returns the x or y position of a cell. `index` is its column or row. */
function getCellOffset(index: number, axis: GridAxis): number {
  const { childCount, availableSize, cellSize, cellsPerLine, gap = 0, distribution, align } = axis;
  // The first two support only a single row or column, because they distribute all children.
  if (distribution === Distribution.EVEN_CENTERS)
    return (availableSize / (childCount + 1)) * (index + 1) - cellSize / 2;
  if (distribution === Distribution.JUSTIFY) {
    if (childCount <= 1) return (availableSize - cellSize) / 2;
    const justifiedGap = (availableSize - childCount * cellSize) / (childCount - 1);
    return index * (cellSize + justifiedGap);
  }
  const start = align === Align.CENTER ? getCenteredStart(availableSize, cellSize * cellsPerLine) : 0;
  return start + index * (cellSize + gap);
}

const sum = (values: number[]): number => values.reduce((total, value) => total + value, 0);
const widthOf = (child: LayoutItem): number => child.width * child.scaleX;
const heightOf = (child: LayoutItem): number => child.height * child.scaleY;
/** Centres the content, but never starts outside the view. `contentSize` doesn't include the gaps. */
const getCenteredStart = (availableSize: number, contentSize: number): number =>
  Math.max(0, (availableSize - contentSize) / 2);

function scaleToFit(
  object: LayoutItem,
  chooseFactor: (a: number, b: number) => number,
  width = LayerManager.instance.logicWidth,
  height = LayerManager.instance.logicHeight,
  mustResize = false,
): void {
  const factor = chooseFactor(width / object.width, height / object.height);
  if (mustResize) {
    object.width *= factor;
    object.height *= factor;
  } else object.scaleX = object.scaleY = factor;
}

export const LayoutUtils = {
  addTileLayout(options: LayoutOptions): void {
    const { view } = options;
    const { children } = view;
    const columnCount = options.lineNumX || MAX_CELLS;
    const rowCount = options.lineNumY || MAX_CELLS;
    const columns: GridAxis = {
      childCount: children.length,
      availableSize: view.width,
      cellSize: options.itemWidth || children[0]?.width,
      cellsPerLine: columnCount,
      gap: options.deltX,
      distribution: options.rowAlign,
      align: options.horizontalAlign,
    };
    const rows: GridAxis = {
      childCount: children.length,
      availableSize: view.height,
      cellSize: options.itemHeight || children[0]?.height,
      cellsPerLine: rowCount,
      gap: options.deltY,
      distribution: options.colAlign,
      align: options.verticalAlign,
    };
    const fillsRowsFirst = (options.direction || 1) === 1;
    for (const [i, child] of children.entries()) {
      const column = fillsRowsFirst ? i % columnCount : Math.floor(i / rowCount);
      const row = fillsRowsFirst ? Math.floor(i / columnCount) : i % rowCount;
      child.x = getCellOffset(column, columns);
      child.y = getCellOffset(row, rows);
    }
  },
  addHorizontalLayout({ view, startX = 0, startY = 0, deltX = 0, horizontalAlign }: LayoutOptions): void {
    const widths = view.children.map(widthOf);
    let x = horizontalAlign === Align.CENTER ? getCenteredStart(view.width, sum(widths)) : startX;
    for (const [i, child] of view.children.entries()) {
      child.x = x;
      child.y = startY;
      x += widths[i] + deltX;
    }
  },
  addVerticalLayout({ view, startX = 0, startY = 0, deltY = 0, verticalAlign }: LayoutOptions): void {
    const heights = view.children.map(heightOf);
    let y = verticalAlign === Align.CENTER ? getCenteredStart(view.height, sum(heights)) : startY;
    for (const [i, child] of view.children.entries()) {
      child.x = startX;
      child.y = y;
      y += heights[i] + deltY;
    }
  },
  /** Scales an object to fit into a size, by default that of the screen. */
  scaleContain(object: LayoutItem, width?: number, height?: number, mustResize?: boolean): void {
    scaleToFit(object, Math.min, width, height, mustResize);
  },
  /** Scales an object to cover a size, by default that of the screen. */
  scaleCover(object: LayoutItem, width?: number, height?: number, mustResize?: boolean): void {
    scaleToFit(object, Math.max, width, height, mustResize);
  },
};
