/** Vertical positions of the bubble with the player's score in a cell. */
const MARKER_Y = { above: 66, foot: 183, start: 256 } as const;
const FIRST_BAR = { start: 55, length: 118 } as const;
const BAR_LENGTH = 172;

interface RewardPosition {
  /** Score of the previous reward, at which the bar of this one begins. */
  previousScore: number;
  neededScore: number;
  isFirst: boolean;
  isLast: boolean;
}
interface Progress {
  /** Filled part of the bar next to this reward, in percent. */
  filledPercent: number;
  /** Position of the bubble in this cell, null if it is next to another reward. */
  markerY: number | null;
}
/** Returns the progress between two rewards, and the position of the bubble. */
export function getScoreProgress(
  total: number,
  { previousScore, neededScore, isFirst, isLast }: RewardPosition,
): Progress {
  if (total > neededScore) return { filledPercent: 100, markerY: isLast ? MARKER_Y.above : null };
  if (total <= previousScore) return { filledPercent: 0, markerY: isFirst ? MARKER_Y.foot : null };
  const fraction = (total - previousScore) / (neededScore - previousScore);
  const markerY = isFirst
    ? MARKER_Y.start - FIRST_BAR.start - FIRST_BAR.length * fraction
    : MARKER_Y.start - BAR_LENGTH * fraction;
  return { filledPercent: 100 * fraction, markerY };
}
