// Types and targets of research.

export const ResearchBranch = { economy: 1, battle: 2 } as const;
/** Targets of research. `heroes` and `units` are values of `targetType`. */
export const ResearchTarget = { economy: 0, heroes: 1, units: 2 } as const;
