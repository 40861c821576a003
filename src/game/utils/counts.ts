// How amounts are written, on every screen.

import { StringUtils } from './stringUtils';

/** 1.23万 */
export const countText = StringUtils.processCountStrChinese;

export interface CostColors {
  enough: string;
  short: string;
  cost: string;
}
/** What one has of what is needed, in a text that knows colours. */
export const haveOf = (
  have: number,
  need: number,
  { enough, short }: Pick<CostColors, 'enough' | 'short'>,
  shown = have,
): string => `[color=${have >= need ? enough : short}]${countText(shown)}[/color]/${countText(need)}`;
