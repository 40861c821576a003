// Equipment and gems. The ID of both is slot × 10 + quality.

import { careerNames, careers } from '../../src/data/careers';
import { Item, item } from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import { Attr } from '../../src/data/props';
import { qualityNames } from '../../src/data/qualities';
import type {
  EquipBonusRow,
  EquipItemRow,
  EquipLevelCostRow,
  EquipSlotRow,
  GemEffectRow,
  GemItemRow,
  GemRow,
  GemSettingsRow,
} from '../../src/data/rows';

const QUALITIES = [1, 2, 3, 4, 5, 6, 7];

/** Slots with the names and icons of their equipment and gems, and the attributes that the equipment increases. */
const SLOTS = [
  {
    type: 1,
    name: '武器',
    equipName: '战刃',
    icon: 'blade',
    gemName: '赤焰石',
    gemIcon: 'ruby',
    props: [Attr.atkPercent],
  },
  {
    type: 2,
    name: '头盔',
    equipName: '头盔',
    icon: 'helmet',
    gemName: '碧海石',
    gemIcon: 'sapphire',
    props: [Attr.hpPercent],
  },
  {
    type: 3,
    name: '铠甲',
    equipName: '铠甲',
    icon: 'breastplate',
    gemName: '苍木石',
    gemIcon: 'emerald',
    props: [Attr.hpPercent],
  },
  {
    type: 4,
    name: '护手',
    equipName: '护手',
    icon: 'gauntlet',
    gemName: '烈阳石',
    gemIcon: 'amber',
    props: [Attr.atkPercent],
  },
  {
    type: 5,
    name: '战靴',
    equipName: '战靴',
    icon: 'boot',
    gemName: '幻紫石',
    gemIcon: 'amethyst',
    props: [Attr.hpPercent],
  },
  {
    type: 6,
    name: '护符',
    equipName: '护符',
    icon: 'amulet',
    gemName: '晨星石',
    gemIcon: 'topaz',
    props: [Attr.atkPercent, Attr.hpPercent],
  },
];
const idOf = (slotType: number, quality: number): number => slotType * 10 + quality;
const slotQualities = SLOTS.flatMap((slot) =>
  QUALITIES.map((quality) => ({ slot, quality, id: idOf(slot.type, quality) })),
);

export const equipItems: EquipItemRow[] = slotQualities.map(({ slot, quality, id }) => ({
  id,
  type: slot.type,
  quality,
  name: `${qualityNames[quality]}${slot.equipName}`,
  icon: slot.icon,
  des: `${qualityNames[quality]}品质的${slot.name}，强化等级越高，加成越多。`,
}));

/** Attribute bonus per level of the slot, in basis points. */
const BONUS_PER_LEVEL = [10, 16, 24, 34, 46, 60, 80];
export const equipSetting: EquipBonusRow[] = slotQualities.map(({ slot, quality }) => ({
  type: slot.type,
  quality,
  base: slot.props
    .map((prop) => `${prop}:${Math.round(BONUS_PER_LEVEL[quality - 1] / slot.props.length)}`)
    .join('#'),
  // Equipment increases the attributes of all careers.
  effectUnit: careers.join('#'),
  // Refund for converting the equipment.
  exchange: item(Item.forgeStone, 5 * 2 ** (quality - 1)),
}));

export const equipBasicSetting: EquipSlotRow[] = SLOTS.map(({ type, name }) => ({
  type,
  name,
  initEquip: idOf(type, 1),
  cost1: `${MaterialType.ITEM}:${Item.forgeStone}`,
  cost2: `${MaterialType.ITEM}:${Item.forgeOil}`,
}));

const MAX_SLOT_LEVEL = 60;
export const equipLvUpSetting: EquipLevelCostRow[] = Array.from({ length: MAX_SLOT_LEVEL }, (_, i) => {
  const level = i + 1;
  // There is no next level.
  if (level === MAX_SLOT_LEVEL) return { level, cost1: -1, cost2: -1 };
  // From 6 stones and 1 oil to about 500 stones and 30 oils.
  return { level, cost1: Math.round(4 + level * 2 + level ** 1.8 / 4), cost2: Math.ceil(level / 2) };
});

export const gemItems: GemItemRow[] = slotQualities.map(({ slot, quality, id }) => ({
  id,
  type: slot.type,
  quality,
  name: `${qualityNames[quality]}${slot.gemName}`,
  icon: slot.gemIcon,
  des: `可以镶嵌在${slot.name}上。`,
}));
// Groups of gem effects. Each gem can have the effects of both.
const ATK_BONUS_GROUP = 1;
const HP_BONUS_GROUP = 2;
export const gemBasicSetting: GemRow[] = slotQualities.map(({ slot, quality, id }) => ({
  id,
  type: slot.type,
  quality,
  defaultEntryGroup: `${ATK_BONUS_GROUP}#${HP_BONUS_GROUP}`,
  refineCost: item(Item.gemDust, quality * 5),
}));
export const gemDefaultSetting: GemSettingsRow[] = [{ gemCombineCount: 3, refineQuality: 3 }];

/** Bonus of a gem in percent, by quality. */
const GEM_BONUS_PERCENTS = [1, 2, 3.5, 5.5, 8, 11, 15];
export const entrySetting: GemEffectRow[] = [
  { group: ATK_BONUS_GROUP, prop: Attr.atkPercent, label: '攻击' },
  { group: HP_BONUS_GROUP, prop: Attr.hpPercent, label: '生命' },
].flatMap(({ group, prop, label }) =>
  careers.map((career) => ({
    id: group * 10 + career,
    group,
    prop,
    desc: `${careerNames[career]}${label}提高{0}%`,
    descValue: GEM_BONUS_PERCENTS.join('#'),
    entryEffectType: String(career),
  })),
);
