// Research in the furnace: one tree for the economy, and one for battles.

import { careers, HeroCareer, HOUSE } from '../../src/data/careers';
import { EconomyEffect } from '../../src/data/economyEffects';
import { Item, item } from '../../src/data/items';
import { Attr } from '../../src/data/props';
import { ResearchBranch, ResearchTarget } from '../../src/data/research';
import type { ResearchRow } from '../../src/data/rows';

interface ResearchDefinition {
  id: number;
  name: string;
  des: string;
  icon: string;
  /** All of these must be completed first. */
  prerequisites?: number[];
  levels: number;
  /** Economy effect or battle attribute, and the amount that each level adds, usually in basis points. */
  effectPerLevel?: [kind: number, amount: number];
  /** Rows of `rogueSpecialRuleSetting`, one for each level. */
  ruleIds?: number[];
  /** Careers that get the bonus, or the house. */
  targets?: readonly number[];
  /** Displays the amount as a number instead of a percentage. */
  isPlainNumber?: boolean;
}

const economyResearch: ResearchDefinition[] = [
  {
    id: 101,
    name: '锋利锯齿',
    des: '伐木场产量提高',
    icon: 'wood',
    levels: 5,
    effectPerLevel: [EconomyEffect.sawmill, 400],
  },
  {
    id: 102,
    name: '勤学好问',
    des: '研究速度提高',
    icon: 'books',
    levels: 5,
    effectPerLevel: [EconomyEffect.researchSpeed, 300],
  },
  {
    id: 103,
    name: '森林小径',
    des: '低语森林产量提高',
    icon: 'deciduous-tree',
    prerequisites: [101],
    levels: 5,
    effectPerLevel: [EconomyEffect.whisperingForest, 400],
  },
  {
    id: 104,
    name: '行军大锅',
    des: '扫荡奖励提高',
    icon: 'pot-of-food',
    prerequisites: [102],
    levels: 5,
    effectPerLevel: [EconomyEffect.sweepReward, 300],
  },
  {
    id: 105,
    name: '矿工小曲',
    des: '矿镐恢复速度提高',
    icon: 'pick',
    prerequisites: [103],
    levels: 5,
    effectPerLevel: [EconomyEffect.pickaxeSpeed, 500],
  },
  {
    id: 106,
    name: '结实背包',
    des: '矿镐上限增加',
    icon: 'backpack',
    prerequisites: [103],
    levels: 5,
    effectPerLevel: [EconomyEffect.pickaxeLimit, 4],
    isPlainNumber: true,
  },
  {
    id: 107,
    name: '快马传令',
    des: '英雄出兵速度提高',
    icon: 'postal-horn',
    prerequisites: [104],
    levels: 5,
    effectPerLevel: [EconomyEffect.dispatchSpeed, 100],
  },
  {
    id: 108,
    name: '航海星图',
    des: '藏宝海湾产量提高',
    icon: 'world-map',
    prerequisites: [105],
    levels: 8,
    effectPerLevel: [EconomyEffect.treasureBay, 400],
  },
  {
    id: 109,
    name: '佣兵情报',
    des: '佣兵营地刷新时间缩短',
    icon: 'scroll',
    prerequisites: [107],
    levels: 5,
    effectPerLevel: [EconomyEffect.soldierStoreRefresh, 500],
  },
  {
    id: 110,
    name: '暗潮灯塔',
    des: '暗潮秘境产量提高',
    icon: 'candle',
    prerequisites: [108],
    levels: 8,
    effectPerLevel: [EconomyEffect.darkTide, 400],
  },
  {
    id: 111,
    name: '王国繁荣',
    des: '所有冒险据点产量提高',
    icon: 'crown',
    prerequisites: [109, 110],
    levels: 20,
    effectPerLevel: [EconomyEffect.allOutposts, 300],
  },
];
const battleResearch: ResearchDefinition[] = [
  {
    id: 201,
    name: '坚固门窗',
    des: '大屋生命提高',
    icon: 'house',
    levels: 5,
    effectPerLevel: [Attr.hpPercent, 400],
    targets: [HOUSE],
  },
  {
    id: 202,
    name: '近身格斗',
    des: '剑士、枪兵攻击提高',
    icon: 'crossed-swords',
    prerequisites: [201],
    levels: 5,
    effectPerLevel: [Attr.atkPercent, 200],
    targets: [HeroCareer.Sword, HeroCareer.Pike],
  },
  {
    id: 203,
    name: '远程操典',
    des: '弓兵、巫师攻击提高',
    icon: 'bow-and-arrow',
    prerequisites: [201],
    levels: 5,
    effectPerLevel: [Attr.atkPercent, 200],
    targets: [HeroCareer.Archer, HeroCareer.Sorcerer],
  },
  {
    id: 204,
    name: '铁掌马蹄',
    des: '骑兵攻击提高',
    icon: 'horse-face',
    prerequisites: [201],
    levels: 5,
    effectPerLevel: [Attr.atkPercent, 200],
    targets: [HeroCareer.Cavalry],
  },
  {
    id: 205,
    name: '厚实棉甲',
    des: '剑士、枪兵生命提高',
    icon: 'shield',
    prerequisites: [202],
    levels: 5,
    effectPerLevel: [Attr.hpPercent, 250],
    targets: [HeroCareer.Sword, HeroCareer.Pike],
  },
  {
    id: 206,
    name: '灵巧皮甲',
    des: '弓兵、巫师生命提高',
    icon: 'breastplate',
    prerequisites: [203],
    levels: 5,
    effectPerLevel: [Attr.hpPercent, 250],
    targets: [HeroCareer.Archer, HeroCareer.Sorcerer],
  },
  {
    id: 207,
    name: '披甲战马',
    des: '骑兵生命提高',
    icon: 'horse',
    prerequisites: [204],
    levels: 5,
    effectPerLevel: [Attr.hpPercent, 250],
    targets: [HeroCareer.Cavalry],
  },
  {
    id: 208,
    name: '未雨绸缪',
    des: '开战时可多选卡牌',
    icon: 'joker',
    prerequisites: [205],
    levels: 2,
    ruleIds: [1, 2],
    isPlainNumber: true,
  },
  {
    id: 209,
    name: '随机应变',
    des: '每场可刷新卡牌',
    icon: 'shuffle-tracks-button',
    prerequisites: [206, 207],
    levels: 2,
    ruleIds: [3, 4],
    isPlainNumber: true,
  },
  {
    id: 210,
    name: '背水一战',
    des: '首领出现时同伴恢复生命',
    icon: 'mending-heart',
    prerequisites: [208, 209],
    levels: 3,
    ruleIds: [6, 7, 8],
  },
  {
    id: 211,
    name: '王国利刃',
    des: '全体英雄攻击提高',
    icon: 'blade',
    prerequisites: [210],
    levels: 20,
    effectPerLevel: [Attr.atkPercent, 150],
    targets: careers,
  },
  {
    id: 212,
    name: '王国坚盾',
    des: '全体英雄生命提高',
    icon: 'heart-decoration',
    prerequisites: [210],
    levels: 20,
    effectPerLevel: [Attr.hpPercent, 150],
    targets: careers,
  },
];

/** Returns how deep each research is in its tree, by ID. Research without prerequisites has the depth 1. */
function findDepths(tree: ResearchDefinition[]): Map<number, number> {
  const depths = new Map<number, number>();
  for (const { id, prerequisites = [] } of tree) {
    const requiredDepths = prerequisites.map((required) => {
      const depth = depths.get(required);
      if (!depth) throw new Error(`research ${id} requires ${required}, which must be defined before it`);
      return depth;
    });
    depths.set(id, 1 + Math.max(0, ...requiredDepths));
  }
  return depths;
}

/** Returns the value of each level, separated by "#". */
const formatLevels = (levels: number, getValue: (level: number) => string | number): string =>
  Array.from({ length: levels }, (_, i) => getValue(i + 1)).join('#');

/** Returns the total effect of each level, as "kind:amount#…". */
const formatEffects = ([kind, amountPerLevel]: [number, number], levels: number): string =>
  formatLevels(levels, (level) => `${kind}:${amountPerLevel * level}`);

/** Creates the rows of a tree. `price` is the amount of `material` for the first level of the first research. */
function buildTree(
  tree: ResearchDefinition[],
  talentType: number,
  material: number,
  price: number,
): ResearchRow[] {
  const depths = findDepths(tree);
  return tree.map((definition) => {
    const { id, name, des, icon, prerequisites = [], levels, ruleIds = [], targets = [] } = definition;
    const { effectPerLevel, isPlainNumber } = definition;
    const effects = effectPerLevel ? formatEffects(effectPerLevel, levels) : '';
    const depth = depths.get(id)!;
    return {
      id,
      name,
      des,
      icon,
      talentType,
      stage: levels,
      preconditions: prerequisites.join('#'),
      isPersent: Number(!isPlainNumber),
      cost: formatLevels(levels, (level) => item(material, price * depth ** 2 * level)),
      // In minutes, from ten minutes to ten days.
      costTime: formatLevels(levels, (level) => Math.round(10 * depth ** 2.4 * level)),
      addEconomyValue: talentType === ResearchBranch.economy ? effects : '',
      addFightValue: talentType === ResearchBranch.battle ? effects : '',
      battleValue: ruleIds.join('#'),
      // The house is a unit. All other targets are careers of heroes.
      targetType: String(targets.includes(HOUSE) ? ResearchTarget.units : ResearchTarget.heroes),
      targetId: targets.join(),
    };
  });
}

export const forgeSetting: ResearchRow[] = [
  ...buildTree(economyResearch, ResearchBranch.economy, Item.sunIron, 40),
  ...buildTree(battleResearch, ResearchBranch.battle, Item.moonSilver, 30),
];
