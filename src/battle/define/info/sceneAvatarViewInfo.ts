import { SceneObjectInfo, SceneObjectType } from './sceneObjectInfo';

/** A picture that a script has put on the field. It has a place, but no record. */
export class SceneAvatarViewInfo extends SceneObjectInfo {
  ownerRoleId = 0;

  constructor() {
    super(SceneObjectType.avatarView);
  }
}
