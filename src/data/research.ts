// What research is about, and whom it helps.

export const ResearchBranch = { economy: 1, battle: 2 } as const;
/** What its sums are for; research for battles names the heroes or the units in its `targetType`. */
export const EffectKind = { economy: 0, heroes: 1, units: 2 } as const;
