// Strength of heroes: a percentage of their career's camp, which is increased by stars and many other bonuses.

import type { PlayerDataReader } from '../base/ids';
import {
  type BonusSums,
  getEquipBonuses,
  getFashionBonuses,
  getGuestBonuses,
  getHandbookBonuses,
  getMedalBonuses,
  getResearchBonuses,
  sumBonuses,
} from './bonuses';
import { HOUSE } from './careers';
import { CastleData } from './castleData';
import { HeroData } from './heroData';
import { Attr, extPropEnumNum, type Prop, PropNumberType } from './props';
import { ResearchTarget } from './research';
import { AttrData, RoleData } from './roleData';
import type { HeroRow, HeroStarsRow } from './rows';
import { Camps, Heroes, PlayerValues, Teams } from './storedValues';
import { splitList } from './tables';

/** Values by `Attr`. */
type AttrValues = Record<number, number>;
export interface Strength {
  hp: number;
  atk: number;
}

/** Returns the percentage bonuses for the heroes of a career. The house only has bonuses from equipment. */
export const getCareerBonuses = (playerData: PlayerDataReader, career: number): BonusSums =>
  career === HOUSE
    ? getEquipBonuses(playerData, career)
    : sumBonuses([
        getEquipBonuses(playerData, career),
        getHandbookBonuses(playerData),
        getFashionBonuses(playerData),
        getGuestBonuses(playerData),
      ]);

/** Target of star bonuses for the whole team. */
export const TEAM_TARGET = 0;
export const HERO_TARGET = 1;
/**
 * Returns the bonuses of a hero's stars. In the table, they are "star:attribute:value:target", valid from that star on.
 */
export function getStarBonuses(row: HeroRow | undefined, star: number): Required<Prop>[] {
  const bonuses: Required<Prop>[] = [];
  for (const entry of splitList(row?.lineupAttribute)) {
    const [minStar, propType, propValue, targetType = TEAM_TARGET] = entry.split(':').map(Number);
    if (star >= minStar) bonuses.push({ propType, propValue, targetType });
  }
  return bonuses;
}
type GetStars = (hero: number) => number;
export const createStarGetter =
  (playerData: PlayerDataReader): GetStars =>
  (id) =>
    playerData.get(Heroes.byId(id))?.heroStar ?? 0;
/** Returns the bonuses that the stars of all heroes in the team give to the whole team. */
export function getTeamBonuses(
  playerData: PlayerDataReader,
  starsOf = createStarGetter(playerData),
): BonusSums {
  const team = playerData.get(Teams.byId(playerData.get(PlayerValues.selectedTeam)));
  const sums: BonusSums = {};
  for (const heroId of team.heroIdList) {
    const heroBonuses = getStarBonuses(HeroData.getHeroCfg(heroId), starsOf(heroId));
    for (const { propType, propValue, targetType } of heroBonuses) {
      if (targetType === TEAM_TARGET) sums[propType] = (sums[propType] ?? 0) + propValue;
    }
  }
  return sums;
}

interface AddedAmount {
  percentAttr: number;
  target: number;
  displayProp: number;
  addedAmount: number;
}
/** Percentage attributes. Each increases `target`, and `displayProp` shows the added amount. */
const PERCENT_BONUSES = [
  { percentAttr: Attr.atkPercent, target: Attr.atk, displayProp: extPropEnumNum.ATK_ADD },
  { percentAttr: Attr.defPercent, target: Attr.def, displayProp: extPropEnumNum.ARM_ADD },
  { percentAttr: Attr.hpPercent, target: Attr.hp, displayProp: extPropEnumNum.HP_ADD },
];
/** Returns the amounts that percentage attributes add to other attributes. */
export function computeAddedAmounts(attrs: AttrValues, percentages: BonusSums): AddedAmount[] {
  const addedAmounts: AddedAmount[] = [];
  for (const { percentAttr, target, displayProp } of PERCENT_BONUSES) {
    const rate = percentages[percentAttr] ?? 0;
    // Also skips NaN.
    if (!(rate > 0)) continue;
    const isInBasisPoints = AttrData.getAttrCfgById(percentAttr)?.numberType === PropNumberType.PER_MILLION;
    const divisor = isInBasisPoints ? 10000 : 1;
    // Multiplies before dividing, because 0.29 * 100 is slightly less than 29.
    const addedAmount = Math.floor((rate * (attrs[target] ?? 0)) / divisor);
    addedAmounts.push({ percentAttr, target, displayProp, addedAmount });
  }
  return addedAmounts;
}

export const campLevel = (playerData: PlayerDataReader, building: number): number =>
  playerData.get(Camps.byId(building)).campLevel ?? 1;
export const unitOf = (building: number) =>
  RoleData.getRoleCfg(CastleData.castleBuildingsCfg(building)?.mappingId ?? 0);
/** Returns what a building's unit has gained up to a level. */
export const getLevelGrowth = (building: number, level: number): Strength | undefined =>
  CastleData.getCastleBuildingCfg(CastleData.castleBuildingsCfg(building)?.unitType ?? building, level);
/** Returns the strength of a building's unit without research. Medals only affect camps. */
export function getUnitStrength(playerData: PlayerDataReader, building: number): Strength {
  const unit = unitOf(building);
  const growth = getLevelGrowth(building, campLevel(playerData, building));
  const medals = building === HOUSE ? {} : getMedalBonuses(playerData, 'heroProps1');
  return {
    hp: (medals[Attr.hp] ?? 0) + (unit?.hp ?? 0) + (growth?.hp ?? 0),
    atk: (medals[Attr.atk] ?? 0) + (unit?.atk ?? 0) + (growth?.atk ?? 0),
  };
}
/** Returns the strength of a building's unit with research. Heroes get a percentage of it. */
export function getCampStrength(playerData: PlayerDataReader, building: number): Strength {
  const { hp, atk } = getUnitStrength(playerData, building);
  const attrs: AttrValues = { [Attr.hp]: hp, [Attr.atk]: atk };
  const research = getResearchBonuses(playerData, ResearchTarget.units, unitOf(building)?.type);
  for (const { target, addedAmount } of computeAddedAmounts(attrs, research)) attrs[target] += addedAmount;
  return { hp: attrs[Attr.hp], atk: attrs[Attr.atk] };
}

/** Returns the attributes of a hero without research: `strength`, and the columns of its row. */
export function getHeroBaseAttrs(row: object | undefined, { hp, atk }: Strength): AttrValues {
  const columns = (row ?? {}) as Record<string, number>;
  const attrs: AttrValues = {};
  for (const id of AttrData.getAttrIds()) {
    const { dataName = '' } = AttrData.getAttrCfgById(id) ?? {};
    if (dataName in columns) attrs[id] = Number(columns[dataName]) || 0;
  }
  return { ...attrs, [Attr.atk]: atk, [Attr.hp]: hp, [Attr.maxHp]: hp };
}
/**
 * Adds the bonuses of research, including what its percentages add to attack, defence and `Attr.hp`. `Attr.maxHp` stays
 * lower, because everything that needs the total reads `Attr.hp`.
 */
function withResearch(baseAttrs: AttrValues, research: BonusSums): AttrValues {
  const attrs = { ...research };
  for (const id of AttrData.getAttrIds()) attrs[id] = (baseAttrs[id] ?? 0) + (research[id] ?? 0);
  for (const { target, displayProp, addedAmount } of computeAddedAmounts(attrs, research)) {
    attrs[target] += addedAmount;
    attrs[displayProp] = addedAmount;
  }
  return attrs;
}

/** Returns the sum of the attributes of several heroes. */
export function sumAttrs(heroes: readonly AttrValues[]): AttrValues {
  const sums: AttrValues = {};
  for (const attrs of heroes) {
    for (const id in attrs) {
      if (attrs[id] > 0) sums[id] = (sums[id] ?? 0) + Math.ceil(attrs[id]);
    }
  }
  if (sums[Attr.hp] !== undefined) sums[Attr.maxHp] = sums[Attr.hp];
  return sums;
}
/** Returns the combat power of several heroes. */
export function computePower(heroes: readonly AttrValues[]): number {
  const sums = sumAttrs(heroes);
  let total = 0;
  for (const id of AttrData.getAttrIds()) {
    const { defaultValue = 0, parmForce = 0 } = AttrData.getAttrCfgById(id) ?? {};
    total += ((sums[id] ?? 0) - defaultValue) * parmForce;
  }
  return Math.ceil(total);
}

/** A hero that the player owns, or could own. */
export interface HeroState {
  row: HeroRow | undefined;
  /** Multipliers for the hero's stars. */
  stars: HeroStarsRow | undefined;
  /** True if the hero is in the selected team. */
  inTeam: boolean;
}
interface HeroStrength extends Strength {
  /** All attributes including research. `hp` and `atk` exclude it. */
  attrs: AttrValues;
  power: number;
}
/**
 * Returns a function that calculates the strength of heroes. Bonuses that heroes share are cached, so a new function is
 * needed after changes. `starsOf` can simulate other stars.
 */
export function createStrengthCalculator(
  playerData: PlayerDataReader,
  starsOf?: GetStars,
): (hero: HeroState) => HeroStrength {
  const teamBonuses = getTeamBonuses(playerData, starsOf);
  const bonusesByCareer = new Map<number, { percentages: BonusSums; camp: Strength; research: BonusSums }>();
  const getCachedBonuses = (career: number) => {
    const bonuses = bonusesByCareer.get(career) ?? {
      percentages: getCareerBonuses(playerData, career),
      camp: getCampStrength(playerData, career),
      research: getResearchBonuses(playerData, ResearchTarget.heroes, career),
    };
    bonusesByCareer.set(career, bonuses);
    return bonuses;
  };
  return ({ row, stars, inTeam }) => {
    const { percentages, camp, research } = getCachedBonuses(row?.heroType ?? 1);
    const scaleCampValue = (campValue: number, percentAttr: number, starMultiplier = 0): number => {
      const careerBonus = percentages[percentAttr] ?? 0;
      const teamBonus = inTeam ? (teamBonuses[percentAttr] ?? 0) : 0;
      const basisPoints = careerBonus + teamBonus + starMultiplier;
      return Math.floor((basisPoints / 10000) * campValue);
    };
    const hp = scaleCampValue(camp.hp, Attr.hpPercent, stars?.hpMultiplier);
    const atk = scaleCampValue(camp.atk, Attr.atkPercent, stars?.attributeMultiplier);
    const attrs = withResearch(getHeroBaseAttrs(row, { hp, atk }), research);
    const factor = RoleData.getRoleCfg(row?.soldierType ?? 0)?.coeForce ?? 1;
    return { hp, atk, attrs, power: Math.floor(computePower([attrs]) * factor) };
  };
}
