// Conditions for frames around the player's profile picture. The client displays them, the server grants the frames.

/** A chapter that must be completed, or a floor of the tower that must be reached. */
interface FrameCondition {
  chapter?: number;
  floor?: number;
}
export const frameConditions: Record<number, FrameCondition> = {
  202: { chapter: 5 },
  203: { chapter: 10 },
  204: { chapter: 20 },
  205: { floor: 30 },
};
const CHINESE_DIGITS = '零一二三四五六七八九十';
/** Writes numbers from 1 to 99 in Chinese: 十八 for 18, 二十 for 20. */
function formatChineseNumber(number: number): string {
  const tens = Math.floor(number / 10);
  const ones = number % 10 === 0 ? '' : CHINESE_DIGITS[number % 10];
  if (tens === 0) return ones;
  return `${tens === 1 ? '' : CHINESE_DIGITS[tens]}十${ones}`;
}
export const formatFrameCondition = ({ chapter, floor }: FrameCondition): string =>
  chapter ? `通关第${formatChineseNumber(chapter)}章` : `深渊之塔第${floor}层`;
