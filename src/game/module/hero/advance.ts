// The rules by which a hero rises to the next quality. Others give their strength for it: heroes, or cards that stand
// for heroes.

import { HeroData } from '../../../data/heroData';
import { HeroMaxQuality, HeroQualityToColorArr } from '../../../data/qualities';
import { partsOf } from '../../../data/tables';
import { UserUniqueMaterial } from '../../../projectCore/services/materials';
import { ServiceMgr } from '../../framework/serviceMgr';
import { heroService } from '../../services/hero/heroService';
import { materialsOf } from '../../utils/materials';
import type { Hero } from './team';

export const MOST_GIVERS = 4;
/** Cards get numbers from here on, which no hero has. */
const HeroVirtual = 1_000_000;

/** A card that stands for any hero of its career. */
class CommonCard extends UserUniqueMaterial {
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
export type Giver = Hero | CommonCard;
export const isCard = (one: Giver): one is CommonCard => one instanceof CommonCard;

export interface Rule {
  /** Quality and number of the givers. */
  quality: number;
  count: number;
  /** Heroes of the same career may give; else only heroes of the same kind. */
  sameCareer: boolean;
}
export function ruleFor(hero: Hero): Rule | null {
  const row = HeroData.getStarUpCostCfgByQuality(hero.quality);
  const sameCareer = row?.cost1 === '-1';
  const text = sameCareer ? row?.cost2 : row?.cost1;
  if (!text || text === '-1') return null;
  const [quality, count] = text.split('#').map(Number);
  return { quality, count: Math.min(count, MOST_GIVERS), sameCareer };
}
export const isAtTop = (hero: Hero): boolean =>
  hero.quality >= (hero.basicCfg?.highestQuality ?? HeroMaxQuality);

/** The player's cards that may be given for this hero. */
export function cardsFor(hero: Hero): CommonCard[] {
  const row = HeroData.getStarUpCostCfgByQuality(hero.quality);
  if (!row || !ruleFor(hero) || row.costItem === '-1') return [];
  const place = row.costItemType.split(':').findIndex((career) => Number(career) === hero.career);
  const [type, id] = (partsOf(row.costItem)[place] ?? '').split(':').map(Number);
  const material = materialsOf(type)?.getMaterialById(id);
  if (!material) return [];
  const count = ServiceMgr.me.getMaterialCount(type, id);
  return Array.from({ length: count }, (_, i) => new CommonCard(material, hero.career, i));
}

/** Whether a hero or a card may be chosen: as the one who rises while there is no `main`, else as a giver. */
export function mayChoose(one: Giver, main: Hero | null, chosen: readonly (Giver | null)[]): boolean {
  if (main && isAtTop(main)) return false;
  if (isCard(one) || chosen.some((other) => other?.gId === one.gId)) return true;
  if (!main) return one.quality < HeroMaxQuality;
  const rule = ruleFor(main);
  if (!rule || one.quality !== rule.quality || one.inBattle) return false;
  return rule.sameCareer ? one.career === main.career : one.heroID === main.heroID;
}

/** Whether there are enough givers for this hero. */
function canAdvance(one: Giver, all: readonly Hero[]): boolean {
  if (isCard(one) || isAtTop(one)) return false;
  const rule = ruleFor(one);
  if (!rule) return false;
  const givers = all.filter((other) => other.gId !== one.gId && mayChoose(other, one, [])).length;
  const cards = rule.sameCareer
    ? heroService().CheckCommonMaterial(HeroQualityToColorArr[rule.quality], one.career)
    : 0;
  return givers + cards >= rule.count;
}

/** Whether a hero can rise to the next quality or get another star. */
export const canGrow = (one: Giver, all: readonly Hero[]): boolean =>
  canAdvance(one, all) || (!isCard(one) && one.canUpgrade);

/** Compares two lists of values. The first difference decides, and the higher value comes first. */
const compare = (a: number[], b: number[]): number =>
  a.map((value, i) => b[i] - value).find((difference) => difference !== 0) ?? 0;
const rank = (hero: Hero): number[] => [
  hero.quality,
  Number(hero.basicCfg?.specialHero ?? 0),
  hero.level,
  -hero.gId,
];

export function sortGivers(list: Giver[], main: Hero | null, chosen: readonly (Giver | null)[]): Giver[] {
  const heroes = list.filter((one): one is Hero => !isCard(one));
  const keys = new Map(
    heroes.map((hero) => {
      const first = main
        ? [hero.gId === main.gId, mayChoose(hero, main, chosen), chosen.includes(hero), hero.inBattle]
        : [hero.inBattle, canGrow(hero, heroes)];
      return [hero, [...first.map(Number), ...rank(hero)]];
    }),
  );
  heroes.sort((a, b) => compare(keys.get(a)!, keys.get(b)!));
  const cards = list.filter(isCard);
  // Cards stand before heroes, so that they are used up first.
  const before = main && heroes[0]?.gId === main.gId ? 1 : 0;
  return main ? [...heroes.slice(0, before), ...cards, ...heroes.slice(before)] : [...heroes, ...cards];
}
