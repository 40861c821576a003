// Unused so far: for modes without bars over the roles. Their bosses speak all the same.

import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { type AttachedBar, BattleRoleBloodViewPlugin } from './roleBars';

export class BattleRoleTalkViewPlugin extends BattleRoleBloodViewPlugin {
  protected override attach(role: BattleSceneRole): AttachedBar | null {
    const held = role.getInfo().isBoss ? super.attach(role) : null;
    // The bar isn't shown. It makes the speech, which lies above the field by itself.
    held?.bar.displayObject.removeFromParent();
    return held;
  }
}
