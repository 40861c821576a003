// Attributes of roles, and how screens show them.

/** Attribute IDs: keys of `propValues`, of property buffs and of the attribute table. */
export const Attr = {
  atk: 1,
  /** Subtracted from the damage of every hit. */
  def: 2,
  hp: 3,
  maxHp: 4,
  // Chances and factors are in basis points (0.01 %), unless stated otherwise.
  /** Chance of critical hits. */
  addCrit: 5,
  /** Damage of critical hits: 15000 is 150 %. */
  addCritDamage: 6,
  addDodge: 7,
  /** Chance to hit, from which the target's `addDodge` is subtracted. */
  addDodgeOff: 8,
  /** In percent. */
  atkSpeed: 9,
  /** In logic units per second. */
  moveSpeed: 10,
  damageUp: 11,
  damageDown: 12,
  atkCD: 13,
  /** Distance at which a role notices enemies. */
  findRange: 14,
  atkRange: 15,
  /** Its second value (`getParamB`) is the number of hits that each shield still blocks. */
  shield: 16,
  addHeal: 17,
  /** Its modifiers change the cooldown of skills. */
  cdDesc: 18,
  /** Percentage bonuses for `atk`, `def` and `hp`. */
  atkPercent: 19,
  defPercent: 20,
  hpPercent: 21,
  debuffTimePer: 22,
  buffTimePer: 23,
  iceAdd: 25,
  iceReduce: 26,
  fireAdd: 27,
  fireReduce: 28,
  thunderAdd: 29,
  thunderReduce: 30,
  /** Subtracted from the `addCrit` of attackers. */
  addDcrit: 31,
  /** Chance that effects which can kill at once do so, and its reduction by the target. */
  addKill: 32,
  killResistance: 33,
  iceAtkAdd: 34,
  fireAtkAdd: 35,
  thunderAtkAdd: 36,
  addSpecialAtk: 37,
  addBleed: 38,
  addPoison: 39,
  addBleedDamage: 40,
  addPoisonDamage: 41,
} as const;

export const PropNumberType = {
  NORMAL: 1,
  /** In basis points (0.01 %). Shown in percent. */
  PER_MILLION: 2,
} as const;

/** Properties that aren't in the attribute table. */
export const extPropEnumNum = {
  LV: -1,
  LV_MAX: -2,
  TYPE: -3,
  ATK_ADD: -4,
  /** Added defence (armour). */
  ARM_ADD: -5,
  HP_ADD: -6,
  STAR_HP_ADD: -7,
  CASTLE_HP_ADD: -8,
  SKILL_HP_ADD: -9,
  BOOK_HP_ADD: -10,
  STAR_ATK_ADD: -11,
  CASTLE_ATK_ADD: -12,
  SKILL_ATK_ADD: -13,
  BOOK_ATK_ADD: -14,
  /** Second ID of the attack speed, besides `Attr.atkSpeed`. */
  ATK_SPEED: 100,
} as const;
export const extPropNumMap: Record<number, string> = {
  [extPropEnumNum.LV]: '等级',
  [extPropEnumNum.LV_MAX]: '等级上限',
  [extPropEnumNum.STAR_HP_ADD]: '升星',
  [extPropEnumNum.CASTLE_HP_ADD]: '兵营',
  [extPropEnumNum.SKILL_HP_ADD]: '上阵加成',
  [extPropEnumNum.BOOK_HP_ADD]: '图鉴加成',
  [extPropEnumNum.STAR_ATK_ADD]: '升星',
  [extPropEnumNum.CASTLE_ATK_ADD]: '兵营',
  [extPropEnumNum.SKILL_ATK_ADD]: '上阵加成',
  [extPropEnumNum.BOOK_ATK_ADD]: '图鉴加成',
};
export const PropIcon: Record<
  number,
  'ATK' | 'HP' | 'CRIT' | 'ATK_SPEED' | 'RUN_SPEED' | 'ATK_RANGE' | 'LV'
> = {
  [Attr.atk]: 'ATK',
  [Attr.hp]: 'HP',
  [Attr.maxHp]: 'HP',
  [Attr.addCritDamage]: 'CRIT',
  [Attr.atkSpeed]: 'ATK_SPEED',
  [Attr.moveSpeed]: 'RUN_SPEED',
  [Attr.atkRange]: 'ATK_RANGE',
  [extPropEnumNum.LV]: 'LV',
  [extPropEnumNum.LV_MAX]: 'LV',
  [extPropEnumNum.ATK_SPEED]: 'ATK_SPEED',
};

export interface Prop {
  propType: number;
  propValue: number;
  targetType?: number;
}

// All below is unused so far, meant for texts that refer to these properties by name instead of ID.
export const extPropEnum = { LV: 'LV', LV_MAX: 'LV_MAX', TYPE: 'TYPE' } as const;
export const extPropMap: Record<string, string> = { LV: '等级', LV_MAX: '等级上限' };
