import { SinglonUtil } from '../../../base/singlon';
import { Attr } from '../../../data/props';
import { BASIS_POINT } from '../../core/prop/propertyComplexInfo';

/** Properties of a living role, or of a dead one at its death. */
export interface PropSource {
  getPropValue(id: number): number;
}

interface ElementProps {
  add: number;
  reduce: number;
  addAtk: number;
}

/** Properties by `Element`. */
const ELEMENTS: readonly (ElementProps | undefined)[] = [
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

  getElementAtkValue(info: PropSource | null | undefined, element: number): number {
    return this.valueOf(info, element, 'addAtk');
  }

  getElementAddPer(info: PropSource | null | undefined, element: number): number {
    return this.valueOf(info, element, 'add');
  }

  getElementReducePer(info: PropSource | null | undefined, element: number): number {
    return this.valueOf(info, element, 'reduce');
  }

  private valueOf(info: PropSource | null | undefined, element: number, prop: keyof ElementProps): number {
    if (!info || !element) return 0;
    const props = ELEMENTS[element];
    if (props) return info.getPropValue(props[prop]);
    console.warn(`未注册的元素类型:${element}`);
    return 0;
  }
}
