import { SinglonUtil } from '../../../base/singlon';
import { Attr } from '../../../data/props';
import { BASIS_POINT } from '../../core/prop/propertyComplexInfo';

/** Properties of a living role, or of a dead one at its death. */
interface PropSource {
  getPropValue(id: number): number;
}

/** Attribute IDs for one element. */
interface ElementProps {
  /** Bonus on the damage. */
  add: number;
  /** Reduction of the damage by the target. */
  reduce: number;
  /** Bonus on the attack value. */
  addAtk: number;
}

/** In the order of `Element`, which starts with "none". */
const PROPS_BY_ELEMENT: readonly (ElementProps | undefined)[] = [
  undefined,
  { add: Attr.iceAdd, reduce: Attr.iceReduce, addAtk: Attr.iceAtkAdd },
  { add: Attr.fireAdd, reduce: Attr.fireReduce, addAtk: Attr.fireAtkAdd },
  { add: Attr.thunderAdd, reduce: Attr.thunderReduce, addAtk: Attr.thunderAtkAdd },
];

/** Reads the elemental attributes of roles, in basis points. */
export class BattleRoleUtil {
  static get me(): BattleRoleUtil {
    return SinglonUtil.getSinglon(BattleRoleUtil);
  }

  /** Returns the attack value for an element, including bonuses. */
  countElementAtkValue(info: PropSource | null | undefined, element: number, atk: number): number {
    const bonus = this.getElementAtkValue(info, element);
    return bonus > 0 ? Math.round(atk * (1 + BASIS_POINT * bonus)) : atk;
  }

  /** Returns the bonus on the attack value for an element. */
  getElementAtkValue(info: PropSource | null | undefined, element: number): number {
    return this.getElementProp(info, element, 'addAtk');
  }

  /** Returns the bonus on the damage of an element ("Per": 0.01 %). */
  getElementAddPer(info: PropSource | null | undefined, element: number): number {
    return this.getElementProp(info, element, 'add');
  }

  /** Returns how much the damage of an element is reduced. */
  getElementReducePer(info: PropSource | null | undefined, element: number): number {
    return this.getElementProp(info, element, 'reduce');
  }

  private getElementProp(
    info: PropSource | null | undefined,
    element: number,
    prop: keyof ElementProps,
  ): number {
    if (!info || !element) return 0;
    const props = PROPS_BY_ELEMENT[element];
    if (props) return info.getPropValue(props[prop]);
    console.warn(`未注册的元素类型:${element}`);
    return 0;
  }
}
