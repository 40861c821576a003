// The visible rows of the mine, which scroll down while the player digs.

import { CHEST_CONFIG_ID, VISIBLE_ROWS } from '../../src/data/mine';
import type { MineCell } from '../../src/data/storedValues';
import { pickByWeight } from './common/random';

const COLUMN_COUNT = 7;
const CellKind = { SOIL: 1, STONE: 2, SUN_IRON: 4, MOON_SILVER: 5 } as const;
/** Probability of each kind of cell in percent, and the number of hits that it needs. */
const CELL_KINDS = [
  { kind: CellKind.SOIL, weight: 60, hits: 1 },
  { kind: CellKind.STONE, weight: 20, hits: 2 },
  { kind: CellKind.SUN_IRON, weight: 13, hits: 1 },
  { kind: CellKind.MOON_SILVER, weight: 7, hits: 1 },
];
/** Distance between two rows with a chest. */
const CHEST_ROW_INTERVAL = 6;
const FIRST_CHEST_DEPTH = 4;
/** Minimum number of visible rows below the deepest hole. */
const ROWS_BELOW_HOLE = 3;

export type MineGrid = MineCell[][];

function createRow(depth: number): MineCell[] {
  const row = Array.from({ length: COLUMN_COUNT }, (_, index): MineCell => {
    const { kind, hits } = pickByWeight(CELL_KINDS);
    return { depth, index, configId: kind, brokenNum: hits, reachable: depth === 0 };
  });
  if (depth % CHEST_ROW_INTERVAL === FIRST_CHEST_DEPTH) {
    const index = Math.floor(Math.random() * (COLUMN_COUNT - 1));
    row[index] = { ...row[index], configId: CHEST_CONFIG_ID, brokenNum: 1 };
  }
  return row;
}

export const createGrid = (): MineGrid =>
  Array.from({ length: VISIBLE_ROWS }, (_, depth) => createRow(depth));

export const cellAt = (grid: MineGrid, depth: number, index: number): MineCell | undefined =>
  grid[depth - grid[0][0].depth]?.[index];

export const lastDepthOf = (grid: MineGrid): number => grid.at(-1)![0].depth;

/** Returns the four cells that a chest covers: two in its own row and two in the one above. */
export function cellsOfChest(grid: MineGrid, { depth, index }: MineCell): MineCell[] {
  return [
    [depth, index],
    [depth, index + 1],
    [depth - 1, index],
    [depth - 1, index + 1],
  ].flatMap(([row, column]) => cellAt(grid, row, column) ?? []);
}

/** Marks the cells next to holes, which can be dug next. */
function markReachable(grid: MineGrid): void {
  for (const { depth, index } of grid.flat().filter(({ brokenNum }) => brokenNum === 0))
    for (const [row, column] of [
      [depth, index],
      [depth - 1, index],
      [depth + 1, index],
      [depth, index - 1],
      [depth, index + 1],
    ]) {
      const cell = cellAt(grid, row, column);
      if (cell) cell.reachable = true;
    }
}

/** Scrolls down after digging: removes rows at the top and adds new ones at the bottom. */
export function scrollGrid(grid: MineGrid): MineGrid {
  const deepestHole = grid.findLastIndex((row) => row.some(({ brokenNum }) => brokenNum === 0));
  const rowsBelowHole = VISIBLE_ROWS - 1 - deepestHole;
  const scrolledRows = Math.max(0, ROWS_BELOW_HOLE - rowsBelowHole);
  const newRows = Array.from({ length: scrolledRows }, (_, i) => createRow(lastDepthOf(grid) + 1 + i));
  const newGrid = [...grid.slice(scrolledRows), ...newRows];
  markReachable(newGrid);
  return newGrid;
}
