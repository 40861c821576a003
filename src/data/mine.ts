// The mine: its tools, what they reach, and what the ore gives. The client shows before what the server will do.

import { BonusItem } from '../base/bonus';
import { MineCaveData } from './featureData';

/** Manis is the drill. */
export const MineTool = { PICKAXE: 1, MANIS: 2, BOMB: 3, GAIN_BOX: 4 } as const;
/** Lines that are seen at once. */
export const MINE_LINES = 7;
/** A cell with a treasure, which also covers its neighbours. */
export const BOX = 999;

interface Place {
  depth: number;
  index: number;
}
const BLAST = 2;

export function reaches(tool: number, from: Place, cell: Place, lastDepth: number): boolean {
  const across = Math.abs(cell.index - from.index);
  const down = Math.abs(cell.depth - from.depth);
  if (tool === MineTool.PICKAXE) return across + down === 0;
  if (tool === MineTool.BOMB) return across + down <= BLAST;
  // The drill runs through the whole column and widens its end.
  return across === 0 || (across === 1 && cell.depth === lastDepth);
}

/** Each time that the mine is so many lines deeper, ore gives more. */
const RICHER = 500;
/** What a cell of ore gives; null for soil and stone. */
export function oreOf({ configId, depth }: { configId: number; depth: number }): BonusItem | null {
  const row = MineCaveData.getBasicConfigById(configId);
  const ore = BonusItem.parseFromString(row?.reward);
  if (!row || !ore || ore.materialType <= 0) return null;
  ore.count += Math.min(Math.floor(depth / RICHER), row.maxIncreaseTimes) * row.rewardIncrease;
  return ore;
}
