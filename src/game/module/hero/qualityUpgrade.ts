// The rules by which a hero rises to the next quality. Others give their strength for it: heroes, or cards that stand
// for heroes.

import { HeroData } from '../../../data/heroData';
import { HeroMaxQuality, HeroQualityToColorArr } from '../../../data/qualities';
import { splitList } from '../../../data/tables';
import { UserUniqueMaterial } from '../../../projectCore/services/materials';
import { ServiceMgr } from '../../framework/serviceMgr';
import { heroService } from '../../services/hero/heroService';
import { materialsOf } from '../../utils/materials';
import type { Hero } from './team';

export const MAX_SACRIFICES = 4;
/** Cards get numbers from here on, which no hero has. */
const HeroVirtual = 1_000_000;

/** A card that stands for any hero of its career. */
class CareerCard extends UserUniqueMaterial {
  readonly starCur = 1;
  readonly level = 0;
  readonly isSpecial = false;
  constructor(
    material: UserUniqueMaterial['material'],
    readonly job: number,
    index: number,
  ) {
    super(material, HeroVirtual + index + material.id);
  }
  get quality(): number {
    return (this.material.defineData as { quality: number }).quality;
  }
}
export type HeroOrCard = Hero | CareerCard;
export const isCard = (one: HeroOrCard): one is CareerCard => one instanceof CareerCard;

export interface Rule {
  /** Quality and number of the givers. */
  quality: number;
  count: number;
  /** Heroes of the same career may give; else only heroes of the same kind. */
  sameCareer: boolean;
}
export function findUpgradeRule(hero: Hero): Rule | null {
  const row = HeroData.getStarUpCostCfgByQuality(hero.quality);
  const sameCareer = row?.cost1 === '-1';
  const text = sameCareer ? row?.cost2 : row?.cost1;
  if (!text || text === '-1') return null;
  const [quality, count] = text.split('#').map(Number);
  return { quality, count: Math.min(count, MAX_SACRIFICES), sameCareer };
}
export const isMaxQuality = (hero: Hero): boolean =>
  hero.quality >= (hero.basicCfg?.highestQuality ?? HeroMaxQuality);

/** The player's cards that may be given for this hero. */
export function cardsFor(hero: Hero): CareerCard[] {
  const row = HeroData.getStarUpCostCfgByQuality(hero.quality);
  if (!row || !findUpgradeRule(hero) || row.costItem === '-1') return [];
  const place = row.costItemType.split(':').findIndex((career) => Number(career) === hero.career);
  const [type, id] = (splitList(row.costItem)[place] ?? '').split(':').map(Number);
  const material = materialsOf(type)?.getMaterialById(id);
  if (!material) return [];
  const count = ServiceMgr.me.getMaterialCount(type, id);
  return Array.from({ length: count }, (_, i) => new CareerCard(material, hero.career, i));
}

/** Whether a hero or a card may be chosen: as the one who rises while there is no `main`, else as a giver. */
export function canSelect(
  one: HeroOrCard,
  main: Hero | null,
  chosen: readonly (HeroOrCard | null)[],
): boolean {
  if (main && isMaxQuality(main)) return false;
  if (isCard(one) || chosen.some((other) => other?.gId === one.gId)) return true;
  if (!main) return one.quality < HeroMaxQuality;
  const rule = findUpgradeRule(main);
  if (!rule || one.quality !== rule.quality || one.inBattle) return false;
  return rule.sameCareer ? one.career === main.career : one.heroID === main.heroID;
}

/** Whether there are enough givers for this hero. */
function canUpgradeQuality(one: HeroOrCard, all: readonly Hero[]): boolean {
  if (isCard(one) || isMaxQuality(one)) return false;
  const rule = findUpgradeRule(one);
  if (!rule) return false;
  const givers = all.filter((other) => other.gId !== one.gId && canSelect(other, one, [])).length;
  const cards = rule.sameCareer
    ? heroService().CheckCommonMaterial(HeroQualityToColorArr[rule.quality], one.career)
    : 0;
  return givers + cards >= rule.count;
}

/** Whether a hero can rise to the next quality or get another star. */
export const hasUpgrade = (one: HeroOrCard, all: readonly Hero[]): boolean =>
  canUpgradeQuality(one, all) || (!isCard(one) && one.canUpgrade);

/** Compares two lists of values. The first difference decides, and the higher value comes first. */
const compare = (a: number[], b: number[]): number =>
  a.map((value, i) => b[i] - value).find((difference) => difference !== 0) ?? 0;
const rank = (hero: Hero): number[] => [
  hero.quality,
  Number(hero.basicCfg?.specialHero ?? 0),
  hero.level,
  -hero.gId,
];

export function sortCandidates(
  list: HeroOrCard[],
  main: Hero | null,
  chosen: readonly (HeroOrCard | null)[],
): HeroOrCard[] {
  const heroes = list.filter((one): one is Hero => !isCard(one));
  const keys = new Map(
    heroes.map((hero) => {
      const first = main
        ? [hero.gId === main.gId, canSelect(hero, main, chosen), chosen.includes(hero), hero.inBattle]
        : [hero.inBattle, hasUpgrade(hero, heroes)];
      return [hero, [...first.map(Number), ...rank(hero)]];
    }),
  );
  heroes.sort((a, b) => compare(keys.get(a)!, keys.get(b)!));
  const cards = list.filter(isCard);
  // Cards stand before heroes, so that they are used up first.
  const before = main && heroes[0]?.gId === main.gId ? 1 : 0;
  return main ? [...heroes.slice(0, before), ...cards, ...heroes.slice(before)] : [...heroes, ...cards];
}
