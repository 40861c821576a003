import { Attr } from '../../../data/props';
import type { PropSource } from '../prop/battleRoleUtil';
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
    info.props.forEach((id, value) => void this._props.set(id, value));
  }

  getPropValue(id: number): number {
    return this._props.get(id) ?? 0;
  }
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
