// Nothing in the game uses this yet: for modes without bars over the roles. Their bosses speak all the same.

import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { BattleRoleBloodViewPlugin, type Held } from './roleBars';

export class BattleRoleTalkViewPlugin extends BattleRoleBloodViewPlugin {
  protected override hang(role: BattleSceneRole): Held | null {
    const held = role.getInfo().isBoss ? super.hang(role) : null;
    // What is said lies above the field by itself: the bar only knows where.
    held?.bar.displayObject.removeFromParent();
    return held;
  }
}
