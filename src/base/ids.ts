// Numbers that only their tables hand out: a bare number in their place doesn't compile.

declare const kind: unique symbol;

/** A screen, a service, or anything else that opens: see game/data/features.ts. */
export type FeatureId = number & { readonly [kind]: 'feature' };
