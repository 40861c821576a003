import type { CampId } from '../../../base/ids';
import { withRoleProps } from '../prop/roleProps';
import type { SceneRoleInfo } from './sceneRoleInfo';

/** Properties of a role when it died. Its remaining bullets and snares use them. */
export class SceneRoleDieInfo extends withRoleProps(Object) {
  readonly id: number;
  readonly campId: CampId;
  readonly x: number;
  readonly y: number;
  private readonly _props = new Map<number, number>();

  constructor(info: SceneRoleInfo) {
    super();
    this.id = info.id;
    this.campId = info.campId;
    this.x = info.getPosition().x;
    this.y = info.getPosition().y;
    info.forEachProp((id, value) => void this._props.set(Number(id), value));
  }

  override getPropValue(id: number): number {
    return this._props.get(id) ?? 0;
  }
}
