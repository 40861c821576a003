// Attributes of roles. Their order defines their IDs, so that new ones must be added at the end.

import type { AttributeRow } from '../../src/data/rows';

// Values of `numberType`.
const PLAIN_NUMBER = 1;
const PERCENT_NUMBER = 2;

type AttributeDefinition = [
  dataName: string,
  name: string,
  numberType?: number,
  overrides?: Partial<AttributeRow>,
];
/** Screens list the attribute. */
const VISIBLE_ON_SCREENS = { isShow: 1 };

/**
 * `parmForce` is the combat power of one point for heroes. Buildings have other weights: see
 * `FormulaRoleUtils.getOtherAttrPower`. Percentages are in basis points.
 */
const ATTRIBUTES: AttributeDefinition[] = [
  ['atk', '攻击', PLAIN_NUMBER, { ...VISIBLE_ON_SCREENS, parmForce: 8 }],
  ['def', '护甲', PLAIN_NUMBER, { ...VISIBLE_ON_SCREENS, parmForce: 4 }],
  ['hp', '生命', PLAIN_NUMBER, { ...VISIBLE_ON_SCREENS, parmForce: 1 }],
  ['maxHp', '生命上限'],
  ['addCrit', '暴击', PERCENT_NUMBER, { ...VISIBLE_ON_SCREENS, parmForce: 0.05 }],
  ['addCritDamage', '暴伤', PERCENT_NUMBER, { ...VISIBLE_ON_SCREENS, defaultValue: 15000 }],
  ['addDodge', '闪避', PERCENT_NUMBER, { ...VISIBLE_ON_SCREENS, parmForce: 0.05 }],
  // Accuracy, which counters dodging.
  ['addDodgeOff', '命中', PERCENT_NUMBER, { defaultValue: 10000 }],
  ['atkSpeed', '攻速', PLAIN_NUMBER, { ...VISIBLE_ON_SCREENS, defaultValue: 100 }],
  ['moveSpeed', '移速', PLAIN_NUMBER, { ...VISIBLE_ON_SCREENS, defaultValue: 70 }],
  ['damageUp', '增伤', PERCENT_NUMBER, { parmForce: 0.1 }],
  ['damageDown', '减伤', PERCENT_NUMBER, { parmForce: 0.1 }],
  ['atkCD', '攻击间隔'],
  ['lookRange', '视野', PLAIN_NUMBER, { defaultValue: 400 }],
  ['atkRange', '射程', PLAIN_NUMBER, { ...VISIBLE_ON_SCREENS, defaultValue: 62 }],
  ['shield', '护盾'],
  ['addHeal', '治疗加成', PERCENT_NUMBER],
  // Change of cooldowns. Negative values shorten them.
  ['cdDesc', '冷却缩减', PERCENT_NUMBER],
  ['atkPercent', '攻击加成', PERCENT_NUMBER],
  ['defPercent', '护甲加成', PERCENT_NUMBER],
  ['hpPercent', '生命加成', PERCENT_NUMBER],
  // Duration of debuffs and buffs.
  ['debuffTimePer', '减益时间', PERCENT_NUMBER],
  ['buffTimePer', '增益时间', PERCENT_NUMBER],
  ['extra', '附加属性'],
  ['iceAdd', '冰霜增伤', PERCENT_NUMBER, { parmForce: 0.05 }],
  ['iceReduce', '冰霜抗性', PERCENT_NUMBER, { parmForce: 0.05 }],
  ['fireAdd', '火焰增伤', PERCENT_NUMBER, { parmForce: 0.05 }],
  ['fireReduce', '火焰抗性', PERCENT_NUMBER, { parmForce: 0.05 }],
  ['thunderAdd', '雷电增伤', PERCENT_NUMBER, { parmForce: 0.05 }],
  ['thunderReduce', '雷电抗性', PERCENT_NUMBER, { parmForce: 0.05 }],
  // Resistance to critical hits.
  ['addDcrit', '抗暴', PERCENT_NUMBER, { parmForce: 0.05 }],
  // Chance to kill a target immediately, and the resistance to it.
  ['addKill', '斩杀', PERCENT_NUMBER],
  ['addKillReduce', '斩杀抗性', PERCENT_NUMBER],
  ['iceAtk', '冰霜攻击', PERCENT_NUMBER],
  ['fireAtk', '火焰攻击', PERCENT_NUMBER],
  ['thunderAtk', '雷电攻击', PERCENT_NUMBER],
  // Combo attacks.
  ['addSpecialAtk', '连击', PERCENT_NUMBER],
  ['addBleed', '流血几率', PERCENT_NUMBER],
  ['addPoison', '中毒几率', PERCENT_NUMBER],
  ['addBleedDamage', '流血伤害', PERCENT_NUMBER],
  ['addPoisonDamage', '中毒伤害', PERCENT_NUMBER],
];

export const attributeSetting: AttributeRow[] = ATTRIBUTES.map(
  ([dataName, name, numberType = PLAIN_NUMBER, overrides], i) => ({
    id: i + 1,
    dataName,
    name,
    numberType,
    defaultValue: 0,
    isShow: 0,
    parmForce: 0,
    ...overrides,
  }),
);
