import { Attr } from '../../../data/props';

/** The numbers of a role by their names, alive or as they were at its death. */
export function withRoleProps<B extends abstract new (...args: any[]) => object>(Base: B) {
  abstract class RoleNumbers extends Base {
    abstract getPropValue(id: number): number;

    get hp(): number {
      return this.getPropValue(Attr.hp);
    }
    get maxHp(): number {
      return this.getPropValue(Attr.maxHp);
    }
    get atk(): number {
      return this.getPropValue(Attr.atk);
    }
    get arm(): number {
      return this.getPropValue(Attr.def);
    }
    get shield(): number {
      return this.getPropValue(Attr.shield);
    }
    get specAtkRate(): number {
      return this.getPropValue(Attr.addSpecialAtk);
    }
  }
  return RoleNumbers;
}
