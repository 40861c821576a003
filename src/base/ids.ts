// Numbers that only their tables hand out: a bare number in their place doesn't compile.

declare const kind: unique symbol;
declare const name: unique symbol;

/** A screen, a service, or anything else that opens: see data/features.ts. */
export type FeatureId = number & { readonly [kind]: 'feature' };
/** The number of one certain feature. */
export type FeatureIdOf<Name extends string> = FeatureId & { readonly [name]: Name };

/** A type of the player's data: see data/cells.ts. */
export type CellType = number & { readonly [kind]: 'cell' };

/** A side of a battle: see battle/define/camps.ts. */
export type CampId = number & { readonly [kind]: 'camp' };

/** One value of the player's data: where it lies, and what it is while nothing is stored. */
export interface Cell<T> {
  readonly type: CellType;
  readonly id: number;
  readonly defaultValue: () => T;
}

/** What is read out of a cell. It can't be written into: a new value is set. */
export type DeepReadonly<T> = T extends object ? { readonly [K in keyof T]: DeepReadonly<T[K]> } : T;

/** Values of one kind, such as a cell for each hero. */
export interface CellFamily<T> {
  readonly type: CellType;
  readonly at: (id: number) => Cell<T>;
}

/** Who knows a player's data: the server, and the client of that player. Rules of both can reckon with them. */
export interface CellReader {
  get<T>(cell: Cell<T>): DeepReadonly<T>;
  /** Everything of a kind, by ascending id. */
  all<T>(cells: CellFamily<T>): [id: number, value: DeepReadonly<NonNullable<T>>][];
}
