// Functions that define the stored values of a player. See storedValues.ts.

import { createDuplicateCheck } from '../base/duplicateCheck';
import type { StoredValue, StoredValueType } from '../base/ids';

/** Creates a stored value, or a function that does. `defineStoredValues` calls it with the type. */
type ValueFactory<T> = (type: StoredValueType) => T;

/** Creates a single stored value. `id` is unique within its type. */
export const singleValue =
  <T>(id: number, getDefault: () => T): ValueFactory<StoredValue<T>> =>
  (type) => ({ type, id, defaultValue: getDefault });
export const numberValue = (id: number, defaultValue = 0) => singleValue(id, () => defaultValue);
export const listValue = <T = number>(id: number) => singleValue<T[]>(id, () => []);
/** Creates a stored value for each hero, shop, mail … `toValueId` converts the key to its ID if they differ. */
export const valuePerId =
  <T>(
    getDefault: (key: number) => T,
    toValueId = (key: number): number => key,
  ): ValueFactory<(key: number) => StoredValue<T>> =>
  (type) =>
  (key) => ({ type, id: toValueId(key), defaultValue: getDefault.bind(null, key) });
/** Creates a counter for each key. */
export const counterPerId = valuePerId(() => 0);
/** Creates a stored value for each key, which is null by default. */
export const nullableValuePerId = <T>() => valuePerId<T | null>(() => null);

/**
 * Values that are reset every day. server/rules/common/dailyReset.ts resets parts of others, such as `LotteryPools`.
 */
export const dailyValues: StoredValue<unknown>[] = [];
export const resetDaily =
  <T>(factory: ValueFactory<StoredValue<T>>): ValueFactory<StoredValue<T>> =>
  (type) => {
    const storedValue = factory(type);
    dailyValues.push(storedValue);
    return storedValue;
  };

const checkType = createDuplicateCheck('type');

/** Defines stored values of the same type. Throws if the type or an ID is used twice. */
export function defineStoredValues<M extends Record<string, ValueFactory<unknown>>>(
  type: number,
  members: M,
) {
  checkType(type, `{ ${Object.keys(members).join(', ')} }`);
  const checkId = createDuplicateCheck('id');
  const entries = Object.entries(members).map(([name, factory]) => {
    const storedValue = factory(type as StoredValueType);
    if (typeof storedValue === 'object') checkId((storedValue as StoredValue<unknown>).id, name);
    return [name, storedValue];
  });
  return { type, ...Object.fromEntries(entries) } as { readonly type: StoredValueType } & {
    readonly [Name in keyof M]: ReturnType<M[Name]>;
  };
}
