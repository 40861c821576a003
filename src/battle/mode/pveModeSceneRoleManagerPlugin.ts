import { tryUpdateView } from '../define/avatar/avatarProxy';
import type { BattleSceneRole } from '../define/object/battleSceneRole';
import { SceneRoleManagerPlugin } from '../rules/role/sceneRoleManagerPlugin';

const BOSS_SIZE = 112;

/** The field begins empty: houses, waves and heroes' copies come one by one. */
export class PveModeSceneRoleManagerPlugin extends SceneRoleManagerPlugin {
  protected override addExistRoleToModel(): void {}
  protected override canAddExistRoleToScene(): boolean {
    return false;
  }
  protected override beforeAddRole(role: BattleSceneRole): void {
    if (role.isBoss) tryUpdateView(() => role.getAvatarProxy()?.getAnimator()?.setSize(BOSS_SIZE, BOSS_SIZE));
  }
}
