// Numbers in the stored values of a player, to find the amounts that a request requires.

import type { DeepReadonly, StoredValue } from '../../src/base/ids';
import type { Player } from '../player/player';
import { nameOfValue } from './printValues';

/** A number in a stored value, or in an object inside of it. */
export interface NumericField {
  storedValue: StoredValue<unknown>;
  path: readonly string[];
  value: number;
}

/** Longer lists contain IDs, not amounts. */
const MAX_PROBED_LENGTH = 3;
/** Fields that contain IDs or enum values instead of amounts. */
const IDS = /(id|type|index|state)$/i;

/** Returns a name such as "Camps:6.campLevel". */
export const nameOfField = ({ storedValue, path }: Pick<NumericField, 'storedValue' | 'path'>): string =>
  [nameOfValue(storedValue), ...path].join('.');

/** Yields all numbers in a value that can be amounts. */
function* numbersIn(
  value: unknown,
  path: readonly string[] = [],
): Generator<Omit<NumericField, 'storedValue'>> {
  if (typeof value === 'number') yield { path, value };
  if (typeof value !== 'object' || value === null) return;
  if (Array.isArray(value) && value.length > MAX_PROBED_LENGTH) return;
  for (const [key, part] of Object.entries(value)) if (!IDS.test(key)) yield* numbersIn(part, [...path, key]);
}

/** Records all numbers that are read from a player from now on. Ignores values that were written before. */
export function recordReads(player: Player): Map<string, NumericField> {
  const read = new Map<string, NumericField>();
  const written = new Set<string>();
  const { get, set } = player;
  player.get = (storedValue) => {
    const value = get.call(player, storedValue) as DeepReadonly<any>;
    const name = nameOfValue(storedValue);
    if (!written.has(name))
      for (const field of numbersIn(value)) read.set(`${name}.${field.path}`, { storedValue, ...field });
    return value;
  };
  player.set = (storedValue, value) => {
    written.add(nameOfValue(storedValue));
    set.call(player, storedValue, value as never);
  };
  return read;
}

/** Returns a copy of a value in which the number at `path` is replaced. */
export function replaceNumber(value: unknown, [key, ...path]: readonly string[], number: number): unknown {
  if (key === undefined) return number;
  const copy: any = Array.isArray(value) ? [...value] : { ...(value as object) };
  copy[key] = replaceNumber(copy[key], path, number);
  return copy;
}
