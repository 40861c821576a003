// Formats amounts for display.

import { StringUtils } from './stringUtils';

/** Formats an amount in short, such as "1.23万". */
export const formatCount = (count: number): string => StringUtils.processCountStrChinese(count);

export interface CostColors {
  enoughColor: string;
  insufficientColor: string;
  costColor: string;
}
/** Formats owned and required amounts, such as "5/10". Colours the owned one, for labels that support markup. */
export const formatOwnedCount = (
  ownedCount: number,
  requiredCount: number,
  { enoughColor, insufficientColor }: Pick<CostColors, 'enoughColor' | 'insufficientColor'>,
  displayCount = ownedCount,
): string => {
  const color = ownedCount >= requiredCount ? enoughColor : insufficientColor;
  return `[color=${color}]${formatCount(displayCount)}[/color]/${formatCount(requiredCount)}`;
};
