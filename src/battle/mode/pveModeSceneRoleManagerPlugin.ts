import { tryUpdateView } from '../define/avatar/avatarProxy';
import type { BattleSceneRole } from '../define/object/battleSceneRole';
import { SceneRoleManagerPlugin } from '../rules/role/sceneRoleManagerPlugin';

const BOSS_SIZE_PX = 112;

/** Starts with an empty field. Houses, monsters and soldiers are added later. */
export class PveModeSceneRoleManagerPlugin extends SceneRoleManagerPlugin {
  protected override addExistRoleToModel(): void {}
  protected override canAddExistRoleToScene(): boolean {
    return false;
  }
  protected override beforeAddRole(role: BattleSceneRole): void {
    if (role.isBoss)
      tryUpdateView(() => role.getAvatarProxy()?.getAnimator()?.setSize(BOSS_SIZE_PX, BOSS_SIZE_PX));
  }
}
