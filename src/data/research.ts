// What research is about, and whom it helps.

export const ResearchBranch = { economy: 1, battle: 2 } as const;
/** What research helps. Research for battles has `heroes` or `units` as its `targetType`. */
export const EffectKind = { economy: 0, heroes: 1, units: 2 } as const;
