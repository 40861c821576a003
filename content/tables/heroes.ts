// Heroes: attributes, skills, and the costs of levels and stars.

import { careers, HeroCareer } from '../../src/data/careers';
import { Attr } from '../../src/data/props';
import { HeroMaxQuality, heroGrade, lowestGradeOf, resonantQualities } from '../../src/data/qualities';
import type {
  HeroItemRow,
  HeroLevelCostRow,
  HeroLevelLimitRow,
  HeroQualityCostRow,
  HeroRow,
  HeroStarCostRow,
  HeroStarsRow,
  ResonanceRow,
} from '../../src/data/rows';
import { BALANCE } from '../world/balance';
import { heroes, heroSkillIds } from '../world/heroes';
import { CAREERS, MAX_STARS, QUALITY_PERCENT, STAR_PERCENT, TRAINING_CAMP_STATS } from '../world/strength';

const qualities = [1, 2, 3, 4, 5, 6, 7];
/** Returns the numbers from 1 to `count`. */
const numbersUpTo = (count: number): number[] => Array.from({ length: count }, (_, i) => i + 1);

/** Bonuses for the whole team at certain stars, as "star:attribute:value". */
const teamBonuses = (quality: number): string =>
  [
    [8, Attr.hpPercent, 50 + quality * 20],
    [12, Attr.atkPercent, 50 + quality * 20],
    [16, Attr.hpPercent, 100 + quality * 30],
    [20, Attr.atkPercent, 100 + quality * 30],
  ]
    .filter(([star]) => star <= MAX_STARS[quality])
    .map((entry) => entry.join(':'))
    .join('#');

const { Sword, Pike, Archer, Cavalry, Sorcerer } = HeroCareer;
/** Skills that heroes gain with 4 stars (`PASSIVES`) and 7 stars (`AURAS`). */
const PASSIVES: Record<number, number> = { [Sword]: 6012, [Archer]: 6032, [Cavalry]: 6042, [Sorcerer]: 6052 };
const AURAS: Record<number, number> = {
  [Sword]: 6011,
  [Pike]: 6021,
  [Archer]: 6031,
  [Cavalry]: 6041,
  [Sorcerer]: 6051,
};
/** Passive skill that describes awakening. */
const AWAKENING = { requiredStars: 16, skillId: 6001 };
/** Returns the skills of a hero, as "required stars:skill ID#…". */
function skillsOf(id: number, career: number, quality: number): string {
  const { attack, active, ultimate } = heroSkillIds(id);
  const careerSkill = 6000 + career * 10;
  const skills = [`1:${attack}`, `1:${careerSkill}`, `1:${active}`, `1:${ultimate}`];
  if (PASSIVES[career]) skills.push(`4:${PASSIVES[career]}`);
  if (quality >= 6) skills.push(`7:${AURAS[career]}`);
  if (MAX_STARS[quality] >= AWAKENING.requiredStars)
    skills.push(`${AWAKENING.requiredStars}:${AWAKENING.skillId}`);
  return skills.join('#');
}

export const heroBasicSetting: HeroRow[] = heroes.map(({ id, avatar, career, quality }) => ({
  id,
  avatarPath: avatar,
  heroType: career,
  heroQuality: lowestGradeOf(quality),
  highestQuality: lowestGradeOf(quality),
  soldierType: id,
  dispatchNum: 2,
  dispatchTime: Math.round((CAREERS[career].dispatchIntervalMs * 100) / (BALANCE.heroes[id] ?? 100)),
  lineupAttribute: teamBonuses(quality),
  skillId: skillsOf(id, career, quality),
  specialHero: quality === 7 ? 1 : 0,
}));

/** Heroes as rewards, with the same IDs. */
export const heroItems: HeroItemRow[] = heroes.map(({ id, name, quality, des }) => ({
  id,
  heroID: id,
  name,
  quality: lowestGradeOf(quality),
  des,
  icon: String(id),
}));

export const heroAttributeStarSetting: HeroStarsRow[] = careers.flatMap((heroType) =>
  qualities.flatMap((quality) =>
    numbersUpTo(MAX_STARS[quality]).map((heroStar) => {
      const percent = (QUALITY_PERCENT[quality] * (100 + STAR_PERCENT * (heroStar - 1))) / 100;
      return {
        heroType,
        heroQuality: lowestGradeOf(quality),
        heroStar,
        heroLvMax: Math.min(20 + quality * 5 + heroStar * 5, TRAINING_CAMP_STATS.maxLevel),
        hpMultiplier: Math.round(percent * CAREERS[heroType].hp),
        attributeMultiplier: Math.round(percent * CAREERS[heroType].atk),
      };
    }),
  ),
);

export const heroAttributeStrengthenSetting: HeroLevelLimitRow[] = careers.flatMap((heroType) =>
  numbersUpTo(HeroMaxQuality).map((grade) => ({
    heroType,
    heroLvMax: Math.min(40 + heroGrade(grade).quality * 10, TRAINING_CAMP_STATS.maxLevel),
  })),
);

/** `cardCost` is in fragments. A duplicate hero is worth ten. */
export const heroStarCost: HeroStarCostRow[] = qualities.flatMap((quality) =>
  numbersUpTo(MAX_STARS[quality]).map((heroStar) => {
    const isMax = heroStar === MAX_STARS[quality];
    return {
      heroQuality: lowestGradeOf(quality),
      heroStar,
      cardCost: isMax ? -1 : 10 * Math.ceil(heroStar / 3),
      goldCost: isMax ? -1 : 500 * quality * heroStar,
    };
  }),
);

/** All -1, because the quality of heroes never changes. */
export const heroBreakCostSetting: HeroQualityCostRow[] = numbersUpTo(HeroMaxQuality).map(() => ({
  cost1: '-1',
  cost2: '-1',
  costItem: '-1',
  costItemType: '1:2:3:4:5',
}));

export const heroLvUpCost: HeroLevelCostRow[] = numbersUpTo(TRAINING_CAMP_STATS.maxLevel - 1).map(
  (level) => ({
    cost1: Math.round(10 * 1.05 ** (level - 1)),
    cost2: Math.round(100 * 1.07 ** (level - 1)),
  }),
);

/** Bonuses for one to five heroes of the highest qualities in a team. */
export const resonanceSetting: ResonanceRow[] = resonantQualities.flatMap((quality, i) =>
  numbersUpTo(5).map((count) => {
    const bonus = count + 5 * i;
    return {
      condition: `${lowestGradeOf(quality)}#${count}`,
      atk: bonus,
      hp: bonus,
      addSkillDamage: count >= 3 ? bonus : 0,
      reduceSkillDamage: count >= 4 ? bonus : 0,
    };
  }),
);
