// Attributes and strength of heroes and of the castle's camps, as the screens show them.

import { ObjectUtils } from '../../base/objectUtils';
import { Attr, extPropEnumNum, PropNumberType } from '../../data/props';
import { EffectKind } from '../../data/research';
import { AttrData } from '../../data/roleData';
import { serviceOf } from '../framework/serviceMgr';

export type AttrMap = Record<string | number, number>;
export interface PropEntry {
  propType: number | string;
  propValue: number;
}
/** What the formulas ask of a hero. */
interface HeroValues {
  hp: number;
  atk: number;
  hpStar: number;
  atkStar: number;
  job: number;
  material: { basicCfg?: unknown };
  attrMap: AttrMap;
}

export const PowerType = { Hero: 0, Unit: 1 } as const;
/** Bonuses in percent: [the bonus, the attribute that it raises, where the added amount is noted]. */
const BONUSES = [
  [Attr.atkPercent, Attr.atk, extPropEnumNum.ATK_ADD],
  [Attr.defPercent, Attr.def, extPropEnumNum.ARM_ADD],
  [Attr.hpPercent, Attr.hp, extPropEnumNum.HP_ADD],
] as const;

const furnaceBonus = (kind: number, job: number): AttrMap => ({
  ...serviceOf('FurnaceService').getAttrAddValueMap(kind, job),
});
const rateOf = (id: number, value = 0): number =>
  AttrData.getAttrCfgById(id)?.numberType === PropNumberType.PER_MILLION ? value / 10000 : value;

function heroMap(hero: HeroValues, hp: number, atk: number, bonus: AttrMap, always: boolean): AttrMap {
  const row = (hero.material.basicCfg ?? {}) as Record<string, number>;
  const map: AttrMap = { ...(always ? bonus : {}) };
  for (const id of AttrData.getAttrIds()) {
    const add = bonus[id] ?? 0;
    const { dataName = '' } = AttrData.getAttrCfgById(id) ?? {};
    if (id === Attr.hp || id === Attr.maxHp) map[id] = hp + (always ? add : 0);
    else if (id === Attr.atk) map[id] = atk + (always ? add : 0);
    else if (dataName in row) map[id] = (Number(row[dataName]) || 0) + (always ? add : 0);
    else map[id] = add;
  }
  return map;
}

export const FormulaRoleUtils = {
  getHeroAttrMapByInfo(hero: HeroValues): AttrMap {
    const bonus = furnaceBonus(EffectKind.heroes, hero.job);
    const map = heroMap(hero, hero.hp, hero.atk, bonus, true);
    for (const [source, target, told] of BONUSES) {
      const rate = rateOf(source, bonus[source]);
      if (rate <= 0) continue;
      const added = Math.floor(rate * (map[target] ?? 0));
      map[target] = (map[target] ?? 0) + added;
      map[told] = added;
    }
    return map;
  },
  getHeroAttrMapNoEnhancement: (hero: HeroValues): AttrMap => heroMap(hero, hero.hp, hero.atk, {}, true),

  getAllAttribute(heroes: readonly HeroValues[]): AttrMap {
    const sums: AttrMap = {};
    for (const { attrMap } of heroes)
      for (const [key, value] of Object.entries(attrMap))
        if (value > 0) sums[key] = (sums[key] ?? 0) + Math.ceil(value);
    if (sums[Attr.hp] !== undefined) sums[Attr.maxHp] = sums[Attr.hp];
    return sums;
  },
  getHeroTotalPower(heroes: readonly HeroValues[]): number {
    const sums = FormulaRoleUtils.getAllAttribute(heroes);
    let total = 0;
    for (const id of AttrData.getAttrIds()) {
      const { defaultValue = 0, parmForce = 0 } = AttrData.getAttrCfgById(id) ?? {};
      total += ((sums[id] ?? 0) - defaultValue) * parmForce;
    }
    return Math.ceil(total);
  },

  /** The attributes of a camp's unit, by ascending id. */
  getOtherAttrList(
    rows: readonly object[] | null,
    base: AttrMap | null,
    showAll = false,
    keepBase = false,
    unitType = 0,
  ): PropEntry[] {
    const map: AttrMap = ObjectUtils.deepCopy(base ?? {});
    const bonus = furnaceBonus(EffectKind.units, unitType);
    for (const row of (rows ?? []) as Record<string, number>[]) {
      for (const name of AttrData.attrNames) {
        const attribute = AttrData.getAttrCfgByName(name);
        const value = Number(row[name]) || 0;
        if (attribute && value > 0 && (showAll || attribute.isShow === 1))
          map[attribute.id] = (map[attribute.id] ?? 0) + value + (bonus[attribute.id] ?? 0);
      }
    }
    if (keepBase) for (const id of [Attr.atk, Attr.hp]) map[id] = base?.[id] ?? 0;
    for (const [source, target] of BONUSES) {
      const rate = rateOf(source, bonus[source]);
      if (rate > 0 && map[target] > 0) map[target] += Math.floor(rate * map[target]);
    }
    return Object.entries(map)
      .map(([propType, propValue]) => ({ propType, propValue }))
      .sort((a, b) => Number(a.propType) - Number(b.propType));
  },
  getOtherAttrPower(list: readonly PropEntry[], _type: number = PowerType.Unit, factor = 1): number {
    const sum = (id: number, weight: number): number =>
      list.reduce((all, prop) => all + (Number(prop.propType) === id ? weight * prop.propValue : 0), 0);
    return Math.floor((sum(Attr.atk, 8) + sum(Attr.hp, 2)) * factor);
  },

  // Nothing in the game uses these yet: for screens that add attributes up by themselves.
  /** The attributes that the team's stars add. Those in percent, 19 to 21, hold amounts here. */
  getHeroBaseExAttrMapByInfo(hero: HeroValues, bonus: AttrMap): AttrMap {
    const map = heroMap(hero, hero.hpStar, hero.atkStar, bonus, false);
    for (const [source, target] of BONUSES) {
      const rate = rateOf(source, bonus[source]);
      if (rate > 0) map[source] = Math.floor(rate * (map[target] ?? 0));
    }
    return map;
  },
  /** The strength of all heroes who stand in a team. */
  getAllPower: (): number => FormulaRoleUtils.getHeroTotalPower(serviceOf('HeroService').upHeroList),
  addIProp2MapValue({ propType, propValue }: PropEntry, map: AttrMap): void {
    map[propType] = (map[propType] ?? 0) + propValue;
  },
  /** Takes a property and its value off the front of the list and adds them to the map. */
  addArr2MapValue(list: number[], map: AttrMap): void {
    const [propType, propValue] = list.splice(0, 2);
    FormulaRoleUtils.addIProp2MapValue({ propType, propValue }, map);
  },
  addIProp2ArrValue(prop: PropEntry, list: PropEntry[]): void {
    const same = list.find(({ propType }) => propType === prop.propType);
    if (same) same.propValue += prop.propValue;
    else list.push(prop);
  },
};
