// Which cells a tool reaches from the one it is used on.

import { MineTool } from '../../services/home/mineCaveService';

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
