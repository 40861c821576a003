import type { PropSource } from '../prop/battleRoleUtil';
import { RolePropStrTypes as P, PROP_MAX_HP } from '../prop/rolePropTypes';
import type { SceneRoleInfo } from './sceneRoleInfo';

/** A role as it was when it died. What it had fired goes on with these numbers. */
export class SceneRoleDieInfo implements PropSource {
  readonly id: number;
  readonly campId: number;
  readonly x: number;
  readonly y: number;
  private readonly _props = new Map<number, number>();

  constructor(info: SceneRoleInfo) {
    this.id = info.id;
    this.campId = info.campId;
    this.x = info.getPosition().x;
    this.y = info.getPosition().y;
    info.forEachProp((id, value) => this._props.set(Number(id), value));
  }

  getPropValue(id: number): number {
    return this._props.get(id) ?? 0;
  }
  get hp(): number {
    return this.getPropValue(P.hp);
  }
  get maxHp(): number {
    return this.getPropValue(PROP_MAX_HP);
  }
  get atk(): number {
    return this.getPropValue(P.atk);
  }
  get arm(): number {
    return this.getPropValue(P.def);
  }
  get shield(): number {
    return this.getPropValue(P.shield);
  }
  get specAtkRate(): number {
    return this.getPropValue(P.addSpecialAtk);
  }
}
