import type { AbstractClass } from '../../../base/mixins';
import { Attr } from '../../../data/props';

/** Adds getters for the properties of a living or dead role. */
export function withRoleProps<B extends AbstractClass<object>>(Base: B) {
  abstract class RoleProps extends Base {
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
    /** Armour, which is the attribute "defence". */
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
  return RoleProps;
}
