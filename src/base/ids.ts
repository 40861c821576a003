// ID types that accept no plain numbers, so that only valid IDs compile.

declare const kind: unique symbol;
declare const name: unique symbol;

/** ID of a screen, service or other feature. See data/features.ts. */
export type FeatureId = number & { readonly [kind]: 'feature' };
/** ID of a specific feature. */
export type FeatureIdOf<Name extends string> = FeatureId & { readonly [name]: Name };

/** Type of a stored value in the player's data. See data/storedValues.ts. */
export type StoredValueType = number & { readonly [kind]: 'storedValue' };

/** A side of a battle: see battle/define/camps.ts. */
export type CampId = number & { readonly [kind]: 'camp' };

/** A value in the player's data: its key, and the default while nothing is stored. */
export interface StoredValue<T> {
  readonly type: StoredValueType;
  readonly id: number;
  readonly defaultValue: () => T;
}

/** Type of values that are read from the player's data. To change one, set a new value. */
export type DeepReadonly<T> = T extends object ? { readonly [K in keyof T]: DeepReadonly<T[K]> } : T;

/** Stored values of the same type, such as one for each hero. */
export interface StoredValues<T> {
  readonly type: StoredValueType;
  readonly byId: (id: number) => StoredValue<T>;
}

/** Read access to a player's data, for rules that run on both the server and the client. */
export interface PlayerDataReader {
  get<T>(storedValue: StoredValue<T>): DeepReadonly<T>;
  /** Returns all stored values of a family, sorted by ID. */
  entries<T>(storedValues: StoredValues<T>): [id: number, value: DeepReadonly<NonNullable<T>>][];
}
