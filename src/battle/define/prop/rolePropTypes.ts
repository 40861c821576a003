// Ids of a role's properties: keys of `propValues`, of property buffs and of the attribute table.

export enum RolePropStrTypes {
  atk = 1,
  /** Taken off every blow. */
  def = 2,
  hp = 3,
  addCrit = 5,
  addCritDamage = 6,
  addDodge = 7,
  addDodgeOff = 8,
  /** Percent. */
  atkSpeed = 9,
  /** Logic units a second. */
  moveSpeed = 10,
  damageUp = 11,
  damageDown = 12,
  atkCD = 13,
  findRange = 14,
  atkRange = 15,
  /** The entries of its part b are the blows that are still absorbed. */
  shield = 16,
  addHeal = 17,
  cdDesc = 18,
  debuffTimePer = 22,
  buffTimePer = 23,
  iceAdd = 25,
  iceReduce = 26,
  fireAdd = 27,
  fireReduce = 28,
  thunderAdd = 29,
  thunderReduce = 30,
  addDcrit = 31,
  addKill = 32,
  iceAtkAdd = 34,
  fireAtkAdd = 35,
  thunderAtkAdd = 36,
  addSpecialAtk = 37,
  addBleed = 38,
  addPoison = 39,
  addBleedDamage = 40,
  addPoisonDamage = 41,
}

/** Two properties have no name in the enumeration, which scripts and tables search by name. */
export const PROP_MAX_HP = 4;
export const PROP_KILL_RESISTANCE = 33;

/** The id of a name, the name of an id. */
export function getPropTypeByStrProp(name: string | number): number | string | undefined {
  return Object.hasOwn(RolePropStrTypes, name)
    ? (RolePropStrTypes as unknown as Record<string, number | string>)[name]
    : undefined;
}
