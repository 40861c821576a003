// The visible lines of the mine, which scroll down while the player digs.

import { randByWeight } from '../../src/base/randomUtil';
import { BOX_CONFIG_ID, VISIBLE_LINES } from '../../src/data/mine';
import type { MineCell } from '../../src/data/storedValues';

const COLUMN_COUNT = 7;
const CellKind = { SOIL: 1, STONE: 2, SUN_IRON: 4, MOON_SILVER: 5 } as const;
/** Probability of each kind of cell in percent, and the number of hits that it needs. */
const CELL_KINDS: [kind: number, weight: number, hits: number][] = [
  [CellKind.SOIL, 60, 1],
  [CellKind.STONE, 20, 2],
  [CellKind.SUN_IRON, 13, 1],
  [CellKind.MOON_SILVER, 7, 1],
];
/** Distance between two lines with a box. */
const BOX_LINE_INTERVAL = 6;
/** Minimum number of visible lines below the deepest hole. */
const LINES_BELOW_HOLE = 3;

export type MineField = MineCell[][];

function createLine(depth: number): MineCell[] {
  const line = Array.from({ length: COLUMN_COUNT }, (_, index): MineCell => {
    const [kind, , hits] =
      CELL_KINDS[
        randByWeight(
          CELL_KINDS.map(([, weight]) => weight),
          Math.random,
        )
      ];
    return { depth, index, configId: kind, brokenNum: hits, reachable: depth === 0 };
  });
  // The first box is in the line at depth 4.
  if (depth % BOX_LINE_INTERVAL === BOX_LINE_INTERVAL - 2) {
    const index = Math.floor(Math.random() * (COLUMN_COUNT - 1));
    line[index] = { ...line[index], configId: BOX_CONFIG_ID, brokenNum: 1 };
  }
  return line;
}

export const createField = (): MineField =>
  Array.from({ length: VISIBLE_LINES }, (_, depth) => createLine(depth));

export const cellAt = (field: MineField, depth: number, index: number): MineCell | undefined =>
  field[depth - field[0][0].depth]?.[index];

/** Returns the four cells that a box covers: two in its own line and two in the one above. */
export function cellsOfBox(field: MineField, { depth, index }: MineCell): MineCell[] {
  return [
    [depth, index],
    [depth, index + 1],
    [depth - 1, index],
    [depth - 1, index + 1],
  ].flatMap(([line, column]) => cellAt(field, line, column) ?? []);
}

/** Marks the cells next to holes, which can be dug next. */
function markReachable(field: MineField): void {
  for (const { depth, index } of field.flat().filter(({ brokenNum }) => brokenNum === 0))
    for (const [line, column] of [
      [depth, index],
      [depth - 1, index],
      [depth + 1, index],
      [depth, index - 1],
      [depth, index + 1],
    ]) {
      const cell = cellAt(field, line, column);
      if (cell) cell.reachable = true;
    }
}

/** Scrolls down after digging: removes lines at the top and adds new ones at the bottom. */
export function scrollField(field: MineField): MineField {
  const deepestHole = field.findLastIndex((line) => line.some(({ brokenNum }) => brokenNum === 0));
  const scrolledLines = Math.max(0, deepestHole + LINES_BELOW_HOLE + 1 - VISIBLE_LINES);
  const lastDepth = field.at(-1)![0].depth;
  const newField = [
    ...field.slice(scrolledLines),
    ...Array.from({ length: scrolledLines }, (_, i) => createLine(lastDepth + 1 + i)),
  ];
  markReachable(newField);
  return newField;
}
