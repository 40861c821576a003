// Attributes of everybody who fights. Their place is their id.

import type { AttributeSettingRow } from '../../src/data/rows';

const PLAIN = 1;
const SHARE = 2;

type Sketch = [dataName: string, name: string, numberType?: number, more?: Partial<AttributeSettingRow>];
const shown = { isShow: 1 };

const SKETCHES: Sketch[] = [
  ['atk', '攻击', PLAIN, { ...shown, parmForce: 8 }],
  ['def', '护甲', PLAIN, { ...shown, parmForce: 4 }],
  ['hp', '生命', PLAIN, { ...shown, parmForce: 1 }],
  ['maxHp', '生命上限'],
  ['addCrit', '暴击', SHARE, { ...shown, parmForce: 0.05 }],
  ['addCritDamage', '暴伤', SHARE, { ...shown, defaultValue: 15000 }],
  ['addDodge', '闪避', SHARE, { ...shown, parmForce: 0.05 }],
  ['addDodgeOff', '命中', SHARE, { defaultValue: 10000 }],
  ['atkSpeed', '攻速', PLAIN, { ...shown, defaultValue: 100 }],
  ['moveSpeed', '移速', PLAIN, { ...shown, defaultValue: 70 }],
  ['damageUp', '增伤', SHARE, { parmForce: 0.1 }],
  ['damageDown', '减伤', SHARE, { parmForce: 0.1 }],
  ['atkCD', '攻击间隔'],
  ['lookRange', '视野', PLAIN, { defaultValue: 400 }],
  ['atkRange', '射程', PLAIN, { ...shown, defaultValue: 62 }],
  ['shield', '护盾'],
  ['addHeal', '治疗加成', SHARE],
  ['cdDesc', '冷却缩减', SHARE],
  ['atkPercent', '攻击加成', SHARE],
  ['defPercent', '护甲加成', SHARE],
  ['hpPercent', '生命加成', SHARE],
  ['debuffTimePer', '减益时间', SHARE],
  ['buffTimePer', '增益时间', SHARE],
  ['extra', '附加属性'],
  ['iceAdd', '冰霜增伤', SHARE, { parmForce: 0.05 }],
  ['iceReduce', '冰霜抗性', SHARE, { parmForce: 0.05 }],
  ['fireAdd', '火焰增伤', SHARE, { parmForce: 0.05 }],
  ['fireReduce', '火焰抗性', SHARE, { parmForce: 0.05 }],
  ['thunderAdd', '雷电增伤', SHARE, { parmForce: 0.05 }],
  ['thunderReduce', '雷电抗性', SHARE, { parmForce: 0.05 }],
  ['addDcrit', '抗暴', SHARE, { parmForce: 0.05 }],
  ['addKill', '斩杀', SHARE],
  ['addKillReduce', '斩杀抗性', SHARE],
  ['iceAtk', '冰霜攻击', SHARE],
  ['fireAtk', '火焰攻击', SHARE],
  ['thunderAtk', '雷电攻击', SHARE],
  ['addSpecialAtk', '连击', SHARE],
  ['addBleed', '流血几率', SHARE],
  ['addPoison', '中毒几率', SHARE],
  ['addBleedDamage', '流血伤害', SHARE],
  ['addPoisonDamage', '中毒伤害', SHARE],
];

export const attributeSetting: AttributeSettingRow[] = SKETCHES.map(
  ([dataName, name, numberType = PLAIN, more], i) => ({
    id: i + 1,
    dataName,
    name,
    numberType,
    defaultValue: 0,
    isShow: 0,
    parmForce: 0,
    ...more,
  }),
);
