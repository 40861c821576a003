/** Where the bubble with the player's score stands in a cell. */
const MARKER_Y = { above: 66, foot: 183, start: 256 } as const;
const FIRST = { start: 55, length: 118 } as const;
const BAR_LENGTH = 172;

interface Mark {
  /** How many percent of the bar beside this reward are filled. */
  filled: number;
  /** Where the bubble stands in this cell; null when it stands beside another reward. */
  y: number | null;
}
/** How far the score has come on the way from one reward to the next. */
export function markerPosition(
  total: number,
  from: number,
  need: number,
  isFirst: boolean,
  isLast: boolean,
): Mark {
  if (total > need) return { filled: 100, y: isLast ? MARKER_Y.above : null };
  if (total <= from) return { filled: 0, y: isFirst ? MARKER_Y.foot : null };
  const share = (total - from) / (need - from);
  const y = isFirst
    ? MARKER_Y.start - FIRST.start - FIRST.length * share
    : MARKER_Y.start - BAR_LENGTH * share;
  return { filled: 100 * share, y };
}
