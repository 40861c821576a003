// Numbers that only their tables hand out: a bare number in their place doesn't compile.

declare const kind: unique symbol;

/** A screen, a service, or anything else that opens: see data/features.ts. */
export type FeatureId = number & { readonly [kind]: 'feature' };

/** A type of the player's data: see data/cells.ts. */
export type CellType = number & { readonly [kind]: 'cell' };

/** A side of a battle: see battle/define/camps.ts. */
export type CampId = number & { readonly [kind]: 'camp' };

/** One value of the player's data: where it lies, and what it is while nothing is stored. */
export interface Cell<T> {
  readonly type: CellType;
  readonly id: number;
  readonly missing: () => T;
}

/** What is read out of a cell. It can't be written into: a new value is set. */
export type Fixed<T> = T extends object ? { readonly [K in keyof T]: Fixed<T[K]> } : T;
