// Rules for upgrading a hero to the next quality. This consumes other heroes, or cards that replace heroes.

import { HeroData } from '../../../data/heroData';
import { HeroMaxQuality, HeroQualityToColorArr } from '../../../data/qualities';
import type { HeroQualityCostRow } from '../../../data/rows';
import { splitList } from '../../../data/tables';
import { type GenGameMaterialBase, UserUniqueMaterial } from '../../../projectCore/services/materials';
import { ServiceMgr } from '../../registry/serviceMgr';
import { heroService } from '../../services/hero/heroService';
import { getMaterialService } from '../../utils/materials';
import type { Hero } from './team';

export const MAX_CONSUMED_HEROES = 4;
/** First ID of cards. The IDs of heroes are lower, so both can be in the same list. */
const HeroVirtual = 1_000_000;

/** A card that replaces any hero of its career. */
class CareerCard extends UserUniqueMaterial<GenGameMaterialBase> {
  readonly starCur = 1;
  readonly level = 0;
  readonly isSpecial = false;
  constructor(
    material: GenGameMaterialBase,
    readonly job: number,
    index: number,
  ) {
    // Unique, because all cards in a list have the same material.
    super(material, HeroVirtual + index + material.id);
  }
  get quality(): number {
    return this.material.defineData.quality;
  }
}
export type HeroOrCard = Hero | CareerCard;
export const isCard = (candidate: HeroOrCard): candidate is CareerCard => candidate instanceof CareerCard;

interface UpgradeRule {
  /** Quality and number of the required heroes. */
  quality: number;
  count: number;
  /** True if the rule accepts all heroes of the career, false if it requires the same hero. */
  acceptsCareer: boolean;
}
/**
 * Returns the rule for a hero's next quality, or null if it has none. `cost1` requires the same hero, `cost2` any
 * hero of the career, and -1 marks the unused column.
 */
export function findUpgradeRule(hero: Hero): UpgradeRule | null {
  const row = HeroData.getStarUpCostCfgByQuality(hero.quality);
  const acceptsCareer = row?.cost1 === '-1';
  const text = acceptsCareer ? row?.cost2 : row?.cost1;
  if (!text || text === '-1') return null;
  const [quality, count] = text.split('#').map(Number);
  return { quality, count: Math.min(count, MAX_CONSUMED_HEROES), acceptsCareer };
}
export const isMaxQuality = (hero: Hero): boolean =>
  hero.quality >= (hero.basicCfg?.highestQuality ?? HeroMaxQuality);

/**
 * Returns the card that replaces heroes of a career, as `type:id:count`. `costItemType` lists the careers, and `costItem`
 * their cards, in the same order.
 */
export function findCareerCard(
  { costItemType, costItem }: HeroQualityCostRow,
  career: number,
): string | undefined {
  const index = costItemType.split(':').findIndex((id) => Number(id) === career);
  return splitList(costItem)[index];
}
/** Returns the player's cards that can replace heroes in this upgrade. */
function getReplacementCards(hero: Hero): CareerCard[] {
  const row = HeroData.getStarUpCostCfgByQuality(hero.quality);
  if (!row || !findUpgradeRule(hero) || row.costItem === '-1') return [];
  const card = findCareerCard(row, hero.career);
  if (!card) return [];
  const [type, id] = card.split(':').map(Number);
  const material = getMaterialService(type)?.getMaterialById(id);
  if (!material) return [];
  const count = ServiceMgr.me.getMaterialCount(type, id);
  return Array.from({ length: count }, (_, i) => new CareerCard(material, hero.career, i));
}

/** Returns whether the upgrade of `mainHero` accepts this hero or card. */
export function canConsume(candidate: HeroOrCard, mainHero: Hero): boolean {
  if (isMaxQuality(mainHero)) return false;
  if (isCard(candidate)) return true; // The list only contains the cards for this upgrade.
  const rule = findUpgradeRule(mainHero);
  if (!rule || candidate.quality !== rule.quality || candidate.inBattle) return false;
  return rule.acceptsCareer ? candidate.career === mainHero.career : candidate.heroID === mainHero.heroID;
}

/** Returns whether the player has enough heroes and cards to upgrade this hero. */
function canUpgradeQuality(mainHero: Hero, heroes: readonly Hero[]): boolean {
  const rule = findUpgradeRule(mainHero);
  if (!rule || isMaxQuality(mainHero)) return false;
  const consumableHeroes = heroes.filter((hero) => hero.gId !== mainHero.gId && canConsume(hero, mainHero));
  // Despite its name, `CheckCommonMaterial` returns the number of matching cards.
  const cardCount = rule.acceptsCareer
    ? heroService().CheckCommonMaterial(HeroQualityToColorArr[rule.quality], mainHero.career)
    : 0;
  return consumableHeroes.length + cardCount >= rule.count;
}
/** Returns whether a hero can reach the next quality, or get another star (`canUpgrade`). */
export const hasUpgrade = (candidate: HeroOrCard, heroes: readonly Hero[]): boolean =>
  !isCard(candidate) && (candidate.canUpgrade || canUpgradeQuality(candidate, heroes));

/** Compares two lists of sort keys. The first difference decides, and the higher value comes first. */
function compareKeys(a: number[], b: number[]): number {
  const i = a.findIndex((value, j) => value !== b[j]);
  return i < 0 ? 0 : b[i] - a[i];
}
function sortByKeys(heroes: readonly Hero[], getKeys: (hero: Hero) => number[]): Hero[] {
  const keysByHero = new Map(heroes.map((hero) => [hero, getKeys(hero)]));
  return [...heroes].sort((a, b) => compareKeys(keysByHero.get(a)!, keysByHero.get(b)!));
}
/** Returns sort keys for the strongest hero first, and the oldest of equal ones. */
const getStrengthKeys = (hero: Hero): number[] => [
  hero.quality,
  Number(hero.basicCfg?.specialHero ?? 0),
  hero.level,
  -hero.gId,
];

/** Returns the list from which the player selects the hero to upgrade: first the team, then heroes with an upgrade. */
export const listUpgradeableHeroes = (heroes: readonly Hero[]): Hero[] =>
  sortByKeys(heroes, (hero) => [
    Number(hero.inBattle),
    Number(hasUpgrade(hero, heroes)),
    ...getStrengthKeys(hero),
  ]);
/** Returns the list from which the player selects what the upgrade of `mainHero` consumes. */
export function listConsumableHeroes(
  heroes: readonly Hero[],
  mainHero: Hero,
  selectedCandidates: readonly (HeroOrCard | null)[],
): HeroOrCard[] {
  const otherHeroes = sortByKeys(
    heroes.filter((hero) => hero !== mainHero),
    (hero) => [
      Number(selectedCandidates.includes(hero)),
      Number(canConsume(hero, mainHero)),
      Number(hero.inBattle),
      ...getStrengthKeys(hero),
    ],
  );
  const showsOtherCareer = !heroes.includes(mainHero);
  if (showsOtherCareer) return otherHeroes;
  // Cards come before heroes, so that players use them first.
  return [mainHero, ...getReplacementCards(mainHero), ...otherHeroes];
}
