import { getResearchBonuses } from '../../data/bonuses';
import { Attr } from '../../data/props';
import { ResearchTarget } from '../../data/research';
import { AttrData } from '../../data/roleData';
import { computeAddedAmounts, computePower, getHeroBaseAttrs, sumAttrs } from '../../data/strength';
import { getUserGenData, serviceOf } from '../registry/serviceMgr';

export type AttrMap = Record<string | number, number>;
export interface PropEntry {
  propType: number | string;
  propValue: number;
}
/** Values of a hero that the formulas use. */
interface HeroValues {
  hp: number;
  atk: number;
  hpStar: number;
  atkStar: number;
  material: { basicCfg?: object };
}

export const PowerType = { Hero: 0, Unit: 1 } as const;

const attrMapsOf = (heroes: readonly { attrMap: AttrMap }[]): AttrMap[] =>
  heroes.map(({ attrMap }) => attrMap);
/** Returns a value for each attribute of the table, by default from `defaults`, or else 0. */
const fillMissing = (attributes: AttrMap, defaults: AttrMap = {}): AttrMap =>
  Object.fromEntries(AttrData.getAttrIds().map((id) => [id, attributes[id] ?? defaults[id] ?? 0]));

/** Returns the attributes that a table row raises. Hidden ones are only included with `showAll`. */
function readAttributes(row: object, showAll: boolean): { id: number; value: number }[] {
  const attributes: { id: number; value: number }[] = [];
  for (const name of AttrData.attrNames) {
    const attribute = AttrData.getAttrCfgByName(name);
    const value = Number((row as Record<string, number>)[name]) || 0;
    const isIncluded = value > 0 && (showAll || attribute?.isShow === 1);
    if (attribute && isIncluded) attributes.push({ id: attribute.id, value });
  }
  return attributes;
}

/** Attributes and power of heroes and camps, as displayed on screens. */
export const FormulaRoleUtils = {
  getHeroAttrMapNoEnhancement: (hero: HeroValues): AttrMap =>
    fillMissing(getHeroBaseAttrs(hero.material.basicCfg, hero)),

  /**
   * Returns the attributes of a camp's unit with research, in ascending order of their IDs. `rows` raise the attributes in
   * `base`, except for attack and hit points if `keepsBase` is true.
   */
  getOtherAttrList(
    rows: readonly object[] | null,
    base: AttrMap | null,
    showAll = false,
    keepsBase = false,
    unitType = 0,
  ): PropEntry[] {
    const map: AttrMap = { ...base };
    const add = (id: number, amount = 0): void => {
      map[id] = (map[id] ?? 0) + amount;
    };
    const research = getResearchBonuses(getUserGenData(), ResearchTarget.units, unitType);
    const attributes = (rows ?? []).flatMap((row) => readAttributes(row, showAll));
    for (const { id, value } of attributes) {
      add(id, value);
      add(id, research[id]); // Only once, because callers pass one row per unit.
    }
    if (keepsBase) for (const id of [Attr.atk, Attr.hp]) map[id] = base?.[id] ?? 0;
    // Research can also raise attributes by a percentage.
    for (const { target, addedAmount } of computeAddedAmounts(map, research))
      if (addedAmount > 0) map[target] += addedAmount;
    return Object.entries(map)
      .map(([propType, propValue]) => ({ propType, propValue }))
      .sort((a, b) => Number(a.propType) - Number(b.propType));
  },
  /** Returns the power of attributes: 8 per point of attack and 2 per hit point, times `factor`. */
  getOtherAttrPower(list: readonly PropEntry[], _type: number = PowerType.Unit, factor = 1): number {
    const sumOf = (id: number): number =>
      list
        .filter(({ propType }) => Number(propType) === id)
        .reduce((total, { propValue }) => total + propValue, 0);
    return Math.floor((8 * sumOf(Attr.atk) + 2 * sumOf(Attr.hp)) * factor);
  },

  // All below is unused so far, meant for screens that sum up attributes themselves.
  getHeroAttrMapByInfo: ({ attrMap }: { attrMap: AttrMap }): AttrMap => attrMap,
  getAllAttribute: (heroes: readonly { attrMap: AttrMap }[]): AttrMap => sumAttrs(attrMapsOf(heroes)),
  getHeroTotalPower: (heroes: readonly { attrMap: AttrMap }[]): number => computePower(attrMapsOf(heroes)),
  /** Returns the attributes from stars. For percentage attributes (19 to 21), the value is the number of points gained. */
  getHeroBaseExAttrMapByInfo(hero: HeroValues, bonus: AttrMap): AttrMap {
    const map = fillMissing(
      getHeroBaseAttrs(hero.material.basicCfg, { hp: hero.hpStar, atk: hero.atkStar }),
      bonus,
    );
    for (const { percentAttr, addedAmount } of computeAddedAmounts(map, bonus))
      map[percentAttr] = addedAmount;
    return map;
  },
  /** Returns the power of all heroes that are in a team. */
  getAllPower: (): number => FormulaRoleUtils.getHeroTotalPower(serviceOf('HeroService').upHeroList),
  addIProp2MapValue({ propType, propValue }: PropEntry, map: AttrMap): void {
    map[propType] = (map[propType] ?? 0) + propValue;
  },
  /** Removes the first property and its value from the list, and adds them to the map. */
  addArr2MapValue(list: number[], map: AttrMap): void {
    const [propType, propValue] = list.splice(0, 2);
    FormulaRoleUtils.addIProp2MapValue({ propType, propValue }, map);
  },
  addIProp2ArrValue(prop: PropEntry, list: PropEntry[]): void {
    const existingEntry = list.find(({ propType }) => propType === prop.propType);
    if (existingEntry) existingEntry.propValue += prop.propValue;
    else list.push(prop);
  },
};
