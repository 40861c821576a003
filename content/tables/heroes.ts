// Heroes as they are owned, raised and sent into battle.

import { careers, HeroCareer } from '../../src/data/careers';
import { Attr } from '../../src/data/props';
import { firstStep, HeroMaxQuality, heroGrade, resonantQualities } from '../../src/data/qualities';
import type {
  HeroAttributeStarSettingRow,
  HeroAttributeStrengthenSettingRow,
  HeroBasicSettingRow,
  HeroBreakCostSettingRow,
  HeroItemsRow,
  HeroLvUpCostRow,
  HeroStarCostRow,
  ResonanceSettingRow,
} from '../../src/data/rows';
import { BALANCE } from '../world/balance';
import { heroes } from '../world/heroes';
import { CAMP_STATS, CAREERS, MAX_STARS, QUALITY_PERCENT, STAR_PERCENT } from '../world/strength';

const qualities = [1, 2, 3, 4, 5, 6, 7];
const upTo = (count: number): number[] => Array.from({ length: count }, (_, i) => i + 1);

/** A hero's own strength grows with each star; some of them strengthen the whole team. */
const lineup = (quality: number): string =>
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
/** Two small skills of every career come with the stars, and with many of them its heroes awaken in battle. */
const PASSIVES: Record<number, number> = { [Sword]: 6012, [Archer]: 6032, [Cavalry]: 6042, [Sorcerer]: 6052 };
const AURAS: Record<number, number> = {
  [Sword]: 6011,
  [Pike]: 6021,
  [Archer]: 6031,
  [Cavalry]: 6041,
  [Sorcerer]: 6051,
};
const AWAKENING = [16, 6001];
const skillsOf = (id: number, career: number, quality: number): string =>
  [
    [1, id * 10],
    [1, 6000 + career * 10],
    [1, id * 10 + 2],
    [1, id * 10 + 3],
    ...(PASSIVES[career] ? [[4, PASSIVES[career]]] : []),
    ...(quality >= 6 ? [[7, AURAS[career]]] : []),
    ...(MAX_STARS[quality] >= AWAKENING[0] ? [AWAKENING] : []),
  ]
    .map((entry) => entry.join(':'))
    .join('#');

export const heroBasicSetting: HeroBasicSettingRow[] = heroes.map(({ id, avatar, career, quality }) => ({
  id,
  avatarPath: avatar,
  heroType: career,
  heroQuality: firstStep(quality),
  highestQuality: firstStep(quality),
  soldierType: id,
  dispatchNum: 2,
  dispatchTime: Math.round((CAREERS[career].dispatch * 100) / (BALANCE.heroes[id] ?? 100)),
  lineupAttribute: lineup(quality),
  skillId: skillsOf(id, career, quality),
  specialHero: quality === 7 ? 1 : 0,
}));

/** The same ids: a hero as a reward. */
export const heroItems: HeroItemsRow[] = heroes.map(({ id, name, quality, des }) => ({
  id,
  heroID: id,
  name,
  quality: firstStep(quality),
  des,
  icon: String(id),
}));

export const heroAttributeStarSetting: HeroAttributeStarSettingRow[] = careers.flatMap((heroType) =>
  qualities.flatMap((quality) =>
    upTo(MAX_STARS[quality]).map((heroStar) => {
      const share = (QUALITY_PERCENT[quality] * (100 + STAR_PERCENT * (heroStar - 1))) / 100;
      return {
        heroType,
        heroQuality: firstStep(quality),
        heroStar,
        heroLvMax: Math.min(20 + quality * 5 + heroStar * 5, CAMP_STATS.topLevel),
        hpMultiplier: Math.round(share * CAREERS[heroType].hp),
        attributeMultiplier: Math.round(share * CAREERS[heroType].atk),
      };
    }),
  ),
);

export const heroAttributeStrengthenSetting: HeroAttributeStrengthenSettingRow[] = careers.flatMap(
  (heroType) =>
    upTo(HeroMaxQuality).map((step) => ({
      heroType,
      heroLvMax: Math.min(40 + heroGrade(step).quality * 10, CAMP_STATS.topLevel),
    })),
);

/** Ten pieces are one hero more of the kind. */
export const heroStarCost: HeroStarCostRow[] = qualities.flatMap((quality) =>
  upTo(MAX_STARS[quality]).map((heroStar) => {
    const top = heroStar === MAX_STARS[quality];
    return {
      heroQuality: firstStep(quality),
      heroStar,
      cardCost: top ? -1 : 10 * Math.ceil(heroStar / 3),
      goldCost: top ? -1 : 500 * quality * heroStar,
    };
  }),
);

/** Quality is a hero's own and never changes. */
export const heroBreakCostSetting: HeroBreakCostSettingRow[] = upTo(HeroMaxQuality).map(() => ({
  cost1: '-1',
  cost2: '-1',
  costItem: '-1',
  costItemType: '1:2:3:4:5',
}));

export const heroLvUpCost: HeroLvUpCostRow[] = upTo(CAMP_STATS.topLevel - 1).map((level) => ({
  cost1: Math.round(10 * 1.05 ** (level - 1)),
  cost2: Math.round(100 * 1.07 ** (level - 1)),
}));

/** What one to five heroes of the rarest kinds in a team are worth. */
export const resonanceSetting: ResonanceSettingRow[] = resonantQualities.flatMap((quality, i) =>
  upTo(5).map((count) => {
    const strength = count + 5 * i;
    return {
      condition: `${firstStep(quality)}#${count}`,
      atk: strength,
      hp: strength,
      addSkillDamage: count >= 3 ? strength : 0,
      reduceSkillDamage: count >= 4 ? strength : 0,
    };
  }),
);
