// How amounts are written, on every screen.

import { StringUtils } from './stringUtils';

/** Writes an amount in short, such as "1.23万". */
export const formatCount = (count: number): string => StringUtils.processCountStrChinese(count);

export interface CostColors {
  enough: string;
  short: string;
  cost: string;
}
/** Writes how much the player has of what is needed, in colour, for labels that can show colours. */
export const formatOwnedCount = (
  have: number,
  need: number,
  { enough, short }: Pick<CostColors, 'enough' | 'short'>,
  shown = have,
): string => `[color=${have >= need ? enough : short}]${formatCount(shown)}[/color]/${formatCount(need)}`;
