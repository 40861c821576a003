import { SinglonUtil } from '../../../base/singlon';
import { Attr } from '../../../data/props';

/** What the element rules read of a role, alive or as it was at its death. */
export interface PropSource {
  getPropValue(id: number): number;
}

interface ElementProps {
  add: number;
  reduce: number;
  addAtk: number;
}

/** Elements: 1 ice, 2 fire, 3 thunder. */
const ELEMENTS: readonly (ElementProps | undefined)[] = [
  undefined,
  { add: Attr.iceAdd, reduce: Attr.iceReduce, addAtk: Attr.iceAtkAdd },
  { add: Attr.fireAdd, reduce: Attr.fireReduce, addAtk: Attr.fireAtkAdd },
  { add: Attr.thunderAdd, reduce: Attr.thunderReduce, addAtk: Attr.thunderAtkAdd },
];

export class BattleRoleUtil {
  static get me(): BattleRoleUtil {
    return SinglonUtil.getSinglon(BattleRoleUtil);
  }

  /** The attack with which a role strikes in an element. */
  countElementAtkValue(info: PropSource | null | undefined, element: number, atk: number): number {
    const raise = this.getElementAtkValue(info, element);
    return raise > 0 ? Math.round(atk * (1 + 0.0001 * raise)) : atk;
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

  private valueOf(info: PropSource | null | undefined, element: number, kind: keyof ElementProps): number {
    if (!info || !element) return 0;
    const props = ELEMENTS[element];
    if (props) return info.getPropValue(props[kind]);
    console.warn(`未注册的元素类型:${element}`);
    return 0;
  }
}
