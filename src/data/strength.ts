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
export const getStarBonuses = (row: HeroRow | undefined, star: number): Required<Prop>[] =>
  splitList(row?.lineupAttribute).flatMap((entry) => {
    const [minStar, propType, propValue, targetType = TEAM_TARGET] = entry.split(':').map(Number);
    return star >= minStar ? { propType, propValue, targetType } : [];
  });
type GetStars = (hero: number) => number;
export const createStarGetter =
  (playerData: PlayerDataReader): GetStars =>
  (id) =>
    playerData.get(Heroes.byId(id))?.heroStar ?? 0;
/** Returns the bonuses that the stars of all heroes in the team give to the whole team. */
export const getTeamBonuses = (
  playerData: PlayerDataReader,
  starsOf = createStarGetter(playerData),
): BonusSums =>
  sumBonuses(
    playerData
      .get(Teams.byId(playerData.get(PlayerValues.selectedTeam)))
      .heroIdList.flatMap((id) => getStarBonuses(HeroData.getHeroCfg(id), starsOf(id)))
      .map(({ propType, propValue, targetType }) =>
        targetType === TEAM_TARGET ? { [propType]: propValue } : {},
      ),
  );

/** Percentage attribute, the attribute that it increases, and the property that shows the added amount. */
const PERCENT_BONUSES = [
  [Attr.atkPercent, Attr.atk, extPropEnumNum.ATK_ADD],
  [Attr.defPercent, Attr.def, extPropEnumNum.ARM_ADD],
  [Attr.hpPercent, Attr.hp, extPropEnumNum.HP_ADD],
] as const;
/** Returns the amounts that percentage attributes add to other attributes. */
export const computeAddedAmounts = (attrs: AttrValues, percentages: BonusSums) =>
  PERCENT_BONUSES.flatMap(([percentAttr, target, displayProp]) => {
    const rate = percentages[percentAttr] ?? 0;
    const divisor =
      AttrData.getAttrCfgById(percentAttr)?.numberType === PropNumberType.PER_MILLION ? 10000 : 1;
    // Multiplies before dividing, because 0.29 * 100 is slightly less than 29.
    return rate > 0
      ? {
          percentAttr,
          target,
          displayProp,
          addedAmount: Math.floor((rate * (attrs[target] ?? 0)) / divisor),
        }
      : [];
  });

export const campLevel = (playerData: PlayerDataReader, building: number): number =>
  playerData.get(Camps.byId(building)).campLevel ?? 1;
export const unitOf = (building: number) =>
  RoleData.getRoleCfg(CastleData.castleBuildingsCfg(building)?.mappingId ?? 0);
/** Returns what a building's unit has gained up to a level. */
export const getLevelGrowth = (building: number, level: number): Strength | undefined =>
  CastleData.getCastleBuildingCfg(CastleData.castleBuildingsCfg(building)?.unitType ?? building, level);
/** Returns the strength of a building's unit without research. Medals only affect camps. */
export function getUnitStrength(playerData: PlayerDataReader, building: number): Strength {
  const sources = [unitOf(building), getLevelGrowth(building, campLevel(playerData, building))];
  const medals = building === HOUSE ? {} : getMedalBonuses(playerData, 'heroProps1');
  const sum = (name: keyof Strength): number =>
    sources.reduce((total, source) => total + (source?.[name] ?? 0), medals[Attr[name]] ?? 0);
  return { hp: sum('hp'), atk: sum('atk') };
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
  for (const attrs of heroes)
    for (const id in attrs) if (attrs[id] > 0) sums[id] = (sums[id] ?? 0) + Math.ceil(attrs[id]);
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
  const careers = new Map<number, { percentages: BonusSums; camp: Strength; research: BonusSums }>();
  const getCachedBonuses = (career: number) => {
    const bonuses = careers.get(career) ?? {
      percentages: getCareerBonuses(playerData, career),
      camp: getCampStrength(playerData, career),
      research: getResearchBonuses(playerData, ResearchTarget.heroes, career),
    };
    careers.set(career, bonuses);
    return bonuses;
  };
  return ({ row, stars, inTeam }) => {
    const { percentages, camp, research } = getCachedBonuses(row?.heroType ?? 1);
    // The factors are in basis points (0.01 %).
    const scaleCampValue = (campValue: number, percentAttr: number, starMultiplier = 0): number =>
      Math.floor(
        (((percentages[percentAttr] ?? 0) + (inTeam ? (teamBonuses[percentAttr] ?? 0) : 0) + starMultiplier) /
          10000) *
          campValue,
      );
    const hp = scaleCampValue(camp.hp, Attr.hpPercent, stars?.hpMultiplier);
    const atk = scaleCampValue(camp.atk, Attr.atkPercent, stars?.attributeMultiplier);
    const attrs = withResearch(getHeroBaseAttrs(row, { hp, atk }), research);
    const factor = RoleData.getRoleCfg(row?.soldierType ?? 0)?.coeForce ?? 1;
    return { hp, atk, attrs, power: Math.floor(computePower([attrs]) * factor) };
  };
}
