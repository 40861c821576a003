// Conditions for frames around the player's profile picture. The client displays them, the server grants the frames.

/** A chapter that must be completed, or a floor of the tower that must be reached. */
interface FrameCondition {
  chapter?: number;
  floor?: number;
}
export const frameConditions: Record<number, FrameCondition> = {
  202: { chapter: 3 },
  203: { chapter: 5 },
  204: { chapter: 6 },
  205: { floor: 30 },
};
const CHINESE_DIGITS = '零一二三四五六七八九十';
export const formatFrameCondition = ({ chapter, floor }: FrameCondition): string =>
  chapter ? `通关第${CHINESE_DIGITS[chapter]}章` : `深渊之塔第${floor}层`;
