// Unused so far: for screens that are put together in code. It places children in a grid, a row or
// a column, and fits things to the screen.

import { LayerManager } from '../../framework/panels/layerManager';

interface Placed {
  x: number;
  y: number;
  width: number;
  height: number;
  scaleX: number;
  scaleY: number;
}
interface Container {
  readonly children: readonly Placed[];
  width: number;
  height: number;
}
const Align = { START: 1, CENTER: 2 } as const;
export const Spread = { CELL: 1, POINTS: 2, JUSTIFY: 3 } as const;

export interface LayoutOptions {
  view: Container;
  /** Size of a cell. Without it, that of the first child. */
  itemWidth?: number;
  itemHeight?: number;
  /** 1: rows are filled first; anything else: columns. */
  direction?: number;
  /** How many cells stand in a row, and in a column. */
  lineNumX?: number;
  lineNumY?: number;
  deltX?: number;
  deltY?: number;
  horizontalAlign?: number;
  verticalAlign?: number;
  /** How the cells share the room across, and down. `POINTS` and `JUSTIFY` are for a single row or column. */
  rowAlign?: number;
  colAlign?: number;
  startX?: number;
  startY?: number;
}
const MAX_CELLS = 100;

/** Where a cell of a grid begins, in one of its two directions. */
function cellOffset(
  at: number,
  count: number,
  room: number,
  cell: number,
  line: number,
  gap: number,
  spread: number = Spread.CELL,
  align: number = Align.START,
): number {
  if (spread === Spread.POINTS) return (room / (count + 1)) * (at + 1) - cell / 2;
  if (spread === Spread.JUSTIFY)
    return count > 1 ? at * (cell + (room - count * cell) / (count - 1)) : (room - cell) / 2;
  return (align === Align.CENTER ? Math.max(0, (room - cell * line) / 2) : 0) + at * (cell + gap);
}

const sum = (values: number[]): number => values.reduce((all, value) => all + value, 0);
const widthOf = (child: Placed): number => child.width * child.scaleX;
const heightOf = (child: Placed): number => child.height * child.scaleY;
const centeredStart = (room: number, sizes: number[]): number => Math.max(0, (room - sum(sizes)) / 2);

function scale(
  object: Placed,
  pick: (a: number, b: number) => number,
  width = LayerManager.instance.logicWidth,
  height = LayerManager.instance.logicHeight,
  resize = false,
): void {
  const factor = pick(width / object.width, height / object.height);
  if (resize) {
    object.width *= factor;
    object.height *= factor;
  } else object.scaleX = object.scaleY = factor;
}

export const LayoutUtils = {
  addTileLayout(options: LayoutOptions): void {
    const { view, direction, rowAlign, colAlign, horizontalAlign, verticalAlign } = options;
    const { children } = view;
    const count = children.length;
    const lineX = options.lineNumX || MAX_CELLS;
    const lineY = options.lineNumY || MAX_CELLS;
    const width = options.itemWidth || children[0]?.width;
    const height = options.itemHeight || children[0]?.height;
    const rowsFirst = (direction || 1) === 1;
    for (const [i, child] of children.entries()) {
      const column = rowsFirst ? i % lineX : Math.floor(i / lineY);
      const row = rowsFirst ? Math.floor(i / lineX) : i % lineY;
      child.x = cellOffset(
        column,
        count,
        view.width,
        width,
        lineX,
        options.deltX ?? 0,
        rowAlign,
        horizontalAlign,
      );
      child.y = cellOffset(
        row,
        count,
        view.height,
        height,
        lineY,
        options.deltY ?? 0,
        colAlign,
        verticalAlign,
      );
    }
  },
  addHorizontalLayout({ view, startX = 0, startY = 0, deltX = 0, horizontalAlign }: LayoutOptions): void {
    const widths = view.children.map(widthOf);
    let x = horizontalAlign === Align.CENTER ? centeredStart(view.width, widths) : startX;
    for (const [i, child] of view.children.entries()) {
      child.x = x;
      child.y = startY;
      x += widths[i] + deltX;
    }
  },
  addVerticalLayout({ view, startX = 0, startY = 0, deltY = 0, verticalAlign }: LayoutOptions): void {
    const heights = view.children.map(heightOf);
    let y = verticalAlign === Align.CENTER ? centeredStart(view.height, heights) : startY;
    for (const [i, child] of view.children.entries()) {
      child.x = startX;
      child.y = y;
      y += heights[i] + deltY;
    }
  },
  /** Scales an object as large as it fits into this size, or into the screen. */
  scaleContain(object: Placed, width?: number, height?: number, resize?: boolean): void {
    scale(object, Math.min, width, height, resize);
  },
  /** Scales an object as small as it still covers this size, or the screen. */
  scaleCover(object: Placed, width?: number, height?: number, resize?: boolean): void {
    scale(object, Math.max, width, height, resize);
  },
};
