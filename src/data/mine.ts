// The mine: its tools, what they reach, and what the ore gives. The client shows before what the server will do.

import { BonusItem } from '../base/bonus';
import { MineCaveData } from './featureData';

/** Manis is the drill. */
export const MineTool = { PICKAXE: 1, MANIS: 2, BOMB: 3, GAIN_BOX: 4 } as const;
/** Lines that are seen at once. */
export const VISIBLE_LINES = 7;
/** A cell with a treasure, which also covers its neighbours. */
export const BOX_CONFIG_ID = 999;

interface CellPosition {
  depth: number;
  index: number;
}
const BLAST_RADIUS = 2;

export function isInToolRange(
  tool: number,
  from: CellPosition,
  cell: CellPosition,
  lastDepth: number,
): boolean {
  const across = Math.abs(cell.index - from.index);
  const down = Math.abs(cell.depth - from.depth);
  if (tool === MineTool.PICKAXE) return across + down === 0;
  if (tool === MineTool.BOMB) return across + down <= BLAST_RADIUS;
  // The drill runs through the whole column and widens its end.
  return across === 0 || (across === 1 && cell.depth === lastDepth);
}

/** Each time that the mine is so many lines deeper, ore gives more. */
const LINES_PER_ORE_BONUS = 500;
/** What a cell of ore gives; null for soil and stone. */
export function oreReward({ configId, depth }: { configId: number; depth: number }): BonusItem | null {
  const row = MineCaveData.getBasicConfigById(configId);
  const ore = BonusItem.parseFromString(row?.reward);
  if (!row || !ore || ore.materialType <= 0) return null;
  ore.count += Math.min(Math.floor(depth / LINES_PER_ORE_BONUS), row.maxIncreaseTimes) * row.rewardIncrease;
  return ore;
}
