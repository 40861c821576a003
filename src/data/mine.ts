// Rules of the mine: the range of its tools, and the rewards of its ore. The client uses them to predict what the
// server does.

import { BonusItem } from '../base/bonus';
import { MineCaveData } from './featureData';

/** Values of `type` in `MineBlock`. MANIS uses a drill, and GAIN_BOX opens a chest. */
export const MineTool = { PICKAXE: 1, MANIS: 2, BOMB: 3, GAIN_BOX: 4 } as const;
/** Number of visible rows. */
export const VISIBLE_ROWS = 7;
/** `configId` of a cell with a treasure, which also covers the neighbouring cells. */
export const CHEST_CONFIG_ID = 999;

interface CellPosition {
  depth: number;
  index: number;
}
const BLAST_RADIUS = 2;

/** True if a tool that is used at `from` opens `cell`. `lastDepth` is the lowest visible row. */
export function isInToolRange(
  tool: number,
  from: CellPosition,
  cell: CellPosition,
  lastDepth: number,
): boolean {
  const columnDistance = Math.abs(cell.index - from.index);
  const rowDistance = Math.abs(cell.depth - from.depth);
  if (tool === MineTool.PICKAXE) return columnDistance + rowDistance === 0;
  if (tool === MineTool.BOMB) return columnDistance + rowDistance <= BLAST_RADIUS;
  // The drill opens the whole column, and three cells in the last row.
  return columnDistance === 0 || (columnDistance === 1 && cell.depth === lastDepth);
}

/** The rewards of ore increase after this number of rows. */
const ROWS_PER_ORE_BONUS = 500;
/** Returns the reward of an ore cell, or null for soil and stone. */
export function getOreReward({ configId, depth }: { configId: number; depth: number }): BonusItem | null {
  const row = MineCaveData.getBasicConfigById(configId);
  const ore = BonusItem.parseFromString(row?.reward);
  if (!row || !ore || ore.materialType <= 0) return null;
  ore.count += Math.min(Math.floor(depth / ROWS_PER_ORE_BONUS), row.maxIncreaseTimes) * row.rewardIncrease;
  return ore;
}
