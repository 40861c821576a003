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

const namedAttributes = Object.entries(Attr).filter(([, id]) => !UNNAMED.includes(id));
/** IDs by name, and names by ID. */
export const RolePropStrTypes: ReadonlyMap<string | number, string | number> = new Map<
  string | number,
  string | number
>([...namedAttributes, ...namedAttributes.map(([name, id]) => [id, name] as const)]);

export const getPropTypeByStrProp = (name: string | number): string | number | undefined =>
  RolePropStrTypes.get(name);
