// What research is about, and whom it helps.

export const ResearchBranch = { economy: 1, battle: 2 } as const;
/** Of research for battles `targetType`. */
export const EffectKind = { economy: 0, heroes: 1, units: 2 } as const;
