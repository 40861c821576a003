import { SceneObjectInfo, SceneObjectType } from './sceneObjectInfo';

/** An avatar that a script has added to the field. It has a position, but no record. */
export class SceneAvatarViewInfo extends SceneObjectInfo {
  ownerRoleId = 0;

  constructor() {
    super(SceneObjectType.avatarView);
  }
}
