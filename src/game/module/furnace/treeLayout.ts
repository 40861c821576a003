import type { ResearchInfo } from '../../services/research/researchInfo';

/**
 * Returns the heights at which the links to a row bend, as fractions of the distance from the row above.
 * Returns null if they can all bend in the middle. Only links between two rows of three would overlap there.
 */
export function findLinkBends(row: ResearchInfo[], previousRow: ResearchInfo[]): number[] | null {
  if (row.length !== 3 || previousRow.length !== 3) return null;
  /** Returns whether the cell `index` is linked to all these cells of the row above. */
  const isLinked = (index: number, ...indexesAbove: number[]): boolean =>
    indexesAbove.every((indexAbove) => row[index].isRequired(previousRow[indexAbove]));
  const isRightLinkedTwice = isLinked(0, 0) && isLinked(1, 0) && isLinked(2, 1, 2);
  if (isRightLinkedTwice) return [0.6, 0.6, 0.4];
  const isLeftLinkedTwice = isLinked(0, 0, 1) && isLinked(1, 2) && isLinked(2, 2);
  if (isLeftLinkedTwice) return [0.4, 0.6, 0.6];
  return null;
}

/** Returns the research that is selected first: what the player most likely wants to do next. */
export function suggestResearch(list: ResearchInfo[], running: ResearchInfo | undefined): ResearchInfo {
  const sortedResearch = [...list].sort((a, b) => a.hierarchy - b.hierarchy || a.type - b.type);
  return (
    running ??
    sortedResearch.findLast((research) => research.isUnlocked && research.isUpgradable) ??
    sortedResearch.findLast((research) => research.isUnlocked) ??
    sortedResearch[0]
  );
}
