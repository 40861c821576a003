// How strong heroes are: the camp of their career, their own share of it, and all that raises the share.

import type { CellReader } from '../base/ids';
import {
  type AttrSums,
  addSums,
  equipmentSums,
  fashionSums,
  guestSums,
  handbookSums,
  medalSums,
  researchSums,
} from './bonuses';
import { HOUSE } from './careers';
import { CastleData } from './castleData';
import { Camps, Global, Heroes, Teams } from './cells';
import { HeroData } from './heroData';
import { Attr, extPropEnumNum, type Prop, PropNumberType } from './props';
import { EffectKind } from './research';
import { AttrData, RoleData } from './roleData';
import type { HeroAttributeStarSettingRow, HeroBasicSettingRow } from './rows';
import { splitList } from './tables';

export interface Strength {
  hp: number;
  atk: number;
}

/** All that raises the heroes of a career by a share of their camp. The house has its equipment alone. */
export const buildingBonuses = (cells: CellReader, building: number): AttrSums =>
  building === HOUSE
    ? equipmentSums(cells, building)
    : addSums([equipmentSums(cells, building), handbookSums(cells), fashionSums(cells), guestSums(cells)]);

const TEAM_TARGET = 0;
/** What a hero's stars add. The table writes "star:property:value:target": it counts from that star on. */
export const starAttrs = (row: HeroBasicSettingRow | undefined, star: number): Required<Prop>[] =>
  splitList(row?.lineupAttribute).flatMap((entry) => {
    const [from, propType, propValue, targetType = TEAM_TARGET] = entry.split(':').map(Number);
    return star >= from ? { propType, propValue, targetType } : [];
  });
type Stars = (hero: number) => number;
export const starReader =
  (cells: CellReader): Stars =>
  (id) =>
    cells.get(Heroes.at(id))?.heroStar ?? 0;
/** What the stars of all who fight add to everybody in their team. */
export const teamSums = (cells: CellReader, starsOf = starReader(cells)): AttrSums =>
  addSums(
    cells
      .get(Teams.at(cells.get(Global.team)))
      .heroIdList.flatMap((id) => starAttrs(HeroData.getHeroCfg(id), starsOf(id)))
      .map(({ propType, propValue, targetType }) =>
        targetType === TEAM_TARGET ? { [propType]: propValue } : {},
      ),
  );

/** Shares: [the share, the attribute that it raises, where the added amount is noted]. */
const PERCENT_BONUSES = [
  [Attr.atkPercent, Attr.atk, extPropEnumNum.ATK_ADD],
  [Attr.defPercent, Attr.def, extPropEnumNum.ARM_ADD],
  [Attr.hpPercent, Attr.hp, extPropEnumNum.HP_ADD],
] as const;
/** How much shares add to the attributes that they raise. */
export const percentBonuses = (attrs: AttrSums, shares: AttrSums) =>
  PERCENT_BONUSES.flatMap(([share, target, told]) => {
    const rate = shares[share] ?? 0;
    const whole = AttrData.getAttrCfgById(share)?.numberType === PropNumberType.PER_MILLION ? 10000 : 1;
    // Multiplied first: to the computer 0.29 × 100 is a little less than 29.
    return rate > 0 ? { share, target, told, added: Math.floor((rate * (attrs[target] ?? 0)) / whole) } : [];
  });

export const campLevel = (cells: CellReader, building: number): number =>
  cells.get(Camps.at(building)).campLevel ?? 1;
export const unitOf = (building: number) =>
  RoleData.getRoleCfg(CastleData.castleBuildingsCfg(building)?.mappingId ?? 0);
/** What a building's unit has gained up to a level. */
export const levelGrowth = (building: number, level: number): Strength | undefined =>
  CastleData.getCastleBuildingCfg(CastleData.castleBuildingsCfg(building)?.unitType ?? building, level);
/** A building's own unit, before research. Medals are for the camps. */
export function unitStrength(cells: CellReader, building: number): Strength {
  const parts = [unitOf(building), levelGrowth(building, campLevel(cells, building))];
  const medals = building === HOUSE ? {} : medalSums(cells, 'heroProps1');
  const sum = (name: keyof Strength): number =>
    parts.reduce((all, part) => all + (part?.[name] ?? 0), medals[Attr[name]] ?? 0);
  return { hp: sum('hp'), atk: sum('atk') };
}
/** The same with research. The heroes of the camp's career have a share of it. */
export function campStrength(cells: CellReader, building: number): Strength {
  const { hp, atk } = unitStrength(cells, building);
  const attrs: AttrSums = { [Attr.hp]: hp, [Attr.atk]: atk };
  const research = researchSums(cells, EffectKind.units, unitOf(building)?.type);
  for (const { target, added } of percentBonuses(attrs, research)) attrs[target] += added;
  return { hp: attrs[Attr.hp], atk: attrs[Attr.atk] };
}

/** What a hero has without research: hit points, attack, and what its row says. */
export function heroBaseAttrs(row: object | undefined, { hp, atk }: Strength): AttrSums {
  const columns = (row ?? {}) as Record<string, number>;
  const attrs: AttrSums = {};
  for (const id of AttrData.getAttrIds()) {
    const { dataName = '' } = AttrData.getAttrCfgById(id) ?? {};
    if (dataName in columns) attrs[id] = Number(columns[dataName]) || 0;
  }
  return { ...attrs, [Attr.atk]: atk, [Attr.hp]: hp, [Attr.maxHp]: hp };
}
function withResearch(own: AttrSums, research: AttrSums): AttrSums {
  const attrs = { ...research };
  for (const id of AttrData.getAttrIds()) attrs[id] = (own[id] ?? 0) + (research[id] ?? 0);
  for (const { target, told, added } of percentBonuses(attrs, research)) {
    attrs[target] += added;
    attrs[told] = added;
  }
  return attrs;
}

/** The attributes of all these heroes together. */
export function sumAttrs(heroes: readonly AttrSums[]): AttrSums {
  const sums: AttrSums = {};
  for (const attrs of heroes)
    for (const id in attrs) if (attrs[id] > 0) sums[id] = (sums[id] ?? 0) + Math.ceil(attrs[id]);
  if (sums[Attr.hp] !== undefined) sums[Attr.maxHp] = sums[Attr.hp];
  return sums;
}
/** The same as one number. */
export function totalPower(heroes: readonly AttrSums[]): number {
  const sums = sumAttrs(heroes);
  let total = 0;
  for (const id of AttrData.getAttrIds()) {
    const { defaultValue = 0, parmForce = 0 } = AttrData.getAttrCfgById(id) ?? {};
    total += ((sums[id] ?? 0) - defaultValue) * parmForce;
  }
  return Math.ceil(total);
}

/** A hero of the player, or one that he could have. */
export interface HeroState {
  row: HeroBasicSettingRow | undefined;
  /** What its stars make of it. */
  stars: HeroAttributeStarSettingRow | undefined;
  /** Whether it fights in the team. */
  inTeam: boolean;
}
interface HeroStrength extends Strength {
  /** Everything, with research. `hp` and `atk` are without it. */
  attrs: AttrSums;
  power: number;
}
/** What heroes share is reckoned once: after a change this is asked anew. `starsOf` may suppose that one has risen. */
export function createStrengthCalculator(
  cells: CellReader,
  starsOf?: Stars,
): (hero: HeroState) => HeroStrength {
  const team = teamSums(cells, starsOf);
  const careers = new Map<number, { shares: AttrSums; camp: Strength; research: AttrSums }>();
  const careerOf = (career: number) => {
    const known = careers.get(career) ?? {
      shares: buildingBonuses(cells, career),
      camp: campStrength(cells, career),
      research: researchSums(cells, EffectKind.heroes, career),
    };
    careers.set(career, known);
    return known;
  };
  return ({ row, stars, inTeam }) => {
    const { shares, camp, research } = careerOf(row?.heroType ?? 1);
    const part = (whole: number, share: number, own = 0): number =>
      Math.floor((((shares[share] ?? 0) + (inTeam ? (team[share] ?? 0) : 0) + own) / 10000) * whole);
    const hp = part(camp.hp, Attr.hpPercent, stars?.hpMultiplier);
    const atk = part(camp.atk, Attr.atkPercent, stars?.attributeMultiplier);
    const attrs = withResearch(heroBaseAttrs(row, { hp, atk }), research);
    const factor = RoleData.getRoleCfg(row?.soldierType ?? 0)?.coeForce ?? 1;
    return { hp, atk, attrs, power: Math.floor(totalPower([attrs]) * factor) };
  };
}
