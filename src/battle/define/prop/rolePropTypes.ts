// Unused so far: for whoever reads records of battles, where a role's properties are numbers. It
// knows their names.

import { Attr } from '../../../data/props';

/** Properties that have a number, but no name. */
const UNNAMED: readonly number[] = [
  Attr.maxHp,
  Attr.killResistance,
  Attr.atkPercent,
  Attr.defPercent,
  Attr.hpPercent,
];

const named = Object.entries(Attr).filter(([, id]) => !UNNAMED.includes(id));
/** Numbers by name, and names by number. */
export const RolePropStrTypes: ReadonlyMap<string | number, string | number> = new Map<
  string | number,
  string | number
>([...named, ...named.map(([name, id]) => [id, name] as const)]);

export const getPropTypeByStrProp = (name: string | number): string | number | undefined =>
  RolePropStrTypes.get(name);
