// What research is about, and whom it helps.

export const ResearchBranch = { economy: 1, battle: 2 } as const;
/** Whom research helps. Research for battles names the heroes or units in its `targetType`. */
export const EffectKind = { economy: 0, heroes: 1, units: 2 } as const;
