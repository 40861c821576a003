// For tools that read battle records, in which properties are numbers. Maps them to names.

import { Attr } from '../../data/props';

/** Properties that have an ID, but no name. */
const UNNAMED: readonly number[] = [
  Attr.maxHp,
  Attr.killResistance,
  Attr.atkPercent,
  Attr.defPercent,
  Attr.hpPercent,
];

/** IDs by name, and names by ID. */
export const RolePropStrTypes = new Map<string | number, string | number>();
for (const [name, id] of Object.entries(Attr)) {
  if (UNNAMED.includes(id)) continue;
  RolePropStrTypes.set(name, id);
  RolePropStrTypes.set(id, name);
}

export const getPropTypeByStrProp = (name: string | number): string | number | undefined =>
  RolePropStrTypes.get(name);
