// For modes without hit point bars, whose bosses still talk.

import type { BattleSceneRole } from '../../battle/define/object/battleSceneRole';
import { type AttachedBar, BattleRoleBloodViewPlugin } from '../../game/battle/hud/roleBars';

export class BattleRoleTalkViewPlugin extends BattleRoleBloodViewPlugin {
  protected override attach(role: BattleSceneRole): AttachedBar | null {
    const overlay = role.getInfo().isBoss ? super.attach(role) : null;
    // Hide the bar. It is only needed to update the speech bubble, which is in another layer.
    overlay?.bar.displayObject.removeFromParent();
    return overlay;
  }
}
