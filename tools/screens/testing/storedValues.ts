// Switches single types of a player's stored values between two versions, to test which screens display the change.

import { vi } from 'vitest';
import type { TestGame } from '../../../server/testing/game';
import type { StoredValue } from '../../../src/base/ids';
import * as storedValues from '../../../src/data/storedValues';
import { UserGenericData } from '../../../src/protocol/records/userGenericData';

/** JSON texts by type and ID. */
type ValuesByType = ReadonlyMap<string, ReadonlyMap<string, string>>;
/** Returns a copy of all values that the client has received. */
export function getStoredValues(): ValuesByType {
  const { _data: valuesByType } = UserGenericData.instance as unknown as { _data: ValuesByType };
  return new Map([...valuesByType].map(([type, values]) => [type, new Map(values)]));
}

export interface ValueSwitch {
  type: string;
  /** Name of the definition in `src/data/storedValues.ts`. */
  name: string;
  isChanged: boolean;
  /** Stores the old values if `isChanged`, otherwise the new ones. */
  toggle(): void;
}
/** Returns a switch for each type whose values differ. The player currently has the values of `after`. */
export function createSwitches(game: TestGame, before: ValuesByType, after: ValuesByType): ValueSwitch[] {
  return Object.entries(storedValues).flatMap(([name, family]) => {
    const type = String((family as { type?: number }).type);
    const oldValues = before.get(type) ?? new Map<string, string>();
    const newValues = after.get(type) ?? new Map<string, string>();
    const ids = new Set([...oldValues.keys(), ...newValues.keys()]);
    // Deleted values are missing or empty.
    const changedIds = [...ids].filter((id) => (oldValues.get(id) ?? '') !== (newValues.get(id) ?? ''));
    if (changedIds.length === 0) return [];
    const valueSwitch: ValueSwitch = {
      type,
      name,
      isChanged: true,
      toggle() {
        valueSwitch.isChanged = !valueSwitch.isChanged;
        const values = valueSwitch.isChanged ? newValues : oldValues;
        game.change(({ player }) => {
          for (const id of changedIds) {
            const key = { type: Number(type), id: Number(id) } as StoredValue<unknown>;
            player.set(key, JSON.parse(values.get(id) || 'null'));
          }
        });
      },
    };
    return [valueSwitch];
  });
}

/** Returns a set that collects the types of all stored values that the client reads. */
export function recordReadTypes(): Set<string> {
  const types = new Set<string>();
  for (const method of ['getData', 'getDataIds'] as const) {
    const read: (...args: any[]) => any = UserGenericData.prototype[method];
    vi.spyOn(UserGenericData.prototype, method).mockImplementation(function (this: unknown, ...args: any[]) {
      types.add(String(args[0]));
      return read.apply(this, args);
    });
  }
  return types;
}
