// Functions that define the stored values of a player. For example, storedValues.ts contains
//
//   export const Level = defineStoredValues(30, { lastWonLevel: numberValue(1) });
//   export const Items = defineStoredValues(2, { byId: counterPerId });
//
// `Level.lastWonLevel` is the value with type 30 and ID 1, and `Items.byId(5)` the one with type 2 and ID 5.

import { createDuplicateCheck } from '../base/duplicateCheck';
import type { StoredValue, StoredValueType } from '../base/ids';

/** Definition of a single stored value. `id` is unique within its type. */
interface SingleValue<T> {
  id: number;
  getDefault: () => T;
  isDaily?: true;
}
/** Definition of a stored value for each hero, shop, mail … */
interface ValuePerKey<T> {
  getDefault: (key: number) => T;
  toValueId: (key: number) => number;
}
/** What `defineStoredValues` creates from a definition. */
type StoredMember<Definition> =
  Definition extends SingleValue<infer T>
    ? StoredValue<T>
    : Definition extends ValuePerKey<infer T>
      ? (key: number) => StoredValue<T>
      : never;

export const singleValue = <T>(id: number, getDefault: () => T): SingleValue<T> => ({ id, getDefault });
export const numberValue = (id: number, defaultValue = 0) => singleValue(id, () => defaultValue);
export const listValue = <T = number>(id: number) => singleValue<T[]>(id, () => []);
/** Defines a stored value for each key. `toValueId` converts the key to the ID of the value if they differ. */
export const valuePerId = <T>(
  getDefault: (key: number) => T,
  toValueId = (key: number): number => key,
): ValuePerKey<T> => ({ getDefault, toValueId });
/** Defines a counter for each key. */
export const counterPerId = valuePerId(() => 0);
/** Defines a stored value for each key, which is null by default. */
export const nullableValuePerId = <T>() => valuePerId<T | null>(() => null);
/** Adds a value to `dailyValues`. */
export const resetDaily = <T>(definition: SingleValue<T>): SingleValue<T> => ({
  ...definition,
  isDaily: true,
});

/**
 * Values that are reset every day. server/rules/common/dailyReset.ts resets parts of others, such as `LotteryPools`.
 */
export const dailyValues: StoredValue<unknown>[] = [];

const checkType = createDuplicateCheck('type');

/** Defines stored values of the same type. Throws if the type or an ID is used twice. */
export function defineStoredValues<M extends Record<string, SingleValue<unknown> | ValuePerKey<unknown>>>(
  typeNumber: number,
  definitions: M,
) {
  checkType(typeNumber, `{ ${Object.keys(definitions).join(', ')} }`);
  const type = typeNumber as StoredValueType;
  const checkId = createDuplicateCheck('id');
  const members: Record<string, unknown> = {};
  for (const [name, definition] of Object.entries(definitions)) {
    if ('toValueId' in definition) {
      const { getDefault, toValueId } = definition;
      members[name] = (key: number): StoredValue<unknown> => ({
        type,
        id: toValueId(key),
        // Not an arrow function: the server calls this dozens of times per request, and tsx makes those slow to create.
        defaultValue: getDefault.bind(null, key),
      });
      continue;
    }
    const { id, getDefault, isDaily } = definition;
    checkId(id, name);
    const storedValue: StoredValue<unknown> = { type, id, defaultValue: getDefault };
    if (isDaily) dailyValues.push(storedValue);
    members[name] = storedValue;
  }
  return { type, ...members } as { readonly type: StoredValueType } & {
    readonly [Name in keyof M]: StoredMember<M[Name]>;
  };
}
