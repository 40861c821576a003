import type { ResearchInfo } from '../../services/research/researchInfo';

/**
 * Where the links between two levels of the tree bend. Only links between three fields and three others need this, if
 * they would cross in the middle; these levels get more room too.
 */
export function findLinkBends(level: ResearchInfo[], above: ResearchInfo[]): number[] | null {
  if (level.length !== 3 || above.length !== 3) return null;
  const needs = (field: number, ...others: number[]): boolean =>
    others.every((other) => level[field].isRequired(above[other]));
  if (needs(0, 0) && needs(1, 0) && needs(2, 1, 2)) return [0.6, 0.6, 0.4];
  if (needs(0, 0, 1) && needs(1, 2) && needs(2, 2)) return [0.4, 0.6, 0.6];
  return null;
}

/** The research that is chosen first: what the player most likely wants to do next. */
export function suggestResearch(list: ResearchInfo[], running: ResearchInfo | undefined): ResearchInfo {
  const sorted = [...list].sort((a, b) => a.hierarchy - b.hierarchy || a.type - b.type);
  return (
    running ??
    sorted.findLast((info) => info.isUnlocked && info.isUpgradable) ??
    sorted.findLast((info) => info.isUnlocked) ??
    sorted[0]
  );
}
