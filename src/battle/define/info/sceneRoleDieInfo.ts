import type { CampId } from '../../../base/ids';
import { Attr } from '../../../data/props';
import type { SceneRoleInfo } from './sceneRoleInfo';

/** Properties of a role when it died. Its remaining bullets and snares use them. */
export class SceneRoleDieInfo {
  readonly id: number;
  readonly campId: CampId;
  readonly x: number;
  readonly y: number;
  private readonly _props = new Map<number, number>();

  constructor(info: SceneRoleInfo) {
    this.id = info.id;
    this.campId = info.campId;
    this.x = info.getPosition().x;
    this.y = info.getPosition().y;
    info.forEachProp((id, value) => void this._props.set(Number(id), value));
  }

  getPropValue(id: number): number {
    return this._props.get(id) ?? 0;
  }

  // All below is unused so far, meant for rules that read the same attributes of living and dead roles.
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
