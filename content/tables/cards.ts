// Battle cards. Besides the hero cards, every career has a tree of cards: a new skill, its upgrades, and two cards
// that exclude each other. Combinations require cards of two careers.

import { CardEffectType, CardKind } from '../../src/data/cardData';
import { careerNames, careers, HeroCareer } from '../../src/data/careers';
import { diamonds } from '../../src/data/items';
import { lowestGradeOf } from '../../src/data/qualities';
import type { BattleRuleRow, CardRow, CardTreeRow } from '../../src/data/rows';
import { SKILL_GROWTH_PER_LEVEL, SkillData } from '../../src/data/skillData';
import { HERO_LEVEL_BONUS } from '../battle/actions';
import { cardSkills } from '../battle/cards';
import { allSkills } from '../battle/skills';
import { heroes, heroSkillIds } from '../world/heroes';

/** Value of `unlock` for cards that are always in the pool. */
const ALWAYS_UNLOCKED = -1;

const MAX_BATTLE_LEVEL = 6;
/** Maximum number of heroes in a battle. */
const LINEUP_SIZE = 5;

// The functions below return an effect and its description. Effects are joined by "#", see `CardEffectType`.

/** Shortens the interval at which heroes send soldiers into the battle. */
const dispatchIntervalEffect = (roles: string, percent: number) => ({
  des: `${roles}出兵时间缩短${percent}%。`,
  effect: `${CardEffectType.dispatchTime}:${-100 * percent}`,
});
const BASIC_ATTACK = 0;
/** Adds an amount to a parameter of a skill. Parameter 0 is usually the damage, and 1 the number of targets. */
const changeParameter = (parameter: number, amount: number, skill = BASIC_ATTACK): string =>
  `${CardEffectType.skillParam}:${parameter}:${amount}:${skill}`;
const damageEffect = (roles: string, percent: number) => ({
  des: `${roles}普通攻击再造成攻击${percent}%的伤害。`,
  effect: changeParameter(0, percent),
});
/** Skill levels that each card adds. */
const LEVELS_PER_CARD = 6;
const skillLevelEffect = (skill: number, skillName: string) => ({
  des: `${skillName}伤害提高${100 * SKILL_GROWTH_PER_LEVEL * LEVELS_PER_CARD}%。`,
  effect: `${CardEffectType.skillLevel}:${skill}:${LEVELS_PER_CARD}`,
});

/** Effect of one hero level. Stays small, because the percentages of all levels and cards of a hero add up. */
const HERO_LEVEL_INTERVAL = dispatchIntervalEffect('', 5);

/** Describes the hero's own skill, the reason to choose the card. */
const describeHeroSkill = (heroId: number): string => {
  const heroSkill = allSkills.find(({ row }) => row.id === heroSkillIds(heroId).active)?.row;
  // Doesn't throw, because the table check reports missing skills.
  return heroSkill ? `${heroSkill.name}：${SkillData.describe(heroSkill)}` : '';
};

const heroCards: CardRow[] = heroes.flatMap(({ id, name, career, quality }) => [
  {
    id,
    cardType: CardKind.hero,
    card: lowestGradeOf(quality),
    job: career,
    icon: String(id),
    name,
    des: describeHeroSkill(id),
    effect: `${CardEffectType.hero}:${id}`,
    // "hero_lv>=101#1" means: hero 101 has at least level 1.
    condition: `hero_lv>=${id}#1&&hero_num<${LINEUP_SIZE}`,
    useNum: 1,
    weight: 100,
    weightIncrease: 20,
    unlock: ALWAYS_UNLOCKED,
  },
  {
    id: 1000 + id,
    cardType: CardKind.heroLevel,
    card: lowestGradeOf(quality),
    job: career,
    icon: String(id),
    name: `${name}·升级`,
    des: `等级+1，\\n技能伤害+${100 * HERO_LEVEL_BONUS}%，\\n${HERO_LEVEL_INTERVAL.des}`,
    effect: `${HERO_LEVEL_INTERVAL.effect}:${id}#${CardEffectType.heroLevel}:1:${id}`,
    condition: `has_hero==${id}&&hero_lv<${id}#${MAX_BATTLE_LEVEL}`,
    useNum: MAX_BATTLE_LEVEL - 1,
    weight: 60,
    unlock: ALWAYS_UNLOCKED,
  },
]);

/** Positions of the cards that other cards of their tree refer to. */
const NEW_SKILL_CARD = 2;
const UPGRADED_ATTACK_CARD = 4;
const PERMANENT_BONUS_CARD = 5;
const FASTER_DISPATCH_CARD = 6;

interface CardDefinition {
  /** Number within the career's tree. */
  position: number;
  name: string;
  des: string;
  /** Format: see `CardEffectType`. */
  effect: string;
  quality: number;
  /** How often the card can be picked in a battle. */
  useNum?: number;
  weight?: number;
  /** Positions of cards in the same tree that must be picked first. */
  requiredCards?: number[];
  /** Position of the card that excludes this one. */
  excludingCard?: number;
  /** Level of the camp that unlocks the card. */
  campLevel?: number;
  /** Second career that the combination requires. */
  requiredCareer?: number;
}
const { Sword, Pike, Archer, Cavalry, Sorcerer } = HeroCareer;
/** Second career for the combination card of each career. */
const COMBINATION_CAREERS: Record<number, number> = {
  [Sword]: Sorcerer,
  [Pike]: Cavalry,
  [Archer]: Sorcerer,
  [Cavalry]: Pike,
  [Sorcerer]: Archer,
};
/**
 * One card per career. Each does something else than the career's first card, because players would always take the
 * higher of two equal bonuses.
 */
const GENERAL_CARDS: Record<number, Pick<CardDefinition, 'name' | 'des' | 'effect'>> = {
  [Sword]: { name: '势大力沉', ...damageEffect('剑士', 100) },
  [Pike]: { name: '拒马强化', ...skillLevelEffect(6020, '枪兵推开敌人时，\\n') },
  [Archer]: {
    name: '后跃强化',
    des: '后跃时多射3支箭，\\n普通攻击再造成攻击100%的伤害。',
    effect: `${changeParameter(1, 3, 6030)}#${changeParameter(0, 100)}`,
  },
  [Cavalry]: {
    name: '冲锋强化',
    des: '冲锋再造成攻击80%的伤害，\\n并多撞伤2名敌人。',
    effect: `${changeParameter(0, 80, 6040)}#${changeParameter(1, 2, 6040)}`,
  },
  [Sorcerer]: {
    name: '灵力充盈',
    des: '护体灵光多挡2次，\\n普通攻击再造成攻击60%的伤害。',
    effect: `${changeParameter(0, 2, 6050)}#${changeParameter(0, 60)}`,
  },
};
const cardIdOf = (career: number, position: number): number => 2000 + career * 100 + position;
/** Returns one of the four skills of a career's cards: see `createCareerCards`. */
const getCardSkill = (career: number, skillNumber: number) => {
  const cardSkill = cardSkills.find(({ row }) => row.id === 7000 + career * 100 + skillNumber);
  if (!cardSkill) throw new Error(`career ${career} has no card skill ${skillNumber}`);
  return cardSkill.row;
};

/** First card of each tree. For swords it also adds a target, because their hits usually kill anyway. */
const firstCardEffect = (career: number, roles: string) =>
  career === Sword
    ? {
        des: '普攻再造成攻击80%的伤害，\\n并多波及1名敌人。',
        effect: `${changeParameter(0, 80)}#${changeParameter(1, 1)}`,
      }
    : damageEffect(roles, career === Archer ? 180 : 80);
/** What the last card of a tree adds to the basic attack: damage in percent of the attack, and further targets. */
const FINAL_CARDS: Record<number, { damage: number; targets: number; targetsText: string }> = {
  [Sword]: { damage: 150, targets: 3, targetsText: '多波及3名敌人' },
  [Pike]: { damage: 200, targets: 1, targetsText: '多刺中1名敌人' },
  [Archer]: { damage: 50, targets: 1, targetsText: '多射1支箭' },
  [Cavalry]: { damage: 100, targets: 1, targetsText: '多刺中1名敌人' },
  [Sorcerer]: { damage: 250, targets: 1, targetsText: '多溅射1名敌人' },
};

/** Creates the ten cards of a career. */
function createCareerCards(career: number): CardDefinition[] {
  const roles = careerNames[career];
  const newSkill = getCardSkill(career, 1);
  const upgradedAttack = getCardSkill(career, 2);
  const permanentBonus = getCardSkill(career, 3);
  const combination = getCardSkill(career, 4);
  const finalCard = FINAL_CARDS[career];
  return [
    {
      position: 1,
      name: `${roles}·锐利`,
      ...firstCardEffect(career, roles),
      quality: 2,
      useNum: 3,
      weight: 90,
    },
    {
      position: NEW_SKILL_CARD,
      name: newSkill.name,
      des: `${roles}学会：${SkillData.describe(newSkill)}`,
      effect: `${CardEffectType.skill}:${newSkill.id}`,
      quality: 4,
      weight: 80,
    },
    {
      position: 3,
      name: `${newSkill.name}·精进`,
      ...skillLevelEffect(newSkill.id, `${newSkill.name}等级+${LEVELS_PER_CARD}，`),
      quality: 3,
      useNum: 4,
      requiredCards: [NEW_SKILL_CARD],
    },
    {
      position: UPGRADED_ATTACK_CARD,
      name: upgradedAttack.name,
      des: `${roles}普攻变强：\\n${SkillData.describe(upgradedAttack)}`,
      effect: `${CardEffectType.attack}:${upgradedAttack.id}`,
      quality: 5,
      requiredCards: [NEW_SKILL_CARD],
      excludingCard: PERMANENT_BONUS_CARD,
      campLevel: 5,
    },
    {
      position: PERMANENT_BONUS_CARD,
      name: permanentBonus.name,
      des: SkillData.describe(permanentBonus),
      effect: `${CardEffectType.skill}:${permanentBonus.id}`,
      quality: 5,
      requiredCards: [NEW_SKILL_CARD],
      excludingCard: UPGRADED_ATTACK_CARD,
      campLevel: 8,
    },
    {
      position: FASTER_DISPATCH_CARD,
      name: `${roles}·急行军`,
      ...dispatchIntervalEffect(`阵中${roles}`, 25),
      quality: 3,
      useNum: 2,
      weight: 80,
    },
    {
      position: 7,
      name: `${roles}·增援`,
      des: `阵中${roles}每次多派1名。`,
      effect: `${CardEffectType.dispatchNum}:1`,
      quality: 6,
      requiredCards: [FASTER_DISPATCH_CARD],
      weight: 35,
      campLevel: 12,
    },
    {
      position: 8,
      ...GENERAL_CARDS[career],
      quality: 2,
      useNum: 2,
      weight: 70,
    },
    {
      position: 9,
      name: combination.name,
      des: SkillData.describe(combination),
      effect: `${CardEffectType.skill}:${combination.id}`,
      quality: 6,
      requiredCards: [NEW_SKILL_CARD],
      requiredCareer: COMBINATION_CAREERS[career],
      weight: 70,
      campLevel: 18,
    },
    {
      position: 10,
      name: `${upgradedAttack.name}·极`,
      des: `${upgradedAttack.name}再造成攻击${finalCard.damage}%的伤害，并${finalCard.targetsText}。`,
      effect: `${changeParameter(0, finalCard.damage)}#${changeParameter(1, finalCard.targets)}`,
      quality: 6,
      requiredCards: [UPGRADED_ATTACK_CARD],
      weight: 50,
      campLevel: 25,
    },
  ];
}

const careerCards = careers.map((career) => ({ career, cards: createCareerCards(career) }));

/** Returns the condition for offering a card, such as "has_id==2102&&has_id!=2105". */
function formatCardCondition(
  career: number,
  { requiredCards = [], excludingCard, requiredCareer }: CardDefinition,
): string {
  const conditions = requiredCards.map((position) => `has_id==${cardIdOf(career, position)}`);
  if (excludingCard) conditions.push(`has_id!=${cardIdOf(career, excludingCard)}`);
  if (requiredCareer) conditions.push(`has_job==${requiredCareer}`);
  return conditions.join('&&');
}

const skillCards: CardRow[] = careerCards.flatMap(({ career, cards }) =>
  cards.map((card) => {
    const { position, name, des, effect, quality, campLevel, requiredCareer, useNum = 1, weight = 60 } = card;
    const id = cardIdOf(career, position);
    return {
      id,
      cardType: CardKind.skill,
      card: lowestGradeOf(quality),
      job: career,
      icon: String(id),
      name,
      des,
      effect,
      condition: formatCardCondition(career, card),
      group: career,
      useNum,
      weight,
      weightIncrease: 5,
      unlock: campLevel ? 0 : ALWAYS_UNLOCKED,
      ...(requiredCareer && {
        combineDescription: `拥有「${getCardSkill(career, 1).name}」，并有${careerNames[requiredCareer]}在阵中。`,
      }),
    };
  }),
);

export const rogueOptionSetting: CardRow[] = [...heroCards, ...skillCards];

/** The screen of a camp only has space for three cards after another one. */
const MAX_NEXT_CARDS = 3;
/** The trees of cards, as the camps show them. */
export const scriptSetting: CardTreeRow[] = careerCards.flatMap(({ career, cards }) => {
  const joinCardIds = (positions: number[]): string =>
    positions.map((position) => cardIdOf(career, position)).join('#');
  return cards.map(({ position, requiredCards = [], excludingCard, campLevel, quality }) => {
    const nextCards = cards.filter((card) => card.requiredCards?.includes(position)).slice(0, MAX_NEXT_CARDS);
    return {
      job: career,
      rogueSkillId: cardIdOf(career, position),
      unLock: campLevel ? `${career}:${campLevel}` : '',
      frontSkill: joinCardIds(requiredCards),
      nextSkill: joinCardIds(nextCards.map((card) => card.position)),
      exclusionSkill: excludingCard ? joinCardIds([excludingCard]) : '',
      reward: diamonds(quality * 5),
    };
  });
});

export const rogueSpecialRuleSetting: BattleRuleRow[] = (
  [
    ['addtional_battle_start_rogue_num', 1],
    ['addtional_battle_start_rogue_num', 2],
    ['addtional_battle_fresh_rogue_num', 1],
    ['addtional_battle_fresh_rogue_num', 2],
    ['addtional_battle_ad_fresh_rogue_num', 1],
    ['boss_come_add_unit_hp', 1000],
    ['boss_come_add_unit_hp', 2000],
    ['boss_come_add_unit_hp', 3000],
  ] as const
).map(([key, value], i) => ({ id: i + 1, key, value }));
