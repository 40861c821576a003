// For readers of battles' records: what a role's property is called, by its number, and its number by that name.

import { Attr } from '../../../data/props';

/** These have a number only. */
const UNNAMED: readonly number[] = [
  Attr.maxHp,
  Attr.killResistance,
  Attr.atkPercent,
  Attr.defPercent,
  Attr.hpPercent,
];

const named = Object.entries(Attr).filter(([, id]) => !UNNAMED.includes(id));
/** Both ways. */
export const RolePropStrTypes: ReadonlyMap<string | number, string | number> = new Map<
  string | number,
  string | number
>([...named, ...named.map(([name, id]) => [id, name] as const)]);

export const getPropTypeByStrProp = (name: string | number): string | number | undefined =>
  RolePropStrTypes.get(name);
