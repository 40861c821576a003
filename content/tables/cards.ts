// Cards that are offered during a level. Heroes first; then each career's tree: a new skill, its levels, and two ways
// that exclude each other; a combination asks for cards of two careers.

import { careerNames, careers, HeroCareer } from '../../src/data/careers';
import { diamonds } from '../../src/data/items';
import { CardKind, SKILL_GROWTH_PER_LEVEL, SkillData } from '../../src/data/levelData';
import { firstStep } from '../../src/data/qualities';
import type {
  RogueOptionSettingRow,
  RogueSpecialRuleSettingRow,
  ScriptSettingRow,
} from '../../src/data/rows';
import { HERO_LEVEL_BONUS } from '../battle/actions';
import { cardSkills } from '../battle/cards';
import { allSkills } from '../battle/skills';
import { heroes } from '../world/heroes';

/** Cards with this `unlock` are in every pool without being listed. */
const ALWAYS = -1;

const TOP_BATTLE_LEVEL = 6;
const LINEUP_SIZE = 5;

/** What cards do, each with the words for it. */
const attackSpeedCard = (who: string, percent: number) => ({
  des: `${who}派兵间隔缩短${percent}%。`,
  effect: `6:${-100 * percent}`,
});
const damageCard = (who: string, percent: number) => ({
  des: `${who}普通攻击再造成攻击${percent}%的伤害。`,
  effect: `8:0:${percent}:0`,
});
/** Levels that a card for a skill brings at once. */
const LEVELS_PER_CARD = 6;
const skillLevelCard = (skill: number, what: string) => ({
  des: `${what}伤害提高${100 * SKILL_GROWTH_PER_LEVEL * LEVELS_PER_CARD}%。`,
  effect: `3:${skill}:${LEVELS_PER_CARD}`,
});

/** What a hero is taken for. */
const describeHeroSkill = (hero: number): string => {
  const talent = allSkills.find(({ row }) => row.id === hero * 10 + 2)?.row;
  // Without one, the check of the tables tells whose is missing.
  return talent ? `${talent.name}：${SkillData.describe(talent)}` : '';
};

const heroCards: RogueOptionSettingRow[] = heroes.flatMap(({ id, name, career, quality }) => [
  {
    id,
    cardType: CardKind.hero,
    card: firstStep(quality),
    job: career,
    icon: String(id),
    name,
    des: describeHeroSkill(id),
    effect: `0:${id}`,
    condition: `hero_lv>=${id}#1&&hero_num<${LINEUP_SIZE}`,
    useNum: 1,
    weight: 100,
    weightIncrease: 20,
    unlock: ALWAYS,
  },
  {
    id: 1000 + id,
    cardType: CardKind.heroLevel,
    card: firstStep(quality),
    job: career,
    icon: String(id),
    name: `${name}·升级`,
    des: `${name}等级+1，技能伤害提高${100 * HERO_LEVEL_BONUS}%，\\n${attackSpeedCard('', 2).des}`,
    effect: `${attackSpeedCard('', 2).effect}:${id}#1:1:${id}`,
    condition: `has_hero==${id}&&hero_lv<${id}#${TOP_BATTLE_LEVEL}`,
    useNum: TOP_BATTLE_LEVEL - 1,
    weight: 60,
    unlock: ALWAYS,
  },
]);

interface CardDraft {
  /** Place in the career's tree. */
  n: number;
  name: string;
  des: string;
  /** "kind:…#kind:…", by the numbers of `CardEffectType`. */
  effect: string;
  card: number;
  useNum?: number;
  weight?: number;
  /** Cards of the same career that must have been picked. */
  after?: number[];
  /** The other way. */
  without?: number;
  /** Level of the camp that teaches it. */
  camp?: number;
  /** Career whose combination it is. */
  with?: number;
}
const { Sword, Pike, Archer, Cavalry, Sorcerer } = HeroCareer;
const COMBINED: Record<number, number> = {
  [Sword]: Sorcerer,
  [Pike]: Cavalry,
  [Archer]: Sorcerer,
  [Cavalry]: Pike,
  [Sorcerer]: Archer,
};
const COMMON: Record<number, Pick<CardDraft, 'name' | 'des' | 'effect'>> = {
  [Sword]: { name: '势大力沉', ...damageCard('剑士', 100) },
  [Pike]: { name: '拒马强化', ...skillLevelCard(6020, '枪兵推开敌人时，\\n') },
  [Archer]: {
    name: '后跃强化',
    des: '后跃时多射3支箭，\\n普通攻击再造成攻击100%的伤害。',
    effect: '8:1:3:6030#8:0:100:0',
  },
  [Cavalry]: {
    name: '冲锋强化',
    des: '冲锋再造成攻击80%的伤害，\\n并多撞伤2名敌人。',
    effect: '8:0:80:6040#8:1:2:6040',
  },
  [Sorcerer]: { name: '灵力充盈', ...damageCard('巫师', 100) },
};
const idOf = (career: number, n: number): number => 2000 + career * 100 + n;
const skillOf = (career: number, n: number) => {
  const found = cardSkills.find(({ row }) => row.id === 7000 + career * 100 + n);
  if (!found) throw new Error(`no card skill ${n} for career ${career}`);
  return found.row;
};

/**
 * What the first card of each tree does. Whom a sword strikes mostly falls anyway, so that a harder blow alone is
 * little.
 */
const betterAttackCard = (career: number, who: string) =>
  career === Sword
    ? {
        des: '普攻再造成攻击80%的伤害，\\n并多波及1名敌人。',
        effect: '8:0:80:0#8:1:1:0',
      }
    : damageCard(who, career === Archer ? 180 : 80);
/** What the last card of the tree adds to the better attack. */
const FINAL_CARD_DAMAGE: Record<number, number> = {
  [Sword]: 150,
  [Pike]: 200,
  [Archer]: 50,
  [Cavalry]: 100,
  [Sorcerer]: 250,
};
/** How many more the same card lets the attack strike. */
const FINAL_CARD_TARGETS: Record<number, [what: string, count: number, whom: string]> = {
  [Sword]: ['多波及', 3, '名敌人'],
  [Pike]: ['多刺中', 1, '名敌人'],
  [Archer]: ['多射', 1, '支箭'],
  [Cavalry]: ['多刺中', 1, '名敌人'],
  [Sorcerer]: ['多溅射', 1, '名敌人'],
};

function tree(career: number): CardDraft[] {
  const who = careerNames[career];
  const [learnt, better, lasting, combined] = [1, 2, 3, 4].map((n) => skillOf(career, n));
  return [
    {
      n: 1,
      name: `${who}·锐利`,
      ...betterAttackCard(career, who),
      card: 2,
      useNum: 3,
      weight: 90,
    },
    {
      n: 2,
      name: learnt.name,
      des: `${who}学会：${SkillData.describe(learnt)}`,
      effect: `2:${learnt.id}`,
      card: 4,
      weight: 80,
    },
    {
      n: 3,
      name: `${learnt.name}·精进`,
      ...skillLevelCard(learnt.id, `${learnt.name}等级+${LEVELS_PER_CARD}，`),
      card: 3,
      useNum: 4,
      after: [2],
    },
    {
      n: 4,
      name: better.name,
      des: `${who}普攻变强：\\n${SkillData.describe(better)}`,
      effect: `7:${better.id}`,
      card: 5,
      after: [2],
      without: 5,
      camp: 5,
    },
    {
      n: 5,
      name: lasting.name,
      des: SkillData.describe(lasting),
      effect: `2:${lasting.id}`,
      card: 5,
      after: [2],
      without: 4,
      camp: 8,
    },
    {
      n: 6,
      name: `${who}·急行军`,
      ...attackSpeedCard(`阵中${who}`, 25),
      card: 3,
      useNum: 2,
      weight: 80,
    },
    {
      n: 7,
      name: `${who}·增援`,
      des: `阵中${who}每次多派1名。`,
      effect: '5:1',
      card: 6,
      after: [6],
      weight: 35,
      camp: 12,
    },
    {
      n: 8,
      ...COMMON[career],
      card: 2,
      useNum: 2,
      weight: 70,
    },
    {
      n: 9,
      name: combined.name,
      des: SkillData.describe(combined),
      effect: `2:${combined.id}`,
      card: 6,
      after: [2],
      with: COMBINED[career],
      weight: 70,
      camp: 18,
    },
    {
      n: 10,
      name: `${better.name}·极`,
      des: `${better.name}再造成攻击${FINAL_CARD_DAMAGE[career]}%的伤害，并${FINAL_CARD_TARGETS[career].join('')}。`,
      effect: `8:0:${FINAL_CARD_DAMAGE[career]}:0#8:1:${FINAL_CARD_TARGETS[career][1]}:0`,
      card: 6,
      after: [4],
      weight: 50,
      camp: 25,
    },
  ];
}

const trees = careers.map((career) => ({ career, cards: tree(career) }));
const picked = (id: number): string => `has_id==${id}`;

const skillCards: RogueOptionSettingRow[] = trees.flatMap(({ career, cards }) =>
  cards.map((card) => {
    const { n, name, des, effect, after = [], without, camp, useNum = 1, weight = 60 } = card;
    const terms = after.map((other) => picked(idOf(career, other)));
    if (without) terms.push(`has_id!=${idOf(career, without)}`);
    if (card.with) terms.push(`has_job==${card.with}`);
    return {
      id: idOf(career, n),
      cardType: CardKind.skill,
      card: firstStep(card.card),
      job: career,
      icon: String(idOf(career, n)),
      name,
      des,
      effect,
      condition: terms.join('&&'),
      group: career,
      useNum,
      weight,
      weightIncrease: 5,
      unlock: camp ? 0 : ALWAYS,
      ...(card.with && {
        combineDescription: `拥有「${skillOf(career, 1).name}」，并有${careerNames[card.with]}在阵中。`,
      }),
    };
  }),
);

export const rogueOptionSetting: RogueOptionSettingRow[] = [...heroCards, ...skillCards];

/** The same trees, as the camps show them. */
export const scriptSetting: ScriptSettingRow[] = trees.flatMap(({ career, cards }) =>
  cards.map(({ n, after = [], without, camp, card }) => {
    const ids = (list: number[]): string => list.map((other) => idOf(career, other)).join('#');
    return {
      job: career,
      rogueSkillId: idOf(career, n),
      unLock: camp ? `${career}:${camp}` : '',
      frontSkill: ids(after),
      // The screen has room for three.
      nextSkill: ids(
        cards
          .filter((other) => other.after?.includes(n))
          .map((other) => other.n)
          .slice(0, 3),
      ),
      exclusionSkill: without ? ids([without]) : '',
      reward: diamonds(card * 5),
    };
  }),
);

export const rogueSpecialRuleSetting: RogueSpecialRuleSettingRow[] = (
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
